/*
 * Checks which lateness warnings reach the driver, and in which second. Each case plans stops
 * around a faked clock, reports a step, and then samples the visible toast once a second, so both
 * texts and their order in time are compared.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { DITOLocation } from '@/records/distribution'
import { loading, toast } from '@/services/dialogs/toast'
import { warnOfTiming } from './postal-timing'

beforeEach(() => void vi.useFakeTimers())
// The toast outlives a test, so it is hidden here, while the clock is still the fake one.
afterEach(() => {
  loading.hide()
  vi.useRealTimers()
})

/** A stop that was planned so many minutes ago, or will be. */
const stop = (LocationName: string, SortOrder: number, minutesAgo: number) => {
  const planned = new Date(Date.now() - minutesAgo * 60_000).toISOString()
  return { LocationName, SortOrder, DateComeEstimate: planned, DateLeaveEstimate: planned } as DITOLocation
}

/** All that shows, each text with the second in which it appears. */
async function shown(seconds = 15) {
  const texts: [number, unknown][] = []
  // Sampling comes before the tick, so a warning due after 500 ms is first seen at second 1, and
  // one due after 6500 ms at second 7.
  for (let second = 0; second < seconds; second++) {
    const text = toast.value?.template
    if (text && texts.at(-1)?.[1] !== text) texts.push([second, text])
    await vi.advanceTimersByTimeAsync(1000)
  }
  return texts
}

// 31.5 minutes is cut to 31, not rounded. 25 minutes is within the tolerance and gives no text of
// its own, and a next stop that is 90 minutes early gives none either.
test.each([
  ['locationcome', -45, 0, [[1, 'Bạn đã đến bưu cục A sớm hơn dự kiến là 45 phút, đề nghị lưu ý']]],
  ['locationleave', 31.5, -5, [[1, 'Bạn đã rời bưu cục A trễ hơn dự kiến là 31 phút, đề nghị lưu ý']]],
  ['locationcome', 25, 40, [[7, 'Bạn sẽ đến bưu cục tiếp theo là B trễ hơn dự kiến trên 40 phút, đề nghị lưu ý']]],
  ['locationleave', -25, -90, []],
  ['locationloadingstart', 90, 90, []],
] as const)('%s, %d minutes off the plan', async (step, here, next, expected) => {
  const stops = [stop('A', 1, here), stop('B', 2, next)]
  warnOfTiming(stops, stops[0], step)
  expect(await shown()).toEqual(expected)
})

test('that the trip is complete is read before how late it was', async () => {
  const last = stop('A', 1, 60)
  warnOfTiming([last], last, 'locationleave')
  loading.show({ template: 'Đã hoàn thành chuyến !!!' })
  expect(await shown()).toEqual([
    [0, 'Đã hoàn thành chuyến !!!'],
    [2, expect.stringContaining('trễ hơn dự kiến là 60 phút')],
  ])
})
