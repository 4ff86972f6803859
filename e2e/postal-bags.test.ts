import type { Page } from 'playwright-core'
import { toDataURL } from 'qrcode'
import { expect, test } from 'vitest'
import { openPhone, signIn } from './browser'

const by = (page: Page) => ({
  tap: (name: string | RegExp) => page.getByRole('button', { name }).last().click(),
  title: (text: string) => page.locator('header h1', { hasText: text }).waitFor(),
  codes: () =>
    page
      .getByRole('dialog')
      .last()
      .locator('td.code')
      .allTextContents()
      .then(codes => codes.map(code => code.trim())),
  async type(...codes: string[]) {
    for (const code of codes) {
      await page.getByPlaceholder('Nhập tay mã BD10').fill(code)
      await page.keyboard.press('Enter')
    }
  },
  /** The camera sees this QR code. */
  hold: async (text: string) =>
    page.evaluate(
      async address => {
        const image = Object.assign(new Image(), { src: address })
        await image.decode()
        const canvas = Object.assign(document.createElement('canvas'), { width: 1280, height: 960 })
        const draw = () => {
          const context = canvas.getContext('2d')!
          context.fillStyle = 'white'
          context.fillRect(0, 0, 1280, 960)
          context.drawImage(image, 280, 120, 720, 720)
        }
        setInterval(draw, 50)
        navigator.mediaDevices.getUserMedia = async () => canvas.captureStream()
      },
      await toDataURL(text, { width: 720 }),
    ),
})

const [first, between, last] = ['700100', '850000', '900000']
const bag = (from: string, to: string, number: number) => `${from}${to}2609${String(number).padStart(5, '0')}`

test('a postal driver and the staff of the post offices load, hand over and unload bags between three offices', async () => {
  const driver = await openPhone()
  const { tap, title, codes, type, hold } = by(driver)
  const openStop = (name: RegExp) => driver.getByRole('button', { name }).click()
  await signIn(driver, 'bags')
  await driver.getByText('Đang chạy', { exact: true }).click()

  // Loads: three lists in one QR code, one by hand. A wrong one drops none of them.
  await openStop(/Tân Bình -- 700100/)
  await tap('SCAN BD10')
  await hold(
    JSON.stringify({
      BD10: [1, 2, 3].map(i => ({ C: bag(first, i < 3 ? between : last, i), ST: i, SBG: 10, KLTT: 5, KLQD: 5 })),
      TT: '1/1',
    }),
  )
  await tap('SCAN QR BD10')
  await driver.locator('td.code').nth(2).waitFor()
  await type(bag(first, last, 4), bag(between, last, 5))
  await driver.getByText('Bưu cục hiện tại không thể thêm mã BD10 này').waitFor()
  await tap('OK')
  expect(await codes()).toHaveLength(4)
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
  await office.tap('Menu')
  await staff.getByText('Theo dõi chuyến bưu chính').click()
  await staff.getByText('THU-3BC').click()
  const scan = (place: number) =>
    staff.locator('section.card').nth(place).getByRole('button', { name: 'SCAN BD10' }).click()
  await scan(1)
  await office.type(bag(first, last, 4))
  await staff.getByText('Sai mã BC GIAO').waitFor()
  await office.tap('OK')
  await office.tap('DS BD10 lên')
  for (const option of await staff.getByRole('option').all()) await option.click()
  await office.tap('Thêm')
  expect(await office.codes()).toEqual([bag(first, between, 1), bag(first, between, 2)])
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
  for (const option of await driver.getByRole('option').all()) await option.click()
  await tap('Thêm')
  expect(await codes()).toEqual([bag(first, last, 3), bag(first, last, 4), bag(between, last, 5)])
  await tap('Xác nhận')
  await driver.getByText('Xác nhận đến điểm?').waitFor()
  await tap('Đồng ý')
  await driver.getByText('Đã đến điểm').waitFor()
  await tap('SCAN BD10')
  await driver.getByRole('img', { name: 'Đã lưu' }).nth(2).waitFor()
})
