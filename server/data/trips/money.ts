/*
 * Builds running trips with something to pay or to confirm at a stop. `owing` does most of the
 * work: it replaces the goods of the first delivery with three orders and derives the stop's
 * payments, the trip's cash list and the total from them. Its arguments vary the stop and the
 * single lines, while the trips choose the way of paying by switches and tenant. One trip adds
 * lines after `owing` has run, and one does without it and stands at the pick-up.
 */
import { paidIn } from '../../../src/records/cod.ts'
import { stopKind, stopStatus, type DITOLocation } from '../../../src/records/distribution.ts'
import type { DITOGroupProduct } from '../../../src/records/goods-lines.ts'
import { sum } from '../../../src/services/values.ts'
import { arrived } from '../arrived.ts'
import { shops, warehouses } from '../places.ts'
import { owed } from '../trip-load.ts'
import type { SampleTrip } from './index.ts'

/**
 * The text is encoded because it contains spaces and `|`, which cannot stand unescaped in a query.
 */
const account = {
  FilePath: `/dev/qr/v1/create-qr-code/?size=200x200&data=${encodeURIComponent('970436|0071000123456|MEKONG EXPRESS')}`,
  AccountNumber: '0071000123456',
  AccountName: 'Ngân hàng Sông Hậu',
  CompanyName: 'Công ty Vận tải Mekong Express',
}

/** The driver stands at the first delivery, where three orders are to be paid. */
const owing =
  (
    stop: Partial<DITOLocation>,
    line: (order: number) => Partial<DITOGroupProduct> = () => ({}),
  ): SampleTrip['adjust'] =>
  record => {
    // A delivery with at least one goods line is required, since that line is the pattern for all
    // three orders.
    const delivery = record.ListLocation.find(({ LocationType }) => LocationType === stopKind.delivery)!
    const [first] = record.ListGroupProduct.filter(({ CATLocationToID }) => CATLocationToID === delivery.LocationID)
    // The orders cost 1,250,000, 2,500,000 and 3,750,000. What `line` returns is spread last, so
    // it can replace any of these values, even the price.
    const orders = [1, 2, 3].map((order): DITOGroupProduct => ({
      ...first,
      ID: first.ID * 10 + order,
      OrderID: first.OrderID * 10 + order,
      OrderCode: `${first.OrderCode}-${order}`,
      RoutePrice: order * 1_250_000,
      TypeOfContractPaymentID: paidIn.cash,
      ...line(order),
    }))
    // `stop` comes after the arrival, so a caller can take it back: `Object.assign` also copies a
    // `DateCome` that is undefined.
    Object.assign(delivery, { ...arrived(), ...stop })
    // `owed` gets one order at a time, so the stop has a payment for each order instead of one for
    // all.
    delivery.ListPaymentDirect = orders.map(order => owed([order]))
    // Other lines for this place are dropped, and those of the other deliveries stay. The new
    // orders stand first, which the trip `TIEN-DONG` relies on.
    record.ListGroupProduct = [
      ...orders,
      ...record.ListGroupProduct.filter(({ CATLocationToID }) => CATLocationToID !== delivery.LocationID),
    ]
    // Only these three orders are listed, so the total is 7,500,000 unless `line` changes the
    // prices; what other deliveries cost is not in it.
    record.ListCOD = orders.map(({ OrderCode, RoutePrice }) => ({ OrderCode: OrderCode!, CODPrice: RoutePrice }))
    record.TripCODPriceTotal = sum(record.ListCOD, 'CODPrice')
  }

/**
 * A trip that gives `fields` without spreading these loses the cash switches and the account.
 */
const usual = {
  state: 'running',
  done: 1,
  pickUps: [warehouses[0]],
  deliveries: shops.slice(0, 2),
  fields: {
    IsMobileTruckConfirmCODDelivery: true,
    IsMobileTruckConfirmCODDeliveryAllowChangePaymentMethod: true,
    IsMobileTruckConfirmCODDeliveryAllowChangeCustomerBanking: true,
    SYSCustomerID: 10,
    SYSCustomerShortName: 'Mekong Express',
    PaymentConfig: account,
  },
} satisfies Partial<SampleTrip>
/**
 * Several trips can share this function, as it keeps nothing between calls and makes new orders
 * for each record.
 */
const cod = owing({ IsMobileTruckConfirmCODDelivery: true })

/** Lines that are priced one by one: goods, what is sold with them, and a gift. */
const priced = (order: number): Partial<DITOGroupProduct> => ({ CODUnitPrice: order * 12_500, Tax: 8 })

/** Money at a stop: cash on delivery by the ways of the tenants, freight, and goods confirmed with what they cost. */
export const money: SampleTrip[] = [
  { ...usual, code: 'TIEN-COD', driver: 'cash', adjust: cod },
  // A whole delivery: arrival, papers and cash are still to come.
  {
    ...usual,
    code: 'TIEN-GIAO',
    driver: 'delivers',
    adjust: owing({
      IsMobileTruckConfirmCODDelivery: true,
      DITOLocationStatusID: stopStatus.planned,
      DateCome: undefined,
    }),
    fields: { ...usual.fields, IsMobilePODLocationLeave: true },
  },
  {
    ...usual,
    code: 'TIEN-CUOC',
    driver: 'freight',
    adjust: owing({ IsMobileTruckConstraintDirectPayment: true }),
    fields: { ...usual.fields, IsMobileTruckConfirmCODDelivery: false },
  },
  {
    ...usual,
    code: 'TIEN-DON',
    driver: 'eachorder',
    adjust: cod,
    fields: { ...usual.fields, IsMobileTruckConfirmCODDeliveryPerOrder: true },
  },
  {
    ...usual,
    code: 'TIEN-DONG',
    driver: 'eachline',
    fields: {
      ...usual.fields,
      IsMobileTruckConfirmCODDelivery: false,
      IsMobileTruckAllowDriverToConfirmCODByLineItem: true,
    },
    // `owing` runs first: it puts order 1 at the head of the list, where the next line picks it
    // up. The lines added afterwards are not in `ListCOD`, so the trip's total remains that of the
    // three orders.
    adjust(record) {
      owing({}, priced)!(record)
      const [line] = record.ListGroupProduct
      // Copying the line keeps its order ID, so both additions belong to order 1.
      const addedLine = { ...line, CODUnitPrice: 4000, Tax: 0 }
      // IDs build on the parent's: if that is 51, this line is 510 and the gift 511.
      // `SaleParentID` ties only this one to the goods it is sold with.
      record.ListGroupProduct.push({
        ...addedLine,
        ID: line.ID * 10,
        SaleParentID: line.ID,
        ProductName: 'Vỏ két nhựa',
      })
      // The gift costs nothing and has no parent line.
      record.ListGroupProduct.push({
        ...addedLine,
        ID: line.ID * 10 + 1,
        CODUnitPrice: 0,
        IsPOSM: true,
        ProductName: 'Ly thủy tinh',
      })
    },
  },
  {
    ...usual,
    code: 'TIEN-PICK',
    driver: 'picks',
    done: 0,
    fields: { IsMobileTruckConstraintDriverConfirmPick: true },
    // No orders are made here, and the trip's own `fields` replace the usual ones, so the cash
    // switches are absent too.
    adjust: ({ ListLocation: [pickUp] }) => Object.assign(pickUp, { ...arrived(), DriverConfirmPickStatusID: 1 }),
  },

  // Tenants with rules of their own
  { ...usual, code: 'TIEN-YUT', driver: 'yut', site: 'yut', adjust: cod },
  { ...usual, code: 'TIEN-LORBACENT', driver: 'lorbacent', site: 'lorbacent', adjust: cod },
  { ...usual, code: 'TIEN-DULVEC', driver: 'dulvec', site: 'dulvec', adjust: cod },
  { ...usual, code: 'TIEN-GWENDORA', driver: 'gwendora', site: 'gwendora', adjust: cod },
  {
    ...usual,
    code: 'CUOC-MERIDOX',
    driver: 'plainfreight',
    site: 'meridox',
    adjust: owing({ IsMobileTruckConstraintDirectPayment: true }),
  },
  {
    ...usual,
    code: 'TIEN-7PK',
    driver: '7pk',
    site: '7pk',
    adjust: owing({ IsMobileTruckSurveyWhenConfirmCOD: true }),
    atLines: { IsCancelDelivery: false },
    fields: {
      ...usual.fields,
      ListTripSurvey: ['Cửa hàng có chỗ đậu xe không?', 'Khách có kiểm hàng trước khi nhận không?'].map(
        SurveyQuestion => ({ SurveyQuestion }),
      ),
    },
  },
]
