import { chooseAction } from '@/flows/choose-action'
import { photoRequests, usualSources, withStop, type PhotoChoice, type PhotoOwner } from '@/flows/photos/photo-owner'
import type { StagedPhoto } from '@/flows/photos/staged-photos'
import { photosOf } from '@/flows/photos/use-photos'
import type { CostFile, StationFee, TroubleItem } from '@/records/costs'
import { dialogService } from '@/services/dialogs/dialog.service'
import { photoRule } from '@/services/photo/photo-rule'
import { distinctByField } from '@/services/values'
import CostPhotosPopup from './cost-photos.popup.vue'
import type { CostedKind, CostedTrip } from './costed-trips'

/**
 * Photos that are chosen in the form of a cost, and posted with it. They are smaller than photos that are uploaded
 * alone.
 */
export const formPhotos: PhotoChoice = {
  sources: { library: usualSources.library, camera: usualSources.camera },
  sheet: { cancel: 'Đóng' },
  rule(demands) {
    const rule = photoRule(demands)
    return { ...rule, quality: Math.min(rule.quality, 80) }
  },
  asItIs: true,
  texts: { library: '', camera: '' },
}

/** The photos that the cost already has, without duplicates. */
export function storedPhotos(files: CostFile[]): StagedPhoto[] {
  const addresses = files.map(({ AttachmentFile, FilePath }) => AttachmentFile || FilePath || '').filter(Boolean)
  const photos = addresses.map(address => ({
    AttachmentFile: address,
    file: { AttachmentFile: address, FilePath: address },
  }))
  return distinctByField(photos, 'AttachmentFile')
}

/** The photos of a cost or a toll fee that is recorded already. */

const ofCost = ({ name }: CostedKind, { ID }: Pick<TroubleItem, 'ID'>) =>
  photoRequests(
    { list: `${name}_TroubleFileList`, one: `${name}_ActionTroubleFile`, several: `${name}_ActionTroubleFiles` },
    { list: () => ({ troubleid: ID }), owner: () => ({ TroubleID: ID }) },
  )

/** The photos of a cost on the screen `trouble-cost`, which shows costs by their state. */
const receiptPhotos = (kind: CostedKind, cost: TroubleItem): PhotoOwner => ({
  ...ofCost(kind, cost),
  asItIs: true,
  cameraOnly: ({ IsMobileImageConstraintCamera }) => IsMobileImageConstraintCamera,
  sources: { several: 'Chọn nhiều hình ảnh chứng từ', library: 'Chọn hình ảnh chứng từ', camera: 'Chụp hình chứng từ' },
  sheet: { title: 'Lựa chọn', cancel: 'Đóng' },
  title: 'Chứng từ',
  texts: {
    ...withStop,
    added: 'Upload chứng từ thành công, đang reload hình..',
    removed: 'Thao tác thành công!',
    remove: 'Bạn muốn xóa hình ảnh này?',
  },
})

/** The photos of a cost on the screen `trouble`. */
export const troublePhotos = (kind: CostedKind, trip: CostedTrip, cost: TroubleItem): PhotoOwner => ({
  ...ofCost(kind, cost),
  cameraOnly: () => trip.IsMobileImageConstraintCamera,
  rule: demands => ({ ...photoRule(demands), limit: undefined }),
  texts: { added: '', removed: 'Thao tác thành công!' },
})

const cancel = 'Hủy'

/** Photos of toll tickets. They are uploaded as they were taken: the trip's photo settings do not apply. */
export const ticketPhotos = ({ name }: CostedKind, trip: CostedTrip, { ID }: StationFee): PhotoOwner => ({
  ...photoRequests(
    { list: `${name}_StationFileList`, one: `${name}_ActionStationFile`, several: `${name}_ActionStationFiles` },
    { list: () => ({ stationID: ID }), owner: () => ({ StationID: ID }) },
  ),
  rule: () => photoRule({}),
  sheet: { cancel },
  // With the camera as the only source the driver is still asked.
  ...(trip.IsMobileImageConstraintCamera && {
    sources: { camera: usualSources.camera },
    asks: async () => !!(await chooseAction([{ text: usualSources.camera }], { cancel })),
  }),
  texts: { added: 'Thao tác thành công.', removed: 'Thao tác thành công.' },
})

/** Shows all photos of a cost over the whole screen. More can be added there. */
export async function listTroubleImage(kind: CostedKind, cost: TroubleItem, code: string) {
  const photos = photosOf(receiptPhotos(kind, cost), true)
  if (!(await photos.reload())) return
  const add = async () => {
    await photos.add()
    return false
  }
  dialogService.popup({
    title: 'Chứng từ',
    body: CostPhotosPopup,
    popupdata: { photos, code, name: cost.GroupOfTroubleName },
    cssClass: 'full-screen',
    buttons: [{ text: 'Quay lại' }, { text: 'Thêm chứng từ', main: true, onTap: add }],
  })
}
