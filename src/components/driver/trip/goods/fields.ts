import type { DITOGroupProduct, GoodsColumn } from '@/records/goods-lines'
import { grouped } from '@/services/numbers'

/** A field as text. Figures are grouped by thousands. */
export const textOf =
  <Row extends object>(field: keyof Row) =>
  ({ [field]: value }: Row) =>
    typeof value === 'number' ? grouped(value) : String(value ?? '')

/** The field that shows in a column that a tenant has set up. */
export const fieldOf = ({ Code, Value }: GoodsColumn) =>
  (Code === 'SOcode'
    ? 'SOCode'
    : Code.startsWith('Note') && Code.length <= 6
      ? `DitoGop${Code}`
      : Value || Code) as keyof DITOGroupProduct
