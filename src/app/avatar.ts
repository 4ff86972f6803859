/*
 * Lets the user replace the profile picture, from choosing a source to registering the new file
 * with the tenant server. `changeAvatar` asks for the source and takes the photo, and `upload`
 * prepares the blob, stores it and writes the stored item as the driver's avatar. Between storing
 * and writing, the shared `session.userInfo` already gets the new path, so its old values have to
 * be kept until the server has answered. Failures of taking the photo and failures of uploading it
 * are reported separately.
 */
import { pickPhotos, takePhoto } from '@/device/camera'
import { chooseEntry } from '@/flows/choose-entry'
import { apiService } from '@/services/api.service'
import { dialogService } from '@/services/dialog.service'
import { preparePhoto } from '@/services/photo/prepare-photo'
import { session } from '@/services/session'
import { write } from '@/services/write'

/**
 * The keys are also the values that the choice dialog returns, so a new source needs an entry here
 * and one in the dialog's list. Both `take` functions give one photo or undefined: an empty
 * selection has no element 0, so nothing is uploaded and no message appears. `failed` is shown
 * when `take` throws.
 */
const sources = {
  library: { take: async () => (await pickPhotos({ many: false }))[0], failed: 'Tải hình lên không thành công' },
  camera: { take: () => takePhoto(), failed: 'Chụp hình không thành công' },
}

/** The new picture shows as soon as it is stored, and goes again when the server refuses it. */
export async function changeAvatar() {
  const chosen = await chooseEntry<keyof typeof sources>([['Chọn hình ảnh từ máy', 'library'], ['Chụp hình ảnh', 'camera']], { cancel: 'Hủy' })
  if (!chosen) return
  const { take, failed } = sources[chosen]
  let photo: Blob | undefined
  try {
    photo = await take()
  } catch {
    return dialogService.alert({ message: failed })
  }
  // This lies outside the try block, so an error while preparing, storing or writing is shown as
  // itself and not as the source's `failed` message.
  if (photo) await upload(photo).catch(error => dialogService.alertErr(error, true))
}

async function upload(photo: Blob) {
  const { DOD } = apiService.url
  const item = await apiService.file({ url: DOD.App_UploadFile, file: await preparePhoto(photo, { quality: 100, box: true }) })
  const position = apiService.getGPS()
  // The position is optional and the upload goes on without one. It must be added before the write
  // below, which sends `item` to the server.
  if (position) Object.assign(item, { Lat: position.Lat, Lng: position.Lng })
  const user = session.userInfo
  // Both old values are copied before the next line overwrites them in the shared user object. A
  // falsy answer to the write puts them back together, so a user who had no picture returns to
  // `isHasAvatar` false and not to a flag without its file.
  const { avatar, isHasAvatar } = user
  Object.assign(user, { avatar: item.FilePath, isHasAvatar: true })
  if (!(await write(DOD.Mobile_ChangeDriverAvatar, { ActionType: 'add', item }))) Object.assign(user, { avatar, isHasAvatar })
}
