import type { ManagerDITOGroupProduct } from '@/records/managed-trips'
import { distinct } from '@/services/values'
import { sumByProduct } from '@/trips/goods/sums'

/** Its goods by product, and its orders. One tenant looks at a trip so. */
export const summaryOf = (lines: ManagerDITOGroupProduct[]) => ({
  products: sumByProduct(lines),
  orders: distinct(lines.map(({ OrderCode }) => OrderCode)).filter(Boolean) as string[],
})
