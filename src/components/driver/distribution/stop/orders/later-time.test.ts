/*
 * Checks the rules for putting off an order: which times are refused, when the order's last moment
 * applies, how often it may be put off and when the dispatcher has to be asked. The clock stands
 * still at 14:00 on 5 January 2027, and the small builders below derive their times from that day,
 * so each expected value follows from it.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { DITOMaster } from '@/records/distribution'
import type { DITOGroupProduct } from '@/records/goods-lines'
import type { SysSetting } from '@/records/settings'
import type { AtStop } from '../../../trip/stop/stop-session'
import { asksWhereTo, firstTime, isPutOffTooOften, lastMoment, timeOf, timeRefusal } from './later-time'
import type { LaterWay, OrderCard } from '../../../trip/orders/order-work'
import { ordersOf } from '../../../trip/orders/stop-orders'

// Months count from 0, so this is January.
beforeEach(() => void vi.useFakeTimers({ now: new Date(2027, 0, 5, 14, 0) }))
afterEach(() => void vi.useRealTimers())

/**
 * The hour given here stands for the server's clock and only shapes the proposed time; the refusal
 * is still judged by the faked clock.
 */
const at = (way: LaterWay, hour = 14, minute = 0) => ({ way, ...timeOf(way, new Date(2027, 0, 5, hour, minute)) })
/**
 * Keeps the hours 8 to 22 and replaces only the day. Its 15:00 must have no effect, since the
 * hours come from `from` and `to`.
 */
const inDays = (days: number) => ({ ...at('true'), day: new Date(2027, 0, 5 + days, 15) })
const order = (line: Partial<DITOGroupProduct> = {}) =>
  ordersOf([{ ID: 1, OrderID: 1, ...line } as DITOGroupProduct])[0]
const session = (settings: SysSetting, trip: Partial<DITOMaster> = {}) => ({ settings, trip, stop: {} }) as AtStop

const past = 'Vui lòng chọn khoảng thời gian hẹn giao sau thời điểm hiện tại.'
const tooLate = 'Không thể thực hiện hẹn giao do quá thời gian quy định. Vui lòng thực hiện các xác nhận khác.'

test('the time of a way goes by the server’s clock, and has to lie ahead', () => {
  // Half an hour after 21:29 is 21:59, just before the end at 22:00. From 21:30 the start would
  // equal the end, which is refused.
  expect(timeRefusal(at('false', 21, 29))).toBeUndefined()
  expect(timeRefusal(at('false', 21, 30))).toBe(tooLate)
  expect(timeRefusal(at('true'))).toBeUndefined()
  // Today at 8:00 is already over at 14:00, so this refusal comes before the one about the day.
  expect(timeRefusal(inDays(0))).toBe(past)
  // At 7:00 the start at 8:00 lies ahead, so the check for another day is reached.
  vi.setSystemTime(new Date(2027, 0, 5, 7))
  expect(timeRefusal(inDays(0))).toBe('Vui lòng hẹn giao khác ngày.')
  // A moment later the first time of a card lies in the past.
  expect(timeRefusal({ ...firstTime(), way: 'false', from: new Date(2027, 0, 5, 6, 59) })).toBe(past)
})

test('an order has a last moment, to the minute', () => {
  // The 30 seconds have to be dropped, or the comparison with 22:00 would not be to the minute.
  const until = (minute: number) => order({ DateRescheduleMax: new Date(2027, 0, 6, 21, minute, 30).toISOString() })
  expect(lastMoment(until(59), at('true'))).toEqual(new Date(2027, 0, 6, 21, 59))
  // An end at exactly the last moment is still allowed.
  expect(
    lastMoment(order({ DateRescheduleMax: new Date(2027, 0, 6, 22, 0, 30).toISOString() }), at('true')),
  ).toBeUndefined()
  // The limit of 21:00 is passed here too, but it does not count for a delivery on the same day.
  expect(lastMoment(until(0), at('false'))).toBeUndefined()
})

test('an order is put off as often as the office allows', () => {
  const isOver = (RescheduleCount: number, MobileMaximumRedelivery?: number) =>
    isPutOffTooOften({ RescheduleCount }, MobileMaximumRedelivery)
  // Reaching the limit is enough, as 3 of 3 shows. A limit of 0 means none, just like a missing
  // one.
  expect([isOver(3, 3), isOver(2, 3), isOver(0, 3), isOver(9, 0), isOver(9)]).toEqual([
    true,
    false,
    false,
    false,
    false,
  ])
})

const keeps = { IsMobileTruckAllowRedeliveryKeepInVehicle: true }

// The three results are for one, two and three days ahead. With `NumDayRedeliveryToStock` 2 the
// last day that asks is 7 January; without it, 6 January.
test.each<[string, SysSetting, Partial<DITOGroupProduct>, Partial<DITOMaster>, boolean[]]>([
  ['goods may stay on the vehicle until tomorrow', keeps, {}, {}, [true, false, false]],
  ['the trip says for how many days', keeps, {}, { NumDayRedeliveryToStock: 2 }, [true, true, false]],
  ['nothing stays on the vehicle', {}, {}, { NumDayRedeliveryToStock: 2 }, [false, false, false]],
  ['that was decided once', keeps, { StatusKeepInVehicleConfirmID: 3 }, {}, [false, false, false]],
  ['goods come from a hub', keeps, { LocationFromIsHub: true }, {}, [false, false, false]],
  [
    'a limit for putting off overrules that',
    { MobileMaximumRedelivery: 3 },
    { LocationFromIsHub: true },
    {},
    [true, false, false],
  ],
])('whether the dispatcher says where goods go: %s', (_, settings, line, trip, expected) => {
  const asks = (days: number) => asksWhereTo(session(settings, trip), order(line), { later: inDays(days) } as OrderCard)
  expect([asks(1), asks(2), asks(3)]).toEqual(expected)
})
