/*
 * Posts a message to the server's push route for one account and follows it to the phone. The
 * status of the reply tells whether the account can be reached: 200 while it is signed in, 404
 * after the sign-out.
 */
import { expect, test } from 'vitest'
import { address, openPhone, signIn } from './browser'

test('a message from the server shows to whoever is signed in, and to nobody afterwards', async () => {
  const page = await openPhone()
  const message = {
    title: 'Nội quy mới',
    body: 'Mang giày <b>bảo hộ</b>.',
    data: { MessageTypeID: 0, IsMustRead: false },
  }
  const send = () => fetch(new URL('dev/push/postal', address), { method: 'POST', body: JSON.stringify(message) })
  await signIn(page, 'postal')
  // Every try posts anew, until one is accepted.
  await expect.poll(async () => (await send()).status, { timeout: 15_000 }).toBe(200)
  // The words match without the tags, so the body is shown as markup.
  await page.getByText('Mang giày bảo hộ.').waitFor()
  await page.getByRole('button', { name: 'Xem sau' }).click()

  await page.getByRole('button', { name: 'Menu' }).click()
  await page.getByText('Đăng xuất').click()
  await page.getByRole('button', { name: 'Đồng ý' }).click()
  await page.getByRole('button', { name: 'ĐĂNG NHẬP' }).waitFor()
  // The server hears of the sign-out while the sign-in shows already.
  await expect.poll(async () => (await send()).status).toBe(404)
})
