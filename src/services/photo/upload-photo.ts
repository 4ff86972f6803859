import { text } from '@/app/texts'
import type { PODFile } from '@/records/files'
import type { ErrorReply } from '@/records/reply'
import { apiService } from '../api/api.service'
import { dialogService, told } from '../dialogs/dialog.service'
import { underOverlay } from '../dialogs/loading.service'
import { loading } from '../dialogs/toast'
import { preparePhoto, type PhotoRule } from './prepare-photo'

/** Prepares one photo and stores it on the tenant server. Rejects with the reason. */
export const uploadPhoto = (photo: Blob, rule: PhotoRule): Promise<PODFile> =>
  underOverlay(preparePhoto(photo, rule).then(file => apiService.file({ url: apiService.url.DOD.App_UploadFile, file })))

/**
 * Prepares the photos one after the other, asks, and stores them with one request. Empty: the user declined, or there
 * was nothing to send. Rejects when one of them holds no picture; nothing is sent then.
 */
export async function uploadPhotos(photos: Blob[], rule: PhotoRule): Promise<PODFile[]> {
  if (!photos.length) return []
  const data = await underOverlay(formOf(photos, rule))
  // What was said of the preparation would cover the question.
  loading.hide()
  // A failure brings the question back: the photos are still at hand.
  while (await askToUpload(rule.limit && photos.length)) {
    try {
      return await underOverlay(apiService.multiFile({ url: apiService.url.DOD.App_UploadFiles, data }))
    } catch (error) {
      if (error === told) return []
      await tellPlainly(error)
    }
  }
  return []
}

/** Before several photos go up, and again when any have failed to. The count is told where a limit may have changed them. */
export function askToUpload(count?: number) {
  const photos = count ? `${count} hình đã xử lý` : 'các hình đã chọn'
  return dialogService.confirm({ title: 'Xác nhận', message: `Bạn có chắc muốn upload ${photos}?`, okText: 'Xác nhận' })
}

/** Why several photos did not go up, in the failure's own words and no others. */
export function tellPlainly(error: unknown) {
  const { ErrorMessage, message } = (error ?? {}) as ErrorReply & Partial<Error>
  return dialogService.alert({ message: typeof error === 'string' ? error : ErrorMessage || message || text('Underfined') })
}

async function formOf(photos: Blob[], rule: PhotoRule): Promise<FormData> {
  const data = new FormData()
  for (const [i, photo] of photos.entries()) data.append('file', await preparePhoto(photo, rule, i + 1), 'image.jpg')
  return data
}
