/*
 * Takes one driver through the life of his trips: an offer refused, another accepted, the running
 * one paused and resumed. A second test leaves the map in the middle of its zoom and listens for
 * uncaught errors. Both work through the visible texts and wait for the page to change before the
 * next step.
 */
import { expect, test } from 'vitest'
import { openPhone, signIn, toast } from './browser'

test('a delivery driver takes a trip, refuses one, pauses the running one and takes it up again', async () => {
  const page = await openPhone()
  const button = (name: string) => page.getByRole('button', { name, exact: true })
  const tab = (name: string) => page.getByRole('tab', { name })
  await signIn(page, 'driver')

  await tab('Lệnh mới').click()
  const cards = page.locator('.card')
  await button('NHẬN LỆNH').first().waitFor()
  // The count is read once, after the first offer has appeared; the refusal must bring it down by
  // exactly one.
  const offered = await cards.count()
  await button('TỪ CHỐI').first().click()
  await button('Đồng ý').click()
  await page.getByPlaceholder('Nhập lý do').fill('Xe đang sửa')
  await button('Lưu').click()
  await expect.poll(() => cards.count()).toBe(offered - 1)

  // The code is read before accepting, because the button that marks the card as an offer is then
  // used up. It finds the same card again afterwards.
  const code = (await cards.filter({ hasText: 'NHẬN LỆNH' }).first().locator('header b').textContent())!
  await button('NHẬN LỆNH').first().click()
  await page.getByPlaceholder('Nhập họ và tên tài xế').fill('Trần Văn Tư')
  await page.getByPlaceholder('Nhập số điện thoại').fill('0903111222')
  await button('Xác nhận').click()
  await button('Đồng ý').click()
  await page.getByText('Đã nhận lệnh').first().waitFor()
  await cards.filter({ hasText: code }).waitFor()

  await tab('Đang chạy').click()
  await page.getByLabel('Công cụ của chuyến').click()
  // The title is kept so that the resumed trip can be told from any other.
  const running = await page.locator('header h1').textContent()
  await page.getByText('Tạm dừng chuyến').click()
  await button('Xác nhận').click()
  await toast(page, 'Chuyến đã được tạm dừng')
  await tab('Lệnh mới').click()
  await button('TIẾP TỤC CHẠY CHUYẾN').first().click()
  await page.getByLabel('Công cụ của chuyến').waitFor()
  await expect.poll(() => page.locator('header h1').textContent()).toBe(running)
})

test('a map that is left while it zooms leaves no error behind', async () => {
  const page = await openPhone()
  const errors: string[] = []
  page.on('pageerror', ({ message }) => errors.push(message))
  await signIn(page, 'driver')
  await page.getByRole('button', { name: 'Bản đồ lộ trình' }).first().click()
  await page.getByTitle('Phóng to').waitFor()
  // All on the page itself: the library ends its zoom after a quarter of a second.
  await page.evaluate(async () => {
    document.querySelector<HTMLElement>('[title="Phóng to"]')!.click()
    // The tab must be clicked while the zoom class is present, so the page is looked at again on
    // each frame.
    while (!document.querySelector('.leaflet-zoom-anim')) await new Promise(requestAnimationFrame)
    for (const tab of document.querySelectorAll<HTMLElement>('[role=tab]'))
      if (tab.textContent!.includes('Đã nhận')) tab.click()
  })
  await page.getByText('Đã nhận lệnh').first().waitFor()
  // Twice the quarter second of the zoom, so that a late callback on the removed map would have
  // raised its error by now.
  await page.waitForTimeout(500)
  expect(errors).toEqual([])
})
