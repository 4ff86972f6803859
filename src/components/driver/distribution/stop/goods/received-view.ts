/*
 * Decides how the form for a pick-up looks. One function ranks the flags of trip, tenant and
 * settings and names one of eight layouts; another builds the views from shared columns and
 * returns the one that was named. The lines passed in are not filtered here: they only supply the
 * headings and the search. In one layout a short line gets a tool that asks for a reason and
 * writes it onto the line.
 */
import { when } from '@/services/values'
import { askReasonOf } from '@/trips/reasons'
import { takesStockByDelivery } from '../../../trip/stop/stop-facts'
import type { AtStop } from '../../../trip/stop/stop-session'
import {
  byOrder,
  configuredColumns,
  factor,
  fills,
  productColumn,
  reads,
  reasonTool,
  searchByName,
  searchOfLong,
  type Line,
  type View,
} from '../../../trip/goods/columns'
import { exportNotes } from './export-note'

/** Which goods lines of a stop are counted together: those for a place, of an order, or all. */
export interface Scope {
  placeID?: number
  orderID?: number
}

type Layout = 'orders' | 'configured' | 'fuel' | 'place' | 'cards' | 'reasons' | 'products' | 'groups'

/**
 * The first match wins, so the order of the checks is the rule. Columns configured on the trip
 * beat all else, and an empty list counts as none. With the by-order flag, an empty scope gives
 * 'orders' and { placeID: 7 } gives 'configured'.
 */
function layoutOf(session: AtStop, { placeID }: Scope): Layout {
  const { trip, tenant, settings } = session
  if (trip.DitoGopInforFromSetting?.length) {
    return trip.IsMobileTruckRunningShowDetailByOrder_InLocationFrom && placeID === undefined ? 'orders' : 'configured'
  }
  if (takesStockByDelivery(session)) return tenant.IsNolpa ? 'fuel' : 'place'
  if (tenant.IsTruckCustomInput) return 'cards'
  // Must stand before the next check, which would answer 'products' for the same owner.
  if (trip.IsMobileOwner && trip.IsMobileTruckRecordReasonGet) return 'reasons'
  return trip.IsMobileOwner || settings.IsMobileTruckShowOrderGroup ? 'products' : 'groups'
}

/** The layouts in which a pick-up is counted. */
export function receivedView(session: AtStop, scope: Scope, lines: Line[]): View {
  const { trip } = session
  const product = (caption: string) => productColumn(session, caption, 'RunningTrip_InputTransfer')
  // `taken` is declared further down. That works because this function is first called when
  // `layouts` is built; a call above the declaration would throw.
  const configured = (planned: 'QuantityPlan' | 'QuantityProduct') =>
    configuredColumns(session, trip.DitoGopInforFromSetting ?? [], 'RunningTrip_InputTransfer', [
      reads('K.H', planned),
      taken,
    ])
  const taken = fills('T.Nhận', 'QuantityTranfer')
  const counted = [reads('Đ.V', 'Unit'), reads('K.H', 'QuantityPlan'), taken]
  const search = searchOfLong(lines)
  // The first line speaks for the whole list. Without lines the place is an empty text.
  const place = lines[0]?.LocationToName ?? ''
  const order = trip.IsMobileTruckAllowChangeQuantityByOrder ? `Đơn hàng: ${lines[0]?.OrderCode ?? ''}` : undefined

  // The Record type makes the compiler ask for a view for each layout name. All views are built on
  // each call, though one is returned. Where the trip allows reading export notes, a call also
  // makes new photo tools, so photos held by an earlier view are not carried over.
  const layouts: Record<Layout, View> = {
    orders: { search, groups: byOrder(scope.orderID !== undefined), columns: configured('QuantityProduct') },
    configured: { search, columns: configured('QuantityPlan') },
    fuel: {
      heading: `Điểm giao: ${place}`,
      search: searchByName,
      columns: [
        reads('Mã đơn hàng:', 'OrderCode'),
        product('Hàng hóa:'),
        reads('Đơn vị:', 'Unit'),
        reads('Kế hoạch :', 'QuantityPlan'),
        fills('Thực nhận:', 'QuantityTranfer'),
        fills('VCF nhận:', 'VCFTransfer', factor),
        fills('Số lít 15 nhận:', 'QuantityConfigTransfer'),
        fills('Số chứng từ:', 'InvoiceNote', 'text'),
        fills('Hệ số RON:', 'RON', 'text'),
        fills('Đơn giá bán lẻ:', 'ReimbursementPrice', { grouped: true, most: Infinity }),
      ],
      tools: trip.IsMobileTruckAllowOCRConfirmReceivedLocationTo === true ? exportNotes(session) : undefined,
    },
    place: { heading: place, search, rows: true, columns: [product('Hàng hóa'), reads('Số DN', 'DNCode'), ...counted] },
    cards: {
      heading: order,
      search,
      columns: [
        reads('NHÓM HÀNG', 'GroupOfProductName'),
        product('HÀNG HÓA'),
        fills('SẢN LƯỢNG', 'QuantityTranfer'),
        reads('ĐƠN VỊ', 'Unit'),
        reads('SỐ SO', 'SOCode'),
      ],
    },
    reasons: { heading: order, search, rows: true, columns: [product('Hàng hóa'), ...counted], tools: shortage },
    products: { heading: order, search, rows: true, columns: [product('Hàng hóa'), ...counted] },
    groups: {
      heading: order,
      search,
      rows: true,
      columns: [reads('Nhóm hàng', 'GroupOfProductName'), product('Hàng hóa'), fills('Sản lượng', 'QuantityTranfer')],
    },
  }
  return layouts[layoutOf(session, scope)]
}

/**
 * Missing quantities count as 0. With 4 of 10 on board the tool appears; with 10 of 10 it doesn't,
 * nor for a line without a plan and with nothing on board.
 */
const shortage = (line: Line) =>
  when(
    (line.QuantityTranfer ?? 0) < (line.QuantityPlan ?? 0),
    reasonTool('Lý do lấy hàng không đủ', line.ReasonGetID, () => giveReason(line)),
  )

async function giveReason(line: Line) {
  const reason = await askReasonOf('App_GroupGetReason_List', {
    title: 'Lý do lấy hàng không đủ',
    agree: 'Lưu',
    value: { ReasonID: line.ReasonGetID, ReasonNote: line.ReasonGetNote },
    missing: 'Vui lòng nhập lý do lấy hàng không đủ trước.',
  })
  // The line is changed in place, so the reason is posted together with its quantity. Closing the
  // question leaves an earlier reason untouched.
  if (reason) Object.assign(line, { ReasonGetID: reason.ReasonID, ReasonGetNote: reason.ReasonNote })
}
