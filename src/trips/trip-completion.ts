import { stopKind, type DITOMaster } from '@/records/distribution'
import { dialogService } from '@/services/dialogs/dialog.service'
import { markup, type Text } from '@/services/dialogs/layers'
import { settingService } from '@/services/session/setting.service'
import { renewScreen } from '@/services/unsent'
import { act } from './actions'
import { ifOffered } from './if-offered'
import { isFinished } from './stop/stop-status'
import { isComplete, loadTrip, tripNow } from './trip-record'

const title = 'Thông báo'
const question = 'Bạn có chắc muốn hoàn thành chuyến này?'
const done = 'Thao tác hoàn thành chuyến thành công!'

const isConnected = ({ ParentID }: DITOMaster) => !!settingService.data.IsOraxel && (ParentID ?? 0) > 0

/**
 * Postal trips: a transfer between two vehicles comes first. The driver of the other one may have ended it since the
 * trip was loaded. True: he can't go on, and has been told why.
 */
export async function waitsForTransfer(trip: DITOMaster): Promise<boolean> {
  if (!isConnected(trip)) return false
  const now = await tripNow(trip)
  if (!now) return true
  const waits = isConnected(now)
  if (waits)
    void dialogService.tell(
      'Chuyến thư đang có kết nối chuyến tải/ nhận chuyển tải. Vui lòng hoàn tất chuyến tải/ nhận chuyển tải trước.',
    )
  else void renewScreen()
  return waits
}

/** The office may have completed the trip meanwhile, or planned further stops. */
const ifStill = ({ ID }: DITOMaster, mayEnd: (now: DITOMaster) => boolean, fields: object = {}) =>
  ifOffered(async () => {
    const now = await loadTrip(ID)
    return now && !isComplete(now) && mayEnd(now) && fields
  })
const isDriven = ({ ListLocation }: DITOMaster) => ListLocation.every(isFinished)

/** Completes the trip, after the server has checked that it can be completed. */
export async function checkToCompleteTrip(trip: DITOMaster, reload: () => Promise<void>) {
  const checked = await act(
    trip,
    'checkCompleteTrip',
    { ActionNote: 'Kiểm tra hoàn thành chuyến' },
    { codeRefuses: true, reads: true },
  )
  if (!checked) return
  if (!isDriven(trip)) return dialogService.tell('Chuyến đã đủ điều kiện hoàn tất, vui lòng đi hết lộ trình còn lại.')
  if (!(await dialogService.confirm({ title, message: question }))) return
  if (await act(trip, 'completeTrip', ifStill(trip, isDriven), { done, once: {} })) await reload()
}

export async function completeMaster(trip: DITOMaster, reload: () => Promise<void>) {
  if (await waitsForTransfer(trip)) return
  const warning = cancelWarning(trip)
  if (!(await dialogService.confirm({ title, message: warning ?? question, takesAway: !!warning }))) return
  const isWarned = (now: DITOMaster) => JSON.stringify(cancelWarning(now)) === JSON.stringify(warning)
  const fields = ifStill(trip, isWarned, { TypeOfTripID: trip.TypeOfTripID })
  if (await act(trip, 'completemaster', fields, { done, once: {} })) await reload()
}

/** Completing some trips cancels their open deliveries. This text tells the driver which ones. */
function cancelWarning(trip: DITOMaster): Text | undefined {
  const open = trip.ListLocation.filter(stop => stop.LocationType === stopKind.delivery && !isFinished(stop))
  if ((trip.TypeOfTripID ?? 0) <= 0 || !open.length) return undefined
  const names = document.createElement('span')
  names.textContent = open.map(({ LocationName }) => LocationName).join(',')
  return markup(
    `Có <b style="color: #c8321f">${open.length} điểm</b>: ${names.innerHTML} sẽ tự động cập nhật Hủy giao hàng. Bạn có muốn tiếp tục?`,
  )
}
