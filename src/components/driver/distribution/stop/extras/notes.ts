import { reactive } from 'vue'
import { pickDateTime } from '@/controls/pick-date'
import { askNumber } from '@/flows/ask'
import { scanCode } from '@/flows/scan-code'
import type { DITOLocation } from '@/records/distribution'
import { dialogService } from '@/services/dialogs/dialog.service'
import { dates, toDate } from '@/services/dates'
import { grouped } from '@/services/numbers'
import { act } from '@/trips/actions'
import { scansInto } from '@/trips/rules'
import type { AtStop } from '../../../trip/stop/stop-session'
import DriverNotePopup from './driver-note.popup.vue'

/**
 * The driver's notes about a stop. The page shows them at once, without loading the trip again. They set a value, so a
 * second try does no harm.
 */

const show = (session: AtStop, noted: Partial<DITOLocation>) => void (session.stop = { ...session.stop, ...noted })

export function noteDriverLocation(session: AtStop) {
  const { trip, stop } = session
  const form = reactive({
    text: stop.DriverNote ?? '',
    rows: 5,
    scan: scansInto(trip, 'DriverDeliveryOrPickupNoteInPointEnabled') ? scan : undefined,
  })
  async function scan() {
    form.text = (await scanCode({ photo: true })) ?? form.text
  }
  async function save() {
    const Note = form.text
    if (!Note.trim() || Note === stop.DriverNote)
      return dialogService.deny('Vui lòng nhập hoặc chỉnh sửa ghi chú trước khi nhấn Lưu.')
    return (
      (await act(
        trip,
        'notedriverlocation',
        { Note },
        { stop, accepted: () => show(session, { DriverNote: Note }) },
      )) ?? false
    )
  }
  dialogService.popup({
    title: 'Ghi chú',
    body: DriverNotePopup,
    popupdata: form,
    buttons: [{ text: 'Hủy bỏ' }, { text: 'Lưu', main: true, onTap: save }],
  })
}

/** Asks how much of an old debt the driver has collected: nothing, all of it, or a part. */
export async function paymentCollectLocation(session: AtStop) {
  const { trip, stop } = session
  const most = stop.PaymentCollect ?? Infinity
  await askNumber({
    title: 'Số tiền thu nợ',
    integer: true,
    value: stop.PaymentCollected ?? 0,
    agree: 'Lưu',
    check: amount => (amount > most ? `Số tiền thu nợ phải lớn hơn 0 và nhỏ hơn ${grouped(most)}` : undefined),
    save: PaymentCollected =>
      act(
        trip,
        'paymentcollectlocation',
        { PaymentCollected },
        { stop, accepted: () => show(session, { PaymentCollected }) },
      ),
  })
}

/** Asks when the driver expects to be at the stop. */
export async function saveDateComeEstimateDriver(session: AtStop) {
  const { trip, stop } = session
  await pickDateTime(toDate(stop.DateComeEstimateDriver) ?? dates.getDateHM(new Date()), {
    save: time => {
      const accepted = () => show(session, { DateComeEstimateDriver: time.toISOString() })
      return act(trip, 'datecomedriverlocation', { OPSLocationDate: time }, { stop, accepted })
    },
  })
}
