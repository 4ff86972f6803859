import { photoRequests, type PhotoOwner } from '@/flows/photos/photo-owner'
import { dialogService } from '@/services/dialogs/dialog.service'
import { photoRule } from '@/services/photo/photo-rule'

/** The office can lock a trip's photos against every change. */
export const isUnlocked = (locked?: boolean) =>
  !locked || dialogService.deny('Chuyến đã khóa không thể chỉnh sửa/ bổ sung/ xóa hình ảnh chuyến + hình ảnh chứng từ.')

export function unlessLocked(locked?: boolean): Pick<PhotoOwner, 'mayAdd' | 'mayRemove'> {
  const may = () => isUnlocked(locked)
  return { mayAdd: may, mayRemove: may }
}

/** The photos of a trip as a whole. `added` makes further fields for new photos. */
export const tripPhotos = (kind: 'Container' | 'Distribution', trip: { ID?: number | string }, added?: () => object) =>
  photoRequests(
    { list: `${kind}_MasterFileList`, one: `${kind}_ActionMasterFile`, several: `${kind}_ActionMasterFiles` },
    { list: () => ({ masterID: trip.ID }), owner: () => ({ MasterID: trip.ID }), added },
  )

/** The operations for the papers of one stop. */
export const paperFiles = {
  CO: { list: 'Container_PODFileList', one: 'Container_ActionPODFile', several: 'Container_ActionPODFiles' },
  DI: { list: 'Distribution_PODFileList', one: 'Distribution_ActionPODFile', several: 'Distribution_ActionPODFiles' },
  pickUp: {
    list: 'Distribution_PODPickupFileList',
    one: 'Distribution_ActionPODPickupFile',
    several: 'Distribution_ActionPODPickupFiles',
  },
} as const

/** The photos of a trip as a whole have a quality setting of their own. */
export const tripRule = (({ QualityImageTrip, MaxImageSize }) =>
  photoRule({ QualityImage: QualityImageTrip, MaxImageSize })) satisfies PhotoOwner['rule']
