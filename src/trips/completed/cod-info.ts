import type { DITOMasterRow } from '@/records/distribution'
import { apiService } from '@/services/api/api.service'
import { read } from '@/services/api/read'
import { dialogService } from '@/services/dialogs/dialog.service'
import type { PaymentType } from '../stop/stop-session'
import CODInfoPopup from './cod-info.popup.vue'

export interface CODInfo {
  trip: DITOMasterRow
  /** The ways to pay that the orders can be narrowed to; without them there is no such choice. */
  types?: PaymentType[]
}

/** What a completed trip was to collect on delivery, and what came in. */
export async function onShowCODInfo(trip: DITOMasterRow) {
  const narrows = !trip.IsMobileShowCODWithTypeOfContractPayment
  const types = narrows ? await read<PaymentType[]>(apiService.url.DOD.Distribution_AllTypeOfContractPayment, {}) : null
  if (types === undefined) return
  const popupdata: CODInfo = { trip, types: narrows ? (types ?? []) : undefined }
  dialogService.popup({ title: trip.Code, body: CODInfoPopup, popupdata, buttons: [{ text: 'Đóng' }] })
}
