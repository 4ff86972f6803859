import { expect, test } from 'vitest'
import { completionTimes, startTimes } from './delivery-times'

const at = (text: string) => new Date(`2027-03-${text}:00`)
const plan = { ETD: at('10T07:00'), ETA: at('10T18:00') }
const line = (DateFromCome?: string, DateToLeave?: string) => ({
  DateFromCome: DateFromCome && at(DateFromCome).toISOString(),
  DateToLeave: DateToLeave && at(DateToLeave).toISOString(),
})
interface Case {
  plan?: Parameters<typeof startTimes>[0]
  lines?: ReturnType<typeof line>[]
  flags?: Parameters<typeof startTimes>[2]
  now?: string
  /** Departure and arrival. */
  sends: string[]
}
const day = [line('10T09:00', '10T15:00'), line('10T08:00', '10T17:00'), line()]
const startEnd = { IsStartEndNow: true }
const end = { IsEndNow: true }

test.each<[string, Case]>([
  ['as planned', { lines: [line()], sends: ['10T07:00', '10T18:00'] }],
  ['from the first pick-up to the last delivery', { lines: day, sends: ['10T08:00', '10T17:00'] }],
  ['left just now', { flags: startEnd, sends: ['10T12:00', '10T18:00'] }],
  ['arrived just now', { flags: end, sends: ['10T07:00', '10T12:00'] }],
  ['both now', { lines: day, flags: { ...startEnd, ...end }, sends: ['10T12:00', '10T12:00'] }],
  ['an arrival before the departure', { lines: [line('10T08:00', '09T17:00')], sends: ['10T08:00', '11T00:00'] }],
  ['a plan that has passed', { now: '11T09:00', flags: startEnd, sends: ['11T09:00', '12T00:00'] }],
  ['nothing planned', { plan: {}, sends: ['10T12:00', '10T12:00'] }],
])('a trip is started: %s', (_, { plan: own = plan, lines = [], flags = {}, now = '10T12:00', sends }) => {
  const [ATD, ATA] = sends.map(at)
  expect(startTimes(own, lines, flags, at(now))).toEqual({ ATD, ATA })
})

test.each<[string, Case]>([
  ['as planned', { lines: [line()], sends: ['10T07:00', '10T18:00'] }],
  ['from the first pick-up to the last delivery', { lines: day, sends: ['10T08:00', '10T17:00'] }],
  ['before its last delivery was planned', { now: '10T16:00', sends: ['10T07:00', '10T16:00'] }],
  ['before it was to begin', { now: '10T06:00', sends: ['10T06:00', '10T06:00'] }],
  ['arrived just now', { flags: startEnd, sends: ['10T07:00', '10T20:00'] }],
  ['within its last day', { lines: day, flags: end, sends: ['10T00:00', '10T20:00'] }],
  ['a moment after midnight', { now: '11T00:10', flags: end, sends: ['10T00:00', '11T00:10'] }],
  [
    'an arrival before the departure',
    { now: '12T09:00', lines: [line('10T08:00', '09T17:00')], sends: ['10T08:00', '11T00:00'] },
  ],
  ['the same on that day', { lines: [line('10T08:00', '09T17:00')], sends: ['10T08:00', '10T20:00'] }],
])('a trip is completed: %s', (_, { lines = [], flags = {}, now = '10T20:00', sends }) => {
  const [ATD, ATA] = sends.map(at)
  expect(completionTimes(plan, lines, flags, at(now))).toEqual({ ATD, ATA })
})
