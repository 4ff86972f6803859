import { reactive } from 'vue'
import { scanCode } from '@/flows/scan-code'
import { stopStatus } from '@/records/distribution'
import { apiService } from '@/services/api/api.service'
import { dialogService } from '@/services/dialogs/dialog.service'
import { act } from '@/trips/actions'
import { statusOf } from '../../../trip/stop/stop-facts'
import type { AtStop } from '../../../trip/stop/stop-session'
import ConfirmCodePopup from './confirm-code.popup.vue'

/** Scans the code that hangs at the place, which proves that the driver is there. The server checks it. */
export async function scanQRCodeCome({ trip, stop }: AtStop): Promise<boolean> {
  const code = await scanCode()
  if (!code?.trim()) return false
  return !!(await act(trip, 'checkQRCodeLocation', { InputString: code }, { stop, codeRefuses: true, reads: true }))
}

/**
 * Asks for the code that the driver learns from whoever takes over returned goods. He can't leave the stop without it.
 */
export async function locationConfirmCode(session: AtStop) {
  const { ID, ConfirmCode } = session.stop
  if (statusOf(session) <= stopStatus.planned)
    return dialogService.tell('Cần tới điểm mới thực hiện được thao tác này!!!')
  if (!ConfirmCode) return dialogService.tell('Không cần nhập mã xác nhận cho vị trí này')
  if (apiService.getConfirmCode(ID)) return dialogService.tell('Đã nhập mã xác nhận cho vị trí này')
  const form = reactive({ confirmCode: '' })
  const check = () =>
    form.confirmCode === String(ConfirmCode)
      ? apiService.setConfirmCode(ID)
      : dialogService.deny('Mã xác nhận không đúng')
  dialogService.popup({
    title: 'Nhập mã xác nhận',
    body: ConfirmCodePopup,
    popupdata: form,
    buttons: [{ text: 'Đồng ý', main: true, onTap: check }],
    closeMark: true,
  })
}
