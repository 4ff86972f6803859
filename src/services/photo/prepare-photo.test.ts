/*
 * Checks how a photo becomes a JPEG for the upload, with the drawing itself mocked, so that only
 * the decisions around it run: whether to draw, with which options, what the user is told and
 * which file comes back. The photos are just the first bytes that the format checks read, padded
 * with zeros. All tests share one mock, so each test that draws resets it first.
 */
import { expect, test, vi } from 'vitest'
import { platform } from '@/device/platform'
import { toast } from '../dialogs/toast'
import { drawBeside } from './draw-beside'
import { megabyte } from './photo-rule'
import { isHeic, preparePhoto } from './prepare-photo'

vi.mock('./draw-beside', () => ({ drawBeside: vi.fn() }))

const drawn = new Blob(['drawn'])
/**
 * Writes one byte per character. As a plain string in the Blob, '\xff' would be encoded as UTF-8
 * and take two bytes, and the JPEG check would fail. `size` must not be below the length of
 * `start`.
 */
const file = (start: string, size = 100) =>
  new Blob([Uint8Array.from(start, letter => letter.charCodeAt(0)), new Uint8Array(size - start.length)])
const jpeg = file('\xff\xd8')
const large = file('\xff\xd8', 4 * megabyte)
const heic = file('\0\0\0\x18ftypheic')

test.each([
  ['an upright JPEG of an iPhone', 'ios', jpeg, { quality: 100, limit: 2 }, undefined, undefined],
  ['the same on Android', 'android', jpeg, { quality: 100, limit: 2 }, { quality: 100 }, undefined],
  [
    'above the limit',
    'ios',
    large,
    { quality: 100, limit: 2 },
    { quality: 63 },
    'Ảnh lớn (4.00MB > 2.00MB), đang nén (quality: 63)...',
  ],
  [
    'to be fitted: the limit waits',
    'ios',
    large,
    { quality: 100, limit: 2, box: true },
    { quality: 100, limit: 2, box: true },
    undefined,
  ],
  [
    'HEIC: the limit waits',
    'ios',
    heic,
    { quality: 80, limit: 2 },
    { quality: 80, limit: 2, heicDecoder: expect.any(String) },
    'Đang chuyển đổi ảnh HEIC sang JPEG...',
  ],
] as const)('%s', async (_, system, photo, rule, drawing, said) => {
  vi.spyOn(platform, 'name').mockReturnValue(system)
  vi.mocked(drawBeside).mockReset().mockResolvedValue(drawn)
  // `toBe` compares identity: where nothing is drawn, the very same Blob must come back.
  expect(await preparePhoto(photo, rule)).toBe(drawing ? drawn : photo)
  // `toEqual` ignores keys that are undefined, so the rows need not list options such as `whole`.
  expect(vi.mocked(drawBeside).mock.calls.map(([{ photo: _, ...how }]) => how)).toEqual(drawing ? [drawing] : [])
  expect(toast.value?.template).toBe(said)
})

test('a JPEG that was read, yet not written, goes as it is; what nobody could open does not', async () => {
  vi.mocked(drawBeside).mockReset().mockResolvedValue(undefined)
  expect(await preparePhoto(jpeg, { quality: 80 })).toBe(jpeg)
  await expect(preparePhoto(heic, { quality: 80 })).rejects.toMatchObject({
    ErrorMessage: expect.stringContaining('HEIC'),
  })
  await expect(preparePhoto(file('no picture'), { quality: 80 })).rejects.toMatchObject({
    ErrorMessage: expect.stringContaining('Không thể chuyển đổi ảnh sang JPEG'),
  })
})

test('photos are drawn one at a time, and a bad one holds up no other', async () => {
  let [running, most] = [0, 0]
  vi.mocked(drawBeside)
    .mockReset()
    .mockImplementation(async ({ quality }) => {
      most = Math.max(most, ++running)
      // The pause gives a second drawing time to start; without a queue, `most` would rise above
      // 1.
      await new Promise(resolve => setTimeout(resolve, 1))
      running--
      if (quality === 50) throw new Error('No picture')
      return drawn
    })
  // All three are requested at once, and the failing one stands in the middle to show that the
  // third still runs.
  const outcomes = await Promise.allSettled([80, 50, 80].map(quality => preparePhoto(jpeg, { quality })))
  expect(outcomes.map(({ status }) => status)).toEqual(['fulfilled', 'rejected', 'fulfilled'])
  expect(most).toBe(1)
})

test('a film and an AVIF picture are no HEIC', async () => {
  const brands = ['heic', 'mif1', 'avif', 'mp42']
  expect(await Promise.all(brands.map(brand => isHeic(file(`\0\0\0\x18ftyp${brand}`))))).toEqual([
    true,
    true,
    false,
    false,
  ])
})
