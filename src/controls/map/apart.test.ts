/*
 * Checks that crowded marker heads end up more than 30 pixels apart, and that heads with enough
 * room, or fixed ones, are left where they were.
 */
import { expect, test } from 'vitest'
import { apart, type Head } from './apart'

/**
 * `apart` answers offsets, so each is added to its marker's place before the pairs are measured.
 */
const nearest = (heads: Head[]) => {
  const places = apart(heads).map(([x, y], i) => [heads[i].place[0] + x, heads[i].place[1] + y])
  return Math.min(...places.flatMap(([x, y], i) => places.slice(i + 1).map(([u, v]) => Math.hypot(u - x, v - y))))
}
const pin = (x: number, y: number): Head => ({ place: [x, y], height: 29 })
const disc = (x: number, y: number): Head => ({ place: [x, y], height: 0 })

test.each<[string, Head[]]>([
  ['two pins side by side', [pin(0, 0), pin(14, 4)]],
  ['two pins on one place', [pin(0, 0), pin(0, 0)]],
  ['three numbers in a row', [disc(0, 0), disc(20, 5), disc(42, 0)]],
  ['pins around the vehicle', [{ ...disc(10, -20), fixed: true }, pin(0, 0), pin(24, 2)]],
])('%s can all be read', (_, heads) => expect(nearest(heads)).toBeGreaterThan(30))

test('markers that have room stay upright, and the vehicle stays on its place', () => {
  // At 60 pixels the heads are beyond the 36 at which they would be pushed.
  expect(apart([pin(0, 0), pin(60, 0)])).toEqual([
    [0, -29],
    [0, -29],
  ])
  // A disc's offset starts as minus its height, which is -0, and `toEqual` tells that from 0.
  expect(apart([{ ...disc(0, 0), fixed: true }, disc(3, 0)])[0]).toEqual([0, -0])
})
