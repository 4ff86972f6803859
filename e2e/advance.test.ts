/*
 * Takes a driver from the cash advance at the pick-up to the end of his trip. The advance has to
 * be approved by the office, which the test plays itself on a second page of the same browser
 * context. Then come two stops with two orders each, and every one of these four deliveries needs
 * a photo and a confirmation of its own.
 */
import { expect, test } from 'vitest'
import { address, openNextStop, openPhone, signIn, tapper, toast } from './browser'
import { choosePicture } from './camera'

test('a driver advances cash at the pick-up, and confirms his deliveries order by order to the last one', async () => {
  const page = await openPhone()
  const tap = tapper(page)
  const see = (text: string | RegExp) => page.getByText(text).first().waitFor()
  const openNext = () => openNextStop(page)
  async function photograph() {
    await choosePicture(page, () => page.getByText('Chọn hình ảnh chứng từ', { exact: true }).click(), 'side.jpg')
    await page.getByRole('button', { name: 'Xem hình' }).waitFor()
  }

  await signIn(page, 'advance')
  await page.getByRole('tab', { name: 'Đang chạy' }).click()
  await openNext()
  await tap('VÀO ĐIỂM', 'Đồng ý')
  await page.getByLabel('TIỀN THỰC NỘP').fill('2500000')
  await page.getByText('Tiền mặt').click()
  await tap('Xác Nhận Nộp COD')
  await photograph()
  await tap('Hoàn thành', 'OK')
  await see('Vui lòng chờ điều phối Phê duyệt...')

  const office = await page.context().newPage()
  await office.goto(`${address}dev/requests`)
  await office.getByRole('button', { name: 'approved' }).click()
  // The button goes away once the request has been dealt with. Closing the page before that could
  // cut the approval off.
  await office.getByRole('button', { name: 'approved' }).waitFor({ state: 'detached' })
  await office.close()
  // The stop is left and opened again, and then shows the approval.
  await page.getByRole('button', { name: 'Quay lại' }).click()
  await openNext()
  await see('Đã duyệt tạm ứng COD')
  await tap('RỜI ĐIỂM', 'Xác nhận')

  for (const stop of ['Đại lý Minh Phát', 'Siêu thị Bình An Quận 8']) {
    await see('Thông Tin Vận Chuyển')
    await openNext()
    await see(stop)
    await tap('VÀO ĐIỂM', 'Đồng ý')
    await tap('RỜI ĐIỂM', 'OK')
    for (const order of [0, 1]) {
      // Both rounds count the buttons from 0, so the first order must keep its button after its
      // delivery is confirmed: otherwise index 1 would miss the second order.
      await page.getByRole('button', { name: 'Upload File' }).nth(order).click()
      await tap('Chụp chứng từ')
      await photograph()
      await tap('Hoàn thành giao hàng', 'Đồng ý')
      await see(/đã được xác nhận giao hàng thành công/)
      await tap('OK')
    }
  }
  await toast(page, 'Đã hoàn thành chuyến !!!')
  await expect.poll(() => page.locator('header h1').last().textContent()).toBe('Đã nhận lệnh')
})
