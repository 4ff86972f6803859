import { tripStatus, type ContainerMasterRow, type COTOMaster } from '@/records/container'
import { apiService } from '@/services/api/api.service'
import { unrefused, whileLoading } from '@/services/api/read'
import type { Reading } from '../trip-record'

/** Loads a container trip, for drivers and managers alike. */

export async function loadContainerTrip(id: number, { quiet }: Reading = {}): Promise<COTOMaster | undefined> {
  const answer = apiService.call<COTOMaster | undefined>({ url: apiService.url.DOD.Container_Item, data: { id } })
  const trip = await (quiet ? answer : whileLoading(answer))
  return trip && { ...wholeContainerTrip(trip), ListGroupProduct: trip.ListGroupProduct ?? [] }
}

/** Adds empty lists where the server has sent none. Throws if the server has answered with a refusal. */
export const wholeContainerTrip = <Trip extends Pick<ContainerMasterRow, 'ListLocation' | 'ListContainer'>>(
  trip: Trip,
): Trip => ({ ...unrefused(trip), ListLocation: trip.ListLocation ?? [], ListContainer: trip.ListContainer ?? [] })

export const isContainerTripComplete = ({ StatusOfCOTOMasterID }: COTOMaster) =>
  StatusOfCOTOMasterID >= tripStatus.completed
