/*
 * Runs the app in a browser and records what its content security policy refuses: nothing during
 * ordinary use, and exactly the planted foreign parts in the second test. The array from watch()
 * keeps filling after it is returned, so watch() comes before the steps under test and the array
 * is read at the end.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { address, openPhone, signIn } from './browser'

/** Addresses that the page tried to load against its policy. */
async function watch(page: Page) {
  const refused: string[] = []
  await page.exposeFunction('tellRefusal', (what: string) => refused.push(what))
  await page.addInitScript(() =>
    addEventListener('securitypolicyviolation', event =>
      (window as unknown as { tellRefusal(what: string): void }).tellRefusal(
        `${event.violatedDirective} ${event.blockedURI}`,
      ),
    ),
  )
  // The init script takes effect only in documents loaded after it was added, so the open page is
  // loaded anew.
  await page.reload()
  return refused
}

test('the app needs nothing that its policy refuses', async () => {
  const page = await openPhone()
  const refused = await watch(page)
  await signIn(page, 'driver')
  await page.getByRole('button', { name: 'NHẬN LỆNH' }).first().waitFor()
  for (const name of ['map', 'photos', 'codes', 'select']) {
    await page.goto(`${address}playground.html#${name}`)
    // Going from one hash to the next keeps the same document; the reload starts each sample
    // afresh and waits for its requests to settle.
    await page.reload({ waitUntil: 'networkidle' })
  }
  expect(refused).toEqual([])
})

test('no stranger gets his page into the app: neither by a frame, nor by a form, nor by a script', async () => {
  const page = await openPhone()
  const refused = await watch(page)
  await page.evaluate(() => {
    document.body.insertAdjacentHTML(
      'beforeend',
      '<iframe src="https://stranger.example/"></iframe><form action="https://stranger.example/"></form><img src="data:," onerror="document.title = 1">',
    )
    document.querySelector('form')!.submit()
  })
  await expect
    .poll(() => refused.map(what => what.split(' ')[0]).sort(), { timeout: 10_000 })
    .toEqual(['form-action', 'frame-src', 'script-src-attr'])
  expect(page.url()).toContain(address)
})
