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
  lines = now.map(line => ({ ...line }))
  expect(linesWith({ ...right, Km: 9 })).toEqual(changed)
  expect(linesWith()).toEqual(now.filter(({ ID }) => ID !== right.ID))
})

test('whoever removes the first of two tyres keeps the second one', () => {
  const held = { lines: [right] }
  takeOver(held, { lines: [left, right] }, { lines: [left, right] }, 'Kind')
  expect(held).toEqual({ lines: [right] })
})
