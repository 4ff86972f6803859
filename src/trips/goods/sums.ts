import type { DITOGroupProduct } from '@/records/goods-lines'
import { exact, groupBy } from '@/services/values'

type Quantity = 'QuantityProduct' | 'QuantityTranfer' | 'QuantityBBGN'

/** The sum of each field over the lines. A server may send figures as text. */
export const totals = <Field extends Quantity>(lines: Pick<DITOGroupProduct, Field>[], ...fields: Field[]) =>
  Object.fromEntries(
    fields.map(field => [field, exact(lines.reduce((sum, line) => sum + (parseFloat(String(line[field])) || 0), 0))]),
  ) as Record<Field, number>

/** One line for each product of a trip, whatever its order, with what was planned and what was received. */
export const sumByProduct = <Line extends DITOGroupProduct>(lines: Line[]) =>
  groupBy(lines, line => JSON.stringify([line.GroupOfProductCode, line.ProductCode])).map(own => ({
    ...own[0],
    ...totals(own, 'QuantityProduct', 'QuantityBBGN'),
  }))
