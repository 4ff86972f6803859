import { layers, type OpenLayer } from './dialogs/layers'
import { dropScreens, parkScreens, reloadState, takeUpScreens } from './navigation'
import { session } from './session/session'
import { holdsUnsent, renewScreen } from './unsent'

/** The user whose session expired while he was working, and the popups that he had open. */
let parked: { user: string; layers: OpenLayer[] } | undefined
const user = () => `${session.tenant} ${session.email}`

/** Keeps the user's screens and popups when his session expires, so that he can go on after signing in again. */
export function parkWork() {
  const open = layers.filter(({ notice, kind }) => !notice && kind === 'popup')
  if (!open.length && !holdsUnsent()) return
  parked = { user: user(), layers: open }
  parkScreens()
  layers.splice(0, layers.length, ...layers.filter(layer => !open.includes(layer)))
}

/** Brings the kept screens and popups back, if the same user has signed in. Answers whether it did. */
export function takeUpWork(): boolean {
  const work = parked
  parked = undefined
  if (work?.user !== user()) {
    dropScreens()
    return false
  }
  takeUpScreens()
  layers.push(...work.layers)
  // A screen that was only loading would stay half empty.
  if (holdsUnsent()) void renewScreen()
  else reloadState()
  return true
}
