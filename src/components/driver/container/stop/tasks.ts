import { barcodeService } from '@/trips/barcode.service'
import type { ContainerTasks } from '@/trips/container/stop/container-kind'
import { inputKMEnd, takePictureKMEndTrip } from '@/trips/container/stop/odometer'
import { scanQRCodeCome } from '@/trips/container/stop/place-code'
import { cancelStand, changeStand, updateLocation } from '@/trips/container/stop/stands'
import { addRomooc } from '@/trips/container/stop/trailers'
import { later } from '@/trips/stop/lazy-task'

/** The tasks that buttons and guards of a container trip can open. A new flow is a file of its own, and a line here. */
export const tasks: ContainerTasks = {
  showBarcodeMaster: ({ trip }) => barcodeService.showBarcodeMaster(trip),
  addRomooc,
  inputKMEnd,
  takePictureKMEndTrip,
  scanQRCodeCome,
  changeStand,
  cancelStand,
  updateLocation,

  inputInfomation: later(() => import('@/trips/container/numbers/numbers'), 'inputInfomation'),
  inputContInformationBeforeStartTrip: later(
    () => import('@/trips/container/numbers/numbers'),
    'inputContInformationBeforeStartTrip',
  ),
  editLocation: later(() => import('@/trips/container/places/depot'), 'editLocation'),
  scanQRDockLoading: later(() => import('@/trips/container/places/docks'), 'scanQRDockLoading'),
  scanQROutDockEnd: later(() => import('@/trips/container/places/docks'), 'scanQROutDockEnd'),
  changeDriverNoteLocation: later(() => import('@/trips/container/checks/note'), 'changeDriverNoteLocation'),
  openOrderDetail: later(() => import('@/trips/container/checks/orders'), 'openOrderDetail'),
  onChangeDriver: later(() => import('@/trips/container/checks/crew'), 'onChangeDriver'),
  updateStandInspection: later(() => import('@/trips/container/checks/verdicts'), 'updateStandInspection'),
  updateDeliveryStatus: later(() => import('@/trips/container/checks/verdicts'), 'updateDeliveryStatus'),
  showBarcodeConstraintPopup: later(() => import('@/trips/container/checks/barcodes'), 'showBarcodeConstraintPopup'),
  scanBarcode: later(() => import('@/trips/container/checks/barcodes'), 'scanBarcode'),

  makeImage_Click: later(() => import('@/trips/container/papers/photo-tasks'), 'makeImage_Click'),
  camera_Click: later(() => import('@/trips/container/papers/photo-tasks'), 'camera_Click'),
  onSelectMultiImage: later(() => import('@/trips/container/papers/photo-tasks'), 'onSelectMultiImage'),
  show_listImage: later(() => import('@/trips/container/papers/photo-tasks'), 'show_listImage'),

  inputQuantityMaster_Click: later(() => import('@/trips/container/goods/real-quantity'), 'inputQuantityMaster_Click'),
  onInputGroupProductLoad_Click: later(() => import('@/trips/container/goods/counts'), 'onInputGroupProductLoad_Click'),
  onInputGroupProductUnLoad_Click: later(
    () => import('@/trips/container/goods/counts'),
    'onInputGroupProductUnLoad_Click',
  ),
  onReturnSameOrder: later(() => import('@/trips/container/goods/same-order'), 'onReturnSameOrder'),
  onInputGroupProductReturn_Click: later(
    () => import('@/trips/container/goods/taken-back'),
    'onInputGroupProductReturn_Click',
  ),
}
