import { photoRequests, type PhotoOwner } from '@/flows/photos/photo-owner'
import { photoRule } from '@/services/photo/photo-rule'

/** Refuses every change while the office has locked a trip's photos. */
export const unlessLocked = (locked?: boolean) => () =>
  locked ? 'Chuyến đã khóa không thể chỉnh sửa/ bổ sung/ xóa hình ảnh chuyến + hình ảnh chứng từ.' : undefined

/** The photos of a trip as a whole. `added` goes along with new ones. */
export const tripPhotos = (kind: 'Container' | 'Distribution', trip: { ID?: number | string }, added?: () => object) =>
  photoRequests(
    { list: `${kind}_MasterFileList`, one: `${kind}_ActionMasterFile`, several: `${kind}_ActionMasterFiles` },
    { list: () => ({ masterID: trip.ID }), owner: () => ({ MasterID: trip.ID }), added },
  )

/** Trips have a quality of their own. */
export const tripRule = (({ QualityImageTrip, MaxImageSize }) => photoRule({ QualityImage: QualityImageTrip, MaxImageSize })) satisfies PhotoOwner['rule']
