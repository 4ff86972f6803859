/*
 * Plays a dispatcher and a driver at once, each on a phone of their own. The dispatcher adds an
 * order to the running trip, splits it, lowers an amount, sends a part elsewhere, unloads goods at
 * a yard and removes the order. After each change the test waits for the toast, so that the driver
 * does not look too early, and then checks what he sees. Each change builds on the state that the
 * last one left.
 */
import { expect, test } from 'vitest'
import { toast } from './browser'
import { phoneOf, runningTrip, type Phone } from './phone-of'

const order = 'DH-103'
const place = 'Nhà phân phối Tiền Giang'
const otherPlace = 'Tạp hóa Út Mười'

/** The goods at a stop of the driver's running trip. */
async function look({ page, tab }: Phone, stop: string, found: RegExp) {
  // Going to another tab and back opens the list again, so the driver does not look at the trip as
  // it was before the change.
  await tab('Đã nhận')
  await tab('Đang chạy')
  await page.getByText(stop, { exact: true }).first().click()
  await page.getByText('VÀO').waitFor()
  await page.getByRole('row').filter({ hasText: found }).first().waitFor()
  await page.goBack()
}

test('what the dispatcher changes on a running trip, its driver finds at the stop', async () => {
  const [driver, office] = await Promise.all([phoneOf('driver'), phoneOf('dispatcher')])
  const { page, tap, see, pick } = office
  const done = () => toast(page, 'Thao tác thành công !!!')
  // Once the order is split, several buttons carry the same name. `at` picks one, counted from 0.
  const change = async (entry: string, at = 0) => {
    await page
      .getByRole('button', { name: `Sửa ${order}` })
      .nth(at)
      .click()
    await tap(entry)
  }
  await tap('GIÁM SÁT TẢI')
  await office.tab('Danh sách chuyến')
  await see('CHI TIẾT')
  await page.getByPlaceholder('Nhập mã chuyến').fill(runningTrip())
  await page.keyboard.press('Enter')
  // The search must have narrowed the list to one trip, or the tap could open another.
  await expect.poll(() => page.getByRole('button', { name: 'CHI TIẾT' }).count()).toBe(1)
  await tap('CHI TIẾT')
  await page.getByRole('button', { name: 'Thêm đơn' }).first().click()
  await page
    .getByRole('checkbox', { name: new RegExp(order) })
    .first()
    .check()
  await tap('Thêm 1')
  await done()
  // The `$` ties 70 to the end of the row, so the same digits elsewhere in it do not count.
  await look(driver, place, /DH-103.*70$/)

  await change('Tách đơn')
  // Of the 70, 20 go into a part of their own and 50 remain.
  await page.getByRole('dialog').getByRole('textbox').fill('20')
  await tap('Tách')
  await done()
  // The two parts still add up to 70.
  await look(driver, place, /DH-103.*70$/)

  await change('Chỉnh sửa sản lượng', 1)
  await page.getByLabel('SL chở').fill('18')
  await tap('Lưu')
  await done()
  await look(driver, place, /Gói\s*18/)

  await change('Đổi thông tin điểm', 1)
  await pick(/^Đối tác giao/, otherPlace)
  await page.getByRole('button', { name: new RegExp(`^Điểm giao.*${otherPlace}`) }).waitFor()
  await tap('Lưu')
  await toast(page, 'Đổi thông tin điểm thành công')
  await look(driver, otherPlace, /Gói\s*18/)

  await page.getByRole('button', { name: 'Rã hàng' }).first().click()
  await pick(/^Chọn bãi xe/, 'Bãi xe Bến Lức')
  await tap(/^Chọn các điểm/)
  await page.getByRole('option', { name: place }).click()
  await tap('Áp dụng', 'Lưu')
  await done()
  await driver.tab('Đã nhận')
  await driver.tab('Đang chạy')
  // The yard is awaited first: on a list that is still empty the count below would be 0 at once
  // and prove nothing.
  await driver.see('Bãi xe Bến Lức')
  await expect.poll(() => driver.page.getByText(place).count()).toBe(0)

  // This takes the last goods from `otherPlace`, so that stop vanishes while the yard stays.
  await change('Xóa đơn')
  await done()
  await driver.tab('Đã nhận')
  await driver.tab('Đang chạy')
  await driver.see('Bãi xe Bến Lức')
  await expect.poll(() => driver.page.getByText(otherPlace).count()).toBe(0)

  await page.getByRole('tab', { name: 'LỘ TRÌNH' }).click()
  await page.locator('.plate').waitFor()
  await expect.poll(() => page.locator('.pin').count()).toBeGreaterThan(3)
})
