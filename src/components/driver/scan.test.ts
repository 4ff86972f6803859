/*
 * Drives the scan screen with faked timers: tapping the start button puts the focus into the field
 * 700 ms later, keystrokes gather there until 300 ms pass without one, and ending the test at once
 * cancels the focus that is still due.
 */
import { screen } from '@testing-library/dom'
import { expect, test, vi } from 'vitest'
import { openApp } from '../../../tests/open-app'

test('what a scanner types is one code until it pauses, and goes nowhere else', async () => {
  const { user } = await openApp('scan_component', { as: 'driver' })
  const start = await screen.findByRole('button', { name: 'Sử dụng' })
  const field = document.querySelector<HTMLInputElement>('.ringscanner')!
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  await user.click(start)
  await vi.advanceTimersByTimeAsync(699)
  expect(document.activeElement).not.toBe(field)
  await vi.advanceTimersByTimeAsync(1)
  expect(document.activeElement).toBe(field)
  await user.keyboard('893')
  await vi.advanceTimersByTimeAsync(299)
  // At 299 ms the pause is not over, so 85 joins 893, and the 300 ms begin again.
  await user.keyboard('85')
  expect(field.value).toBe('89385')
  await vi.advanceTimersByTimeAsync(300)
  expect(field.value).toBe('')

  // A user who stops the test at once must not get the focus back into the field.
  await user.click(start)
  await user.click(screen.getByRole('button', { name: 'Kết thúc' }))
  await vi.advanceTimersByTimeAsync(1000)
  expect(document.activeElement).toBe(start)
})
