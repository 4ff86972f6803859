import { expect, test, vi } from 'vitest'
import { later } from './lazy-task'

test('a task opens once, however often it is tapped while its code is on its way', async () => {
  const open = vi.fn((stop: number) => stop)
  const load = vi.fn().mockRejectedValueOnce(new Error('cut')).mockResolvedValue({ open })
  const task = later<{ open: typeof open }, 'open'>(load, 'open')
  await expect(task(1)).rejects.toThrow('cut')
  expect(await Promise.all([task(2), task(2)])).toEqual([2, 2])
  expect(open).toHaveBeenCalledOnce()
  expect(await task(3)).toBe(3)
})
