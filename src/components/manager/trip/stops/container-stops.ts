import type { ManagerCOTOMaster } from '@/records/managed-trips'
import { dates, toDate } from '@/services/dates'
import { shownTime, stopSteps } from '@/trips/cards/times'
import type { CardStop } from '@/trips/cards/trip-card'
import { dayAtHour } from '@/trips/cards/trip-list-row'
import { stopIcon } from '@/trips/container/stop-words'

export const prepareContainerTrip = (record: ManagerCOTOMaster): ManagerCOTOMaster => ({
  ...record,
  ListLocation: record.ListLocation ?? [],
  ListContainer: record.ListContainer ?? [],
})

const shown = (stop: ManagerCOTOMaster['ListLocation'][number], trip: ManagerCOTOMaster) =>
  shownTime([stop, ...stopSteps], [trip, 'ATD', 'ATA', 'ETD'])

/** What the last step at a stop was. */
const words: Record<string, string | undefined> = {
  DateLeave: 'Đã rời điểm',
  LoadingEnd: 'Xong hàng, chưa rời điểm',
  LoadingStart: 'Đang làm hàng',
  DateCome: 'Đã đến điểm',
}

export const containerStops = (trip: ManagerCOTOMaster): CardStop[] =>
  trip.ListLocation.map(stop => {
    const { field = '', date } = shown(stop, trip)
    const text = `${words[field] ?? 'Chưa đến điểm'} · ${dayAtHour(date)}`
    return {
      key: stop.ID,
      icon: stopIcon(stop),
      name: stop.LocationName,
      address: stop.TypeOfTOLocationName,
      lines: [{ text, warning: field === 'LoadingEnd' }],
    }
  })

/** When the trailer was taken: half-way between the arrival at the first stop that was reached and the departure of the trip. */
export function trailerTaken(trip: ManagerCOTOMaster): string | undefined {
  const stop = trip.ListLocation.findLast(({ SortOrderReal }) => SortOrderReal === 1)
  if (!stop) return undefined
  const [come, departure] = [toDate(stop.DateCome), toDate(trip.ATD)]
  return dayAtHour(come && departure ? dates.addMinute(come, (+departure - +come) / 120_000) : shown(stop, trip).date)
}
