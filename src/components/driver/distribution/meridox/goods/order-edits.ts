import { requestKind, type RequestedOrder } from '@/records/action-request'
import type { DITOGroupProduct } from '@/records/goods-lines'
import { editOf, ordersAt } from '@/trips/orders/order-work'
import { cashBy, hasOutcome, hasRequest, type StopOrder } from '@/trips/orders/stop-orders'
import type { AtStop } from '@/trips/stop/stop-session'
import { allowsRequest } from '../orders'

/** Conclusions from the typed figures and the chosen stocks of a delivery's orders. */

const { cancelDelivery, partialDelivery, adjustCOD, partialDeliveryAndCOD, returnDifference } = requestKind

/** Stands among the stocks for goods that do not come back. */
const nowhere = -1

/** How much more was delivered than was taken on board. */
const difference = ({ QuantityBBGN, QuantityTranfer }: DITOGroupProduct) => (QuantityBBGN ?? 0) - (QuantityTranfer ?? 0)
const isOther = (line: DITOGroupProduct) => difference(line) !== 0
/** Not all that was taken on board has been delivered. */
const leavesGoods = ({ lines }: StopOrder) => lines.some(line => difference(line) < 0)

/** Where goods of an order go back to: as the driver says, as planned, or to the first stock that takes them. */
export function returnStock(session: AtStop, order: StopOrder): number | undefined {
  const { returnStocks: stocks } = session
  const stock = editOf(session, order)?.warehouse ?? (order.LocationReturnID || order.LocationFromID)
  return !stocks.length || stocks.some(({ ID }) => ID === stock) ? stock : stocks[0].ID
}

/** Some of the goods come back: the rest is not just lost or missing. */
const comesBack = (session: AtStop, order: StopOrder) => returnStock(session, order) !== nowhere

/** The driver himself says where undelivered goods go, not the server alone. */
const isHandled = (session: AtStop, order: StopOrder) =>
  order.isCounted || editOf(session, order)?.warehouse !== undefined

/** Where all goods go back to a stock nobody says to which. */
const goesBack = (session: AtStop, order: StopOrder) =>
  isHandled(session, order) && leavesGoods(order) && (!!session.stop.IsStockToReturn || comesBack(session, order))

/** The cash that the delivered quantities come to. */
export const cashDue = ({ lines, isCounted }: StopOrder) => Math.round(cashBy('CODBBGN', lines, isCounted))

/** The driver has collected something else. */
function hasOtherCash(session: AtStop, order: StopOrder): boolean {
  const collected = editOf(session, order)?.cod
  return collected !== undefined && !order.IsCODEdited && collected !== cashDue(order)
}

const isEdited = (session: AtStop, order: StopOrder) => order.isCounted || hasOtherCash(session, order)

/** Something at this stop is known to the driver alone. */
export const hasEdits = (session: AtStop) =>
  ordersAt(session).some(order => isEdited(session, order) || goesBack(session, order))

/** The order that the driver has to finish before he may begin with this one. */
export function orderInHand(session: AtStop, { OrderID }: StopOrder): StopOrder | undefined {
  const edited = ordersAt(session).filter(order => isEdited(session, order))
  return edited.some(order => order.OrderID === OrderID) ? undefined : edited[0]
}

/** Quantities that can only be saved, or discarded: there is nothing to ask the dispatcher for. */
export const canBeSaved = (session: AtStop, order: StopOrder) =>
  !!order.isCounted && (!leavesGoods(order) || !comesBack(session, order))

/**
 * Whether the page shows where goods of this order go back to: the driver chooses the place, or reads the one that has
 * been settled.
 */
export function asksStock(session: AtStop, order: StopOrder): boolean {
  const isBehind =
    (hasRequest(order) && order.TypeOfActionRequestID !== adjustCOD) ||
    (hasOutcome(order) && order.StatusActionID !== adjustCOD)
  const isOpen = leavesGoods(order) && !order.IsReturn && (isHandled(session, order) || !comesBack(session, order))
  return !session.stop.IsStockToReturn && (isBehind || isOpen)
}

export type OrderRequest =
  | typeof cancelDelivery
  | typeof partialDelivery
  | typeof adjustCOD
  | typeof partialDeliveryAndCOD
  | typeof returnDifference

/** By whether goods of the order go back, and whether its cash is another than expected. */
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
  [adjustCOD]: (order, back, cash) => !back && cash && allowsRequest(order, 'CODEdited'),
  [partialDeliveryAndCOD]: (order, back, cash) => back && cash && allowsRequest(order, 'PartiallyAndCODEdited'),
  [returnDifference]: (_, back, cash) => back && !cash,
}

/** The orders about which the dispatcher can be asked for this. */
export const ordersFor = (session: AtStop, kind: OrderRequest) =>
  ordersAt(session).filter(order => fits[kind](order, goesBack(session, order), hasOtherCash(session, order)))

const tellsCash: number[] = [adjustCOD, partialDeliveryAndCOD]
const tellsGoods: number[] = [partialDelivery, partialDeliveryAndCOD, returnDifference]

/** An order as the request about it begins. */
export const requested = (session: AtStop, order: StopOrder, kind: OrderRequest): RequestedOrder => ({
  OrderCode: order.OrderCode,
  ID: order.OrderID,
  ...(tellsCash.includes(kind) && { CODBBGN: String(Math.round(order.amount)) }),
  ...(kind !== adjustCOD && { LocationReturnID: returnStock(session, order) }),
  ...(tellsGoods.includes(kind) && {
    ListGroupProduct: order.lines.filter(isOther).map(({ ID, QuantityBBGN }) => ({ ID, QuantityBBGN })),
  }),
})
