import { later } from '@/trips/stop/lazy-task'
import type { StopTasks } from '../../trip/stop/delivery-tasks'
import { tasks as general } from '../stop/tasks'

const { inputKMEnd, inputKmLeave, onReCordWorkingTime, locationConfirmCode, locationConfirmDirectPayment } = general
const lateReason = later(() => import('../stop/extras/late-reason'), 'addReasonDeliveryLate')

/** The tasks of this tenant's drivers at a stop. Some are its own, the others are shared with all tenants. */
export const tasks: Partial<StopTasks> = {
  inputKMEnd,
  inputKmLeave,
  onReCordWorkingTime,
  locationConfirmCode,
  locationConfirmDirectPayment,
  quickGoods: later(() => import('../stop/extras/quick-goods'), 'quickGoodsByStatus'),
  addReasonDeliveryLate: session => lateReason(session, 'rời điểm'),
  driverCheckSO: later(() => import('./pick-up'), 'driverCheckSO'),
  confirmDriverCheckSO: later(() => import('./pick-up'), 'confirmDriverCheckSO'),
  confirmDelivery7pkView1: later(() => import('./deliveries'), 'confirmDelivery7pkView1'),
  goToSendRequest: later(() => import('./goods/edit-orders'), 'goToSendRequest'),
  goToSendRequestReDelivery: later(() => import('./goods/edit-orders'), 'goToSendRequestReDelivery'),
  goToOrderRequestDetail: later(() => import('./goods/edit-orders'), 'goToOrderRequestDetail'),
}

const { driverCheckSO, confirmDriverCheckSO, locationConfirmCOD, onNavigateMakeImage, onNavigateShowImage } = general

/**
 * The tasks of pages that show only a part of the stop: no totals are confirmed there, and papers belong to the stop as
 * a whole.
 */
export const partTasks: Partial<StopTasks> = {
  ...tasks,
  driverCheckSO,
  confirmDriverCheckSO,
  locationConfirmCOD,
  onNavigateMakeImage,
  onNavigateShowImage,
}

/** Tasks that only this tenant's screens have. */
export const checkLocationLeave = later(() => import('./pick-up'), 'checkLocationLeave')
export const listPODPickup = later(() => import('./papers'), 'listPODPickup')
export const confirmDelivery7pkView2 = later(() => import('./deliveries'), 'confirmDelivery7pkView2')
export const listCellPhone = later(() => import('../stop/extras/contacts'), 'listCellPhone')
