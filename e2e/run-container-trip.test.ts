import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { openPhone, signIn } from './browser'

const title = (page: Page, text: string) => page.locator('.van-nav-bar__title', { hasText: text }).waitFor()
const agree = (page: Page, question: string) => page.getByRole('dialog', { name: 'Thông báo' }).filter({ hasText: question }).getByRole('button', { name: 'Đồng ý', exact: true }).click()

/** The stops that are still to come, as the board names them. */
const ahead = async (page: Page) => {
  await page.locator('[aria-current=step]').waitFor()
  return page.locator('section.card', { hasText: 'Đang kế hoạch' }).locator('b').first().page().locator('section.card', { hasText: 'Đang kế hoạch' }).count()
}

test('placeholder', async () => {
  const page = await openPhone()
  await signIn(page, 'container')
  expect(await ahead(page)).toBe(0)
  await title(page, '')
  await agree(page, '')
})
