import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { openPhone, signIn } from './browser'

/** A QR code as a picture, and before the camera. */
const show = (page: Page, text: string) =>
  page.evaluate(async text => {
    const image = Object.assign(new Image(), {
      src: `/dev/qr/v1/create-qr-code/?size=400x400&data=${encodeURIComponent(text)}`,
    })
    await image.decode()
    const canvas = Object.assign(document.createElement('canvas'), { width: 640, height: 480 })
    const pen = canvas.getContext('2d')!
    const draw = () => {
      pen.fillStyle = '#fff'
      pen.fillRect(0, 0, 640, 480)
      pen.drawImage(image, 120, 40, 400, 400)
    }
    draw()
    // A camera goes on sending its picture.
    setInterval(draw, 50)
    navigator.mediaDevices.getUserMedia = async () => canvas.captureStream()
    return canvas.toDataURL().split(',')[1]
  }, text)

test('the codes of place and dock are read by the camera or from a photo', async () => {
  const page = await openPhone()
  const button = (name: string) => page.getByRole('button', { name, exact: true }).click()
  async function pick(picture: string) {
    const chooser = page.waitForEvent('filechooser')
    await button('Chọn ảnh từ thư viện')
    await (await chooser).setFiles({ name: 'code.png', mimeType: 'image/png', buffer: Buffer.from(picture, 'base64') })
  }
  const agree = async (question: string) => {
    await page.getByText(question, { exact: true }).waitFor()
    await button('Đồng ý')
  }
  const posted: string[] = []
  page.on('request', request => {
    const action =
      request.url().endsWith('Distribution_Action') &&
      (request.postDataJSON() as { action: { ActionType: string } } | null)?.action
    if (action) posted.push(action.ActionType)
  })

  await signIn(page, 'scheduled')
  await page.getByRole('tab', { name: 'Đang chạy' }).click()
  await page.getByText('Kho Bình Dương 2').first().click()
  await show(page, 'K01')
  await button('Xác nhận vào điểm')
  await agree('Xác nhận vào điểm Kho Bình Dương 2')

  const dock = await show(page, 'Dock 4')
  await page.evaluate(() => (navigator.mediaDevices.getUserMedia = () => Promise.reject(new Error('no camera'))))
  await button('Xác nhận vào dock')
  await page.getByText('Không mở được máy ảnh.').waitFor()
  await pick(dock)
  await agree('Xác nhận vào dock Dock 4?')
  await button('Xác nhận nhận hàng')

  await show(page, 'K01')
  await button('Xác nhận rời kho')
  await agree('Xác nhận rời điểm Kho Bình Dương 2')
  await page.getByText('Đã rời điểm').waitFor()
  expect(posted).toEqual(['locationcome', 'dockCome', 'confirmCheckSO', 'locationleave'])
})
