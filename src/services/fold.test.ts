/*
 * Checks that a search ignores case and accents, but keeps "đ" apart from "d".
 */
import { expect, test } from 'vitest'
import { matches } from './fold'

test.each([
  ['Nhà Trang', 'nha trang', true],
  ['Kho Đông', 'ĐÔNG', true],
  ['Kho Đông', 'dong', false],
  [undefined, '', true],
])('%s is found by "%s": %s', (name, text, found) => expect(matches(name, text)).toBe(found))
