/*
 * Builds the goods tab of a trip as a table or as a wide list, depending on the tenant. `word` and
 * `figure` make columns that each read one field of a line, and `formOf` picks the columns and
 * prepares the lines to go with them. The lines may be summed by product, joined with their
 * delivery stops or passed on unchanged. `goodsTable` adds the tab and title that all forms share.
 */
import { text } from '@/app/texts'
import type { CustomerDITOMaster, CustomerGoodsLine } from '@/records/customer-trips'
import { grouped } from '@/services/numbers'
import { sumByProduct } from '@/trips/goods/sums'
import type { TripView } from '../trip-kinds'
import type { Goods, GoodsColumn } from './goods'

/**
 * Keeps the names of fields that hold text, so `word` cannot be given a numeric field. The `-?`
 * keeps `undefined` out of the resulting union.
 */
type Field = {
  [Name in keyof CustomerGoodsLine]-?: CustomerGoodsLine[Name] extends string | undefined ? Name : never
}[keyof CustomerGoodsLine]
type Figure = 'QuantityPlan' | 'QuantityProduct' | 'QuantityBBGN' | 'QuantityConfigTransfer' | 'QuantityConfigBBGN'

const word = (title: string, field: Field): GoodsColumn => ({ title, text: line => line[field] ?? '' })
const figure = (title: string, field: Figure): GoodsColumn => ({
  title,
  text: line => grouped(line[field]),
  number: true,
})

/** The goods lines of a trip. Some tenants have columns of their own. */
export const goodsTable = (view: TripView<CustomerDITOMaster>): Goods => ({
  tab: text('DetailMasterProduct'),
  title: 'DetailMasterListProduct',
  ...formOf(view),
})

/**
 * The first matching flag wins, so a tenant with both `IsCorvanta` and `IsNolpa` gets the summed
 * table.
 */
function formOf({ trip, tenant }: TripView<CustomerDITOMaster>): Pick<Goods, 'table' | 'wide'> {
  const { ListGroupProduct: lines } = trip
  const group = word(text('DetailMasterGroupProduct'), 'GroupOfProductName')
  const received = figure(text('DetailMasterProductReceived'), 'QuantityBBGN')
  if (tenant.IsCorvanta) {
    const name = word(text('DetailMasterProductNameUnit'), 'ProductName')
    return { table: { names: [[group], [name]], figures: [received], lines: sumByProduct(lines) } }
  }
  if (tenant.IsQuillbert) return { wide: { columns: paperColumns, lines: withPlaces(trip) } }
  if (tenant.IsNolpa) return { wide: { columns: fuelColumns, lines } }
  return {
    table: {
      names: [
        [word('MÃ ĐƠN HÀNG', 'OrderCode')],
        [word('TÊN HÀNG HÓA', 'ProductName')],
        [group, word(text('DetailMasterProductUnit'), 'ProductCode')],
      ],
      figures: [figure(text('DetailMasterProductScheduled'), 'QuantityProduct'), received],
      lines,
    },
  }
}

/**
 * These captions are fixed, so the columns are built once on loading; `formOf` reads them only
 * when it is called later.
 */
const paperColumns = [
  word('Mã hàng hóa', 'ProductCode'),
  figure('SL kế hoạch', 'QuantityPlan'),
  figure('SL thực nhận', 'QuantityBBGN'),
  word('Số PO', 'DNCode'),
  word('Số SO', 'SOCode'),
  word('Số DO', 'OrderCode'),
  word('Số hóa đơn', 'UserDefine1'),
  word('Mã điểm giao', 'LocationToCode'),
  word('Tên điểm giao', 'LocationToName'),
]
const fuelColumns = [
  word('Mã đơn hàng', 'OrderCode'),
  word('Nhóm hàng', 'GroupOfProductName'),
  word('Tên hàng hóa', 'ProductName'),
  word('H.Hóa/Đ.Vị', 'ProductCode'),
  figure('K.H', 'QuantityProduct'),
  figure('T.Nhận', 'QuantityBBGN'),
  figure('Lít 15 nhận', 'QuantityConfigTransfer'),
  figure('Lít 15 giao', 'QuantityConfigBBGN'),
]

/** The goods lines, each with the code and the name of its delivery stop. */
const withPlaces = ({ ListGroupProduct, ListLocation }: CustomerDITOMaster): CustomerGoodsLine[] =>
  ListGroupProduct.map(line => {
    // Both ids are converted, so '7' matches 7. An undefined id becomes NaN, which equals nothing,
    // and the line is then returned unchanged.
    const stop = ListLocation.find(({ LocationID }) => Number(LocationID) === Number(line.OPSLocationToID))
    // The stop's data goes into a copy, which leaves the trip's own lines as they were.
    return stop ? { ...line, LocationToCode: stop.LocationCode, LocationToName: stop.LocationName } : line
  })
