/*
 * Prepares completed trips with payments to correct, and running postal trips with bags to scan.
 * Both kinds start from a shared base, and their `adjust` functions rewrite the record: `paid`
 * derives the cash list and its totals from the goods lines, `sameFuel` splits those lines into
 * more orders, and `mail` gives the stops their codes and builds the bags from them. Where two of
 * these steps meet, the split comes before the payments.
 */
import { paidIn, wayToPay } from '../../../src/records/cod.ts'
import type { DITOMaster } from '../../../src/records/distribution.ts'
import type { DITOGroupProduct } from '../../../src/records/goods-lines.ts'
import { sum } from '../../../src/services/values.ts'
import { shops, warehouses } from '../places.ts'
import type { SampleTrip } from './index.ts'

const completed = { state: 'completed', pickUps: [warehouses[0]] } satisfies Partial<SampleTrip>

/** What the orders of a completed trip were to pay, and have paid: the first one less than it owes. */
function paid(record: Parameters<NonNullable<SampleTrip['adjust']>>[0]) {
  // An order can have several lines. Only the first of each order is kept, so its `RoutePrice`
  // counts once.
  const orders = record.ListGroupProduct.filter(
    (line, i, lines) => lines.findIndex(({ OrderID }) => OrderID === line.OrderID) === i,
  )
  // Orders alternate between cash and transfer, starting with cash. With prices of 500,000 and
  // 300,000, the first has paid 400,000 and the second all of its 300,000.
  record.ListCOD = orders.map(({ OrderCode, LocationToName, RoutePrice = 0 }, i) => {
    const TypeOfContractPaymentID = i % 2 ? paidIn.transfer : paidIn.cash
    return {
      OrderCode: OrderCode!,
      LocationToName,
      StatusDetail: i ? 'Đã thu' : 'Thu thiếu',
      CODPlan: RoutePrice,
      CODDelivery: RoutePrice,
      CODActual: i ? RoutePrice : RoutePrice - 100_000,
      TypeOfContractPaymentID,
      TypeOfContractPaymentName: wayToPay(TypeOfContractPaymentID),
    }
  })
  // The names on the left follow the order of the fields below. The same two orders give 800,000,
  // 800,000 and 700,000.
  const [TripCODPriceTotal, TripCODPriceDelivery, TripCODPriceActual] = (
    ['CODPlan', 'CODDelivery', 'CODActual'] as const
  ).map(field => sum(record.ListCOD!, field))
  Object.assign(record, { TripCODPriceTotal, TripCODPriceDelivery, TripCODPriceActual })
}

/** One product on two orders of each place, each with a factor of its own. */
function sameFuel(record: DITOMaster) {
  const fuel = {
    ProductID: 71,
    ProductCode: 'DO005',
    ProductName: 'Dầu DO 0,05S',
    Unit: 'Lít',
    RON: '',
    InvoiceNote: 'HD-2207',
  }
  record.ListGroupProduct = record.ListGroupProduct.flatMap(line =>
    [0.6, 0.5].map((factor, i): DITOGroupProduct => ({
      ...line,
      ...fuel,
      ID: line.ID * 10 + i,
      OrderID: line.OrderID * 10 + i,
      OrderCode: `${line.OrderCode}-${i + 1}`,
      CATLocationToName: line.LocationToName,
      VCFTransfer: factor,
      VCFBBGN: factor,
      QuantityConfigTransfer: 1000,
      QuantityConfigBBGN: 1000,
      ReimbursementPrice: 18_500,
    })),
  )
}

/** A post office is known by six digits, and a bag by those of the two that it travels between. */
const mail =
  (month: number): SampleTrip['adjust'] =>
  record => {
    // Codes must be set before the bags are made, which copy them. Stops get 701000, 701010,
    // 701020 and so on.
    record.ListLocation.forEach((stop, i) => (stop.LocationCode = `70${1000 + i * 10}`))
    const [from, ...offices] = record.ListLocation
    // Two bags go from the first stop to each later one. The bag's ID adds 1 to 6 for three
    // offices; beyond four offices the sum would reach the next trip's range. Both postal trips
    // have the same stop codes, so only `month` keeps their bag codes apart.
    record.ListBD10 = offices.flatMap((to, i) =>
      [1, 2].map(bag => ({
        ID: record.ID * 10 + i * 2 + bag,
        Code: `${from.LocationCode}${to.LocationCode}${month}${i}00${bag}`,
        LocationFromCode: from.LocationCode,
        LocationToCode: to.LocationCode,
        LocationFromID: from.LocationID,
        LocationToID: to.LocationID,
        ReferOPSLocationFromID: from.ID,
        StatusID: 1,
      })),
    )
  }
const postal = {
  site: 'buuchinh',
  state: 'running',
  done: 1,
  pickUps: [warehouses[0]],
  deliveries: shops.slice(0, 3),
  settings: { IsMobileTruckAllowScanBD10: true },
  fields: { IsMobileTruckAllowScanBD10: true },
} satisfies Partial<SampleTrip>

/** Trips that are over and can still be put right, and postal vehicles that meet on the road. */
export const later: SampleTrip[] = [
  {
    ...completed,
    code: 'SUA-1',
    driver: 'corrects',
    deliveries: shops.slice(0, 2),
    adjust: paid,
    fields: { ListConfigEditTripInfoByService: [{ ServiceOfOrderID: 1, FieldApplyIds: [1, 4, 7] }] },
    settings: { MobileTruckConfigEditTripInfoMaxEditTimes: 2, IsMobileTruckAllowChangeQuantityByOrder: true },
  },
  {
    ...completed,
    code: 'SUA-DAU',
    driver: 'correctsfuel',
    deliveries: shops.slice(0, 2),
    // `paid` has to come second, as it reads the order codes that `sameFuel` creates. The other
    // way round, the cash list would name orders that no line has any more.
    adjust(record) {
      sameFuel(record)
      paid(record)
    },
    settings: { MobileTruckConfigEditTripInfoMaxEditTimes: 2, IsMobileTruckStockGetByProductDelivery: true },
  },
  { ...postal, code: 'DITHU-1', driver: 'mail', adjust: mail(2607) },
  { ...postal, code: 'DITHU-2', driver: 'mailpartner', adjust: mail(2608) },
]
