import { stopKind, type DITOMaster } from '@/records/distribution'
import { dialogService } from '@/services/dialogs/dialog.service'
import { markup, type Text } from '@/services/dialogs/layers'
import { settingService } from '@/services/session/setting.service'
import { act } from './actions'
import { inTrip } from './made'
import { isFinished } from './stop/stop-status'
import { isComplete } from './trip-record'

const title = 'Thông báo'
const question = 'Bạn có chắc muốn hoàn thành chuyến này?'
const done = 'Thao tác hoàn thành chuyến thành công!'

/** Postal trips: a transfer between two vehicles comes first. True: the driver has been told. */
export function waitsForTransfer(trip: DITOMaster): boolean {
  const waits = !!settingService.data.IsOraxel && (trip.ParentID ?? 0) > 0
  if (waits)
    void dialogService.tell(
      'Chuyến thư đang có kết nối chuyến tải/ nhận chuyển tải. Vui lòng hoàn tất chuyến tải/ nhận chuyển tải trước.',
    )
  return waits
}

const endsOnce = (trip: DITOMaster) => ({ find: inTrip(trip, isComplete) })

/** Completes the trip once the server has found it complete. */
export async function checkToCompleteTrip(trip: DITOMaster, reload: () => Promise<void>) {
  const checked = await act(
    trip,
    'checkCompleteTrip',
    { ActionNote: 'Kiểm tra hoàn thành chuyến' },
    { codeRefuses: true },
  )
  if (!checked) return
  if (!trip.ListLocation.every(isFinished))
    return dialogService.tell('Chuyến đã đủ điều kiện hoàn tất, vui lòng đi hết lộ trình còn lại.')
  if (!(await dialogService.confirm({ title, message: question }))) return
  if (await act(trip, 'completeTrip', {}, { done, once: endsOnce(trip) })) await reload()
}

export async function completeMaster(trip: DITOMaster, reload: () => Promise<void>) {
  if (waitsForTransfer(trip)) return
  const cancels = openDeliveries(trip)
  if (!(await dialogService.confirm({ title, message: cancels ?? question, takesAway: !!cancels }))) return
  const how = { done, once: endsOnce(trip) }
  if (await act(trip, 'completemaster', { TypeOfTripID: trip.TypeOfTripID }, how)) await reload()
}

/** Some trips cancel their open deliveries: the driver sees which ones. */
function openDeliveries(trip: DITOMaster): Text | undefined {
  const open = trip.ListLocation.filter(stop => stop.LocationType === stopKind.delivery && !isFinished(stop))
  if ((trip.TypeOfTripID ?? 0) <= 0 || !open.length) return undefined
  const names = document.createElement('span')
  names.textContent = open.map(({ LocationName }) => LocationName).join(',')
  return markup(
    `Có <b style="color: #c8321f">${open.length} điểm</b>: ${names.innerHTML} sẽ tự động cập nhật Hủy giao hàng. Bạn có muốn tiếp tục?`,
  )
}
