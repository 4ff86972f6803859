import { chromium, type Browser, type Page } from 'playwright-core'
import { preview, type PreviewServer } from 'vite'
import { afterAll, beforeAll } from 'vitest'

declare global {
  interface Window {
    /** The texts of the toasts that the page has shown, oldest first. */
    toasts: string[]
  }
}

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
  await page.addInitScript(noteToasts)
  await page.goto(address)
  return page
}

function noteToasts() {
  window.toasts = []
  let last: string | null | undefined
  new MutationObserver(() => {
    const text = document.querySelector('.toast')?.textContent
    if (text && text !== last) window.toasts.push(text)
    last = text
  }).observe(document, { childList: true, subtree: true, characterData: true })
}

/**
 * Waits until a toast has been shown, and is gone. A toast lasts a second and a half: a busy machine may look too late for
 * it, and the next one of the same text could not be told from it.
 */
export async function toast(page: Page, text: string) {
  await page.waitForFunction(text => {
    const place = window.toasts.findIndex(shown => shown.includes(text))
    window.toasts.splice(0, place + 1)
    return place >= 0
  }, text)
  await page.locator('.toast', { hasText: text }).waitFor({ state: 'detached' })
}

/**
 * Waits until nothing is loading. A screen that loads may show earlier records under its overlay: a click would choose one
 * of them, wait for the overlay to go, and then hit the wrong one.
 */
export const ready = (page: Page) => page.locator('.overlay').first().waitFor({ state: 'detached' })

/**
 * Taps buttons one after the other. Of several with the same name it takes the last one, which lies on top: one below a
 * menu that is still opening is left out.
 */
export const tapper =
  (page: Page) =>
  async (...names: (string | RegExp)[]) => {
    const inReach = page.locator(':not([inert] *)')
    for (const name of names) {
      await ready(page)
      await page.getByRole('button', { name, exact: true }).and(inReach).last().click()
    }
  }

/** Opens the next stop of the running trip from its board. */
export async function openNextStop(page: Page) {
  const next = page.locator('[aria-current=step] button').first()
  await next.waitFor()
  await ready(page)
  await next.click()
}

export async function signIn(page: Page, account: string, password = 'demo') {
  await page.getByPlaceholder('Tài khoản').fill(account)
  await page.getByPlaceholder('Mật khẩu').fill(password)
  await page.getByRole('button', { name: 'ĐĂNG NHẬP' }).click()
}
