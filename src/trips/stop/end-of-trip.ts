import type { DITOMaster } from '@/records/distribution'
import { isLastLocationIncomplete, isReturnStand } from './stop-facts'
import type { StopStep } from './stop-session'
import type { AtStop } from './stop-session'

/** How a trip ends: with its last stop, there by the driver's choice, always at a stand, or like at any other stop. */
type TripEnd = 'lastStop' | 'asks' | 'stand' | 'none'

/** Own and vendors' trips have their switches apart. */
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
