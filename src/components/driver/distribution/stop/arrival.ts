import { dialogService } from '@/services/dialogs/dialog.service'
import type { StopStep } from '@/trips/stop/stop-session'
import { isDelivery, mayUndoArrival } from '@/trips/stop/stop-facts'
import type { AtStop } from '@/trips/stop/stop-session'
import { takeStep } from '@/trips/stop/take-step'
import { isPlanned } from './conditions'

export const locationProcess = (step: StopStep) => (session: AtStop) => takeStep(session, step)

/** The button of the arrival also takes it back, as long as that is allowed. */
const arrivalStep = (session: AtStop): StopStep =>
  !isPlanned(session) && mayUndoArrival(session) ? 'locationComeUndo' : 'locationcome'

/** Questions of this button alone: serial numbers, and the reason for being late. */
export async function locationComeAction(session: AtStop) {
  const { trip, stop } = session
  const take = locationProcess(arrivalStep(session))
  if (trip.IsMobileTruckDriverApplySerialManagement_WhenLocationCome && stop.IsMissingSerialKVW) {
    return dialogService.alert({
      title: 'Không thể vào điểm',
      message: 'Điểm thiếu serial, vui lòng liên hệ XUD để được xử lý.',
    })
  }
  if (trip.IsMobileTruckDriverApplySerialManagement_WhenLocationCome && stop.IsMissingSerial) {
    const message = 'Điểm thiếu serial, vui lòng thông báo lại XUD trước khi thao tác vào điểm.'
    const goesOn = await dialogService.confirm({ title: 'Thông báo', message, cancelText: 'Thoát', okText: 'Tiếp tục' })
    return goesOn ? take(session) : undefined
  }
  await unlessLate(take)(session)
}

/** Where the trip demands it, a late delivery is explained before the arrival. */
export const unlessLate = (take: (session: AtStop) => unknown) => async (session: AtStop) => {
  const asksWhyLate = isDelivery(session) && session.trip.IsTruckMonitorReasonDeliveryByDateComeAndLatestETA
  if (asksWhyLate && (await session.profile.tasks.addReasonDeliveryLate?.(session)) === false) return
  await take(session)
}

export const locationLeaveAction = locationProcess('locationleave')
