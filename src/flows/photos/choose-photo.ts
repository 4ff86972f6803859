import { pickPhotos } from '@/device/camera'
import { chooseAction } from '../choose-action'
import { takePhoto } from './take-photo'

/** One photo from the library or the camera. Undefined: none was chosen. */
export async function choosePhoto({
  title = 'Lựa chọn',
  library = 'Chọn hình ảnh từ máy',
  camera = 'Chụp hình',
} = {}): Promise<Blob | undefined> {
  const sources = [
    { text: library, take: async () => (await pickPhotos({ many: false }))[0] },
    { text: camera, take: takePhoto },
  ]
  const source = await chooseAction(sources, { title, cancel: 'Đóng' })
  return source?.take()
}
