import { requestKind } from '@/records/action-request'
import { stopKind, type DITOLocation, type DITOMaster } from '@/records/distribution'
import type { DITOGroupProduct } from '@/records/goods-lines'
import { distinct, groupBy } from '@/services/values'
import { goesTo, stopGoods } from '@/trips/stop/stop-goods'
import { ordersAt } from '../../trip/orders/order-work'
import { cashBy, ended, hasOutcome, hasRequest, type StopOrder } from '../../trip/orders/stop-orders'
import { isPickUp } from '../../trip/stop/stop-facts'
import type { AtStop } from '../../trip/stop/stop-session'

/** The goods lines at a stop. For deliveries, this tenant also lists cancelled and finished orders. */
export const linesOf = (trip: DITOMaster, stop: DITOLocation) =>
  stop.LocationType === stopKind.delivery ? trip.ListGroupProduct.filter(goesTo(stop)) : stopGoods(trip, stop)

/** Whether all orders have their papers. True as well if the office has taken all orders away. */
export const hasAllPapers = ({ lines }: AtStop) =>
  groupBy(lines, line => line.OrderID).every(own => own.some(({ HasUpload }) => HasUpload))

export const openTab = ({ work }: AtStop, tab: AtStop['work']['tab']) => void (work.tab = tab)

/** The sums of a stop's orders. */
export function totals(session: AtStop) {
  const orders = ordersAt(session).map(({ lines, isCounted }) => ({
    taken: cashBy('CODTransfer', lines, isCounted),
    delivered: cashBy('CODBBGN', lines, isCounted),
  }))
  return {
    orders: orders.length,
    withCash: orders.filter(({ taken, delivered }) => taken > 0 || delivered > 0).length,
    cash: orders.reduce((total, { taken, delivered }) => total + (isPickUp(session) ? taken : delivered), 0),
  }
}

/** The types of packages whose goods are weighed or measured. All others are counted in whole numbers. */
const fractionTypes = [42, 43]
export const hasFractions = ({ TypeOfPackageID }: DITOGroupProduct) => fractionTypes.includes(TypeOfPackageID ?? 0)

export const phonesOf = ({ lines }: StopOrder) =>
  distinct(
    lines.flatMap(({ CellPhone1, CellPhone2 }) => [CellPhone1, CellPhone2]).filter(number => !!number),
  ) as string[]

/** Whether the driver may send this request for an order. Without a setting all requests are allowed. */
export const allowsRequest = ({ ActionConfigs }: Pick<DITOGroupProduct, 'ActionConfigs'>, key: string) =>
  !ActionConfigs || ActionConfigs.includes(key)

const waits: Record<number, string | undefined> = { 1: 'Đang chờ duyệt', 2: 'Đang được xử lý' }

/** The state of an order's request, or its outcome. */
export function requestWord(order: StopOrder): string {
  if (hasRequest(order)) return waits[order.StatusActionRequestID!] ?? ''
  // The shared texts have no entry for this outcome.
  if (order.StatusActionID === requestKind.returnDifference) return 'Trả về chênh lệch'
  if (hasOutcome(order)) return ended[order.StatusActionID!]?.text ?? ''
  return order.IsCancelDelivery ? 'HỦY GIAO' : ''
}

/** A search among the orders of a stop, by a part of the order's or the product's code. */
export interface OrderSearch {
  kind: 11 | 22
  text: string
}
export const searchKinds = [
  { ID: 11, Name: 'Tìm đơn hàng', placeholder: 'Nhập mã đơn hàng' },
  { ID: 22, Name: 'Tìm hàng hoá', placeholder: 'Nhập mã hàng hoá' },
]

/** The orders that match a search. A search for products leaves only the matching lines. */
export function found(orders: StopOrder[], { kind, text }: OrderSearch): StopOrder[] {
  if (!text) return orders
  if (kind === 11) return orders.filter(({ OrderCode }) => OrderCode?.includes(text))
  return orders
    .map(order => ({ ...order, lines: order.lines.filter(({ ProductCode }) => ProductCode?.includes(text)) }))
    .filter(({ lines }) => lines.length)
}
