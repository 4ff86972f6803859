import type { OrderLine } from '../../src/records/warehouse.ts'
import type { Tenant } from '../tenant.ts'
import type { Trip } from './distribution.ts'
import { followLoad, loadOn } from './office-lines.ts'
import { quantified } from './trip-load.ts'
import { waitingOrders } from './waiting-orders.ts'

/**
 * Puts goods on a trip, as much of each as the request names; the rest can go with another trip. Answers false, and
 * changes nothing, if there is not enough left of some.
 */
export function loadPart(tenant: Tenant, trip: Trip, asked: Pick<OrderLine, 'ID' | 'QuantityPlan'>[]): boolean {
  const waiting = tenant.data(waitingOrders)
  const lines = asked.map(({ ID }) => waiting.find(line => line.ID === ID))
  const isThere = asked.every(
    ({ QuantityPlan }, i) => QuantityPlan > 0 && QuantityPlan <= (lines[i]?.QuantityPlan ?? 0),
  )
  if (!asked.length || !isThere) return false
  asked.forEach(({ QuantityPlan }, i) => {
    const line = lines[i]!
    const same = trip.record.ListGroupProduct.find(({ ID }) => ID === line.ID)
    if (same) Object.assign(same, quantified(same, same.QuantityPlan! + QuantityPlan))
    else loadOn(trip, { ...line, ...quantified(line, QuantityPlan) })
    Object.assign(line, quantified(line, line.QuantityPlan! - QuantityPlan))
  })
  followLoad(trip)
  return true
}
