import { stopKind } from '../../../src/records/distribution.ts'
import type { DITOGroupProduct } from '../../../src/records/goods-lines.ts'
import { arrived } from '../arrived.ts'
import { shops, warehouses } from '../places.ts'
import type { SampleTrip } from './index.ts'

/** What the orders of the first delivery are: paid in cash, free, with empties, paid by transfer. */
const kinds: Partial<DITOGroupProduct>[] = [
  { RoutePrice: 1_250_000, IsCloseToExpiredDate: true },
  { RoutePrice: 0 },
  {
    RoutePrice: 640_000,
    IsPackageReturn: true,
    StatusPackageReturnID: 1,
    ProductName: 'Bia lon Cửu Long, két 20 chai',
  },
  { RoutePrice: 3_480_000, IsPOD: true, TypeOfPaymentID: 2, TypeOfPaymentName: 'Chuyển khoản' },
]

/** The driver stands at the first delivery, with so many orders. */
const withOrders =
  (count: number): SampleTrip['adjust'] =>
  record => {
    const delivery = record.ListLocation.find(({ LocationType }) => LocationType === stopKind.delivery)!
    Object.assign(delivery, arrived())
    const isThere = ({ CATLocationToID }: DITOGroupProduct) => CATLocationToID === delivery.LocationID
    const [first] = record.ListGroupProduct.filter(isThere)
    const orders = Array.from({ length: count }, (_, i): DITOGroupProduct => ({
      ...first,
      ID: first.ID * 1000 + i,
      OrderID: first.OrderID * 1000 + i,
      OrderCode: `${first.OrderCode}-${i + 1}`,
      OPSLocationID: delivery.ID,
      StatusActionRequestID: 0,
      ...kinds[i % kinds.length],
    }))
    record.ListGroupProduct = [...orders, ...record.ListGroupProduct.filter(line => !isThere(line))]
  }

const usual = {
  site: '7pk',
  state: 'running',
  done: 1,
  pickUps: [warehouses[0]],
  deliveries: shops.slice(0, 2),
  fields: { IsMobileCancelDelivery: true },
} satisfies Partial<SampleTrip>
const questions = ['Cửa hàng có chỗ đậu xe không?', 'Khách có kiểm hàng trước khi nhận không?'].map(SurveyQuestion => ({
  SurveyQuestion,
}))

/** A stop where every order is delivered, put off or cancelled by itself; by the driver alone, or when the dispatcher allows it. */
export const orders: SampleTrip[] = [
  { ...usual, code: 'DON-1', driver: 'smallorders', adjust: withOrders(3) },
  {
    ...usual,
    code: 'DON-DUYET',
    driver: 'asksfororders',
    adjust: withOrders(3),
    fields: {
      ...usual.fields,
      IsMobileTruckRedeliverConstraintApproved: true,
      IsMobileCancelDeliveryConstraintApproved: true,
    },
  },
  {
    ...usual,
    code: 'DON-KHAOSAT',
    driver: 'surveyed',
    atStops: { IsMobileTruckSurveyWhenConfirmCOD: true },
    fields: { ...usual.fields, ListTripSurvey: questions },
    adjust: withOrders(4),
  },
  { ...usual, code: 'DON-300', driver: 'manyorders', adjust: withOrders(300) },
]
