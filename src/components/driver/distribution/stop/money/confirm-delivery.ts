/*
 * Confirms the handover of goods at a stop together with the money due for them, for one order or
 * for all, and can withdraw it. The popup shares one handover object with the confirm functions,
 * which take totals and quantities from it. confirmOrder and confirmAll both end in
 * confirmDelivery, which posts and describes how to recognise that the post has already taken
 * effect. The trip is loaded again once the popup closes with an accepted answer.
 */
import type { DITOGroupProduct } from '@/records/goods-lines'
import type { Making } from '@/services/api/write'
import { dialogService } from '@/services/dialogs/dialog.service'
import { distinct, groupBy } from '@/services/values'
import { changedAtStop } from '../../../trip/stop/made-at-stop'
import { ifAsSeen } from '../../../trip/stop/stop-now'
import type { AtStop } from '../../../trip/stop/stop-session'
import { isSending, actOnOrders } from '../order-actions'
import { askPayment } from './ask-payment'
import { asPaid, paymentTypes, type CODItem } from './cod-item'
import ConfirmDeliveryPopup from './confirm-delivery.popup.vue'
import { chosenIn } from './confirm-payment'
import { isUndelivered, startHandover, type Handover } from './handover'
import { said } from './payments'

/** The goods lines of an order at the stop. */
type Order = DITOGroupProduct[]

export interface DeliveryForm {
  orders: () => Order[]
  handover: Handover
  /** True once the server has accepted, which closes the popup. */
  confirm: (order: Order) => Promise<boolean>
}

const ordersAt = ({ lines }: AtStop): Order[] => groupBy(lines, ({ OrderID }) => OrderID)

/** The driver ticks the goods that he hands over, and the money follows. He confirms one order, or all at once. */
export async function showPopupConfirmDelivery(session: AtStop) {
  // Each opening starts a new handover, so ticks from an earlier opening don't carry over.
  const handover = startHandover()
  const form: DeliveryForm = {
    handover,
    orders: () => ordersAt(session),
    confirm: order => confirmOrder(session, handover, order),
  }
  // The check for no lines also protects confirmAll: every() is true for an empty list, so its own
  // test would let an empty stop through.
  const disabled = () => !session.lines.length || isSending(session.lines)
  const buttons = [
    { text: 'Hủy bỏ' },
    { text: 'Hủy xác nhận tất cả đơn', takesAway: true, disabled, onTap: () => withdrawAll(session) },
    { text: 'Xác nhận tất cả đơn', main: true, disabled, onTap: () => confirmAll(session, handover) },
  ]
  const isDone = await dialogService.popup({
    title: 'Xác nhận giao hàng',
    body: ConfirmDeliveryPopup,
    popupdata: form,
    buttons,
  }).closed
  if (isDone) await session.reload()
}

interface Delivered {
  /** The order. Absent: all orders of the stop. */
  ID?: number
  ListGroup: ReturnType<Handover['delivered']>
  CODItem?: CODItem
  InputInt1?: number
}

/** What the driver sees of the goods that he hands over. */
const seenOf = (lines: Order) =>
  lines.map(line => [line.ID, isUndelivered(line), line.QuantityTranfer, line.QuantityBBGN])

/**
 * An order's post has its own subject. A post for all also covers the subject of each order: with
 * orders 5 and 6 at stop 9, "handed over all at 9" covers "handed over 5 at 9" and "handed over 6
 * at 9".
 */
async function confirmDelivery(session: AtStop, lines: Order, fields: Delivered, body: Making): Promise<boolean> {
  const { ID = 'all', ListGroup, CODItem, InputInt1 } = fields
  const subjectOf = (order: number | 'all') => `handed over ${order} at ${session.stop.ID}`
  const sent = new Map(ListGroup.map(({ ID, QuantityBBGN }) => [ID, QuantityBBGN]))
  const once = {
    subject: subjectOf(ID),
    covers: fields.ID ? [] : distinct(lines.map(({ OrderID }) => subjectOf(OrderID))),
    sent: { ListGroup, InputInt1, Price: CODItem?.Price, Note: CODItem?.Note },
    find: changedAtStop(session, {
      part: now =>
        now.lines
          .filter(({ ID }) => sent.has(ID))
          .map(line => ({ ID: line.ID, isOpen: isUndelivered(line), quantity: line.QuantityBBGN })),
      // Counts as made only if each sent line is still there, is no longer undelivered and has the
      // quantity sent. If 0 and 5 were sent and the lines now show 0 and 4, it isn't made; nor is
      // it if a line is gone.
      isMade: now =>
        now.length === sent.size && now.every(({ ID, isOpen, quantity }) => !isOpen && quantity === sent.get(ID)),
    }),
  }
  return !!(await actOnOrders(session, 'confirmDeliveryAndCod', lines, body, { refusal: 'question', once }))
}

/** How goods are paid that are confirmed line by line: the type can always be chosen, the company never. */
function paymentFor(session: AtStop, Price: number, type?: number | null): CODItem {
  // A contract type of null or 0 falls back to the first way in the list.
  const listPaymentType = paymentTypes(session, type)
  return {
    listPaymentType,
    Price,
    Note: '',
    StatusID: said.collected,
    isAllowChangePaymentMethod: true,
    isAllowChangeCustomerBanking: false,
    paymentTypeID: type || listPaymentType[0]?.ID,
  }
}

async function confirmOrder(session: AtStop, { total, delivered }: Handover, order: Order): Promise<boolean> {
  // Groups come from existing lines, so there is a first one. It speaks for the whole order.
  const [{ OrderID, TypeOfContractPaymentID }] = order
  const linesOf = ({ lines }: AtStop) => lines.filter(line => line.OrderID === OrderID)
  const fields = { ID: OrderID, ListGroup: delivered(order) }
  // An order that costs nothing skips the payment form and is posted without a CODItem. The post
  // still depends on the goods being as the driver saw them.
  if (!total(order)) {
    const body = ifAsSeen(session, now => seenOf(linesOf(now)), fields, 'hàng hóa')
    return confirmDelivery(session, order, fields, body)
  }
  const item = { ...paymentFor(session, total(order), TypeOfContractPaymentID), OrderID }
  return !!(await askPayment(session, {
    item,
    // The number of undelivered lines is part of what is compared, so a change in the handover
    // shows even when the amount stays the same.
    owed: now => [{ OrderID, RoutePrice: total(linesOf(now)), status: linesOf(now).filter(isUndelivered).length }],
    save(CODItem, ifOwed) {
      const sent = { ...fields, CODItem, ...chosenIn(CODItem) }
      // The quantities are taken again from the session that ifOwed passes in, not from the start
      // of the confirmation.
      const body = ifOwed(now => ({ ...sent, ListGroup: delivered(linesOf(now)) }))
      return confirmDelivery(session, order, sent, body)
    },
  }))
}

/** Confirms all orders. Their money counts as paid in the first of the ways to pay. */
function confirmAll(session: AtStop, { total, delivered }: Handover) {
  // One order without any undelivered line blocks the whole action. An order with one open and one
  // delivered line still passes.
  if (!ordersAt(session).every(order => order.some(isUndelivered))) {
    return dialogService.deny('Không thể xác nhận tất cả đơn hàng vì có đơn hàng đã được xác nhận giao.')
  }
  function confirm() {
    // Worked out at each tap. A negative order counts as 0 and doesn't reduce the others: 300 and
    // -50 give 300, not 250.
    const owed = ordersAt(session).reduce((sum, order) => sum + Math.max(total(order), 0), 0)
    // No contract type is passed, so the first way to pay applies. If that is "nothing", asPaid
    // sets the price to 0.
    const CODItem = asPaid({ ...paymentFor(session, owed), isConfirmAll: true })
    // With nothing owed the spread adds no fields, so the post has neither a CODItem nor a way to
    // pay.
    const fields = { ListGroup: delivered(session.lines), ...(owed > 0 && { CODItem, ...chosenIn(CODItem) }) }
    const body = ifAsSeen(session, now => [total(now.lines), seenOf(now.lines)], fields, 'hàng hóa')
    return confirmDelivery(session, session.lines, fields, body)
  }
  const question = 'Bạn có chắc muốn xác nhận giao hàng tất cả đơn hàng này?'
  return untilAccepted('Xác nhận giao tất cả đơn hàng', question, confirm)
}

function withdrawAll(session: AtStop) {
  const question =
    'Hủy xác nhận giao hàng đồng thời đặt lại thông tin thu tiền COD và xóa tất cả hàng lấy về. Bạn có chắc muốn hủy?'
  // Withdrawing twice does no harm.
  const withdraw = async () =>
    !!(await actOnOrders(session, 'unConfirmDeliveryAndCod', session.lines, {}, { refusal: 'question' }))
  return untilAccepted('Xác nhận hủy giao hàng', question, withdraw, true)
}

/** A question that stays open until the server has accepted the answer. */
const untilAccepted = async (title: string, body: string, onTap: () => Promise<boolean>, takesAway = false) =>
  !!(await dialogService.popup({
    title,
    body,
    buttons: [{ text: 'Đóng' }, { text: 'Xác nhận', main: true, takesAway, onTap }],
  }).closed)
