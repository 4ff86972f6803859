import type { ManagerDITOGroupProduct } from '@/records/managed-trips'
import { distinct } from '@/services/values'
import { sumByProduct } from '@/trips/goods/sums'

/** A trip's goods by product, and the codes of its orders. One tenant has this summary. */
export const summaryOf = (lines: ManagerDITOGroupProduct[]) => ({
  products: sumByProduct(lines),
  orders: distinct(lines.map(({ OrderCode }) => OrderCode)).filter(Boolean) as string[],
})
