/*
 * Checks that `later` shares one load between taps, recovers after a failed load, and drops a task
 * once the driver has moved on.
 */
import { expect, test, vi } from 'vitest'
import { layers } from '@/services/dialogs/layers'
import { goState } from '@/services/navigation'
import { later } from './lazy-task'

test('a task opens once, however often it is tapped while its code is on its way', async () => {
  const open = vi.fn((stop: number) => stop)
  const load = vi.fn().mockRejectedValueOnce(new Error('cut')).mockResolvedValue({ open })
  const task = later<{ open: typeof open }, 'open'>(load, 'open')
  // Not awaited, because after a failed load this promise never settles.
  void task(1)
  const alert = await vi.waitUntil(() => layers.find(({ body }) => body))
  expect(alert.body).toContain('Không tải được một phần của ứng dụng.')
  alert.close()
  // The failure was not kept, so these taps load anew, and both get the result of one opening.
  expect(await Promise.all([task(2), task(2)])).toEqual([2, 2])
  expect(open).toHaveBeenCalledOnce()
  expect(await task(3)).toBe(3)
})

test('it does not open over the screen that the driver has gone to meanwhile', async () => {
  const open = vi.fn()
  const load = vi.fn(async () => ({ open }))
  void later<{ open: typeof open }, 'open'>(load, 'open')()
  goState('login')
  await load.mock.results[0].value
  // Lets the pending promise callbacks run first; otherwise the check could pass before `open` had
  // its chance.
  await new Promise(resolve => setTimeout(resolve))
  expect(open).not.toHaveBeenCalled()
})
