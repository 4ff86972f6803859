/**
 * Times a stop with many goods lines: first opening their quantities, then filtering them letter
 * by letter. `openStop` signs in, goes to the stop and puts `drawn()` on the page's window, where
 * both figures call it before they read the clock; a reload would take it away. The clock runs
 * inside the page, which keeps the messages between tool and browser out of the times.
 */
async function openStop({ openPhone, signIn }) {
  const page = await openPhone()
  await signIn(page, 'countsmany')
  await page.getByRole('tab', { name: 'Đang chạy' }).click()
  await page.locator('.card b').filter({ hasText: 'Kho Bình Dương 2' }).first().click()
  await page.locator('.places button').first().waitFor()
  // `drawn()` resolves when the browser has painted the latest change.
  await page.evaluate(
    () => void (window.drawn = () => new Promise(done => requestAnimationFrame(() => setTimeout(done)))),
  )
  return page
}

export default [
  {
    name: 'quantities of 300 goods lines open',
    atMost: 200,
    unit: 'ms',
    async measure(tools) {
      const page = await openStop(tools)
      return tools.median(7, async () => {
        const took = await page.evaluate(async () => {
          const start = performance.now()
          document.querySelector('.places button').click()
          while (!document.querySelector('.quantities .line')) await new Promise(requestAnimationFrame)
          await window.drawn()
          return performance.now() - start
        })
        // Closes the lines, so that the next try opens them anew and its loop does not end on old
        // ones.
        await page.getByText('Hủy bỏ').click()
        return took
      })
    },
  },
  {
    name: '300 goods lines are filtered with each letter',
    atMost: 100,
    unit: 'ms',
    async measure(tools) {
      const page = await openStop(tools)
      await page.locator('.places button').first().click()
      const search = page.getByRole('searchbox')
      // `shift()` takes one text for each try, in this order, so the list's length also sets the
      // number of tries.
      const texts = ['l', 'lo', 'loai', 'loai 2', 'loai 29', 'loai', '']
      return tools.median(texts.length, () =>
        search.evaluate(async (field, text) => {
          const start = performance.now()
          field.value = text
          field.dispatchEvent(new Event('input'))
          await window.drawn()
          return performance.now() - start
        }, texts.shift()),
      )
    },
  },
]
