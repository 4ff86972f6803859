import { takePhoto } from '@/device/camera'
import { apiService } from '@/services/api/api.service'
import { attempt } from '@/services/api/read'
import { dialogService } from '@/services/dialogs/dialog.service'
import { asker } from '@/services/dialogs/layers'
import { preparePhoto } from '@/services/photo/prepare-photo'
import { askToUpload } from '@/services/photo/upload-photo'

type NumberKind = 'container' | 'seal'

const takeOne = () =>
  takePhoto().catch((error: unknown) => {
    console.log('No photo was taken:', error)
    return undefined
  })

/** Has the server read a number from a photo of container or seal. Undefined: it found none, or there is no photo. */
export async function scanContOrSealInfo(type: NumberKind): Promise<string | undefined> {
  const { hasLeft } = asker()
  const photo = await takeOne()
  const file = photo && (await attempt(preparePhoto(photo, { quality: 100, box: true })))
  if (!file) return undefined
  let fails: boolean
  do {
    fails = false
    const failed = (error: unknown) => {
      fails = true
      return dialogService.alertErr(error, true)
    }
    const found = await attempt(
      apiService.readPicture({ url: apiService.url.DOD.App_UploadFileContOrSeal, file, params: { type } }),
      failed,
    )
    if (!fails) return found
    // After a failure the same photo can be uploaded again.
  } while (!hasLeft() && (await askToUpload()))
  return undefined
}
