import { tripStatus, type DITOMaster, type DITOMasterRow } from '@/records/distribution'
import { apiService } from '@/services/api/api.service'
import { attempt, unrefused, whileLoading } from '@/services/api/read'

/** Loads a delivery trip, for drivers and managers alike. For the trip that the phone runs see `running-trip.ts`. */

export interface Reading {
  /** For a load in the background: no overlay holds up the user. */
  quiet?: boolean
}

export async function loadTrip(id: number, { quiet }: Reading = {}): Promise<DITOMaster | undefined> {
  const answer = apiService.call<DITOMaster | undefined>({ url: apiService.url.DOD.Distribution_Item, data: { id } })
  const found = await (quiet ? answer : whileLoading(answer))
  return found && whole(found)
}

/**
 * Loads a trip again, since others change it too. Undefined: it did not load, and the user has been told, or has gone
 * elsewhere. For a fact about one stop see `stopNow`.
 */
export const tripNow = (trip: DITOMaster) => attempt(loadTrip(trip.ID).then(found => found ?? trip))

/** Adds empty lists where the server has sent none. Throws if the server has answered with a refusal. */
export function whole<Trip extends DITOMasterRow>(trip: Trip): Trip {
  return { ...unrefused(trip), ListLocation: trip.ListLocation ?? [], ListGroupProduct: trip.ListGroupProduct ?? [] }
}

export const isComplete = ({ StatusOfDITOMasterID }: DITOMaster) => StatusOfDITOMasterID >= tripStatus.completed
