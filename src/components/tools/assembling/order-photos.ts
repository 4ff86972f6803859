import { VERSION_STRING } from '@/app/build'
import { withStop, type PhotoOwner } from '@/flows/photos/photo-owner'
import { apiService } from '@/services/api/api.service'

const { DOD } = apiService.url

/** The photos that prove the work on an order. No toast follows when one is added or removed. */
export function orderPhotos(OrderID: number, accepted: PhotoOwner['accepted']): PhotoOwner {
  const change = (ActionType: string, fields: object) => ({
    url: DOD.Assembling_Action,
    data: { action: { ActionType, OrderID, ...fields, Version: VERSION_STRING, VersionString: VERSION_STRING } },
  })
  return {
    list: () => ({ url: DOD.Assembling_OrderFileList, data: { id: OrderID } }),
    add: ListFile => change('addFiles', { ListFile }),
    remove: ({ ID }) => change('deleteFile', { ID }),
    accepted,
    asItIs: true,
    cameraOnly: ({ IsMobileImageConstraintCamera }) => IsMobileImageConstraintCamera,
    sources: { library: 'Chọn hình ảnh chứng từ', camera: 'Chụp hình chứng từ' },
    sheet: { title: 'Lựa chọn', cancel: 'Đóng' },
    texts: {
      ...withStop,
      added: '',
      removed: '',
      remove: 'Bạn có chắc muốn xóa chứng từ này khỏi danh sách?',
      agree: 'Xác nhận',
    },
  }
}

/** The same photos, but picked from the library, several at once. */
export const severalPhotos = (photos: PhotoOwner): PhotoOwner => ({
  ...photos,
  cameraOnly: undefined,
  sources: { several: '' },
})
