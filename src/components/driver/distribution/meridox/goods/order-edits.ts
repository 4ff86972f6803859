import { requestKind, type RequestedOrder } from '@/records/action-request'
import type { DITOGroupProduct } from '@/records/goods-lines'
import { dialogService } from '@/services/dialogs/dialog.service'
import { editOf, ordersAt } from '../../../trip/orders/order-work'
import { cashBy, hasOutcome, hasRequest, type StopOrder } from '../../../trip/orders/stop-orders'
import type { AtStop } from '../../../trip/stop/stop-session'
import { allowsRequest, openTab } from '../orders'

/** What follows from the typed figures and the chosen stocks of a delivery's orders. */

const { cancelDelivery, partialDelivery, adjustCOD, partialDeliveryAndCOD, returnDifference } = requestKind

/** The entry in the list of stocks for goods that are not returned. */
const notReturned = -1

/** The delivered quantity minus the loaded one. */
const difference = ({ QuantityBBGN, QuantityTranfer }: DITOGroupProduct) => (QuantityBBGN ?? 0) - (QuantityTranfer ?? 0)
const isChanged = (line: DITOGroupProduct) => difference(line) !== 0
/** Not everything that was loaded has been delivered. */
const hasRest = ({ lines }: StopOrder) => lines.some(line => difference(line) < 0)

/**
 * The stock to which goods of an order are returned: the driver's choice, the planned one, or else the first in the
 * list.
 */
export function returnStock(session: AtStop, order: StopOrder): number | undefined {
  const { returnStocks: stocks } = session
  const stock = editOf(session, order)?.warehouse ?? (order.LocationReturnID || order.LocationFromID)
  return !stocks.length || stocks.some(({ ID }) => ID === stock) ? stock : stocks[0].ID
}

/** The undelivered goods are returned, not lost or missing. */
const isReturned = (session: AtStop, order: StopOrder) => returnStock(session, order) !== notReturned

/** The driver has entered quantities or chosen a stock for this order. */
const isEntered = (session: AtStop, order: StopOrder) =>
  order.isCounted || editOf(session, order)?.warehouse !== undefined

/** Undelivered goods of the order go back to a stock. At a stop that returns everything, no stock has to be chosen. */
const hasReturn = (session: AtStop, order: StopOrder) =>
  isEntered(session, order) && hasRest(order) && (!!session.stop.IsStockToReturn || isReturned(session, order))

/** The cash that is due for the delivered quantities. */
export const cashDue = ({ lines, isCounted }: StopOrder) => Math.round(cashBy('CODBBGN', lines, isCounted))

/** The driver has collected another amount than the one due. */
function hasOtherCash(session: AtStop, order: StopOrder): boolean {
  const collected = editOf(session, order)?.cod
  return collected !== undefined && !order.IsCODEdited && collected !== cashDue(order)
}

const isEdited = (session: AtStop, order: StopOrder) => order.isCounted || hasOtherCash(session, order)

/** The driver has entries at this stop that the server doesn't have yet. */
export const hasEdits = (session: AtStop) =>
  ordersAt(session).some(order => isEdited(session, order) || hasReturn(session, order))

/** The driver has typed figures for this order that the server doesn't have. */
function isUnsent(session: AtStop, order: StopOrder): boolean {
  const typed = editOf(session, order)?.lines ?? {}
  const isOther = session.lines.some(({ ID, QuantityBBGN }) => ID in typed && typed[ID] !== (QuantityBBGN ?? 0))
  return isOther || hasOtherCash(session, order)
}

/** Asks before typed figures of these orders are lost by this step. */
export async function mayDropFigures(session: AtStop, step: string, orders = ordersAt(session)): Promise<boolean> {
  const codes = orders.filter(order => isUnsent(session, order)).map(({ OrderCode }) => OrderCode)
  if (!codes.length) return true
  const message = `Số liệu bạn đã nhập cho đơn hàng ${codes.join(', ')} chưa được ghi nhận. Bỏ số liệu này và ${step}?`
  return dialogService.confirm({ title: 'Xác nhận', message, takesAway: true })
}

/** The same before the stop is left. Whoever keeps his figures sees them. */
export async function mayLeave(session: AtStop): Promise<boolean> {
  const may = await mayDropFigures(session, 'rời điểm')
  if (!may) openTab(session, 'goods')
  return may
}

/** The order that the driver has to finish before he may edit this one. */
export function orderInHand(session: AtStop, { OrderID }: StopOrder): StopOrder | undefined {
  const edited = ordersAt(session).filter(order => isEdited(session, order))
  return edited.some(order => order.OrderID === OrderID) ? undefined : edited[0]
}

/** The quantities can be saved without a request to the dispatcher, because no goods are returned. */
export const canBeSaved = (session: AtStop, order: StopOrder) =>
  !!order.isCounted && (!hasRest(order) || !isReturned(session, order))

/**
 * Whether the page shows the stock to which goods of this order are returned. The driver chooses it, or reads the one
 * that was decided.
 */
export function asksStock(session: AtStop, order: StopOrder): boolean {
  const isBehind =
    (hasRequest(order) && order.TypeOfActionRequestID !== adjustCOD) ||
    (hasOutcome(order) && order.StatusActionID !== adjustCOD)
  const isOpen = hasRest(order) && !order.IsReturn && (isEntered(session, order) || !isReturned(session, order))
  return !session.stop.IsStockToReturn && (isBehind || isOpen)
}

export type OrderRequest =
  | typeof cancelDelivery
  | typeof partialDelivery
  | typeof adjustCOD
  | typeof partialDeliveryAndCOD
  | typeof returnDifference

/**
 * The orders that fit each request. `back`: goods are returned. `cash`: another amount than the one due was collected.
 */
const fits: Record<OrderRequest, (order: StopOrder, back: boolean, cash: boolean) => boolean> = {
  [cancelDelivery]: (order, back, cash) =>
    !back &&
    !cash &&
    !order.isCounted &&
    !hasRequest(order) &&
    !hasOutcome(order) &&
    !!order.DateFromLeave &&
    allowsRequest(order, 'CancelDelivery'),
  [partialDelivery]: (_, back, cash) => back && !cash,
  // It says nothing of quantities, and closes the order to changes: what was typed has to be saved first.
  [adjustCOD]: (order, back, cash) => !back && cash && !order.isCounted && allowsRequest(order, 'CODEdited'),
  [partialDeliveryAndCOD]: (order, back, cash) => back && cash && allowsRequest(order, 'PartiallyAndCODEdited'),
  [returnDifference]: (_, back, cash) => back && !cash,
}

/** The orders for which this request can be sent. */
export const ordersFor = (session: AtStop, kind: OrderRequest) =>
  ordersAt(session).filter(order => fits[kind](order, hasReturn(session, order), hasOtherCash(session, order)))

const tellsCash: number[] = [adjustCOD, partialDeliveryAndCOD]
const tellsGoods: number[] = [partialDelivery, partialDeliveryAndCOD, returnDifference]

/** The entries with which the request for an order starts. */
export const requested = (session: AtStop, order: StopOrder, kind: OrderRequest): RequestedOrder => ({
  OrderCode: order.OrderCode,
  ID: order.OrderID,
  ...(tellsCash.includes(kind) && { CODBBGN: String(Math.round(order.amount)) }),
  ...(kind !== adjustCOD && { LocationReturnID: returnStock(session, order) }),
  ...(tellsGoods.includes(kind) && {
    ListGroupProduct: order.lines.filter(isChanged).map(({ ID, QuantityBBGN }) => ({ ID, QuantityBBGN })),
  }),
})
