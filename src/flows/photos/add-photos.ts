import { log } from '@/app/log'
import { pickPhotos, takePhoto } from '@/device/camera'
import type { PODFile, StoredPhoto } from '@/records/files'
import { apiService, type Call } from '@/services/api/api.service'
import { dialogService, told } from '@/services/dialogs/dialog.service'
import { underOverlay } from '@/services/dialogs/loading.service'
import { preparePhoto, type PhotoRule } from '@/services/photo/prepare-photo'
import { askToUpload, tellPlainly, uploadPhotos } from '@/services/photo/upload-photo'
import { loading } from '@/services/dialogs/toast'
import { refuse, write } from '@/services/api/write'
import { chooseAction } from '../choose-action'
import { demandsOf, ruleOf, textsOf, usualSources, type PhotoChoice, type PhotoOwner, type PhotoSource } from './photo-owner'

/** Asks for photos, stores them, and attaches them to their owner. Answers whether its list has changed, or may have. */
export async function addPhotos(owner: PhotoOwner): Promise<boolean> {
  const picked = await choosePhotos(owner)
  if (!picked) return false
  const several = picked.source === 'several'
  const rule = ruleOf(owner, picked.source)
  try {
    const files = await (several ? uploadPhotos(picked.photos, rule) : storeOne(picked.photos[0], rule))
    if (!files.length) return false
    const done = textsOf(owner)[several ? 'severalAdded' : 'added']
    if ((await attach(owner, files, several)) && done) loading.show({ template: done })
    return true
  } catch (error) {
    // A file that holds no picture: there is nothing to send again.
    await tell(error, several)
    return false
  }
}

/** The user's photos as they were taken or picked, one at least. Undefined: there are none, and the user knows why. */
export async function choosePhotos(choice: PhotoChoice): Promise<{ source: PhotoSource; photos: Blob[] } | undefined> {
  if (isRefused(choice, 'add')) return undefined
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

export function isRefused<Photo extends StoredPhoto>(choice: PhotoChoice<Photo>, doing: 'add' | 'remove', photo?: Photo): boolean {
  const why = choice.refuse?.(doing, photo)
  if (why) void dialogService.tell(why)
  return why !== undefined
}

async function chooseSource(choice: PhotoChoice): Promise<PhotoSource | undefined> {
  if (choice.cameraOnly?.(demandsOf(choice))) return 'camera'
  const sources = Object.entries(choice.sources ?? usualSources).map(([source, text]) => ({ text, source: source as PhotoSource }))
  const chosen = await chooseAction(sources, choice.sheet)
  return chosen && ((await choice.asks?.()) ?? true) ? chosen.source : undefined
}

async function pick(source: PhotoSource, limit?: number): Promise<Blob[]> {
  if (source !== 'camera') return pickPhotos({ many: source === 'several', limit })
  const photo = await takePhoto()
  return photo ? [photo] : []
}

/** A failure on the way of one photo looks like any other. */
const tell = (error: unknown, several: boolean) => (several ? tellPlainly(error) : dialogService.alertErr(error, true))

async function storeOne(photo: Blob, rule: PhotoRule): Promise<PODFile[]> {
  const file = await underOverlay(preparePhoto(photo, rule))
  const stored = await untilSent(() => apiService.file({ url: apiService.url.DOD.App_UploadFile, file }), false)
  return stored ? [stored] : []
}

/** Sends the same photos again until the server has taken them, or the user gives up. */
async function untilSent<Result>(send: () => Promise<Result | false>, several: boolean): Promise<Result | undefined> {
  do {
    try {
      const result = await send()
      if (result !== false) return result
    } catch (error) {
      if (error === told) return undefined
      await tell(error, several)
    }
  } while (await askToUpload())
  return undefined
}

async function attach(owner: PhotoOwner, files: PODFile[], several: boolean): Promise<boolean> {
  const held = apiService.getGPS()
  let missing = files.map(file => (held ? { ...file, Lat: held.Lat, Lng: held.Lng } : file))
  let again = false
  const attached = await untilSent(async () => {
    if (again) missing = await notAttached(owner, missing)
    again = true
    return !missing.length || post(owner.add!(missing, several))
  }, several)
  return !!attached
}

/** A lost connection leaves open whether the server has taken the files: its list tells which are still missing. */
async function notAttached(owner: PhotoOwner, files: PODFile[]): Promise<PODFile[]> {
  const photos = (await underOverlay(apiService.call<StoredPhoto[] | undefined>(owner.list()))) ?? []
  return files.filter(({ FilePath }) => !FilePath || !photos.some(({ AttachmentFile }) => AttachmentFile?.endsWith(FilePath)))
}

/** Posts a change. False: the server refused, and the user has read why. A failed request rejects. */
export async function post({ url, data }: Call): Promise<boolean> {
  const reply = await write(url, data ?? {}, { refusal: 'caller', failure: 'caller' })
  if (!reply) throw told
  if (reply.Error) await refuse(reply.Error)
  return !reply.Error
}
