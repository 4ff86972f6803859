import type { DITOLocation, DITOMaster } from '@/records/distribution'
import type { DITOGroupProduct } from '@/records/goods-lines'
import type { ServerReply } from '@/records/reply'
import { inTrip } from '@/trips/made'
import type { AtStop } from './stop-session'

/** A stop as the server has it now. Without `stop` it is no longer on the trip. */
export interface StopNow {
  trip: DITOMaster
  stop?: DITOLocation
  lines: DITOGroupProduct[]
}

export function atStop(
  { trip, stop, profile }: AtStop,
  shows: (now: StopNow) => unknown,
  reply?: (now: StopNow) => ServerReply,
) {
  const stopOf = (now: DITOMaster): StopNow => ({ trip: now, lines: [], ...profile.at(now, stop.ID) })
  return inTrip(trip, now => shows(stopOf(now)), reply && (now => reply(stopOf(now))))
}
