/*
 * Checks that lines of one product can be edited as a single merged line and then split back into
 * the original lines. The merged line is changed in place, as a form would do, and only afterwards
 * are the parts asked for, so they reflect what was entered.
 */
import { expect, test } from 'vitest'
import { byProduct, isShort } from './by-product'
import type { Line } from '../../../trip/goods/columns'
import { mergeLines } from '@/flows/quantities/merge-lines'

/**
 * The returned quantity is derived: 10 carried and 6 delivered give 4.
 */
const line = (ID: number, QuantityTranfer: number, QuantityBBGN: number, more: Partial<Line> = {}) =>
  ({
    ID,
    ProductID: 1,
    QuantityPlan: QuantityTranfer,
    QuantityTranfer,
    QuantityBBGN,
    QuantityReturn: QuantityTranfer - QuantityBBGN,
    ...more,
  }) as Line

/** The lines after the driver has filled in the merged one: carried, delivered, returned. */
function shared(lines: Line[], entered: Partial<Line>) {
  const { shown, parted } = mergeLines(lines, byProduct)
  Object.assign(shown[0], entered)
  return parted().map(({ ID, QuantityTranfer, QuantityBBGN, QuantityReturn }) => [
    ID,
    QuantityTranfer,
    QuantityBBGN,
    QuantityReturn,
  ])
}

const full = [line(1, 10, 10), line(2, 5, 5)]

// Delivered goods fill the lines in order: 12 gives 10 to the first and 2 to the second. A surplus
// goes to the first, so 17 becomes 12 and 5. Untouched lines keep their own 6 and 5. The decimals
// are compared exactly, so a rounding residue would fail.
test.each<[string, Line[], Partial<Line>, number[][]]>([
  [
    'all was delivered',
    full,
    {},
    [
      [1, 10, 10, 0],
      [2, 5, 5, 0],
    ],
  ],
  [
    'some is missing',
    full,
    { QuantityBBGN: 12, QuantityReturn: 3 },
    [
      [1, 10, 10, 0],
      [2, 5, 2, 3],
    ],
  ],
  [
    'nothing was delivered',
    full,
    { QuantityBBGN: 0 },
    [
      [1, 10, 0, 0],
      [2, 5, 0, 0],
    ],
  ],
  [
    'more was delivered than carried',
    full,
    { QuantityBBGN: 17 },
    [
      [1, 10, 12, 0],
      [2, 5, 5, 0],
    ],
  ],
  [
    'nobody changed what the lines said',
    [line(1, 10, 6), line(2, 5, 5)],
    {},
    [
      [1, 10, 6, 4],
      [2, 5, 5, 0],
    ],
  ],
  [
    'there are decimals',
    [line(1, 0.1, 0.1), line(2, 0.2, 0.2), line(3, 0.3, 0.3)],
    { QuantityBBGN: 0.5, QuantityReturn: 0.1 },
    [
      [1, 0.1, 0.1, 0],
      [2, 0.2, 0.2, 0],
      [3, 0.3, 0.2, 0.1],
    ],
  ],
])('the lines of one product share what was entered: %s', (_, lines, entered, expected) => {
  expect(shared(lines, entered)).toEqual(expected)
})

test('a merged line that was delivered in full leaves none short; a reason reaches all of them', () => {
  const lines = [line(1, 10, 4), line(2, 5, 5, { ReasonDeliveryID: 8 }), line(3, 7, 7, { ProductID: 2 })]
  const { shown, parted } = mergeLines(lines, byProduct)
  expect(shown.map(({ QuantityTranfer, QuantityBBGN }) => [QuantityTranfer, QuantityBBGN])).toEqual([
    [15, 9],
    [7, 7],
  ])
  Object.assign(shown[0], { QuantityBBGN: 15, ReasonDeliveryID: 3 })
  const parts = parted()
  expect(parts.map(({ ID }) => ID)).toEqual([1, 3, 2])
  expect(parts.some(isShort)).toBe(false)
  expect(parts.map(({ ReasonDeliveryID }) => ReasonDeliveryID)).toEqual([3, undefined, 3])
  // The input lines must not be changed by the editing.
  expect(lines[0].QuantityBBGN).toBe(4)
})
