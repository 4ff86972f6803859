/*
 * Checks that a driver who comes back from a stop finds the board of his running trip where he
 * needs it. The first test compares the scroll position and leaves the board's requests
 * unanswered, and the second looks at where the next stop lies after a search.
 */
import { expect, test } from 'vitest'
import { openPhone, signIn } from './browser'

test('the board is found where it was left, and its tools work at once', async () => {
  const page = await openPhone()
  await signIn(page, 'byorder')
  await page.getByRole('tab', { name: 'Đang chạy' }).click()
  const tools = page.getByLabel('Công cụ của chuyến')
  // A trial click waits until the button could be clicked but does not press it. The board is
  // scrolled only after that.
  await tools.click({ trial: true })
  const board = page.locator('main')
  await board.evaluate(scroller => (scroller.scrollTop = 150))
  await page.getByText('Kho Tân Tạo').click()
  await page.getByText('Danh Sách Đơn Hàng').waitFor()

  // Nothing has been changed since the board was left: the driver does not wait for the server.
  await page.route('**/Distribution_Item', () => new Promise(() => {}))
  await page.getByLabel('Quay lại').click()
  await page.getByText('Thông Tin Vận Chuyển').waitFor()
  await expect.poll(() => board.evaluate(scroller => scroller.scrollTop)).toBe(150)
  await tools.click()
  await page.getByText('Ghi chú chuyến').last().waitFor()
})

test('whoever has found a stop by its name comes back to the next one', async () => {
  const page = await openPhone()
  await signIn(page, 'manystops')
  await page.getByRole('tab', { name: 'Đang chạy' }).click()
  await page.getByPlaceholder('Nhập tên điểm nhận, điểm giao').fill('Đại lý Kim Loan 2')
  await page.getByRole('button', { name: 'Đại lý Kim Loan 2' }).click()
  await page.getByText('Giao hàng tại').waitFor()
  // The stop marked as the current step then has to lie in the upper part of the screen, less than
  // 300 of its 844 pixels from the top.
  await page.getByLabel('Quay lại').click()
  await expect
    .poll(() => page.locator('main [aria-current=step]').evaluate(stop => stop.getBoundingClientRect().top))
    .toBeLessThan(300)
})
