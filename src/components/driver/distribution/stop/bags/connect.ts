import { reactive } from 'vue'
import { scanCode } from '@/flows/scan-code'
import type { DITOMaster } from '@/records/distribution'
import { dialogService } from '@/services/dialogs/dialog.service'
import { loading } from '@/services/dialogs/toast'
import { act } from '@/trips/actions'
import ConnectPopup from './connect.popup.vue'
import { showCode } from './show-code'

/** Whether bags go to the other vehicle, or come from it. */
export type Direction = 'unload' | 'load'

export interface ConnectForm {
  /** The other trip's code. */
  code: string
  ways: { text: string; icon: string; run: () => unknown }[]
  connect: () => Promise<unknown>
}

export const warn = (message: string) => dialogService.deny(message, 'Cảnh báo')

export const tellUnconnected = () =>
  loading.show({ template: 'Vui lòng thiết lập kết nối chuyến đối tác', timehide: 2000 })

/** Whether the trip is connected with another one. Undefined: the server did not say, and the driver has been told. */
export async function isConnected(trip: DITOMaster, InputString: Direction): Promise<boolean | undefined> {
  const reply = await act(trip, 'checkConnectBD10', {
    ActionNote: 'Kiểm tra kết nối chuyến chuyển tải & nhận chuyển tải',
    InputString,
  })
  return reply && !!reply.OutputString1
}

/** Connects the trip with that of the other vehicle, and goes on to the bags. Answers whether a connection was made. */
export async function setConnect(
  trip: DITOMaster,
  direction: Direction,
  transfer: () => Promise<boolean>,
): Promise<boolean> {
  let isSet = false
  const form: ConnectForm = reactive({
    code: '',
    ways: [
      { text: 'HIỆN BARCODE KẾT NỐI', icon: 'qr', run: () => void showCode('Mã connect', trip.Code) },
      { text: 'QUÉT BARCODE KẾT NỐI', icon: 'scan', run: scan },
      { text: 'THỬ KẾT NỐI LẠI', icon: 'replay', run: tryAgain },
    ],
    connect,
  })

  async function scan() {
    const code = await scanCode()
    if (!code) return
    form.code = code
    await connect()
  }

  /** The other driver may have made the connection meanwhile. */
  async function tryAgain() {
    const connected = await isConnected(trip, direction)
    if (connected) await goOn()
    else if (connected === false) tellUnconnected()
  }

  async function connect() {
    form.code = form.code.trim()
    const refusal = refusalOf(form.code, trip)
    if (refusal) return warn(refusal)
    const ActionNote = 'Thiết lập kết nối 2 bên giữa chuyến chuyển tải & nhận chuyển tải'
    // The last code counts: posting the same one twice changes nothing.
    const reply = await act(trip, 'setConnectBD10', { ActionNote, InputString: direction, InputString1: form.code })
    if (reply?.OutputString1) await goOn()
    else if (reply) warn('Kết nối không thành công, vui lòng kiểm tra đúng mã kết nối và thử lại!')
  }

  async function goOn() {
    isSet = true
    if (await transfer()) popup.close()
  }

  const popup = dialogService.popup({ title: 'Thiết lập kết nối chuyến đối tác', body: ConnectPopup, popupdata: form })
  await popup.closed
  return isSet
}

/** Why a text is no code of another trip. */
function refusalOf(code: string, { Code }: DITOMaster): string | undefined {
  if (!code) return 'Vui lòng nhập mã kết nối trước'
  if (!code.startsWith('DI')) return 'Vui lòng nhập mã kết nối hợp lệ'
  if (code === Code) return 'Vui lòng nhập mã kết nối của chuyến đối tác'
}
