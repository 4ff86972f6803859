/*
 * Gets a trip on the road and records its odometer. `startcheck` only reads and reports, while
 * `start` checks again for itself and then changes the trip, so it doesn't depend on an earlier
 * check. A reading stored by `inputkmstart` is what lifts the refusal for a missing start value.
 */
import type { DITOMaster } from '../../src/records/distribution.ts'
import { putInOrder, type Sorted } from './order.ts'
import { now, refuse, run, type Asked, type Rules } from './rules.ts'

/**
 * A stored 0 counts as no reading, in line with `inputkmstart`, which refuses 0.
 */
const wantsReading = ({ IsMobileConstraintKM, KMStart }: DITOMaster) => !!IsMobileConstraintKM && !KMStart

/**
 * Names just the fields that the readings touch, so that records of different trip types fit.
 */
interface Reading<Fields> {
  trip: { record: { KMStart?: number | null; KMEnd?: number | null } }
  action: { ActionType: string } & Fields
}
/** Readings of the odometer, for delivery and container trips. */
export const odometer = {
  inputkmstart({ trip, action: { KMStart } }: Reading<{ KMStart?: number }>) {
    if (!KMStart) return refuse('Số KM không hợp lệ.')
    trip.record.KMStart = KMStart
  },
  inputkmend({ trip, action: { KMEnd } }: Reading<{ KMEnd?: number }>) {
    // The end must be strictly greater: after a start of 1200, 1200 is refused and 1201 accepted.
    // Without a start value the comparison is with 0.
    if (!KMEnd || KMEnd <= (trip.record.KMStart ?? 0)) return refuse('Số KM kết thúc phải lớn hơn số KM bắt đầu.')
    trip.record.KMEnd = KMEnd
  },
}

/** The start of a trip, and its odometer. */
export const start: Rules = {
  /** Says what speaks against a start, so that the app can ask the driver. Only `start` refuses it for good. */
  startcheck: ({ trip: { record, lacks }, trips }) => {
    const earlier = trips.find(other => other.state === 'accepted' && other.record.ETD! < record.ETD!)
    if (record.IsMobileWarningStart && earlier) return refuse(earlier.record.Code)
    if (record.IsMobileTruckAllowDriverSortLocation_StartTrip && wantsReading(record))
      return refuse('Vui lòng nhập số KM bắt đầu.', 'KMStart')
    if (lacks === 'stock')
      return refuse(`<b>${record.ListLocation[0].LocationName}</b> không đủ tồn cho chuyến này.`, 'LackOfInventory')
  },
  start: ({ tenant, trip, action, trips }: Asked<Sorted & { StandID?: number }>) => {
    if (trip.lacks === 'stand' && !action.StandID && !trip.standID)
      return refuse('Vui lòng chọn bãi xe bắt đầu.', 'ConstraintStationStart')
    if (wantsReading(trip.record)) return refuse('Vui lòng nhập số KM bắt đầu.', 'KMStart')
    // `run` already sets the trip running when it succeeds, so the checks that can refuse come
    // before it. The stand, order and departure time are written after it, so a refusal leaves
    // them untouched.
    const refused = run({ tenant, trip, trips })
    if (refused) return refused
    // A stand chosen earlier stays when the action names none.
    trip.standID = action.StandID || trip.standID
    putInOrder(trip, action)
    trip.record.ATD = now()
  },
  ...odometer,
}
