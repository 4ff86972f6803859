import { hasValue } from './values'

/** A date, milliseconds since 1970, or a server's ISO 8601 text; without a zone it is the phone's time. */
export type DateValue = Date | number | string | null | undefined

const two = (value: number) => String(value).padStart(2, '0')
/** Four digits, also for the year 1, which the server writes where it has no date. */
const year = (date: Date) => String(date.getFullYear()).padStart(4, '0')

/** Undefined for an absent value, or one that is no date. */
export function toDate(value: DateValue): Date | undefined {
  if (!hasValue(value)) return undefined
  // A text with only a day would be read as UTC.
  const date = new Date(typeof value === 'string' && /^\d{4}-\d\d-\d\d$/.test(value) ? `${value}T00:00:00` : value!)
  return Number.isNaN(date.getTime()) ? undefined : date
}

/** Makes a function that writes a date. It answers "" for an absent value, or one that is no date. */
const format = (write: (date: Date) => string) => (value: DateValue) => {
  const date = toDate(value)
  return date ? write(date) : ''
}

const day = (date: Date) => `${two(date.getDate())}/${two(date.getMonth() + 1)}/${year(date)}`
const dayKey = (date: Date) => `${year(date)}-${two(date.getMonth() + 1)}-${two(date.getDate())}`
const minute = (date: Date) => `${two(date.getHours())}:${two(date.getMinutes())}`

/** Makes a function that changes a date. It answers any other value unchanged. */
const change =
  <Args extends unknown[]>(make: (date: Date, ...args: Args) => Date) =>
  <Value extends DateValue>(value: Value, ...args: Args) =>
    (value instanceof Date ? make(value, ...args) : value) as Value

const startOfDay = (date: Date) => new Date(date.getFullYear(), date.getMonth(), date.getDate())
const later = (date: Date, milliseconds: number) => new Date(date.getTime() + milliseconds)
const hours = 3_600_000

export const dates = {
  toDMY: format(day),
  toDMYHM: format(date => `${day(date)} ${minute(date)}`),
  toDMYAtHM: format(date => `${day(date)} lúc ${minute(date)}`),
  toDMYHMS: format(date => `${day(date)} ${minute(date)}:${two(date.getSeconds())}`),
  toHM: format(minute),
  toDDMMYY: format(day),
  toYYMMDD: format(dayKey),
  toYYMMDDHMS: format(date => `${dayKey(date)} ${minute(date)}:${two(date.getSeconds())}`),

  getDate: change(startOfDay),
  getDateHM: change(date => new Date(new Date(date).setSeconds(0, 0))),
  getDateHMS: change(date => new Date(new Date(date).setMilliseconds(0))),
  /** Adds 24 hours for each day, whatever the calendar says. */
  addDay: change((date, days: number) => later(date, days * 24 * hours)),
  addHour: change((date, count: number) => later(date, count * hours)),
  addMinute: change((date, count: number) => later(date, count * 60_000)),
  setHour: change((date, hour: number) => new Date(date.getFullYear(), date.getMonth(), date.getDate(), hour)),
  /** The day of the first at the time of the second. */
  getDateFrom2Date: (date: Date, time?: Date | null) =>
    date && time
      ? new Date(date.getFullYear(), date.getMonth(), date.getDate(), time.getHours(), time.getMinutes())
      : date,

  /** Weeks run from Monday to Sunday. */
  getStartOfWeek: change(date => startOfDay(later(date, -((date.getDay() + 6) % 7) * 24 * hours))),
  getEndOfWeek: change(date => startOfDay(later(date, ((7 - date.getDay()) % 7) * 24 * hours))),

  /**
   * The period of a salary schedule such as "01/2025 (26/12 - 25/01)". Each end stands at 17:00 UTC of the day
   * that is written: read its day in UTC.
   */
  parseScheduleTextToDateRange(text?: string | null): { dtfrom: Date; dtto: Date } | null {
    const found = text?.match(/(\d\d)\/(\d{4})\s*\((\d\d)\/(\d\d)\s*-\s*(\d\d)\/(\d\d)\)/)
    if (!found) return null
    const [month, year, firstDay, firstMonth, lastDay, lastMonth] = found.slice(1).map(Number)
    return {
      dtfrom: new Date(Date.UTC(firstMonth > month ? year - 1 : year, firstMonth - 1, firstDay, 17)),
      dtto: new Date(Date.UTC(lastMonth < month ? year + 1 : year, lastMonth - 1, lastDay, 17)),
    }
  },
}
