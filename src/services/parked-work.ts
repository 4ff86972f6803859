import { layers, type OpenLayer } from './dialogs/layers'
import { dropScreens, parkScreens, takeUpScreens } from './navigation'
import { session } from './session/session'
import { holdsUnsent, renewScreen } from './unsent'

/** The user whose screens wait behind the sign-in, with the popups that were open. */
let parked: { user: string; layers: OpenLayer[] } | undefined
const user = () => `${session.tenant} ${session.email}`

/** The session has expired while the user was working: typed texts and photos wait until he has signed in again. */
export function parkWork() {
  const open = layers.filter(({ notice, kind }) => !notice && kind === 'popup')
  if (!open.length && !holdsUnsent()) return
  parked = { user: user(), layers: open }
  parkScreens()
  layers.splice(0, layers.length, ...layers.filter(layer => !open.includes(layer)))
}

/** Answers whether the user goes on where he was. Somebody else finds nothing. */
export function takeUpWork(): boolean {
  const work = parked
  parked = undefined
  if (work?.user !== user()) {
    dropScreens()
    return false
  }
  takeUpScreens()
  layers.push(...work.layers)
  void renewScreen()
  return true
}
