import { onScopeDispose } from 'vue'
import { isAway } from '@/device/away'
import { layers } from './dialogs/layers'
import { unseen } from './dialogs/loading.service'
import { reloadState, top, useVisit, type Visit } from './navigation'

/** For each screen in use: whether a restart would lose entries of the user. */
const holders = new Map<() => unknown, Visit>()

/**
 * A screen reports entries that a restart would lose: typed, chosen or photographed, and not yet accepted by the
 * server. A search does not count. Popups need no report.
 */
export function useUnsent(holds: () => unknown) {
  holders.set(holds, useVisit())
  onScopeDispose(() => holders.delete(holds))
}

/** Like `useUnsent`, for a flow that will go on in the present screen. Call the answer to end it. */
export function keepScreen(): () => void {
  const holds = () => true
  if (top.value) holders.set(holds, top.value)
  return () => void holders.delete(holds)
}

/** The user's own popups, and requests under way. */
const work = () => layers.filter(layer => !layer.notice)

/** Whether a screen built anew, or another one, would take something away from the user. */
export const holdsUnsent = () =>
  work().length > 0 || isAway() || [...holders].some(([holds, visit]) => visit === top.value && holds())

/** For news from outside: starts the screen in sight afresh as soon as nothing on it can be lost. */
export async function refreshState() {
  const visit = top.value
  while (top.value === visit && (work().length || isAway())) await pause(500)
  if (top.value === visit && !holdsUnsent()) reloadState()
}

const pause = (milliseconds: number) => new Promise(resolve => setTimeout(resolve, milliseconds))

const renewals = new Map<() => Promise<unknown>, Visit>()

/** How the screen, or a part of it, loads its records again without a restart. A failure rejects. */
export function useRenewal(load: () => Promise<unknown>) {
  renewals.set(load, useVisit())
  onScopeDispose(() => renewals.delete(load))
}

/**
 * The screen may show old records: an answer was lost, or came after the user had left. They are loaded again as soon
 * as the line allows, in the background: typed entries stay, and nobody is kept from typing on.
 */
export async function renewScreen() {
  const visit = top.value
  for (let wait = 1000; visit && top.value === visit; wait = Math.min(wait * 2, 30_000)) {
    try {
      return await Promise.all([...renewals].map(([load, of]) => of === visit && unseen(load)))
    } catch {
      await pause(wait)
    }
  }
}
