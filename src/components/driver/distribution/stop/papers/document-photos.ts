import { withStop, type PhotoChoice } from '@/flows/photos/photo-owner'
import { stopStatus, type DITOMaster } from '@/records/distribution'
import { dialogService } from '@/services/dialogs/dialog.service'
import { photoRule, type PhotoSettings } from '@/services/photo/photo-rule'
import { session } from '@/services/session/session'
import { settingService } from '@/services/session/setting.service'
import { hasPosition } from '@/trips/actions'
import { isUnlocked } from '../../../trip/papers/trip-photos'

/** The texts for changes to the papers. */
export const paperTexts = {
  ...withStop,
  added: '',
  removed: '',
  remove: 'Bạn có chắc muốn xóa chứng từ này khỏi danh sách?',
  agree: 'Xác nhận',
  removeFailed: '',
}

/** How a paper is photographed at a stop. One that must show the trip's code needs the camera. */
export const documentPhoto = (trip: PhotoSettings, paper: { IsCodeConfirm?: boolean } = {}): PhotoChoice => ({
  mayAdd: () => hasPosition(session.sysSetting ?? {}),
  cameraOnly: ({ IsMobileImageConstraintCamera }) => IsMobileImageConstraintCamera || paper.IsCodeConfirm,
  rule: () => photoRule(trip, settingService.data.Is7pk && trip.QualityImage !== 1 ? 20 : 100),
  sources: { library: 'Chọn hình ảnh chứng từ', camera: 'Chụp hình chứng từ' },
  sheet: { title: 'Lựa chọn', cancel: 'Đóng' },
  texts: withStop,
})

export type PaperRules = Pick<
  DITOMaster,
  | 'IsMobileActionConstraintGPSRunning'
  | 'IsMobileConstraintPODImageLockedMaster'
  | 'IsMobileTruckNotAllowToDeletePODLocationLeave'
  | 'IsMobileTruckNotAllowToDeleteAllPODLocationCome'
>

/**
 * Whether a photo of papers may be deleted. `photos` is how many there are; `stop` is given where its status counts.
 */
export function mayRemovePaper(trip: PaperRules, photos: number, stop?: { DITOLocationStatusID: number }): boolean {
  if (!hasPosition(trip) || !isUnlocked(trip.IsMobileConstraintPODImageLockedMaster)) return false
  if (!stop) return true
  const { DITOLocationStatusID: status } = stop
  // At a stop that the driver has left, photos can't be deleted, and there is no message.
  if (trip.IsMobileTruckNotAllowToDeletePODLocationLeave && status >= stopStatus.loaded) return false
  const isNeeded =
    trip.IsMobileTruckNotAllowToDeleteAllPODLocationCome && status > stopStatus.planned && status < stopStatus.loaded
  return !isNeeded || photos !== 1 || dialogService.deny('Vui lòng cần có ít nhất 1 hình ảnh chứng từ.')
}
