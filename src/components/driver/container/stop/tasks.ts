/*
 * Gathers the flows of a container trip in one table, so that a caller can start any of them by
 * its key. The first group is imported together with this module and is ready at once. The others
 * go through `later`, which gets a function that imports the module and the name of the export to
 * use, so the modules for numbers, places, checks, papers and goods are not imported statically
 * here. In each of those entries the string repeats the key, and both must follow when the export
 * is renamed. Entries with the same path share one module, which the platform evaluates once.
 */
import { later } from '@/trips/stop/lazy-task'
import { barcodeService } from '../../trip/barcode.service'
import type { ContainerTasks } from './container-kind'
import { inputKMEnd, takePictureKMEndTrip } from './odometer'
import { scanQRCodeCome } from './place-code'
import { cancelStand, changeStand, updateLocation } from './stands'
import { addRomooc } from './trailers'

/** The tasks that buttons and guards of a container trip can open. A new flow is a file of its own, and a line here. */
export const tasks: ContainerTasks = {
  // The service takes the trip itself, so this entry picks it out of what the task is given. The
  // call also stays a method call on `barcodeService`, which a bare reference to the method would
  // not be.
  showBarcodeMaster: ({ trip }) => barcodeService.showBarcodeMaster(trip),
  addRomooc,
  inputKMEnd,
  takePictureKMEndTrip,
  scanQRCodeCome,
  changeStand,
  cancelStand,
  updateLocation,

  inputInfomation: later(() => import('../numbers/numbers'), 'inputInfomation'),
  inputContInformationBeforeStartTrip: later(() => import('../numbers/numbers'), 'inputContInformationBeforeStartTrip'),
  editLocation: later(() => import('../places/depot'), 'editLocation'),
  scanQRDockLoading: later(() => import('../places/docks'), 'scanQRDockLoading'),
  scanQROutDockEnd: later(() => import('../places/docks'), 'scanQROutDockEnd'),
  changeDriverNoteLocation: later(() => import('../checks/note'), 'changeDriverNoteLocation'),
  openOrderDetail: later(() => import('../checks/orders'), 'openOrderDetail'),
  onChangeDriver: later(() => import('../checks/crew'), 'onChangeDriver'),
  updateStandInspection: later(() => import('../checks/verdicts'), 'updateStandInspection'),
  updateDeliveryStatus: later(() => import('../checks/verdicts'), 'updateDeliveryStatus'),
  showBarcodeConstraintPopup: later(() => import('../checks/barcodes'), 'showBarcodeConstraintPopup'),
  scanBarcode: later(() => import('../checks/barcodes'), 'scanBarcode'),

  makeImage_Click: later(() => import('../papers/photo-tasks'), 'makeImage_Click'),
  camera_Click: later(() => import('../papers/photo-tasks'), 'camera_Click'),
  onSelectMultiImage: later(() => import('../papers/photo-tasks'), 'onSelectMultiImage'),
  show_listImage: later(() => import('../papers/photo-tasks'), 'show_listImage'),

  inputQuantityMaster_Click: later(() => import('../goods/real-quantity'), 'inputQuantityMaster_Click'),
  onInputGroupProductLoad_Click: later(() => import('../goods/counts'), 'onInputGroupProductLoad_Click'),
  onInputGroupProductUnLoad_Click: later(() => import('../goods/counts'), 'onInputGroupProductUnLoad_Click'),
  onReturnSameOrder: later(() => import('../goods/same-order'), 'onReturnSameOrder'),
  onInputGroupProductReturn_Click: later(() => import('../goods/taken-back'), 'onInputGroupProductReturn_Click'),
}
