import { pickPhotos } from '@/device/camera'
import { chooseAction } from '../choose-action'
import { takePhoto } from './take-photo'

/** Asks for one photo from the library or the camera. Undefined: the user chose none. */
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
