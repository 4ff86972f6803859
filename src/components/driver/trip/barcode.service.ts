import type { ServerDate } from '@/records/reply'
import { dialogService } from '@/services/dialogs/dialog.service'
import { generateQrCode } from '@/services/code/qr-image'
import TripCodePopup from './trip-code.popup.vue'

export interface CodedTrip {
  Code: string
  /** The planned departure. */
  ETD?: ServerDate
}

export const barcodeService = {
  /** Shows a trip's code, for a scanner to read it off the phone. */
  showBarcodeMaster({ Code, ETD }: CodedTrip) {
    const popupdata = { Code, ETD, qrCode: generateQrCode(Code) }
    dialogService.popup({ title: 'Mã chuyến', body: TripCodePopup, popupdata, buttons: [{ text: 'Đóng', main: true }] })
  },
}
