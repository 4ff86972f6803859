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
 * A photo that the record has already is a `file`. A new one is a `picture`, and gets its `file` when it has been
 * uploaded.
 */
export interface StagedPhoto extends StoredPhoto {
  picture?: Blob
  source?: PhotoSource
  file?: Partial<PODFile>
  /** Its record may have it, and only the answer was lost. */
  isSent?: boolean
}

interface AddPhotos<Photo> {
  /** In the place of the usual one. */
  choice?: PhotoChoice
  /** Adds facts to a new photo. Undefined: the photo can't be used, and the user knows why. */
  about?(picture: Blob): Promise<Partial<Photo> | undefined>
}

/** Photos that wait for a record which is still to be made or saved. */
export interface StagedPhotos<Photo extends StagedPhoto = StagedPhoto> {
  list: Photo[]
  /** Asks for photos. Answers whether there are more now. */
  add(how?: AddPhotos<Photo>): Promise<boolean>
  view(photo: Photo): void
  remove(photo: Photo): void
  /** Begins anew, with those that the record has. */
  begin(stored?: Photo[]): void
  /**
   * Uploads the new photos, each once, and answers the files of all, the new ones first: for a record that is posted
   * with them. Rejects with the reason.
   */
  store(how?: { together?: boolean }): Promise<PODFile[]>
  /**
   * Attaches the new photos to their record, once that exists. False: some have failed. They stay, and the next call
   * sends them.
   */
  attachTo(owner: Attaching & Pick<PhotoOwner, 'sources'>): Promise<boolean>
  /** Those that have no other copy. */
  taken(): Blob[]
}

/** The photos of a screen's form. */
export function useStagedPhotos<Photo extends StagedPhoto = StagedPhoto>(choice: PhotoChoice) {
  const photos = stagePhotos<Photo>(choice)
  useWaitingPhotos(photos.taken)
  onScopeDispose(() => photos.list.forEach(forget))
  return photos
}

/** As `useStagedPhotos`, outside of a component. The popup that holds them calls `useWaitingPhotos(photos.taken)`. */
export function stagePhotos<Photo extends StagedPhoto = StagedPhoto>(choice: PhotoChoice): StagedPhotos<Photo> {
  const fresh = () => photos.list.filter(({ picture }) => picture)

  const photos = shallowReactive({
    list: [] as Photo[],
    /** Of the camera, and still to be prepared. */
    raw: [] as Blob[],
    taken: () => [...photos.raw, ...takenOf(photos.list)],

    async add({ choice: own = choice, about }: AddPhotos<Photo> = {}) {
      const picked = await choosePhotos(own)
      if (!picked) return false
      const { source } = picked
      const rule = ruleOf(own, source)
      const place = (i: number) => (source === 'several' ? i + 1 : undefined)
      photos.raw = picked.taken
      const work = Promise.all(picked.photos.map((photo, i) => prepared(photo, rule, own, place(i))))
      const staged: Photo[] = []
      for (const picture of (await attempt(work)) ?? []) {
        const more = about ? await about(picture) : {}
        if (more) staged.push({ AttachmentFile: URL.createObjectURL(picture), picture, source, ...more } as Photo)
      }
      photos.list = [...photos.list, ...staged]
      photos.raw = []
      return staged.length > 0
    },
    view: (photo: Photo) => viewPhotos(photos.list, photo, { title: 'Hình ảnh' }),
    remove: (photo: Photo) => take([photo]),
    begin(stored: Photo[] = []) {
      take(photos.list)
      photos.list = stored
    },

    async store({ together = false } = {}) {
      await storeAll(fresh(), together)
      const known = photos.list.filter(({ picture }) => !picture)
      return [...fresh(), ...known].map(({ file }) => located(file as PODFile))
    },

    async attachTo(owner: Attaching & Pick<PhotoOwner, 'sources'>) {
      // Where several can't be chosen, the server takes them one by one.
      const together = 'several' in (owner.sources ?? usualSources)
      while (fresh().length) if (!(await attachSome(owner, together ? fresh() : fresh().slice(0, 1)))) return false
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
    take(some)
    dropPhotos(taken)
    return true
  }

  function take(some: Photo[]) {
    some.forEach(forget)
    photos.list = photos.list.filter(photo => !some.includes(photo))
  }
  return photos
}

const takenOf = (photos: StagedPhoto[]) =>
  photos.flatMap(({ picture, source }) => (picture && source === 'camera' ? picture : []))

const forget = ({ picture, AttachmentFile }: StagedPhoto) => picture && URL.revokeObjectURL(AttachmentFile)

/** Each once, one after the other: a line that breaks costs one of them. Those that were picked together go together. */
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
