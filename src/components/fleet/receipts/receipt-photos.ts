import { photoRequests, withStop, type PhotoChoice, type PhotoOwner } from '@/flows/photos/photo-owner'
import { photosOf } from '@/flows/photos/use-photos'
import type { StoredPhoto } from '@/records/files'
import { dialogService } from '@/services/dialogs/dialog.service'
import { photoRule } from '@/services/photo/photo-rule'
import { when } from '@/services/values'
import ReceiptPhotosPopup from './receipt-photos.popup.vue'

/** The requests for a receipt's photos, which all screens share. Each screen adds its own rules and texts. */
const requests = (id: () => number) =>
  photoRequests(
    {
      list: 'Mobile_Driver_FLMReceipt_FileList',
      one: 'Mobile_Driver_FLMReceipt_ActionFile',
      several: 'Mobile_Driver_FLMReceipt_ActionFile',
    },
    { list: () => ({ filter: { ReceiptID: id() } }), owner: () => ({ ReceiptID: id() }) },
  )

/** No demands: the tenant's photo settings do not apply to receipts. */
const demands = () => ({})
const remove = 'Bạn muốn xóa hình ảnh này?'

interface FormPhotos extends PhotoChoice {
  /** Why no photo may be deleted now. */
  refusal(photos: StoredPhoto[]): string | false | undefined
  listed(photos: StoredPhoto[]): unknown
}

/** Photos in the form of a request. */
export const formPhotos = (id: () => number, { refusal, texts, ...own }: FormPhotos): PhotoOwner => ({
  ...requests(id),
  mayRemove(photos) {
    const why = refusal(photos)
    return !why || dialogService.deny(why)
  },
  sources: { library: 'Chọn hình ảnh từ máy', camera: 'Chụp hình ảnh' },
  demands,
  ...own,
  texts: { added: '', remove, removed: 'Xóa hình ảnh thành công.', ...texts },
})

/** Photos on the cards of the office, which may add but not delete them. */
export const officePhotos = (id: number): PhotoOwner => ({
  ...requests(() => id),
  singly: true,
  remove: undefined,
  sources: { several: 'Chọn nhiều hình ảnh chứng từ', library: 'Chọn hình ảnh chứng từ', camera: 'Chụp hình chứng từ' },
  demands,
  texts: { severalAdded: 'Thao tác thành công !!!', severalFailed: 'Lỗi khi chọn ảnh: ' },
})

/** Documents that a driver adds to his receipt, and may delete. */
export const documentPhotos = (id: () => number): PhotoOwner => ({
  ...requests(id),
  cameraOnly: ({ IsMobileImageConstraintCamera }) => IsMobileImageConstraintCamera,
  sources: { library: 'Chọn hình ảnh chứng từ', camera: 'Chụp hình chứng từ' },
  sheet: { title: 'Lựa chọn', cancel: 'Đóng' },
  texts: { ...withStop, added: 'Upload chứng từ thành công, đang reload hình..', remove, removed: '' },
})

/** Photos in the driver's lists: no size limit applies, and photos from the camera are not scaled down. */
const listPhotos = (id: number): PhotoOwner => ({
  ...documentPhotos(() => id),
  rule(demands, source) {
    const rule = photoRule(demands)
    return { ...rule, box: rule.box && source !== 'camera', limit: undefined }
  },
})

/**
 * Shows the photos of a receipt over the whole screen. With `edits` they can be deleted and, if it also `adds`, added.
 */
export async function showReceiptPhotos(
  { ID, ReceiptCode }: { ID: number; ReceiptCode: string },
  { title, edits, adds = true }: { title: string; edits: boolean; adds?: boolean },
) {
  const list = photosOf(listPhotos(ID), true)
  if (!(await list.reload())) return
  const add = async () => {
    await list.add()
    return false
  }
  dialogService.popup({
    title,
    body: ReceiptPhotosPopup,
    popupdata: { code: ReceiptCode, list, edits },
    cssClass: 'full-screen',
    buttons: [{ text: 'Quay lại' }, ...when(edits && adds, { text: 'Thêm chứng từ', main: true, onTap: add })],
  })
}
