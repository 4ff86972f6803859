import type { DITOLocation, DITOMaster } from '@/records/distribution'
import type { DITOGroupProduct } from '@/records/goods-lines'
import type { ServerReply } from '@/records/reply'
import { changedIn } from '@/trips/made'
import { loadTrip } from '@/trips/trip-record'
import { inOrder } from './stop-now'
import type { AtStop } from './stop-session'

/** A stop as the server has it now. Without `stop` it is no longer on the trip. */
export interface StopNow {
  trip: DITOMaster
  stop?: DITOLocation
  lines: DITOGroupProduct[]
}

interface ChangeAtStop<Part> {
  part: (now: StopNow) => Part
  isMade: (now: Part, before: Part) => unknown
  reply?: (now: StopNow) => ServerReply
}

/** A search for `find` of `once`, for a post that changes a stop: see `changedIn`. */
export function changedAtStop<Part>(session: AtStop, { part, isMade, reply }: ChangeAtStop<Part>) {
  const { trip, stop, lines, profile } = session
  const stopIn = (now: DITOMaster): StopNow => ({ trip: now, lines: [], ...profile.at(now, stop.ID) })
  return changedIn({
    load: () => loadTrip(trip.ID),
    part: now => part(inOrder(stopIn(now))),
    before: part(inOrder({ trip, stop, lines })),
    isMade,
    reply: reply && (now => reply(stopIn(now))),
  })
}
