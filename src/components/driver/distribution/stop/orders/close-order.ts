import type { ServerReply } from '@/records/reply'
import { refuse } from '@/services/api/refuse'
import { dialogService } from '@/services/dialogs/dialog.service'
import { top } from '@/services/navigation'
import { hasPosition } from '@/trips/actions'
import { stopOfOthers, type Parted } from '../failures/stop-of-others'
import { atStop, type StopNow } from '../../../trip/stop/made-at-stop'
import { actOnOrders } from '../order-actions'
import type { AtStop } from '../../../trip/stop/stop-session'
import { backToView1, ordersAt, type Ending } from '../../../trip/orders/order-work'
import { endsAt, isDelivered, isWaiting, ordersOf, orderStatus, type StopOrder } from '../../../trip/orders/stop-orders'
import { endStop } from './end-stop'
import { endings, type Closing } from './endings'
import { listPOD7pk } from './order-papers'
import PapersWanted from './papers-wanted.popup.vue'

/** Closes one order of a stop: the driver photographs its papers, confirms, and goes on with the next order. */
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

/**
 * Whether the server has ended an order in this way. One that is delivered later the same day waits at another stop.
 */
const hasEnded =
  ({ stop }: AtStop, { OrderID }: StopOrder, ending: Ending) =>
  ({ trip }: StopNow): boolean => {
    const lines = trip.ListGroupProduct.filter(line => line.OrderID === OrderID)
    if (ending === 'deliver') return isDelivered(lines)
    const isElsewhere = lines.some(({ OPSLocationID }) => OPSLocationID && OPSLocationID !== stop.ID)
    const [order] = ordersOf(lines)
    return ending === 'cancel'
      ? order?.status === orderStatus.cancelled
      : order?.status === orderStatus.putOff || isElsewhere
  }

/** Posts the end of the order. False: it is not closed, and the driver has been told. */
async function send(closing: Closing): Promise<boolean> {
  const { session, order, ending, own } = closing
  const { action, fields, marks } = { ...endings[ending], ...(own && { action: own.action }) }
  function accepted(reply: Parted, isAsSent: boolean) {
    if (ending !== 'deliver') delete session.work.cards[ending][order.OrderID]
    if (!isAsSent) return showStopNow(session, reply)
    session.lines = session.lines.map(line => (line.OrderID === order.OrderID ? { ...line, ...marks } : line))
    // Also if the driver has closed the papers, but not if he has opened another screen.
    if (session.isInSight()) void conclude(closing, reply)
  }
  if (!hasPosition(session.trip)) return false
  const sent = { ListID: [order.OrderID], InputInt1: order.TypeOfPaymentID || -1, ...fields(closing) }
  const refusal = (error: string, reply: ServerReply) => refused(session, error, reply)
  return !!(await actOnOrders(session, typeof action === 'function' ? action(closing) : action, [order], sent, {
    done: undefined,
    codeRefuses: true,
    refusal,
    accepted,
    once: {
      subject: endsAt(session.stop, [order.OrderID]),
      sent: { ending, ...sent },
      find: atStop(
        session,
        hasEnded(session, order, ending),
        ending === 'deliver' ? undefined : stopOfOthers(session, ({ OrderID }) => OrderID === order.OrderID),
      ),
    },
  }))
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
