/*
 * Sums up a customer's orders for the dashboard: how much there is in each step, and how far the
 * orders on the road have come. Both operations get their orders from `steps`, grouped by step,
 * and differ in what they count.
 */
import { sum } from '../../../src/services/values.ts'
import { customerOrders } from '../../data/customer-orders.ts'
import type { Trip } from '../../data/distribution.ts'
import { deliveryInList } from '../../data/managed-lists.ts'
import type { Order } from '../../data/orders.ts'
import type { daysOf } from '../../data/site-trips.ts'
import type { Operations, Request, Tenant } from '../../tenant.ts'

interface Period {
  dtfrom: string
  dtto: string
}

/** By the number of the date that the period is about. */
const days: Record<number, keyof ReturnType<typeof daysOf>> = {
  1: 'ATD',
  2: 'ATA',
  3: 'ETD',
  4: 'ETA',
  6: 'ETA',
  7: 'ETD',
}

/** By the number of the unit. */
const units: ((orders: Order[]) => number)[] = [
  ({ length }) => length,
  orders => sum(orders, 'Ton'),
  orders => sum(orders, 'CBM'),
  orders => sum(orders, 'QuantityPlan'),
  orders => sum(orders, 'CBM') * 10,
]

/**
 * Without a date number, or with one that `days` lacks, such as 5, the period is about the request
 * date.
 */
const steps = (tenant: Tenant, { dtfrom, dtto }: Period, date = 0) =>
  customerOrders(tenant, { from: dtfrom, to: dtto, day: days[date] ?? 'DateRequest' })

export const ordersAtAGlance: Operations = {
  Manager_Customer_DashBoard: ({ body, tenant }: Request<Period & { typeDashBoard: number; TypeOfDateID: number }>) => {
    const found = steps(tenant, body, body.TypeOfDateID)
    // One value for each step and a last one for all together: steps with 2, 0 and 3 orders give
    // 2, 0, 3 and 5 when orders are counted. `typeDashBoard` is an index into `units` from 0, and
    // values are rounded to two decimals.
    return {
      ListData: [...found, found.flat()].map(orders => ({
        Value: Math.round(units[body.typeDashBoard](orders) * 100) / 100,
      })),
    }
  },
  // Looks at the third step only and counts orders, not trips: two orders on one trip count twice.
  Manager_Customer_DashBoard_Tranfer({ body, tenant }: Request<Period>) {
    // A container is on its way until it is there.
    const moving = steps(tenant, body)[2].map(({ trip }) =>
      'ListContainer' in trip.record ? 4 : deliveryInList(tenant, trip as Trip).row.TypeID,
    )
    const at = (status: number) => moving.filter(own => own === status).length
    return { ValueGetting: at(2), ValueTaking: at(3), ValueDelivering: at(4), ValueDelivery: at(5) }
  },
}
