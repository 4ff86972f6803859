/*
 * Plays the server's side of the live connection by hand: `Line` replaces the browser's socket and
 * a stubbed `fetch` answers the HTTP steps. The single test follows one connection from before it
 * opens, through joining, to its loss and return. The steps build on each other, as the call
 * counter, the message position and the log carry over.
 */
import { expect, test, vi } from 'vitest'
import { Common } from '@/app/log'
import { startServer } from '../../../tests/open-app'
import { signalRHubProxy } from './hub'
import { mgr } from '../session/sign-in-client'
import { openVault } from '../storage/vault'

/** The server's end of each connection, the newest last. */
const lines: Line[] = []
/**
 * The handlers start as empty functions because the connection sets `onopen` only when it
 * reconnects. `close` calls `onclose` at once, so it also serves as a loss of the line.
 */
class Line {
  onopen = () => {}
  onclose = () => {}
  onmessage = (_: { data: string }) => {}
  sent: unknown[] = []
  constructor(readonly url: string) {
    lines.push(this)
  }
  tell = (frame: object) => this.onmessage({ data: JSON.stringify(frame) })
  send = (data: string) => void this.sent.push(JSON.parse(data))
  close = () => this.onclose()
}

test('the hub connects, joins, finds its way back, and keeps the authorisation out of the log', async () => {
  startServer()
  await openVault()
  await mgr.auth4.login('driver', 'demo')
  const { Domain, HeaderKey } = mgr.getUser()!
  const asked: URL[] = []
  vi.stubGlobal('WebSocket', Line)
  vi.stubGlobal('fetch', async (address: string) => {
    asked.push(new URL(address))
    // One reply serves both steps, since `start` needs only the status 200. The token holds `+`
    // and `/` to show that it survives the address.
    return Response.json({ ConnectionToken: 'a+b/c', DisconnectTimeout: 30 })
  })
  // Empties the log while reading it, so each check sees only what came since the last.
  const logged = () => Common.LogHistory.splice(0)
  logged()

  signalRHubProxy.loadInit(1)
  expect(logged()).toEqual(['The hub is not connected'])

  // Can't be awaited yet: it resolves only after the frame with `S` that the test sends below.
  const start = signalRHubProxy.loadHub()
  await vi.waitFor(() => expect(lines).toHaveLength(1))
  lines[0].tell({ C: 'd-1', S: 1, M: [] })
  await start
  expect(asked.map(({ pathname }) => pathname.split('/signalr')[1])).toEqual(['/negotiate', '/start'])
  expect(Object.fromEntries(new URL(lines[0].url).searchParams)).toMatchObject({
    d: Domain,
    k: HeaderKey,
    connectionToken: 'a+b/c',
    connectionData: '[{"name":"clientHub"}]',
  })
  expect(lines[0].url).toMatch(/^ws/)
  await expect(signalRHubProxy.loadHub()).rejects.toThrow('The hub is connected')

  signalRHubProxy.loadInit(1)
  expect(lines[0].sent).toEqual([{ H: 'clientHub', M: 'mobilejoin', A: [1], I: 0 }])
  lines[0].tell({ C: 'd-2', M: [{ H: 'clientHub', M: 'newTrip', A: [] }] })
  // The second socket is created within this very call, so `lines[1]` exists without waiting.
  lines[0].close()
  signalRHubProxy.loadInit(1)
  expect(Common.LogHistory.at(-1)).toBe('The hub is reconnecting')
  expect(new URL(lines[1].url).searchParams.get('messageId')).toBe('d-2')
  // A reconnection counts as open with the socket itself and needs no `S` frame.
  lines[1].onopen()
  await vi.waitFor(() => expect(Common.LogHistory.at(-1)).toBe('signalRHub reconnected: '))
  const log = logged()
  expect(log).toContain('signalRHub start: connected')
  expect(log).toContain('signalRHub received: newTrip')
  expect(log.join()).not.toContain(HeaderKey)
})
