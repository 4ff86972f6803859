import { reactive } from 'vue'
import { dialogService } from '@/services/dialogs/dialog.service'
import ConfirmOtpPopup from './confirm-otp-login.popup.vue'

interface SentCode {
  /** The channel by which the code was sent, and the masked phone number or mail address. */
  provider: string
  providerValue: string
  /** Sends another code. */
  genOTP: () => void
}

/** Asks the user for the code that was sent to him. Undefined: he went back. */
export async function askCode(sent: SentCode): Promise<string | undefined> {
  const popupdata = reactive({ ...sent, otpCode: '', second: 180 })
  const countdown = setInterval(() => --popupdata.second || clearInterval(countdown), 1000)
  const take = () =>
    popupdata.otpCode.trim() ? popupdata.otpCode : dialogService.deny('Vui lòng nhập mã xác minh trước.')
  const buttons = [{ text: 'Quay lại' }, { text: 'Xác nhận', main: true, onTap: take }]
  const code = await dialogService.popup({ title: 'Xác minh bảo mật 2 lớp', body: ConfirmOtpPopup, popupdata, buttons })
    .closed
  clearInterval(countdown)
  return code as string | undefined
}
