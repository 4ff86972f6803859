/*
 * Asks for the quantities taken on board at a stop and saves them. The entry points narrow the
 * goods to a scope, asking for a customer or an order where the trip or the settings want it, and
 * meet in `enterReceived`. That function checks the stop's status, selects the lines and opens the
 * form with a matching view. The form can save the lines, or offer actions for goods that were not
 * picked up, and the session is reloaded once it reports success.
 */
import { chooseRow } from '@/flows/ask'
import { stopStatus } from '@/records/distribution'
import { dialogService } from '@/services/dialogs/dialog.service'
import { distinctByField, when } from '@/services/values'
import { act } from '@/trips/actions'
import { enterQuantities, type QuantityAction } from '@/flows/quantities/enter-quantities'
import type { Merge } from '@/flows/quantities/merge-lines'
import { changedAtStop } from '../../../trip/stop/made-at-stop'
import { ifAsSeen, stopNow } from '../../../trip/stop/stop-now'
import { statusOf, takesStockByDelivery } from '../../../trip/stop/stop-facts'
import type { AtStop } from '../../../trip/stop/stop-session'
import { factorRefusal, type Line } from '../../../trip/goods/columns'
import { cancelAll } from './cancel-all'
import { receivedView, type Scope } from './received-view'

/** Asks for the quantities taken on board, of all goods of the stop or of one order. */
export async function onNavigateInputQuantityReceive(session: AtStop, orderID?: number) {
  // The orderID that is passed in counts only where the settings show order groups. Otherwise it
  // is ignored, and the driver picks an order or counts all goods, depending on the trip.
  const { trip, settings, lines } = session
  if (settings.IsMobileTruckShowOrderGroup) {
    if (!takesStockByDelivery(session)) return enterReceived(session, { orderID })
    const customer = await chooseCustomer(lines.filter(line => line.OrderID === orderID))
    return customer && enterReceived(session, { placeID: customer.CATLocationToID, orderID })
  }
  if (!trip.IsMobileTruckAllowChangeQuantityByOrder) return enterReceived(session, {})
  const order = await chooseOrder(lines)
  return order && enterReceived(session, { orderID: order.OrderID })
}

/** Asks for the quantities taken on board for one customer. */
export const onOpenLocationDetailGroupProduct = (session: AtStop, placeID?: number) =>
  enterReceived(session, { placeID })

function chooseCustomer(lines: Line[]) {
  const rows = distinctByField(lines, 'ORDLocationToID')
  // Five customers or fewer give false, and six give the search prompt.
  const search = rows.length > 5 && 'Nhập tên điểm giao'
  return chooseRow({
    title: 'Chọn khách hàng giao đến',
    rows,
    lines: line => [line.ORDLocationToName],
    close: 'Hủy bỏ',
    search,
  })
}

/** Asks for one of the orders of these lines. Answers its first line. */
export const chooseOrder = (lines: Line[], close = 'Hủy bỏ') =>
  chooseRow({
    title: 'Chọn đơn hàng',
    rows: distinctByField(lines, 'OrderID'),
    lines: ({ OrderCode }) => [OrderCode],
    close,
  })

/**
 * A status that is not listed gives undefined, and the form opens.
 */
const refusals: Record<number, string | undefined> = {
  [stopStatus.cancelled]: 'Điểm đã hủy nhận hàng, không thể nhập sản lượng nhận!',
  [stopStatus.planned]: 'Chỉ được nhập sản lượng khi đến điểm!',
}

async function enterReceived(session: AtStop, scope: Scope) {
  const { trip, stop, reload } = session
  const refusal = refusals[statusOf(session)]
  if (refusal) return dialogService.tell(refusal)
  // The form and its view start from the same lines, because the view takes its headings from the
  // first of them.
  const lines = linesOf(session, scope)
  const view = receivedView(session, scope, lines)
  /** Sets the quantities on board: a second try does no harm. */
  const save = (ListGroup: Line[]) =>
    act(trip, 'editgroupstock', { IsStock: true, ListGroup }, { stop, done: 'Nhập sản lượng thành công' })

  /**
   * Posts that nothing was received. The server may make new orders of these goods, so the post must not arrive twice.
   */
  function leaveAll(ListGroup: Line[]) {
    // Reduces a state of the stop to the ID and quantity of the posted lines, with a missing
    // quantity as 0. Changes to other goods therefore don't disturb the comparison.
    const counted = (now: { lines: Line[] }) =>
      now.lines
        .filter(line => ListGroup.some(({ ID }) => ID === line.ID))
        .map(({ ID, QuantityTranfer }) => [ID, QuantityTranfer ?? 0])
    // Used on the state before the post, and again as the sign that the post was made. A line that
    // went from 10 to 0 shows it; one that was 0 before looks the same either way. An empty list
    // passes too.
    const isEmpty = (now: ReturnType<typeof counted>) => now.every(([, quantity]) => !quantity)
    const sent = { IsStock: true, ListGroup }
    // Where nothing was on board before, the goods don't tell.
    const find = isEmpty(counted(session))
      ? async () => 'unclear' as const
      : changedAtStop(session, { part: counted, isMade: isEmpty })
    const how = { stop, done: 'Thao tác thành công!', once: { sent: { IsStock: true }, find } }
    return act(trip, 'locationcantpickup', ifAsSeen(session, counted, sent, 'hàng hóa'), how)
  }

  const nothingReceived: QuantityAction<Line> = {
    text: 'Không nhận được hàng',
    async run(shown) {
      const agreed = await dialogService.confirm({
        title: 'Thông báo',
        message: 'Bạn có chắc không nhận được bất kỳ hàng nào?',
      })
      return agreed && leaveAll(shown)
    },
  }
  // Lines are merged by product only for a chosen place on a trip that counts stock by product.
  // `now` applies the same scope to a later state of the stop, so the form compares like with
  // like.
  const saved = await enterQuantities(lines, {
    title: 'Nhập sản lượng nhận',
    view,
    merge: scope.placeID !== undefined && trip.IsMobileTruckStockGetByProductDelivery ? byPlace : undefined,
    // A missing quantity becomes -1 and is refused, while 0 is accepted. The negated comparison
    // also catches NaN, which `< 0` would let through.
    check(line) {
      if (!((line.QuantityTranfer ?? -1) >= 0)) return 'Số lượng giao hàng không được để trống và không bé hơn 0'
      return factorRefusal(view, line, 'VCFTransfer', 'Vui lòng nhập VCF nhận lớn hơn 0 và bé hơn 1')
    },
    actions: [
      ...when(trip.IsMobileTruckRecordReasonGet, cancelPickUp),
      ...when(trip.IsMobileTruckAutoCreateOrderCantPickUp, nothingReceived),
    ],
    now: stopNow(session, now => linesOf(now, scope)),
    save,
  })
  // Leaving the form without saving keeps the session as it is.
  if (saved) await reload()
}

function linesOf({ trip, settings, lines }: AtStop, { placeID, orderID }: Scope): Line[] {
  // Cancelled lines are dropped in any case, lines of a returned group only if the trip says so.
  const listed = lines.filter(
    line => !line.IsCancelDelivery && !(trip.IsMobileTruckNotChangeQuantityGroupProductReturn && line.IsGroupReturn),
  )
  if (placeID === undefined) return listed.filter(line => orderID === undefined || line.OrderID === orderID)
  // For a place, the order is matched as well only if order groups are shown and stock is not
  // counted by product. Then place 7 with order 5 keeps just the lines that have both.
  const ofAllOrders = trip.IsMobileTruckStockGetByProductDelivery || !settings.IsMobileTruckShowOrderGroup
  return listed.filter(line => line.CATLocationToID === placeID && (ofAllOrders || line.OrderID === orderID))
}

/** One line for each product of a place: the first one carries all that was taken on board. */
const byPlace: Merge<Line> = {
  by: ['ORDLocationToID', 'ProductID'],
  sums: ['QuantityPlan', 'QuantityTranfer'],
  // Lines of 4, 3 and 3 are shown as one of 10. If 8 is typed, 8, 0 and 0 are saved. Without the
  // zeros the lines behind would keep their old quantities and the sum would be wrong.
  part: (shown, [, ...behind]) => [shown, ...behind.map(line => ({ ...line, QuantityTranfer: 0 }))],
}

/**
 * A cancelled pick-up leaves 0 on board and puts its reason in the ReasonGet fields, the same ones
 * that the view reads for a short line.
 */
const cancelPickUp = cancelAll({
  text: 'Hủy lấy hàng',
  reasons: 'App_GroupGetReason_List',
  title: 'Lý do không lấy hàng',
  missing: 'Vui lòng nhập lý do không lấy hàng trước.',
  fields: ({ ReasonID, ReasonNote }) => ({ QuantityTranfer: 0, ReasonGetID: ReasonID, ReasonGetNote: ReasonNote }),
})
