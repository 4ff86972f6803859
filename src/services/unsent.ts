import { layers } from './dialogs/layers'
import { reloadState, top, type Visit } from './navigation'

/** Screens in which something has been typed, picked or photographed that the server has not taken yet. */
const filled = new WeakSet<Visit>()

/** The user has put something into the screen in sight. What goes into a popup is at stake only while it is open. */
export function keepScreen() {
  if (top.value && !layers.length) filled.add(top.value)
}
for (const event of ['input', 'change']) document.addEventListener(event, keepScreen, true)

/** The user's own popups, and requests under way. */
const work = () => layers.filter(layer => !layer.notice)
const hasPopup = () => work().some(({ kind }) => kind !== 'overlay')

/** The server has taken what the user had put in: what an open popup holds, else what the screen does. */
export const screenSent = () => top.value && !hasPopup() && filled.delete(top.value)

/** Whether a screen built anew, or another one, would take something away that only the user can bring again. */
export const holdsUnsent = () => hasPopup() || (!!top.value && filled.has(top.value))

/** For news from outside: starts the screen in sight afresh as soon as nothing on it can be lost. */
export async function refreshState() {
  const visit = top.value
  while (top.value === visit && work().length) await new Promise(resolve => setTimeout(resolve, 500))
  if (top.value === visit && !holdsUnsent()) reloadState()
}
