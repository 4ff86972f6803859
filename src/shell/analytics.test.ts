/*
 * Checks the names under which screens are reported and the moment from which reporting runs, with
 * the PostHog client replaced by spies. The second test is one sequence: a session without the
 * switch starts nothing, the next one with it starts the client, and only then does a screen
 * change reach `capture`. The client and the last screen name are module state of the code under
 * test, so the steps can't be reordered.
 */
import { waitFor } from '@testing-library/dom'
import { expect, test, vi } from 'vitest'
import { goState } from '@/services/navigation'
import { tellSession } from '@/services/session/session-events'
import { settingService } from '@/services/session/setting.service'
import { openApp } from '../../tests/open-app'
import { installAnalytics, nameAddress, screenNameOf } from './analytics'
import { states, type StateName } from '@/app/states'

/**
 * Hoisted, because `vi.mock` is moved above the imports and its factory needs these spies.
 */
const client = vi.hoisted(() => ({ register: vi.fn(), identify: vi.fn(), reset: vi.fn(), capture: vi.fn() }))
const init = vi.hoisted(() => vi.fn(() => client))
vi.mock('posthog-js/dist/module.no-external', () => ({ posthog: { init } }))

test('of all states, 128 report their title and the others their name', () => {
  const names = Object.keys(states) as StateName[]
  // The second condition also counts a state whose title happens to equal its name.
  expect(names.filter(name => screenNameOf(name) !== name || states[name].title === name)).toHaveLength(128)
  expect([screenNameOf('main'), screenNameOf('notification'), screenNameOf('login')]).toEqual([
    'DOD',
    'notification',
    'login',
  ])
})

test('screens are reported from the moment that a tenant switches it on', async () => {
  await openApp('KPI', { as: 'driver' })
  installAnalytics()
  settingService.data.PostHogApiKey = 'key'
  tellSession('started')
  goState('schedule')
  // `init` would be reached only after asynchronous steps, so the check that it was not called has
  // to wait.
  await new Promise(resolve => setTimeout(resolve, 50))
  expect(init).not.toHaveBeenCalled()

  settingService.data.IsPostHogEnabled = true
  tellSession('started')
  await waitFor(() =>
    expect(client.identify).toHaveBeenCalledWith(
      '101',
      expect.objectContaining({ name: 'Nguyễn Văn Tâm', username: 'driver' }),
    ),
  )
  expect(init).toHaveBeenCalledWith(
    'key',
    expect.objectContaining({
      autocapture: true,
      capture_pageview: false,
      disable_session_recording: true,
      mask_all_text: true,
      mask_all_element_attributes: true,
    }),
  )
  expect(client.register).toHaveBeenCalledWith(
    expect.objectContaining({ app: 'plx-dod-mobile', tenant: 'mekong.example' }),
  )
  // The move to `schedule` came before there was a client; it was dropped, not queued.
  expect(client.capture).not.toHaveBeenCalled()

  goState('driverFuelRequestDetail', { id: 57 })
  await waitFor(() =>
    expect(client.capture).toHaveBeenCalledWith('$screen', { $screen_name: 'Thông tin đổ dầu', params: { id: '57' } }),
  )
  // The name put before the route is that of the screen reported last, so this relies on the step
  // above.
  const event = {
    uuid: '1',
    event: '$autocapture',
    properties: { $current_url: 'https://localhost/#/driver-fuel-request-detail/57/~' },
  }
  expect(nameAddress(event)!.properties).toEqual({
    $pathname: '/driver-fuel-request-detail/57/~',
    $current_url: 'Thông tin đổ dầu /driver-fuel-request-detail/57/~',
  })
  tellSession('ended')
  expect(client.reset).toHaveBeenCalled()
})
