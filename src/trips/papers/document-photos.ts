import { withStop, type PhotoChoice } from '@/flows/photos/photo-owner'
import { photoRule, type PhotoSettings } from '@/services/photo/photo-rule'
import { session } from '@/services/session/session'
import { settingService } from '@/services/session/setting.service'
import { hasPosition } from '../actions'

/** How a paper is photographed at a stop, to be stored when all are there. One that must show the trip's code needs the camera. */
export const documentPhoto = (trip: PhotoSettings, paper: { IsCodeConfirm?: boolean } = {}): PhotoChoice => ({
  // Whoever has no position is told so by the test.
  refuse: doing => (doing === 'remove' || hasPosition(session.sysSetting ?? {}) ? undefined : ''),
  cameraOnly: ({ IsMobileImageConstraintCamera }) => IsMobileImageConstraintCamera || paper.IsCodeConfirm,
  rule: () => photoRule(trip, settingService.data.Is7pk && trip.QualityImage !== 1 ? 20 : 100),
  sources: { library: 'Chọn hình ảnh chứng từ', camera: 'Chụp hình chứng từ' },
  sheet: { title: 'Lựa chọn', cancel: 'Đóng' },
  texts: withStop,
})
