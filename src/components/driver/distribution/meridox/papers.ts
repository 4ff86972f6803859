import { versions } from '@/app/build'
import { photoRequests, type PhotoOwner } from '@/flows/photos/photo-owner'
import { photosOf } from '@/flows/photos/use-photos'
import { stopStatus } from '@/records/distribution'
import type { StoredPhoto } from '@/records/files'
import { read } from '@/services/api/read'
import { dialogService } from '@/services/dialogs/dialog.service'
import { inPlace, ofOrder, type OrderPapers } from '../stop/orders/order-papers'
import OrderPapersPopup from '../stop/orders/order-papers.popup.vue'
import type { StopOrder } from '../../trip/orders/stop-orders'
import { mayRemovePaper } from '../stop/papers/document-photos'
import { stopPapers } from '../stop/papers/stop-photos'
import { paperFiles } from '../../trip/papers/trip-photos'
import { isDelivery, isPickUp, statusOf } from '../../trip/stop/stop-facts'
import type { AtStop } from '../../trip/stop/stop-session'
import { tenantPaperPhoto } from './advance/advance'
import { hasAllPapers } from './orders'

/** The papers of a pick-up, or those of one order of a delivery. */
export function papersOf(session: AtStop, order?: StopOrder): PhotoOwner {
  const { trip, stop } = session
  const { list } = stopPapers(session, order && ofOrder(order))
  const { add, remove } = photoRequests(paperFiles[isDelivery(session) ? 'DI' : 'pickUp'], {
    list: () => ({}),
    owner: () => ({ MasterID: trip.ID, LocationID: stop.LocationID, ...versions }),
    added: (several, takenFor) => ({
      OPSLocationID: stop.ID,
      ...((order || several) && { ListOrderID: order ? [order.OrderID] : takenFor }),
    }),
  })
  const taken = tenantPaperPhoto(session)
  return {
    ...taken,
    takenFor: () => session.photoOrders,
    list,
    add,
    remove,
    mayRemove: photos =>
      mayRemovePaper(trip, photos.length) &&
      (!isNeeded(session, photos) || dialogService.deny('Vui lòng cần có ít nhất 1 hình ảnh chứng từ')),
    accepted: change => (change === 'added' ? notePapers(session, order) : session.reload()),
    texts: { ...taken.texts, added: 'Upload chứng từ thành công, đang reload hình..' },
  }
}

/** The last photo of a pick-up can't be deleted once the truck has left. */
const isNeeded = (session: AtStop, photos: StoredPhoto[]) =>
  isPickUp(session) && statusOf(session) === stopStatus.left && photos.length === 1

/** Marks an order as having papers, until the trip is loaded again. */
function notePapers(session: AtStop, order?: StopOrder) {
  session.lines = session.lines.map(line => (line.OrderID === order?.OrderID ? { ...line, HasUpload: true } : line))
  session.stop = { ...session.stop, IsPODUploaded: hasAllPapers(session) }
}

/** Loads the papers of a pick-up. Undefined: that failed, and the driver has been told. */
export async function pickUpPapers(session: AtStop): Promise<StoredPhoto[] | undefined> {
  const { url, data } = papersOf(session).list()
  const photos = await read<StoredPhoto[]>(url, data!)
  return photos === null ? [] : photos
}

/** Shows the papers of a pick-up. If there are none yet, the driver takes photos first. */
export async function listPODPickup(session: AtStop) {
  const { trip, stop } = session
  const photos = await pickUpPapers(session)
  if (!photos) return
  const list = photosOf(papersOf(session), true)
  list.photos = photos
  if (!photos.length) await list.add()
  if (!list.photos.length) return
  const popupdata: OrderPapers = {
    facts: [
      ['Mã chuyến', trip.Code],
      ['Tên điểm nhận', stop.LocationName],
    ],
    list: inPlace(list),
    add: list.add,
    isFixed: !!stop.IsLocationDCReturn || !!stop.IsLocationStockReturn,
  }
  dialogService.popup({
    title: 'Chứng từ',
    body: OrderPapersPopup,
    popupdata,
    buttons: [{ text: 'Quay lại', onTap: dialogService.closeAllPopup }],
    cssClass: 'full-screen',
  })
}
