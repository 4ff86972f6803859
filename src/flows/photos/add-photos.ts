import { log } from '@/app/log'
import { pickPhotos } from '@/device/camera'
import type { PODFile } from '@/records/files'
import { apiService } from '@/services/api/api.service'
import { whileLoading } from '@/services/api/read'
import { dialogService } from '@/services/dialogs/dialog.service'
import { asker } from '@/services/dialogs/layers'
import { loading } from '@/services/dialogs/toast'
import { isHeic, preparePhoto, type PhotoRule } from '@/services/photo/prepare-photo'
import { tellPlainly, untilSent, uploadPhotos } from '@/services/photo/upload-photo'
import { dropPhotos, whileHeld } from '@/services/photo/waiting-photos'
import { renewScreen } from '@/services/unsent'
import { chooseAction } from '../choose-action'
import { attach } from './attach-photos'
import {
  demandsOf,
  ruleOf,
  textsOf,
  usualSources,
  type PhotoChoice,
  type PhotoOwner,
  type PhotoSource,
} from './photo-owner'
import { takePhoto } from './take-photo'

/**
 * Asks for photos, stores them, and attaches them to their owner. Answers whether the owner's list may have changed.
 */
export async function addPhotos(owner: PhotoOwner): Promise<boolean> {
  const picked = await choosePhotos(owner)
  if (!picked) return false
  const { photos, source, taken } = picked
  const several = source === 'several'
  const rule = ruleOf(owner, source)
  const takenFor = owner.takenFor?.()
  const { hasLeft } = asker()
  try {
    const files = await (several
      ? uploadPhotos(photos, rule, tellSeveral(owner))
      : storeOne(photos[0], rule, owner, taken))
    if (!files.length) return false
    const attached = await attach(owner, { files, several, takenFor, taken })
    if (attached) dropPhotos(taken)
    if (hasLeft()) void renewScreen()
    const texts = textsOf(owner)
    const toasts = { several: texts.severalAdded, library: texts.added, camera: texts.taken || texts.added }
    const done = attached && toasts[source]
    if (done) loading.show({ template: done })
    return true
  } catch (error) {
    // A file holds no picture, so there is nothing to send again.
    await (several ? tellSeveral(owner)(error) : dialogService.alertErr(error, true))
    return false
  }
}

const tellSeveral = (choice: PhotoChoice) => (error: unknown) => tellPlainly(error, textsOf(choice).severalFailed)

interface Picked {
  source: PhotoSource
  photos: Blob[]
  /** The photos from the camera, of which there is no other copy. */
  taken: Blob[]
}

/**
 * Asks for photos, and answers them as they were taken or picked. Undefined: there are none, and the user knows why.
 */
export async function choosePhotos(choice: PhotoChoice): Promise<Picked | undefined> {
  if (choice.mayAdd?.() === false) return undefined
  const source = await chooseSource(choice)
  if (!source) return undefined
  try {
    const photos = await pick(source, demandsOf(choice).MaximumImagesCount)
    if (photos.length) return { source, photos, taken: source === 'camera' ? photos : [] }
  } catch (error) {
    log(`Failed because: ${error instanceof Error ? error.message : JSON.stringify(error)}`)
    if (source === 'several') await tellSeveral(choice)(error)
  }
  const failed = source === 'several' ? '' : textsOf(choice)[source]
  if (failed) await dialogService.alert({ message: failed })
  return undefined
}

async function chooseSource(choice: PhotoChoice): Promise<PhotoSource | undefined> {
  if (choice.cameraOnly?.(demandsOf(choice))) return 'camera'
  const sources = Object.entries(choice.sources ?? usualSources).map(([source, text]) => ({
    text,
    source: source as PhotoSource,
  }))
  const chosen = sources.length > 1 ? await chooseAction(sources, choice.sheet) : sources[0]
  return chosen && ((await choice.asks?.()) ?? true) ? chosen.source : undefined
}

async function pick(source: PhotoSource, limit?: number): Promise<Blob[]> {
  if (source === 'camera') {
    const photo = await takePhoto()
    return photo ? [photo] : []
  }
  /** Set if the user has picked more photos than that. */
  let exceeded = 0
  const photos = await pickPhotos({ many: source === 'several', limit, tooMany: most => (exceeded = most) })
  if (exceeded)
    await dialogService.tell(`Vui lòng chọn tối đa ${exceeded} hình. Chỉ ${exceeded} hình đầu tiên được giữ lại.`)
  return photos
}

/** Stores one photo on the server. Empty: the user has given up. Rejects if the file holds no picture. */
async function storeOne(photo: Blob, rule: PhotoRule, choice: PhotoChoice, taken: Blob[]): Promise<PODFile[]> {
  const file = await whileLoading(whileHeld(taken, prepared(photo, rule, choice)))
  const stored = await untilSent(() => apiService.file({ url: apiService.url.DOD.App_UploadFile, file }), { taken })
  return stored ? [stored] : []
}

/** Prepares a photo as its owner demands. `place` is its number among several. Rejects if the file holds no picture. */
export async function prepared(photo: Blob, rule: PhotoRule, { asItIs }: PhotoChoice, place?: number): Promise<Blob> {
  try {
    return await preparePhoto(photo, rule, place)
  } catch (fault) {
    // Never a HEIC photo: the server can't read it.
    if (!asItIs || (await isHeic(photo))) throw fault
    return photo
  }
}
