import { stopStatus, tripStatus, type DITOLocation } from '../../src/records/distribution.ts'
import { makeYard, type Trip } from './distribution.ts'
import { stands } from './places.ts'
import { addResults } from './trip-results.ts'

/** Whether the driver stands at this stop. */
export const isOpen = ({ DITOLocationStatusID: status }: DITOLocation) =>
  status >= stopStatus.arrived && status <= stopStatus.loaded

/** Whether the driver has still to visit or to leave a stop. */
export const hasStopsAhead = ({ record }: Trip) =>
  record.ListLocation.some(stop => stop.DITOLocationStatusID === stopStatus.planned || isOpen(stop))

/** Adds the yard that the driver has chosen as the last stop. */
export function driveToYard({ ListLocation: stops }: Trip['record'], id?: number) {
  const yard = stands.find(stand => stand.id === id)
  if (yard)
    stops.push({
      ...makeYard(yard, 666),
      ID: Math.max(...stops.map(({ ID }) => ID)) + 1,
      SortOrder: stops.length + 1,
      DateComeEstimate: new Date(Date.now() + 3_600_000).toISOString(),
    })
}

/** Ends a trip. The stops that its driver has not left are cancelled. */
export function complete({ trip }: { trip: Trip }) {
  for (const stop of trip.record.ListLocation)
    if (stop.DITOLocationStatusID !== stopStatus.left) stop.DITOLocationStatusID = stopStatus.cancelled
  trip.state = 'completed'
  trip.record.StatusOfDITOMasterID = tripStatus.completed
  trip.record.ATA = new Date().toISOString()
  addResults(trip)
}
