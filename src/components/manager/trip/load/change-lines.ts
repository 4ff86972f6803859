import { askNumber, askReason, chooseRows } from '@/flows/ask'
import { dialogService } from '@/services/dialogs/dialog.service'
import { grouped } from '@/services/numbers'
import { exact, sum } from '@/services/values'
import { reasonsOf } from '@/trips/reasons'
import { changeLoad, mayLeave, nameOf, type Line, type Page } from './change-load'

/** The parts into which an order line has been split, with their quantities. */
const partsOf =
  ({ OrderID, ProductCode }: Line) =>
  ({ ListGroupProduct }: Page['trip']) =>
    ListGroupProduct.filter(line => line.OrderID === OrderID && line.ProductCode === ProductCode).map(
      ({ OPSGroupProductID: id, QuantityPlan: plan }) => ({ id, plan }),
    )

const planned = ({ QuantityPlan, Unit = '' }: Line) => `${grouped(QuantityPlan)} ${Unit}`

/** Splits a part of the quantity off into a line of its own. */
export async function splitLine(page: Page, line: Line) {
  const { OPSGroupProductID: GOPID, QuantityPlan = 0, PackingType } = line
  const part = await askNumber({
    title: 'Tách đơn',
    label: `${nameOf(line)}: ${planned(line)}`,
    value: QuantityPlan,
    agree: 'Tách',
    close: 'Đóng',
    check: Value =>
      Math.min(Value, exact(QuantityPlan - Value)) > 0.001
        ? undefined
        : 'Sản lượng còn lại & sản lượng nhập phải lớn hơn 0.001, không thể tách',
    save: Value =>
      changeLoad(
        page,
        [line],
        { ActionType: 'splitGroup', ObjOrderGroupSplit: { GOPID, Total: -1, Value, PackingType } },
        {
          sent: { GOPID, Value },
          part: partsOf(line),
          isMade: (now, before) =>
            now.length === before.length + 1 &&
            now.some(({ id, plan }) => id === GOPID && plan === exact(QuantityPlan - Value)),
        },
      ),
  })
  if (part !== undefined) await page.reload()
}

/** Merges lines that were split from the same order line. A line without an `OrderGroupProductID` has no others. */
export async function mergeLines(page: Page, line: Line) {
  const { OrderGroupProductID: OrderGopID = null } = line
  const isFromSameLine = (other: Line) => (OrderGopID ? other.OrderGroupProductID === OrderGopID : other.ID === line.ID)
  const merged = await chooseRows({
    title: 'Gộp đơn',
    rows: page.trip.ListGroupProduct.filter(isFromSameLine),
    text: other => [nameOf(other), other.LocationToName, planned(other)].filter(Boolean).join('\n'),
    agree: 'Gộp',
    save(lines) {
      const ListOpsGroupID = lines.map(({ OPSGroupProductID }) => OPSGroupProductID)
      const total = sum(lines, 'QuantityPlan')
      return changeLoad(
        page,
        lines,
        { ActionType: 'cancelSplitGroup', ObjOrderGroupSplit: { OrderGopID, ListOpsGroupID } },
        {
          sent: ListOpsGroupID,
          part: partsOf(line),
          isMade: (now, before) =>
            now.length === before.length - lines.length + 1 && now.some(({ plan }) => plan === total),
        },
      )
    },
  })
  if (merged) await page.reload()
}

export async function removeLine(page: Page, line: Line) {
  const message = 'Xóa đơn hàng COD cuối cùng trong chuyến sẽ làm mất dữ liệu ứng COD của chuyến. Xác nhận xoá?'
  if (await mayLeave(page, [line.CATLocationToID], message)) await remove(page, line, 'removeGroup')
}
export const removeReturn = (page: Page, line: Line) => remove(page, line, 'removeGroupReturn')

async function remove(page: Page, line: Line, ActionType: 'removeGroup' | 'removeGroupReturn') {
  const ListID = [line.OPSGroupProductID]
  if (await changeLoad(page, [line], { ActionType, MasterID: page.id, ListID })) await page.reload()
}

/** Cancels the pick-up of the line's whole order. */
export async function cancelPickUp(page: Page, line: Line) {
  const reasons = await reasonsOf('Manager_Distribution_GroupOfProductReturn_ReasonData')
  if (!reasons) return
  const { OrderID } = line
  const linesOf = ({ ListGroupProduct }: Page['trip']) => ListGroupProduct.filter(other => other.OrderID === OrderID)
  const cancelled = await askReason({
    title: 'Hủy nhận hàng theo đơn hàng',
    text: nameOf(line),
    heading: 'Lý do hủy nhận',
    reasons,
    note: false,
    agree: 'Lưu',
    close: 'Hủy Bỏ',
    takesAway: true,
    save: ({ ReasonID: StatusCancelID }) =>
      changeLoad(
        page,
        linesOf(page.trip),
        { ActionType: 'orderCancelPickup', MasterID: page.id, ListOrderCancel: [{ OrderID, StatusCancelID }] },
        {
          sent: { OrderID, StatusCancelID },
          part: now => linesOf(now).filter(other => !other.IsCancelDelivery).length,
          isMade: left => !left,
        },
      ),
  })
  if (cancelled) await page.reload()
}

/** Marks a line as urgent, or takes the mark away. */
export async function markUrgent(page: Page, line: Line) {
  const { ID, IsUrgent } = line
  const message = IsUrgent ? 'Hủy xác nhận chi tiết đơn hàng cần đi gấp?' : 'Xác nhận chi tiết đơn hàng cần đi gấp?'
  if (!(await dialogService.confirm({ title: 'Xác nhận', message }))) return
  const ActionType = IsUrgent ? 'isNotUrgent' : 'isUrgent'
  if (await changeLoad(page, [line], { ActionType, MasterID: page.id, ListID: [ID] })) await page.reload()
}
