/*
 * Pins the edge cases of the value helpers: what counts as empty, which characters a mask hides
 * and when a distance is 0.
 */
import { expect, test } from 'vitest'
import { distance, encryptMiddlePart, hasValue } from './values'

test('only nothing and an empty record have no value', () => {
  expect([null, undefined, {}].map(hasValue)).toEqual([false, false, false])
  expect(['', 0, false, [], new Date(), { a: undefined }].map(hasValue)).toEqual(Array(6).fill(true))
})

// Ten digits are masked from index floor(10 / 4) = 2 up to 10 - 3 = 7, which makes five asterisks.
test.each([
  ['12345', '12345'],
  ['123456', '1**456'],
  ['0903123456', '09*****456'],
  ['abcdef@mail.test', 'abcd**@mail.test'],
  ['a@b.cde', 'a@b.cde'],
  ['a@mail.example', 'a@m*****xample'],
])('%s is shown as %s', (text, masked) => expect(encryptMiddlePart(text)).toBe(masked))

test('distances are metres on the sphere, and 0 without both points', () => {
  expect(distance({ Lat: 10, Lng: 106 }, { Lat: 10.001, Lng: 106 }).Distance).toBeCloseTo(111.2, 0)
  expect(distance({ Lat: 0, Lng: 106 }, { Lat: 10, Lng: 106 }).Distance).toBe(0)
})
