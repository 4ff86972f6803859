import { versions } from '@/app/build'
import type { PhotoChoice, PhotoOwner } from '@/flows/photos/photo-owner'
import { stopStatus } from '@/records/distribution'
import { advanceStatus } from '@/records/money'
import type { PODFile } from '@/records/files'
import { apiService } from '@/services/api/api.service'
import { documentPhoto, mayRemovePaper, paperTexts } from '../papers/document-photos'
import { photoRule } from '@/services/photo/photo-rule'
import { placeOf } from '../stop/beside-stop'
import { isPickUp, statusOf } from '../stop/stop-facts'
import type { AtStop } from '../stop/stop-session'

/** Cash that the driver advances at a pick-up. He gets it back from the customers of its orders. */

const { DOD } = apiService.url
const standing = ({ stop }: AtStop) => stop.CODAdvanceStatusID ?? advanceStatus.none

/** Own trucks of two kinds go to the pick-up while the dispatcher still looks at the advance. */
const comesEarly = [6, 9]
export const mayCome = (session: AtStop) =>
  standing(session) <= advanceStatus.due ||
  (standing(session) === advanceStatus.declared && comesEarly.includes(session.trip.TypeOfVehicleID ?? 0))

/** No advance keeps the goods at the pick-up. */
export const isAdvanceApproved = (session: AtStop) =>
  standing(session) === advanceStatus.none || standing(session) >= advanceStatus.approved

/** The next step of an advance at this place. */
export function advanceStage(session: AtStop): Exclude<keyof typeof advanceStatus, 'none'> | undefined {
  if (!isPickUp(session) || statusOf(session) <= stopStatus.planned || standing(session) === advanceStatus.none)
    return undefined
  if (!isAdvanceApproved(session)) return standing(session) === advanceStatus.due ? 'due' : 'declared'
  return statusOf(session) < stopStatus.left ? 'approved' : undefined
}

export const advanceRecord = (session: AtStop) => ({ url: DOD.Distribution_CODAdvance_Item, data: placeOf(session) })

/** How this tenant's papers are photographed: one or several, as the trip wants them. */
export const tenantPaperPhoto = ({ trip, settings }: AtStop): PhotoChoice => ({
  ...documentPhoto(trip),
  demands: () => ({ ...trip, IsMobileImageConstraintCamera: settings.IsMobileImageConstraintCamera }),
  rule: () => photoRule(trip),
  asItIs: true,
  sources: { several: 'Chọn nhiều hình ảnh chứng từ', library: 'Chọn hình ảnh chứng từ', camera: 'Chụp hình chứng từ' },
  texts: paperTexts,
})

/** The photos that prove an advance. */
export const advancePhotos = (session: AtStop): PhotoOwner => ({
  ...tenantPaperPhoto(session),
  list: () => ({ url: DOD.Distribution_CODAdvance_FileList, data: placeOf(session) }),
  takenFor: () => session.photoOrders,
  add: (files: PODFile[], several, ListOrderID) => ({
    url: DOD.Distribution_CODAdvance_FileAction,
    data: {
      ActionType: 'add',
      MasterID: session.trip.ID,
      OPSLocationID: session.stop.ID,
      files,
      ...versions,
      ...(several && { LocationID: session.stop.LocationID, ListOrderID }),
    },
  }),
  remove: ({ ID }) => ({ url: DOD.Distribution_CODAdvance_FileAction, data: { ActionType: 'delete', ID } }),
  mayRemove: photos => mayRemovePaper(session.trip, photos.length),
})
