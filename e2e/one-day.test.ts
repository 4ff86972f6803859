/*
 * Plays one trip through five people on five phones: the office changes it, the driver runs it,
 * the warehouse checks its goods, the guard lets the truck in and out, and the customer confirms
 * and rates it. The trip code is what they find it by, and each acts on what the one before has
 * left behind, so the order of the blocks matters. At the end the office must see the delivered
 * quantity and the collected cash.
 */
import { expect, test } from 'vitest'
import { openNextStop, toast } from './browser'
import { phoneOf, type Phone } from './phone-of'

const driver = 'Nguyễn Văn Tâm'
const truck = '51C-682.94'
const cash = '840,000'

/** A trip of another driver, which begins in three hours. */
const code = `DT${new Date(Date.now() + 3 * 3_600_000).toISOString().slice(2, 7).replace('-', '')}-002`

/**
 * Some lists search only on Enter, so filling the field is followed by the key; fill() has left
 * the focus there.
 */
async function enter({ page }: Phone, hint: string, text: string) {
  await page.getByPlaceholder(hint).fill(text)
  await page.keyboard.press('Enter')
}
const cardOf = ({ page }: Phone, text: string) => page.locator('.card', { hasText: text })

async function openTrip(office: Phone) {
  await enter(office, 'Nhập mã chuyến', code)
  // Waits until the search has left a single trip, so that the tap cannot open one from the
  // unfiltered list.
  await expect.poll(() => office.page.getByRole('button', { name: 'CHI TIẾT' }).count()).toBe(1)
  await office.tap('CHI TIẾT')
  await office.see('Thao tác')
}

/** Finds the truck at the end of a long list, and lets it pass. */
async function moveTruck(guard: Phone, step: string) {
  const card = cardOf(guard, truck)
  const steps = guard.page.getByRole('button', { name: step })
  await steps.first().waitFor()
  await expect
    .poll(async () => {
      // Each round scrolls to the last button so far and counts again, until the list has grown
      // far enough to hold the truck.
      await steps.last().scrollIntoViewIfNeeded()
      return card.count()
    })
    .toBe(1)
  await card.getByRole('button', { name: step }).click()
  await guard.tap('Đồng ý')
  // The card leaves this list once the step is done; the next step looks for it under another tab.
  await card.waitFor({ state: 'detached' })
}

async function arrive({ page, tap, see }: Phone) {
  await openNextStop(page)
  await tap('VÀO', 'Đồng ý')
  await see('Đã đến điểm')
}
/**
 * Does not wait for the departure to show; what follows has to wait for its own sign.
 */
const leave = ({ tap }: Phone) => tap('RA', 'Đồng ý')

test('an order goes from the office through the whole company, and all tell the same of it', async () => {
  const people = ['dispatcher', 'driver', 'warehouse', 'guard', 'customer']
  // The results come in the order of the accounts, so both lists must be kept in step.
  const [office, cab, stock, guard, customer] = await Promise.all(people.map(phoneOf))
  await office.tap('GIÁM SÁT TẢI')
  await office.tab('Danh sách chuyến')
  await office.see('CHI TIẾT')
  await openTrip(office)
  await office.page.getByRole('button', { name: 'Thêm đơn' }).first().click()
  await office.page.getByRole('checkbox', { name: /DH-103/ }).check()
  await office.tap('Thêm 1')
  await toast(office.page, 'Thao tác thành công !!!')
  await office.tap('Đổi xe')
  // With this truck and driver the trip passes to the person on the cab phone, who finds it among
  // his own below.
  await office.pick(/^Số xe/, truck)
  await office.pick(/^Tài xế/, driver)
  await office.tap('Lưu', 'Đồng ý')
  await toast(office.page, 'Đổi thông tin thành công')

  await cab.tab('Đang chạy')
  await cab.tap('Công cụ của chuyến')
  // His running trip is put aside before he takes and starts this one.
  await cab.page.getByText('Tạm dừng chuyến').click()
  await cab.page.getByText('Xác nhận', { exact: true }).click()
  await cardOf(cab, code).getByRole('button', { name: 'NHẬN LỆNH' }).click()
  await cab.tap('Đồng ý')
  await cab.tab('Đã nhận')
  await cardOf(cab, code).getByRole('button', { name: 'CHI TIẾT' }).click()
  await cab.tap('BẮT ĐẦU')
  await arrive(cab)

  await stock.tap('Menu', 'Kiểm tra hàng chuyến')
  await enter(stock, 'Nhập mã chuyến', code)
  await stock.see('Chưa kiểm')
  // Reading all texts does not wait, hence the wait for 'Chưa kiểm' before it. The pattern finds
  // the trip's own order, whose number is not known here, and the added DH-103.
  const orders = await stock.page.getByText(/^(SO\d+|DH-103)$/).allTextContents()
  expect(orders).toHaveLength(2)
  await stock.tap('Kiểm tra đơn hàng')
  for (const order of orders) {
    await enter(stock, 'Nhập mã đơn hàng', order)
    // Each order must stand in the table before the next one is typed into the same field.
    await stock.page.getByRole('cell', { name: order }).waitFor()
  }
  await stock.tap('Đồng ý', 'Bàn giao', 'Đồng ý')
  await toast(stock.page, 'Xác nhận bàn giao thành công!')

  await guard.tap('Menu', 'Đăng tài')
  await guard.page.getByText('MÃ CHUYẾN').click()
  await guard.page.getByRole('textbox').fill(code)
  await guard.tap('ĐĂNG KÝ', 'Không kết hợp')
  await guard.see(driver)
  await guard.tap('Menu', 'Quản lý xe ra vào cổng')
  await moveTruck(guard, 'Cho xe vào cổng')
  await guard.tab('Đã vào cổng')
  await moveTruck(guard, 'Xe ra cổng')

  // The truck is through the gate, so the driver leaves the first stop, passes the second and
  // collects the cash at the third.
  await leave(cab)
  await arrive(cab)
  await leave(cab)
  await arrive(cab)
  await cab.tap('XÁC NHẬN COD', 'Đã thu tiền', 'Lưu')
  await cab.see('Số tiền đã thu')

  await customer.tap('Danh sách chuyến')
  await enter(customer, 'Nhập mã chuyến', code)
  await cardOf(customer, driver).getByRole('button', { name: 'CHI TIẾT' }).click()
  await customer.tap('Nhận hàng', 'Lưu')
  await customer.see('Đã xác nhận nhận hàng')
  await customer.tap('Quay lại', 'ĐÁNH GIÁ')
  await customer.page.getByRole('radiogroup', { name: 'Đánh giá' }).getByRole('radio').last().click()
  await customer.tap('Hoàn tất')
  await customer.page.getByRole('dialog').waitFor({ state: 'detached' })

  await office.tap('Quay lại')
  // Opened anew, so that the quantities come from after the delivery.
  await openTrip(office)
  await office.see('Chở 70 / 70, giao 70 Gói')
  await office.tap('Quay lại', 'Quay lại', 'Menu', 'Quản lý COD')
  await enter(office, 'Nhập mã chuyến', code)
  await cardOf(office, 'Đã thu khách hàng').getByText(cash).waitFor()
})
