import type { PhotoOwner } from '@/flows/photos/photo-owner'
import { apiService } from '@/services/api/api.service'
import { photoRule } from '@/services/photo/photo-rule'

const { DOD } = apiService.url

/** The photos of a temporary stop. They are uploaded as they were taken: the tenant's photo settings do not apply. */
export const temporaryPhotos = (MasterID: number, LocationTempID: number): PhotoOwner => ({
  list: () => ({ url: DOD.Distribution_LocationTemp_PODFileList, data: { filter: { MasterID, LocationTempID } } }),
  add: ([item]) => ({
    url: DOD.Distribution_LocationTempPODFile_Action,
    data: { action: { ActionType: 'add', MasterID, LocationTempID, item } },
  }),
  remove: ({ ID }) => ({
    url: DOD.Distribution_LocationTempPODFile_Action,
    data: { action: { ActionType: 'delete', ID } },
  }),
  rule: () => photoRule({}),
  sources: { library: 'Chọn hình ảnh chứng từ', camera: 'Chụp hình chứng từ' },
  texts: { removed: '', removeFailed: '' },
})
