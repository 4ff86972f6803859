import { dialogService } from '@/services/dialogs/dialog.service'
import FramePopup from './frame.popup.vue'

/** A page of another server, within the app. Only an encrypted one may be drawn here; the development server has none. */
export function openFrame(title: string, file: string | undefined, missing: string, frameOf = (file: string) => file) {
  const schemes = location.protocol === 'http:' ? /^https?:/i : /^https:/i
  if (!file || !schemes.test(file)) return dialogService.alert({ title: 'Cảnh báo', message: missing })
  dialogService.popup({ title, body: FramePopup, popupdata: { address: frameOf(file) }, buttons: [{ text: 'Đóng', main: true }] })
}
