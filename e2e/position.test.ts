/*
 * Tests the recording of positions on a sample page. The first test refuses one batch and follows
 * the number still waiting across a reload; the second replays a drive and then measures the heap
 * while positions keep coming. Both read the state from what the page shows, and the first also
 * counts the batches on the network.
 */
import { expect, test } from 'vitest'
import { address, openPhone } from './browser'

async function openPage() {
  const page = await openPhone()
  await page.goto(`${address}playground.html#position`)
  return page
}

test('positions that were refused outlast a restart, and all arrive once', async () => {
  const page = await openPage()
  const batches: number[] = []
  await page.route('**/gps/v1/gps?*', route => {
    // push() returns the new length, which is the batch's running number: the second is refused
    // with 503.
    const batch = batches.push((route.request().postDataJSON() as unknown[]).length)
    return batch === 2 ? route.fulfill({ status: 503 }) : route.continue()
  })
  const waiting = page.locator('.van-cell', { hasText: 'Đang chờ gửi' }).locator('.van-cell__value')
  await page.getByRole('button', { name: 'Ghi 1.234 vị trí' }).click()
  await expect.poll(() => waiting.textContent(), { timeout: 20_000 }).toBe('1234')
  await page.getByRole('button', { name: 'Gửi' }).click()
  await expect.poll(() => batches).toEqual([500, 500, 234])
  // Of 1234 positions, 500 and 234 were accepted and leave the waiting list; the refused 500 stay.
  await expect.poll(() => waiting.textContent()).toBe('500')
  await page.reload()
  await expect.poll(() => waiting.textContent()).toBe('500')
  await page.getByRole('button', { name: 'Gửi' }).click()
  await expect.poll(() => waiting.textContent()).toBe('0')
  // Only the refused batch is sent again, so no accepted position arrives twice.
  expect(batches.slice(3)).toEqual([500])
})

test('a replayed drive checks in and out at its stops, and an hour of positions takes no memory', async () => {
  const page = await openPage()
  await page.getByRole('button', { name: 'Lái' }).waitFor()
  await page.locator('input[type=number]').fill('20')
  await page.getByRole('button', { name: 'Lái' }).click()
  await page.getByText('Đã qua mọi điểm').waitFor({ timeout: 180_000 })
  // Index 4 asks for five departures.
  await page.getByText('Đã rời').nth(4).waitFor()

  const devtools = await page.context().newCDPSession(page)
  /** Kilobytes held after so many more positions; an hour has 240. */
  async function after(count: number) {
    const ticks = async () => Number((await page.locator('label').textContent())!.match(/(\d+) vị trí/)![1])
    const end = (await ticks()) + count
    await expect.poll(ticks, { timeout: 120_000 }).toBeGreaterThan(end)
    // Garbage is collected first, so that the figure holds only what is still referenced.
    await devtools.send('HeapProfiler.collectGarbage')
    return (await devtools.send('Runtime.getHeapUsage')).usedSize / 1024
  }
  // The first 480 positions let the page settle, so that growth is measured over the next 240
  // alone.
  const before = await after(480)
  expect((await after(240)) - before).toBeLessThan(100)
}, 480_000)
