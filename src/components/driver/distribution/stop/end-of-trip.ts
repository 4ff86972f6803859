import type { DITOMaster } from '@/records/distribution'
import { isLastLocationIncomplete, isReturnStand } from '../../trip/stop/stop-facts'
import type { StopStep } from '../../trip/stop/stop-session'
import type { AtStop } from '../../trip/stop/stop-session'

/**
 * Where a trip ends: with its last stop (`lastStop`), there or at a stand as the driver chooses (`asks`), or always at
 * a stand (`stand`). With `none` the last stop is like any other.
 */
type TripEnd = 'lastStop' | 'asks' | 'stand' | 'none'

/** The settings for the end of a trip. Vendors' trips have their own. */
function switches(trip: DITOMaster) {
  return trip.IsVendorTrip
    ? {
        empty: trip.IsMobileTruckEmptyVendor,
        always: trip.IsMobileTruckEmptyVendorAlwaysReturnToStand,
        time: trip.MobileTruckEmptyVendor_TimeToShowPopupSelectStandID,
      }
    : {
        empty: trip.IsMobileTruckEmpty,
        always: trip.IsMobileTruckEmptyAlwaysReturnToStand,
        time: trip.MobileTruckEmpty_TimeToShowPopupSelectStandID,
      }
}

export function tripEnd(trip: DITOMaster): TripEnd {
  const { empty, always } = switches(trip)
  if (empty) return always ? 'stand' : 'asks'
  return always ? 'none' : 'lastStop'
}

/** The stand is chosen at the last arrival (2), at the last departure (below), or never. */
export function shouldShowStandSelection(session: AtStop, step: StopStep): boolean {
  const { trip } = session
  if (tripEnd(trip) !== 'stand' || isReturnStand(session) || !isLastLocationIncomplete(trip.ListLocation)) return false
  const { time } = switches(trip)
  return step === 'locationcome' ? time === 2 : step === 'locationleave' && (!time || time < 2)
}
