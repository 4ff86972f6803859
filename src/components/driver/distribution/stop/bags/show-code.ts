import { dialogService } from '@/services/dialogs/dialog.service'
import ShowCodePopup from './show-code.popup.vue'

/** Shows a code for somebody else's scanner. */
export const showCode = (title: string, code: string) =>
  dialogService.popup({ title, body: ShowCodePopup, popupdata: { code }, buttons: [{ text: 'Đóng' }] })
