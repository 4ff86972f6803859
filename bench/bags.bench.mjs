/** From the Enter key until the code has been painted below the others. */
const enter = (page, code) =>
  page.evaluate(async code => {
    // Setting the value from script fires no event of its own, so the field has to be told with
    // `input`.
    const field = document.querySelector('[role=dialog] input')
    field.value = code
    field.dispatchEvent(new Event('input'))
    const start = performance.now()
    field.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter' }))
    // Each turn waits with a timer, so the app can add the row between two looks. The table must
    // already hold a row, because `lastElementChild` is null in an empty one.
    while (!document.querySelector('[role=dialog] tbody').lastElementChild.textContent.includes(code))
      await new Promise(done => setTimeout(done))
    // The row exists before it is painted. A timer set after a frame's callback lets that frame
    // finish, so the painting counts too.
    await new Promise(requestAnimationFrame)
    await new Promise(done => setTimeout(done))
    return performance.now() - start
  }, code)

export default [
  {
    name: 'a postal bag joins a list of 500',
    atMost: 250,
    unit: 'ms',
    async measure({ openPhone, signIn, median }) {
      const page = await openPhone()
      await signIn(page, 'bagsmany')
      await page.getByRole('tab', { name: 'Đang chạy' }).click()
      await page.getByText('Tân Bình -- 700100').click()
      await page.getByRole('button', { name: 'SCAN BD10' }).click()
      await page.getByText('500', { exact: true }).waitFor({ state: 'attached' })
      // Each try needs a code of its own, ending in 10000 to 10008 over nine tries: a repeated one
      // would match the last row at once.
      let number = 10_000
      const took = await median(9, () => enter(page, `7001009000002610${number++}`))
      await page.context().close()
      return took
    },
  },
]
