import type { RequestedOrder } from '@/records/action-request'
import type { DITOGroupProduct } from '@/records/goods-lines'
import type { ServerReply } from '@/records/reply'
import type { WriteOptions } from '@/services/api/write'
import { dialogService } from '@/services/dialogs/dialog.service'
import { distinct } from '@/services/values'
import { act } from '@/trips/actions'
import { said } from '../money/payments'
import { endsAt } from '../../../trip/orders/stop-orders'
import { requestApproval } from '../request-approval'
import { pickUpsDone } from '../guards'
import { leaveBehind } from '../post-step'
import type { AtStop } from '../../../trip/stop/stop-session'
import { runOf } from '../../../trip/stop/take-step'
import type { Appointment } from './appointment'
import { endedOnce } from './ended-once'
import { stopOfOthers } from './stop-of-others'

/** Whether the goods have been picked up. If not, the driver is led back to the trip. */
export const isPickedUp = async (session: AtStop) => (await pickUpsDone(runOf(session))) === 'next'

/** If money has been taken for an order, asks the driver whether he really wants to go on. */
export function checkConfirmedCODOrders({ trip, stop }: AtStop, what: string): boolean | Promise<boolean> {
  const isPaid = stop.ListPaymentDirect?.some(
    ({ StatusOfOrderDirectPaymentID }) => StatusOfOrderDirectPaymentID === said.collected,
  )
  if (!trip.IsMobileTruckConfirmCODDeliveryPerOrder || !isPaid) return true
  const message = `Đơn hàng đã xác nhận COD, bạn chắc chắn muốn tiếp tục ${what}?`
  return dialogService.confirm({ title: 'Thông báo', message, cancelText: 'Hủy bỏ', okText: 'Tiếp tục' })
}

/**
 * Closes a stop on the server, once. Then popups close, and the driver gets to the stop that the server names, or back
 * to his trip. After a refusal they stay open as they are.
 */
export async function closeBy(
  session: AtStop,
  post: (how: WriteOptions) => Promise<ServerReply | undefined>,
): Promise<false> {
  let leading: Promise<unknown> | undefined
  const leadOn = async ({ NewLocationID }: ServerReply) =>
    (NewLocationID ?? 0) > 0 ? session.moveTo(NewLocationID!) : leaveBehind(session)
  // If an earlier try turns out to have arrived while the driver is at something else, he stays there.
  const accepted = (reply: ServerReply, isAsSent: boolean) => isAsSent && (leading = leadOn(reply))
  const reply = await post({ refusal: 'close', accepted })
  await (leading ?? (reply && leadOn(reply)))
  return false
}

/**
 * Closes the stop for the orders that `ListID` among the fields names, or for all of them. `seen`: the stop as the driver
 * saw it when he opened the form.
 */
export function closeStop(
  seen: AtStop,
  action: 'locationcancel' | 'deliveryFailed' | 'deliveryAfter_Failed' | Appointment['action'],
  fields: object = {},
  how: WriteOptions = {},
) {
  const { trip, stop, lines } = seen
  const { ListID } = fields as { ListID?: number[] }
  const isMeant = ({ OrderID }: DITOGroupProduct) => !ListID || ListID.includes(OrderID)
  const { body, once } = endedOnce(seen, {
    linesOf: at => at.lines.filter(isMeant),
    chosen: ListID && 'OrderID',
    ending: action.startsWith('deliveryAfter') ? 'putOff' : 'cancel',
    subject: endsAt(stop, ListID ?? distinct([0, ...lines.map(({ OrderID }) => OrderID)])),
    fields,
    reply: stopOfOthers(seen, isMeant),
  })
  return closeBy(seen, closing => act(trip, action, body, { stop, ...closing, ...how, once }))
}

/** Closes the stop by a request to the dispatcher. A stop has only one open request at a time. */
export const closeStopByRequest = (
  session: AtStop,
  kind: number,
  orders: RequestedOrder[],
  what: { request?: object; fields: object },
): Promise<false> => closeBy(session, how => requestApproval(session, kind, orders, { ...what, isOnly: true, ...how }))
