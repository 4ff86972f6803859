/*
 * Takes a scheduled driver into a place, to a dock and out again, with codes from the camera and
 * once from a photo. Meanwhile the action types that the app posts are collected, and at the end
 * they must be the four expected ones in this order, with none sent twice.
 */
import { expect, test } from 'vitest'
import { openPhone, signIn } from './browser'
import { choosePicture, codePicture, showCode } from './camera'

test('the codes of place and dock are read by the camera or from a photo', async () => {
  const page = await openPhone()
  const button = (name: string) => page.getByRole('button', { name, exact: true }).click()
  // The exact question names the place or dock, so agreeing also proves that the code was read
  // correctly.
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
  await showCode(page, 'K01')
  await button('Xác nhận vào điểm')
  await agree('Xác nhận vào điểm Kho Bình Dương 2')

  // From here the page's camera request is rejected, which brings up the message and leaves the
  // photo as the way on.
  await page.evaluate(() => (navigator.mediaDevices.getUserMedia = () => Promise.reject(new Error('no camera'))))
  await button('Xác nhận vào dock')
  await page.getByText('Không mở được máy ảnh.').waitFor()
  await choosePicture(page, () => button('Chọn ảnh từ thư viện'), await codePicture('Dock 4'))
  await agree('Xác nhận vào dock Dock 4?')
  await button('Xác nhận nhận hàng')

  await showCode(page, 'K01')
  await button('Xác nhận rời kho')
  await agree('Xác nhận rời điểm Kho Bình Dương 2')
  await page.getByText('Đã rời điểm').waitFor()
  expect(posted).toEqual(['locationcome', 'dockCome', 'confirmCheckSO', 'locationleave'])
})
