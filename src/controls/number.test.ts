/*
 * Checks the number field's rules from typed, pasted and calculated values to the text shown and
 * the number stored. Typed text goes straight to `showNumber` and `readNumber`, which must agree
 * on the same input. Pasted text first passes through `pastedNumber`, and a model's value is
 * rounded by `showValue` before it is shown. The rules below are shared by the tables, which pair
 * a rule with an input and its result.
 */
import { expect, test } from 'vitest'
import { grouped } from '@/services/numbers'
import { ifThousands, pastedNumber, readNumber, showNumber, showValue, type NumberRule } from './number'

const quantity: NumberRule = { grouped: true }
/**
 * Four decimals also switch the rounding to the even neighbour, and without `grouped` typed commas
 * disappear.
 */
const factor: NumberRule = { decimals: 4 }
/**
 * `integer` doesn't round: a typed 1.5 keeps its value, while "12.0" loses its empty decimals.
 */
const whole: NumberRule = { grouped: true, integer: true }
const positive: NumberRule = { grouped: true, positive: true }
const optional: NumberRule = { ...whole, optional: true }
const weight: NumberRule = { ...positive, optional: true }

// Too many decimals are rounded and filled up with zeros: 999.9999 becomes 1000 and shows as
// "1,000.000". Halves go upwards even below zero, so -1.2345 gives -1.234. With four decimals
// 2.00005 is a tie and goes to the even 2.0000, but the nudge lifts 1.00005 past the half, to
// 1.0001. Letters are dropped before reading, which makes "1e5" 15, whereas a blank ends the
// number.
test.each<[rule: string, NumberRule, typed: string, shown: string, value: number | null]>([
  ['quantity', quantity, '', '0', 0],
  ['quantity', quantity, '-', '-', 0],
  ['quantity', quantity, '05', '5', 5],
  ['quantity', quantity, '1234', '1,234', 1234],
  ['quantity', quantity, '1,234.', '1,234.', 1234],
  ['quantity', quantity, '12.00', '12.00', 12],
  ['quantity', quantity, '12.000', '12.000', 12],
  ['quantity', quantity, '1234.500', '1,234.500', 1234.5],
  ['quantity', quantity, '1.2345', '1.235', 1.235],
  ['quantity', quantity, '-1.2345', '-1.234', -1.234],
  ['quantity', quantity, '1.0005', '1.001', 1.001],
  ['quantity', quantity, '1.0004', '1.000', 1],
  ['quantity', quantity, '999.9999', '1,000.000', 1000],
  ['quantity', quantity, '-.', '0.', 0],
  ['quantity', quantity, '-0.5', '-0.5', -0.5],
  ['quantity', quantity, '-1234567.5', '-1,234,567.5', -1234567.5],
  ['quantity', quantity, '1a2', '12', 12],
  ['quantity', quantity, '1e5', '15', 15],
  ['quantity', quantity, '1 234', '1', 1],
  ['quantity', quantity, '1.2.3', '1.2', 1.2],
  ['factor', factor, '1,234.5678', '1234.5678', 1234.5678],
  ['factor', factor, '1.23456', '1.2346', 1.2346],
  ['factor', factor, '2.00005', '2.0000', 2],
  ['factor', factor, '2.00015', '2.0002', 2.0002],
  ['factor', factor, '1.00005', '1.0001', 1.0001],
  ['factor', factor, '0.00000001', '0.0000', 0],
  ['factor', factor, '12.500', '12.500', 12.5],
  ['whole', whole, '1,234.', '1,234', 1234],
  ['whole', whole, '12.0', '12', 12],
  ['whole', whole, '1.5', '1.5', 1.5],
  ['positive', positive, '-', '', 0],
  ['positive', positive, '-12.5', '12.5', 12.5],
  ['optional', optional, '', '', null],
  ['optional', optional, '0', '0', 0],
  ['optional', optional, '15000', '15,000', 15000],
  ['weight', weight, '', '', null],
  ['weight', weight, '.', '0.', 0],
])('%s: %j typed "%s" shows "%s" and stands for %j', (_, rule, typed, shown, value) => {
  expect(showNumber(typed, rule)).toBe(shown)
  expect(readNumber(typed, rule)).toBe(value)
})

test("a model's value shows without what a sum has left behind", () => {
  expect(
    [0.1 + 0.2, 1.1 + 2.2 - 3.3, -5e-17, 1.23456, 999.9999, null].map(value => showValue(value, quantity)),
  ).toEqual(['0.3', '0', '0', '1.235', '1,000', '0'])
  // Rounding has to come first: the text "1e-7" would lose its letter and be read as 1.
  expect([0.1 + 0.2, 1e-7].map(value => showValue(value, factor))).toEqual(['0.3', '0'])
  expect(showValue(null, optional)).toBe('')
  expect([grouped(3.3 - 1.1 - 2.2), grouped(-0.4, 0), grouped(-1250.5)]).toEqual(['0', '0', '-1,250.5'])
})

// Every key is added to the text shown after the previous one, as in a field that rewrites itself.
// If "10.0" were shortened to "10", the next 0 would make it 100.
test('decimals with zeros in front are typed digit by digit', () => {
  const type = (keys: string, rule: NumberRule) => [...keys].reduce((text, key) => showNumber(text + key, rule), '0')
  expect(type('0.9005', factor)).toBe('0.9005')
  expect(type('10.005', quantity)).toBe('10.005')
})

// A second mark behind a point shows that the points mark thousands: "1.250,5 kg" becomes
// "1250.5". A lone comma is a decimal one before one or two last digits or after nothing but
// zeros, so "0,5" is a half but "1,250" is 1250.
test.each<[pasted: string, NumberRule, value: number]>([
  ['1.250.000', quantity, 1_250_000],
  ['1 250 000', quantity, 1_250_000],
  ['12\u00a0500.5', quantity, 12_500.5],
  ['1.5', quantity, 1.5],
  ['12.500', quantity, 12.5],
  ['1,250.500', quantity, 1250.5],
  ['1.250,5 kg', quantity, 1250.5],
  ['1,250', quantity, 1250],
  ['0,5', quantity, 0.5],
  ['-0,125', quantity, -0.125],
  // Behind the 0 of an empty field
  ['00,125', quantity, 0.125],
  ['0.9938', factor, 0.9938],
])('"%s" that is pasted into %j stands for %d', (pasted, rule, value) => {
  expect(readNumber(pastedNumber(pasted, rule), rule)).toBe(value)
})

test('three digits behind a single mark may be thousands, as far as that is possible', () => {
  // Without `most` the limit is 0, so no other figure is offered. 24.350 could mean 24350, which
  // exceeds its limit of 24.35; "0.125" fails earlier, as thousands can't begin with 0.
  const other = (typed: string, most?: number) => ifThousands(typed, { most })
  expect([other('11.500', 12_000), other('1,234.500', Infinity)]).toEqual([11_500, 1_234_500])
  const plain = [other('24.350', 24.35), other('11.5', 12_000), other('0.125', 12_000), other('11.500')]
  expect(plain).toEqual([undefined, undefined, undefined, undefined])
})
