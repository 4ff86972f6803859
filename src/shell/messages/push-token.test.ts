/*
 * Counts the `App_ConnectFCM` requests that reach the tenant server while tokens arrive and
 * sessions start and end. The tests tell the session events themselves through `tellSession`, so
 * they decide the order in which token, user and answers come together.
 */
import { waitFor } from '@testing-library/dom'
import { expect, test, vi } from 'vitest'
import { openApp } from '../../../tests/open-app'
import { Refusal } from '../../../server/tenant'
import { intervalSendFCM, keepToken } from './push-token'
import { tellSession } from '@/services/session/session-events'
import { mgr } from '@/services/session/sign-in-client'
import { pause } from '@/services/unsent'

test('the server learns where to reach the user as soon as both are known, and once', async () => {
  const { tenant } = await openApp('KPI', { as: 'driver' })
  const registered = () => tenant.calls('App_ConnectFCM')
  tellSession('started')
  // A user without a token is not enough: `register` returns before it sends anything.
  expect(registered()).toEqual([])
  keepToken('phone-1')
  await waitFor(() => expect(registered()).toEqual([{ fcm: 'phone-1' }]))
  // Home is opened again.
  tellSession('started')
  keepToken('phone-2')
  await waitFor(() => expect(registered()).toEqual([{ fcm: 'phone-1' }, { fcm: 'phone-2' }]))
  // The end of the session clears `registered`, so the same token is sent a third time at the next
  // start.
  tellSession('ended')
  tellSession('started')
  await waitFor(() => expect(registered()).toHaveLength(3))
})

test('a registration whose answer comes after a change of account makes nobody register twice', async () => {
  const { tenant } = await openApp('KPI', { as: 'driver' })
  const answers: (() => void)[] = []
  // Each request stays open until the test calls its entry in `answers`, so the first can be
  // answered after the second was sent.
  tenant.answer('App_ConnectFCM', () => new Promise<void>(answer => answers.push(answer)))
  keepToken('phone-1')
  await waitFor(() => expect(answers).toHaveLength(1))
  tellSession('ended')
  await mgr.auth4.login('dispatcher', 'demo')
  tellSession('started')
  await waitFor(() => expect(answers).toHaveLength(2))
  answers[0]()
  await pause(20)
  // Home is opened again.
  tellSession('started')
  await pause(20)
  expect(answers).toHaveLength(2)
})

test('a failed registration is tried again each second, ten times in all, and not after the session', async () => {
  vi.useFakeTimers({ shouldAdvanceTime: true })
  const { tenant } = await openApp('KPI', { as: 'driver' })
  const tries = () => tenant.calls('App_ConnectFCM').length
  vi.spyOn(console, 'error').mockImplementation(() => {})
  tenant.answer('App_ConnectFCM', () => {
    throw new Refusal(500, {})
  })
  keepToken('phone-1')
  // Ten tries a second apart take about ten seconds; the rest of the time shows that no eleventh
  // follows.
  await vi.advanceTimersByTimeAsync(30_000)
  expect(tries()).toBe(10)
  intervalSendFCM.startSendFCMToken()
  await vi.advanceTimersByTimeAsync(100)
  // The new run has made one try and is waiting for its next. Ending the session raises `runs`, so
  // it stops after that wait and the total stays at 10 + 1 = 11.
  tellSession('ended')
  await vi.advanceTimersByTimeAsync(30_000)
  expect(tries()).toBe(11)
})
