import type { ServerReply } from '@/records/reply'
import { refuse } from '@/services/api/refuse'
import { dialogService } from '@/services/dialogs/dialog.service'
import { top } from '@/services/navigation'
import { hasPosition } from '../actions'
import { tell } from '../money/tell'
import type { AtStop } from '../stop/stop-session'
import { endStop } from './end-stop'
import { endings, type Closing } from './endings'
import { listPOD7pk } from './order-papers'
import { backToView1, ordersAt, type Ending } from './order-work'
import PapersWanted from './papers-wanted.popup.vue'
import { isWaiting, orderStatus, type StopOrder } from './stop-orders'

/** Closes one order of a stop: its papers are photographed, the server is told, and the driver goes on with the next one. */
export async function closeOrder(closing: Closing) {
  const { session, order, ending, own } = closing
  if (!order.HasUpload && own && !(await own.mayPhotograph(session))) return
  if (order.HasUpload || (await wantsToPhotograph(closing)))
    await listPOD7pk(session, order, { ending, close: () => send(closing), papers: own?.papers(session, order) })
}

const wantsToPhotograph = (closing: Closing) =>
  dialogService.popup({
    body: PapersWanted,
    popupdata: closing,
    buttons: [
      { text: closing.ending === 'deliver' ? 'Quay lại' : 'Bỏ qua' },
      { text: 'Chụp chứng từ', main: true, onTap: () => true },
    ],
  }).closed

/** Whether an order has ended in this way already. One that somebody has cancelled meanwhile is not delivered. */
function hasEnded(session: AtStop, { OrderID }: StopOrder, ending: Ending): boolean {
  const now = ordersAt(session).find(other => other.OrderID === OrderID)
  return ending === 'deliver' ? now?.status === orderStatus.delivered : !now || !isWaiting(now)
}

/** Answers whether the order is closed. If not, the driver has been told. */
async function send(closing: Closing): Promise<boolean> {
  const { session, order, ending, own } = closing
  const { action, fields, marks } = { ...endings[ending], ...(own && { action: own.action }) }
  function accepted(reply: ServerReply) {
    session.lines = session.lines.map(line => (line.OrderID === order.OrderID ? { ...line, ...marks } : line))
    if (ending !== 'deliver') delete session.work.cards[ending][order.OrderID]
    // Also for who has closed the papers meanwhile, but not for who is elsewhere.
    if (session.isInSight()) void conclude(closing, reply)
  }
  // An answer was lost, and the server has it all the same.
  if (hasEnded(session, order, ending)) {
    accepted({})
    return true
  }
  if (!hasPosition(session.trip)) return false
  const sent = { ListID: [order.OrderID], InputInt1: order.TypeOfPaymentID || -1, ...fields(closing) }
  const refusal = (error: string, reply: ServerReply) => refused(session, error, reply)
  return !!(await tell(session, typeof action === 'function' ? action(closing) : action, [order], sent, {
    done: undefined,
    codeRefuses: true,
    refusal,
    accepted,
  }))
}

/** A code says that the stop is not as the driver sees it. */
async function refused(session: AtStop, error: string, { ErrorCode }: ServerReply) {
  await refuse(error, 'ok')
  if (!ErrorCode) return
  dialogService.closeAllPopup()
  await backToView1(session)
}

async function conclude(closing: Closing, reply: ServerReply) {
  const { session, order, ending, own } = closing
  // They may stand at another stop by the time that this has been read.
  const orders = ordersAt(session)
  if (!orders.some(isWaiting)) session.work.view = 'orders'
  await dialogService.alert({ message: `Đơn hàng ${order.OrderCode} ${endings[ending].done(closing)}` })
  await (own ? own.goOn(session) : goOn(closing, orders, reply))
}

async function goOn({ session, ending }: Closing, orders: StopOrder[], { NewLocationID }: ServerReply) {
  const { settles, stays, leaves } = endings[ending]
  if (!orders.some(isWaiting)) {
    if (settles) session.stop = { ...session.stop, IsPODUploaded: true, IsMobileTruckConfirmCODDelivery: false }
    return endStop(session, leaves(orders))
  }
  if (stays) return
  if (!((NewLocationID ?? 0) > 0)) return session.leave()
  if (NewLocationID === session.stop.ID) return session.reload()
  if (!session.isInSight()) return
  session.moveTo(NewLocationID!)
  // The view stays as it is, with all that has been filled in.
  top.value!.kept.work = session.work
}
