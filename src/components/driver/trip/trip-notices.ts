import type { DITOMaster } from '@/records/distribution'
import { platform } from '@/device/platform'
import { position } from '@/device/position'
import { dialogService } from '@/services/dialogs/dialog.service'
import { layers, markup, type Layer } from '@/services/dialogs/layers'
import { goState } from '@/services/navigation'
import { readNotify } from '@/services/api/read-notify'
import { heldPosition } from '@/trips/actions'
import WaitPopup from './wait.popup.vue'

export type FleetTrip = Pick<DITOMaster, 'IsMobileConstraintReadNotifyFromFleet'>

/** An unread message from the fleet comes before the trip. False: there is one, and its screen has been opened. */
export async function fleetMessageRead({ IsMobileConstraintReadNotifyFromFleet: unread }: FleetTrip): Promise<boolean> {
  if (!unread) return true
  const message = 'Có tin nhắn chưa đọc từ đội xe'
  // The trip may be read again before he has closed the notice.
  if (layers.some(({ body }) => body === message)) return false
  await dialogService.tell(message)
  goState('driverMessage')
  return false
}

let mustConfirm: Layer | undefined

/**
 * A message that the driver has to confirm lies over the trip and everything that he opens there, until he confirms it
 * or puts it off.
 */
export function showMustConfirm({ MustConfirmMessageID: messageID, MustConfirmMessage }: DITOMaster) {
  mustConfirm?.close()
  if (!messageID) return
  mustConfirm = dialogService.popup({
    title: 'Thông báo',
    body: markup(MustConfirmMessage ?? ''),
    buttons: [{ text: 'Xem sau' }, { text: 'Xác nhận', main: true, onTap: () => readNotify(messageID) }],
  })
}

/**
 * On a trip that follows its vehicle the phone's location has to be on, and a position found. `goOn` is what "Tiếp tục"
 * does in the notice that the location is off.
 */
export async function watchPosition(
  { IsMobileConstraintGPSRunning: followed }: Pick<DITOMaster, 'IsMobileConstraintGPSRunning'>,
  goOn: () => unknown = position.openSettings,
) {
  if (!followed || !platform.native()) return
  let enabled: boolean
  try {
    enabled = await position.enabled()
  } catch (error) {
    return window.alert(`Error ${(error as Error).message}`)
  }
  if (!enabled) {
    dialogService.popup({
      title: 'Thông báo',
      body: 'Cần bật GPS cho thiết bị để thao tác tiếp!!!',
      buttons: [
        { text: 'Trang chính', onTap: () => goState('main') },
        { text: 'Tiếp tục', main: true, onTap: () => void goOn() },
      ],
    })
    return
  }
  const { Lat, Lng } = heldPosition()
  if (Lat && Lng) return
  const wait = dialogService.popup({ title: 'Đợi kết nối tín hiệu GPS', body: WaitPopup })
  setTimeout(wait.close, 10_000)
}
