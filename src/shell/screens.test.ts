/*
 * Collects the tags of screens, tabs and footers from all states, because screenOf() throws for a
 * tag without a component file.
 */
import { expect, test } from 'vitest'
import { states, type StateRecord } from '@/app/states'
import { screenOf } from './screens'

test('every state opens screens that are there', () => {
  const places = Object.values<StateRecord>(states).flatMap(({ screen, tabs = [], footer }) => [
    ...(screen ? [screen] : []),
    ...tabs.map(tab => tab.screen),
    ...(footer ? [footer.screen] : []),
  ])
  // Guards against an empty list passing unnoticed.
  expect(places.length).toBeGreaterThan(100)
  for (const tag of places) expect(screenOf(tag), tag).toBeTruthy()
})
