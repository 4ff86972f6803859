import { dialogService } from '@/services/dialogs/dialog.service'
import { act, hasPosition } from '@/trips/actions'
import { chooseStand } from '../../../trip/stands'
import type { AtStop } from '../../../trip/stop/stop-session'

/**
 * Sets the stop's place to that of the phone, as often as the driver likes. It needs a position, even where the trip
 * does not demand one.
 */
export async function updateLocation({ trip, stop, reload }: AtStop) {
  if (!(await dialogService.confirm({ title: 'Thông báo', message: 'Xác nhận tọa độ vị trí' }))) return
  if (!hasPosition({ IsMobileActionConstraintGPSRunning: true })) return
  if (await act(trip, 'locationupdate', {}, { stop, done: 'Cập nhật vị trí thành công !!!' })) await reload()
}

/** Changes the yard at the end of the trip. Posting the same one twice changes nothing. */
export async function changeHub({ trip, stop, leave }: AtStop) {
  const hub = await chooseStand(trip.VehicleID, {
    alone: 'Không thể đổi vì bãi này là duy nhất',
    close: 'Đóng',
    none: { text: 'Vui lòng chọn bãi xe trước.', as: 'question' },
    save: ({ LocationID }) => act(trip, 'changeHub', { HubID: LocationID }, { stop, done: 'Đổi bãi về thành công' }),
  })
  if (hub) leave()
}
