/** A photo of 12 megapixels and some 4 MB, as a phone's camera takes it. */
async function photograph(page) {
  const bytes = await page.evaluate(async () => {
    // Drawn four times as wide and as high, this becomes 4000 × 3000 pixels, and only a sixteenth
    // of them have to be computed.
    const grain = new OffscreenCanvas(1000, 750)
    const pixels = new ImageData(1000, 750)
    // A pixel has four bytes. The fourth is its opacity, 255. The others stay within a byte: 0 to
    // 180 from the sine, plus up to 70 by chance, is 250 at most.
    for (let i = 0; i < pixels.data.length; i++)
      pixels.data[i] = i % 4 === 3 ? 255 : 90 + 90 * Math.sin(i / 9000) + 70 * Math.random()
    grain.getContext('2d').putImageData(pixels, 0, 0)
    const photo = new OffscreenCanvas(4000, 3000)
    photo.getContext('2d').drawImage(grain, 0, 0, 4000, 3000)
    const jpeg = await photo.convertToBlob({ type: 'image/jpeg', quality: 0.93 })
    // The result of `evaluate` has to be serialized, so the file leaves the page as base64 text,
    // which follows the comma of the data URL.
    const reader = new FileReader()
    reader.readAsDataURL(jpeg)
    await new Promise(resolve => (reader.onload = resolve))
    return reader.result.split(',')[1]
  })
  return { name: 'photo.jpg', mimeType: 'image/jpeg', buffer: Buffer.from(bytes, 'base64') }
}

/**
 * Adds the photo and answers the text of the first figure, from which both measurements read their
 * milliseconds.
 */
async function prepare(page, photo) {
  const chooser = page.waitForEvent('filechooser')
  await page.getByRole('button', { name: 'Library' }).click()
  // Counted before the file is handed over: with two figures, `nth(2)` is the third, which exists
  // only once another has been added.
  const before = await page.locator('figure').count()
  await (await chooser).setFiles(photo)
  await page.locator('figure').nth(before).waitFor()
  return page.locator('figure').first().innerText()
}

export default [
  {
    name: 'a photo of 12 megapixels until it is ready to upload',
    atMost: 3000,
    unit: 'ms',
    // This page comes without `openPhone` and its slowed CPU, so the time that the page reports is
    // multiplied instead: 400 ms count as 2400.
    async measure({ address, browser, median }) {
      const page = await (await browser.newContext()).newPage()
      await page.goto(`${address}playground.html#photos`)
      const photo = await photograph(page)
      // The slowing of the CPU does not reach the worker that draws.
      return median(5, async () => 6 * Number((await prepare(page, photo)).match(/(\d+) ms/)[1]))
    },
  },
  {
    name: 'the longest freeze of the screen while a photo is made ready',
    atMost: 100,
    unit: 'ms',
    async measure({ openPhone, median }) {
      const page = await openPhone('playground.html#photos')
      const photo = await photograph(page)
      return median(5, async () => Number((await prepare(page, photo)).match(/still for (\d+) ms/)[1]))
    },
  },
]
