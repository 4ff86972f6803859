/*
 * Closes the orders of one stop by refusing, postponing and delivering, once on the driver's own
 * word and once with the dispatcher's approval. standAt() signs in, opens the stop and returns the
 * actions that both tests are built from. The last order is always delivered by deliverLast(),
 * after which isOnWay() checks that the driver has left the stop without a step of his own.
 */
import { expect, test } from 'vitest'
import type { Page } from 'playwright-core'
import { address, openNextStop, openPhone, ready, signIn, tapper } from './browser'
import { choosePicture } from './camera'

/** The stop that the driver stands at, and what he does with its orders. */
async function standAt(driver: string) {
  const page = await openPhone()
  await signIn(page, driver)
  const tap = tapper(page)
  // Several orders show the same button at once, and this takes the topmost after the page has
  // become ready.
  const tapFirst = async (name: string) => {
    await ready(page)
    await page.getByRole('button', { name, exact: true }).first().click()
  }
  // The methods call each other through this constant and not through 'this', so the tests may
  // take them out of the object.
  const stop = {
    page,
    tap,
    tapFirst,
    see: (text: string | RegExp) => page.getByText(text).first().waitFor(),
    async open() {
      await openNextStop(page)
      await stop.see('Giao hàng tại')
    },
    /** To the stop as a whole. */
    back: () => page.locator('main footer').getByRole('button', { name: 'Quay lại' }).click(),
    async photograph() {
      await choosePicture(page, () => page.getByText('Chọn hình ảnh chứng từ').click(), 'side.jpg')
      await page.getByRole('button', { name: 'Xem hình' }).waitFor()
    },
    /** Fills in the card of the first order. */
    async explain(opens: string, reason: string) {
      await tapFirst(opens)
      // Postponing asks for the kind of delay before the reason; the other ways go straight to the
      // reason.
      if (opens === 'Hẹn giao lại') await page.getByText('Hẹn giao khác ngày').click()
      await page.getByRole('combobox').selectOption({ label: reason })
    },
    /** The last order is handed over with its empties, and a photo that has to be taken again. */
    async deliverLast() {
      await tap('Xác nhận giao hàng', 'Xác nhận thu tiền, giao hàng', 'Đã thu đủ vỏ', 'Chụp chứng từ')
      await stop.photograph()
      await tap('Xóa ảnh', 'Xác nhận')
      // The old photo must be gone first, or the wait in the next photograph() would be met by it.
      await page.getByRole('button', { name: 'Xem hình' }).waitFor({ state: 'detached' })
      // With no photo left, finishing leads to the question for one again, and the order stays
      // open until the second photo.
      await tap('Hoàn thành giao hàng', 'Chụp chứng từ')
      await stop.photograph()
      await tap('Hoàn thành giao hàng', 'Đồng ý')
      await stop.see(/đã được xác nhận giao hàng thành công/)
      await tap('OK')
    },
  }
  await page.getByRole('tab', { name: 'Đang chạy' }).click()
  await stop.open()
  return stop
}

/** The driver is back on his trip, and the next stop is still to come. */
async function isOnWay(page: Page) {
  await page.getByPlaceholder('Nhập tên điểm nhận, điểm giao').waitFor()
  // The marked step must be the next stop, so merely returning to the trip is not enough.
  await expect.poll(() => page.locator('[aria-current=step]').textContent()).toContain('Siêu thị Bình An Quận 8')
}

test('a driver closes the three orders of a stop in three ways, and leaves with the last one', async () => {
  const { page, tap, tapFirst, see, back, explain, photograph, deliverLast } = await standAt('smallorders')
  await tap('Hủy giao')
  await see('Chú ý:')
  await explain('Hủy giao', 'Khách từ chối nhận')
  await tap('Hủy giao đơn này', 'Chụp chứng từ')
  await photograph()
  await tap('Xác nhận hủy', 'Đồng ý')
  await see(/đã được xác nhận hủy giao thành công/)
  await tap('OK')

  await back()
  await tap('Giao hàng sau')
  await explain('Hẹn giao lại', 'Hết giờ nhận hàng')
  // The first press, within explain(), opened the card; this one, under the same name, sends it on
  // to the photo.
  await tapFirst('Hẹn giao lại')
  await tap('Chụp chứng từ')
  await photograph()
  await tap('Xác nhận hẹn hàng', 'Đồng ý')
  await see(/đã được xác nhận hẹn giao thành công/)
  await tap('OK')

  await back()
  await deliverLast()
  await isOnWay(page)
})

test('what the dispatcher has to allow waits for him, and the stop is left with the last order', async () => {
  const { page, tap, tapFirst, see, open, explain, deliverLast } = await standAt('asksfororders')
  await tap('Hủy giao')
  await see('Chú ý:')
  await explain('Hủy giao', 'Khách từ chối nhận')
  await tap('Gửi đề nghị', 'Đồng ý')
  await see('Đang chờ duyệt')
  await tap('Giao hàng sau')
  // explain() would open the first card, so its steps are repeated here for the second.
  await page.getByRole('button', { name: 'Hẹn giao lại' }).nth(1).click()
  await page.getByText('Hẹn giao khác ngày').click()
  await page.getByRole('combobox').selectOption({ label: 'Hết giờ nhận hàng' })
  await tapFirst('Gửi đề nghị')
  await tap('Đồng ý')
  // Index 1 means two waiting marks, so both requests are in before the office page is opened.
  await page.getByText('Đang chờ duyệt').nth(1).waitFor()

  const office = await page.context().newPage()
  await office.goto(`${address}dev/requests`)
  for (const i of [0, 1]) {
    const allow = office.locator('p').nth(i).getByRole('button', { name: 'approved' })
    await allow.click()
    // Waits for the answer to be taken before the next request, or the closing of the page,
    // follows.
    await office.locator('p').nth(i).locator('button[disabled]', { hasText: 'approved' }).waitFor()
  }
  await office.close()
  await tapFirst('Quay lại')
  // The stop is opened anew to continue with the approved answers.
  await open()
  await deliverLast()
  await isOnWay(page)
})
