/*
 * Lets the user choose or take a photo, stores it and reports it to the server as his picture. A
 * cancelled choice, or a source that yields no photo, ends it quietly. If taking the photo fails,
 * the message of the chosen source is shown; if the upload or the report fails, the error itself
 * is.
 */
import { pickPhotos, takePhoto } from '@/device/camera'
import { chooseAction } from '@/flows/choose-action'
import { apiService } from '@/services/api/api.service'
import { dialogService } from '@/services/dialogs/dialog.service'
import { uploadPhoto } from '@/services/photo/upload-photo'
import { session } from '@/services/session/session'
import { write } from '@/services/api/write'

const sources = [
  {
    text: 'Chọn hình ảnh từ máy',
    // An empty selection gives undefined here, and changeAvatar then uploads nothing.
    take: async () => (await pickPhotos({ many: false }))[0],
    failed: 'Tải hình lên không thành công',
  },
  { text: 'Chụp hình ảnh', take: takePhoto, failed: 'Chụp hình không thành công' },
]

export async function changeAvatar() {
  const source = await chooseAction(sources, { cancel: 'Hủy' })
  if (!source) return
  let photo: Blob | undefined
  try {
    photo = await source.take()
  } catch {
    return dialogService.alert({ message: source.failed })
  }
  if (photo) await upload(photo).catch(error => dialogService.alertErr(error, true))
}

/** The new picture shows as soon as it is stored. */
async function upload(photo: Blob) {
  const item = await uploadPhoto(photo, { quality: 100 })
  const position = apiService.getGPS()
  if (position) Object.assign(item, { Lat: position.Lat, Lng: position.Lng })
  // Set before the report is sent, so the new picture stays in the session even if the server
  // refuses the change.
  Object.assign(session.userInfo, { avatar: item.FilePath, isHasAvatar: true })
  await write(apiService.url.DOD.Mobile_ChangeDriverAvatar, { ActionType: 'add', item })
}
