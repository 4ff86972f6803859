import { shallowReactive } from 'vue'
import type { StoredPhoto } from '@/records/files'
import type { ErrorReply } from '@/records/reply'
import { apiService } from '@/services/api/api.service'
import { attempt, unrefused, whileLoading } from '@/services/api/read'
import { dialogService } from '@/services/dialogs/dialog.service'
import { layers } from '@/services/dialogs/layers'
import { top } from '@/services/navigation'
import { useSysSetting } from '@/services/session/sys-setting'
import { loading } from '@/services/dialogs/toast'
import { addPhotos } from './add-photos'
import { post } from './attach-photos'
import PhotoListPopup from './photo-list.popup.vue'
import { textsOf, type PhotoOwner } from './photo-owner'
import { viewPhotos } from './view-photos'

/**
 * The photos of one record, for a screen that shows them with `PhotoList`. They are loaded as soon as `known` has
 * settled, and again after each change.
 */
export function usePhotos<Photo extends StoredPhoto>(
  owner: PhotoOwner<Photo>,
  known: Promise<unknown> = Promise.resolve(),
) {
  const list = photosOf(owner)
  const settings = useSysSetting()
  // The overlay stays until the rules for new photos are there as well.
  void attempt(Promise.all([known.then(list.load), settings.ready]), dialogService.alertErr)
  return list
}

/**
 * The photos of one record, to show, add and remove. `inPopup`: a failure does not restart the screen below the popup.
 */
export function photosOf<Photo extends StoredPhoto>(owner: PhotoOwner<Photo>, inPopup = false) {
  const texts = textsOf(owner)
  const screen = top.value
  const list = shallowReactive({
    photos: [] as Photo[],
    loaded: false,

    async load() {
      // The user may have left the screen while a change was being sent.
      if (!inPopup && top.value !== screen) return
      const reply = await whileLoading(apiService.call<Photo[] | undefined>(owner.list()))
      // Whoever has asked for them reads why he can't have them. A screen shows the rest of its record.
      if (inPopup) unrefused(reply)
      list.photos = Array.isArray(reply) ? reply : []
      list.loaded = true
      owner.listed?.(list.photos)
    },

    /** Answers whether the photos have been loaded, and the user is still on the screen. */
    reload: async () =>
      !!(await attempt(
        list.load().then(() => true),
        // With an open popup there is no restart, which would lose what the user has typed there.
        error => dialogService.alertErr(error, inPopup || layers.some(({ kind }) => kind === 'popup')),
        { reads: true },
      )),

    async add() {
      let answer: unknown
      const accepted: typeof owner.accepted = (change, takenFor, reply) => {
        answer = reply
        return owner.accepted?.(change, takenFor, reply)
      }
      if (!(await addPhotos({ ...owner, accepted }))) return
      if (owner.answersList && Array.isArray(answer) && answer.length) list.photos = answer as Photo[]
      else await list.reload()
    },

    async remove(photo: Photo) {
      if (owner.mayRemove?.(list.photos) === false) return
      if (
        !(await dialogService.confirm({
          title: 'Xác nhận',
          message: texts.remove,
          okText: texts.agree,
          takesAway: true,
        }))
      )
        return
      if (
        !(await attempt(
          post(owner.remove!(photo), () => owner.accepted?.('removed')),
          tellFailure,
        ))
      )
        return
      if (texts.removed) loading.show({ template: texts.removed })
      list.photos = list.photos.filter(other => other !== photo)
      await list.reload()
    },

    view: (photo: Photo) => viewPhotos(list.photos, photo, { title: owner.title, remove: owner.remove && list.remove }),
  })

  async function tellFailure(error: unknown) {
    await (texts.removeFailed
      ? dialogService.tell(texts.removeFailed + JSON.stringify(error))
      : dialogService.alertErr(error, true))
    // If only the answer was lost, the photo may be gone.
    if ((error as ErrorReply | undefined)?.Reload) await list.reload()
  }
  return list
}

interface ShowPhotos {
  title?: string
  /** What a tap on a photo does. */
  tap?: 'remove' | 'view'
  /** The text if there are none. */
  empty?: string
}

/** Shows the photos of one record in a popup. */
export const showPhotos = <Photo extends StoredPhoto>(owner: PhotoOwner<Photo>, how?: ShowPhotos) =>
  showPhotoList(photosOf(owner, true), how)

/** Like `showPhotos`, for a list that the screen shows as well. */
export async function showPhotoList<Photo extends StoredPhoto>(
  list: ReturnType<typeof photosOf<Photo>>,
  { title = 'Danh sách hình chứng từ', tap = 'remove', empty }: ShowPhotos = {},
) {
  if (!(await list.reload())) return
  const renew = async () => {
    await list.reload()
    return false
  }
  const buttons = [{ text: 'Đóng' }, { text: 'Làm mới', main: true, onTap: renew }]
  dialogService.popup({ title, body: PhotoListPopup, popupdata: { list, tap, empty }, buttons })
}
