import type { DITOGroupProduct, GoodsColumn } from '@/records/goods-lines'
import { grouped } from '@/services/numbers'
import { distinctByField, sum } from '@/services/values'
import { registersOnly } from '@/trips/rules'
import { byProduct } from '@/trips/stop/stop-goods'
import { fieldOf, textOf } from '../../trip/goods/fields'
import { isPickUp, namesProducts } from '../../trip/stop/stop-facts'
import type { AtStop, StopSession } from '../../trip/stop/stop-session'
import { hasActions, is7pkDelivery, takesStockByDelivery } from './conditions'

/** A goods line, or several that are shown as one. */
export type GoodsRow = Partial<DITOGroupProduct>

export interface Column {
  caption: string
  text: (row: GoodsRow) => string
  /** The sum over all rows. */
  total?: string
  number?: boolean
  /** In a box the column takes two thirds of the width, not one. */
  wide?: boolean
}

interface GoodsTable {
  title?: string
  /** Each row has a box of its own, because the columns don't fit the phone. */
  boxes: boolean
  columns: Column[]
  rows: GoodsRow[]
}

type Quantity = 'Quantity' | 'QuantityProduct' | 'QuantityTranfer' | 'QuantityBBGN' | 'QuantityReturn'

/** Moves the quantity of returned goods into their own column, if there is one, out of the delivered quantity. */
export function asShown(line: DITOGroupProduct, { trip, tenant }: StopSession): DITOGroupProduct {
  const apart = line.IsGroupReturn && trip.IsMobileShowColumnQuantityReturn && !tenant.IsZHQ
  return apart ? { ...line, QuantityBBGN: 0, QuantityReturn: line.QuantityBBGN } : line
}

const summed = ['QuantityProduct', 'QuantityTranfer', 'QuantityBBGN', 'QuantityReturn', 'Ton', 'CBM'] as const
const notes = <Name extends 'DitoGopNote' | 'ORDGroupNote'>(name: Name, length: number) =>
  Array.from({ length }, (_, i) => `${name}${i + 1}` as const)
const ofFirst = [
  'ProductCode',
  'ProductName',
  'Unit',
  'ConfirmStatusID',
  'IsCancelDelivery',
  ...notes('DitoGopNote', 5),
] as const
const joined = ['SOCode', 'LocationFromCode', 'LocationFromName', ...notes('ORDGroupNote', 15)] as const

/** Merges the lines of the same product and unit into one row. */
export const groupedProducts = (lines: DITOGroupProduct[]) =>
  byProduct(lines).map((group): GoodsRow =>
    Object.fromEntries([
      ...ofFirst.map(field => [field, group[0][field]]),
      ...summed.map(field => [field, sum(group, field)]),
      ...joined.map(field => [
        field,
        group
          .map(line => line[field])
          .filter(Boolean)
          .join(', '),
      ]),
    ]),
  )

/** Names the product of a row, or its group of goods if `showsProduct` is not set. */
export function productText(
  session: StopSession,
  showsProduct: unknown,
  group: 'GroupOfProductCode' | 'GroupOfProductName',
) {
  const named = namesProducts(session, session.stop ? 'RunningTrip_Location' : 'DetailTrip_Order')
  return (row: GoodsRow) => (showsProduct ? (named ? row.ProductName : row.ProductCode) : row[group]) ?? ''
}

/** A column that shows a field as it is. */
export const column = (caption: string, field: keyof GoodsRow): Column => ({ caption, text: textOf(field) })

export const quantity = (caption: string, field: Quantity, rows?: GoodsRow[]): Column => ({
  caption,
  number: true,
  text: row => grouped(row[field] ?? 0),
  total: rows && grouped(sum(rows, field)),
})

const usualWords = ['K.H', 'T.NHẬN', 'G.H', 'TRẢ VỀ']

/** The columns of quantities: planned and loaded at a pick-up, delivered and returned at a delivery. */
function quantities(session: AtStop, rows?: GoodsRow[], [planned, taken, delivered, returned] = usualWords): Column[] {
  const { trip } = session
  if (isPickUp(session)) return [quantity(planned, 'QuantityProduct', rows), quantity(taken, 'QuantityTranfer', rows)]
  const columns = [quantity(delivered, 'QuantityBBGN', rows)]
  if (trip.IsMobileTruckHideReturnProduct) return columns
  return [
    ...columns,
    quantity(trip.IsMobileShowColumnQuantityReturn ? 'HÀNG TRẢ VỀ' : returned, 'QuantityReturn', rows),
  ]
}

const goesByProduct = ({ trip }: StopSession) => trip.IsMobileOwner || trip.IsMobileShowProduct
const productCaption = (session: AtStop) => (goesByProduct(session) ? 'HÀNG HÓA' : 'NHÓM HÀNG')

/**
 * The columns that the tenant has set up. Without `rows` they are for the lines of one order, which has its own setting
 * for products.
 */
export function configuredColumns(session: AtStop, rows?: GoodsRow[]): Column[] {
  const { trip, tenant } = session
  const product = rows
    ? productText(session, goesByProduct(session), 'GroupOfProductName')
    : productText(session, trip.IsMobileTruckShowProduct, 'GroupOfProductCode')
  return [...configured(session)]
    .sort((a, b) => a.STT - b.STT)
    .flatMap((own): Column[] => {
      const { Code, Describe = '' } = own
      if (Code === 'Product') return [{ caption: productCaption(session), text: product }]
      if (Code === 'Quantity' && tenant.IsZHQ) return [{ ...handledQuantity(session), wide: true }]
      if (Code === 'Quantity')
        return quantities(session, rows).map((amount, _, { length }) => ({ ...amount, wide: length === 1 }))
      return [column(Describe, fieldOf(own))]
    })
}

const configured = (session: AtStop): GoodsColumn[] =>
  (isPickUp(session) ? session.trip.DitoGopInforFromSetting : session.trip.DitoGopInforToSetting) ?? []

/** Whether the goods are shown by order, in the columns that the tenant has set up. */
export function showsGoodsByOrder(session: AtStop): boolean {
  const {
    IsMobileTruckRunningShowDetailByOrder_InLocationFrom: atPickUps,
    IsMobileTruckRunningShowDetailByOrder_InLocationTo: atDeliveries,
  } = session.trip
  return !!(isPickUp(session) ? atPickUps : atDeliveries) && showsGoods(session) && configured(session).length > 0
}

const showsGoods = (session: AtStop) =>
  hasActions(session) &&
  !registersOnly(session) &&
  !session.settings.IsMobileTruckShowOrderGroup &&
  !is7pkDelivery(session)

/** The table of the goods at the stop, in the form that trip and tenant demand. Undefined: it is not shown. */
export function goodsTable(session: AtStop): GoodsTable | undefined {
  const { trip, tenant } = session
  const isConfigured = configured(session).length > 0
  if (!showsGoods(session) || !session.lines.length || showsGoodsByOrder(session)) return undefined
  if (isPickUp(session) && !isConfigured && takesStockByDelivery(session)) return undefined
  const lines = session.lines.map(line => asShown(line, session))
  const rows = trip.IsMobileShowProduct ? groupedProducts(lines) : lines
  if (isConfigured) return { title: 'Thông tin hàng hóa', boxes: true, columns: configuredColumns(session, rows), rows }

  const product = productText(session, goesByProduct(session), 'GroupOfProductName')
  const unit = column('ĐƠN VỊ', tenant.IsQuillbert ? 'ORDGroupNote1' : 'Unit')
  if (tenant.IsTruckCustomInput) {
    const columns = quantities(session, rows, ['KẾ HOẠCH', 'THỰC NHẬN', 'GIAO HÀNG', 'TRẢ VỀ'])
    return {
      boxes: true,
      rows,
      columns: [{ caption: 'HÀNG HÓA', text: product, wide: true }, unit, ...columns, column('SỐ SO', 'SOCode')],
    }
  }
  const columns = tenant.IsZHQ ? [handledQuantity(session), ...weights] : quantities(session, rows)
  return { boxes: false, rows, columns: [{ caption: productCaption(session), text: product }, unit, ...columns] }
}

/** One tenant shows only the quantities that were loaded or delivered, with weight and volume. */
const handledQuantity = (session: AtStop) =>
  quantity('SỐ LƯỢNG', isPickUp(session) ? 'QuantityTranfer' : 'QuantityBBGN')
export const weights: Column[] = [
  { caption: 'SỐ KG', number: true, text: row => grouped((row.Ton ?? 0) * 1000) },
  { caption: 'SỐ KHỐI', number: true, text: row => grouped(row.CBM ?? 0) },
]

/**
 * The customers whose goods are loaded at a pick-up, in the order of the trip. The driver enters quantities for each.
 */
export function deliveryPlaces(session: AtStop): DITOGroupProduct[] {
  const { trip, lines } = session
  if (!isPickUp(session) || !showsGoods(session) || !takesStockByDelivery(session)) return []
  const order = ({ CATLocationToID, ORDLocationToID }: DITOGroupProduct) =>
    trip.ListLocation.find(({ LocationID }) => LocationID === CATLocationToID || LocationID === ORDLocationToID)
      ?.SortOrder ?? Number.MAX_VALUE
  return distinctByField(lines, 'ORDLocationToID').sort((a, b) => order(a) - order(b))
}
