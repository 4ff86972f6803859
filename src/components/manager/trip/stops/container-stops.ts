import type { ManagerCOTOMaster } from '@/records/managed-trips'
import { dates, toDate } from '@/services/dates'
import { shownTime, stopSteps } from '@/trips/cards/times'
import type { CardStop } from '@/trips/cards/trip-card'
import { stopIcon } from '@/trips/container/stop-words'

const shown = (stop: ManagerCOTOMaster['ListLocation'][number], trip: ManagerCOTOMaster) =>
  shownTime([stop, ...stopSteps], [trip, 'ATD', 'ATA', 'ETD'])

/** The text before the time of a stop, by the field that the time comes from. */
const words: Record<string, string> = {
  DateLeave: 'Đã rời điểm ·',
  LoadingEnd: 'Xong hàng, chưa rời điểm ·',
  LoadingStart: 'Đang làm hàng ·',
  DateCome: 'Đã đến điểm ·',
  ATD: 'Chưa đến · Xe đi',
  ATA: 'Chưa đến · Chuyến xong',
  ETD: 'Chưa đến · Dự kiến đi',
}

export const containerStops = (trip: ManagerCOTOMaster): CardStop[] =>
  trip.ListLocation.map(stop => {
    const { field, date } = shown(stop, trip)
    const text = field ? `${words[field]} ${dates.toDMYAtHM(date)}` : 'Chưa đến điểm'
    return {
      key: stop.ID,
      icon: stopIcon(stop),
      name: stop.LocationName,
      address: stop.TypeOfLocationName,
      lines: [{ text, warning: field === 'LoadingEnd' }],
    }
  })

/** When the trailer was taken: half-way between the arrival at the first stop and the departure of the trip. */
export function trailerTaken(trip: ManagerCOTOMaster): string | undefined {
  const stop = trip.ListLocation.findLast(({ SortOrderReal }) => SortOrderReal === 1)
  if (!stop) return undefined
  const [come, departure] = [toDate(stop.DateCome), toDate(trip.ATD)]
  return dates.toDMYAtHM(
    come && departure ? dates.addMinute(come, (+departure - +come) / 120_000) : shown(stop, trip).date,
  )
}
