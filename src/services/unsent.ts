import { onScopeDispose } from 'vue'
import { isAway } from '@/device/away'
import { layers } from './dialogs/layers'
import { reloadState, top, useVisit, type Visit } from './navigation'

/** What the screens in use would lose if they were built anew. */
const holders = new Map<() => unknown, Visit>()

/**
 * A screen says itself when it holds something that only the user can bring again: typed, chosen or photographed, and
 * not yet taken by the server. A search is nothing of that kind. What lies in a popup needs no word.
 */
export function useUnsent(holds: () => unknown) {
  holders.set(holds, useVisit())
  onScopeDispose(() => holders.delete(holds))
}

/** As `useUnsent`, for a flow that will go on with the screen in sight. Answers what ends it. */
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

/** How the screen, or a part of it, reads again what the server holds, without being built anew. A failure rejects. */
export function useRenewal(load: () => Promise<unknown>) {
  renewals.set(load, useVisit())
  onScopeDispose(() => renewals.delete(load))
}

/**
 * The screen may show what is no longer true: an answer was lost, or came when nobody waited for it. It reads the truth
 * as soon as the line allows, and takes nothing that was typed.
 */
export async function renewScreen() {
  const visit = top.value
  for (let wait = 1000; visit && top.value === visit; wait = Math.min(wait * 2, 30_000)) {
    try {
      return await Promise.all([...renewals].map(([load, of]) => of === visit && load()))
    } catch {
      await pause(wait)
    }
  }
}
