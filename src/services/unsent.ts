import { onScopeDispose } from 'vue'
import { isAway } from '@/device/away'
import { layers, unawaited } from './dialogs/layers'
import { unseen } from './dialogs/loading.service'
import { reloadState, top, useVisit, type Visit } from './navigation'

/** Functions that tell whether a restart would lose entries of the user, each with its screen. */
const holders = new Map<() => unknown, Visit>()

/**
 * A screen reports entries that a restart would lose: typed, chosen or photographed, and not yet accepted by the
 * server. A search does not count. Popups need no report.
 */
export function useUnsent(holds: () => unknown) {
  holders.set(holds, useVisit())
  onScopeDispose(() => holders.delete(holds))
}

/** Like `useUnsent`, for a flow that still needs the present screen. Call the function that it answers to end that. */
export function keepScreen(): () => void {
  const holds = () => true
  if (top.value) holders.set(holds, top.value)
  return () => void holders.delete(holds)
}

/** The popups that the user has opened himself, and the overlay of a request under way. */
const work = () => layers.filter(layer => !layer.notice)

/** Whether unsent entries stand on the screen in sight itself. */
export const holdsEntries = () => [...holders].some(([holds, visit]) => visit === top.value && holds())

/** Whether the user would lose something if the screen in sight were restarted or left now. */
export const holdsUnsent = () => work().length > 0 || isAway() || holdsEntries()

/**
 * Restarts the screen in sight after news from outside. It waits for open popups and requests, and does nothing if the
 * screen holds unsent entries.
 */
export async function refreshState() {
  const visit = top.value
  while (top.value === visit && (work().length || isAway())) await pause(500)
  // A sign-in that starts anew would send the same password again.
  if (top.value === visit && visit?.state !== 'login' && !holdsUnsent()) reloadState()
}

export const pause = (milliseconds: number) => new Promise(resolve => setTimeout(resolve, milliseconds))

/** Whether a form or a question lies over the screen: the user sees nothing new there. */
export const isCovered = () => layers.some(({ kind, notice, informs }) => kind !== 'overlay' && !notice && !informs)

/** A way to read a screen's records again, and from when the records are that the user sees. */
interface Renewal {
  visit: Visit
  load: () => Promise<unknown>
  readAt: number
}
const renewals = new Set<Renewal>()
const inSight = () => [...renewals].filter(({ visit }) => visit === top.value)

/**
 * Registers how the screen, or a part of it, loads its records again without a restart. `load` rejects if it fails. It
 * must not change anything on the server: an accepted change makes `renewScreen` load once more. Call the function that
 * this one answers wherever the screen loads them: then a step whose answer was lost is known to be seen.
 */
export function useRenewal<Result>(load: () => Promise<Result>): () => Promise<Result> {
  const renewal = { visit: useVisit(), load: read, readAt: 0 }
  async function read() {
    const since = Date.now()
    const result = await load()
    if (!isCovered()) renewal.readAt = since
    return result
  }
  renewals.add(renewal)
  onScopeDispose(() => renewals.delete(renewal))
  return read
}

/** Whether the user has seen the screen's records as they were at that time, or later. */
export const isReadSince = (time: number) =>
  (top.value?.openedAt ?? 0) > time || (inSight().length > 0 && inSight().every(({ readAt }) => readAt >= time))

/** Reads the records of the screen in sight again, at once. Answers true; rejects if one of them did not load. */
export async function readScreen(): Promise<true> {
  if (inSight().length) await Promise.all(inSight().map(({ load }) => load()))
  else reloadState()
  return true
}

/** Whether the screen may not show yet what the user has sent from a popup that he has closed before the answer came. */
export const lacksOwnChange = () =>
  (inSight().length > 0 && !isReadSince(unawaited.answeredAt)) ||
  [...unawaited.popups].some(({ visit }) => visit === top.value)

/** How many changes the server has accepted. */
export let changes = 0
/** Call it after an accepted change: records that are being read just then may not have it yet. */
export const ageRecords = () => void changes++

/**
 * Loads the records of the screen in sight again, when they may be out of date: an answer was lost, or came after the
 * user had left. It tries until it succeeds, in the background: the user can go on typing, and typed entries stay.
 */
export async function renewScreen() {
  const visit = top.value
  for (let wait = 1000; visit && top.value === visit; wait = Math.min(wait * 2, 30_000)) {
    const before = changes
    try {
      await Promise.all(inSight().map(({ load }) => unseen(load)))
      if (changes === before) return
    } catch {
      await pause(wait)
    }
  }
}
