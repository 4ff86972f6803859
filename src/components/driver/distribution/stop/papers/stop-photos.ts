import { versions } from '@/app/build'
import { photoRequests, withStop, type PhotoOwner } from '@/flows/photos/photo-owner'
import { apiService } from '@/services/api/api.service'
import { photoRule } from '@/services/photo/photo-rule'
import { isDelivery, isPickUp } from '../../../trip/stop/stop-facts'
import type { AtStop } from '../../../trip/stop/stop-session'
import { paperFiles } from '../../../trip/papers/trip-photos'
import { documentPhoto, mayRemovePaper, paperTexts } from './document-photos'

/** The photos of a delivery stop, one owner for each kind. */

const { DOD } = apiService.url
const placeOf = ({ trip, stop }: AtStop) => ({ MasterID: trip.ID, LocationID: stop.LocationID, OPSLocationID: stop.ID })

/** How papers are photographed at a stop. */
export const paperPhoto = ({ trip, tenant }: Pick<AtStop, 'trip' | 'tenant'>) => ({
  ...documentPhoto(trip),
  // One tenant wants small photos. The trip's own setting does not count there.
  rule: () => ({ ...photoRule(trip), ...(tenant.Is7pk && { quality: 20 }) }),
})

/** Until the trip is loaded again, the stop counts as photographed, and so do these orders. */
function notePhoto(session: AtStop, orders: number[] = []) {
  session.stop = { ...session.stop, IsPODUploaded: true }
  session.lines = session.lines.map(line => (orders.includes(line.OrderID) ? { ...line, HasUpload: true } : line))
}

/** `added` makes further fields for new photos. */
const paperRequests = (session: AtStop, added: (several: boolean, takenFor: number[]) => object) =>
  photoRequests(paperFiles[isPickUp(session) || session.tenant.IsOraxel ? 'pickUp' : 'DI'], {
    list: () => ({ masterID: session.trip.ID, locationID: session.stop.LocationID, opsLocationID: session.stop.ID }),
    owner: () => ({ ...placeOf(session), ...versions }),
    added,
  })

/** One order, and the view that asks for its photos. */
interface OneOrder {
  OrderID: number
  ViewType?: string
}
const ofOrder = (session: AtStop, { OrderID, ViewType }: OneOrder) => ({ ...placeOf(session), OrderID, ViewType })

/** Photos of the papers: all that there are, or those of one order. */
export const stopPapers = (session: AtStop, order?: OneOrder): PhotoOwner => ({
  ...paperPhoto(session),
  takenFor: () => session.photoOrders,
  ...paperRequests(session, (_, ListOrderID) => ({ ListOrderID })),
  ...(order &&
    isDelivery(session) && {
      list: () => ({ url: DOD.Distribution_PODFileByOrderList, data: ofOrder(session, order) }),
    }),
  mayRemove: photos => mayRemovePaper(session.trip, photos.length, isDelivery(session) ? session.stop : undefined),
  accepted: (change, takenFor) => (change === 'added' ? notePhoto(session, takenFor) : session.reload()),
  texts: paperTexts,
})

/** Photos of goods that a customer gives back. */
export const returnPhotos = (session: AtStop, order: number): PhotoOwner => ({
  ...stopPapers(session),
  ...paperRequests(session, () => ({ ListOrderID: [order], DataTypeID: 1 })),
  accepted: () => notePhoto(session),
})

/** Photos of a transfer that was made in place of cash. They count as photos of the papers. */
export const transferPhotos = (session: AtStop, order: OneOrder): PhotoOwner => ({
  ...paperPhoto(session),
  list: () => ({ url: DOD.Distribution_DICOD_FileList, data: ofOrder(session, order) }),
  add: files => ({
    url: DOD.Distribution_DICOD_FileAction,
    data: { ActionType: 'add', ...placeOf(session), OrderID: order.OrderID, files, ...versions },
  }),
  accepted: () => notePhoto(session),
  title: 'Hình ảnh COD',
  texts: { ...withStop, added: 'Upload chứng từ thành công, đang reload hình..' },
})

/** Photos of the place where the stop's QR code is. */
export const qrPhotos = (session: AtStop): PhotoOwner => ({
  ...paperPhoto(session),
  list: () => ({ url: DOD.Distribution_QRcodeFileList, data: { LocationID: session.stop.LocationID } }),
  add: files => ({
    url: DOD.Distribution_ActionQRcodeFiles,
    data: { ActionType: 'add', LocationID: session.stop.LocationID, files, ...versions },
  }),
  listed: photos => (session.hasQrCodeImages = photos.length > 0),
  accepted: () => (session.hasQrCodeImages = true),
  sources: { library: 'Chọn hình ảnh vị trí dán QR', camera: 'Chụp hình ảnh vị trí dán QR' },
  title: 'Hình ảnh vị trí dán QR code',
  texts: { ...withStop, added: 'Upload hình ảnh thành công' },
})
