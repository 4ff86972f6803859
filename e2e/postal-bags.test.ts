/*
 * Plays handovers of mail bags between phones that are open at the same time, so that what one
 * confirms has to turn up on another. `by` wraps a page in small helpers, and the tests compare
 * the bag codes shown in a dialog with codes that `bag` builds or that are written out. The steps
 * depend on their order: the driver can unload bag 5 at the last office because the staff of the
 * middle one loaded it before.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { openPhone, signIn, tapper } from './browser'
import { showCode } from './camera'

const by = (page: Page) => ({
  tap: tapper(page),
  title: (text: string) => page.locator('header h1', { hasText: text }).waitFor(),
  // Reads the column of the topmost dialog at once, without waiting for rows, which is why the
  // tests poll it. White space around a code would fail the comparison, so it is trimmed.
  codes: () =>
    page
      .getByRole('dialog')
      .last()
      .locator('td.code')
      .allTextContents()
      .then(codes => codes.map(code => code.trim())),
  // Enters codes by hand, one after another. It returns right after the last Enter, so the caller
  // has to wait for a message or poll `codes` to learn the outcome.
  async type(...codes: string[]) {
    const field = page.getByPlaceholder('Nhập tay mã BD10')
    for (const code of codes) {
      // The field is emptied once the code before has been taken.
      await expect.poll(() => field.inputValue()).toBe('')
      await field.fill(code)
      await page.keyboard.press('Enter')
    }
  },
  async chooseAll() {
    const options = page.getByRole('option')
    // `all()` takes the options present at that moment and does not wait; called too early it
    // would choose nothing.
    await options.first().waitFor()
    for (const option of await options.all()) await option.click()
  },
})

const [first, between, last] = ['700100', '850000', '900000']
/**
 * Origin, destination, a fixed middle part, and the number filled up to five digits: number 1 from
 * 700100 to 850000 gives 700100850000260900001.
 */
const bag = (from: string, to: string, number: number) => `${from}${to}2609${String(number).padStart(5, '0')}`

test('a postal driver and the staff of the post offices load, hand over and unload bags between three offices', async () => {
  const driver = await openPhone()
  const { tap, title, codes, type, chooseAll } = by(driver)
  const openStop = (name: RegExp) => driver.getByRole('button', { name }).click()
  await signIn(driver, 'bags')
  await driver.getByRole('tab', { name: 'Đang chạy' }).click()

  // Loads: three lists in one QR code, one by hand. A wrong one drops none of them.
  await openStop(/Tân Bình -- 700100/)
  await tap('SCAN BD10')
  // Bags 1 and 2 are bound for 850000, bag 3 for 900000.
  await showCode(
    driver,
    JSON.stringify({
      BD10: [1, 2, 3].map(i => ({ C: bag(first, i < 3 ? between : last, i), ST: i, SBG: 10, KLTT: 5, KLQD: 5 })),
      TT: '1/1',
    }),
  )
  await tap('SCAN QR BD10')
  await driver.locator('td.code').nth(2).waitFor()
  // Bag 4 starts at this office and is taken. Bag 5 starts at 850000 and is refused, so four rows
  // remain: the three scanned ones and bag 4.
  await type(bag(first, last, 4), bag(between, last, 5))
  await driver.getByText('Bưu cục hiện tại không thể thêm mã BD10 này').waitFor()
  await tap('OK')
  await expect.poll(codes).toHaveLength(4)
  await tap('Xác nhận')
  await driver.getByText('Xác nhận đến điểm?').waitFor()
  await tap('Đồng ý')
  await driver.getByText('Đã đến điểm').waitFor()
  await tap(/RA$/)
  await tap('Đồng ý')
  await title('Chuyến đang chạy')

  // The staff of the office between takes over what is for it, and loads more.
  const staff = await openPhone()
  const office = by(staff)
  await signIn(staff, 'postal')
  await staff.getByText('Theo dõi chuyến bưu chính').click()
  await staff.getByText('THU-3BC').click()
  const scan = (place: number) =>
    staff.locator('section.card').nth(place).getByRole('button', { name: 'SCAN BD10' }).click()
  await scan(1)
  // Bag 4 is bound for 900000, so the office at 850000 is refused it.
  await office.type(bag(first, last, 4))
  await staff.getByText('Sai mã BC GIAO').waitFor()
  await office.tap('OK')
  await office.tap('DS BD10 lên')
  // The list on offer holds just the bags for this office, so choosing everything yields 1 and 2.
  await office.chooseAll()
  await office.tap('Thêm')
  await expect.poll(office.codes).toEqual([bag(first, between, 1), bag(first, between, 2)])
  await office.tap('Xác nhận')
  await staff.getByRole('dialog').waitFor({ state: 'detached' })
  await scan(2)
  await office.type(bag(between, last, 5))
  await office.tap('Xác nhận')
  await staff.getByRole('dialog').waitFor({ state: 'detached' })

  // The driver unloads the rest at the last one.
  await openStop(/Cần Thơ -- 900000/)
  await tap('SCAN BD10')
  await tap('DS BD10 lên')
  await chooseAll()
  await tap('Thêm')
  // Bags 3 and 4 were loaded by this driver, bag 5 on the phone of the staff.
  await expect.poll(codes).toEqual([bag(first, last, 3), bag(first, last, 4), bag(between, last, 5)])
  await tap('Xác nhận')
  await driver.getByText('Xác nhận đến điểm?').waitFor()
  await tap('Đồng ý')
  await driver.getByText('Đã đến điểm').waitFor()
  await tap('SCAN BD10')
  // `nth` counts from zero, so this waits for a third saved mark, as many as there are bags.
  await driver.getByRole('img', { name: 'Đã lưu' }).nth(2).waitFor()
})

test('two drivers meet on the road: bags go over from one vehicle to the other, and both go on', async () => {
  const [giver, taker] = [await openPhone(), await openPhone()]
  const [gives, takes] = [by(giver), by(taker)]
  const openTransfers = async (page: Page, way: 'Chuyển tải' | 'Nhận Chuyển tải') => {
    await page.getByRole('tab', { name: 'Đang chạy' }).last().click()
    await page.getByRole('button', { name: 'Chuyển tải' }).click()
    // A name matches as a part by default, and 'Nhận Chuyển tải' contains 'Chuyển tải'; without
    // `exact` the shorter one would fit both buttons.
    await page.getByRole('dialog').getByRole('button', { name: way, exact: true }).click()
  }
  // Settles once no dialog is left on the page.
  const closed = (page: Page) => page.getByRole('dialog').first().waitFor({ state: 'detached' })
  await signIn(giver, 'mail')
  await signIn(taker, 'mailpartner')

  // The connection that one makes holds for both.
  await openTransfers(giver, 'Chuyển tải')
  await gives.tap('HIỆN BARCODE KẾT NỐI')
  await giver.getByText('DITHU-1', { exact: true }).waitFor()
  await gives.tap('Đóng')
  await openTransfers(taker, 'Nhận Chuyển tải')
  await showCode(taker, 'DITHU-1')
  await takes.tap('QUÉT BARCODE KẾT NỐI')
  await taker.getByText('Danh sách BD10 nhận chuyển tải').waitFor()
  // The giver tries again after the taker has scanned the code, and can then choose bags.
  await gives.tap('THỬ KẾT NỐI LẠI')
  await gives.tap('DS BD10 lên')
  const bags = ['70100070101026070001', '70100070103026072002']
  for (const code of bags) await giver.getByRole('option', { name: code }).click()
  await gives.tap('Thêm')
  await gives.tap('Xác nhận')
  await gives.tap('Đồng ý')
  await closed(giver)

  // The trip waits until the other driver has them.
  const toStop = (page: Page) => page.getByRole('button', { name: /Minh Phát -- 701010/ }).click()
  // The same click is made twice: here it meets a refusal, and after the taker has confirmed the
  // bags it opens the stop.
  await toStop(giver)
  await giver.getByText(/Chuyến thư đang có kết nối/).waitFor()
  await gives.tap('OK')
  await takes.type(...bags)
  await expect.poll(takes.codes).toEqual(bags)
  await takes.tap('Xác nhận')
  await takes.tap('Đồng ý')
  await closed(taker)
  await toStop(giver)
  await giver.getByText('Giao hàng tại').waitFor()

  await toStop(taker)
  await takes.tap('SCAN BD10')
  await takes.tap('DS BD10 lên')
  await taker.getByRole('option', { name: bags[0] }).waitFor()
})
