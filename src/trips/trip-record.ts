import { tripStatus, type DITOMaster, type DITOMasterRow } from '@/records/distribution'
import { apiService } from '@/services/api/api.service'
import { unrefused, whileLoading } from '@/services/api/read'
import { session } from '@/services/session/session'

/** Loads a delivery trip, for drivers and managers alike. For the trip that the phone runs see `running-trip.ts`. */

/** How a trip's record is read: a screen that reads it again in the background holds up nobody. */
export interface Reading {
  quiet?: boolean
}

export async function loadTrip(id: number, { quiet }: Reading = {}): Promise<DITOMaster | undefined> {
  const answer = apiService.call<DITOMaster | undefined>({ url: apiService.url.DOD.Distribution_Item, data: { id } })
  const found = await (quiet ? answer : whileLoading(answer))
  const trip = found && whole(found)
  // The board of the running trip begins with it.
  if (trip && trip.ID === (session.trip.item as { ID: number } | undefined)?.ID) session.loadedTrip = trip
  return trip
}

/** A trip as a server sent it: lists that it leaves out are empty. A refusal in its place rejects. */
export function whole<Trip extends DITOMasterRow>(trip: Trip): Trip {
  return { ...unrefused(trip), ListLocation: trip.ListLocation ?? [], ListGroupProduct: trip.ListGroupProduct ?? [] }
}

export const isComplete = ({ StatusOfDITOMasterID }: DITOMaster) => StatusOfDITOMasterID >= tripStatus.completed
