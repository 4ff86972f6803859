import { stopStatus } from '@/records/distribution'
import { keptOnBoard, type DITOGroupProduct } from '@/records/goods-lines'
import { handOver } from '@/records/warehouse'
import { dialogService } from '@/services/dialogs/dialog.service'
import { distinct, groupBy } from '@/services/values'
import { act, hasPosition } from '@/trips/actions'
import { statusOf } from '../../../trip/stop/stop-facts'
import { stillHolds } from '../../../trip/stop/stop-now'
import type { AtStop } from '../../../trip/stop/stop-session'
import SalesOrdersPopup from './sales-orders.popup.vue'

/** What the stock has handed over, order by order. */
export interface HandedOver {
  code: string
  counts: [label: string, count: number][]
  orders: DITOGroupProduct[][]
}

const count = (lines: DITOGroupProduct[], field: 'OrderID' | 'CATLocationToID') =>
  distinct(lines.map(line => line[field])).length

/** A question that the screen asks before the confirmation is posted. */
type Agrees = () => Promise<boolean>
const noQuestion: Agrees = async () => true

/** The driver checks the goods that the stock has released, and confirms that he has them all. */
export async function driverCheckSO(session: AtStop, agrees = noQuestion) {
  if (statusOf(session) <= stopStatus.planned) return dialogService.tell('Vui lòng thao tác đến điểm trước.')
  // One tenant's stops also list cancelled orders, which the stock never hands over.
  const lines = () => session.lines.filter(({ IsCancelDelivery }) => !IsCancelDelivery)
  // Nor does it hand over goods that stayed on the vehicle from an earlier day.
  const handed = () => lines().filter(line => line.StatusKeepInVehicleConfirmID !== keptOnBoard.agreed)
  const isWaiting = ({ ConfirmStatusID }: DITOGroupProduct) => (ConfirmStatusID ?? 0) < handOver.byWarehouse
  if (await stillHolds(() => handed().some(isWaiting))) {
    return dialogService.tell(
      session.tenant.IsBrumo ? 'Vui lòng chờ kho xác nhận ship hàng.' : 'Vui lòng chờ checker xác nhận bàn giao.',
    )
  }
  const orders = count(lines(), 'OrderID')
  const places = count(lines(), 'CATLocationToID')
  const popupdata: HandedOver = {
    code: session.trip.Code,
    counts: [
      ['Tổng số đơn bàn giao tại kho', count(handed(), 'OrderID')],
      ['Tổng số đơn cần giao', orders],
      ['Tổng số điểm giao', places],
    ],
    orders: groupBy(handed(), ({ OrderID }) => OrderID),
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

/** Confirms that all orders are on board, without showing them. */
export async function confirmDriverCheckSO(session: AtStop, agrees = noQuestion) {
  if ((await agrees()) && (await send(session))) await goOn(session)
}

/** Posting the confirmation twice changes nothing. */
const send = async ({ trip, stop }: AtStop) =>
  hasPosition(trip) ? act(trip, 'confirmCheckSO', {}, { stop }) : undefined

/** Loads the stop again, which is then left by itself, unless the stock's QR code has to be scanned first. */
async function goOn(session: AtStop) {
  const { stop } = session
  session.leavesByItself = stop.ScheduleRun === 1 ? undefined : stop.ID
  await session.reload()
}
