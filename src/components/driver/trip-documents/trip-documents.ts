import { VERSION_STRING } from '@/app/build'
import { addPhotos } from '@/flows/photos/add-photos'
import { photoRequests, withStop, type PhotoOwner, type PhotoSource } from '@/flows/photos/photo-owner'
import { photosOf } from '@/flows/photos/use-photos'
import type { DITOMasterRow } from '@/records/distribution'
import { dialogService } from '@/services/dialogs/dialog.service'
import { photoRule } from '@/services/photo/photo-rule'
import { hasDocuments } from './filter-trips'
import TripDocumentsPopup from './trip-documents.popup.vue'

/** The payment documents of a trip. Those that the office has got already stay as they are. */
function documentsOf(trip: DITOMasterRow): PhotoOwner {
  const isLocked = hasDocuments(trip)
  const mayChange = () => !isLocked || dialogService.deny('Chứng từ đã upload, không thể cập nhật!')
  return {
    ...photoRequests(
      {
        list: 'Distribution_MasterFileList',
        one: 'Distribution_ActionMasterFile',
        several: 'Distribution_ActionMasterFiles',
      },
      {
        list: () => ({ masterID: trip.ID }),
        owner: () => ({ MasterID: trip.ID, VersionString: VERSION_STRING }),
      },
    ),
    mayAdd: mayChange,
    mayRemove: mayChange,
    // Papers are read, not looked at: they go up small, and in their own size.
    rule: ({ QualityImage }) => ({ quality: photoRule({ QualityImage }, 20).quality }),
    texts: {
      ...withStop,
      added: 'Upload chứng từ thành công, đang reload hình..',
      remove: 'Bạn có chắc muốn xóa chứng từ này khỏi danh sách?',
      agree: 'Xác nhận',
      removed: '',
    },
  }
}

/** Shows them over the whole screen, to be added to. Answers how many there are when the driver goes back to his trips. */
export async function showDocuments(trip: DITOMasterRow): Promise<number | undefined> {
  const owner = documentsOf(trip)
  const list = photosOf(owner, true)
  if (!(await list.reload())) return undefined
  const addFrom = (source: PhotoSource) => async () => {
    if (await addPhotos({ ...owner, sources: { [source]: '' } })) await list.reload()
    return false
  }
  await dialogService.popup({
    title: 'Hình ảnh chứng từ',
    body: TripDocumentsPopup,
    popupdata: list,
    cssClass: 'full-screen',
    buttons: [
      { text: 'Quay lại' },
      { text: 'Tải ảnh', onTap: addFrom('library') },
      { text: 'Chụp ảnh', main: true, onTap: addFrom('camera') },
    ],
  }).closed
  return list.photos.length
}
