/*
 * Sums up a finished trip from its goods lines and from the payments noted at its stops.
 * `addResults` groups the lines by order, `cashOf` makes one cash row or none of each order, and
 * the totals of those rows go onto the same record. Quantities and payments have to be final
 * before the call, as the results are plain numbers that don't follow later changes.
 */
import { paidIn, wayToPay } from '../../src/records/cod.ts'
import type { DITOLocation } from '../../src/records/distribution.ts'
import { lineStatus, type DITOGroupProduct } from '../../src/records/goods-lines.ts'
import type { OrderCOD } from '../../src/records/money.ts'
import { groupBy, sum } from '../../src/services/values.ts'
import type { Trip } from './distribution.ts'

const isDelivered = (line: DITOGroupProduct) =>
  !line.IsCancelDelivery && line.DITOGroupProductStatusID === lineStatus.delivered

/** The cash of an order: as planned, as due for what was delivered, and as the driver says that he got it. */
function cashOf(lines: DITOGroupProduct[], stops: DITOLocation[]): OrderCOD[] {
  const [{ OrderID, OrderCode, LocationToName, TypeOfContractPaymentID: planned = paidIn.cash }] = lines
  // Where several stops name the order, the last one in the list wins.
  const payment = stops.flatMap(stop => stop.ListPaymentDirect ?? []).findLast(owed => owed.OrderID === OrderID)
  // An order without a payment row stays in if cash was planned, and an undefined type counts as
  // cash.
  if (!payment && planned !== paidIn.cash) return []
  const CODPlan = payment?.RoutePrice ?? sum(lines, 'RoutePrice')
  const carried = sum(lines, 'QuantityTranfer')
  // With 10 carried and 8 received, 0.8 of a planned 500,000 makes 400,000 due. Nothing carried
  // gives 0 instead of a division by zero.
  const share = carried ? sum(lines.filter(isDelivered), 'QuantityBBGN') / carried : 0
  const CODDelivery = Math.round(CODPlan * share)
  const CODActual = payment?.DataCOD?.Price ?? 0
  const TypeOfContractPaymentID = payment?.TypeOfContractPaymentID ?? planned
  return [
    {
      OrderCode: OrderCode!,
      OrderTon: sum(lines, 'Ton'),
      LocationToName,
      StatusDetail: !CODActual ? 'Chưa thu' : CODActual < CODDelivery ? 'Thu thiếu' : 'Đã thu',
      CODPrice: CODPlan,
      CODByDriver: CODActual,
      CODPlan,
      CODDelivery,
      CODActual,
      TypeOfContractPaymentID,
      TypeOfContractPaymentName: wayToPay(TypeOfContractPaymentID),
    },
  ]
}

/** Adds up quantities, orders and cash of a trip that is over, for the lists of completed trips. */
export function addResults({ record }: Trip) {
  const { ListGroupProduct: lines, ListLocation: stops } = record
  const orders = groupBy(lines, ({ OrderID }) => OrderID)
  const count = (holds: (lines: DITOGroupProduct[]) => unknown) => orders.filter(holds).length
  const QuantityTransfer = sum(lines, 'QuantityTranfer')
  const QuantityBBGN = sum(lines.filter(isDelivered), 'QuantityBBGN')
  const ListCOD = orders.flatMap(order => cashOf(order, stops))
  // One delivered line makes an order a success, while the cancelled and redelivery counts look at
  // its first line, so these counts need not add up to `OrderCount`.
  Object.assign(record, {
    QuantityTransfer,
    QuantityBBGN,
    QuantityDiff: QuantityTransfer - QuantityBBGN,
    OrderCount: orders.length,
    OrderSuccessCount: count(order => order.some(isDelivered)),
    OrderCancelDeliveryCount: count(([line]) => line.IsCancelDelivery && !line.IsRedelivery),
    OrderRedeliveryCount: count(([line]) => line.IsRedelivery),
    OrderRedeliveryInDayCount: count(([line]) => !line.IsCancelDelivery && line.RescheduleCount),
    ListCOD,
    TripCODPriceTotal: sum(ListCOD, 'CODPlan'),
    TripCODPriceDelivery: sum(ListCOD, 'CODDelivery'),
    TripCODPriceActual: sum(ListCOD, 'CODActual'),
    CODPriceTotal: sum(ListCOD, 'CODByDriver'),
  })
}
