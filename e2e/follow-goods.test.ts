/*
 * Shows that a scanned code leads a customer to the same goods he can find by hand. He first opens
 * a completed trip from the list and remembers its number and heading; then he goes back, reads a
 * picture of the code made from that number, and must arrive at the same heading.
 */
import { expect, test } from 'vitest'
import { openPhone, signIn } from './browser'
import { choosePicture, codePicture } from './camera'

test('the code on a delivery note shows a customer where his goods have gone', async () => {
  const page = await openPhone()
  const button = (name: string) => page.getByRole('button', { name }).first().click()
  await signIn(page, 'customer')
  await button('Danh sách chuyến')
  await button('BỘ LỌC')
  await button('Trạng thái chuyến (0)')
  await page.getByRole('dialog').getByText('Đã hoàn tất').click()
  await button('Áp dụng')
  await expect.poll(() => page.locator('.card header').first().textContent()).toContain('Đã hoàn tất')
  await button('CHI TIẾT')
  await page.getByText('Danh sách hàng hóa').waitFor()
  // The last part of the address is the trip number: an address ending in /123 gives the code
  // DI123 below.
  const trip = page.url().split('/').pop()
  const title = (await page.locator('h2').first().textContent())!.trim()
  expect(title).not.toBe('')

  await button('Quay lại')
  await button('Quét mã')
  await choosePicture(page, () => button('Chọn ảnh từ thư viện'), await codePicture(`DI${trip}`))
  await page.getByRole('heading', { name: title }).waitFor()
  await page.getByText('Tài xế đã xác nhận rời điểm').first().waitFor()
  await page.getByRole('tab', { name: 'LỘ TRÌNH' }).click()
  // The truck, at the end of its way.
  await page.getByText(/^51C-/).waitFor()
})
