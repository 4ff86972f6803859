import { onScopeDispose, shallowReactive } from 'vue'
import { choosePhoto } from './choose-photo'
import { viewPhotos } from './view-photos'
import type { CostFile } from '@/records/costs'
import type { StoredPhoto } from '@/records/files'
import { attempt } from '@/services/api/read'
import { underOverlay } from '@/services/dialogs/loading.service'
import { photoRule, preparePhoto } from '@/services/photo/prepare-photo'
import { located, storePictures } from '@/services/photo/upload-photo'
import { useWaitingPhotos } from '@/services/photo/waiting-photos'
import { session } from '@/services/session/session'
import { distinctByField } from '@/services/values'

/** One that the server has is a `file`; one taken since is a `picture` until it has gone up. */
interface StagedPhoto extends StoredPhoto {
  picture?: Blob
  file?: CostFile
}

/** The photos of a cost that is filled in: they go to the server with it. */
export interface StagedPhotos {
  list: StagedPhoto[]
  isShown(): boolean
  isRequired(): boolean
  add(): Promise<void>
  view(photo: StagedPhoto): void
  remove(photo: StagedPhoto): void
}

export const addressOf = ({ AttachmentFile, FilePath }: CostFile) => AttachmentFile || FilePath || ''

/** Smaller than photos that go up by themselves. */
function rule() {
  const usual = photoRule(session.sysSetting ?? {})
  return { ...usual, quality: Math.min(usual.quality, 80) }
}

export function useStagedPhotos(needs: Pick<StagedPhotos, 'isShown' | 'isRequired'>) {
  const addresses: string[] = []
  const photos = shallowReactive({
    ...needs,
    list: [] as StagedPhoto[],

    async add() {
      const photo = await attempt(choosePhoto({ title: '', library: 'Chọn hình ảnh' }).then(chosen => chosen ?? null))
      const picture = photo && (await attempt(underOverlay(preparePhoto(photo, rule()))))
      if (!picture) return
      const AttachmentFile = URL.createObjectURL(picture)
      addresses.push(AttachmentFile)
      photos.list = [...photos.list, { AttachmentFile, picture }]
    },
    view: (photo: StagedPhoto) => viewPhotos(photos.list, photo, { title: 'Hình ảnh' }),
    remove: (photo: StagedPhoto) => void (photos.list = photos.list.filter(other => other !== photo)),

    /** Begins with those that the cost has. */
    begin(files: CostFile[] = []) {
      const stored = files
        .map(addressOf)
        .filter(Boolean)
        .map(address => ({ AttachmentFile: address, file: { AttachmentFile: address, FilePath: address } }))
      photos.list = distinctByField(stored, 'AttachmentFile')
    },

    /** Stores what has been taken since, each once. Answers the files that the cost has then, the new ones first. Rejects with the reason. */
    async store(): Promise<CostFile[]> {
      const fresh = photos.list.filter(({ picture }) => picture)
      const missing = fresh.filter(({ file }) => !file)
      if (missing.length) {
        // Without its photo the cost would be refused later.
        const files = await storePictures(
          missing.map(({ picture }) => picture!),
          'image.jpg',
        )
        missing.forEach((photo, i) => (photo.file = files[i]))
      }
      return [...fresh, ...photos.list.filter(({ picture }) => !picture)].map(({ file }) => located(file!))
    },
  })
  useWaitingPhotos(() => photos.list.flatMap(({ picture }) => picture ?? []))
  onScopeDispose(() => addresses.forEach(address => URL.revokeObjectURL(address)))
  return photos
}
