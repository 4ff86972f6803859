import type { DITOLocation } from '../../../src/records/distribution.ts'
import type { DITOGroupProduct } from '../../../src/records/goods-lines.ts'
import { arrived } from '../arrived.ts'
import { customers } from '../company.ts'
import { shops, warehouses } from '../places.ts'
import type { SampleTrip } from './index.ts'

const ways = ['Redelivery', 'ReturnDelivery', 'DeliveryFail']

/** What the deliveries allow, in their order. */
const deliveries: Partial<DITOLocation>[] = [
  { ActionConfigs: [...ways, 'CancelDelivery'] },
  { ActionConfigs: ways.flatMap(way => [way, `${way}_RequireRequest`]) },
  { ActionConfigs: [...ways, 'CancelDelivery'], IsDisableActionDeliveryFail: true },
]

/** The first delivery has three orders. The dearest has been put off twice, the last may not go back to the stock again. */
function threeOrders(line: DITOGroupProduct): DITOGroupProduct[] {
  const differences: Partial<DITOGroupProduct>[] = [
    { RoutePrice: 500_000 },
    { RoutePrice: 3_250_000, RescheduleCount: 2 },
    { RoutePrice: 0, IsNotAllowToRedeliveryToStock: true },
  ]
  return differences.map((own, i) => ({
    ...line,
    ...own,
    ID: line.ID * 10 + i,
    OrderID: line.OrderID * 10 + i,
    OrderCode: `${line.OrderCode}-${i + 1}`,
  }))
}

const usual = { state: 'running', done: 1, pickUps: [warehouses[0]], site: 'mekong' } satisfies Partial<SampleTrip>

/** Goods that are not picked up or not delivered: later, elsewhere, or not at all. */
export const failures: SampleTrip[] = [
  {
    ...usual,
    code: 'HONG-GIAO',
    driver: 'failures',
    deliveries: shops.slice(0, 3),
    fields: { MobileMaximumRedelivery: 2, NumDayRedeliveryToStock: 3 },
    settings: {
      IsMobileTruckAllowCancelOrderConstraintCustomer: true,
      ListCustomerAllowCancelOrder: customers.map(({ id }) => ({ CustomerID: id })),
    },
    adjust(record) {
      const stops = record.ListLocation.slice(1)
      stops.forEach((stop, i) => Object.assign(stop, deliveries[i]))
      Object.assign(stops[0], arrived())
      const [first, ...others] = record.ListGroupProduct
      record.ListGroupProduct = [
        ...threeOrders(first),
        ...others.filter(line => line.CATLocationToID !== first.CATLocationToID),
      ]
    },
  },
  {
    ...usual,
    code: 'HONG-CUOI',
    driver: 'laststop',
    deliveries: [shops[0]],
    deliveryActions: deliveries[0].ActionConfigs,
    fields: { IsMobileTruckEmpty: true },
    adjust: ({ ListLocation: [, last] }) => Object.assign(last, arrived()),
  },
  // The orders of this trip are due a day after the stop.
  {
    ...usual,
    code: 'HONG-PO',
    driver: 'duedates',
    site: 'quillbert',
    deliveries: shops.slice(0, 2),
    deliveryActions: ways,
    adjust: ({ ListLocation: [, first] }) => Object.assign(first, arrived()),
  },
  {
    ...usual,
    code: 'HONG-NHAN',
    driver: 'repickup',
    done: 0,
    deliveries: shops.slice(3, 6),
    fields: { IsMobileTruckAllowRepickup: true },
    adjust: ({ ListLocation: [pickUp] }) => Object.assign(pickUp, arrived()),
  },
]
