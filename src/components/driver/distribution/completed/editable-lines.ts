import type { DITOMasterRow } from '@/records/distribution'
import { when } from '@/services/values'
import type { Merge } from '@/flows/quantities/merge-lines'
import { factor, fills, reads, searchByName, type Column, type Line, type View } from '../../trip/goods/columns'
import { shareOut } from '../stop/goods/by-product'

/**
 * The goods lines of a completed trip, with the fields that may still be corrected. A tenant may choose them for each
 * service.
 */
export function editableLines({
  ListGroupProduct: lines,
  ListConfigEditTripInfoByService: rules,
}: DITOMasterRow): Line[] {
  if (!rules?.length) return lines
  return lines
    .filter(({ IsCancelDelivery }) => !IsCancelDelivery)
    .flatMap(line => {
      const own = rules
        .filter(({ ServiceOfOrderID }) => ServiceOfOrderID === line.ServiceOfOrderID)
        .map(({ FieldApplyIds }) => FieldApplyIds)
      return when(own.length, { ...line, FieldApplyIds: own.every(Boolean) ? own.flatMap(ids => ids!) : undefined })
    })
}

/** The fields that can be corrected, with the numbers that `FieldApplyIds` has for them. */
const fields: [id: number, column: Column][] = [
  [1, fills('Thực nhận:', 'QuantityTranfer')],
  [4, fills('Thực giao:', 'QuantityBBGN')],
  [2, fills('VCF nhận:', 'VCFTransfer', factor)],
  [6, fills('VCF giao:', 'VCFBBGN', factor)],
  [3, fills('Số lít 15 nhận:', 'QuantityConfigTransfer')],
  [5, fills('Số lít 15 giao:', 'QuantityConfigBBGN')],
  [7, fills('Số chứng từ:', 'InvoiceNote', 'text')],
  [8, fills('Hệ số RON:', 'RON', 'text')],
  [9, fills('Đơn giá bán lẻ:', 'ReimbursementPrice')],
]
const mayEdit = ({ FieldApplyIds: ids }: Line, id: number) => !ids || ids.some(own => Number(own) === id)

/**
 * The listed lines with the newest figures. Only the list says which fields may be corrected, how often, and whether the
 * dispatcher is asked. Lines that are gone are left out.
 */
export const withFigures = (listed: Line[], now: Line[]): Line[] =>
  listed.flatMap(line => {
    const found = now.find(({ ID }) => ID === line.ID)
    const figures = fields.map(([, { edit }]) => edit!)
    return when(found, {
      ...line,
      Quantity: found?.Quantity,
      ...Object.fromEntries(figures.map(field => [field, found?.[field]])),
    })
  })

/** The layout for the lines of one delivery point, or of one order. */
export const editableView = ([first]: Line[], ofPlace: boolean): View => ({
  heading: ofPlace ? `Điểm giao: ${first.CATLocationToName ?? ''}` : undefined,
  search: searchByName,
  columns: [
    ...when(!ofPlace, reads('Mã đơn hàng:', 'OrderCode')),
    reads('Hàng hóa:', 'ProductCode'),
    reads('Đơn vị:', 'Unit'),
    reads('Kế hoạch :', 'Quantity'),
    ...fields.map(([id, column]): Column => ({ ...column, shown: line => mayEdit(line, id) })),
  ],
})

const quantities = ['QuantityTranfer', 'QuantityBBGN', 'QuantityConfigTransfer', 'QuantityConfigBBGN'] as const

/**
 * Lines of one product are edited as one, though they may belong to several orders. A changed quantity is shared out
 * over them; all else that the driver changes goes to the first.
 */
export const byProduct: Merge<Line> = {
  by: ['ProductID'],
  sums: ['Quantity', ...quantities],
  part(shown, lines) {
    const shares = quantities.map(field =>
      shareOut(
        shown[field] ?? 0,
        lines.map(line => line[field] ?? 0),
      ),
    )
    return lines.map((line, i) => ({
      ...(i ? line : shown),
      ...Object.fromEntries(quantities.map((field, at) => [field, shares[at][i]])),
    }))
  },
}

/** Why a line can't be saved. A factor may be 0. The first line decides for all of them whether factors are checked. */
export function refusalOf(line: Line, first: Line): string | undefined {
  const isOff = (factor = 0) => factor < 0 || factor >= 1
  if (mayEdit(first, 2) && isOff(line.VCFTransfer)) return 'Vui lòng nhập VCF nhận lớn hơn 0 và bé hơn 1'
  if (mayEdit(first, 6) && isOff(line.VCFBBGN)) return 'Vui lòng nhập VCF giao lớn hơn 0 và bé hơn 1'
}

/** The fields of a line that are posted. */
export const entryOf = (line: Line) => ({
  ID: line.ID,
  OrderID: line.OrderID,
  LocationToID: line.CATLocationToID,
  QuantityTranfer: line.QuantityTranfer,
  QuantityBBGN: line.QuantityBBGN,
  VCFTransfer: line.VCFTransfer,
  VCFBBGN: line.VCFBBGN,
  RON: line.RON,
  ReimbursementPrice: line.ReimbursementPrice,
  QuantityConfigTransfer: line.QuantityConfigTransfer,
  QuantityConfigBBGN: line.QuantityConfigBBGN,
  InvoiceNote: line.InvoiceNote,
})

type Entry = ReturnType<typeof entryOf>
/** Whether two entries are the same. An empty field equals one that is left out. */
export const isAlike = (one: Entry, other: Entry) =>
  (Object.keys(one) as (keyof Entry)[]).every(field => String(one[field] ?? '') === String(other[field] ?? ''))
