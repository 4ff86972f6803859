import type { DITOLocation, DITOMaster } from '@/records/distribution'
import type { SysSetting } from '@/records/settings'
import { dates, toDate, type DateValue } from '@/services/dates'
import { when } from '@/services/values'
import { registersOnly } from '../rules'

/** "8:05 - 01/02/2027"; empty for what is no date. */
export function hourFirst(value: DateValue, between = ' - '): string {
  const date = toDate(value)
  return date ? `${date.getHours()}:${dates.toHM(date).slice(3)}${between}${dates.toDMY(date)}` : ''
}

/** Hours as drivers write them: 1.5 is 1h30'. */
export function hoursAndMinutes(hours: number): string {
  const minutes = Math.round(hours * 60)
  return `${Math.floor(minutes / 60)}h${minutes % 60}'`
}

/** When something last happened at a stop. */
const lastStepDate = ({ DateLeave, LoadingEnd, LoadingStart, DateCome }: DITOLocation) =>
  DateLeave || LoadingEnd || LoadingStart || DateCome

/** The time that stands for a stop: that of the last thing that happened there, else the planned one. */
export const stopDate = (stop: DITOLocation, trip: DITOMaster) =>
  lastStepDate(stop) || stop.DateComeEstimate || trip.ETD

export function stopTime(stop: DITOLocation, trip: DITOMaster, settings: SysSetting): string {
  const shown = stopDate(stop, trip)
  const request = when(
    trip.IsMobileLocationRequestTime && stop.DateComeRequest,
    `${dates.toHM(stop.DateComeRequest)} -`,
  )
  return [dates.toDMY(shown), ...request, ...when(!registersOnly({ settings }), dates.toHM(shown))].join(' ')
}

/** A trip may warn some hours before the planned arrival at a stop, and until something has happened there. */
export function isDue(
  stop: DITOLocation,
  trip: Pick<DITOMaster, 'IsMobileWarningEstimateTime' | 'MobileWarningEstimateTime'>,
): boolean {
  const planned = lastStepDate(stop) ? undefined : toDate(stop.DateComeEstimate)
  return (
    !!trip.IsMobileWarningEstimateTime &&
    !!planned &&
    Date.now() >= dates.addHour(planned, -(trip.MobileWarningEstimateTime ?? 0)).getTime()
  )
}

/** Arrival and departure: as they were, or as they are planned. */
export function comeAndLeave({ DateCome, DateComeEstimate, DateLeave, DateLeaveEstimate }: DITOLocation) {
  const planned = (value: DateValue) => hourFirst(value) || 'không có'
  return [
    DateCome
      ? { caption: 'Thực tế đến', text: hourFirst(DateCome) }
      : { caption: 'Dự kiến đến', text: planned(DateComeEstimate) },
    DateLeave
      ? { caption: 'Thực tế rời', text: hourFirst(DateLeave) }
      : { caption: 'Dự kiến rời', text: planned(DateLeaveEstimate) },
  ]
}

/** The dock that a stop has been given, and when the vehicle is expected there. */
export const dockTexts = (dock: DITOLocation['DockGet']) =>
  when(
    dock,
    `Số Dock: ${dock?.DockName ?? ''}`,
    `Thời gian yêu cầu vào kho: ${hourFirst(dock?.ETD, ', ')}`,
    `Thời gian dự kiến rời kho: ${hourFirst(dock?.ETA, ', ')}`,
  )
