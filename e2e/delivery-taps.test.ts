/*
 * Walks a delivery from entering the stop to leaving it and counts the presses made through tap().
 * Opening the running trip is not counted. Taps 1 to 3 enter the stop, 4 asks to leave, 5 to 8 go
 * through the dialogs that follow, and 9 leaves.
 */
import { expect, test } from 'vitest'
import { openPhone, signIn } from './browser'
import { choosePicture } from './camera'

test('a delivery with photo and cash takes nine taps, each on the button that stands out', async () => {
  const page = await openPhone()
  await signIn(page, 'delivers')
  await page.getByRole('tab', { name: 'Đang chạy' }).click()
  let taps = 0
  async function tap(place: string) {
    await page.locator(place).last().click()
    taps++
  }
  // Matches solid primary buttons alone, so the step fails if the wanted answer is drawn as a
  // plain one.
  const filled = (text: string) => `[role=dialog] .van-button--primary:not(.van-button--plain):has-text("${text}")`

  await tap('[aria-current=step]')
  await tap('.next:has-text("VÀO")')
  await tap(filled('Đồng ý'))
  await page.getByText('Đã đến điểm').waitFor()
  // He only wants to leave, and is led through the rest.
  await tap('.next:has-text("RA")')
  await tap(filled('OK'))
  await tap(filled('Xác nhận tất cả'))
  await tap(filled('Lưu'))
  // The callback goes through tap(), so the photo counts as the eighth tap.
  await choosePicture(page, () => tap('[role=dialog] button:has-text("Chụp hình chứng từ")'), 'side.jpg')
  await page.locator('nav .active', { hasText: 'Xem ảnh' }).waitFor()
  await tap('.next:has-text("RA")')

  await page.getByPlaceholder('Nhập tên điểm nhận, điểm giao').waitFor()
  await expect.poll(() => page.locator('.card.left', { hasText: 'Đại lý Minh Phát' }).count()).toBe(1)
  expect(taps).toBe(9)
})
