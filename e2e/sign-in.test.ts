/*
 * Checks where a user lands after signing in, reloading, going back and signing out. A dispatcher
 * gets a home screen with tiles, while a driver goes straight to the new orders.
 */
import { expect, test } from 'vitest'
import { openPhone, signIn } from './browser'

test('a dispatcher signs in, finds the session again after a reload, and signs out for good', async () => {
  const page = await openPhone()
  await signIn(page, 'dispatcher')
  await page.getByRole('button', { name: 'GIÁM SÁT TẢI' }).waitFor()

  await page.reload()
  // No second sign-in comes before this click, so the tile can only be there if the session
  // outlived the reload.
  await page.getByRole('button', { name: 'GIÁM SÁT TẢI' }).click()
  await page.getByText('Giám sát tải', { exact: true }).waitFor()

  await page.getByRole('button', { name: 'Menu' }).click()
  await page.getByText('Đăng xuất').click()
  await page.getByRole('button', { name: 'Đồng ý' }).click()
  await page.getByRole('button', { name: 'ĐĂNG NHẬP' }).waitFor()
  await page.goBack()
  // Going back in the history must not reopen a screen of the ended session.
  expect(await page.getByRole('button', { name: 'ĐĂNG NHẬP' }).isVisible()).toBe(true)
})

test('a lone role takes the place of the home screen, and "back" leads to the screen before', async () => {
  const page = await openPhone()
  await signIn(page, 'driver')
  await page.getByText('Lệnh mới', { exact: true }).first().waitFor()
  await page.getByRole('button', { name: 'Menu' }).click()
  await page.getByText('KPI').click()
  await page.locator('header h1', { hasText: 'KPI' }).waitFor()
  await page.goBack()
  await page.locator('header h1', { hasText: 'Lệnh mới' }).waitFor()
})
