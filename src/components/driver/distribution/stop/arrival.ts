import { dialogService } from '@/services/dialogs/dialog.service'
import type { StopStep } from '../../trip/stop/stop-session'
import { isDelivery, mayUndoArrival } from '../../trip/stop/stop-facts'
import type { AtStop } from '../../trip/stop/stop-session'
import { takeStep } from '../../trip/stop/take-step'
import { isPlanned } from './conditions'

export const locationProcess = (step: StopStep) => (session: AtStop) => takeStep(session, step)

/** The step of the arrival button. After the arrival it takes that back, as long as this is allowed. */
const arrivalStep = (session: AtStop): StopStep =>
  !isPlanned(session) && mayUndoArrival(session) ? 'locationComeUndo' : 'locationcome'

/** The arrival button checks the serial numbers first, and asks for the reason if the driver is late. */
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

/** Takes a step, but first asks why the delivery is late, if the trip demands that. */
export const unlessLate = (take: (session: AtStop) => unknown) => async (session: AtStop) => {
  const asksWhyLate = isDelivery(session) && session.trip.IsTruckMonitorReasonDeliveryByDateComeAndLatestETA
  if (asksWhyLate && (await session.profile.tasks.addReasonDeliveryLate?.(session)) === false) return
  await take(session)
}

export const locationLeaveAction = locationProcess('locationleave')
