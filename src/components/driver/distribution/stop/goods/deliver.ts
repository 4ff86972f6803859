/*
 * Lets a driver enter what was delivered at a stop, and reloads the session once it has been
 * saved. A stop with an unsuitable status is refused first; then, if the trip counts by order, an
 * order has to be chosen. The lines that remain, the layout and the rules for checking, merging,
 * cancelling and shortages are handed to enterQuantities, which runs the form. Nothing is reloaded
 * when the form is left without saving.
 */
import { chooseRow } from '@/flows/ask'
import { requestKind } from '@/records/action-request'
import { stopStatus } from '@/records/distribution'
import { dialogService } from '@/services/dialogs/dialog.service'
import { distinctByField, when } from '@/services/values'
import { enterQuantities } from '@/flows/quantities/enter-quantities'
import { stopNow } from '../../../trip/stop/stop-now'
import { statusOf } from '../../../trip/stop/stop-facts'
import type { AtStop } from '../../../trip/stop/stop-session'
import { factorRefusal, type Line } from '../../../trip/goods/columns'
import { byProduct } from './by-product'
import { cancelAll } from './cancel-all'
import { deliveredLayout, deliveredView, givesReasons } from './delivered-view'
import { deliveredSaver, shortDelivery } from './save-delivered'

/**
 * A status without an entry gives undefined, which lets the driver go on.
 */
const refusals: Record<number, string | undefined> = {
  [stopStatus.cancelled]: 'Điểm đã hủy, không được nhập sản lượng giao!',
  [stopStatus.planned]: 'Chỉ được nhập sản lượng khi đến điểm!',
}

/** Asks for the delivered quantities, of all goods of the stop or of one order. */
export async function onNavigateInputQuantityDelivery(session: AtStop) {
  const refusal = refusals[statusOf(session)]
  if (refusal) return dialogService.tell(refusal)
  if (!session.trip.IsMobileTruckAllowChangeQuantityReceivedByOrder) return enterDelivered(session)
  const order = await chooseOrder(session.lines)
  return order && enterDelivered(session, order.OrderID)
}

/** An order with a return order can't be changed; one whose return waits for the dispatcher is not offered. */
function chooseOrder(lines: Line[]) {
  // An order has no record of its own here: it is the set of lines with its OrderID, and a fact
  // about it is gathered from those lines.
  const linesOf = ({ OrderID }: Line) => lines.filter(line => line.OrderID === OrderID)
  const hasReturn = (order: Line) => linesOf(order).some(line => line.IsCreateOrderReturn)
  const returnsOf = (order: Line) =>
    linesOf(order)
      .map(line => line.OrderCodeReturn)
      .filter(Boolean)
      .join(', ')
  return chooseRow({
    title: 'Chọn đơn hàng',
    heading: 'Mã đơn hàng',
    rows: distinctByField(lines, 'OrderID').filter(order =>
      linesOf(order).every(line => line.TypeOfActionRequestID !== requestKind.returnSameOrder),
    ),
    // The mark tells the driver beforehand which orders will be turned down when chosen.
    lines: order => [order.OrderCode, `Có đơn trả về: ${hasReturn(order) ? '✓' : '✗'}`],
    close: 'Đóng',
    save: async order =>
      !hasReturn(order) ||
      dialogService.deny(
        `Đơn hàng ${order.OrderCode} đã có đơn hàng trả về ${returnsOf(order)} trong chuyến này, không được chỉnh sửa sản lượng đơn hàng này!`,
      ),
  })
}

async function enterDelivered(session: AtStop, orderID?: number) {
  const { trip, stop, reload } = session
  // One order is never merged by product, even if the trip asks for merging.
  const merged = orderID === undefined && !!trip.IsMobileTruckStockGetByProductDelivery
  const layout = deliveredLayout(session, merged)
  // Takes the session as a parameter because it is used twice: for the lines shown now, and
  // through stopNow for later ones. Both have to pass the same filter and get the same fuel
  // defaults, or unchanged lines would look changed.
  function linesOf({ lines }: AtStop) {
    const own = lines.filter(line => !line.IsCancelDelivery && (orderID === undefined || line.OrderID === orderID))
    return layout === 'fuel' ? own.map(withFuel) : own
  }
  const lines = linesOf(session)
  const view = deliveredView(session, layout, lines, orderID)
  const saved = await enterQuantities(lines, {
    title: 'Nhập sản lượng giao',
    view,
    merge: merged ? byProduct : undefined,
    closed:
      stop.OTPRun === 1 && stop.ConfirmStatusID === 1
        ? 'Đã xác nhận giao hàng, không thể điều chỉnh sản lượng.'
        : undefined,
    check(line) {
      // Written as a negation so that null, undefined and NaN are refused along with negative
      // numbers. 0 is accepted: nothing was delivered.
      if (!((line.QuantityBBGN ?? -1) >= 0)) return 'Sản lượng giao không được để trống và không bé hơn 0'
      return factorRefusal(view, line, 'VCFBBGN', 'Vui lòng nhập VCF giao lớn hơn 0 và bé hơn 1')
    },
    actions: when(givesReasons(session), cancelDelivery),
    shortage: layout === 'returns' && trip.IsMobileTruckRecordReasonDelivery ? shortDelivery : undefined,
    now: stopNow(session, linesOf),
    save: deliveredSaver(session),
  })
  if (saved) await reload()
}

/** The delivered figures of fuel start with those that were entered when it was taken on board. */
const withFuel = (line: Line): Line => ({
  ...line,
  VCFBBGN: line.VCFBBGN || line.VCFTransfer,
  QuantityConfigBBGN: line.QuantityConfigBBGN ?? line.QuantityConfigTransfer,
})

const cancelDelivery = cancelAll({
  text: 'Hủy giao hàng',
  reasons: 'App_GroupDeliveryReason_List',
  title: 'Lý do không giao hàng',
  missing: 'Vui lòng nhập lý do không giao hàng trước.',
  // Leaves QuantityReturn alone; the quantity and its reason are set together, so no line becomes
  // 0 without one.
  fields: ({ ReasonID, ReasonNote }) => ({
    QuantityBBGN: 0,
    ReasonDeliveryID: ReasonID,
    ReasonDeliveryNote: ReasonNote,
  }),
})
