import type { DITOMasterRow } from '@/records/distribution'
import { apiService } from '@/services/api/api.service'
import { read } from '@/services/api/read'
import { dialogService } from '@/services/dialogs/dialog.service'
import type { PaymentType } from '../../trip/stop/stop-session'
import CODInfoPopup from './cod-info.popup.vue'

export interface CODInfo {
  trip: DITOMasterRow
  /** The ways to pay by which the orders can be filtered. Absent: there is no filter. */
  types?: PaymentType[]
}

/** Shows how much cash a completed trip had to collect on delivery, and how much came in. */
export async function onShowCODInfo(trip: DITOMasterRow) {
  const hasFilter = !trip.IsMobileShowCODWithTypeOfContractPayment
  const types = hasFilter
    ? await read<PaymentType[]>(apiService.url.DOD.Distribution_AllTypeOfContractPayment, {})
    : null
  if (types === undefined) return
  const popupdata: CODInfo = { trip, types: hasFilter ? (types ?? []) : undefined }
  dialogService.popup({ title: trip.Code, body: CODInfoPopup, popupdata, buttons: [{ text: 'Đóng' }] })
}
