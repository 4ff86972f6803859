import type { ActionRequest } from '@/records/action-request'
import { apiService } from '@/services/api/api.service'
import { read, type ReadOptions } from '@/services/api/read'
import type { WriteOptions } from '@/services/api/write'
import { dialogService } from '@/services/dialogs/dialog.service'
import { whileSending } from '../order-actions'
import { withdraw } from '../../../trip/requests/asked-once'
import { requestApproval } from '../request-approval'
import { placeOf } from '../../../trip/stop/beside-stop'
import type { AtStop } from '../../../trip/stop/stop-session'
import { backToView1, type CardEnding, type OrderCard } from '../../../trip/orders/order-work'
import type { StopOrder } from '../../../trip/orders/stop-orders'
import { agreed, asksWhereTo } from './later-time'

/** An order's open request to the dispatcher. Null: there is none. */
export const openRequest = (session: AtStop, OrderID: number, how?: ReadOptions) =>
  read<ActionRequest>(apiService.url.DOD.Distribution_ActionRequest_Item, { ...placeOf(session), OrderID }, how)

/** An order's request to the dispatcher. Undefined: the flow ends here. */
export async function requestFor(session: AtStop, { OrderID }: StopOrder): Promise<ActionRequest | undefined> {
  const request = await openRequest(session, OrderID)
  // The dispatcher has answered meanwhile.
  if (request === null) await session.reload()
  return request ?? undefined
}

/** Asks the dispatcher to allow the card's answer. */
export async function askForOrder(
  session: AtStop,
  order: StopOrder,
  ending: CardEnding,
  kind: number,
  card: OrderCard,
) {
  const { ReasonID, ReasonNote, later } = card
  const time = later && agreed(later)
  const when = time && { ETAFrom: time.from, ETATo: time.to }
  const asked = { ID: order.OrderID, LocationReturnID: order.LocationFromID, ReasonID, ReasonNote, ...when }
  const fields = asksWhereTo(session, order, card) ? { InputBool: true } : undefined
  await confirmAndSend(session, order, ending, 'Bạn có chắc chắn muốn gửi đề nghị duyệt này không?', how =>
    requestApproval(session, kind, [asked], { request: when, fields, done: 'Đề nghị đã được tạo thành công', ...how }),
  )
}

export const cancelDriverSendRequest = (session: AtStop, order: StopOrder, ending: CardEnding, { ID }: ActionRequest) =>
  confirmAndSend(session, order, ending, 'Bạn có chắc chắn muốn huỷ đề nghị này không?', how =>
    withdraw(session, ID, { done: 'Đề nghị đã bị hủy', ...how }),
  )

/**
 * Posts after a question to the driver. Once the server has accepted, the card closes, and the stop shows the order's
 * new state.
 */
async function confirmAndSend(
  session: AtStop,
  order: StopOrder,
  ending: CardEnding,
  message: string,
  send: (how: WriteOptions) => Promise<unknown>,
) {
  if (!(await dialogService.confirm({ title: 'Xác nhận', message }))) return
  const accepted = () => delete session.work.cards[ending][order.OrderID]
  if (await whileSending([order], send({ refusal: 'close', accepted }))) await backToView1(session)
}
