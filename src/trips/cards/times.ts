import type { DITOLocation, DITOMaster } from '@/records/distribution'
import type { ServerDate } from '@/records/reply'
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

type Known<Field extends string> = [record: { [Name in Field]?: ServerDate }, ...order: Field[]]

/** The first date that is set, and the name of its field. Records and their fields are tried in the given order. */
export function shownTime<Field extends string>(...known: Known<Field>[]): { field?: Field; date?: ServerDate } {
  for (const [record, ...order] of known) {
    const field = order.find(name => record[name])
    if (field) return { field, date: record[field] }
  }
  return {}
}

/** The recorded times of a stop, beginning with the last step. */
export const stopSteps = ['DateLeave', 'LoadingEnd', 'LoadingStart', 'DateCome'] as const

/** When the vehicle was expected at a stop, even if it has come by now. */
export const plannedDate = (stop: DITOLocation, trip: DITOMaster) =>
  shownTime([stop, 'DateComeEstimate'], [trip, 'ETD']).date

/** The time that shows for a stop: that of the last step that was taken there, else the planned one. */
export const stopDate = (stop: DITOLocation, trip: DITOMaster) =>
  shownTime([stop, ...stopSteps, 'DateComeEstimate'], [trip, 'ETD']).date

export function stopTime(
  stop: DITOLocation,
  trip: DITOMaster,
  settings: SysSetting,
  shown = stopDate(stop, trip),
): string {
  const request = when(
    trip.IsMobileLocationRequestTime && stop.DateComeRequest,
    `${dates.toHM(stop.DateComeRequest)} -`,
  )
  return [dates.toDMY(shown), ...request, ...when(!registersOnly({ settings }), dates.toHM(shown))].join(' ')
}

/**
 * Whether to warn of a stop. Some trips do so from a few hours before the planned arrival until the vehicle has come.
 */
export function isDue(
  stop: DITOLocation,
  trip: Pick<DITOMaster, 'IsMobileWarningEstimateTime' | 'MobileWarningEstimateTime'>,
): boolean {
  const { field, date } = shownTime([stop, ...stopSteps, 'DateComeEstimate'])
  const planned = field === 'DateComeEstimate' ? toDate(date) : undefined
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
