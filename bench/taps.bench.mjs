/** Milliseconds from a tap until the new screen's content has been painted. */
const tap = (page, target, content) =>
  page.evaluate(
    async ([target, content]) => {
      const find = ([selector, text = '']) =>
        [...document.querySelectorAll(selector)].find(
          element => element.textContent.includes(text) && element.offsetParent,
        )
      const before = find(content)
      const start = performance.now()
      find(target).click()
      while (!find(content) || find(content) === before) await new Promise(requestAnimationFrame)
      // The message only arrives after the frame with the change has been painted.
      await new Promise(done => {
        const { port1, port2 } = new MessageChannel()
        port1.onmessage = done
        port2.postMessage('')
      })
      return performance.now() - start
    },
    [target, content],
  )

/** The taps that a driver makes all day, in their usual order: the name, what he taps, and what he waits for. */
const taps = [
  ['"Đã nhận"', ['[role=tab]', 'Đã nhận'], ['.card button', 'CHI TIẾT']],
  ['"CHI TIẾT"', ['.card button', 'CHI TIẾT'], ['.card', 'Nhận hàng tại']],
  ['back to the list', ['header button'], ['.card button', 'CHI TIẾT']],
  ['"Đang chạy"', ['[role=tab]', 'Đang chạy'], ['.card b', 'Đại lý Minh Phát']],
  ['a stop on the board', ['.card .stop', 'Đại lý Minh Phát'], ['.steps button', 'VÀO']],
  ['back to the board', ['header button'], ['.card b', 'Đại lý Minh Phát']],
  ['"Lệnh mới"', ['[role=tab]', 'Lệnh mới'], ['.card button', 'TỪ CHỐI']],
  ['a menu entry', ['[aria-label=Menu]'], ['nav .van-cell', 'Đăng xuất']],
]

const median = values => values.sort((a, b) => a - b)[values.length >> 1]

/** Makes all taps in their order on a new phone, `times` times over. Answers the milliseconds of every try, tap by tap. */
async function round({ openPhone, signIn }, times) {
  const page = await openPhone()
  await signIn(page, 'driver')
  await page.locator('.card').first().waitFor()
  // The driver reads the list first, and the phone has a moment for itself.
  await page.waitForTimeout(3000)
  const took = taps.map(() => [])
  for (let i = 0; i < times; i++) {
    for (const [place, [, target, content]] of taps.entries()) {
      took[place].push(await tap(page, target, content))
      await page.waitForTimeout(300)
    }
    await page.keyboard.press('Escape')
    await page.goBack()
  }
  await page.context().close()
  return took
}

export default [
  {
    name: 'a tap until the next screen shows, the first time',
    atMost: 250,
    unit: 'ms',
    async measure(tools) {
      const rounds = []
      for (let i = 0; i < 3; i++) rounds.push(await round(tools, 1))
      const each = taps.map((_, place) => median(rounds.map(took => took[place][0])))
      if (process.env.EACH)
        taps.forEach(([name], place) => console.log(`    ${name.padEnd(24)} ${each[place].toFixed(0)}`))
      return median(each)
    },
  },
  {
    name: 'the same taps again',
    atMost: 150,
    unit: 'ms',
    async measure(tools) {
      const took = await round(tools, 6)
      const each = took.map(([, ...again]) => median(again))
      if (process.env.EACH)
        taps.forEach(([name], place) => console.log(`    ${name.padEnd(24)} ${each[place].toFixed(0)}`))
      return median(each)
    },
  },
  {
    name: "a cold start until the driver's list shows",
    atMost: 1100,
    unit: 'ms',
    async measure({ openPhone, signIn, median }) {
      const page = await openPhone()
      await signIn(page, 'driver')
      await page.locator('.card').first().waitFor()
      return median(5, async () => {
        await page.reload()
        await page.locator('.card').first().waitFor()
        return page.evaluate(
          () => new Promise(done => requestAnimationFrame(() => setTimeout(() => done(performance.now())))),
        )
      })
    },
  },
]
