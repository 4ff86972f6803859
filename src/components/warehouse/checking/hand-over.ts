import { reactive } from 'vue'
import { askReason, type Reason } from '@/flows/ask'
import type { CheckedTrip, StockLine, StockReply } from '@/records/warehouse'
import type { Making } from '@/services/api/write'
import { alreadyTold, dialogService } from '@/services/dialogs/dialog.service'
import { asker, markup } from '@/services/dialogs/layers'
import { loading } from '@/services/dialogs/toast'
import { backTo } from '@/services/navigation'
import { distinct } from '@/services/values'
import { heldPosition } from '@/trips/actions'
import { ifOffered } from '@/trips/if-offered'
import { reasonsOf } from '@/trips/reasons'
import { refuseStock } from '../stock-requests'
import { groupedProducts, isCancelled, isChecked, isHandedOver, ordersIn, ordersOf } from './standing'
import type { TripCheck } from './use-trip-check'

/** Hands the goods over to the driver, after a look whether customer service has cancelled orders meanwhile. */
export async function handOverGoods(check: TripCheck): Promise<void> {
  const seen = check.lines
  if (check.isDriverFirst) return send(check, seen)
  const reply = await check.post<StockReply<CheckedTrip>>('recheckConfirmMasterSO', {}, { reads: true })
  if (!reply) return
  const { takenOff } = check.work
  const cancelled = (reply.MasterItem?.ListOPSGroup ?? []).filter(line => isCancelled(line) && !takenOff.has(line.ID))
  if (cancelled.length) {
    const goesOn = await askAboutCancelled(ordersIn(cancelled))
    if (goesOn === false) check.uncheck(cancelled)
    if (!goesOn) return
  }
  if (wantsReason(check) && !check.work.reason) return giveReason(check)
  const question = { title: 'Xác nhận bàn giao', message: 'Xác nhận bàn giao xong các SO cho chuyến này?' }
  if (cancelled.length || (await dialogService.confirm(question))) await send(check, seen)
}

/** A reason is demanded for lines to which the server objects. If the driver confirms first, it is optional. */
const wantsReason = ({ isDriverFirst, work }: TripCheck) => !isDriverFirst && work.listID.length > 0

/** Asks whether orders with a wish to cancel are handed over all the same. Undefined: the checker has not decided. */
const askAboutCancelled = async (count: number) => {
  const answer = await dialogService.popup({
    title: 'Xác nhận',
    body: `Có ${count} đơn có yêu cầu hủy, bạn có muốn tiếp tục bàn giao không?`,
    closeMark: true,
    buttons: [
      { text: 'Bỏ đơn khỏi chuyến', takesAway: true, onTap: () => 'stay' },
      { text: 'Tiếp tục bàn giao', main: true, onTap: () => 'go' },
    ],
  }).closed
  return answer && answer === 'go'
}

/** The trip as it is sent: with the checker's marks, and the orders that he has found last. */
function checkedTrip({ trip, lines, isDriverFirst, work: { marks } }: TripCheck) {
  const ListOPSGroup = isDriverFirst
    ? lines
    : ordersOf(lines, marks)
        .flat()
        .map(line => ({ ...line, isScan: isChecked(line, marks), ...(!isHandedOver(line) && marks.get(line.OrderID)) }))
  return { ...trip, ListOPSGroup, ...(isDriverFirst && { groupedProducts: groupedProducts(lines) }) }
}

/**
 * Reads the trip again just before the hand-over. If others have changed its orders, the checker is told, and checks
 * those once more.
 */
const handedOver = (check: TripCheck, seen: StockLine[]): Making =>
  ifOffered(async () => {
    await check.present()
    const isNotIn = (lines: StockLine[]) => (line: StockLine) =>
      !lines.some(({ ID, QuantityPlan }) => ID === line.ID && QuantityPlan === line.QuantityPlan)
    const changed = [...check.lines.filter(isNotIn(seen)), ...seen.filter(isNotIn(check.lines))]
    if (!changed.length)
      return (
        check.standing.isComplete && {
          MasterItem: checkedTrip(check),
          ...heldPosition(),
          ListOrderID: check.found.map(({ OrderID }) => OrderID),
          ...check.work.reason,
        }
      )
    for (const { OrderID } of changed) check.work.marks.delete(OrderID)
    const orders = changed.map(({ OrderID, OrderCode }) =>
      check.lines.some(line => line.OrderID === OrderID) ? OrderCode : `${OrderCode} · Đã xóa`,
    )
    dialogService.deny(
      ['Đơn hàng của chuyến vừa được thay đổi, vui lòng kiểm tra lại:', ...distinct(orders)].join('\n'),
    )
    throw alreadyTold
  })

async function send(check: TripCheck, seen: StockLine[]) {
  const { id, isDriverFirst, work } = check
  const what = isDriverFirst ? 'xuất hàng' : 'bàn giao'

  const { hasLeft } = asker()
  const reply = await check.post('confirmMasterSO', handedOver(check, seen), {
    refusal(message, reply) {
      const title = reply.ErrorCode && objections[reply.ErrorCode]
      // A checker who has left the page only hears of the refusal; he is not asked what to do.
      if (!title || hasLeft()) return refuseStock('checking', message, reply, hasLeft)
      if (reply.ErrorCode === 'ShippedStatusError') work.listID = reply.ListID ?? []
      return objected(check, { title, message })
    },
    accepted() {
      work.marks.clear()
      work.takenOff.clear()
      loading.show({ template: `Xác nhận ${what} thành công!`, timehide: 2000 })
    },
    once: { subject: `hand-over of trip ${id}` },
  })
  if (!reply) return
  if (isDriverFirst) await check.reload()
  else backTo('stock_list_check_master')
}

interface Objection {
  title: string
  message: string
}
/** Titles for the server's objections to a hand-over, by code. */
const objections: Record<string, string | undefined> = {
  ShippedServerError: 'Lỗi hệ thống',
  ShippedStatusError: 'Thông báo',
}

/** After an objection: the checker checks again, or gives a reason and hands the goods over all the same. */
async function objected(check: TripCheck, objection: Objection): Promise<void> {
  const answer = await dialogService.popup({
    title: objection.title,
    body: markup(objection.message),
    closeMark: true,
    buttons: [
      { text: 'Vẫn bàn giao', onTap: () => 'go' },
      { text: 'Kiểm tra lại', main: true, onTap: () => 'look' },
    ],
  }).closed
  if (answer === 'look') return void check.lookAgain()
  if (answer) return giveReason(check, objection)
}

async function giveReason(check: TripCheck, objection?: Objection): Promise<void> {
  const reasons = reactive<Reason[]>([])
  void reasonsOf('App_ReasonConfirmPicked_List', {}, { dt: new Date() }).then(rows => reasons.push(...(rows ?? [])))
  const isNeeded = wantsReason(check)
  const answer = await askReason({
    title: 'Lý do',
    reasons,
    heading: isNeeded ? undefined : 'Chọn lý do',
    missing: isNeeded ? 'Vui lòng chọn lý do.' : undefined,
    close: 'Hủy',
    agree: 'Xác nhận',
  })
  if (!answer) return objection && objected(check, objection)
  check.work.reason = answer.ReasonID > 0 ? answer : undefined
  return handOverGoods(check)
}
