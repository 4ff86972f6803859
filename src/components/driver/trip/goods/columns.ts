import type { DITOGroupProduct, GoodsColumn } from '@/records/goods-lines'
import type { LineTool, QuantityColumn, QuantityView } from '@/flows/quantities/enter-quantities'
import { namesProducts, type ProductView } from '../stop/stop-facts'
import type { AtStop } from '../stop/stop-session'
import { fieldOf, textOf } from './fields'

/** What the layouts of the goods lines are made of. */

export type Line = DITOGroupProduct
export type Column = QuantityColumn<Line>
export type View = QuantityView<Line>

export const reads = (caption: string, field: keyof Line): Column => ({ caption, text: textOf(field) })
export const fills = (caption: string, edit: keyof Line, as?: Column['as']): Column => ({ caption, edit, as })

/** A correction factor of fuel. */
export const factor = { decimals: 4 } as const
/** The refusal of a line whose factor is not between 0 and 1, if the layout asks for that factor. */
export const factorRefusal = ({ columns }: View, line: Line, field: 'VCFTransfer' | 'VCFBBGN', refusal: string) =>
  columns.some(({ edit }) => edit === field) && !((line[field] ?? 0) > 0 && line[field]! < 1) ? refusal : undefined

/** The product, as the tenant names it in this popup. */
export const productColumn = (session: AtStop, caption: string, popup: ProductView): Column =>
  reads(caption, namesProducts(session, popup) ? 'ProductName' : 'ProductCode')

/** The columns that a tenant has set up; `amounts` take the place of its quantities. */
export function configuredColumns(
  session: AtStop,
  own: GoodsColumn[],
  popup: ProductView,
  amounts: Column[],
): Column[] {
  const { IsMobileOwner, IsMobileShowProduct } = session.trip
  const named = namesProducts(session, popup) && namesProducts(session, 'RunningTrip_Location')
  const product =
    IsMobileOwner || IsMobileShowProduct
      ? reads('HÀNG HÓA', named ? 'ProductName' : 'ProductCode')
      : reads('NHÓM HÀNG', 'GroupOfProductName')
  return [...own]
    .sort((a, b) => a.STT - b.STT)
    .flatMap(column => {
      if (column.Code === 'Product') return product
      return column.Code === 'Quantity' ? amounts : reads(column.Describe ?? '', fieldOf(column))
    })
}

/** Groups the lines by order. */
export const byOrder = (open: boolean): View['groups'] => ({
  key: ({ OrderID }) => OrderID,
  head: ({ OrderCode = '', CustomerShortName = '' }) => [`Đơn hàng: ${OrderCode}`, `Khách hàng: ${CustomerShortName}`],
  open,
})

const hint = ' Nhập hàng hóa'
export const searchByName: View['search'] = { hint, text: ({ ProductName }) => ProductName }
/** Long lists can be searched in any layout, also by codes that it shows in place of names. */
export const searchOfLong = <Row extends Pick<Line, 'ProductName' | 'ProductCode'>>(
  lines: Row[],
): QuantityView<Row>['search'] =>
  lines.length > 12
    ? { hint, text: ({ ProductName, ProductCode }) => `${ProductName ?? ''} ${ProductCode ?? ''}` }
    : undefined

/** The button for the reason why a line falls short. It warns as long as there is none. */
export const reasonTool = (text: string, reasonID: number | undefined, run?: () => unknown): LineTool =>
  (reasonID ?? 0) > 0 ? { text, icon: 'passed', run } : { text, icon: 'warning-o', missing: true, run }
