/*
 * Ticks orders off by their code and takes a cancelled order off the trip. Codes are looked up in
 * `check.lines`, and agreed orders end as marks by `OrderID` in the shared `TripCheck`, where the
 * hand-over finds them. A cancellation is posted at once, after the checker's consent and a fresh
 * reading of the trip.
 */
import { scanList, type Coded, type ReadCode } from '@/flows/scan-list'
import type { StockLine } from '@/records/warehouse'
import { dialogService } from '@/services/dialogs/dialog.service'
import { markup } from '@/services/dialogs/layers'
import { loading } from '@/services/dialogs/toast'
import { heldPosition } from '@/trips/actions'
import { ifOffered } from '@/trips/if-offered'
import OrderGoods from './OrderGoods.vue'
import { isChecked, isHandedOver } from './standing'
import type { TripCheck } from './use-trip-check'

/** An order that was found on the truck. */
export interface FoundOrder extends Coded {
  lines: StockLine[]
}

/** The checker scans or types the codes of orders. They are sent with the hand-over, not here. */
export async function checkOrders(check: TripCheck) {
  const reply = await check.post('startScan', heldPosition(), { codes: ['DockNotCome'], reads: true })
  if (!reply) return
  if (reply.Error) {
    const buttons = [{ text: 'Đã hiểu', main: true }]
    return void dialogService.popup({ title: 'Thông báo', body: markup(reply.Error), buttons })
  }

  // Gives a string to refuse a code, or an array of rows to add. Codes are compared as typed, so
  // `so70` doesn't find `SO70`.
  const read: ReadCode<FoundOrder> = (code, found) => {
    if (!code) return 'Chưa nhập mã đơn hàng!'
    if (found.some(({ Code }) => Code === code)) return `Đơn hàng ${code} đã tồn tại!`
    const lines = check.lines.filter(({ OrderCode }) => OrderCode === code)
    // One checked line refuses the whole order, since marks count per `OrderID`. A line that is
    // already handed over counts as checked without a mark.
    if (lines.some(line => isChecked(line, check.work.marks))) return `Đơn hàng ${code} đã được bàn giao!`
    return lines.length
      ? [{ Code: code, lines }]
      : `Không tìm thấy đơn hàng ${code} trong chuyến, vui lòng kiểm tra lại trạng thái đơn hàng`
  }
  const orders = await scanList<FoundOrder>({
    title: 'Kiểm tra đơn hàng',
    column: 'ĐƠN HÀNG',
    rows: [],
    exact: true,
    scans: [{ caption: 'QUÉT MÃ ĐƠN HÀNG', read }],
    typed: { placeholder: 'Nhập mã đơn hàng', read },
    below: OrderGoods,
    close: 'Hủy Bỏ',
    agree: 'Đồng ý',
    confirm: found => found.length > 0 || dialogService.deny('Chưa có đơn hàng!'),
  })
  if (orders) check.mark(orders.flatMap(({ lines }) => lines.map(({ OrderID }) => OrderID)))
}

/** Cancels the pick-up of an order: its goods stay in the warehouse. */
export async function cancelPickUp(check: TripCheck, { OrderID, OrderCode }: StockLine) {
  const isAgreed = await dialogService.confirm({
    title: `Xác nhận hủy đơn hàng ${OrderCode}`,
    message: 'Bạn có muốn hủy đơn hàng này hay không?',
    takesAway: true,
  })
  if (!isAgreed) return
  // The lines are searched after `present()`, so an order that has gone or been handed over
  // meanwhile gives `false` instead of the request's fields.
  const ifStillHere = ifOffered(async () => {
    await check.present()
    return check.lines.some(line => line.OrderID === OrderID && !isHandedOver(line)) && { OrderID }
  }, 'đơn hàng')
  // Passed as the `accepted` callback rather than run beside the request: a refused cancellation
  // must leave the order and its mark in place.
  function accepted() {
    check.takeOff(OrderID)
    loading.show({ template: 'Hủy đơn hàng thành công!', timehide: 2000 })
  }
  const once = { subject: `pick-up of order ${OrderID} on trip ${check.id}` }
  await check.post('cancelPickup', ifStillHere, { accepted, once })
}
