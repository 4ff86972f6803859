import { expect, test } from 'vitest'
import { hoursAndMinutes } from './times'

test.each([
  [1.5, "1h30'"],
  [0.25, "0h15'"],
  [1.999, "2h0'"],
])('%s hours read %s', (hours, text) => expect(hoursAndMinutes(hours)).toBe(text))
