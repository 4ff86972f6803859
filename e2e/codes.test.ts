/*
 * Checks on the playground that bar codes and QR codes are read from still photos and from the
 * camera. Photos go through the file dialog, while for the camera a picture is drawn into a canvas
 * whose stream replaces the real one. The page shows the text it has read, or a dash if there is
 * none, and the tests wait for that.
 */
import { readFileSync } from 'node:fs'
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { address, openPhone } from './browser'
import { choosePicture, showCamera } from './camera'

async function openCodes(): Promise<Page> {
  const page = await openPhone()
  await page.goto(`${address}playground.html#codes`)
  return page
}

async function pick(page: Page, picture: Parameters<typeof choosePicture>[2]) {
  await page.getByRole('button', { name: 'Quét mã hoặc ảnh' }).click()
  await choosePicture(page, () => page.getByRole('button', { name: 'Chọn ảnh từ thư viện' }).click(), picture)
}

test('the code on a still photo is read on the phone itself', async () => {
  const page = await openCodes()
  const outside: string[] = []
  // Requests to the app's own address and to blobs are left out. Anything else is noted, and the
  // list must still be empty after three photos.
  page.on(
    'request',
    request => !request.url().startsWith(address) && !request.url().startsWith('blob:') && outside.push(request.url()),
  )

  await pick(page, 'label.jpg')
  await page.getByText('DI2612-001', { exact: true }).waitFor()
  await pick(page, 'qr-label.jpg')
  await page.getByText('https://example.test/trip/DI2612-001?stop=2', { exact: true }).waitFor()
  // This code has the same text as the first one. The different code read in between makes sure
  // that the wait below cannot be met by the old result.
  await pick(page, 'transparent-qr.png')
  await page.getByText('DI2612-001', { exact: true }).waitFor()
  expect(outside).toEqual([])

  // The name and type promise a JPEG but the bytes are none, so decoding fails. After the notice
  // the dash shows that the earlier result is gone too.
  await pick(page, { name: 'note.jpg', mimeType: 'image/jpeg', buffer: Buffer.from('not a picture') })
  await page.getByText('JPEG decode failed').waitFor()
  await page.getByRole('button', { name: 'OK' }).click()
  await page.getByText('–', { exact: true }).waitFor()
  await pick(page, 'side.jpg')
  await page.getByText('Attempts=19').waitFor()
})

test('the camera reads the first code that comes into sight, of the kind asked for', async () => {
  const page = await openCodes()
  const show = (name: string) => {
    // The page cannot open files of the test's machine, so the picture travels inside its address
    // as base64.
    const picture = readFileSync(`${import.meta.dirname}/pictures/${name}`, 'base64')
    return showCamera(page, `data:image/jpeg;base64,${picture}`)
  }

  // The camera has to be replaced before the scan starts, because only a stream asked for
  // afterwards shows the picture.
  await show('label.jpg')
  await page.getByRole('button', { name: 'Quét mã', exact: true }).click()
  await page.getByText('DI2612-001', { exact: true }).waitFor()

  await page.getByRole('button', { name: 'Chỉ mã QR' }).click()
  // The bar code in sight is not read.
  await page.waitForTimeout(1000)
  // Had the bar code been accepted, its text would stand here in place of the dash.
  await page.getByRole('button', { name: 'Hủy' }).click()
  await page.getByText('–', { exact: true }).waitFor()
  // A running scan would keep its old stream. That is why it was cancelled first and starts again
  // with the new picture.
  await show('qr-label.jpg')
  await page.getByRole('button', { name: 'Chỉ mã QR' }).click()
  await page.getByText('https://example.test/trip/DI2612-001?stop=2').waitFor()
})
