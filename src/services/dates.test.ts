/*
 * Checks how dates are written, cut and moved, and how a schedule's text becomes a period.
 * Expected values are mostly built from local parts, so they hold in whatever zone the tests run;
 * only the schedule's ends are fixed in UTC.
 */
import { expect, test } from 'vitest'
import { dates } from './dates'

test('server texts without a zone read as the phone’s time', () => {
  const formats = [dates.toDMY, dates.toHM, dates.toDMYHM, dates.toYYMMDDHMS]
  expect(formats.map(format => format('2024-03-05T14:07:09'))).toEqual([
    '05/03/2024',
    '14:07',
    '05/03/2024 14:07',
    '2024-03-05 14:07:09',
  ])
  expect([
    dates.toDMY('2024-03-05'),
    dates.toDMY('0001-01-01T00:00:00'),
    dates.toDMY(null),
    dates.toHM('trưa'),
  ]).toEqual(['05/03/2024', '01/01/0001', '', ''])
})

test('days, weeks and times are cut in the phone’s time, and texts stay as they are', () => {
  // Months count from 0, so this is 10 March. Sunday is day 0: its week began (0 + 6) % 7 = 6 days
  // earlier, on the 4th.
  const sunday = new Date(2024, 2, 10, 14, 7, 9)
  expect(dates.getDate(sunday)).toEqual(new Date(2024, 2, 10))
  expect(dates.getDate('2024-03-10')).toBe('2024-03-10')
  expect([dates.getStartOfWeek(sunday), dates.getEndOfWeek(sunday)]).toEqual([
    new Date(2024, 2, 4),
    new Date(2024, 2, 10),
  ])
  expect(dates.getEndOfWeek(new Date(2024, 2, 4, 9))).toEqual(new Date(2024, 2, 10))
  expect(dates.addDay(sunday, -15).getTime()).toBe(sunday.getTime() - 15 * 86_400_000)
  expect(dates.getDateFrom2Date(sunday, new Date(2020, 0, 1, 8, 30))).toEqual(new Date(2024, 2, 10, 8, 30))
  // Hour 25 rolls over to 1 o'clock on the next day.
  expect(dates.setHour(sunday, 25)).toEqual(new Date(2024, 2, 11, 1))
})

// The year belongs to the month in front: 12 > 1 puts the first start in 2024, and 1 < 12 puts the
// last end in 2025.
test.each([
  ['Kỳ 01/2025 (26/12 - 25/01)', '2024-12-26', '2025-01-25'],
  ['12/2024(26/11-25/12)', '2024-11-26', '2024-12-25'],
  ['12/2024 (26/12 - 05/01)', '2024-12-26', '2025-01-05'],
])('the schedule "%s" runs from %s to %s', (text, from, to) => {
  expect(dates.parseScheduleTextToDateRange(text)).toEqual({
    dtfrom: new Date(`${from}T17:00:00Z`),
    dtto: new Date(`${to}T17:00:00Z`),
  })
})

test.each(['12/2024', '12/2024 (1/2 - 3/4)', null])('the schedule %o has no period', text =>
  expect(dates.parseScheduleTextToDateRange(text)).toBeNull(),
)
