/*
 * Checks that lines of a list are matched by likeness when the field that names them is not
 * unique. Every case passes `Kind` as that field, and both tyres have the same one, so the
 * remaining fields must decide. `followLine` is tried with a list that is replaced after the call,
 * `takeOver` with three versions of a list.
 */
import { expect, test } from 'vitest'
import { followLine, takeOver } from './take-over'

interface Line {
  Kind: number
  ID?: number
  Km?: number
  Place?: string
}
const [left, right, rope]: Line[] = [
  { ID: 1, Kind: 5, Place: 'trái' },
  { ID: 2, Kind: 5, Place: 'phải' },
  { ID: 3, Kind: 6 },
]

/** The driver enters kilometres for the right one of two tyres, and the page reads its lines again meanwhile. */
test.each<[string, Line[], Line[] | undefined]>([
  ['nobody has changed anything', [left, right], [left, { ...right, Km: 9 }]],
  ['a line has been added before it', [rope, left, right], [rope, left, { ...right, Km: 9 }]],
  ['the other tyre has been removed', [right], [{ ...right, Km: 9 }]],
  ['the line itself has been corrected', [left, { ...right, Place: 'sau' }], [left, { ...right, Place: 'sau', Km: 9 }]],
  ['it has been removed', [rope], undefined],
])('a line is found again: %s', (_, now, changed) => {
  let lines = [left, right]
  const linesWith = followLine(lines[1], () => lines, 'Kind')
  // New objects, as after another read, so the line can't be found by identity.
  lines = now.map(line => ({ ...line }))
  expect(linesWith({ ...right, Km: 9 })).toEqual(changed)
  expect(linesWith()).toEqual(now.filter(({ ID }) => ID !== right.ID))
})

test('entries for a tyre that has been removed do not go to the other one', () => {
  let lines = [left, right]
  const linesWith = followLine(lines[0], () => lines, 'Kind')
  lines = [{ ...right, Km: 3 }]
  // The remaining line agrees with `right` in three fields and with `left` only in `Kind`, so
  // `right` claims it and `left` finds none.
  expect(linesWith({ ...left, Km: 9 })).toBeUndefined()
  expect(linesWith()).toEqual(lines)
})

test.each<[string, Line[], Line[], Line[]]>([
  ['the driver removes the first', [right], [left, right], [right]],
  ['the driver removes the first, the office adds a rope', [right], [left, right, rope], [right, rope]],
  [
    'the office removes the first, the driver corrects the second',
    [left, { ...right, Km: 9 }],
    [right],
    [{ ...right, Km: 9 }],
  ],
  [
    'the driver’s new one has arrived',
    [left, right, { Kind: 5, Km: 9 }],
    [left, right, { ID: 4, Kind: 5, Km: 9 }],
    [left, right, { ID: 4, Kind: 5, Km: 9 }],
  ],
])('of two tyres the right one stays: %s', (_, mine, now, together) => {
  // `takeOver` changes lines in place, and `left` and `right` serve the other cases too, hence the
  // copies.
  const held = { lines: mine.map(line => ({ ...line })) }
  takeOver(held, { lines: [left, right] }, { lines: now }, 'Kind')
  expect(held).toEqual({ lines: together })
})
