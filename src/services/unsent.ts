import { onScopeDispose } from 'vue'
import { isAway } from '@/device/away'
import { layers } from './dialogs/layers'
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

/** Whether the user would lose something if the screen in sight were restarted or left now. */
export const holdsUnsent = () =>
  work().length > 0 || isAway() || [...holders].some(([holds, visit]) => visit === top.value && holds())

/**
 * Restarts the screen in sight after news from outside. It waits for open popups and requests, and does nothing if the
 * screen holds unsent entries.
 */
export async function refreshState() {
  const visit = top.value
  while (top.value === visit && (work().length || isAway())) await pause(500)
  if (top.value === visit && !holdsUnsent()) reloadState()
}

const pause = (milliseconds: number) => new Promise(resolve => setTimeout(resolve, milliseconds))

const renewals = new Map<() => Promise<unknown>, Visit>()

/**
 * Registers how the screen, or a part of it, loads its records again without a restart. `load` rejects if it fails. It
 * must not change anything on the server: an accepted change makes `renewScreen` load once more.
 */
export function useRenewal(load: () => Promise<unknown>) {
  renewals.set(load, useVisit())
  onScopeDispose(() => renewals.delete(load))
}

/** How many changes the server has accepted. */
let changes = 0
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
      await Promise.all([...renewals].map(([load, owner]) => owner === visit && unseen(load)))
      if (changes === before) return
    } catch {
      await pause(wait)
    }
  }
}
