import type { DITOMasterRow } from '@/records/distribution'
import { stored } from '@/services/storage/stored'

/** A trip in the list of the staff who track the post. */
export interface PostalTrip extends Partial<DITOMasterRow> {
  DITOMasterID: number
  /** Whether the vehicle is on its way to the next stop or has arrived there: an ID of `arrivals`. */
  LocationToStatusID?: number
}

/** The name of a trip: its route, and details that tell it from other trips on the same route. */
export const tripName = (trip: Partial<PostalTrip>) => ({
  route: trip.CATRoutingName || trip.Code || String(trip.DITOMasterID ?? trip.ID),
  details: [trip.Code, trip.VehicleRegNo, trip.DriverName1].filter(Boolean).join(' · '),
})

export const arrivals = [
  { ID: 1, Name: 'Đang đến', colour: '#48BA52' },
  { ID: 2, Name: 'Đã đến', colour: '#678BFB' },
]

const owner = 'posTrackingMasterListComponent'

/** The arrival status by which the list is filtered; 0 is no filter. */
export const storedArrival = () => stored(owner, 'LocationToStatusID', 0)
/** The row of the trip that was opened last. Its screen takes the heading from it until the trip is loaded. */
export const openedTrip = () => stored<PostalTrip | null>(owner, 'objMaster', null)
