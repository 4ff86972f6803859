/*
 * Blocks the script of the menu and checks that the rest of the app still works. The notice must
 * come at each try, and once the block is lifted, loading again must clear it and open the menu.
 */
import { test } from 'vitest'
import { openPhone, signIn } from './browser'

test('whoever misses a part of the app is told so, uses the rest, and can load it again', async () => {
  const page = await openPhone()
  // The star stands for the changing part of the built file's name.
  await page.route('**/SideMenu-*.js', route => route.abort())
  await signIn(page, 'driver')
  const menu = page.getByRole('button', { name: 'Menu', exact: true })
  const notice = page.getByText('Không tải được một phần của ứng dụng.')
  await menu.click()
  await notice.waitFor()
  await page.getByRole('button', { name: 'Đóng' }).click()

  await page.getByRole('tab', { name: 'Đã nhận' }).click()
  await page.getByText('CHI TIẾT').first().waitFor()
  await menu.click()
  await notice.waitFor()
  await page.unroute('**/SideMenu-*.js')
  await page.getByRole('button', { name: 'Tải lại' }).click()
  await notice.waitFor({ state: 'detached' })
  await menu.click()
  await page.getByText('Đổi mật khẩu').waitFor()
})
