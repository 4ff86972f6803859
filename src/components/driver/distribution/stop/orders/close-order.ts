import type { DITOGroupProduct } from '@/records/goods-lines'
import type { ServerReply } from '@/records/reply'
import { refuse } from '@/services/api/refuse'
import { dialogService } from '@/services/dialogs/dialog.service'
import { top } from '@/services/navigation'
import { hasPosition } from '@/trips/actions'
import { endedOnce } from '../failures/ended-once'
import { stopOfOthers, type Parted } from '../failures/stop-of-others'
import { actOnOrders } from '../order-actions'
import type { AtStop } from '../../../trip/stop/stop-session'
import { backToView1, dropFigures, ordersAt } from '../../../trip/orders/order-work'
import { endsAt, isWaiting, type StopOrder } from '../../../trip/orders/stop-orders'
import { endStop } from './end-stop'
import { endings, type Closing } from './endings'
import { listPOD7pk } from './order-papers'
import PapersWanted from './papers-wanted.popup.vue'

/** Closes one order of a stop: the driver photographs its papers, confirms, and goes on with the next order. */
export async function closeOrder(closing: Closing) {
  const { session, order, ending, own } = closing
  const seen = { ...session }
  if (!order.HasUpload && own && !(await own.mayPhotograph(session))) return
  if (order.HasUpload || (await wantsToPhotograph(closing)))
    await listPOD7pk(session, order, { ending, close: () => send(closing, seen), papers: own?.papers(session, order) })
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

/** Posts the end of the order. False: it is not closed, and the driver has been told. */
async function send(closing: Closing, seen: AtStop): Promise<boolean> {
  const { session, order, ending, own } = closing
  const { action, fields, marks } = { ...endings[ending], ...(own && { action: own.action }) }
  /** An earlier try has ended the order, with other entries. */
  let earlier: Parted | undefined
  function accepted(reply: Parted, isAsSent: boolean) {
    if (ending !== 'deliver') delete session.work.cards[ending][order.OrderID]
    if (!isAsSent) return void (earlier = reply)
    dropFigures(session, order)
    session.lines = session.lines.map(line => (line.OrderID === order.OrderID ? { ...line, ...marks } : line))
    // Also if the driver has closed the papers, but not if he has opened another screen.
    if (session.isInSight()) void conclude(closing, reply)
  }
  if (!hasPosition(session.trip) || (own && !(await own.mayClose(session, order)))) return false
  const isMeant = ({ OrderID }: DITOGroupProduct) => OrderID === order.OrderID
  const { body, once } = endedOnce(seen, {
    linesOf: ({ lines }) => lines.filter(isMeant),
    chosen: 'OrderID',
    ending,
    subject: endsAt(session.stop, [order.OrderID]),
    fields: { ListID: [order.OrderID], InputInt1: order.TypeOfPaymentID || -1, ...fields(closing) },
    reply: ending === 'deliver' ? undefined : stopOfOthers(session, isMeant),
  })
  const refusal = (error: string, reply: ServerReply) => refused(session, error, reply)
  const how = { done: undefined, codeRefuses: true, refusal, accepted, once }
  const name = typeof action === 'function' ? action(closing) : action
  const isClosed = !!(await actOnOrders(session, name, [order], body, how))
  if (isClosed && earlier) await showStopNow(session, earlier)
  return isClosed
}

/** Shows the refusal. If it has a code, the stop is no longer as the driver sees it, and is loaded again. */
async function refused(session: AtStop, error: string, reply: ServerReply) {
  await refuse(error, 'ok')
  if (reply.ErrorCode) await showStopNow(session, reply)
}

async function showStopNow(session: AtStop, { othersWait, NewLocationID }: Parted) {
  dialogService.closeAllPopup()
  if (othersWait) session.moveTo(NewLocationID!)
  else await backToView1(session)
}

async function conclude(closing: Closing, reply: Parted) {
  const { session, order, ending, own } = closing
  // Taken before the message: when the driver has read it, the orders may already be at another stop.
  const orders = ordersAt(session)
  const isOver = !reply.othersWait && !orders.some(isWaiting)
  if (isOver) session.work.view = 'orders'
  await dialogService.alert({ message: `Đơn hàng ${order.OrderCode} ${endings[ending].done(closing)}` })
  await (own ? own.goOn(session) : isOver ? end(closing, orders) : goOn(closing, reply))
}

function end({ session, ending }: Closing, orders: StopOrder[]) {
  const { settles, leaves } = endings[ending]
  if (settles) session.stop = { ...session.stop, IsPODUploaded: true, IsMobileTruckConfirmCODDelivery: false }
  return endStop(session, leaves(orders))
}

function goOn({ session, ending }: Closing, { NewLocationID }: ServerReply) {
  if (endings[ending].stays) return
  if (!((NewLocationID ?? 0) > 0)) return session.leave()
  if (NewLocationID === session.stop.ID) return session.reload()
  if (!session.isInSight()) return
  session.moveTo(NewLocationID!)
  // The view stays as it is, with all that has been filled in.
  top.value!.kept.work = session.work
}
