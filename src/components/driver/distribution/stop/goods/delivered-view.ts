/*
 * Decides how the delivered goods of a stop are laid out and which figures the driver can change.
 * deliveredLayout picks a layout from the settings of trip and tenant, and deliveredView builds
 * its columns. What was carried less what was delivered is worked out in one place and feeds the
 * return columns. Edits are written straight to the lines passed in, so a return that follows a
 * delivery and a reason given later end up on the same objects.
 */
import { stopStatus } from '@/records/distribution'
import { grouped } from '@/services/numbers'
import { exact, when } from '@/services/values'
import { askReasonOf } from '@/trips/reasons'
import { statusOf } from '../../../trip/stop/stop-facts'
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
  type Column,
  type Line,
  type View,
} from '../../../trip/goods/columns'
import { isShort } from './by-product'

type DeliveredLayout = 'orders' | 'configured' | 'reasons' | 'fuel' | 'products' | 'cards' | 'returns'

/** `merged`: the lines are merged by product, and can't be grouped by order. */
export function deliveredLayout({ trip, tenant }: AtStop, merged: boolean): DeliveredLayout {
  // Configured columns take precedence over the layouts below. An empty list counts as no
  // configuration. Merged lines may combine several orders, so they fall back to the ungrouped
  // form.
  if (trip.DitoGopInforToSetting?.length)
    return trip.IsMobileTruckRunningShowDetailByOrder_InLocationTo && !merged ? 'orders' : 'configured'
  if (trip.IsMobileOwner)
    return trip.IsMobileTruckRecordReasonDelivery ? 'reasons' : tenant.IsNolpa ? 'fuel' : 'products'
  return tenant.IsTruckCustomInput ? 'cards' : 'returns'
}

/** Reasons can be given until the goods have been unloaded. */
export const givesReasons = (session: AtStop) =>
  !!session.trip.IsMobileTruckRecordReasonDelivery && statusOf(session) < stopStatus.loaded

/**
 * Unknown quantities count as 0. The result can be negative: 50 carried and 60 delivered gives
 * -10.
 */
const missing = ({ QuantityTranfer, QuantityBBGN }: Line) => exact((QuantityTranfer ?? 0) - (QuantityBBGN ?? 0))
const missingAtLeast0 = (line: Line) => Math.max(0, missing(line))

/** Goods that were carried, but not delivered, are returned. */
function follow(line: Line) {
  // Overwrites a return entered earlier, so the two figures fit together after each edit of the
  // delivery: 50 carried and 45 delivered sets it to 5.
  line.QuantityReturn = missingAtLeast0(line)
}

/** No more can be returned than was not delivered. */
function limit(line: Line) {
  const { QuantityReturn = 0 } = line
  // A return that is too high becomes 0, not the highest possible: with 50 carried and 45
  // delivered, 6 turns into 0. After an excess delivery the difference is negative, and 0 is again
  // the result.
  if (QuantityReturn < 0 || QuantityReturn > missing(line)) line.QuantityReturn = 0
}

/** The layouts in which a delivery is counted. */
export function deliveredView(session: AtStop, layout: DeliveredLayout, lines: Line[], orderID?: number): View {
  const { trip } = session
  const product = (caption: string) => productColumn(session, caption, 'RunningTrip_InputBBGN')
  const configured = (amounts: Column[]) =>
    configuredColumns(session, trip.DitoGopInforToSetting ?? [], 'RunningTrip_InputBBGN', amounts)
  // Built from the lines passed in, as is the order in the heading, which is read from the first
  // line and stays blank if there are none.
  const search = searchOfLong(lines)
  const order = trip.IsMobileTruckAllowChangeQuantityReceivedByOrder
    ? `Đơn hàng: ${lines[0]?.OrderCode ?? ''}`
    : undefined

  // From then on the `returns` layout shows delivery and return as plain text. The other layouts
  // use this just for the return, and their delivered quantity can still be edited.
  const isCounted = trip.IsMobileTruckNotChangeQuantityGroupProductBBGN && statusOf(session) > stopStatus.loading
  const delivered = fills('G.Hàng', 'QuantityBBGN')
  const followed: Column = { ...delivered, edited: follow }
  const back: Column = { caption: 'T.Về', text: line => grouped(missing(line)) }
  const returned: Column =
    trip.IsMobileTruckChangeQuantityReturn && !isCounted
      ? { ...fills('T.Về', 'QuantityReturn'), limit }
      : { caption: 'T.Về', text: line => grouped(missingAtLeast0(line)) }

  // The whole table is built at each call, though one entry is used, so each entry has to cope
  // with a trip that lacks its settings. `followed` also updates the return on the line;
  // `delivered` leaves it as it is and goes with a return that is merely displayed. In `cards` the
  // difference has its sign turned: 50 carried and 60 delivered shows 10.
  const layouts: Record<DeliveredLayout, View> = {
    orders: { search, groups: byOrder(orderID !== undefined), columns: configured([followed, returned]) },
    configured: { search, columns: configured([delivered, back]) },
    reasons: {
      heading: order,
      search,
      rows: true,
      columns: [product('Hàng hóa'), reads('Đ.V', 'Unit'), delivered, back],
      // The tool appears as soon as a line is short. Once reasons can no longer be given it gets
      // no action.
      tools: line =>
        when(
          isShort(line),
          reasonTool(
            'Lý do giao hàng không đủ',
            line.ReasonDeliveryID,
            givesReasons(session) ? () => giveReason(line) : undefined,
          ),
        ),
    },
    fuel: {
      search: searchByName,
      columns: [
        reads('Mã đơn hàng:', 'OrderCode'),
        product('Hàng hóa:'),
        reads('Đơn vị:', 'Unit'),
        fills('Thực giao:', 'QuantityBBGN'),
        fills('VCF giao:', 'VCFBBGN', factor),
        fills('Số lít 15 giao:', 'QuantityConfigBBGN'),
      ],
    },
    products: {
      heading: order,
      search,
      rows: true,
      columns: [product('Hàng hóa'), reads('Đ.V', 'Unit'), delivered, back],
    },
    cards: {
      heading: order,
      search,
      columns: [
        product('HÀNG HÓA'),
        fills('GIAO HÀNG', 'QuantityBBGN'),
        { caption: 'TRẢ VỀ', text: line => grouped(missingAtLeast0(line)) },
        { caption: 'CHÊNH LỆCH', text: line => grouped(-missing(line)), shown: line => line.IsOverTransfer },
        reads('ĐƠN VỊ', 'Unit'),
        reads('SỐ SO', 'SOCode'),
      ],
    },
    returns: {
      heading: order,
      search,
      rows: true,
      columns: [
        product('Hàng hóa'),
        reads('Số DN', 'DNCode'),
        reads('Đ.Vị', 'Unit'),
        isCounted ? reads('G.Hàng', 'QuantityBBGN') : followed,
        returned,
      ],
    },
  }
  return layouts[layout]
}

/**
 * Starts with the reason already on the line, so it can be corrected.
 */
async function giveReason(line: Line) {
  const reason = await askReasonOf('App_GroupDeliveryReason_List', {
    title: 'Lý do giao hàng không đủ',
    agree: 'Lưu',
    value: { ReasonID: line.ReasonDeliveryID, ReasonNote: line.ReasonDeliveryNote },
    missing: 'Vui lòng nhập lý do giao hàng không đủ trước.',
  })
  // Without an answer the line keeps its earlier reason.
  if (reason) Object.assign(line, { ReasonDeliveryID: reason.ReasonID, ReasonDeliveryNote: reason.ReasonNote })
}
