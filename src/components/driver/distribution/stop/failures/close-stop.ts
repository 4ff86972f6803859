import type { RequestedOrder } from '@/records/action-request'
import { stopStatus } from '@/records/distribution'
import type { DITOGroupProduct } from '@/records/goods-lines'
import type { ServerReply } from '@/records/reply'
import { isInDoubt } from '@/services/api/once'
import type { WriteOptions } from '@/services/api/write'
import { dialogService } from '@/services/dialogs/dialog.service'
import { distinct } from '@/services/values'
import { act, type ActOptions } from '@/trips/actions'
import { atStop, type StopNow } from '../../../trip/stop/made-at-stop'
import { said } from '../money/payments'
import { endsAt } from '../../../trip/orders/stop-orders'
import { subjectOf } from '../../../trip/requests/asked-once'
import { requestApproval } from '../request-approval'
import { pickUpsDone } from '../guards'
import { leaveBehind } from '../post-step'
import type { AtStop, StepRun } from '../../../trip/stop/stop-session'
import { stopOfOthers } from './stop-of-others'

/** Lets guards of the departure also judge other ways out of a stop. */
export const runOf = (session: AtStop): StepRun => ({ session, step: 'locationleave', fields: {} })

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

interface StopClosing extends Omit<ActOptions, 'stop' | 'once'> {
  /** Whether the stop shows that the action has reached the server. */
  isTaken?: (now: StopNow) => unknown
}

/**
 * Closes a stop on the server, once. Then popups close, and the driver gets to the stop that the server names, or back
 * to his trip. After a refusal they stay open as they are.
 */
async function closeBy(session: AtStop, post: (how: WriteOptions) => Promise<unknown>): Promise<false> {
  let leading: unknown
  const accepted = ({ NewLocationID }: ServerReply) =>
    void (leading = (NewLocationID ?? 0) > 0 ? session.moveTo(NewLocationID!) : leaveBehind(session))
  await post({ refusal: 'close', accepted })
  await leading
  return false
}

/** Closes the stop for the orders that `ListID` among the fields names, or for all of them. */
export function closeStop(
  session: AtStop,
  action: Parameters<typeof act>[1],
  fields: object = {},
  { isTaken, ...options }: StopClosing = {},
) {
  const { stop, lines } = session
  const { ListID } = fields as { ListID?: number[] }
  const isMeant = ({ OrderID }: DITOGroupProduct) => !ListID || ListID.includes(OrderID)
  /** The stop is over without a departure, or the orders have gone from it. */
  const hasEnded = (now: StopNow) =>
    !now.stop || now.stop.DITOLocationStatusID === stopStatus.cancelled || (!!ListID && !now.lines.some(isMeant))
  const once = {
    subject: endsAt(stop, ListID ?? distinct([0, ...lines.map(({ OrderID }) => OrderID)])),
    sent: { action, ...fields },
    find: atStop(session, isTaken ?? hasEnded, stopOfOthers(session, isMeant)),
  }
  return closeBy(session, how => act(session.trip, action, fields, { stop, once, ...how, ...options }))
}

/** Closes the stop by a request to the dispatcher. A stop has only one open request at a time. */
export async function closeStopByRequest(
  session: AtStop,
  kind: number,
  orders: RequestedOrder[],
  what: { request?: object; fields: object },
): Promise<false> {
  const ids = orders.map(({ ID }) => ID)
  // The open request may be this very one, whose answer was lost.
  if (session.requests.open && !isInDoubt(subjectOf(session, ids)))
    return dialogService.deny('Điểm này có đề nghị đang chờ xử lý.')
  return closeBy(session, how => requestApproval(session, kind, orders, { ...what, ...how }))
}
