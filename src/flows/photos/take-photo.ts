import { takePhoto as openCamera } from '@/device/camera'
import { dialogService } from '@/services/dialogs/dialog.service'
import { dropPhoto, noteUser, waitingPhoto } from '@/services/photo/waiting-photos'
import ViewPhotoPopup from './view-photo.popup.vue'

/**
 * Takes a photo with the camera. If an earlier one still waits on the phone, the user is offered that one first.
 * Undefined: he took none.
 */
export async function takePhoto(): Promise<Blob | undefined> {
  const waiting = await waitingPhoto()
  if (waiting) {
    const choice = await offer(waiting.photo)
    if (!choice) return undefined
    if (choice !== 'new') await dropPhoto(waiting)
    if (choice === 'use') return waiting.photo
  }
  noteUser()
  return openCamera()
}

type Choice = 'use' | 'new' | 'delete'

async function offer(photo: Blob): Promise<Choice | undefined> {
  const src = URL.createObjectURL(photo)
  const buttons = [
    { text: 'Xóa', takesAway: true, onTap: () => 'delete' },
    { text: 'Chụp mới', onTap: () => 'new' },
    { text: 'Dùng hình', main: true, onTap: () => 'use' },
  ]
  const answer = await dialogService.popup({
    title: 'Hình chưa được gửi',
    body: ViewPhotoPopup,
    popupdata: { src },
    buttons,
    closeMark: true,
  }).closed
  URL.revokeObjectURL(src)
  return answer as Choice | undefined
}
