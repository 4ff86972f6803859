import type { Making } from '@/services/api/write'
import { ifOffered } from '@/trips/if-offered'
import type { AtStop, StopKind } from './stop-session'

/**
 * Makes a loader for a fact about a stop as the server has it now, such as its goods. To be used before a post that
 * would otherwise undo the office's changes, or confirm them unseen. The loader answers undefined if the stop is gone,
 * and rejects if the trip does not load. For a whole delivery trip see `tripNow`.
 */
export const stopNow =
  <Kind extends StopKind, Fact>(session: AtStop<Kind>, factOf: (now: AtStop<Kind>) => Fact) =>
  async (): Promise<Fact | undefined> => {
    const { trip, stop, profile } = session
    const now = await profile.load(trip.ID)
    const found = now && profile.at(now, stop.ID)
    return found?.stop && factOf({ ...session, trip: now, ...found } as AtStop<Kind>)
  }

/**
 * The body of a post that the driver makes for what he sees at a stop. The office may have changed that since: if
 * `isOffered` is not true of the newest record, nothing goes out, and he is told. `what`: whose status has changed.
 */
export const ifStill = <Kind extends StopKind>(
  session: AtStop<Kind>,
  isOffered: (now: AtStop<Kind>) => unknown,
  fields: object,
  what = 'điểm',
): Making => ifOffered(async () => !!(await stopNow(session, isOffered)()) && fields, what)

/**
 * The same, if all that the post depends on is one part of the record: that has to be as it is now. A `part` that
 * answers undefined is gone, and nothing can be posted about it.
 */
export function ifAsSeen<Kind extends StopKind>(
  session: AtStop<Kind>,
  part: (now: AtStop<Kind>) => unknown,
  fields: object,
  what?: string,
): Making {
  const seen = JSON.stringify(part(session))
  return ifStill(session, now => !!seen && JSON.stringify(part(now)) === seen, fields, what)
}
