import { reactive } from 'vue'
import { stopStatus, type DITOLocation } from '@/records/distribution'
import { unless } from '@/services/api/write'
import { dialogService } from '@/services/dialogs/dialog.service'
import { top } from '@/services/navigation'
import { act } from '@/trips/actions'
import { statusOf } from '../../../trip/stop/stop-facts'
import type { AtStop } from '../../../trip/stop/stop-session'
import OneTimeCodePopup from './one-time-code.popup.vue'

/** How long the driver has to wait before he can send another code. */
const pause = 300_000

/** The entries for this stop stay, even if the driver opens and closes other popups. */
interface CodeState {
  typed: string
  /** When another code may be sent. */
  nextAt: number
  /** The request for a code, until the server has answered. */
  sending?: Promise<unknown>
}

export interface CodeForm {
  state: CodeState
  phone: string
  send: () => Promise<unknown>
}

/** Hides a phone number except for its first two and last three characters. */
const masked = (phone: string) =>
  phone.replace(
    /^(..)(.+)(...)$/,
    (_, first: string, middle: string, last: string) => first + '*'.repeat(middle.length) + last,
  )

function stateAt({ ID }: DITOLocation): CodeState {
  const { kept } = top.value!
  return (kept[`oneTimeCode${ID}`] ??= reactive<CodeState>({ typed: '', nextAt: 0 })) as CodeState
}

/** Confirms a delivery by a code that is sent to the receiver. He tells it to the driver when he has his goods. */
export async function confirmOTPDelivery(session: AtStop) {
  const { trip, stop } = session
  if (statusOf(session) === stopStatus.planned)
    return dialogService.tell('Vui lòng đến điểm trước khi thực hiện thao tác.')
  const phone = stop.ListCellPhone?.[0]?.trim()
  if (!phone) return dialogService.tell('Không tìm thấy SĐT người nhận.')

  const state = stateAt(stop)
  const how = { stop, refusal: 'close' } as const
  const accepted = () => (state.nextAt = Date.now() + pause)
  // Only the receiver knows whether the code has come: after a lost answer the driver may send another one.
  const send = () =>
    (state.sending ??= act(trip, 'genOTP', {}, { ...how, accepted }).finally(() => (state.sending = undefined)))
  async function confirm() {
    if (!state.typed.trim()) return dialogService.deny('Vui lòng nhập mã xác nhận trước.')
    const body = unless(() => session.stop.ConfirmStatusID, { Barcode: state.typed })
    return !!(await act(trip, 'confirmOTP', body, { ...how, once: {} }))
  }
  const buttons = [{ text: 'Quay lại' }, { text: 'Xác nhận', main: true, onTap: confirm }]
  const popupdata: CodeForm = { state, phone: masked(phone), send }
  if (await dialogService.popup({ title: 'Xác thực bằng SMS', body: OneTimeCodePopup, popupdata, buttons }).closed)
    await session.reload()
}
