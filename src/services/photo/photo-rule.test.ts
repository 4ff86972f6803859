/*
 * Checks the arithmetic for uploaded photos: the rule read from the settings, the quality
 * estimated for a file that is too large, and the size at which a picture is drawn.
 */
import { expect, test } from 'vitest'
import { drawnSize, megabyte, photoRule, targetQuality } from './photo-rule'

// Rows without a limit still match, because toEqual ignores a property that is undefined.
test.each([
  [{ QualityImage: 80, MaxImageSize: 2 }, undefined, { quality: 80, box: false, limit: 2 }],
  [{ QualityImage: 5 }, undefined, { quality: 5, box: false }],
  [{ QualityImage: 1 }, undefined, { quality: 100, box: true }],
  [{ QualityImage: 3, MaxImageSize: 0 }, undefined, { quality: 100, box: false }],
  [{ QualityImage: 101, MaxImageSize: -1 }, 20, { quality: 20, box: false }],
  [{}, 20, { quality: 20, box: false }],
])('the settings %o, usually %s, ask for %o', (settings, usual, rule) =>
  expect(photoRule(settings, usual)).toEqual(rule),
)

const twoMegabytes = 2 * megabyte
// At 1.5 times the limit, 100 × √(1 / 1.5) × 0.9 is 73.48, cut to 73. At 400 times the result is
// 4, raised to the lowest quality, 5.
test.each([
  ['at the limit', 1, 100, 100],
  ['a byte above it', 1 + 1 / twoMegabytes, 100, 89],
  ['one and a half times the limit', 1.5, 100, 73],
  ['twice the limit', 2, 100, 63],
  ['four times', 4, 100, 45],
  ['ten times', 10, 100, 28],
  ['400 times', 400, 100, 5],
  ['three times, from 80', 3, 80, 41],
])('a photo %s', (_, times, quality, target) =>
  expect(targetQuality(times * twoMegabytes, { quality, limit: 2 })).toBe(target),
)

// Quality 63 scales each side by √0.63: 4000 becomes 3174.9, cut to 3174.
test.each([
  ['as it is', [4000, 3000], 100, false, [4000, 3000]],
  ['with fewer pixels at a lower quality', [4000, 3000], 63, false, [3174, 2381]],
  ['fitted, lying', [4000, 3000], 100, true, [1289, 967]],
  ['fitted, standing', [3000, 4000], 100, true, [967, 1289]],
  ['never enlarged', [800, 600], 100, true, [800, 600]],
  ['no larger than a phone can draw', [8064, 6048], 100, false, [4729, 3547]],
])('a picture is drawn %s', (_, [width, height], quality, box, drawn) =>
  expect(Object.values(drawnSize({ width, height }, quality, box))).toEqual(drawn),
)
