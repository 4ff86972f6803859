/*
 * Checks how reported GPS positions become a line with arrows, and how the address that asks for
 * them is built. Small helpers write positions as thousandths of a degree north of one point, so a
 * case reads as a list of distances. Its expected line and arrows come from the same helpers.
 * Nothing is requested here.
 */
import { describe, expect, test } from 'vitest'
import { readTrack, trackAddress, type GpsPosition } from './track'

/** Positions on one meridian; a thousandth of a degree is 111 metres. */
const at = (...thousandths: number[]): GpsPosition[] => thousandths.map(north => ({ Lat: 10 + north / 1000, Lng: 106 }))
/**
 * The line holds pairs of latitude and longitude, whereas ends and arrows keep the position
 * objects that `at` makes.
 */
const line = (...thousandths: number[]) => at(...thousandths).map(({ Lat, Lng }) => [Lat, Lng])
const nowhere = { Lat: 0, Lng: 0 }
/**
 * The count is included: `upTo(21)` gives 22 positions, hence 21 hops.
 */
const upTo = (count: number) => Array.from({ length: count + 1 }, (_, i) => i)

describe('a recorded track', () => {
  // A line names its first position and the start of its first hop, then the end of each hop and
  // the last position, so places can repeat. With 0, 1, 1.1, 1.2, 2.2 the hops are 0 to 1 and 1 to
  // 2.2, and the line is 0, 0, 1, 2.2, 2.2. The way from -0.2 to 0 gets an arrow because it
  // follows ten hops and so has index 10.
  test.each([
    ['has no ends with one position', at(0), {}, [], []],
    [
      'keeps its ends when nothing moved 50 metres at once',
      at(0, 0.4, 0.8, 1.2),
      { first: at(0)[0], last: at(1.2)[0] },
      [],
      [],
    ],
    [
      'leaves out short steps and joins what lies between',
      at(0, 1, 1.1, 1.2, 2.2),
      { first: at(0)[0], last: at(2.2)[0] },
      line(0, 0, 1, 2.2, 2.2),
      [at(0, 1)],
    ],
    [
      'reaches from the first position to the last',
      at(0, 0.2, 1.2, 1.3),
      { first: at(0)[0], last: at(1.3)[0] },
      line(0, 0.2, 1.2, 1.3),
      [at(0.2, 1.2)],
    ],
    [
      'shows its direction on every tenth hop',
      at(...upTo(21)),
      { first: at(0)[0], last: at(21)[0] },
      line(0, ...upTo(21), 21),
      [at(0, 1), at(10, 11), at(20, 21)],
    ],
    [
      'counts the way from the first position after the hops',
      at(-0.2, ...upTo(10)),
      { first: at(-0.2)[0], last: at(10)[0] },
      line(-0.2, ...upTo(10), 10),
      [at(0, 1), at(-0.2, 0)],
    ],
    [
      'passes over positions without coordinates, also at its ends',
      [nowhere, ...at(0, 1), nowhere, ...at(2, 3), nowhere],
      { first: at(0)[0], last: at(3)[0] },
      line(0, 0, 1, 2, 3, 3),
      [at(0, 1)],
    ],
    ['has no ends without a single place', [nowhere, nowhere], {}, [], []],
  ])('%s', (_, positions, ends, path, arrows) => {
    expect(readTrack(positions as GpsPosition[])).toEqual({ ...ends, line: path, arrows })
  })
})

test("a track is asked for in the phone's time, and only with a vehicle and both ends", () => {
  // Month 0 is January. The blank and the "&" in the code must arrive escaped, or the "&" would
  // begin another parameter.
  const window = { vehiclecode: '51C 678&', dtfrom: new Date(2027, 0, 2, 7, 5, 9), dtto: '2027-01-02T18:00:00' }
  expect(trackAddress(window)).toMatch(
    /\/v1\/gps\/position-by-timewindow\?t=\w+&gpsCode=51C%20678%26&startTime=2027-01-02%2007%3A05%3A09&endTime=2027-01-02%2018%3A00%3A00&ismobile=false$/,
  )
  expect(trackAddress({ ...window, isMobile: true })).toMatch(/&ismobile=true$/)
  expect(
    [
      { ...window, dtto: null },
      { ...window, vehiclecode: '' },
      { ...window, dtfrom: undefined },
    ].map(trackAddress),
  ).toEqual([undefined, undefined, undefined])
})
