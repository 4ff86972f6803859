/*
 * Runs one story for two kinds of trips: the dispatcher changes, completes, starts and takes back
 * trips, and the driver's phone has to follow. Each row of the table holds the labels and steps in
 * which the kinds differ, and steps that one kind lacks are called with `?.`. Two trips are in
 * play: `planned`, read off the driver's phone, and `running`, which has to be completed before
 * the planned one starts.
 */
import { expect, test } from 'vitest'
import { toast } from './browser'
import { phoneOf, runningTrip, type Phone } from './phone-of'

/** The office confirms that only eight were loaded. Once it has given a reason, the truck leaves. */
async function confirmShort(office: Phone, driver: Phone) {
  await office.page.getByRole('button', { name: 'Vào điểm' }).first().click()
  await office.tap('Đồng ý', 'Xác nhận nhận hàng')
  await office.page.getByLabel('SL nhận').first().fill('8')
  await office.tap('Lưu')
  await office.page.getByRole('option', { name: 'Khách từ chối nhận' }).click()
  await office.tap('Lưu')
  await office.page.getByText('Đã rời điểm').waitFor()
  // Leaving the tab and coming back opens the running trip after the office has made its change.
  await driver.tab('Đã nhận')
  await driver.tab('Đang chạy')
  await driver.see('Đã rời điểm')
}

test.each([
  {
    account: 'driver',
    tile: 'GIÁM SÁT TẢI',
    change: 'Đổi xe',
    truck: /^Số xe/,
    to: ['Vận tải Nam Tiến', '51C-679.91'],
    /** The new truck brings a driver of its own. */
    keepDriver: ({ pick }: Phone) => pick(/^Tài xế/, 'Nguyễn Văn Tâm'),
    start: 'Bắt đầu chuyến (xe rời kho)',
    // A truck can also be changed while the trip is under way; this is tried with the first kind
    // alone.
    async onTheRoad({ see, pick }: Phone) {
      await pick(/^Số xe/, '51C-685.97')
      await see('51C-685.97')
    },
    complete: ({ tap }: Phone) => tap('Đồng ý'),
    then: confirmShort,
  },
  {
    account: 'container',
    tile: 'GIÁM SÁT CONTAINER',
    change: 'Đổi nhà xe',
    truck: /^Đầu kéo/,
    to: ['Vận tải Sông Hậu', '51C-680.92'],
    start: 'Bắt đầu chuyến',
    // This kind asks for a reason before it completes, where the other one just asks for consent.
    async complete({ page, tap }: Phone) {
      await page.getByRole('option', { name: 'Tài xế quên thao tác' }).click()
      await tap('Hoàn thành')
    },
  },
])('what the dispatcher does with the trips of $account shows on that phone', async trips => {
  const [driver, office] = await Promise.all([phoneOf(trips.account), phoneOf('dispatcher')])
  await driver.tab('Đã nhận')
  await driver.page.getByRole('heading', { name: 'Đã nhận lệnh' }).waitFor()
  // Two word characters, four digits, a hyphen and three digits. From a code such as AB1234-005
  // the first two characters, AB, are what `runningTrip` is given.
  const code = driver.page.getByText(/^\w{2}\d{4}-\d{3}$/).filter({ visible: true })
  const planned = (await code.first().textContent())!.trim()
  const running = runningTrip(planned.slice(0, 2))

  async function open(code: string) {
    await office.see('CHI TIẾT')
    const search = office.page.getByPlaceholder('Nhập mã chuyến')
    await search.click()
    await search.fill(code)
    await search.press('Enter')
    // Until the search has narrowed the list to one trip, the button could belong to another.
    await expect.poll(() => office.page.getByRole('button', { name: 'CHI TIẾT' }).count()).toBe(1)
    await office.tap('CHI TIẾT')
    await office.see('Thao tác')
  }
  const status = (text: string) => office.page.locator('header', { hasText: text }).last().waitFor()

  await office.tap(trips.tile)
  await office.tab('Danh sách chuyến')
  await open(planned)
  await office.tap(trips.change)
  await office.page.getByRole('dialog', { name: trips.change }).waitFor()
  const [vendor, plate] = trips.to
  await office.pick(/^Nhà xe/, vendor)
  // The truck is not picked here: choosing the vendor fills it in, and saving has to wait for
  // that.
  await expect.poll(() => office.textOf(trips.truck)).toContain(plate)
  await trips.keepDriver?.(office)
  await office.tap('Lưu', 'Đồng ý')
  await toast(office.page, 'Đổi thông tin thành công')
  await driver.tab('Đang chạy')
  await driver.tab('Đã nhận')
  await driver.page.getByRole('button', { name: 'CHI TIẾT' }).first().click()
  await driver.see(new RegExp(plate))
  await driver.tap('Quay lại')

  await office.tap('Quay lại')
  await open(running)
  await trips.onTheRoad?.(office)
  await office.tap('Thao tác', 'Hoàn thành')
  await trips.complete(office)
  await status('Hoàn thành')
  await driver.tab('Đang chạy')
  // The mark of the current stop has to be gone before the planned trip starts, or its return
  // further down would prove nothing.
  await driver.page.locator('[aria-current=step]').waitFor({ state: 'detached' })

  await office.tap('Quay lại')
  await open(planned)
  await office.tap(trips.start, 'Đồng ý')
  await status('Đang chạy')
  await driver.tab('Đã nhận')
  await driver.tab('Đang chạy')
  await driver.page.locator('[aria-current=step]').waitFor()
  // A row with a `then` method counts as a thenable, so awaiting the row itself would call that
  // method. Keep reading it through `trips`.
  await trips.then?.(office, driver)

  // Takes the trip back to the plan, so it shows among the accepted ones again, where it began.
  await office.tap('Thao tác', 'Hủy hoàn thành', 'Đồng ý')
  await status('Kế hoạch')
  await driver.tab('Đã nhận')
  await driver.see(planned)
})
