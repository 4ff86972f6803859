/*
 * Takes the driver from the end of his work to a completed shift. `endWork` checks what is still
 * missing, records the time and asks whether to finish; `endShift` then collects overtime and the
 * night away, the odometer and, where the shift demands it, a photo. All of these go out in a
 * single `complete` action, so giving up halfway leaves the shift running.
 */
import { reactive } from 'vue'
import { askNumber } from '@/flows/ask'
import type { PODFile } from '@/records/files'
import type { ItemRental } from '@/records/rental'
import { apiService } from '@/services/api/api.service'
import { dialogService } from '@/services/dialogs/dialog.service'
import { goState } from '@/services/navigation'
import { isTooFew } from './ask-overtime'
import EndOfDayPopup from './end-of-day.popup.vue'
import { odometer, type OdometerPhotos } from './odometer-photos'
import { recordTime } from './record-time'
import type { Shifts } from './use-shifts'

/** What the driver has to do before his work can end. */
function missing({ ETARequest, CUSDriverID, DateStart, DateEnd }: ItemRental): string | undefined {
  if (!ETARequest) return 'Vui lòng ghi nhận giờ về kho trước!!'
  // Null, 0 and negative IDs all mean that nobody has been chosen.
  if (!((CUSDriverID ?? 0) > 0)) return 'Vui lòng chọn người sử dụng xe!!'
  if (DateStart && !DateEnd) return 'Vui lòng nhập thời gian kết thúc đi ăn tối!!'
}

/** Records the end of work, once, then asks whether to end the shift. The driver may first have dinner. */
export async function endWork(shifts: Shifts, photos: OdometerPhotos) {
  const { ID } = shifts.shift!
  const refusal = missing(shifts.shift!)
  if (refusal) return dialogService.tell(refusal)
  const title = 'Xác nhận kết thúc'
  const hasEnded = await recordTime(shifts, 'ETA', title, 'Bạn có muốn ghi nhận giờ kết thúc làm việc?')
  const shift = shifts.shift!
  // `hasEnded` is also true if the time was recorded earlier, so a second tap leads on to the
  // completion. The ID is compared because the reload may have brought a different shift.
  if (!hasEnded || shift.ID !== ID) return
  // Once dinner has ended, the question is skipped and the completion begins at once.
  if (!shift.DateEnd && !(await dialogService.confirm({ title, message: 'Bạn có muốn hoàn tất chuyến?' })))
    return shifts.reload()
  await endShift(shifts, shift, photos)
}

export interface EndOfDay {
  DOEnd: number
  ExIsOverNight: boolean
}

async function askEndOfDay({ DOEnd, ExIsOverNight }: EndOfDay): Promise<EndOfDay | undefined> {
  const day: EndOfDay = reactive({ DOEnd, ExIsOverNight })
  const buttons = [{ text: 'Hủy Bỏ' }, { text: 'Đồng ý', main: true, onTap: () => ({ ...day }) }]
  const { closed } = dialogService.popup({
    title: 'Ghi nhận khi kết thúc',
    body: EndOfDayPopup,
    popupdata: day,
    buttons,
  })
  return (await closed) as EndOfDay | undefined
}

/** Completes a shift with the overtime, the night away and the odometer. The screen may show another one by now. */
export async function endShift(shifts: Shifts, seen: ItemRental, photos: OdometerPhotos) {
  const shift = await shifts.now(seen)
  if (!shift) return
  const day = await askEndOfDay(shift)
  if (!day) return shifts.reload()
  if (isTooFew(day.DOEnd, 'cuối')) return

  photos.begin()
  let photo: PODFile | undefined
  const accepted = () => {
    // Forgetting the photo after handing it over keeps a repeated call from sending it twice.
    if (photo) void photos.give({ shiftID: shift.ID, kind: odometer.end, file: photo })
    photo = undefined
  }
  const complete = async (KMEnd: number) => {
    // Without the demanded photo nothing is posted, and the question for the odometer stays open.
    if (shift.IsMobileTruckRentalTripConstraintPODComplete && !(photo = await photos.take())) return false
    return !!(await shifts.act('complete', shift, { entries: { ...day, KMEnd }, isOnce: true, accepted }))
  }

  let isOver = false
  const start = shift.KMStart ?? 0
  const KMEnd = await askNumber({
    title: 'Ghi nhận khi kết thúc',
    label: 'Số KM kết thúc',
    value: start,
    close: 'Hủy Bỏ',
    async save(km) {
      // With a start of 100, 99 is refused and 100 is accepted. Returning true closes the
      // question, but `isOver` stays false, so the shift goes on.
      if (km < start) {
        void dialogService.tell('Số KM kết thúc phải lớn hơn hoặc bằng số KM bắt đầu!!')
        return true
      }
      isOver = await complete(km)
      return isOver
    },
  })
  // `isOver` decides here, not the number, because a figure that was too low also closes the
  // question.
  if (isOver) {
    apiService.setSaveIDRental(-1)
    goState('rental_driver_vehicle')
  } else if (KMEnd === undefined) await shifts.reload()
}
