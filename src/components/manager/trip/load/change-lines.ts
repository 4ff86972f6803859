/*
 * Lets the user split, merge, remove or urgently mark the goods lines of a trip, and cancel the
 * pick-up of an order. Each action hands changeLoad a function that builds the request from the
 * newest record of the trip, and the page is reloaded only after a success. If that function
 * answers something falsy, because a line has gone or is no longer as the user saw it, nothing is
 * sent. Splitting, merging and cancelling also pass the part of the trip in which the finished
 * change can be recognised.
 */
import { computed, shallowRef } from 'vue'
import { askNumber, askReason, chooseRows } from '@/flows/ask'
import { dialogService } from '@/services/dialogs/dialog.service'
import { grouped } from '@/services/numbers'
import { exact, sum } from '@/services/values'
import { tellNews } from '@/trips/if-seen'
import { reasonsOf } from '@/trips/reasons'
import { changeLoad, lineIn, mayLeave, nameOf, type Line, type LineList, type Page } from './change-load'

type Trip = Page['trip']
/** The quantities of the parts into which an order line has been split. */
const partsOf =
  ({ OrderID, ProductCode }: Line) =>
  ({ ListGroupProduct }: Trip) =>
    ListGroupProduct.filter(line => line.OrderID === OrderID && line.ProductCode === ProductCode)
      .map(({ QuantityPlan = 0 }) => QuantityPlan)
      .sort((one, other) => one - other)

const planned = ({ QuantityPlan, Unit = '' }: Line) => `${grouped(QuantityPlan)} ${Unit}`

/** Splits a part of the quantity off into a line of its own. */
export async function splitLine(page: Page, line: Line) {
  const { OPSGroupProductID: GOPID, QuantityPlan, PackingType } = line
  /** The line with the plan that the user knows. Once he has been told of another one, he splits that. */
  const known = shallowRef(line)
  // The difference goes through `exact` because `isMade` below looks for it with `includes`, which
  // needs the very same number. In plain floating point 0.3 - 0.1 is 0.19999999999999998 and would
  // not match a recorded 0.2.
  const restOf = (Value: number) => exact((known.value.QuantityPlan ?? 0) - Value)
  const part = await askNumber({
    title: 'Tách đơn',
    label: computed(() => `${nameOf(line)}: ${planned(known.value)}`),
    value: QuantityPlan,
    most: QuantityPlan,
    agree: 'Tách',
    close: 'Đóng',
    // Both halves have to exceed 0.001, so the smaller one decides. With a plan of 10, entering
    // 9.9995 leaves 0.0005 and is refused, as are 0 and the full 10.
    check: Value =>
      Math.min(Value, restOf(Value)) > 0.001
        ? undefined
        : 'Sản lượng còn lại & sản lượng nhập phải lớn hơn 0.001, không thể tách',
    save(Value) {
      const rest = restOf(Value)
      function fieldsIn(now: Trip) {
        const found = lineIn(now, line)
        if (found && found.QuantityPlan !== known.value.QuantityPlan) {
          // From here on the label, `check` and `restOf` work with the new plan, since they read
          // `known` and not `line`.
          known.value = found
          tellNews('đơn hàng', [nameOf(found), `SL kế hoạch ${planned(found)}`])
        }
        return found && { ObjOrderGroupSplit: { GOPID, Total: -1, Value, PackingType } }
      }
      return changeLoad(page, 'splitGroup', fieldsIn, {
        sent: { ID: line.ID, Value },
        part: partsOf(line),
        // Splitting 4 off a line of 10 turns the parts [10] into [4, 6]: one more part than
        // before, with both quantities among them. The count is needed too, as other parts may
        // already have had these quantities.
        isMade: (now, before) => now.length === before.length + 1 && now.includes(rest) && now.includes(Value),
      })
    },
  })
  if (part !== undefined) await page.reload()
}

/** Merges lines that were split from the same order line. A line without an `OrderGroupProductID` has no others. */
export async function mergeLines(page: Page, line: Line) {
  const { OrderGroupProductID: OrderGopID = null } = line
  // Without an `OrderGroupProductID` the comparison falls back to the line's own ID. Otherwise all
  // lines that lack the number would be offered as parts of one another.
  const isFromSameLine = (other: Line) => (OrderGopID ? other.OrderGroupProductID === OrderGopID : other.ID === line.ID)
  const merged = await chooseRows({
    title: 'Gộp đơn',
    rows: page.trip.ListGroupProduct.filter(isFromSameLine),
    text: other => [nameOf(other), other.LocationToName, planned(other)].filter(Boolean).join('\n'),
    agree: 'Gộp',
    save(lines) {
      const ListOpsGroupID = lines.map(({ OPSGroupProductID }) => OPSGroupProductID)
      const total = sum(lines, 'QuantityPlan')
      // A single chosen line that is no longer on the trip makes this false, and then nothing is
      // merged, not even the remaining lines.
      const fieldsIn = (now: Trip) =>
        lines.every(other => lineIn(now, other)) && { ObjOrderGroupSplit: { OrderGopID, ListOpsGroupID } }
      return changeLoad(page, 'cancelSplitGroup', fieldsIn, {
        sent: lines.map(({ ID }) => ID),
        part: partsOf(line),
        // Merging n parts leaves n - 1 fewer. From [2, 3, 7], merging 2 and 3 must give 3 - 2 + 1
        // = 2 parts, one of them 5.
        isMade: (now, before) => now.length === before.length - lines.length + 1 && now.includes(total),
      })
    },
  })
  if (merged) await page.reload()
}

export async function removeLine(page: Page, line: Line) {
  const message = 'Xóa đơn hàng COD cuối cùng trong chuyến sẽ làm mất dữ liệu ứng COD của chuyến. Xác nhận xoá?'
  // The question about cash on delivery comes before the removal, because the advance data is lost
  // with the last such order. Returned goods go straight to `remove` without it.
  if (await mayLeave(page, [line.CATLocationToID], message)) await remove(page, line, 'removeGroup')
}
export const removeReturn = (page: Page, line: Line) =>
  remove(page, line, 'removeGroupReturn', 'ListGroupProductReturn')

/** All that the user sees of a line, and whether the driver has loaded or delivered it. */
const stateOf = (line?: Line) =>
  line &&
  JSON.stringify([
    ...[line.QuantityPlan, line.QuantityTranfer, line.QuantityBBGN, line.QuantityReturn],
    ...[line.CATLocationToID, line.DITOGroupProductStatusID],
  ])

async function remove(page: Page, line: Line, ActionType: string, list?: LineList) {
  const fields = { MasterID: page.id, ListID: [line.OPSGroupProductID] }
  // A line that has gone yields undefined, which never equals the text for the line the user saw,
  // so its removal is not sent. Null and missing quantities count as equal, because JSON writes
  // both as null inside an array.
  const isAsSeen = (now: Trip) => stateOf(lineIn(now, line, list)) === stateOf(line)
  const removed = await changeLoad(page, ActionType, now => isAsSeen(now) && fields)
  if (removed) await page.reload()
}

/** Cancels the pick-up of the line's whole order. */
export async function cancelPickUp(page: Page, line: Line) {
  const reasons = await reasonsOf('Manager_Distribution_GroupOfProductReturn_ReasonData')
  if (!reasons) return
  const { OrderID } = line
  const linesOf = ({ ListGroupProduct }: Trip) => ListGroupProduct.filter(other => other.OrderID === OrderID)
  const cancelled = await askReason({
    title: 'Hủy nhận hàng theo đơn hàng',
    text: nameOf(line),
    heading: 'Lý do hủy nhận',
    reasons,
    note: false,
    agree: 'Lưu',
    close: 'Hủy Bỏ',
    takesAway: true,
    save({ ReasonID: StatusCancelID }) {
      const ListOrderCancel = [{ OrderID, StatusCancelID }]
      // The driver may have loaded the order meanwhile.
      const isAsSeen = (now: Trip) =>
        linesOf(page.trip).every(
          other => lineIn(now, other)?.DITOGroupProductStatusID === other.DITOGroupProductStatusID,
        )
      const fieldsIn = (now: Trip) => isAsSeen(now) && { MasterID: page.id, ListOrderCancel }
      return changeLoad(page, 'orderCancelPickup', fieldsIn, {
        sent: ListOrderCancel,
        // The cancellation covers the whole order, so it has arrived once no line of it is left
        // uncancelled, for example 3 before and 0 after. Lines that have left the trip no longer
        // count either.
        part: now => linesOf(now).filter(other => !other.IsCancelDelivery).length,
        isMade: left => !left,
      })
    },
  })
  if (cancelled) await page.reload()
}

/** Marks a line as urgent, or takes the mark away. */
export async function markUrgent(page: Page, line: Line) {
  // The direction is fixed by the mark the user saw. If somebody else changes it while the
  // question is open, the action sent is still the one he confirmed.
  const { ID, IsUrgent } = line
  const message = IsUrgent ? 'Hủy xác nhận chi tiết đơn hàng cần đi gấp?' : 'Xác nhận chi tiết đơn hàng cần đi gấp?'
  if (!(await dialogService.confirm({ title: 'Xác nhận', message }))) return
  const fieldsIn = (now: Trip) => lineIn(now, line) && { MasterID: page.id, ListID: [ID] }
  if (await changeLoad(page, IsUrgent ? 'isNotUrgent' : 'isUrgent', fieldsIn)) await page.reload()
}
