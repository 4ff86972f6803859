import { openPhone, ready, signIn, tapper } from './browser'

/** Somebody with his phone, beside others with theirs. */
export async function phoneOf(account: string) {
  const page = await openPhone()
  await signIn(page, account)
  const tap = tapper(page)
  return {
    page,
    tap,
    async tab(name: string) {
      await ready(page)
      await page.getByRole('tab', { name }).last().click()
    },
    see: (text: string | RegExp) => page.getByText(text).last().waitFor(),
    async pick(field: RegExp, row: string) {
      await tap(field)
      await page.getByRole('option', { name: row }).click()
      await page.getByRole('option').first().waitFor({ state: 'detached' })
    },
    textOf: (field: RegExp) => page.getByRole('button', { name: field }).last().textContent(),
  }
}
export type Phone = Awaited<ReturnType<typeof phoneOf>>

/** The code of the trip that a sample driver is driving, which began three hours ago. "DI" are the letters of the account "driver". */
export const runningTrip = (letters = 'DI') =>
  `${letters}${new Date(Date.now() - 3 * 3_600_000).toISOString().slice(2, 7).replace('-', '')}-001`
