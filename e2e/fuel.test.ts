/*
 * Follows one fuel request between two phones, the driver's and the dispatcher's. The code shown
 * on creation identifies its card on both. Approval has to be finished on the desk before the
 * driver opens the request and fills, and the card then moves from his open requests to the
 * history.
 */
import { expect, test } from 'vitest'
import { openPhone, signIn, tapper } from './browser'
import { choosePicture } from './camera'

test('a driver asks for 50 litres, has them approved, fills with code and pump photo, and finds the fill', async () => {
  const [cab, desk] = await Promise.all([openPhone(), openPhone()])
  const [tap, decide] = [tapper(cab), tapper(desk)]
  const card = (page: typeof cab, code: string) => page.locator('.card', { hasText: code })
  const pick = (name: string) => choosePicture(cab, () => tap(name), 'label.jpg')

  await signIn(cab, 'driver')
  await tap('Menu', 'Quản lí đổ dầu', 'YÊU CẦU ĐỔ DẦU', 'Tạo phiếu dầu')
  await cab.getByPlaceholder('Nhập số lượng').fill('50')
  await tap('Thêm chứng từ')
  await pick('Chọn hình ảnh chứng từ')
  await tap('Tạo phiếu')
  await cab.getByText('TẠO PHIẾU THÀNH CÔNG').waitFor()
  const code = (await cab
    .getByRole('dialog')
    .getByText(/^NL-\d+$/)
    .textContent())!.trim()
  await tap('Đóng')
  await card(cab, code).getByText('Mới tạo').waitFor()

  await signIn(desk, 'dispatcher')
  await decide('Menu', 'Duyệt phiếu', 'Nhiên liệu')
  await card(desk, code).getByText('50 lít').waitFor()
  await card(desk, code).getByRole('button', { name: 'Duyệt yêu cầu' }).click()
  await decide('Xác nhận')
  // The card leaving the approval list shows that the decision went through, so the driver can go
  // on.
  await expect.poll(() => card(desk, code).count()).toBe(0)

  await card(cab, code).getByRole('button', { name: 'CHI TIẾT' }).click()
  const filled = cab.getByPlaceholder('Nhập số lượng thực tế')
  // Waiting for the approved 50 first makes sure that the later change comes from the photo.
  await expect.poll(() => filled.inputValue()).toBe('50')
  await tap('Chụp hình trụ bơm')
  await pick('Chọn hình ảnh từ máy')
  // The photo changes the figure.
  await expect.poll(() => filled.inputValue()).toMatch(/^(?!50$)\d/)
  // Read only after the figure has changed, since the history is searched for this very text.
  const litres = await filled.inputValue()
  await cab.getByPlaceholder('Nhập số KM hiện tại').fill('128500')
  // The confirmation code keeps the digits of the request: NL-17 is entered as dau17.
  await cab.getByPlaceholder('Nhập mã xác nhận').fill(code.replace('NL-', 'dau'))
  await tap('Lưu')
  await expect.poll(() => card(cab, code).count()).toBe(0)

  await tap('Quay lại', 'LỊCH SỬ ĐỔ DẦU')
  await card(cab, code).getByText('Đã đổ').waitFor()
  await card(cab, code).getByText(litres, { exact: true }).waitFor()
})
