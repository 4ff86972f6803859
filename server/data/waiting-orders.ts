import type { DITOGroupProduct } from '../../src/records/goods-lines.ts'
import type { Tenant } from '../tenant.ts'
import { sampleAccounts } from './accounts.ts'
import { makeTrip } from './distribution.ts'
import { shops, warehouses } from './places.ts'

/**
 * Goods that stand on no trip yet, "DH-100" to "DH-111": `QuantityPlan` is the quantity that can still be put on one.
 */
export const waitingOrders = ({ id }: Tenant): DITOGroupProduct[] => {
  const deliveries = [...shops.slice(0, 6), ...shops.slice(0, 6)]
  const plan = { state: 'new' as const, pickUps: [warehouses[0]], deliveries, start: Date.now() }
  const { ListGroupProduct, ID } = makeTrip(id, plan, 9_000_000, sampleAccounts()[0]).record
  return ListGroupProduct.map(line => ({ ...line, OrderCode: `DH-${100 + line.OrderID - ID * 10}` }))
}
