/*
 * Leads a driver through correcting the goods quantities of a completed trip. The trip's lines are
 * narrowed to one order or one delivery place, entered in a shared quantities screen, and then
 * posted as a correction or, when the limit is used up, sent as a request with a reason. The two
 * scopes have their own flags on the lines, so the scope chosen at the start decides which flags
 * are read later. Each write comes with a lookup that can tell whether it has already reached the
 * server.
 */
import { chooseRow } from '@/flows/ask'
import { requestKind, requestStatus } from '@/records/action-request'
import { stopKind, type DITOMasterRow } from '@/records/distribution'
import type { SysSetting } from '@/records/settings'
import { toDate } from '@/services/dates'
import { dialogService } from '@/services/dialogs/dialog.service'
import { distinctByField } from '@/services/values'
import { act, type ActOptions } from '@/trips/actions'
import { enterQuantities } from '@/flows/quantities/enter-quantities'
import { listTrips } from '@/trips/list-trips'
import { changedIn } from '@/trips/made'
import { askReasonOf } from '@/trips/reasons'
import { loadTrip } from '@/trips/trip-record'
import type { Line } from '../../trip/goods/columns'
import { byProduct, editableLines, editableView, entryOf, isAlike, refusalOf, withFigures } from './editable-lines'

/** Corrections apply to an order, or to everything that a place has received. The server has a limit for each. */
const scopes = {
  order: { isUsedUp: 'IsEditExceedLimitByOrder', request: 'StatusActionRequestEditExceedLimitByOrder' },
  place: { isUsedUp: 'IsEditExceedLimitByLocationTo', request: 'StatusActionRequestEditExceedLimitLocationTo' },
} as const
/**
 * The key picks a pair of field names, so the same checks serve both limits.
 */
type Scope = keyof typeof scopes

/**
 * Corrects the quantities of a completed trip. Once the allowed number of corrections is used up, the dispatcher is
 * asked.
 */
export async function onUpdateOrderInfo(trip: DITOMasterRow, settings: SysSetting, reload: () => Promise<void>) {
  // Lines and their correction flags come from the list's record of the trip. Later loads only
  // refresh the figures.
  const all = editableLines(trip)
  const merges = !!settings.IsMobileTruckStockGetByProductDelivery
  // Merging by product implies the place scope, because one product's lines there may belong to
  // several orders.
  const scope: Scope = merges || settings.IsMobileTruckStockGetByDelivery ? 'place' : 'order'
  const byOrder =
    settings.IsMobileTruckAllowChangeQuantityByOrder || settings.IsMobileTruckAllowChangeQuantityReceivedByOrder
  // Without the settings per order, an open request on any line blocks the whole trip, before an
  // order is even chosen. With them, only the lines of the chosen order count, which are checked
  // below.
  if (scope === 'order' && !byOrder && !isFree(all, scope)) return

  // Stays undefined when the chooser gives no row, and then the flow ends without a message. An
  // empty array means that the place was found but has no lines.
  const chosen = await (scope === 'place' ? linesOfPlace(trip, all) : linesOfOrder(all))
  if (!chosen || !isFree(chosen, scope)) return
  if (!chosen.length) return dialogService.tell('Điểm này không có hàng hóa để chỉnh sửa.')
  // Sorting puts lines of one product next to each other. It works on a copy, since `sort` would
  // otherwise reorder the array it is given, and a missing product counts as 0.
  const inOrder = (lines: Line[]) =>
    merges ? [...lines].sort((a, b) => (a.ProductID ?? 0) - (b.ProductID ?? 0)) : lines
  const lines = inOrder(chosen)
  /** The lines as the server had them when they were last read. */
  let stored = lines
  const saved = await enterQuantities(lines, {
    title: 'Chỉnh sửa chuyến',
    view: editableView(lines, scope === 'place'),
    merge: merges ? byProduct : undefined,
    // The first line in sorted order stands for all when it is decided which factors are checked.
    check: line => refusalOf(line, lines[0]),
    // Replaces `stored` as a side effect, so that a save which follows compares with the latest
    // figures. If the trip can't be loaded, `stored` keeps its former value.
    async now() {
      const now = await loadTrip(trip.ID)
      return now && (stored = withFigures(lines, now.ListGroupProduct))
    },
    // Reads `stored` at the moment of saving, not when the screen is opened.
    save: (edited, mayAsk) => save(trip, scope, edited, stored, settings, mayAsk),
  })
  if (saved) await reload()
}

/**
 * A missing or zero status falls back to approved and so counts as no open request. Only a status
 * below approved is open.
 */
const hasOpenRequest = (scope: Scope) => (line: Line) =>
  (line[scopes[scope].request] || requestStatus.approved) < requestStatus.approved

/** Whether these lines can be corrected: not while the dispatcher has an open request about them. Tells the driver. */
function isFree(lines: Line[], scope: Scope): boolean {
  // An empty array passes, so the caller can tell the driver that there is nothing to correct.
  return (
    !lines.some(hasOpenRequest(scope)) || dialogService.deny('Chuyến có đề nghị cập nhật sản lượng đang chờ xử lý.')
  )
}

async function linesOfOrder(lines: Line[]): Promise<Line[] | undefined> {
  // One row for each order. A trip with a single order skips the question.
  const orders = distinctByField(lines, 'OrderID')
  const order =
    orders.length === 1
      ? orders[0]
      : await chooseRow({
          title: 'Chọn đơn hàng',
          heading: 'Mã đơn hàng',
          rows: orders,
          key: ({ OrderID }) => OrderID,
          lines: ({ OrderCode }) => [OrderCode],
          close: 'Hủy bỏ',
        })
  return order && lines.filter(({ OrderID }) => OrderID === order.OrderID)
}

/**
 * Offers the delivery stops of the route, then keeps the lines whose destination is the chosen
 * one. Lines point to the location, not to the stop's own ID.
 */
async function linesOfPlace({ ListLocation }: DITOMasterRow, lines: Line[]): Promise<Line[] | undefined> {
  const stops = ListLocation.filter(({ LocationType }) => LocationType === stopKind.delivery)
  const stop =
    stops.length === 1
      ? stops[0]
      : await chooseRow({
          title: 'Chọn điểm giao',
          heading: 'Tên điểm',
          rows: stops,
          lines: ({ LocationName }) => [LocationName],
          close: 'Hủy bỏ',
        })
  return stop && lines.filter(({ CATLocationToID }) => CATLocationToID === stop.LocationID)
}

function save(
  trip: DITOMasterRow,
  scope: Scope,
  lines: Line[],
  stored: Line[],
  { MobileTruckConfigEditTripInfoMaxEditTimes: times = 0 }: SysSetting,
  mayAsk: () => boolean,
) {
  const entries = lines.map(entryOf)
  // One line that has used up its limit is enough to turn the whole correction into a request.
  if (!lines.some(line => line[scopes[scope].isUsedUp] === true)) {
    const post = (how?: ActOptions) =>
      act(trip, 'editQuantityTripCompleted', { ListGroup: entries }, { done: 'Nhập sản lượng thành công', ...how })
    // Compares entries, not whole lines, so that changes in fields which aren't posted don't
    // matter.
    const find = changedIn({
      load: () => loadTrip(trip.ID),
      part: now => withFigures(stored, now.ListGroupProduct).map(entryOf),
      before: stored.map(entryOf),
      // Entries are compared by position, which works because `withFigures` keeps the order of the
      // lines it gets. It drops lines that are gone, so the lengths are compared first.
      isMade: now => now.length === entries.length && now.every((entry, i) => isAlike(entry, entries[i])),
    })
    // Posted twice, this would count as two corrections.
    return post({ once: { find, amend: () => post() } })
  }
  // False means not saved, so the trips aren't reloaded on its account.
  if (!mayAsk()) return Promise.resolve(false)
  return askReasonOf('App_GroupReason_List', {
    title: 'Thông báo',
    text: `Bạn đã chỉnh sửa ${times} lần cho chuyến. Nếu muốn chỉnh sửa, vui lòng Gửi đề nghị để điều phối duyệt.`,
    heading: 'Chọn lý do chỉnh sửa *',
    agree: 'Gửi đề nghị',
    close: 'Đóng',
    missing: 'Vui lòng chọn lý do chỉnh sửa',
    note: false,
    save({ ReasonID }) {
      const ActionRequest = {
        ReasonID: String(ReasonID),
        TypeOfRequestID: requestKind.editCompletedTrip,
        ListGroupProduct: entries,
      }
      // A request on another order or place of the same trip must not pass for this one.
      const isMeant = ({ ID }: Line) => lines.some(line => line.ID === ID)
      // Only the list tells of requests.
      const find = changedIn({
        // The list is asked for by the trip's ETD. If the trip isn't among the rows, the request
        // counts as not made.
        load: () => listTrips('Distribution_MasterList', 'completed', toDate(trip.ETD)),
        part: rows =>
          !!(rows.find(({ ID }) => ID === trip.ID) as DITOMasterRow | undefined)?.ListGroupProduct?.some(
            line => isMeant(line) && hasOpenRequest(scope)(line),
          ),
        before: false,
        isMade: isAsked => isAsked,
      })
      const how = { done: 'Gửi đề nghị thành công', once: { find } }
      return act(trip, 'actionRequestExceededTripEdited', { ActionRequest }, how)
    },
  })
}
