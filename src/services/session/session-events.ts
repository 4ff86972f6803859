/**
 * What happens to the user's session. Whatever runs beside the screens (position, push messages, analytics)
 * starts and stops with these, so that no road into or out of a session can forget one.
 */
type SessionEvent = 'started' | 'ended'

const handlers: Record<SessionEvent, (() => void)[]> = { started: [], ended: [] }

let latest: SessionEvent | undefined

export function onSession(event: SessionEvent, handler: () => void) {
  handlers[event].push(handler)
  // Whoever comes late hears of the session that is under way.
  if (event === 'started' && latest === 'started') handler()
}

/** "started" each time that the user's rights have been applied; "ended" also before a change of account. */
export function tellSession(event: SessionEvent) {
  latest = event
  handlers[event].forEach(handler => handler())
}
