import { dates, toDate, type DateValue } from '@/services/dates'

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
