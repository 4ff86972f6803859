import { paidIn } from '../../src/records/cod.ts'
import { stopKind, stopStatus, type DITOLocation } from '../../src/records/distribution.ts'
import type { DITOGroupProduct } from '../../src/records/goods-lines.ts'
import type { OrderPayment } from '../../src/records/money.ts'
import { groupBy, sum } from '../../src/services/values.ts'
import type { Trip } from './distribution.ts'

/** What a trip says of its load follows from its goods lines: totals, and the cash that its driver collects. */

export const round = (value: number) => Math.round(value * 1000) / 1000

/** The goods that are loaded or delivered at a stop. Where several deliveries go to one place, the lines name their stop. */
export const linesAt = (
  { record }: { record: Pick<Trip['record'], 'ListGroupProduct'> },
  { ID, LocationID, LocationType }: DITOLocation,
) =>
  record.ListGroupProduct.filter(line =>
    LocationType === stopKind.pickUp
      ? line.CATLocationFromID === LocationID
      : line.CATLocationToID === LocationID && (line.OPSLocationID || ID) === ID,
  )

/** The figures of a line with another quantity. */
export function quantified({ QuantityPlan: planned, Ton = 0, CBM = 0, RoutePrice = 0 }: DITOGroupProduct, now: number) {
  const share = now / planned!
  return {
    QuantityPlan: now,
    QuantityProduct: now,
    Quantity: now,
    Ton: round(Ton * share),
    CBM: round(CBM * share),
    RoutePrice: Math.round(RoutePrice * share),
  }
}

/** What is due for an order. */
export const owed = (order: DITOGroupProduct[]): OrderPayment => ({
  OrderID: order[0].OrderID,
  OrderCode: order[0].OrderCode,
  ProductName: order[0].ProductName,
  LocationFromCode: order[0].LocationFromCode,
  LocationToCode: order[0].LocationToCode,
  RoutePrice: sum(order, 'RoutePrice'),
  StatusOfOrderDirectPaymentID: null,
  DataCOD: null,
  TypeOfContractPaymentID: order[0].TypeOfContractPaymentID,
})

const byOrder = (lines: DITOGroupProduct[]) => groupBy(lines, ({ OrderID }) => OrderID)
const isCash = ([{ TypeOfContractPaymentID }]: DITOGroupProduct[]) => TypeOfContractPaymentID === paidIn.cash

/** From the first warehouse to the last customer. */
export function routeOf(stops: DITOLocation[]) {
  const first = stops.find(({ LocationType }) => LocationType === stopKind.pickUp)
  const last = stops.findLast(({ LocationType }) => LocationType === stopKind.delivery)
  return [first, last].flatMap(stop => stop?.LocationName ?? []).join(' - ')
}

/** Brings a trip's totals in line with its goods. */
export function addUp(record: Trip['record']) {
  const { ListGroupProduct: lines, ListLocation: stops, ListCOD: known } = record
  const QuantityTotal = sum(lines, 'QuantityPlan')
  const ListCOD = byOrder(lines)
    .filter(isCash)
    .map(order => ({
      ...known?.find(({ OrderCode }) => OrderCode === order[0].OrderCode),
      OrderCode: order[0].OrderCode!,
      OrderTon: round(sum(order, 'Ton')),
      CODPrice: sum(order, 'RoutePrice'),
    }))
  Object.assign(record, {
    QuantityTotal,
    TonTotal: round(sum(lines, 'Ton')),
    CBMTotal: round(sum(lines, 'CBM')),
    TotalBox: Math.ceil(QuantityTotal / 12),
    OrderCount: byOrder(lines).length,
    NumOfLocationTo: stops.filter(({ LocationType }) => LocationType === stopKind.delivery).length,
    ListCOD,
    TripCODPriceTotal: sum(ListCOD, 'CODPrice'),
  })
}

/** Has the driver collect the cash of all orders that he still delivers. What he has said of one already stays. */
export function askForCash(record: Trip['record']) {
  record.IsMobileTruckConfirmCODDelivery ||= !!record.ListCOD?.length
  for (const stop of record.ListLocation) {
    if (stop.LocationType !== stopKind.delivery || stop.DITOLocationStatusID === stopStatus.left) continue
    const said = stop.ListPaymentDirect?.filter(row => row.StatusOfOrderDirectPaymentID) ?? []
    stop.ListPaymentDirect = byOrder(linesAt({ record }, stop))
      .filter(isCash)
      .map(order => said.find(({ OrderID }) => OrderID === order[0].OrderID) ?? owed(order))
    stop.IsMobileTruckConfirmCODDelivery = stop.ListPaymentDirect.length > said.length
  }
}
