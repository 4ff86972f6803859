import { stopKind, type DITOMaster } from '../../../src/records/distribution.ts'
import { arrived } from '../arrived.ts'
import { shops, warehouses } from '../places.ts'
import type { SampleTrip } from './index.ts'

const usual = { driver: 'loading', site: 'mekong', pickUps: [warehouses[0]] } satisfies Partial<SampleTrip>

/** Forty orders for a dozen shops. Customer service cancels one of them once its check has begun. */
function manyOrders(record: DITOMaster) {
  const { ListLocation, ListGroupProduct } = record
  record.ListLocation = ListLocation.filter((stop, i) => {
    const first = ListLocation.findIndex(other => other.LocationID === stop.LocationID)
    return first === i
  })
  const { OrderID } = ListGroupProduct[10]
  for (const line of ListGroupProduct)
    if (line.OrderID === OrderID) Object.assign(line, { ReasonCancelNote: 'Khách hẹn lại tuần sau' })
}

/** What the warehouse has to do: a trip to check, one whose driver waits at the ramp, and two that are still empty. */
export const warehouse: SampleTrip[] = [
  {
    ...usual,
    code: 'KHO-40',
    state: 'accepted',
    startsIn: 1,
    deliveries: Array.from({ length: 40 }, (_, i) => shops[i % 12]),
    adjust: manyOrders,
  },
  {
    ...usual,
    code: 'KHO-CHO',
    state: 'running',
    deliveries: shops.slice(0, 3),
    adjust: ({ ListLocation }) =>
      Object.assign(
        ListLocation.find(({ LocationType }) => LocationType === stopKind.pickUp)!,
        { ...arrived(), IsMobileTruckConstraintDriverCheckSO: true },
      ),
  },
  ...['KHO-RONG-1', 'KHO-RONG-2'].map((code, i): SampleTrip => ({
    ...usual,
    code,
    state: 'accepted',
    startsIn: 5 + i * 12,
    deliveries: shops.slice(0, 6),
    adjust: record => void (record.ListGroupProduct = []),
  })),
]
