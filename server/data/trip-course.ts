import { stopStatus, tripStatus, type DITOLocation } from '../../src/records/distribution.ts'
import { makeYard, type Trip } from './distribution.ts'
import { stands } from './places.ts'

/** The driver is there. */
export const isOpen = ({ DITOLocationStatusID: status }: DITOLocation) =>
  status >= stopStatus.arrived && status <= stopStatus.loaded

/** The yard that the driver has chosen comes last. */
export function driveToYard({ ListLocation: stops }: Trip['record'], id?: number) {
  const yard = stands.find(stand => stand.id === id)
  if (yard)
    stops.push({ ...makeYard(yard, 666), ID: Math.max(...stops.map(({ ID }) => ID)) + 1, SortOrder: stops.length + 1 })
}

/** Where the driver has not been by now, he goes no more. */
export function complete({ trip }: { trip: Trip }) {
  for (const stop of trip.record.ListLocation)
    if (stop.DITOLocationStatusID !== stopStatus.left) stop.DITOLocationStatusID = stopStatus.cancelled
  trip.state = 'completed'
  trip.record.StatusOfDITOMasterID = tripStatus.completed
  trip.record.ATA = new Date().toISOString()
}
