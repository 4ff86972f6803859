import { expect, test } from 'vitest'
import type { Locator, Page } from 'playwright-core'
import { address, openPhone, signIn } from './browser'

/**
 * Waits until the app shows this, with no request under way, and closes every notice of a lost line. Between two requests
 * the app looks ready for a moment, so three looks in a row have to find it so.
 */
async function see(page: Page, wanted: Locator) {
  const notice = page.getByRole('dialog', { name: 'Thông báo' }).getByRole('button', { name: 'OK' })
  let looks = 0
  await expect
    .poll(
      async () => {
        const isReady = !(await notice.isVisible()) && !(await page.locator('.overlay').first().isVisible())
        if (await notice.isVisible()) await notice.click()
        looks = isReady && (await wanted.first().isVisible()) ? looks + 1 : 0
        return looks
      },
      { timeout: 20_000, interval: 150 },
    )
    .toBe(3)
}

test('on a line that loses every third write a driver takes a trip to its end, and no step counts twice', async () => {
  const page = await openPhone()
  const accepted: string[] = []
  page.on('response', async response => {
    if (!response.url().endsWith('Distribution_Action')) return
    const { action } = response.request().postDataJSON() as { action: { ActionType: string; OPSLocationID?: number } }
    const reply = (await response.json().catch(() => undefined)) as { Error?: string } | undefined
    if (reply && !reply.Error) accepted.push(`${action.ActionType} ${action.OPSLocationID ?? ''}`)
  })
  const title = (text: string) => page.locator('header h1', { hasText: text })
  const button = (name: string) => page.getByRole('button', { name, exact: true })
  await signIn(page, 'driver')
  await page.getByRole('tab', { name: 'Đang chạy' }).click()
  await page.getByLabel('Công cụ của chuyến').click()
  await page.getByText('Tạm dừng chuyến').click()
  await button('Xác nhận').click()
  await title('Lệnh mới').waitFor()
  const spoil = (fault: 'lost' | 'cut') =>
    page.request.post(`${address}dev/line`, { data: { reach: 'writes', fault, every: 3 } })
  await spoil('lost')

  await page.getByRole('tab', { name: 'Đã nhận' }).click()
  await page.locator('section.card', { hasText: '-021' }).getByText('CHI TIẾT').click()
  const started = title('Chuyến đang chạy')
  for (let tries = 0; tries < 3 && !(await started.isVisible()); tries++) {
    await see(page, button('BẮT ĐẦU').or(started))
    if (await button('BẮT ĐẦU').isVisible()) await button('BẮT ĐẦU').click()
    await see(page, started).catch(() => {})
  }

  const board = page.getByPlaceholder('Nhập tên điểm nhận, điểm giao')
  const over = page.getByRole('tab', { name: 'Đã nhận', selected: true })
  await see(page, page.locator('.card .stop'))
  const stops = await page.locator('.card .stop b').allTextContents()
  expect(stops).toHaveLength(5)
  for (const stop of stops) {
    // From here on the spoilt writes do not even reach the server.
    if (stop === stops[2]) await spoil('cut')
    // The board may have opened under the notice of a departure whose answer was lost.
    const row = page.locator('.card .stop', { hasText: stop })
    await see(page, row)
    await row.click()
    // Each step is taken until the screen says that it has been.
    for (const [step, done] of [
      ['VÀO', page.getByText('Đã đến điểm')],
      ['RA', board.or(over)],
    ] as const) {
      while (!(await done.first().isVisible())) {
        await see(page, button(step).or(done))
        if (await done.first().isVisible()) break
        await button(step).click()
        await button('Đồng ý').click()
        await see(page, done.or(page.locator('.steps button.next', { hasText: step })))
      }
    }
  }
  await see(page, over)
  const steps = accepted.filter(entry => /^location(come|leave)/.test(entry))
  expect(new Set(steps).size).toBe(steps.length)
}, 120_000)
