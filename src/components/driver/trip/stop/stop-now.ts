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
