import { chromium, type Browser, type Page } from 'playwright-core'
import { preview, type PreviewServer } from 'vite'
import { afterAll, beforeAll } from 'vitest'

let server: PreviewServer
let browser: Browser
/** The built app, with sample data of its own for each test file. */
export let address: string

beforeAll(async () => {
  server = await preview({
    root: `${import.meta.dirname}/..`,
    build: { outDir: process.env.WWW ?? '.cache/www' },
    preview: { port: 0, strictPort: false },
    logLevel: 'error',
  })
  address = server.resolvedUrls!.local[0]
  browser = await chromium.launch({ executablePath: process.env.CHROMIUM ?? '/usr/bin/chromium' })
})
afterAll(async () => {
  await browser.close()
  await server.close()
})

/** A phone of its own for each call: nothing stored, nobody signed in. */
export async function openPhone(): Promise<Page> {
  const context = await browser.newContext({
    viewport: { width: 390, height: 844 },
    hasTouch: true,
    isMobile: true,
    locale: 'vi-VN',
  })
  const page = await context.newPage()
  page.setDefaultTimeout(15_000)
  await page.goto(address)
  return page
}

export async function signIn(page: Page, account: string, password = 'demo') {
  await page.getByPlaceholder('Tài khoản').fill(account)
  await page.getByPlaceholder('Mật khẩu').fill(password)
  await page.getByRole('button', { name: 'ĐĂNG NHẬP' }).click()
}
