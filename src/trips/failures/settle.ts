import type { RequestedOrder } from '@/records/action-request'
import type { DITOGroupProduct } from '@/records/goods-lines'
import type { ServerReply } from '@/records/reply'
import type { WriteOptions } from '@/services/api/write'
import { dialogService } from '@/services/dialogs/dialog.service'
import { act } from '../actions'
import { said } from '../money/payments'
import { requestApproval } from '../requests/request-approval'
import { pickUpsDone } from '../stop/guards'
import { leaveBehind } from '../stop/post-step'
import { isFinished } from '../stop/stop-status'
import type { AtStop, StepRun } from '../stop/stop-session'
import { hasToWait, tellOnce } from '../stop/tell-once'

/** A guard of the departure may be asked about other ways out of a stop, too. */
export const runOf = (session: AtStop): StepRun => ({ session, step: 'locationleave', fields: {} })

/** Whether what is to be delivered has been picked up; who still has to do that is led back to the trip. */
export const isPickedUp = async (session: AtStop) => (await pickUpsDone(runOf(session))) === 'next'

/** Money has been taken for an order: the driver says whether he means it. */
export function checkConfirmedCODOrders({ trip, stop }: AtStop, what: string): boolean | Promise<boolean> {
  const isPaid = stop.ListPaymentDirect?.some(
    ({ StatusOfOrderDirectPaymentID }) => StatusOfOrderDirectPaymentID === said.collected,
  )
  if (!trip.IsMobileTruckConfirmCODDeliveryPerOrder || !isPaid) return true
  const message = `Đơn hàng đã xác nhận COD, bạn chắc chắn muốn tiếp tục ${what}?`
  return dialogService.confirm({ title: 'Thông báo', message, cancelText: 'Hủy bỏ', okText: 'Tiếp tục' })
}

/** The server took it the last time, and only its answer was lost: the stop is over, or the goods that were meant have gone from it. */
export const isTold = ({ stop, lines }: AtStop, isMeant?: (line: DITOGroupProduct) => boolean) =>
  isFinished(stop) || (!!isMeant && !lines.some(isMeant))

/**
 * Tells the server how a stop ends, once, and leads the driver on: to the stop that the server names, or back to his trip.
 * What is open closes with that; a refusal leaves it as it is.
 */
async function settle(session: AtStop, isDone: boolean, tell: (how: WriteOptions) => Promise<unknown>): Promise<false> {
  if (isDone) await leaveBehind(session)
  else if (!hasToWait(session.stop)) {
    let led: unknown
    const accepted = ({ NewLocationID }: ServerReply) =>
      void (led = (NewLocationID ?? 0) > 0 ? session.moveTo(NewLocationID!) : leaveBehind(session))
    await tellOnce(
      session.stop,
      tell({ refusal: 'close', accepted }).then(() => led),
    )
  }
  return false
}

/** `ListID` names the orders that are meant; without it, all of them are. */
export function settleBy(session: AtStop, action: Parameters<typeof act>[1], fields: object = {}, more?: WriteOptions) {
  const { ListID } = fields as { ListID?: number[] }
  const isDone = isTold(session, ListID && (({ OrderID }) => ListID.includes(OrderID)))
  return settle(session, isDone, how => act(session.trip, action, fields, { stop: session.stop, ...how, ...more }))
}

/** Asks the dispatcher for it instead. He is asked about one thing at a time. */
export const settleByRequest = (
  session: AtStop,
  kind: number,
  orders: RequestedOrder[],
  what: { request?: object; fields: object },
) => settle(session, session.requests.open, how => requestApproval(session, kind, orders, { ...what, ...how }))
