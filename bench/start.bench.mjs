/*
 * Weighs the script that the app loads before anybody can sign in, and times how soon the question
 * about signing out appears. The first figure opens an ordinary page and collects the scripts from
 * its responses. The second runs on the slowed phone and reads the clock inside the page.
 */
import { gzipSync } from 'node:zlib'

export default [
  {
    name: 'script before the sign-in screen shows, compressed',
    atMost: 120,
    unit: 'KB',
    async measure({ address, browser }) {
      const page = await (await browser.newContext()).newPage()
      const scripts = []
      // Listening starts before `goto`, or the first scripts would be missed. The list holds
      // promises, because each body arrives after its response.
      page.on('response', response => response.url().endsWith('.js') && scripts.push(response.body()))
      await page.goto(address)
      await page.getByRole('button', { name: 'ĐĂNG NHẬP' }).waitFor()
      const bodies = await Promise.all(scripts)
      // Each script is compressed by itself, and the sum is turned into KB: 122,880 bytes make
      // 120.
      return bodies.reduce((total, body) => total + gzipSync(body).length, 0) / 1024
    },
  },
  {
    name: 'a tap on a menu entry until its question shows',
    atMost: 100,
    unit: 'ms',
    async measure({ openPhone, signIn, median }) {
      const page = await openPhone()
      await signIn(page, 'dispatcher')
      return median(5, async () => {
        await page.getByRole('button', { name: 'Menu' }).click()
        await page.locator('nav .van-cell', { hasText: 'Đăng xuất' }).waitFor()
        const took = await page.evaluate(async () => {
          const entry = [...document.querySelectorAll('nav .van-cell')].find(cell =>
            cell.textContent.includes('Đăng xuất'),
          )
          const start = performance.now()
          entry.click()
          while (!document.querySelector('[role=dialog]')) await new Promise(requestAnimationFrame)
          return performance.now() - start
        })
        // Declines, so that the account stays signed in and the next try finds no open dialog.
        await page.getByRole('button', { name: 'Hủy' }).click()
        return took
      })
    },
  },
]
