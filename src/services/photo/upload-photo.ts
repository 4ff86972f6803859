import { text } from '@/app/texts'
import type { PODFile } from '@/records/files'
import type { ErrorReply } from '@/records/reply'
import { apiService } from '../api/api.service'
import { Failure } from '../api/failure'
import { dialogService, alreadyTold } from '../dialogs/dialog.service'
import { markup } from '../dialogs/layers'
import { underOverlay } from '../dialogs/loading.service'
import { loading } from '../dialogs/toast'
import { signedInAgain } from '../session/signed-in-again'
import { preparePhoto, type PhotoRule } from './prepare-photo'
import { keepPhoto, whileHeld } from './waiting-photos'

/** The record with the phone's position, if there is one. */
export function located<File extends object>(file: File): File {
  const position = apiService.getGPS()
  return position ? { ...file, Lat: position.Lat, Lng: position.Lng } : file
}

/** Prepares one photo and stores it on the tenant server. Rejects with the reason. */
export const uploadPhoto = (photo: Blob, rule: PhotoRule): Promise<PODFile> =>
  underOverlay(preparePhoto(photo, rule).then(storePhoto))

/** Stores a prepared photo on the server. If the session has ended, the phone keeps the photo for its user. */
export async function storePhoto(file: Blob): Promise<PODFile> {
  try {
    return await apiService.file({ url: apiService.url.DOD.App_UploadFile, file })
  } catch (error) {
    if (error === alreadyTold) await keepPhoto(file).catch(fault => console.error('The photo was not kept:', fault))
    throw error
  }
}

/**
 * Prepares the photos one by one, asks the user, and stores them with one request. Empty: the user declined, or there
 * was nothing to send. If one of them holds no picture it rejects, and nothing is sent.
 */
export async function uploadPhotos(photos: Blob[], rule: PhotoRule, tell = tellPlainly): Promise<PODFile[]> {
  if (!photos.length) return []
  const data = await underOverlay(formOf(photos, rule))
  // The notice about the preparation would cover the question.
  loading.hide()
  if (!(await askToUpload(rule.limit && photos.length))) return []
  return (
    (await untilSent(() => underOverlay(apiService.multiFile({ url: apiService.url.DOD.App_UploadFiles, data })), {
      tell,
    })) || []
  )
}

/** Whether the record holds the address of a stored file. Its field differs from server to server. */
const isStored = (file?: object) =>
  ['FilePath', 'File', 'Path', 'Url', 'URL', 'AttachmentFile'].some(
    name => (file as Record<string, unknown> | undefined)?.[name],
  )

/** Stores pictures without preparing them. Rejects unless the server has stored all of them. */
export async function storePictures(pictures: Blob[], name: string): Promise<PODFile[]> {
  const data = new FormData()
  for (const picture of pictures) data.append('file', picture, name)
  const files = await apiService.multiFile({ url: apiService.url.DOD.App_UploadFiles, data })
  if (!pictures.every((_, i) => isStored(files?.[i]))) throw new Failure({ ErrorMessage: 'Upload file thất bại!' })
  return files
}

const tellUsually = (error: unknown) => dialogService.alertErr(error, true)

/**
 * Sends photos until the server has taken them, and asks before each new try. It goes on even if the user leaves the
 * screen, since he would not come back for the photo. False: he has given up. Undefined: his session has ended and
 * somebody else has signed in; he is offered the photos at his own next sign-in. `send` answers false after a refusal
 * that he has read. `taken` are photos that exist nowhere else: the phone keeps them meanwhile.
 */
export async function untilSent<Result>(
  send: () => Promise<Result | false>,
  { tell = tellUsually, taken = [] }: { tell?: (error: unknown) => unknown; taken?: Blob[] } = {},
): Promise<Result | false | undefined> {
  async function attempts(): Promise<Result | false | undefined> {
    try {
      return await send()
    } catch (error) {
      if (error === alreadyTold) return (await signedInAgain()) ? attempts() : undefined
      await tell(error)
      return false
    }
  }
  do {
    const result = await whileHeld(taken, attempts())
    if (result !== false) return result
  } while (await askToUpload())
  return false
}

/** Asks before photos are uploaded, and before each new try. `count` is given if a size limit may have changed them. */
export function askToUpload(count?: number) {
  const photos = count ? `${count} hình đã xử lý` : 'các hình đã chọn'
  return dialogService.confirm({ title: 'Xác nhận', message: `Bạn có chắc muốn upload ${photos}?`, okText: 'Xác nhận' })
}

/** Tells why an upload of several photos failed: only the failure's own text, without the usual introduction. */
export function tellPlainly(error: unknown, title?: string) {
  const { ErrorMessage, message } = (error ?? {}) as ErrorReply & Partial<Error>
  const reason = typeof error === 'string' ? error : ErrorMessage || (error instanceof Failure && message)
  return dialogService.alert({ title, message: reason ? markup(reason) : message || text('Underfined') })
}

async function formOf(photos: Blob[], rule: PhotoRule): Promise<FormData> {
  const data = new FormData()
  for (const [i, photo] of photos.entries()) data.append('file', await preparePhoto(photo, rule, i + 1), 'image.jpg')
  return data
}
