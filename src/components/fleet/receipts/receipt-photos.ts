import { photoRequests, withStop, type PhotoChoice, type PhotoOwner } from '@/flows/photos/photo-owner'
import { photosOf } from '@/flows/photos/use-photos'
import type { StoredPhoto } from '@/records/files'
import { dialogService } from '@/services/dialogs/dialog.service'
import { photoRule } from '@/services/photo/photo-rule'
import { when } from '@/services/values'
import ReceiptPhotosPopup from './receipt-photos.popup.vue'

/** All receipts keep their photos alike; each screen has rules and words of its own. */
const requests = (id: () => number) =>
  photoRequests(
    {
      list: 'Mobile_Driver_FLMReceipt_FileList',
      one: 'Mobile_Driver_FLMReceipt_ActionFile',
      several: 'Mobile_Driver_FLMReceipt_ActionFile',
    },
    { list: () => ({ filter: { ReceiptID: id() } }), owner: () => ({ ReceiptID: id() }) },
  )

/** Photos of receipts are uploaded as they were taken: the tenant's photo settings do not apply. */
const demands = () => ({})
const remove = 'Bạn muốn xóa hình ảnh này?'

interface FormPhotos extends PhotoChoice {
  /** Why none of them may go now. */
  refusal(photos: StoredPhoto[]): string | false | undefined
  listed(photos: StoredPhoto[]): unknown
}

/** In the form of a request. */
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

/** On the cards of the office, which adds and takes none away. */
export const officePhotos = (id: number): PhotoOwner => ({
  ...requests(() => id),
  singly: true,
  remove: undefined,
  sources: { several: 'Chọn nhiều hình ảnh chứng từ', library: 'Chọn hình ảnh chứng từ', camera: 'Chụp hình chứng từ' },
  demands,
  texts: { severalAdded: 'Thao tác thành công !!!', severalFailed: 'Lỗi khi chọn ảnh: ' },
})

/** Documents of a receipt that a driver keeps himself. */
export const documentPhotos = (id: () => number): PhotoOwner => ({
  ...requests(id),
  cameraOnly: ({ IsMobileImageConstraintCamera }) => IsMobileImageConstraintCamera,
  sources: { library: 'Chọn hình ảnh chứng từ', camera: 'Chụp hình chứng từ' },
  sheet: { title: 'Lựa chọn', cancel: 'Đóng' },
  texts: { ...withStop, added: 'Upload chứng từ thành công, đang reload hình..', remove, removed: '' },
})

/** In the lists of the driver, which hold no photo to the limit, and leave the camera's as large as they are. */
const listPhotos = (id: number): PhotoOwner => ({
  ...documentPhotos(() => id),
  rule(demands, source) {
    const rule = photoRule(demands)
    return { ...rule, box: rule.box && source !== 'camera', limit: undefined }
  },
})

/** The photos of a receipt over the whole screen of its list. `edits`: they can still go, and others join them if it `adds`. */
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
