/**
 * Beginning and end of the user's session. Everything that runs beside the screens (position, push messages, analytics)
 * starts and stops with these, so that no way into or out of a session can forget one.
 */
type SessionEvent = 'started' | 'ended'

const handlers: Record<SessionEvent, (() => void)[]> = { started: [], ended: [] }

let latest: SessionEvent | undefined

export function onSession(event: SessionEvent, handler: () => void) {
  handlers[event].push(handler)
  // A handler that registers late is told of the present session at once.
  if (event === 'started' && latest === 'started') handler()
}

/** "started" each time that the user's rights have been applied; "ended" also before a change of account. */
export function tellSession(event: SessionEvent) {
  latest = event
  handlers[event].forEach(handler => handler())
}
