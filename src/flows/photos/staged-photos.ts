import { onScopeDispose, shallowReactive } from 'vue'
import type { PODFile, StoredPhoto } from '@/records/files'
import { apiService } from '@/services/api/api.service'
import { attempt, whileLoading } from '@/services/api/read'
import { located, storePictures, untilSent } from '@/services/photo/upload-photo'
import { dropPhotos, useWaitingPhotos } from '@/services/photo/waiting-photos'
import { choosePhotos, prepared } from './add-photos'
import { attach, type Attaching } from './attach-photos'
import { ruleOf, usualSources, type PhotoChoice, type PhotoOwner, type PhotoSource } from './photo-owner'
import { viewPhotos } from './view-photos'

/**
 * A photo that the record has already has only a `file`. A new one has a `picture`, and gets its `file` once it has
 * been uploaded.
 */
export interface StagedPhoto extends StoredPhoto {
  picture?: Blob
  source?: PhotoSource
  file?: Partial<PODFile>
  /** The photo was sent to its record, which may have it although the answer was lost. */
  isSent?: boolean
}

interface AddPhotos<Photo> {
  /** Replaces the choice that `useStagedPhotos` was given. */
  choice?: PhotoChoice
  /** Answers further fields for a new photo. Undefined: the photo can't be used, and the user knows why. */
  about?(picture: Blob): Promise<Partial<Photo> | undefined>
}

/** Photos that wait for a record which is still to be made or saved. */
export interface StagedPhotos<Photo extends StagedPhoto = StagedPhoto> {
  list: Photo[]
  /** Asks for photos. Answers whether there are more now. */
  add(how?: AddPhotos<Photo>): Promise<boolean>
  view(photo: Photo): void
  remove(photo: Photo): void
  /** Empties the list, and fills it with the photos that the record has. */
  begin(stored?: Photo[]): void
  /**
   * For a record that is posted together with its photos: uploads the new ones, each only once, and answers the files
   * of all, the new ones first. Rejects if an upload fails.
   */
  store(how?: { together?: boolean }): Promise<PODFile[]>
  /**
   * For a record that exists by now: attaches the new photos to it. False: some could not be sent. They stay here, and
   * the next call sends them.
   */
  attachTo(owner: Attaching & Pick<PhotoOwner, 'sources'>): Promise<boolean>
  /** The photos from the camera, of which there is no other copy. */
  taken(): Blob[]
}

/** The photos of a screen's form. */
export function useStagedPhotos<Photo extends StagedPhoto = StagedPhoto>(choice: PhotoChoice) {
  const photos = stagePhotos<Photo>(choice)
  useWaitingPhotos(photos.taken)
  onScopeDispose(() => photos.list.forEach(forget))
  return photos
}

/**
 * Like `useStagedPhotos`, but outside a component. The popup that shows them has to call
 * `useWaitingPhotos(photos.taken)`.
 */
export function stagePhotos<Photo extends StagedPhoto = StagedPhoto>(choice: PhotoChoice): StagedPhotos<Photo> {
  const newPhotos = () => photos.list.filter(({ picture }) => picture)

  const photos = shallowReactive({
    list: [] as Photo[],
    /** Photos from the camera that are being prepared. */
    raw: [] as Blob[],
    taken: () => [...photos.raw, ...takenOf(photos.list)],

    async add({ choice: choiceNow = choice, about }: AddPhotos<Photo> = {}) {
      const picked = await choosePhotos(choiceNow)
      if (!picked) return false
      const { source } = picked
      const rule = ruleOf(choiceNow, source)
      const place = (i: number) => (source === 'several' ? i + 1 : undefined)
      photos.raw = picked.taken
      const work = Promise.all(picked.photos.map((photo, i) => prepared(photo, rule, choiceNow, place(i))))
      const staged: Photo[] = []
      for (const picture of (await attempt(work)) ?? []) {
        const fields = about ? await about(picture) : {}
        if (fields) staged.push({ AttachmentFile: URL.createObjectURL(picture), picture, source, ...fields } as Photo)
      }
      photos.list = [...photos.list, ...staged]
      photos.raw = []
      return staged.length > 0
    },
    view: (photo: Photo) => viewPhotos(photos.list, photo, { title: 'Hình ảnh' }),
    remove: (photo: Photo) => takeOut([photo]),
    begin(stored: Photo[] = []) {
      takeOut(photos.list)
      photos.list = stored
    },

    async store({ together = false } = {}) {
      await storeAll(newPhotos(), together)
      const former = photos.list.filter(({ picture }) => !picture)
      return [...newPhotos(), ...former].map(({ file }) => located(file as PODFile))
    },

    async attachTo(owner: Attaching & Pick<PhotoOwner, 'sources'>) {
      // If the owner's `sources` don't offer several photos, its server takes them only one by one.
      const together = 'several' in (owner.sources ?? usualSources)
      while (newPhotos().length)
        if (!(await attachSome(owner, together ? newPhotos() : newPhotos().slice(0, 1)))) return false
      return true
    },
  })

  async function attachSome(owner: Attaching, some: Photo[]): Promise<boolean> {
    const taken = takenOf(some)
    if (!(await untilSent(() => storeAll(some).then(() => true), { taken }))) return false
    const isRepeated = some.some(({ isSent }) => isSent)
    some.forEach(photo => (photo.isSent = true))
    const files = some.map(({ file }) => file as PODFile)
    if (!(await attach(owner, { files, several: some.length > 1, taken, isRepeated }))) return false
    takeOut(some)
    dropPhotos(taken)
    return true
  }

  function takeOut(some: Photo[]) {
    some.forEach(forget)
    photos.list = photos.list.filter(photo => !some.includes(photo))
  }
  return photos
}

const takenOf = (photos: StagedPhoto[]) =>
  photos.flatMap(({ picture, source }) => (picture && source === 'camera' ? picture : []))

const forget = ({ picture, AttachmentFile }: StagedPhoto) => picture && URL.revokeObjectURL(AttachmentFile)

/**
 * Uploads the photos that have no `file` yet. Photos that were picked together go with one request, the others one by
 * one: if the connection breaks, only one of them has to be sent again.
 */
async function storeAll(photos: StagedPhoto[], together = false) {
  const missing = photos.filter(({ file }) => !file)
  const group = missing.filter(({ source }) => together || source === 'several')
  if (group.length) {
    const files = await whileLoading(
      storePictures(
        group.map(({ picture }) => picture!),
        'image.jpg',
      ),
    )
    group.forEach((photo, i) => (photo.file = files[i]))
  }
  for (const photo of missing)
    photo.file ??= await apiService.file({ url: apiService.url.DOD.App_UploadFile, file: photo.picture! })
}
