/*
 * Files two receipts from a driver's phone and has them approved on another. `file` catches the
 * code that the server gives a new receipt, and this code then leads `approve` and the last check
 * to the right card. On the way the forms are saved too early on purpose, to see them refuse.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { openPhone, signIn, tapper, toast } from './browser'
import { choosePicture } from './camera'

const by = (page: Page) => {
  const tap = tapper(page)
  return {
    tap,
    // Where several options fit the name, the last one on the page is taken.
    pick: (name: string) => page.getByRole('option', { name }).last().click(),
    text: (text: string | RegExp) => page.getByText(text).first().waitFor(),
    // Fills the last amount field on the page.
    amount: (text: string) =>
      page
        .getByLabel(/^Số tiền \*/)
        .last()
        .fill(text),
    /** The card of a receipt in a list. */
    card: (code: string) => page.locator('.card', { hasText: code }),
    photo: () => choosePicture(page, () => tap('Chọn hình ảnh từ máy'), 'side.jpg'),
    async begin(kind: string) {
      await tap('Tạo yêu cầu')
      await page.getByRole('option', { name: kind }).click()
      await tap('Lưu')
    },
  }
}

test('an inspection and a repair on the road, each with two costs, go from the cab to the approver and back', async () => {
  const [cab, desk] = await Promise.all([openPhone(), openPhone()])
  const [driver, office] = [by(cab), by(desk)]
  const { tap, pick, amount, text } = driver
  /** Posts a new receipt, and answers the code that the server gave it. */
  async function file(post: () => Promise<unknown>) {
    // The wait for the reply starts before the posting, so that even a quick answer is not missed.
    const [reply] = await Promise.all([cab.waitForResponse('**/Mobile_Driver_FleetRequest_Action'), post()])
    return ((await reply.json()) as { Code: string }).Code
  }
  async function approve(list: string, code: string) {
    await office.tap('Menu', 'Duyệt phiếu', list)
    await office.card(code).getByRole('button', { name: 'Duyệt', exact: true }).click()
    await office.tap('Xác nhận')
    // An approved receipt leaves the list. Going back afterwards returns to where the next call
    // finds the menu.
    await expect.poll(() => office.card(code).count()).toBe(0)
    await office.tap('Quay lại')
  }
  await Promise.all([signIn(cab, 'yelvo'), signIn(desk, 'approver')])
  await tap('Menu', 'Yêu cầu đội xe')

  await driver.begin('Yêu cầu đăng kiểm')
  await cab.getByPlaceholder('Nhập số tiền ứng').fill('1500000')
  await cab.getByPlaceholder('Nhập ghi chú').fill('Hết hạn tuần sau')
  await tap('+ Thêm chi phí', /^Chọn phí/)
  await pick('Phí đăng kiểm')
  await amount('350000')
  await tap('Lưu')
  // The amount alone is not enough: this cost also needs an expiry date, so the first attempt to
  // save is refused.
  await text('Bạn chưa chọn ngày hết hạn!')
  await tap('OK', /^Ngày hết hạn/, 'Đồng ý')
  await tap('Lưu', '+ Thêm chi phí', /^Chọn phí/)
  await pick('Phí khác')
  await amount('20000')
  await tap('Lưu')
  // The sum of both costs, 350000 and 20000; the advance of 1500000 is not part of it.
  await text('370,000 ₫')
  await tap('XÁC NHẬN')
  // The receipt is posted once the picture is chosen, so choosing it is the step to listen around.
  const inspection = await file(driver.photo)
  await toast(cab, 'Tạo phiếu thành công !!!')

  await driver.begin('Phiếu sửa chữa phát sinh')
  await tap(/^Số xe/)
  await pick('51C-679.91')
  await tap('+ Thêm chi phí')
  // Here both costs are ticked in one list before going on, unlike the inspection, which adds them
  // one by one.
  await pick('Công sửa chữa')
  await pick('Cứu hộ')
  await tap('Tiếp tục', 'Lưu')
  await text('Vui lòng nhập số tiền cho tất cả chi phí!')
  await tap('OK')
  await amount('400000')
  await tap('Lưu', 'Thêm chứng từ')
  await driver.photo()
  await cab.getByRole('button', { name: 'Xem hình' }).waitFor()
  const repair = await file(() => tap('Tạo phiếu'))
  await text('CHỈNH SỬA SỬA CHỮA PHÁT SINH')

  await approve('Đăng kiểm và bảo hiểm', inspection)
  await approve('Sửa chữa', repair)
  // After posting, the form stays open for editing; closing it leads back to the list with both
  // cards.
  await tap('Đóng')
  for (const code of [inspection, repair]) await driver.card(code).getByText('Đã duyệt', { exact: true }).waitFor()
})
