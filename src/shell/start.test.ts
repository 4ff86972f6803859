/*
 * Plays sign-ins, session ends and cold starts against a test server to see what outlives each of
 * them. A restart empties the session in memory and runs start() again, so whatever comes back was
 * read from storage. The vault has to be open before the first sign-in, which here comes ahead of
 * start().
 */
import { screen, waitFor } from '@testing-library/dom'
import { afterEach, expect, test, vi } from 'vitest'
import { nextTick, type App } from 'vue'
import { Common, log } from '@/app/log'
import type { RightsReply } from '@/records/user'
import { apiService } from '@/services/api/api.service'
import { loginService } from '@/services/session/login.service'
import { emptySession, session } from '@/services/session/session'
import { endSession } from '@/services/session/session-end'
import { mgr } from '@/services/session/sign-in-client'
import { openVault } from '@/services/storage/vault'
import { followNone } from '@/components/driver/trip/running-trip'
import { startServer } from '../../tests/open-app'
import { start } from './start'

// Own app: a start adds handlers to the page that can't be taken off.
let app: App | undefined
afterEach(() => app?.unmount())

/** As after a restart: only the phone's storage is left. */
async function restart() {
  // Without this, values left in memory would pass for restored ones.
  emptySession()
  // The parts that start beside the screens a moment later are not wanted here.
  vi.useFakeTimers({ toFake: ['setTimeout'] })
  app = await start(document.body.appendChild(document.createElement('div')))
  vi.useRealTimers()
}

/**
 * The login alone doesn't fill in the user: the rights are fetched with the new session and handed
 * to setInfo().
 */
async function signIn(name: string) {
  await mgr.auth4.login(name, 'demo')
  loginService.setInfo(await apiService.call<RightsReply>({ url: apiService.url.DOD.App_GetAuthorization }))
}
/**
 * The order matches `driven` and `none` below: running, GPS code, plate, background.
 */
const vehicle = () => [session.trip.running, session.trip.gpscodemobile, session.trip.regNo, session.trip.inBackground]

test('a vehicle stays with its driver: after an expired session, another user and a restart in a dead spot', async () => {
  startServer()
  await openVault()
  await signIn('driver')
  const driven = [true, 'M51C688', '51C-688.91', true]
  const none = [false, undefined, undefined, false]
  apiService.setRunning({ gpscodemobile: 'M51C688', regNo: '51C-688.91' })
  apiService.setRunningItem({ IsMobileBackgroundGPS: true })
  log('of the driver')
  await endSession('expired')
  await signIn('driver')
  expect(vehicle()).toEqual(driven)
  await endSession('menu')
  await signIn('container')
  expect(vehicle()).toEqual(none)
  expect(Common.LogHistory).not.toContain('of the driver')
  await signIn('driver')
  expect(vehicle()).toEqual(driven)

  const server = globalThis.fetch
  // Rejects as fetch does without a network, so the vehicle has to come from the phone itself.
  vi.stubGlobal('fetch', () => Promise.reject(new TypeError('offline')))
  await restart()
  expect(vehicle()).toEqual(driven)
  vi.stubGlobal('fetch', server)

  // After some days the driver may have another vehicle.
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 4 * 24 * 3_600_000 })
  emptySession()
  await signIn('driver')
  expect(vehicle()).toEqual(none)
  vi.useRealTimers()
  apiService.setComplete()
  emptySession()
  await signIn('driver')
  expect(vehicle()).toEqual(none)
})

test('after a restart, a container trip goes on being followed though no delivery trip runs', async () => {
  startServer()
  await openVault()
  await signIn('everyone')
  apiService.setRunning({ gpscodemobile: 'M51C678' })
  apiService.setRunningItem({ ID: 9100, StatusOfCOTOMasterID: 2 })
  // Vue runs watchers on the next tick; those that react to the new trip must finish before
  // restart() empties the session.
  await nextTick()
  await restart()
  // The running item is a container trip, so the report that no delivery trip runs must not stop
  // it; the same report for `CO` does.
  followNone('DI')
  expect(session.trip).toMatchObject({ running: true, gpscodemobile: 'M51C678' })
  followNone('CO')
  expect(session.trip.running).toBe(false)
})

test('a session that has expired before the start takes its account off the remembered ones', async () => {
  const { sessions } = startServer()
  await openVault()
  await signIn('driver')
  loginService.setAccountInfo()
  // The server forgets the session while the phone still holds it, so start() takes the user for
  // signed in.
  sessions.clear()
  await restart()
  ;(await screen.findByRole('button', { name: 'OK' })).click()
  await waitFor(() => expect(loginService.accounts()).toEqual([]))
})
