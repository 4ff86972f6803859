/*
 * Regroups the goods or containers on trips into orders, then sorts those orders into steps of
 * progress. An order has no state of its own here: orderSteps reads it from the trip that ordersIn
 * attached.
 */
import { groupBy, sum } from '../../src/services/values.ts'
import type { ContainerTrip } from './container.ts'
import type { Trip } from './distribution.ts'

interface Line {
  OrderCode?: string
  CustomerID?: number
  Ton?: number
  CBM?: number
  QuantityPlan?: number
}

type AnyTrip = Trip | ContainerTrip

export interface Order<Kind extends AnyTrip = AnyTrip> extends Required<Pick<Line, 'Ton' | 'CBM' | 'QuantityPlan'>> {
  code: string
  customerID?: number
  customer: string
  /** The trip that carries the order. */
  trip: Kind
}

/** The orders that trips carry. */
export function ordersIn<Kind extends AnyTrip>(trips: Kind[]): Order<Kind>[] {
  // Groups within one trip at a time, so an order split over two trips appears twice, each time
  // with that trip's share of the totals.
  return trips.flatMap(trip => {
    const { record } = trip
    const lines: (Line & { CustomerShortName?: string; CustomerName?: string })[] =
      'ListContainer' in record ? record.ListContainer : record.ListGroupProduct
    return groupBy(lines, ({ OrderCode }) => OrderCode).map(order => ({
      code: order[0].OrderCode ?? '',
      customerID: order[0].CustomerID,
      customer: order[0].CustomerShortName ?? order[0].CustomerName ?? '',
      trip,
      Ton: sum(order, 'Ton'),
      CBM: sum(order, 'CBM'),
      QuantityPlan: sum(order, 'QuantityPlan'),
    }))
  })
}

/** How far an order is, by its trip: nobody drives it yet, a driver has it, on the road, delivered. */
const orderStates = {
  'Mới tạo': ['new', 'free', 'rejected'],
  'Kế hoạch': ['accepted', 'paused'],
  'Vận chuyển': ['running'],
  'Hoàn tất': ['completed'],
}

export function orderSteps<Kind extends AnyTrip>(trips: Kind[]) {
  const orders = ordersIn(trips)
  // The steps come out in the order in which orderStates lists them, and a step without orders
  // stays, with an empty list.
  return Object.entries(orderStates).map(([name, states]) => ({
    name,
    orders: orders.filter(({ trip }) => states.includes(trip.state)),
  }))
}
