import { stopStatus } from '@/records/distribution'
import { keptOnBoard, type DITOGroupProduct } from '@/records/goods-lines'
import { dialogService } from '@/services/dialogs/dialog.service'
import { distinct, groupBy } from '@/services/values'
import { act, hasPosition } from '../actions'
import { statusOf } from '../stop/stop-facts'
import type { AtStop } from '../stop/stop-session'
import SalesOrdersPopup from './sales-orders.popup.vue'

/** What the stock has handed over, order by order. */
export interface HandedOver {
  code: string
  counts: [label: string, count: number][]
  orders: DITOGroupProduct[][]
}

const count = (lines: DITOGroupProduct[], field: 'OrderID' | 'CATLocationToID') =>
  distinct(lines.map(line => line[field])).length

/** The screen's own question before the server is told. */
type Agrees = () => Promise<boolean>
const agreed: Agrees = async () => true

/** The driver checks the goods that the stock has released, and confirms that he has them all. */
export async function driverCheckSO(session: AtStop, agrees = agreed) {
  const { trip, lines, tenant } = session
  if (statusOf(session) <= stopStatus.planned) return dialogService.tell('Vui lòng thao tác đến điểm trước.')
  // With goods of an earlier day that stayed on the vehicle the stock has nothing to do.
  const handed = lines.filter(line => line.StatusKeepInVehicleConfirmID !== keptOnBoard.agreed)
  if (handed.some(({ ConfirmStatusID }) => (ConfirmStatusID ?? 0) < 1)) {
    return dialogService.tell(
      tenant.IsBrumo ? 'Vui lòng chờ kho xác nhận ship hàng.' : 'Vui lòng chờ checker xác nhận bàn giao.',
    )
  }
  const orders = count(lines, 'OrderID')
  const places = count(lines, 'CATLocationToID')
  const popupdata: HandedOver = {
    code: trip.Code,
    counts: [
      ['Tổng số đơn bàn giao tại kho', count(handed, 'OrderID')],
      ['Tổng số đơn cần giao', orders],
      ['Tổng số điểm giao', places],
    ],
    orders: groupBy(handed, ({ OrderID }) => OrderID),
  }
  async function confirm() {
    const message = `Bạn có chắc đã nhận đủ ${orders} đơn cho ${places} điểm giao?`
    if (!(await dialogService.confirm({ title: 'Xác nhận nhận hàng', message }))) return undefined
    return (await agrees()) && ((await send(session)) ?? false)
  }
  const buttons = [{ text: 'Xác nhận nhận hàng', main: true, onTap: confirm }]
  const accepted = await dialogService.popup({
    title: 'Kiểm tra chuyến ',
    body: SalesOrdersPopup,
    popupdata,
    buttons,
    closeMark: true,
  }).closed
  if (accepted) await goOn(session)
}

/** Says that all orders are on board. */
export async function confirmDriverCheckSO(session: AtStop, agrees = agreed) {
  if ((await agrees()) && (await send(session))) await goOn(session)
}

/** Once more changes nothing. */
const send = async ({ trip, stop }: AtStop) =>
  hasPosition(trip) ? act(trip, 'confirmCheckSO', {}, { stop }) : undefined

/** The stop is left by itself, unless the stock's QR code has to be scanned first. */
async function goOn(session: AtStop) {
  const { stop } = session
  session.leavesByItself = stop.ScheduleRun === 1 ? undefined : stop.ID
  await session.reload()
}
