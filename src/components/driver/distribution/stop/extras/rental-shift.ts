/*
 * Lets the driver pick a shift and enter a number of trips in a popup, and posts both for the
 * trip. The shifts are read before the popup opens, and the session is reloaded after a successful
 * save, so that the stop sees the trip as the server now has it.
 */
import { reactive } from 'vue'
import { selectOne } from '@/controls/select'
import { apiService } from '@/services/api/api.service'
import { tellStored } from '@/services/api/once'
import { read } from '@/services/api/read'
import { dialogService } from '@/services/dialogs/dialog.service'
import { act } from '@/trips/actions'
import type { AtStop } from '../../../trip/stop/stop-session'
import RentalShiftPopup from './rental-shift.popup.vue'

export interface Shift {
  ID: number
  Name: string
}

/** A rented truck is paid by shifts and trips. The driver enters both before the trip ends. */
export async function onReCordWorkingTime(session: AtStop) {
  const { trip, reload } = session
  const shifts = await read<Shift[]>(apiService.url.DOD.App_CUSWorkingTime_List, { customerID: trip.RentalCustomerID })
  // Undefined ends it here without a popup, whereas null goes on as an empty list.
  if (shifts === undefined) return
  const shift = selectOne('Chọn ca làm việc', 'Name', 'ID', shifts ?? [])
  const form = reactive({ NumOfTrip: 0 as number | null, shift })
  async function save() {
    const [chosen] = form.shift.lstSelected
    if (!chosen) return dialogService.deny('Vui lòng chọn ca làm việc')
    // Written as a negation so that an emptied field is refused too: null >= 1 is false, as is the
    // initial 0.
    if (!(form.NumOfTrip! >= 1)) return dialogService.deny('Vui lòng nhập số chuyến')
    const fields = { InputInt1: chosen.ID, InputInt2: form.NumOfTrip }
    function body() {
      // Read from the session when the body is built, not from the trip taken at the start, which
      // may be outdated by then.
      if (session.trip.IsRental) return fields
      // Once the trip has its shifts, it no longer asks for them.
      return void tellStored()
    }
    // A result of false keeps the popup open with what was entered.
    return (await act(trip, 'recordRentalOrder', body, { done: 'Thao tác thành công !!!', once: {} })) ?? false
  }
  const buttons = [{ text: 'Hủy bỏ' }, { text: 'Đồng ý', main: true, onTap: save }]
  if (
    await dialogService.popup({
      title: 'Ghi nhận thông tin chuyến thuê xe',
      body: RentalShiftPopup,
      popupdata: form,
      buttons,
    }).closed
  )
    await reload()
}
