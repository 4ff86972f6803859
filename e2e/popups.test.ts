/*
 * Checks the sign for more content below a popup's list: there at the start, gone at the end of
 * the list, back after scrolling up, and gone when the whole list fits.
 */
import { test } from 'vitest'
import { openPhone, signIn } from './browser'

test('a popup shows for as long as more lies below its edge', async () => {
  const page = await openPhone()
  await page.setViewportSize({ width: 360, height: 740 })
  await signIn(page, 'customer')
  for (const name of ['Danh sách chuyến', 'BỘ LỌC', 'Sắp xếp theo (0)'])
    await page.getByRole('button', { name }).click()
  const popup = page.getByRole('dialog', { name: 'Chọn loại sắp xếp' })
  const scrollTo = (place: number) => popup.getByRole('listbox').evaluate((list, top) => list.scrollTo(0, top), place)
  const sign = popup.locator('.more')
  await sign.waitFor()
  // Far beyond the list; the browser stops at its end.
  await scrollTo(10_000)
  await sign.waitFor({ state: 'detached' })
  await scrollTo(0)
  await sign.waitFor()
  // On a higher phone the list is there as a whole.
  await page.setViewportSize({ width: 360, height: 1400 })
  await sign.waitFor({ state: 'detached' })
})
