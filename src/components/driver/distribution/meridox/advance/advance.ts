import { versions } from '@/app/build'
import type { PhotoChoice, PhotoOwner } from '@/flows/photos/photo-owner'
import { stopStatus } from '@/records/distribution'
import { advanceStatus } from '@/records/money'
import type { PODFile } from '@/records/files'
import { apiService } from '@/services/api/api.service'
import { photoRule } from '@/services/photo/photo-rule'
import { documentPhoto, mayRemovePaper, paperTexts } from '../../stop/papers/document-photos'
import { placeOf } from '../../../trip/stop/beside-stop'
import { isPickUp, statusOf } from '../../../trip/stop/stop-facts'
import type { AtStop } from '../../../trip/stop/stop-session'

/** Cash that the driver advances at a pick-up. He gets it back from the customers who receive the orders. */

const { DOD } = apiService.url
const advanceStatusOf = ({ stop }: AtStop) => stop.CODAdvanceStatusID ?? advanceStatus.none

/** Own trucks of these kinds may arrive at the pick-up before the dispatcher has approved the advance. */
const comesEarly = [6, 9]
export const mayCome = (session: AtStop) =>
  advanceStatusOf(session) <= advanceStatus.due ||
  (advanceStatusOf(session) === advanceStatus.declared && comesEarly.includes(session.trip.TypeOfVehicleID ?? 0))

/** Whether the goods may leave the pick-up: no advance is due, or it has been approved. */
export const isAdvanceApproved = (session: AtStop) =>
  advanceStatusOf(session) === advanceStatus.none || advanceStatusOf(session) >= advanceStatus.approved

/** How the advance at this stop stands, as the driver is shown it. Undefined: nothing shows. */
export function advanceStage(session: AtStop): Exclude<keyof typeof advanceStatus, 'none'> | undefined {
  if (!isPickUp(session) || statusOf(session) <= stopStatus.planned || advanceStatusOf(session) === advanceStatus.none)
    return undefined
  if (!isAdvanceApproved(session)) return advanceStatusOf(session) === advanceStatus.due ? 'due' : 'declared'
  return statusOf(session) < stopStatus.left ? 'approved' : undefined
}

export const advanceRecord = (session: AtStop) => ({ url: DOD.Distribution_CODAdvance_Item, data: placeOf(session) })

/** How papers are photographed for this tenant. */
export function tenantPaperPhoto({ trip, settings, tenant }: AtStop): PhotoChoice {
  /** Unless the trip wants another quality, the files are small, but keep all their pixels. */
  const small = tenant.Is7pk && !trip.QualityImage ? { quality: 20, whole: true } : undefined
  const { IsMobileImageConstraintCamera } = settings
  return {
    ...documentPhoto(trip),
    demands: () => ({ ...trip, QualityImage: small?.quality ?? trip.QualityImage, IsMobileImageConstraintCamera }),
    rule: () => small ?? photoRule(trip),
    asItIs: true,
    sources: {
      several: 'Chọn nhiều hình ảnh chứng từ',
      library: 'Chọn hình ảnh chứng từ',
      camera: 'Chụp hình chứng từ',
    },
    texts: paperTexts,
  }
}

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
