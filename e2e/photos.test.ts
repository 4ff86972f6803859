/*
 * Feeds pictures of several kinds to the photo sample page and examines what comes out. prepare()
 * returns either the measured facts of the resulting JPEG or, if no picture was made, the text
 * shown in its place. Requests for the HEIC decoder are collected alongside, to show that it is
 * fetched for the HEIC photo and not for the files before it.
 */
import { expect, test } from 'vitest'
import { address, openPhone } from './browser'
import { choosePicture } from './camera'

/**
 * Name and type claim a JPEG while the bytes are plain text, so the refusal has to come from
 * decoding.
 */
const notPicture = { name: 'note.jpg', mimeType: 'image/jpeg', buffer: Buffer.from('not a picture') }

test('whatever the library holds becomes an upright JPEG, or is refused', async () => {
  const page = await openPhone()
  const decoders: string[] = []
  page.on('request', request => request.url().includes('libheif') && decoders.push(request.url()))
  await page.goto(`${address}playground.html#photos`)

  /** The picture that came out: its size, a corner, and how much white its upper and its lower half hold. */
  async function prepare(file: string | typeof notPicture) {
    await choosePicture(page, () => page.getByRole('button', { name: 'Library' }).click(), file)
    const row = page.locator('figure', { hasText: typeof file === 'string' ? file : file.name })
    await row.waitFor()
    // count() does not wait, so this relies on the figure appearing together with its result.
    if (!(await row.locator('img').count())) return row.innerText()
    return row.locator('img').evaluate(async (image: HTMLImageElement) => {
      // Fetching the image's source gives the produced file itself, whose type can then be
      // checked.
      const jpeg = await (await fetch(image.src)).blob()
      const bitmap = await createImageBitmap(jpeg)
      const context = new OffscreenCanvas(bitmap.width, bitmap.height).getContext('2d')!
      context.drawImage(bitmap, 0, 0)
      const half = bitmap.height / 2
      const white = (top: number) => {
        const { data } = context.getImageData(0, top, bitmap.width, half)
        // Four bytes make a pixel, so only every fourth index is tested, with the two after it for
        // green and blue. At 400 by 300, white(0) covers rows 0 to 149 and white(150) the rest.
        return data.filter((_, i) => i % 4 === 0 && data[i] > 225 && data[i + 1] > 225 && data[i + 2] > 225).length
      }
      return {
        type: jpeg.type,
        size: [bitmap.width, bitmap.height],
        corner: context.getImageData(0, 0, 1, 1).data[0],
        upright: white(0) > white(half),
      }
    })
  }

  expect(await prepare('side.jpg')).toMatchObject({ type: 'image/jpeg', size: [400, 300], upright: true })
  // A corner of 255 shows that transparency was laid on white; left black it would be 0.
  expect(await prepare('transparent.png')).toMatchObject({ type: 'image/jpeg', size: [200, 150], corner: 255 })
  expect(await prepare(notPicture)).toContain(
    'Không thể chuyển đổi ảnh sang JPEG. Vui lòng chọn ảnh khác hoặc chụp ảnh mới.',
  )
  expect(decoders).toEqual([])
  expect(await prepare('photo.heic')).toMatchObject({ type: 'image/jpeg', size: [400, 300], upright: true })
  expect(decoders).toHaveLength(1)
})
