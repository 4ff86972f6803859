import { text } from '@/app/texts'
import type { CustomerDITOMaster, CustomerGoodsLine } from '@/records/customer-trips'
import { distinct } from '@/services/values'
import { sumByProduct, totals } from '@/trips/goods/sums'
import { byPlace } from '../totals'
import type { TripView } from '../trip-kinds'
import type { Goods } from './goods'

/** Fields of the goods lines that have another name in the settings. */
const renamed: Record<string, string | undefined> = { QuantityOrder: 'QuantityProduct' }
const known = [
  'OrderCode',
  'GroupOfProductName',
  'ProductName',
  'ProductCode',
  'QuantityBBGN',
  'QuantityTranfer',
  'ProductPackingName',
]

/** The fields that the settings name, for each line or each group of goods. Undefined if they name none. */
export function goodsCards({ trip, settings, tenant }: TripView<CustomerDITOMaster>): Goods | undefined {
  const fields = byPlace(settings.TripSettingShowInfor).map(({ Code, Field, Describe, Name }) => ({
    caption: Describe || Name,
    field: renamed[Code] ?? (known.includes(Code) ? Code : Field || Code),
  }))
  if (!fields.length) return undefined
  const { ListGroupProduct: lines } = trip
  const isByGroup = settings.IsMobileTruckCustomerShowProductInfoGroupByGroupProduct
  const rows = tenant.IsCorvanta ? sumByProduct(lines) : isByGroup ? byGroup(lines) : lines
  return {
    tab: text('DetailMasterProduct'),
    title: 'DetailMasterListProduct',
    cards: {
      width: widthOf(settings.MobileTruckCustomerShowProductInfoNumberColumnDisplay),
      fields: rows.map(row =>
        fields.map(({ caption, field }) => [caption, String((row as unknown as Record<string, unknown>)[field] ?? '')]),
      ),
    },
  }
}

/** The width of a field in twelfths, if `abreast` fields stand side by side. */
const widthOf = (abreast = 0) => (abreast > 0 && abreast <= 12 ? Math.min(Math.floor(12 / abreast), 12) : 4)

/** Merges the lines of each group of goods. Groups whose code is a number come first, in ascending order. */
export function byGroup(lines: CustomerGoodsLine[]): CustomerGoodsLine[] {
  const groups = Object.create(null) as Record<string, CustomerGoodsLine[]>
  for (const line of lines) (groups[line.GroupOfProductCode || ''] ??= []).push(line)
  return Object.values(groups).map(own => ({
    ...own[0],
    ...totals(own, 'QuantityProduct', 'QuantityTranfer', 'QuantityBBGN'),
    ProductPackingName: distinct(own.map(({ ProductPackingName }) => ProductPackingName))
      .filter(Boolean)
      .join(', '),
  }))
}
