import { generateQrCode } from '@/services/code/qr-image'
import type { BarAction } from '@/look/ActionBar.vue'
import { apiService } from '@/services/api/api.service'
import { read } from '@/services/api/read'
import { dialogService } from '@/services/dialogs/dialog.service'
import { when } from '@/services/values'
import { later } from '@/trips/stop/lazy-task'
import type { CustomerDITOLocation } from '@/records/customer-trips'
import StopCodePopup from './stop-code.popup.vue'
import type { CustomerTripPage } from './use-customer-trip'

/** The customer's buttons at a stop. */
export function stopTools(page: CustomerTripPage, id: number): BarAction[] {
  const stop = page.view!.trip.ListLocation.find(({ ID }) => ID === id) as CustomerDITOLocation
  return [
    ...when(stop.IsShowQRCode, { caption: 'QR code', run: () => showStopCode(page, stop) }),
    ...confirmations(page, stop),
  ]
}

const confirmGoods = later(() => import('../receipt/confirm-goods'), 'confirmGoods')

/** The button for goods that the customer still has to confirm at the stop. */
function confirmations(page: CustomerTripPage, stop: CustomerDITOLocation): BarAction[] {
  const confirmation = page.kind.confirmation(stop)
  if (!confirmation?.isRequired || confirmation.isDone || !apiService.getAction(confirmation.right)) return []
  return [{ caption: confirmation.caption, run: () => confirmGoods(page, stop, confirmation) }]
}

/** Shows the code of a stop, which the driver scans from the customer's phone. */
async function showStopCode({ masterID, view }: CustomerTripPage, { ID: opsLocationID }: CustomerDITOLocation) {
  const { VehicleRegNo = '' } = view!.trip
  const code = await read<string>(apiService.url.DOD.Customer_Master_Truck_ShowLocationQRCode, {
    masterID,
    opsLocationID,
  })
  if (code === undefined) return
  // Without a code, the answer may be an object instead of a text.
  if (!code || typeof code === 'object') return void dialogService.tell('Chưa có mã QR cho điểm này.')
  dialogService.popup({
    title: 'QR code',
    body: StopCodePopup,
    popupdata: { qrCode: generateQrCode(String(code)), vehicleRegNo: VehicleRegNo },
    buttons: [{ text: 'Đóng', main: true }],
  })
}
