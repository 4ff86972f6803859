/*
 * Gives up a delivery at a stop. The driver first gives a reason, and then one of two paths is
 * taken: where the dispatcher has to agree, a request is filed for the stop's orders; otherwise
 * the end of the trip is settled and the stop is closed at once. Both paths start from the save
 * step of the reason dialog.
 */
import { requestKind } from '@/records/action-request'
import { dialogService } from '@/services/dialogs/dialog.service'
import { distinctByField } from '@/services/values'
import { askReasonOf } from '@/trips/reasons'
import { isFinished } from '@/trips/stop/stop-status'
import { tripEnd } from '../end-of-trip'
import { isLastLocationIncomplete, needsRequest } from '../../../trip/stop/stop-facts'
import type { AtStop } from '../../../trip/stop/stop-session'
import { closeStop, closeStopByRequest } from './close-stop'
import { askTripEnd, chooseYard } from './trip-end'

/** Ends a failed delivery, which another trip will make. */
export async function deliveryFailAction(session: AtStop) {
  if (session.stop.IsDisableActionDeliveryFail) {
    return dialogService.deny(
      'Điểm giao này không cho phép hẹn giao sau khác chuyến. Vui lòng liên hệ điều phối để được thực hiện.',
    )
  }
  const asksDispatcher = needsRequest(session, 'DeliveryFail')
  // A shallow copy made before the dialog opens: a stop or trip put into the session later doesn't
  // change it, whereas the end of the trip is judged on the live session.
  const seen = { ...session }
  return askReasonOf('App_ReasonDeliveryFailed_List', {
    title: 'Nhập thông tin hẹn giao sau (khác chuyến)',
    agree: asksDispatcher ? 'Gửi đề nghị' : 'Xác nhận hẹn giao',
    missing: 'Vui lòng chọn lý do hẹn giao trước.',
    noteMissing: 'Vui lòng nhập ghi chú thêm cho lý do hẹn giao.',
    save: reason => (asksDispatcher ? request(session, reason) : fail(session, seen, reason)),
  })
}

function request(session: AtStop, fields: object) {
  const orders = distinctByField(session.lines, 'OrderID').map(({ OrderID }) => ({ ID: OrderID, ...fields }))
  return closeStopByRequest(session, requestKind.redeliverOtherTrip, orders, { fields })
}

async function fail(session: AtStop, seen: AtStop, reason: object) {
  // After a first try with a lost answer the stop may be finished already: then there is no trip to end.
  const end = isFinished(session.stop) ? {} : await endOf(session)
  // An empty object still posts, with the reason alone; undefined means that no end was settled,
  // and gives false.
  return !!end && closeStop(seen, 'deliveryAfter_Failed', { ...reason, ...end })
}

/** How the trip ends. Only the drivers of vendors' trips are asked. */
function endOf(session: AtStop) {
  const { trip } = session
  const end = trip.IsVendorTrip && isLastLocationIncomplete(trip.ListLocation) ? tripEnd(trip) : 'none'
  if (end === 'asks') return askTripEnd(session, { yard: { single: 'take' } })
  return end === 'stand' ? chooseYard(session, { single: 'take' }) : {}
}
