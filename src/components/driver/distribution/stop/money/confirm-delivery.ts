import type { DITOGroupProduct } from '@/records/goods-lines'
import { dialogService } from '@/services/dialogs/dialog.service'
import { distinct, groupBy } from '@/services/values'
import { atStop } from '../../../trip/stop/made-at-stop'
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
  const handover = startHandover()
  const form: DeliveryForm = {
    handover,
    orders: () => ordersAt(session),
    confirm: order => confirmOrder(session, handover, order),
  }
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

async function confirmDelivery(session: AtStop, lines: Order, fields: Delivered): Promise<boolean> {
  const { ID = 'all', ListGroup, CODItem, InputInt1 } = fields
  const subjectOf = (order: number | 'all') => `handed over ${order} at ${session.stop.ID}`
  const isThere = (now: Order) =>
    ListGroup.every(sent =>
      now.some(line => line.ID === sent.ID && !isUndelivered(line) && line.QuantityBBGN === sent.QuantityBBGN),
    )
  const once = {
    subject: subjectOf(ID),
    covers: fields.ID ? [] : distinct(lines.map(({ OrderID }) => subjectOf(OrderID))),
    sent: { ListGroup, InputInt1, Price: CODItem?.Price, Note: CODItem?.Note },
    find: atStop(session, now => isThere(now.lines)),
  }
  return !!(await actOnOrders(session, 'confirmDeliveryAndCod', lines, fields, { refusal: 'question', once }))
}

/** How goods are paid that are confirmed line by line: the type can always be chosen, the company never. */
function paymentFor(session: AtStop, Price: number, type?: number | null): CODItem {
  const listPaymentType = paymentTypes(session, type)
  return {
    listPaymentType,
    Price,
    Note: '',
    StatusID: said.collected,
    isAllowChangePaymentMethod: true,
    isAllowChangeCustomerBanking: false,
    paymentTypeID: type ?? listPaymentType[0]?.ID,
  }
}

async function confirmOrder(session: AtStop, { total, delivered }: Handover, order: Order): Promise<boolean> {
  const [{ OrderID, TypeOfContractPaymentID }] = order
  const fields = { ID: OrderID, ListGroup: delivered(order) }
  if (!total(order)) return confirmDelivery(session, order, fields)
  const item = { ...paymentFor(session, total(order), TypeOfContractPaymentID), OrderID }
  const save = (CODItem: CODItem) => confirmDelivery(session, order, { ...fields, CODItem, ...chosenIn(CODItem) })
  return !!(await askPayment({ item, account: session.trip.PaymentConfig, save }))
}

/** Confirms all orders. Their money counts as paid in the first of the ways to pay. */
function confirmAll(session: AtStop, { total, delivered }: Handover) {
  const orders = ordersAt(session)
  if (!orders.every(order => order.some(isUndelivered))) {
    return dialogService.deny('Không thể xác nhận tất cả đơn hàng vì có đơn hàng đã được xác nhận giao.')
  }
  const owed = orders.reduce((sum, order) => sum + Math.max(total(order), 0), 0)
  const CODItem = asPaid({ ...paymentFor(session, owed), isConfirmAll: true })
  const fields = { ListGroup: delivered(orders.flat()), ...(owed > 0 && { CODItem, ...chosenIn(CODItem) }) }
  const question = 'Bạn có chắc muốn xác nhận giao hàng tất cả đơn hàng này?'
  return untilAccepted('Xác nhận giao tất cả đơn hàng', question, () => confirmDelivery(session, session.lines, fields))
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
