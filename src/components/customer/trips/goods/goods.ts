import type { TextKey } from '@/app/texts'
import type { Column } from '@/look/WideTable.vue'
import type { CustomerGoodsLine } from '@/records/customer-trips'

/** The goods of a trip, in one of three forms. */
export interface Goods {
  tab: string
  title: TextKey
  /** Captions with their values, each so many twelfths of a card wide, if it does not say otherwise. */
  cards?: { fields: [caption: string, value: string, width?: number][][]; width: number }
  /** The names of a line below one another, with its figures beside them: this fits the phone. */
  table?: { names: GoodsColumn[][]; figures: GoodsColumn[]; lines: CustomerGoodsLine[] }
  /** More columns than fit. */
  wide?: { columns: GoodsColumn[]; lines: CustomerGoodsLine[] }
}

export type GoodsColumn = Column<CustomerGoodsLine> & Required<Pick<Column<CustomerGoodsLine>, 'text'>>
