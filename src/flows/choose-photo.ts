import { pickPhotos, takePhoto } from '@/device/camera'
import { chooseEntry } from './choose-entry'

/** One photo from the library or the camera. Undefined: none was chosen. */
export async function choosePhoto({ title = 'Lựa chọn', library = 'Chọn hình ảnh từ máy', camera = 'Chụp hình' } = {}): Promise<Blob | undefined> {
  const sources: [string, () => Promise<Blob | undefined>][] = [
    [library, async () => (await pickPhotos({ many: false }))[0]],
    [camera, takePhoto],
  ]
  const source = await chooseEntry(sources, { title, cancel: 'Đóng' })
  return source?.()
}
