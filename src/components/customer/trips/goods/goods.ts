import type { TextKey } from '@/app/texts'
import type { Column } from '@/look/WideTable.vue'
import type { CustomerGoodsLine } from '@/records/customer-trips'

/** The goods of a trip, in one of three forms. */
export interface Goods {
  tab: string
  title: TextKey
  /** Cards of captions with their values: see `GoodsCard`. */
  cards?: { fields: [caption: string, value: string, width?: number][][]; width: number }
  /** A table that fits the phone: the names of a line stand below one another, its figures beside them. */
  table?: { names: GoodsColumn[][]; figures: GoodsColumn[]; lines: CustomerGoodsLine[] }
  /** A table with more columns than fit, which scrolls. */
  wide?: { columns: GoodsColumn[]; lines: CustomerGoodsLine[] }
}

export type GoodsColumn = Column<CustomerGoodsLine> & Required<Pick<Column<CustomerGoodsLine>, 'text'>>
