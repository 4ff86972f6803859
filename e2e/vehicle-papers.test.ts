/*
 * Passes one repair request back and forth between a driver and the office: filed with a photo,
 * returned with a remark, corrected and approved. Both phones stay open throughout, and the code
 * read off the driver's form is how either side finds the request. Each side waits for what the
 * other has written before it goes on.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { openPhone, signIn, tapper, toast } from './browser'
import { choosePicture } from './camera'

const by = (page: Page) => ({
  tap: tapper(page),
  text: (text: string | RegExp) => page.getByText(text).first().waitFor(),
  /** The card of a receipt in a list. */
  card: (code: string) => page.locator('.card', { hasText: code }),
})

test('a driver asks for a repair with a photo, the office has it corrected, and approves it', async () => {
  const [cab, desk] = await Promise.all([openPhone(), openPhone()])
  const [driver, office] = [by(cab), by(desk)]

  await signIn(cab, 'driver')
  await driver.tap('Menu', 'Yêu cầu đội xe', 'Tạo yêu cầu')
  await cab.getByRole('option', { name: 'Yêu cầu sửa chữa' }).click()
  await driver.tap('Lưu')
  await cab.getByPlaceholder('Nhập nội dung sửa chữa').fill('Thay gương trái')
  await cab.getByPlaceholder('Nhập ghi chú').fill('Vỡ ở bãi')
  await driver.tap('XÁC NHẬN')
  await choosePicture(cab, () => driver.tap('Chọn hình ảnh từ máy'), 'side.jpg')
  await driver.text('CHỈNH SỬA YÊU CẦU SỬA CHỮA')
  // The office looks at the photo next, so it has to be sent by then.
  await cab.getByText('Hình ảnh chưa gửi').waitFor({ state: 'hidden' })
  // `textContent` keeps the white space around the code, which would spoil the label of the button
  // built from it.
  const code = (await cab.getByText(/^SC-\d+$/).textContent())!.trim()

  await signIn(desk, 'dispatcher')
  await office.tap('Menu', 'Duyệt phiếu', 'Sửa chữa', `Mở phiếu ${code}`)
  await office.tap('Xem hình')
  // An image in the dialog shows that the photo has reached the office.
  await desk.getByRole('dialog').locator('img').waitFor()
  await office.tap('Đóng', 'Yêu cầu sửa')
  await desk.getByRole('textbox').last().fill('Ghi rõ loại gương')
  await office.tap('Xác nhận')
  await toast(desk, 'Thao tác thành công!')

  await driver.tap('Quay lại')
  // The office's remark appears on the card in the driver's list.
  await driver.card(code).getByText('Ghi rõ loại gương').waitFor()
  await driver.card(code).getByRole('button', { name: 'CHI TIẾT' }).click()
  await cab.getByPlaceholder('Nhập ghi chú').fill('Vỡ ở bãi, gương có sưởi')
  await driver.tap('XÁC NHẬN')
  await toast(cab, 'Sửa yêu cầu sửa chữa thành công !!!')

  await office.tap('Quay lại')
  // Waiting for the new note makes sure that the corrected request is on the screen before it is
  // approved.
  await office.card(code).getByText('Vỡ ở bãi, gương có sưởi').waitFor()
  await office.card(code).getByRole('button', { name: 'Duyệt', exact: true }).click()
  await office.tap('Xác nhận')
  // Once approved, the request is no longer among those that wait for the office.
  await expect.poll(() => office.card(code).count()).toBe(0)

  await driver.tap('Quay lại')
  await driver.card(code).getByText('Đã duyệt', { exact: true }).waitFor()
})
