/*
 * Maps the name of each task to the function that runs it, so that buttons and guards need to know
 * only the name. Most entries go through later with a loader and the name of an export, which
 * keeps the code of a flow out of the initial load. The two odometer tasks and the barcode are
 * imported directly and are there from the start. The StopTasks type checks the object as a whole.
 * Mind the paths when moving an entry: './gates/dock' and '@/trips/gates/docks' are different
 * modules, and both serve dock tasks.
 */
import { later } from '@/trips/stop/lazy-task'
import { barcodeService } from '../../trip/barcode.service'
import { inputKMEnd, inputKmLeave } from '../../trip/odometer'
import type { StopTasks } from '../../trip/stop/delivery-tasks'

/**
 * Shared by the six photo and QR image tasks below, so their path is written once. The import sits
 * inside an arrow function, so nothing is fetched when this table is built, only when the loader
 * is called. Calling it again for another of these tasks gives the same module, since a module is
 * evaluated once. Keep the path a literal string, because bundlers rely on that to split the file
 * off.
 */
const photos = () => import('./papers/stop-photo-tasks')
/**
 * Serves three tasks: the driver's note, the collected payment and the estimated time of arrival.
 * As with the photos, the name given to later has to match an export of this module; renaming the
 * export means changing the string here too.
 */
const notes = () => import('./extras/notes')

/**
 * The tasks that buttons and guards of a delivery stop can open. A new flow is a file of its own, and a line here:
 * `name: later(() => import('./room/file'), 'name')`.
 */
export const tasks: StopTasks = {
  inputKMEnd,
  inputKmLeave,
  // Takes the trip out of the session, since the service wants the trip alone. The method is
  // called on barcodeService rather than passed as a bare reference, which would lose its this.
  // Unlike the entries around it, it needs no loader, as the service is already imported above.
  showBarcodeMaster: ({ trip }) => barcodeService.showBarcodeMaster(trip),

  onNavigateMakeImage: later(photos, 'onNavigateMakeImage'),
  onSelectMultiImageClick: later(photos, 'onSelectMultiImageClick'),
  onNavigateShowImage: later(photos, 'onNavigateShowImage'),
  onNavigateMakeQrCodeImage: later(photos, 'onNavigateMakeQrCodeImage'),
  onNavigateShowQrCodeImage: later(photos, 'onNavigateShowQrCodeImage'),
  viewLocationDefaultImage: later(photos, 'viewLocationDefaultImage'),
  quickGoods: later(() => import('./extras/quick-goods'), 'quickGoods'),
  updateLocation: later(() => import('./extras/place'), 'updateLocation'),
  changeHub: later(() => import('./extras/place'), 'changeHub'),
  noteDriverLocation: later(notes, 'noteDriverLocation'),
  paymentCollectLocation: later(notes, 'paymentCollectLocation'),
  saveDateComeEstimateDriver: later(notes, 'saveDateComeEstimateDriver'),
  listCellPhone: later(() => import('./extras/contacts'), 'listCellPhone'),
  listCellPhoneSalesman: later(() => import('./extras/contacts'), 'listCellPhoneSalesman'),
  locationEstimateToCome: later(() => import('./extras/contacts'), 'locationEstimateToCome'),
  scanQRCodeCome: later(() => import('./extras/codes'), 'scanQRCodeCome'),
  locationConfirmCode: later(() => import('./extras/codes'), 'locationConfirmCode'),
  addReasonDeliveryLate: later(() => import('./extras/late-reason'), 'addReasonDeliveryLate'),
  onReCordWorkingTime: later(() => import('./extras/rental-shift'), 'onReCordWorkingTime'),
  loadListLocationTo: later(() => import('./extras/delivery-points'), 'loadListLocationTo'),
  cancelAddLocationTo: later(() => import('./extras/delivery-points'), 'cancelAddLocationTo'),
  onChangeDriver: later(() => import('../../trip/crew'), 'onChangeDriver'),
  onChangeVehicle: later(() => import('../../trip/crew'), 'onChangeVehicle'),

  openPopupScanSeal: later(() => import('./checks/seals'), 'openPopupScanSeal'),
  showPopupListRollCage: later(() => import('./checks/cages'), 'showPopupListRollCage'),
  updateStandInspection: later(() => import('../../trip/inspection'), 'updateStandInspection'),
  driverCheckSO: later(() => import('./checks/sales-orders'), 'driverCheckSO'),
  confirmDriverCheckSO: later(() => import('./checks/sales-orders'), 'confirmDriverCheckSO'),
  scanQRLocation: later(() => import('./gates/place-code'), 'scanQRLocation'),
  scanQRDockCome: later(() => import('./gates/dock'), 'scanQRDockCome'),
  scanQRDockLoading: later(() => import('@/trips/gates/docks'), 'scanQRDockLoading'),
  scanQROutDockEnd: later(() => import('@/trips/gates/docks'), 'scanQROutDockEnd'),
  onRegisterDock: later(() => import('./gates/dock'), 'onRegisterDock'),
  confirmOTPDelivery: later(() => import('./gates/one-time-code'), 'confirmOTPDelivery'),
  showPopupMergeLocation: later(() => import('./gates/merge-stops'), 'showPopupMergeLocation'),
  actionPrintBarcode: later(() => import('./labels/print-labels'), 'actionPrintBarcode'),
  locationConfirmCOD: later(() => import('./money/cod'), 'locationConfirmCOD'),
  locationConfirmDirectPayment: later(() => import('./money/freight'), 'locationConfirmDirectPayment'),
  showPopupConfirmPickProduct: later(() => import('./money/confirm-pick'), 'showPopupConfirmPickProduct'),
  showPopupConfirmDelivery: later(() => import('./money/confirm-delivery'), 'showPopupConfirmDelivery'),
  showPopupConfirmEPOD: later(() => import('./confirm-epod'), 'showPopupConfirmEPOD'),
  onNavigateInputQuantityReceive: later(() => import('./goods/receive'), 'onNavigateInputQuantityReceive'),
  onOpenLocationDetailGroupProduct: later(() => import('./goods/receive'), 'onOpenLocationDetailGroupProduct'),
  onNavigateInputQuantityDelivery: later(() => import('./goods/deliver'), 'onNavigateInputQuantityDelivery'),
  productReturn: later(() => import('./returns/product-return'), 'productReturn'),
  onShowReturnOrder: later(() => import('./returns/distributor-returns'), 'onShowReturnOrder'),
  onNavigateInputOrderReturn: later(() => import('./returns/order-returns'), 'onNavigateInputOrderReturn'),
  onReturnSameOrder: later(() => import('./returns/order-returns'), 'onReturnSameOrder'),
  onNavigateInputQuantityReturn: later(() => import('./returns/order-returns'), 'onNavigateInputQuantityReturn'),
  confirmDelivery7pkView1: later(() => import('./orders/entries'), 'confirmDelivery7pkView1'),
  locationRedelivery7pkView1: later(() => import('./orders/entries'), 'locationRedelivery7pkView1'),
  locationCancelDelivery7pkView1: later(() => import('./orders/entries'), 'locationCancelDelivery7pkView1'),
  locationRepickup: later(() => import('./failures/redeliver'), 'locationRepickup'),
  locationRedeliver: later(() => import('./failures/redeliver'), 'locationRedeliver'),
  locationCancelGetByLocationTo: later(() => import('./failures/cancel-pickup'), 'locationCancelGetByLocationTo'),
  onNavigateCancelDelivery: later(() => import('./failures/cancel-delivery'), 'onNavigateCancelDelivery'),
  onProcessCancelDelivery: later(() => import('./failures/failed-orders'), 'onProcessCancelDelivery'),
  scanBD10: later(() => import('./bags/scan-bd10'), 'scanBD10'),
  listBD10: later(() => import('./bags/scan-bd10'), 'listBD10'),
  scanBD6_BD13: later(() => import('./bags/scan-forms'), 'scanBD6_BD13'),
  listBD6_BD13: later(() => import('./bags/scan-forms'), 'listBD6_BD13'),
  createBD10: later(() => import('./bags/create-bd10'), 'createBD10'),
  showPopupListBD10MultiMode: later(() => import('./bags/multi-mode'), 'showPopupListBD10MultiMode'),
  cancelLocation: later(() => import('./bags/skip'), 'cancelLocation'),
  undoCancelLocation: later(() => import('./bags/skip'), 'undoCancelLocation'),
}
