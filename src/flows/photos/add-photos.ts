import { log } from '@/app/log'
import { pickPhotos } from '@/device/camera'
import type { PODFile, StoredPhoto } from '@/records/files'
import { apiService, type Call } from '@/services/api/api.service'
import { dialogService, told } from '@/services/dialogs/dialog.service'
import { underOverlay } from '@/services/dialogs/loading.service'
import { isHeic, preparePhoto, type PhotoRule } from '@/services/photo/prepare-photo'
import { located, storePhoto, tellPlainly, untilSent, uploadPhotos } from '@/services/photo/upload-photo'
import { asker } from '@/services/dialogs/layers'
import { loading } from '@/services/dialogs/toast'
import { refuse } from '@/services/api/refuse'
import { write } from '@/services/api/write'
import { keepPhoto } from '@/services/photo/waiting-photos'
import { renewScreen } from '@/services/unsent'
import { chooseAction } from '../choose-action'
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

/** Asks for photos, stores them, and attaches them to their owner. Answers whether its list has changed, or may have. */
export async function addPhotos(owner: PhotoOwner): Promise<boolean> {
  const picked = await choosePhotos(owner)
  if (!picked) return false
  const several = picked.source === 'several'
  const rule = ruleOf(owner, picked.source)
  const { hasLeft } = asker()
  try {
    const files = await (several ? uploadPhotos(picked.photos, rule) : storeOne(picked.photos[0], rule, owner))
    if (!files.length) return false
    const attached = await attach(owner, files, several)
    // Those of the library are still there.
    if (attached === undefined && picked.source === 'camera') await keepPhoto(picked.photos[0])
    if (hasLeft()) void renewScreen()
    const done = attached && textsOf(owner)[several ? 'severalAdded' : 'added']
    if (done) loading.show({ template: done })
    return true
  } catch (error) {
    // A file that holds no picture: there is nothing to send again.
    await (several ? tellPlainly(error) : dialogService.alertErr(error, true))
    return false
  }
}

/** The user's photos as they were taken or picked, one at least. Undefined: there are none, and the user knows why. */
export async function choosePhotos(choice: PhotoChoice): Promise<{ source: PhotoSource; photos: Blob[] } | undefined> {
  if (choice.mayAdd?.() === false) return undefined
  const source = await chooseSource(choice)
  if (!source) return undefined
  try {
    const photos = await pick(source, demandsOf(choice).MaximumImagesCount)
    if (photos.length) return { source, photos }
  } catch (error) {
    log(`Failed because: ${error instanceof Error ? error.message : JSON.stringify(error)}`)
    if (source === 'several') await tellPlainly(error)
  }
  if (source !== 'several') await dialogService.alert({ message: textsOf(choice)[source] })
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
  if (source !== 'camera') return pickPhotos({ many: source === 'several', limit })
  const photo = await takePhoto()
  return photo ? [photo] : []
}

/** Empty: the user has given up. Rejects when the file holds no picture. */
export async function storeOne(photo: Blob, rule: PhotoRule, { asItIs }: PhotoChoice = {}): Promise<PODFile[]> {
  const prepared = preparePhoto(photo, rule).catch(async (fault: unknown) => {
    // The server reads no HEIC.
    if (!asItIs || (await isHeic(photo))) throw fault
    return photo
  })
  const file = await underOverlay(prepared)
  const stored = await untilSent(() => storePhoto(file))
  return stored ? [stored] : []
}

async function attach(owner: PhotoOwner, files: PODFile[], several: boolean): Promise<boolean | undefined> {
  let missing = files.map(located)
  let again = false
  const accepted = () => owner.accepted?.('added')
  return untilSent(
    async () => {
      if (again) missing = await notAttached(owner, missing)
      again = true
      if (missing.length) return post(owner.add!(missing, several), accepted)
      accepted()
      return true
    },
    several ? tellPlainly : undefined,
  )
}

/** A lost connection leaves open whether the server has taken the files: its list tells which are still missing. */
async function notAttached(owner: PhotoOwner, files: PODFile[]): Promise<PODFile[]> {
  const photos = (await underOverlay(apiService.call<StoredPhoto[] | undefined>(owner.list()))) ?? []
  return files.filter(file => !isListed(file, photos))
}

/** Whether a stored file is among the photos of its record. */
export const isListed = ({ FilePath }: PODFile, photos: StoredPhoto[]) =>
  !!FilePath && photos.some(({ AttachmentFile }) => AttachmentFile?.endsWith(FilePath))

/** Posts a change, wherever the user goes meanwhile. False: the server refused, and he has read why. A failed request rejects. */
export async function post({ url, data }: Call, accepted?: () => unknown): Promise<boolean> {
  const reply = await write(url, data ?? {}, {
    accepted,
    anywhere: true,
    refusal: 'caller',
    failed: error => {
      throw error
    },
  })
  if (!reply) throw told
  if (reply.Error) await refuse(reply.Error)
  return !reply.Error
}
