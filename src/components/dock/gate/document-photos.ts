import type { PhotoOwner } from '@/flows/photos/photo-owner'
import type { GateVehicle } from '@/records/dock'
import { apiService } from '@/services/api/api.service'

const { DOD } = apiService.url

const sources = {
  several: 'Chọn nhiều hình ảnh chứng từ',
  library: 'Chọn hình ảnh chứng từ',
  camera: 'Chụp hình chứng từ',
}

/** Photos at the gate have a fixed quality, and keep their size. The tenant's settings for photos do not apply. */
export const gatePhotos = (QualityImage: number) => ({
  sources,
  demands: () => ({ QualityImage, MaximumImagesCount: 20 }),
  rule: () => ({ quality: QualityImage, whole: true }),
  texts: { severalFailed: 'Lỗi khi chọn ảnh: ', severalAdded: 'Thao tác thành công !!!', removed: '' },
})

const list = ({ ID }: GateVehicle) => ({
  url: DOD.DockVehicleManage_PODFileList,
  data: { filter: { DockRegisterID: ID } },
})

/** The documents with which a vehicle leaves. */
export const documentPhotos = (vehicle: GateVehicle): PhotoOwner => ({
  ...gatePhotos(100),
  list: () => list(vehicle),
  add: files => ({
    url: DOD.DockManagement_ActionFiles,
    data: { ActionType: 'add', ID: vehicle.ID, DITOMasterID: vehicle.DITOMasterID, files },
  }),
  remove: ({ ID }) => ({ url: DOD.DockManagement_ActionFiles, data: { ActionType: 'delete', ID } }),
})

/** The same documents on the older screen, which adds them one by one. */
export const singlePhotos = (vehicle: GateVehicle): PhotoOwner => ({
  ...gatePhotos(100),
  sources: { library: sources.library, camera: sources.camera },
  list: () => list(vehicle),
  add: ([item]) => ({
    url: DOD.DockVehicleManagePODFile_Action,
    data: { action: { ActionType: 'add', DockRegisterID: vehicle.ID, DITOMasterID: vehicle.DITOMasterID, item } },
  }),
  remove: ({ ID }) => ({ url: DOD.DockVehicleManagePODFile_Action, data: { action: { ActionType: 'delete', ID } } }),
})
