import type { DITOMaster } from '@/records/distribution'
import { platform } from '@/device/platform'
import { position } from '@/device/position'
import { dialogService } from '@/services/dialogs/dialog.service'
import { markup } from '@/services/dialogs/layers'
import { goState } from '@/services/navigation'
import { readNotify } from '@/services/api/read-notify'
import { heldPosition } from './actions'
import WaitPopup from './wait.popup.vue'

/** The fleet's unread message comes before the trip. False: the driver reads it first. */
export async function fleetMessageRead({
  IsMobileConstraintReadNotifyFromFleet: unread,
}: Pick<DITOMaster, 'IsMobileConstraintReadNotifyFromFleet'>): Promise<boolean> {
  if (!unread) return true
  await dialogService.tell('Có tin nhắn chưa đọc từ đội xe')
  goState('driverMessage')
  return false
}

/** A message that the driver has to confirm lies over the trip until he does, or puts it off. */
export function showMustConfirm({ MustConfirmMessageID: messageID, MustConfirmMessage }: DITOMaster) {
  if (!messageID) return
  dialogService.closeAllPopup()
  dialogService.popup({
    title: 'Thông báo',
    body: markup(MustConfirmMessage ?? ''),
    buttons: [{ text: 'Xem sau' }, { text: 'Xác nhận', main: true, onTap: () => readNotify(messageID) }],
  })
}

/** On a trip that follows its vehicle the phone's location has to be on, and a position found. `goOn`: once the driver has been told. */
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
