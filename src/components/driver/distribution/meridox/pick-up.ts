/*
 * Holds up a pick-up's departure until its papers and sales orders are in order. Papers come
 * first, and only where the trip demands them. The two sales-order checks are the shared ones,
 * given a callback that shows this tenant's totals and yields true only after the confirming
 * button.
 */
import { dialogService } from '@/services/dialogs/dialog.service'
import * as salesOrders from '../stop/checks/sales-orders'
import type { AtStop } from '../../trip/stop/stop-session'
import { totals } from './orders'
import { listPODPickup, pickUpPapers } from './papers'
import PickUpPapersPopup from './pick-up-papers.popup.vue'
import TotalsPopup from './totals.popup.vue'

/** Before a pick-up is left: asks the driver to confirm the number of its orders and their cash. */
const confirmTotals = (session: AtStop) => async () =>
  !!(await dialogService.popup({
    title: 'XÁC NHẬN',
    body: TotalsPopup,
    popupdata: totals(session),
    buttons: [{ text: 'Quay lại' }, { text: 'Xác nhận', main: true, onTap: () => true }],
  }).closed)

export const driverCheckSO = (session: AtStop) => salesOrders.driverCheckSO(session, confirmTotals(session))
export const confirmDriverCheckSO = (session: AtStop) =>
  salesOrders.confirmDriverCheckSO(session, confirmTotals(session))

export async function checkLocationLeave(session: AtStop) {
  const photos = session.trip.IsMobilePODLeaveLocationStock ? await pickUpPapers(session) : undefined
  // Undefined means that loading failed, and the driver already knows. An empty array passes on to
  // the question below.
  if (session.trip.IsMobilePODLeaveLocationStock && !photos) return
  if (!photos || photos.length) return confirmDriverCheckSO(session)
  const photographs = await dialogService.popup({
    body: PickUpPapersPopup,
    popupdata: { name: session.stop.LocationName },
    buttons: [{ text: 'Quay lại' }, { text: 'Chụp chứng từ', main: true, onTap: () => true }],
  }).closed
  // The departure isn't resumed after the photos: the driver has to start it again, and the papers
  // are then read anew.
  if (photographs) await listPODPickup(session)
}
