/**
 * What happens to the user's session. Whatever runs beside the screens (position, push messages, analytics)
 * starts and stops with these, so that no road into or out of a session can forget one.
 */
export type SessionEvent = 'started' | 'ended'

const handlers: Record<SessionEvent, (() => void)[]> = { started: [], ended: [] }

export const onSession = (event: SessionEvent, handler: () => void) => void handlers[event].push(handler)
export const tellSession = (event: SessionEvent) => handlers[event].forEach(handler => handler())
