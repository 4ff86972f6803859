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
 * The body of a post that the driver makes for what he sees at a stop. The office may have changed that since: if `part`
 * of the newest record differs, nothing goes out, and he is told. Then he sees it, and may go on. A `part` that answers
 * undefined is gone, and nothing can be posted about it. `what`: whose status has changed.
 */
export function ifAsSeen<Kind extends StopKind>(
  session: AtStop<Kind>,
  part: (now: AtStop<Kind>) => unknown,
  fields: object,
  what = 'điểm',
  seen = session,
): Making {
  const before = JSON.stringify(part(seen))
  const load = stopNow(session, part)
  return ifOffered(async () => {
    const now = JSON.stringify(await load())
    return !!now && now === before && fields
  }, what)
}

/** The same for a step that is no longer on offer after such a change, however often he taps in the open form. */
export const ifStill: typeof ifAsSeen = (session, part, fields, what) =>
  ifAsSeen(session, part, fields, what, session.shown ?? session)
