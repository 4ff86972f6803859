/*
 * Checks which date a trip shows in a list under the tenant's settings, and which stops remain on
 * a closed card.
 */
import { expect, test } from 'vitest'
import { rowDate, shortStops } from './trip-list-row'

const [ETD, ETA, ATA] = ['2027-01-01T08:00:00', '2027-01-01T12:00:00', '2027-01-01T12:40:00']

test.each([
  [{}, ATA, ATA],
  [{}, null, ETD],
  [{ IsShowMasterETDMasterETA: true }, ATA, ETD],
  [{ IsShowMasterETDMasterETA: true, IsTolveg: true }, ATA, ETA],
])('the date of a row: %j, arrived %s', (tenant, arrived, date) =>
  expect(rowDate({ ETD, ETA, ATA: arrived }, tenant)).toBe(date),
)

// Kind 1 is a pick-up and 2 a delivery. Two stops stay in their order; from three on the pick-up
// comes first, so 2, 1, 2, 1 gives places 1 and 0.
test.each<[(number | string)[] | null, number[]]>([
  [null, []],
  [
    [2, 1],
    [0, 1],
  ],
  [
    [2, 1, 2, 1],
    [1, 0],
  ],
  [[2, 2, 2], [0]],
  // Some servers write the kinds as text.
  [
    ['2', '1', '2'],
    [1, 0],
  ],
])('of the stops %j a closed card shows %j', (kinds, shown) => {
  const stops = kinds?.map((TypeOfLocationID, place) => ({ TypeOfLocationID: TypeOfLocationID as number, place }))
  expect(shortStops(stops).map(({ place }) => place)).toEqual(shown)
})
