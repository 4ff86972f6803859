/*
 * Fills the shared log past both of its limits and checks what is left.
 */
import { expect, test } from 'vitest'
import { Common } from './log'

test('the log keeps the latest, and never grows beyond its size', () => {
  // Each text is over 100,000 letters long and there are 1000 of them, so both the cut per entry
  // and the removal of the oldest come into play. At most 300 entries of 1000 letters can remain,
  // which gives the bound of 300,000 below.
  for (let i = 0; i < 1000; i++) Common.Log(`${i} ${'x'.repeat(100_000)}`)
  // The number stands at the front of the text, so it survives the cut and shows that the newest
  // entry was kept.
  expect(Common.LogHistory.at(-1)).toMatch(/^999 /)
  expect(Common.LogHistory.join('').length).toBeLessThanOrEqual(300_000)
})
