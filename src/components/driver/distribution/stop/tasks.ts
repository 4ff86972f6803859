import { barcodeService } from '@/trips/barcode.service'
import { inputKMEnd, inputKmLeave } from '@/trips/odometer'
import type { StopTasks } from '@/trips/stop/delivery-tasks'
import { later } from '@/trips/stop/lazy-task'

const photos = () => import('@/trips/papers/stop-photo-tasks')
const notes = () => import('@/trips/tools/notes')

/**
 * The tasks that buttons and guards of a delivery stop can open. A new flow is a file of its own, and a line here:
 * `name: later(() => import('@/trips/…'), 'name')`.
 */
export const tasks: StopTasks = {
  inputKMEnd,
  inputKmLeave,
  showBarcodeMaster: ({ trip }) => barcodeService.showBarcodeMaster(trip),

  onNavigateMakeImage: later(photos, 'onNavigateMakeImage'),
  onSelectMultiImageClick: later(photos, 'onSelectMultiImageClick'),
  onNavigateShowImage: later(photos, 'onNavigateShowImage'),
  onNavigateMakeQrCodeImage: later(photos, 'onNavigateMakeQrCodeImage'),
  onNavigateShowQrCodeImage: later(photos, 'onNavigateShowQrCodeImage'),
  viewLocationDefaultImage: later(photos, 'viewLocationDefaultImage'),
  quickGoods: later(() => import('@/trips/tools/quick-goods'), 'quickGoods'),
  updateLocation: later(() => import('@/trips/tools/place'), 'updateLocation'),
  changeHub: later(() => import('@/trips/tools/place'), 'changeHub'),
  noteDriverLocation: later(notes, 'noteDriverLocation'),
  paymentCollectLocation: later(notes, 'paymentCollectLocation'),
  saveDateComeEstimateDriver: later(notes, 'saveDateComeEstimateDriver'),
  listCellPhone: later(() => import('@/trips/tools/contacts'), 'listCellPhone'),
  listCellPhoneSalesman: later(() => import('@/trips/tools/contacts'), 'listCellPhoneSalesman'),
  locationEstimateToCome: later(() => import('@/trips/tools/contacts'), 'locationEstimateToCome'),
  scanQRCodeCome: later(() => import('@/trips/tools/codes'), 'scanQRCodeCome'),
  locationConfirmCode: later(() => import('@/trips/tools/codes'), 'locationConfirmCode'),
  addReasonDeliveryLate: later(() => import('@/trips/tools/late-reason'), 'addReasonDeliveryLate'),
  onReCordWorkingTime: later(() => import('@/trips/tools/rental-shift'), 'onReCordWorkingTime'),
  loadListLocationTo: later(() => import('@/trips/tools/delivery-points'), 'loadListLocationTo'),
  cancelAddLocationTo: later(() => import('@/trips/tools/delivery-points'), 'cancelAddLocationTo'),
  onChangeDriver: later(() => import('@/trips/crew/crew'), 'onChangeDriver'),
  onChangeVehicle: later(() => import('@/trips/crew/crew'), 'onChangeVehicle'),

  openPopupScanSeal: later(() => import('@/trips/checks/seals'), 'openPopupScanSeal'),
  showPopupListRollCage: later(() => import('@/trips/checks/cages'), 'showPopupListRollCage'),
  updateStandInspection: later(() => import('@/trips/checks/inspection'), 'updateStandInspection'),
  driverCheckSO: later(() => import('@/trips/checks/sales-orders'), 'driverCheckSO'),
  confirmDriverCheckSO: later(() => import('@/trips/checks/sales-orders'), 'confirmDriverCheckSO'),
  scanQRLocation: later(() => import('@/trips/gates/place-code'), 'scanQRLocation'),
  scanQRDockCome: later(() => import('@/trips/gates/docks'), 'scanQRDockCome'),
  scanQRDockLoading: later(() => import('@/trips/gates/docks'), 'scanQRDockLoading'),
  scanQROutDockEnd: later(() => import('@/trips/gates/docks'), 'scanQROutDockEnd'),
  onRegisterDock: later(() => import('@/trips/gates/docks'), 'onRegisterDock'),
  confirmOTPDelivery: later(() => import('@/trips/gates/one-time-code'), 'confirmOTPDelivery'),
  showPopupMergeLocation: later(() => import('@/trips/gates/merge-stops'), 'showPopupMergeLocation'),
  actionPrintBarcode: later(() => import('@/trips/labels/print-labels'), 'actionPrintBarcode'),
  locationConfirmCOD: later(() => import('@/trips/money/cod'), 'locationConfirmCOD'),
  locationConfirmDirectPayment: later(() => import('@/trips/money/freight'), 'locationConfirmDirectPayment'),
  showPopupConfirmPickProduct: later(() => import('@/trips/money/confirm-pick'), 'showPopupConfirmPickProduct'),
  showPopupConfirmDelivery: later(() => import('@/trips/money/confirm-delivery'), 'showPopupConfirmDelivery'),
  showPopupConfirmEPOD: later(() => import('@/trips/signing/confirm-epod'), 'showPopupConfirmEPOD'),
  onNavigateInputQuantityReceive: later(() => import('@/trips/goods/receive'), 'onNavigateInputQuantityReceive'),
  onOpenLocationDetailGroupProduct: later(() => import('@/trips/goods/receive'), 'onOpenLocationDetailGroupProduct'),
  onNavigateInputQuantityDelivery: later(() => import('@/trips/goods/deliver'), 'onNavigateInputQuantityDelivery'),
  productReturn: later(() => import('@/trips/returns/product-return'), 'productReturn'),
  onShowReturnOrder: later(() => import('@/trips/returns/distributor-returns'), 'onShowReturnOrder'),
  onNavigateInputOrderReturn: later(() => import('@/trips/returns/order-returns'), 'onNavigateInputOrderReturn'),
  onReturnSameOrder: later(() => import('@/trips/returns/order-returns'), 'onReturnSameOrder'),
  onNavigateInputQuantityReturn: later(() => import('@/trips/returns/order-returns'), 'onNavigateInputQuantityReturn'),
  confirmDelivery7pkView1: later(() => import('@/trips/orders/entries'), 'confirmDelivery7pkView1'),
  locationRedelivery7pkView1: later(() => import('@/trips/orders/entries'), 'locationRedelivery7pkView1'),
  locationCancelDelivery7pkView1: later(() => import('@/trips/orders/entries'), 'locationCancelDelivery7pkView1'),
  locationRepickup: later(() => import('@/trips/failures/redeliver'), 'locationRepickup'),
  locationRedeliver: later(() => import('@/trips/failures/redeliver'), 'locationRedeliver'),
  locationCancelGetByLocationTo: later(() => import('@/trips/failures/cancel-pickup'), 'locationCancelGetByLocationTo'),
  onNavigateCancelDelivery: later(() => import('@/trips/failures/cancel-delivery'), 'onNavigateCancelDelivery'),
  onProcessCancelDelivery: later(() => import('@/trips/failures/failed-orders'), 'onProcessCancelDelivery'),
  scanBD10: later(() => import('@/trips/postal/bags/scan-bd10'), 'scanBD10'),
  listBD10: later(() => import('@/trips/postal/bags/scan-bd10'), 'listBD10'),
  scanBD6_BD13: later(() => import('@/trips/postal/bags/scan-forms'), 'scanBD6_BD13'),
  listBD6_BD13: later(() => import('@/trips/postal/bags/scan-forms'), 'listBD6_BD13'),
  createBD10: later(() => import('@/trips/postal/bags/create-bd10'), 'createBD10'),
  showPopupListBD10MultiMode: later(() => import('@/trips/postal/bags/multi-mode'), 'showPopupListBD10MultiMode'),
  cancelLocation: later(() => import('@/trips/postal/bags/skip'), 'cancelLocation'),
  undoCancelLocation: later(() => import('@/trips/postal/bags/skip'), 'undoCancelLocation'),
}
