/*
 * Checks the place, size and order of the crops for one portrait photo of 3024 by 4032.
 */
import { expect, test } from 'vitest'
import { cropsOf } from './crops'

test('the crops of a photo overlap, reach its edges, and begin in the middle', () => {
  const crops = cropsOf(3024, 4032)
  const large = crops.slice(0, 6)
  const small = crops.slice(6)
  // Two columns, three rows: a crop is 3024 / 2 * 1.5 = 2268 wide, which leaves 756 as the second
  // column's x.
  expect(large.map(({ x, y }) => [x, y])).toEqual([
    [0, 1008],
    [756, 1008],
    [0, 0],
    [756, 0],
    [0, 2016],
    [756, 2016],
  ])
  expect(large.every(({ width, height }) => width === 2268 && height === 2016)).toBe(true)
  // Here x moves by 756 and y by 840, so the pairs read as column and row.
  expect(small.map(({ x, y }) => [x / 756, y / 840])).toEqual([
    [1, 1],
    [1, 2],
    [0, 1],
    [2, 1],
    [0, 2],
    [2, 2],
    [1, 0],
    [1, 3],
    [0, 0],
    [2, 0],
    [0, 3],
    [2, 3],
  ])
  expect(small.every(({ x, y, width, height }) => x + width <= 3024 && y + height <= 4032)).toBe(true)
})
