import type { DITOLocation } from '../../src/records/distribution.ts'
import type { Trip } from '../data/distribution.ts'
import { refuse, stopStatus, type Asked, type Rules } from './rules.ts'

export type Sorted = { ListLocation?: Pick<DITOLocation, 'ID'>[] }

/** Puts stops into the order in which they are named. They share the places that they had: all other stops keep theirs. */
export function putInOrder({ record }: Trip, { ListLocation: named = [] }: Sorted) {
  const moved = named.flatMap(({ ID }) => record.ListLocation.find(stop => stop.ID === ID) ?? [])
  const places = moved.map(({ SortOrder }) => SortOrder).sort((a, b) => a - b)
  moved.forEach((stop, i) => (stop.SortOrder = places[i]))
  record.ListLocation.sort((a, b) => a.SortOrder - b.SortOrder)
}

/** The order in which a running trip visits its stops. */
export const order: Rules = {
  sortLocation: ({ trip, action }: Asked<Sorted>) => {
    const reached = trip.record.ListLocation.find(
      stop => stop.DITOLocationStatusID !== stopStatus.planned && action.ListLocation?.some(({ ID }) => ID === stop.ID),
    )
    if (reached) return refuse(`Điểm ${reached.LocationName} không còn sắp xếp được.`)
    putInOrder(trip, action)
  },
}
