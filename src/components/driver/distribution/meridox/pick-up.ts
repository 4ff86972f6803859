import { dialogService } from '@/services/dialogs/dialog.service'
import * as salesOrders from '@/trips/checks/sales-orders'
import type { AtStop } from '@/trips/stop/stop-session'
import { totals } from './orders'
import { listPODPickup, pickUpPapers } from './papers'
import PickUpPapersPopup from './pick-up-papers.popup.vue'
import TotalsPopup from './totals.popup.vue'

/** How a driver leaves a pick-up: he answers for its papers and for the number of its orders. */

const agrees = (session: AtStop) => async () =>
  !!(await dialogService.popup({
    title: 'XÁC NHẬN',
    body: TotalsPopup,
    popupdata: totals(session),
    buttons: [{ text: 'Quay lại' }, { text: 'Xác nhận', main: true, onTap: () => true }],
  }).closed)

export const driverCheckSO = (session: AtStop) => salesOrders.driverCheckSO(session, agrees(session))
export const confirmDriverCheckSO = (session: AtStop) => salesOrders.confirmDriverCheckSO(session, agrees(session))

export async function checkLocationLeave(session: AtStop) {
  const photos = session.trip.IsMobilePODLeaveLocationStock ? await pickUpPapers(session) : undefined
  if (session.trip.IsMobilePODLeaveLocationStock && !photos) return
  if (!photos || photos.length) return confirmDriverCheckSO(session)
  const photographs = await dialogService.popup({
    body: PickUpPapersPopup,
    popupdata: { name: session.stop.LocationName },
    buttons: [{ text: 'Quay lại' }, { text: 'Chụp chứng từ', main: true, onTap: () => true }],
  }).closed
  if (photographs) await listPODPickup(session)
}
