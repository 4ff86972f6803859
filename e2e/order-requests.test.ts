/*
 * Treats three orders of one stop in three ways: the first is saved with more goods, the second
 * goes to the office as a partial delivery, the third as a cancellation. Typed quantities must
 * survive the way to the request form and back. Both requests are then approved on a development
 * page, and the driver opens the stop again to find the answers.
 */
import { expect, test } from 'vitest'
import { address, openNextStop, openPhone, signIn, tapper, toast } from './browser'

test('a driver puts one order right, sends part of another back and has a third one cancelled', async () => {
  const page = await openPhone()
  const tap = tapper(page)
  const order = (place: number) => page.locator('.card').nth(place)
  const delivered = (place: number) =>
    order(place)
      .getByLabel(/^Thực giao/)
      .first()
  /** Changes the quantity of an order's first goods by so many. */
  async function changeBy(place: number, difference: number) {
    // Works from the figure shown: 40 with a difference of -5 gives the text '35', which is
    // returned for later comparison.
    const quantity = String(Number(await delivered(place).inputValue()) + difference)
    await delivered(place).fill(quantity)
    // Leaving the field lets the app take the typed figure as finished.
    await delivered(place).blur()
    return quantity
  }
  async function send(reason: string) {
    await tap(/^Lý do/)
    await page.getByRole('option', { name: reason }).click()
    await tap('GỬI ĐỀ NGHỊ', 'Đồng ý')
  }

  await signIn(page, 'asksoffice')
  await page.getByRole('tab', { name: 'Đang chạy' }).click()
  await openNextStop(page)
  await page.getByRole('tab', { name: 'Hàng hoá' }).click()

  const more = await changeBy(0, 5)
  await tap('LƯU')
  await toast(page, 'Lưu sản lượng thành công !!!')

  const fewer = await changeBy(1, -5)
  await tap('Giao 1 phần', 'Bỏ Qua')
  // Nothing typed is lost on the way there and back.
  await expect.poll(() => delivered(1).inputValue()).toBe(fewer)
  await tap('Giao 1 phần')
  await send('Hàng hư hỏng, móp méo')
  await order(1).getByText('Đang chờ duyệt').waitFor()

  await tap('Hủy giao')
  await page.getByRole('checkbox').last().click()
  await send('Khách từ chối nhận')
  await order(2).getByText('Đang chờ duyệt').waitFor()
  // The saved figure of the first order must not be touched by the two requests for the others.
  await expect.poll(() => delivered(0).inputValue()).toBe(more)

  // A page in the same context shares cookies and storage with the driver's.
  const office = await page.context().newPage()
  await office.goto(`${address}dev/requests`)
  for (const i of [0, 1]) {
    const answered = office.locator('p').nth(i)
    await answered.getByRole('button', { name: 'approved' }).click()
    // The disabled button shows that the answer has been taken. Answered requests keep their
    // place, so the index still points to the next one.
    await answered.locator('button[disabled]', { hasText: 'approved' }).waitFor()
  }
  await office.close()
  await page.getByRole('button', { name: 'Quay lại' }).click()
  await openNextStop(page)
  await page.getByRole('tab', { name: 'Hàng hoá' }).click()
  await order(1).getByText('Giao 1 phần').waitFor()
  await order(2).getByText('Huỷ giao').waitFor()
  await expect.poll(() => delivered(1).inputValue()).toBe(fewer)
})
