import { readFileSync } from 'node:fs'
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { address, openPhone } from './browser'

const picture = (name: string) => `${import.meta.dirname}/pictures/${name}`

async function openCodes(): Promise<Page> {
  const page = await openPhone()
  await page.goto(`${address}playground.html#codes`)
  return page
}

async function pick(page: Page, file: string | { name: string; mimeType: string; buffer: Buffer }) {
  await page.getByRole('button', { name: 'Quét mã hoặc ảnh' }).click()
  const chooser = page.waitForEvent('filechooser')
  await page.getByRole('button', { name: 'Chọn ảnh từ thư viện' }).click()
  await (await chooser).setFiles(file)
}

test('the code on a still photo is read on the phone itself', async () => {
  const page = await openCodes()
  const outside: string[] = []
  page.on(
    'request',
    request => !request.url().startsWith(address) && !request.url().startsWith('blob:') && outside.push(request.url()),
  )

  await pick(page, picture('label.jpg'))
  await page.getByText('DI2612-001', { exact: true }).waitFor()
  await pick(page, picture('qr-label.jpg'))
  await page.getByText('https://example.test/trip/DI2612-001?stop=2', { exact: true }).waitFor()
  await pick(page, picture('transparent-qr.png'))
  await page.getByText('DI2612-001', { exact: true }).waitFor()
  expect(outside).toEqual([])

  await pick(page, { name: 'note.jpg', mimeType: 'image/jpeg', buffer: Buffer.from('not a picture') })
  await page.getByText('JPEG decode failed').waitFor()
  await page.getByRole('button', { name: 'OK' }).click()
  await page.getByText('–', { exact: true }).waitFor()
  await pick(page, picture('side.jpg'))
  await page.getByText('Attempts=19').waitFor()
})

test('the camera reads the first code that comes into sight, of the kind asked for', async () => {
  const page = await openCodes()
  /** The text of the code before the camera. */
  const hold = (name: string) =>
    page.evaluate(
      async address => {
        const image = Object.assign(new Image(), { src: address })
        await image.decode()
        const canvas = Object.assign(document.createElement('canvas'), { width: 1280, height: 960 })
        // A camera goes on sending its picture.
        setInterval(() => canvas.getContext('2d')!.drawImage(image, 0, 0, 1280, 960), 50)
        navigator.mediaDevices.getUserMedia = async () => canvas.captureStream()
      },
      `data:image/jpeg;base64,${readFileSync(picture(name), 'base64')}`,
    )

  await hold('label.jpg')
  await page.getByRole('button', { name: 'Quét mã', exact: true }).click()
  await page.getByText('DI2612-001', { exact: true }).waitFor()

  await page.getByRole('button', { name: 'Chỉ mã QR' }).click()
  await page.waitForTimeout(1000)
  await page.getByRole('button', { name: 'Hủy' }).click()
  await page.getByText('–', { exact: true }).waitFor()
  await hold('qr-label.jpg')
  await page.getByRole('button', { name: 'Chỉ mã QR' }).click()
  await page.getByText('https://example.test/trip/DI2612-001?stop=2').waitFor()
})
