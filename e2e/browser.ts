import { chromium, type Browser, type Page } from 'playwright-core'
import { afterAll, beforeAll, inject } from 'vitest'

let browser: Browser
beforeAll(async () => void (browser = await chromium.launch({ executablePath: process.env.CHROMIUM ?? '/usr/bin/chromium' })))
afterAll(() => browser.close())

/** A phone of its own for each call: nothing stored, nobody signed in. */
export async function openPhone(): Promise<Page> {
  const context = await browser.newContext({ viewport: { width: 390, height: 844 }, hasTouch: true, isMobile: true, locale: 'vi-VN' })
  const page = await context.newPage()
  page.setDefaultTimeout(15_000)
  await page.goto(inject('address'))
  return page
}

export async function signIn(page: Page, account: string, password = 'demo') {
  await page.getByPlaceholder('Tài khoản').fill(account)
  await page.getByPlaceholder('Mật khẩu').fill(password)
  await page.getByRole('button', { name: 'ĐĂNG NHẬP' }).click()
}
