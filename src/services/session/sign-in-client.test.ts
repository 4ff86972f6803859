/*
 * Moves a faked clock forward to check that use renews a session and that 4320 minutes without use
 * end it.
 */
import { expect, test, vi } from 'vitest'
import { startServer } from '../../../tests/open-app'
import { mgr } from './sign-in-client'
import { openVault } from '../storage/vault'

test('a session outlasts restarts while it is used, and runs out after three days without', async () => {
  vi.useFakeTimers({ toFake: ['Date'] })
  startServer()
  await openVault()
  await mgr.auth4.login('driver', 'demo')
  const hours = (count: number) => vi.setSystemTime(Date.now() + count * 3_600_000)
  // Each `restore()` here finds 1440 minutes unused and renews the session. Without renewal the
  // fourth would find 5760 and fail.
  for (let day = 0; day < 5; day++) {
    hours(24)
    expect(mgr.restore()).toBe(true)
  }
  hours(71)
  expect(mgr.restore()).toBe(true)
  hours(73)
  expect(mgr.restore()).toBe(false)
})
