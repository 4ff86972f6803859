async function openPage(openPhone) {
  const page = await openPhone('playground.html#select')
  await page.locator('.select').first().waitFor()
  return page
}

/** Milliseconds from a tap on the field until a frame with the first customers is drawn. */
const openList = page =>
  page.evaluate(async () => {
    const start = performance.now()
    document.querySelector('.select').click()
    while (!document.querySelector('[role=option]')) await new Promise(requestAnimationFrame)
    await new Promise(requestAnimationFrame)
    return performance.now() - start
  })

/** Milliseconds from a typed text until a frame with the customers of that name is drawn. */
const search = page =>
  page.evaluate(async () => {
    const field = document.querySelector('[type=search]')
    const start = performance.now()
    field.value = 'dao'
    field.dispatchEvent(new Event('input'))
    while (!document.querySelector('[role=option]').textContent.includes('Đào'))
      await new Promise(requestAnimationFrame)
    await new Promise(requestAnimationFrame)
    return performance.now() - start
  })

const close = page => page.getByRole('button', { name: 'Hủy bỏ' }).click()

export default [
  {
    name: 'a tap on a select field until its list of 5,000 customers shows',
    atMost: 100,
    unit: 'ms',
    async measure({ openPhone, median }) {
      const page = await openPage(openPhone)
      return median(7, async () => {
        const took = await openList(page)
        await close(page)
        return took
      })
    },
  },
  {
    name: 'the first letters typed until the 5,000 customers are filtered',
    atMost: 100,
    unit: 'ms',
    async measure({ openPhone, median }) {
      const page = await openPage(openPhone)
      return median(7, async () => {
        await openList(page)
        await page.waitForTimeout(500) // a finger needs longer to reach the search field
        const took = await search(page)
        await close(page)
        return took
      })
    },
  },
]
