/** The longest time without a frame while the map opens, and for five seconds after. */
const openMap = page =>
  page.evaluate(async () => {
    ;[...document.querySelectorAll('[role=tab]')].find(({ textContent }) => textContent.trim() === 'LỘ TRÌNH').click()
    let [last, longest] = [performance.now(), 0]
    const end = last + 5000
    while (last < end) {
      await new Promise(requestAnimationFrame)
      const now = performance.now()
      longest = Math.max(longest, now - last)
      last = now
    }
    return longest
  })

export default [
  {
    name: 'a trip of thirty stops, its roads and its track, the longest freeze',
    atMost: 300,
    unit: 'ms',
    measure: ({ openPhone, signIn, median }) =>
      // A new phone for each try: the app keeps the roads that it has loaded.
      median(5, async () => {
        const page = await openPhone()
        let roads = 0
        page.on('requestfinished', request => void (request.url().includes('/route/') && roads++))
        await signIn(page, 'manystops')
        await page.getByRole('tab', { name: 'Đang chạy' }).click()
        await page.getByText('Trạng thái:').first().waitFor()
        await page.waitForTimeout(1000)
        const freeze = await openMap(page)
        await page.context().close()
        if (roads !== 29) throw new Error(`${roads} roads came, not 29`)
        return freeze
      }),
  },
]
