/*
 * Checks how hours are worded and which date is picked when several fields may be empty.
 */
import { expect, test } from 'vitest'
import { hoursAndMinutes, shownTime } from './times'

// 1.999 hours are 119.94 minutes. Rounding comes before the split into hours, so this reads 2h0'
// and not 1h60'.
test.each([
  [1.5, "1h30'"],
  [0.25, "0h15'"],
  [1.999, "2h0'"],
])('%s hours read %s', (hours, text) => expect(hoursAndMinutes(hours)).toBe(text))

// Null, undefined and empty text all count as not set.
test('the time that shows is the first of the given order, the stop’s own before its trip’s', () => {
  const stop = { ID: 1, DateLeave: null, LoadingEnd: '', DateCome: '2027-01-02T08:00:00', ETD: '2027-01-01' }
  const trip = { ID: 2, ATA: undefined, ETD: '2027-01-03' }
  const known = shownTime([stop, 'DateLeave', 'LoadingEnd', 'DateCome'], [trip, 'ATA', 'ETD'])
  expect(known).toEqual({ field: 'DateCome', date: stop.DateCome })
  expect(shownTime([stop, 'DateLeave'], [trip, 'ATA', 'ETD'])).toEqual({ field: 'ETD', date: trip.ETD })
  expect(shownTime([stop, 'LoadingEnd'])).toEqual({})
})
