import { requestKind } from '@/records/action-request'
import type { DITOGroupProduct } from '@/records/goods-lines'
import { dialogService } from '@/services/dialogs/dialog.service'
import { goState } from '@/services/navigation'
import { actOnOrders } from '../../stop/order-actions'
import { cashBy, type OrderEdit, type StopOrder } from '../../../trip/orders/stop-orders'
import { packed } from '../../../trip/papers/packed'
import { ifAsSeen } from '../../../trip/stop/stop-now'
import type { AtStop } from '../../../trip/stop/stop-session'
import { isFarOff, isMeant } from './far-off'
import { cashDue, orderInHand, ordersFor, requested, type OrderRequest } from './order-edits'

/**
 * The driver's changes to the orders of a delivery. He edits one order after the other. The server gets the changes
 * when he saves them, or sends a request to the dispatcher.
 */

function change({ work }: AtStop, { OrderID }: StopOrder, edit: Partial<OrderEdit>) {
  work.edits[OrderID] = { lines: {}, ...work.edits[OrderID], ...edit }
}

/** While a figure is being typed, no request can be sent. */
export const markTyping = ({ work }: AtStop, isTyping: boolean) => void (work.isTyping = isTyping)

export const typeQuantity = (session: AtStop, order: StopOrder, { ID }: DITOGroupProduct, delivered: number) =>
  change(session, order, { lines: { ...session.work.edits[order.OrderID]?.lines, [ID]: delivered }, isSent: false })

/** Enters the collected cash. If it is the amount due, it isn't stored, and follows the quantities again. */
export const typeCash = (session: AtStop, order: StopOrder, collected: number) =>
  change(session, order, { cod: collected === cashDue(order) ? undefined : collected })

export const chooseStock = (session: AtStop, order: StopOrder, warehouse: number) =>
  change(session, order, { warehouse })

/** Whether the driver may edit this order. If not, he is told which other order he has to finish first. */
export function onCheckEditingOrder(session: AtStop, order: StopOrder): boolean {
  const other = orderInHand(session, order)
  return (
    !other ||
    dialogService.deny(
      `Bạn đang thao tác với đơn hàng [${other.OrderCode}], không thể đồng thời thao tác với đơn hàng khác.`,
    )
  )
}

const confirmFigures = async (orders: StopOrder[]) =>
  !orders.some(({ lines }) =>
    lines.some(({ QuantityBBGN, QuantityTranfer }) => isFarOff(QuantityBBGN, QuantityTranfer)),
  ) || isMeant('thực giao')

export async function onSaveOrderQuantity(session: AtStop, order: StopOrder) {
  if (!(await confirmFigures([order]))) return
  const { OrderID, lines } = order
  function accepted() {
    change(session, order, { lines: {} })
    // Shown until the trip is loaded again.
    const saved = new Map(lines.map(line => [line.ID, { ...line, CODBBGN: cashBy('CODBBGN', [line], true) }]))
    session.lines = session.lines.map(line => (line.OrderID === OrderID ? (saved.get(line.ID) ?? line) : line))
  }
  const typed = session.work.edits[OrderID]?.lines ?? {}
  /** All lines go out, and the dispatcher may have changed those that the driver has left alone. */
  const others = (now: AtStop) =>
    now.lines
      .filter(line => line.OrderID === OrderID)
      .map(({ ID, QuantityTranfer, QuantityBBGN }) => [ID, QuantityTranfer, !(ID in typed) && QuantityBBGN])
  const body = ifAsSeen(session, others, { ListGroup: lines }, 'đơn hàng')
  change(session, order, { isSent: true })
  const how = { done: 'Lưu sản lượng thành công !!!', refusal: 'close', accepted } as const
  if (await actOnOrders(session, 'updateGroup', [order], body, how)) await session.reload()
}

/** Discards the quantities and the chosen stock of an order. The collected cash stays. */
export function onDiscardOrderChange(session: AtStop, order: StopOrder) {
  change(session, order, { lines: {}, warehouse: undefined })
  return session.reload()
}

/** Opens the screen for a request, with the orders that it can be about. */
export async function goToSendRequest(session: AtStop, kind: OrderRequest) {
  const orders = ordersFor(session, kind)
  if (kind !== requestKind.cancelDelivery && !(await confirmFigures(orders))) return
  const listChangedOrder = packed(orders.map(order => requested(session, order, kind)))
  goState('distribution_meridox_sendRequest', {
    ID: session.stop.ID,
    listChangedOrder,
    listChangedGroupProduct: packed([]),
    typeOfRequestID: kind,
  })
}

/** Opens the request that an order already has. */
export const goToOrderRequestDetail = ({ stop }: AtStop, OrderID: number) =>
  goState('distribution_meridox_sendRequest', { ID: stop.ID, IsViewActiveActionRequest: true, OrderID })

export const goToSendRequestReDelivery = ({ stop }: AtStop) =>
  goState('distribution_meridox_sendReDeliveryRequest', { ID: stop.ID, typeOfRequestID: requestKind.redeliverSameDay })
