/*
 * Takes a driver through a delivery trip, from the start to the empty list of running trips. The
 * trip that is already running has to be paused first; then a chosen one is started and its stops
 * are visited in the order in which the board lists them.
 */
import { expect, test } from 'vitest'
import type { Page } from 'playwright-core'
import { openPhone, signIn, toast } from './browser'

/** Opens a stop from the board, arrives and leaves. */
async function visit(page: Page, stop: string) {
  await page.getByText(stop, { exact: true }).click()
  await page.getByRole('button', { name: 'VÀO' }).click()
  await page.getByRole('button', { name: 'Đồng ý' }).click()
  await page.getByText('Đã đến điểm').waitFor()
  await page.getByRole('button', { name: 'RA', exact: true }).click()
  // Returns without waiting for what follows, as that differs: the board after most stops, the
  // message of completion after the last.
  await page.getByRole('button', { name: 'Đồng ý' }).click()
}

test('a driver starts a trip, takes it through two pick-ups and three deliveries, and it is over', async () => {
  const page = await openPhone()
  const title = (text: string) => page.locator('header h1', { hasText: text }).waitFor()
  await signIn(page, 'driver')

  // The trip that runs already makes room for another.
  await page.getByRole('tab', { name: 'Đang chạy' }).click()
  await page.getByLabel('Công cụ của chuyến').click()
  await page.getByText('Tạm dừng chuyến').click()
  await page.getByText('Xác nhận', { exact: true }).click()
  await title('Lệnh mới')

  // The one that asks nothing more of its driver before the start.
  await page.getByRole('tab', { name: 'Đã nhận' }).click()
  // The card is found by a part of its trip code, so its place in the list does not matter.
  await page.locator('section.card', { hasText: '-021' }).getByText('CHI TIẾT').click()
  await page.getByRole('button', { name: 'BẮT ĐẦU' }).click()
  await title('Chuyến đang chạy')

  const names = page.locator('.card b')
  // `allTextContents` does not wait, so the five names have to be there before they are read.
  await expect.poll(() => names.count()).toBe(5)
  const stops = await names.allTextContents()
  // The first four stops lead back to the board, known by its search field. The fifth is visited
  // apart, because it ends the trip.
  for (const stop of stops.slice(0, -1)) {
    await visit(page, stop)
    await page.getByPlaceholder('Nhập tên điểm nhận, điểm giao').waitFor()
  }
  await visit(page, stops[4])

  await toast(page, 'Đã hoàn thành chuyến !!!')
  await title('Đã nhận lệnh')
  await page.getByRole('tab', { name: 'Đang chạy' }).click()
  await toast(page, 'Chưa có chuyến đang chạy !!!')
})
