import { VERSION_STRING } from '@/app/build'
import { addPhotos } from '@/flows/photos/add-photos'
import { photoRequests, withStop, type PhotoOwner, type PhotoSource } from '@/flows/photos/photo-owner'
import { photosOf } from '@/flows/photos/use-photos'
import type { DITOMasterRow } from '@/records/distribution'
import { dialogService } from '@/services/dialogs/dialog.service'
import { photoRule } from '@/services/photo/photo-rule'
import { hasDocuments } from './filter-trips'
import TripDocumentsPopup from './trip-documents.popup.vue'

/** The photos of a trip's payment documents. Once there are any, the driver can't change them any more. */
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
    // Papers only have to be readable: a low quality is enough, as long as they aren't scaled down.
    rule: ({ QualityImage }) => ({ quality: photoRule({ QualityImage }, 20).quality, whole: true }),
    texts: {
      ...withStop,
      added: 'Upload chứng từ thành công, đang reload hình..',
      remove: 'Bạn có chắc muốn xóa chứng từ này khỏi danh sách?',
      agree: 'Xác nhận',
      removed: '',
    },
  }
}

/** Shows the documents over the whole screen, where the driver can add some. Answers their number when he closes it. */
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
