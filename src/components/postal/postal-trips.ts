import type { DITOMasterRow } from '@/records/distribution'
import { stored } from '@/services/storage/stored'

/** A trip as those who follow the post see it in their list. */
export interface PostalTrip extends Partial<DITOMasterRow> {
  DITOMasterID: number
  /** How the vehicle stands to the stop that comes next: see `arrivals`. */
  LocationToStatusID?: number
}

/** Which trip it is: its route, and below it what tells it from others on the same one. */
export const tripName = ({ CATRoutingName, Code, VehicleRegNo, DriverName1 }: Partial<DITOMasterRow>) => ({
  route: CATRoutingName || Code,
  details: [Code, VehicleRegNo, DriverName1].filter(Boolean).join(' · '),
})

export const arrivals = [
  { ID: 1, Name: 'Đang đến', colour: '#48BA52' },
  { ID: 2, Name: 'Đã đến', colour: '#678BFB' },
]

const owner = 'posTrackingMasterListComponent'

/** The arrival that the list is narrowed to; 0 is none. */
export const storedArrival = () => stored(owner, 'LocationToStatusID', 0)
/** The trip that was opened last: its screen can say which one it is before the trip itself is there. */
export const openedTrip = () => stored<PostalTrip | null>(owner, 'objMaster', null)
