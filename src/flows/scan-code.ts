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
  /** Reads only bar codes, or only QR codes. If absent, any code counts. */
  kind?: CodeKind
  /** Asks first whether to scan with the camera or to read the code from a photo. */
  photo?: boolean
  /** Opens the camera that faces the user, as on a tablet that stands at a gate. */
  front?: boolean
  /** The code that was read just before. The app's own scanner ignores it until it has been out of sight. */
  last?: string
}

/**
 * Scans a code, and answers its text. Undefined: the user cancelled, or no text was read. The caller then does nothing.
 */
export async function scanCode({ photo = false, ...how }: ScanOptions = {}): Promise<string | undefined> {
  const camera = { text: 'Quét bằng camera', scan: () => fromCamera(how) }
  const library = { text: 'Chọn ảnh từ thư viện', scan: fromPhoto }
  const source = photo ? await chooseAction([camera, library], { title: 'Quét mã barcode', cancel: 'Hủy' }) : camera
  const text = await source?.scan()
  return text?.trim() ? text : undefined
}

async function fromCamera({ kind, front, last }: Omit<ScanOptions, 'photo'>): Promise<string | undefined> {
  // The phone's scanner also rejects if the user closes it.
  const logFailure = (error: unknown) => console.log('No code was scanned:', error)
  // The phone's scanner only uses the rear camera. It takes a moment to open: `attempt` shows the overlay, so that a
  // second tap can't open another one.
  const isReady = !front && (await attempt(scanner.ready(), logFailure))
  if (isReady !== false) return isReady && attempt(scanner.scan(kind), logFailure)
  // On a desktop there may be no camera, or none that can be pointed at a code, so a photo can be chosen too.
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
