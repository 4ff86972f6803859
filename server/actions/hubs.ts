/*
 * Puts yards into a trip's list of stops, either in place of planned deliveries or as an extra
 * stop, and takes added ones out again. Both ways of adding go through addYard, which inserts at
 * an index and renumbers the stops.
 */
import type { DITOLocation } from '../../src/records/distribution.ts'
import type { Trip } from '../data/distribution.ts'
import { placeFields, stands } from '../data/places.ts'
import { atStop, refuse, stopKind, stopStatus, type Asked, type AtStop, type Outcome, type Rules } from './rules.ts'

function addYard(
  { ListLocation: stops }: Trip['record'],
  place: number,
  id?: number,
  fields?: Partial<DITOLocation>,
): Outcome {
  const yard = stands.find(stand => stand.id === id)
  if (!yard) return refuse('Bãi xe không tồn tại.')
  // The ID is one above the trip's highest. SortOrder 0 holds until the renumbering below, and the
  // caller's fields come last so that they win.
  stops.splice(place, 0, {
    ID: Math.max(...stops.map(({ ID }) => ID)) + 1,
    ...placeFields(yard),
    LocationType: stopKind.hub,
    SortOrder: 0,
    DITOLocationStatusID: stopStatus.planned,
    ...fields,
  })
  stops.forEach((stop, i) => (stop.SortOrder = i + 1))
}

/** Yards where goods are set down on the way. */
export const hubs: Rules = {
  dropHub: ({ trip: { record }, action: { StandID, ListID = [] } }: Asked<{ StandID?: number }>) => {
    const dropped = record.ListLocation.filter(
      stop => stop.DITOLocationStatusID === stopStatus.planned && ListID.includes(stop.LocationID),
    )
    if (!dropped.length) return refuse('Các điểm giao đã được thao tác.')
    // The index is taken while the dropped stops are still listed, so the yard lands where the
    // first of them stood. An unknown yard refuses before any stop is lost.
    const refused = addYard(record, record.ListLocation.indexOf(dropped[0]), StandID)
    if (refused) return refused
    // Another vehicle takes the goods on from there.
    record.ListLocation = record.ListLocation.filter(stop => !dropped.includes(stop))
  },
  addHub: atStop(({ stop, trip: { record }, action }: AtStop<{ HubID?: number }>) =>
    addYard(record, record.ListLocation.indexOf(stop) + 1, action.HubID, {
      CreatedFrom: 3,
      DateComeEstimate: stop.DateLeaveEstimate,
    }),
  ),
  removeHub: atStop(({ stop, trip: { record } }) => {
    // addHub sets this mark, so stops without it cannot be removed here.
    if (stop.CreatedFrom !== 3) return refuse('Chỉ xóa được bãi đã thêm.')
    record.ListLocation.splice(record.ListLocation.indexOf(stop), 1)
  }),
}
