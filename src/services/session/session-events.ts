/**
 * The beginning and the end of a user's session. All that runs beside the screens (position, push messages, analytics)
 * starts and stops with these events, so that no way to sign in or out can forget a part.
 */
type SessionEvent = 'started' | 'ended'

const handlers: Record<SessionEvent, (() => void)[]> = { started: [], ended: [] }

let latest: SessionEvent | undefined

export function onSession(event: SessionEvent, handler: () => void) {
  handlers[event].push(handler)
  // A handler that registers late is told of the present session at once.
  if (event === 'started' && latest === 'started') handler()
}

/**
 * Call it with 'started' each time that the user's rights have been applied, with 'ended' also before a change of
 * account.
 */
export function tellSession(event: SessionEvent) {
  latest = event
  handlers[event].forEach(handler => handler())
}
