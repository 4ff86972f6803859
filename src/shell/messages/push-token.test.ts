import { waitFor } from '@testing-library/dom'
import { expect, test, vi } from 'vitest'
import { openApp } from '../../../tests/open-app'
import { Refusal } from '../../../server/tenant'
import { intervalSendFCM, keepToken } from './push-token'
import { tellSession } from '@/services/session/session-events'

test('the server learns where to reach the user as soon as both are known, and once', async () => {
  const { tenant } = await openApp('KPI', { as: 'driver' })
  const registered = () => tenant.calls('App_ConnectFCM')
  tellSession('started')
  expect(registered()).toEqual([])
  keepToken('phone-1')
  await waitFor(() => expect(registered()).toEqual([{ fcm: 'phone-1' }]))
  // Home is opened again.
  tellSession('started')
  keepToken('phone-2')
  await waitFor(() => expect(registered()).toEqual([{ fcm: 'phone-1' }, { fcm: 'phone-2' }]))
  tellSession('ended')
  tellSession('started')
  await waitFor(() => expect(registered()).toHaveLength(3))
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
  await vi.advanceTimersByTimeAsync(30_000)
  expect(tries()).toBe(10)
  intervalSendFCM.startSendFCMToken()
  await vi.advanceTimersByTimeAsync(100)
  tellSession('ended')
  await vi.advanceTimersByTimeAsync(30_000)
  expect(tries()).toBe(11)
})
