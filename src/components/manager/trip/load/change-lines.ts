import { askNumber, askReason, chooseRows } from '@/flows/ask'
import { dialogService } from '@/services/dialogs/dialog.service'
import { grouped } from '@/services/numbers'
import { exact } from '@/services/values'
import { reasonsOf } from '@/trips/reasons'
import { changeLoad, lineIn, mayLeave, nameOf, type Line, type Page } from './change-load'

const planned = ({ QuantityPlan, Unit = '' }: Line) => `${grouped(QuantityPlan)} ${Unit}`

/** Splits a part of the quantity off into a line of its own. */
export async function splitLine(page: Page, line: Line) {
  const { OPSGroupProductID: GOPID, QuantityPlan = 0, PackingType } = line
  const isSplit = (now: Page['trip']) => lineIn(now, line)?.QuantityPlan !== line.QuantityPlan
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
        { ActionType: 'splitGroup', ObjOrderGroupSplit: { GOPID, Total: -1, Value, PackingType } },
        { ...page.once(`splitGroup ${GOPID}`, isSplit), sent: Value },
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
      return changeLoad(
        { ActionType: 'cancelSplitGroup', ObjOrderGroupSplit: { OrderGopID, ListOpsGroupID } },
        {
          ...page.once(`cancelSplitGroup ${OrderGopID}`, now => lines.some(other => !lineIn(now, other))),
          sent: ListOpsGroupID,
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
  const removed = await changeLoad(
    { ActionType, MasterID: page.id, ListID },
    page.once(`${ActionType} ${line.OPSGroupProductID}`, now => !lineIn(now, line)),
  )
  if (removed) await page.reload()
}

/** Cancels the pick-up of the line's whole order. */
export async function cancelPickUp(page: Page, line: Line) {
  const reasons = await reasonsOf('Manager_Distribution_GroupOfProductReturn_ReasonData')
  if (!reasons) return
  const { OrderID } = line
  const isCancelled = (now: Page['trip']) =>
    now.ListGroupProduct.every(other => other.OrderID !== OrderID || other.IsCancelDelivery)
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
        { ActionType: 'orderCancelPickup', MasterID: page.id, ListOrderCancel: [{ OrderID, StatusCancelID }] },
        { ...page.once(`orderCancelPickup ${OrderID}`, isCancelled), sent: StatusCancelID },
      ),
  })
  if (cancelled) await page.reload()
}

/** Marks a line as urgent, or takes the mark away. */
export async function markUrgent(page: Page, { ID, IsUrgent }: Line) {
  const message = IsUrgent ? 'Hủy xác nhận chi tiết đơn hàng cần đi gấp?' : 'Xác nhận chi tiết đơn hàng cần đi gấp?'
  if (!(await dialogService.confirm({ title: 'Xác nhận', message }))) return
  const ActionType = IsUrgent ? 'isNotUrgent' : 'isUrgent'
  if (await changeLoad({ ActionType, MasterID: page.id, ListID: [ID] })) await page.reload()
}
