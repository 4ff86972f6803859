import { expect, test } from 'vitest'
import type { Page } from 'playwright-core'
import { openPhone, signIn } from './browser'

const order = (page: Page) => page.locator('ol > li > div > b').allTextContents()

/** Takes a row by its handle and lets it go further down or up, once it lies where it should. */
async function drag(page: Page, row: number, to: (start: number) => number, isThere?: () => Promise<unknown>) {
  const devtools = await page.context().newCDPSession(page)
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...touchPoints: { x: number; y: number }[]) =>
    devtools.send('Input.dispatchTouchEvent', { type, touchPoints })
  const { x, y } = (await page.locator('ol > li > button').nth(row).boundingBox())!
  const [left, top] = [x + 20, y + 30]
  await touch('touchStart', { x: left, y: top })
  for (let step = 1; step <= 10; step++) await touch('touchMove', { x: left, y: top + ((to(top) - top) * step) / 10 })
  await isThere?.()
  await touch('touchEnd')
}

/** At the lower edge of the screen the list runs on under the finger, until the row is the last one. */
const isLast = (page: Page) =>
  page.waitForFunction(() => {
    const top = (row: Element) => row.getBoundingClientRect().top
    const dragged = document.querySelector('ol > li.dragged')!
    return [...document.querySelectorAll('ol > li')].every(row => row === dragged || top(row) < top(dragged))
  })

test('a driver drags the stops into an order of his own, and the trip starts in it', async () => {
  const page = await openPhone()
  const title = (text: string) => page.locator('header h1', { hasText: text }).waitFor()
  const button = (name: string) => page.getByRole('button', { name, exact: true }).click()
  await signIn(page, 'sorts')
  await page.getByRole('tab', { name: 'Đã nhận' }).click()
  await button('CHI TIẾT')
  await button('BẮT ĐẦU')
  await page.getByText('Chọn bãi kết thúc').waitFor()
  await button('Chọn bãi')
  await page.getByText('Danh sách các bãi xe').waitFor()
  await button('Chọn bãi')
  await button('Đồng ý')
  await page.getByRole('textbox').fill('128500')
  await button('Đồng ý')
  await page.getByRole('dialog').waitFor({ state: 'detached' })

  await expect.poll(() => order(page)).toHaveLength(5)
  const [first, second, third, fourth, fifth] = await order(page)
  await drag(page, 0, start => start + 200)
  await expect.poll(() => order(page)).toEqual([second, first, third, fourth, fifth])
  await drag(
    page,
    0,
    () => 830,
    () => isLast(page),
  )
  const sorted = [first, third, fourth, fifth, second]
  await expect.poll(() => order(page)).toEqual(sorted)

  await button('Lưu')
  await title('Chuyến đang chạy')
  await expect.poll(() => page.locator('.card b').allTextContents()).toEqual([expect.any(String), ...sorted])
  // The way back leads to the accepted trips, not to a start that is over.
  await page.goBack()
  await title('Đã nhận lệnh')
})
