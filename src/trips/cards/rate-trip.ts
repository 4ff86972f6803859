import { reactive } from 'vue'
import { dialogService } from '@/services/dialogs/dialog.service'
import RateTripPopup from './rate-trip.popup.vue'

interface Rated {
  NumStar?: number | null
  RateNote?: string | null
}

/**
 * Asks for the stars of a trip that has none. `save` posts them. If it answers undefined, as `write` does after a
 * refusal, the question stays open with all that was typed.
 */
export async function rateTrip<Trip extends Rated>(trip: Trip, save: (rated: Trip) => Promise<object | undefined>) {
  if ((trip.NumStar ?? 0) > 0) return
  const form = reactive({ NumStar: 0, Note: '' })
  const send = async () =>
    form.NumStar
      ? !!(await save({ ...trip, NumStar: form.NumStar, RateNote: form.Note }))
      : dialogService.deny('Vui lòng chọn số sao để đánh giá.')
  await dialogService.popup({
    title: 'Đánh giá chất lượng giao hàng',
    body: RateTripPopup,
    popupdata: form,
    buttons: [{ text: 'Đóng' }, { text: 'Đồng ý', main: true, onTap: send }],
  }).closed
}
