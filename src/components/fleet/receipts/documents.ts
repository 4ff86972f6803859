import { computed, markRaw, ref, watch, type Ref } from 'vue'
import type { StateName } from '@/app/states'
import type { PhotoOwner } from '@/flows/photos/photo-owner'
import type { StagedPhotos } from '@/flows/photos/staged-photos'
import { photosOf, showPhotoList } from '@/flows/photos/use-photos'
import { viewPhotos } from '@/flows/photos/view-photos'
import type { StoredPhoto } from '@/records/files'
import { dialogService } from '@/services/dialogs/dialog.service'
import { canGoBack, goBack, goState } from '@/services/navigation'

/** The parts of `useRecord` that the documents need. */
interface Photographed {
  receipt: Ref<{ ID: number } | undefined>
  owner?: PhotoOwner
  waiting: StagedPhotos
  isSending: Ref<boolean>
  sendPhotos(): Promise<boolean>
}

interface DocumentOptions {
  /** Files are uploaded at once, before the new record exists. */
  ahead?: boolean
  /**
   * A tap on a stored photo opens the list of all photos under this title. Without a title it shows the photo large.
   */
  title?: string
}

export type Documents = ReturnType<typeof useDocuments>

/** The documents of a record: photos that the server has, and photos that are still to be sent. */
export function useDocuments(
  { receipt, owner, waiting, isSending, sendPhotos }: Photographed,
  { ahead, title }: DocumentOptions = {},
) {
  const isChanged = ref(false)
  const list = photosOf({ ...owner!, accepted: () => (isChanged.value = true) }, true)
  const isStored = () => (receipt.value?.ID ?? 0) > 0
  const photos = computed(() => [...list.photos, ...waiting.list])

  // Reads the list again after each load of the record, and when waiting photos have been sent.
  watch([receipt, () => isStored() && waiting.list.length], () => void (isStored() && list.reload()))

  async function stage() {
    // Photos that fail now are sent again with the record. Only then does the user hear of a failure.
    if ((await waiting.add()) && ahead) await waiting.store().catch(() => {})
  }

  const isWaiting = (photo: StoredPhoto) => waiting.list.includes(photo)

  async function remove(photo: StoredPhoto) {
    if (!isWaiting(photo)) return list.remove(photo)
    const question = { title: 'Xác nhận', message: owner!.texts?.remove, takesAway: true }
    if (await dialogService.confirm(question)) waiting.remove(photo)
  }

  // Photos are compared by identity, which a reactive proxy would change.
  return markRaw({
    get photos() {
      return photos.value
    },
    /** Photos have been added or deleted since the record was saved. */
    get isChanged() {
      return isChanged.value
    },
    saved: () => void (isChanged.value = false),
    /** Reads the list again if it shows no photos, since it may have failed. False: it fails, and the user knows. */
    areKnown: async () => !isStored() || photos.value.length > 0 || (await list.reload()),
    /** The record is stored, but some of its photos could not be sent. */
    get isUnsent() {
      return isStored() && waiting.list.length > 0 && !isSending.value
    },
    isWaiting,
    add: () => (isStored() ? list.add() : stage()),
    remove,
    send: sendPhotos,
    view: (photo: StoredPhoto, edits: boolean) =>
      title && !isWaiting(photo)
        ? showPhotoList(list, { title, tap: edits ? 'remove' : 'view' })
        : viewPhotos(photos.value, photo, { title: 'Hình ảnh' }),
  })
}

/**
 * Closes a form, and asks first if the user would lose something. `home` is the way out if the form was opened
 * from outside the app.
 */
export async function closeForm(losesSomething: boolean, home: StateName) {
  const question = {
    title: 'XÁC NHẬN ĐÓNG',
    message: 'Khi ĐÓNG thì sẽ mất thông tin đã nhập/chỉnh sửa ở phiếu nếu chưa lưu, anh/chị vẫn muốn đóng chứ ?',
    okText: 'ĐÓNG',
    cancelText: 'TRỞ LẠI',
    takesAway: true,
  }
  if (losesSomething && !(await dialogService.confirm(question))) return
  if (canGoBack()) goBack()
  else goState(home, {}, { replace: true })
}
