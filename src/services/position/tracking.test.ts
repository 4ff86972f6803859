/*
 * Checks when following starts and stops with the session on Android, through the real app with a
 * mocked phone position. Searches are counted by the calls of `position.now`, which come from the
 * loop's timer, from the start of tracking and from each return to the app.
 */
import { screen } from '@testing-library/dom'
import { expect, test, vi } from 'vitest'
import { platform } from '@/device/platform'
import { position } from '@/device/position'
import { apiService } from '../api/api.service'
import { goState } from '../navigation'
import { endSession } from '../session/session-end'
import { openApp } from '../../../tests/open-app'
import { installTracking } from './tracking'

// `installTracking` flushes the queue at once, which would otherwise open the position store.
vi.mock('./position-queue', () => ({ flushBackgroundPositions: vi.fn() }))
// Once for the whole file: handlers are only ever added, so a second call would start tracking
// twice per session.
installTracking()

test('on Android the position is followed once the user has agreed, until the session ends', async () => {
  vi.spyOn(platform, 'name').mockReturnValue('android')
  vi.spyOn(position, 'allowed').mockResolvedValue(false)
  const ask = vi.spyOn(position, 'ask').mockResolvedValue(true)
  const now = vi.spyOn(position, 'now').mockResolvedValue({ Lat: 10, Lng: 106 })
  const { user } = await openApp('main', { as: 'dispatcher' })
  await screen.findByText('Truy cập thông tin vị trí của bạn')
  // Closing the popup is no consent, but the question may come again.
  await user.click(screen.getByRole('button', { name: 'Đóng' }))
  goState('main')
  const agree = await screen.findByRole('button', { name: 'Đồng ý' })
  expect([ask.mock.calls, now.mock.calls]).toEqual([[], []])

  // Before the consent, so that the loop's interval is created on the fake clock. `setTimeout`
  // stays real.
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] })
  agree.click()
  await vi.waitFor(() => expect(apiService.getGPS()).toMatchObject({ Lat: 10, Lng: 106 }))
  vi.advanceTimersByTime(15_000)
  // One search came from the start, one from the first tick.
  expect(now).toHaveBeenCalledTimes(2)
  const comeBack = () => document.dispatchEvent(new Event('visibilitychange'))
  comeBack()
  expect(now).toHaveBeenCalledTimes(3)
  await endSession('noRights')
  vi.advanceTimersByTime(60_000)
  // The timer is gone, and without a user a return asks for no position either.
  comeBack()
  expect(now).toHaveBeenCalledTimes(3)
})

test('with the location services off nobody is asked, and the search goes on until they are on', async () => {
  vi.spyOn(platform, 'name').mockReturnValue('android')
  vi.spyOn(position, 'allowed').mockRejectedValue({ code: 'OS-PLUG-GLOC-0007' })
  const now = vi.spyOn(position, 'now').mockRejectedValue({ code: 'OS-PLUG-GLOC-0007' })
  await openApp('main', { as: 'dispatcher' })
  // Once a search has begun, `mayFollow` is past the point where it would have opened the popup.
  await vi.waitFor(() => expect(now).toHaveBeenCalled())
  expect(screen.queryByText('Truy cập thông tin vị trí của bạn')).toBeNull()
  await endSession('noRights')
})
