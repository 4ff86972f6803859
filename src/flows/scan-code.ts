import { pickPhotos } from '@/device/camera'
import { platform } from '@/device/platform'
import { scanner, type CodeKind } from '@/device/scanner'
import type { ErrorReply } from '@/records/reply'
import { attempt } from '@/services/api/read'
import { dialogService } from '@/services/dialogs/dialog.service'
import { isHeic, preparePhoto } from '@/services/photo/prepare-photo'
import { readCode, type UnreadPhoto } from '@/services/code/read-code'
import { when } from '@/services/values'
import { chooseAction } from './choose-action'
import ScanCodePopup from './scan-code.popup.vue'

export interface ScanOptions {
  /** Lines alone or squares alone; absent, any code counts. */
  kind?: CodeKind
  /** Asks first whether the code stands before the camera or on a photo. */
  photo?: boolean
  /** The camera that looks at the user opens first, as on a machine that stands by a gate. */
  front?: boolean
  /** A code that was read a moment ago: for our own scanner it counts again once it has been out of sight. */
  last?: string
}

/** The text of a code. Undefined: cancelled, failed or blank; then the caller does nothing. */
export async function scanCode({ photo = false, ...how }: ScanOptions = {}): Promise<string | undefined> {
  const camera = { text: 'Quét bằng camera', scan: () => fromCamera(how) }
  const library = { text: 'Chọn ảnh từ thư viện', scan: fromPhoto }
  const road = photo ? await chooseAction([camera, library], { title: 'Quét mã barcode', cancel: 'Hủy' }) : camera
  const text = await road?.scan()
  return text?.trim() ? text : undefined
}

async function fromCamera({ kind, front, last }: Omit<ScanOptions, 'photo'>): Promise<string | undefined> {
  // The phone's scanner rejects also when the user leaves it.
  const left = (error: unknown) => console.log('No code was scanned:', error)
  // It takes a moment to open, in which a second tap must not ask for another one. It knows only the camera at the back.
  const isReady = !front && (await attempt(scanner.ready(), left))
  if (isReady !== false) return isReady && attempt(scanner.scan(kind), left)
  // A desktop browser may have no camera, or none that can be held before a code.
  const photo = { text: 'Chọn ảnh từ thư viện', onTap: async () => (await fromPhoto()) ?? false }
  const buttons = [{ text: 'Hủy' }, ...when(!platform.native() && !kind, photo)]
  const viewfinder = dialogService.popup({
    title: 'Quét mã',
    body: ScanCodePopup,
    popupdata: { kind, front, last },
    buttons,
  })
  return (await viewfinder.closed) as string | undefined
}

async function fromPhoto(): Promise<string | undefined> {
  const [photo] = await pickPhotos({ many: false }).catch((error: unknown) => {
    console.log('No photo was picked:', error)
    return []
  })
  if (!photo) return undefined
  return attempt(readPicked(photo), error => {
    const { title = 'Thông báo', message, ErrorMessage } = error as Partial<UnreadPhoto> & ErrorReply
    void dialogService.alert({ title, message: message || ErrorMessage })
  })
}

const readPicked = async (photo: Blob) =>
  readCode((await isHeic(photo).catch(() => false)) ? await preparePhoto(photo, { quality: 100 }) : photo)
