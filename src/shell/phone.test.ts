/*
 * Drives pressBack() and resume() directly, with the app events mocked, and reads the outcome from
 * the top of the navigation. Back presses work down from a popup through the screens to exitApp(),
 * which as a mock leaves the app standing for further presses. The last test checks the body
 * classes that follow from the navigation mode.
 */
import { waitFor } from '@testing-library/dom'
import { beforeEach, expect, test, vi } from 'vitest'
import { exitApp } from '@/device/app-events'
import { away } from '@/device/away'
import { setNavigationBar, setNavigationBarMode } from '@/device/navigation-bar'
import { dialogService } from '@/services/dialogs/dialog.service'
import { goState, top } from '@/services/navigation'
import { session } from '@/services/session/session'
import { openApp } from '../../tests/open-app'
import { pressBack } from './phone'
import { resume } from './resume'

// Vitest hoists this above the imports, so phone.ts and resume.ts receive the stubs too.
vi.mock('@/device/app-events', () => ({ exitApp: vi.fn(), onBackKey: vi.fn(), onReturn: vi.fn() }))
// `void` matters: mockClear() returns the mock, and Vitest would call a function returned from
// beforeEach as cleanup.
beforeEach(() => void vi.mocked(exitApp).mockClear())

test('the back key closes what lies on top, then goes back, and leaves the app from the first screen', async () => {
  await openApp('KPI', { as: 'driver' })
  goState('schedule')
  const popup = dialogService.popup({ title: 'x' })
  pressBack()
  await popup.closed
  expect(top.value?.state).toBe('schedule')
  pressBack()
  await waitFor(() => expect(top.value?.state).toBe('KPI'))
  expect(exitApp).not.toHaveBeenCalled()
  pressBack()
  expect(exitApp).toHaveBeenCalledTimes(1)
  // Now a screen lies behind, yet `main` counts as a first screen by its name.
  goState('main')
  pressBack()
  expect(exitApp).toHaveBeenCalledTimes(2)
})

test('the back key takes the way back of a screen that has one of its own', async () => {
  await openApp('KPI', { as: 'driver' })
  goState('schedule')
  const visit = top.value!
  // Removes itself when used, so the second press goes back normally.
  visit.ownBack = () => (visit.ownBack = undefined)
  pressBack()
  expect([top.value, visit.ownBack]).toEqual([visit, undefined])
  pressBack()
  await waitFor(() => expect(top.value?.state).toBe('KPI'))
})

test('back in front, a customer finds the screen afresh, but not after a photo', async () => {
  vi.useFakeTimers({ shouldAdvanceTime: true })
  const { tenant } = await openApp('check_Trip', { as: 'customer' })
  session.customer = false
  const visit = top.value
  resume()
  expect(top.value).toBe(visit)
  session.customer = true
  resume()
  const fresh = top.value
  expect(fresh).not.toBe(visit)
  await vi.advanceTimersByTimeAsync(700)
  expect(tenant.calls('Mobile_Driver_NotiCheck')).toHaveLength(2)

  // away() has already ended here, and the next return must still count as one from a photo.
  await away(async () => {})
  resume()
  expect(top.value).toBe(fresh)
})

test.each([
  ['three-button', true],
  [1, true],
  ['1', true],
  ['gesture', false],
  ['0', false],
  [undefined, false],
  ['anything', true],
])('the page leaves room for the buttons of the system in the mode %j: %j', (mode, buttons) => {
  // Starts from the opposite setting, so the expected class can come only from the mode.
  setNavigationBar(!buttons)
  setNavigationBarMode(mode)
  expect([...document.body.classList]).toEqual([
    'platform-android',
    buttons ? 'has-navigation-bar' : 'is-gesture-navigation',
  ])
})
