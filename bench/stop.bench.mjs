/**
 * Times the way from a tap on the board to the screen of a stop with many goods lines. The trip is
 * enlarged on its way from the server, and the board is opened again so that it reads the larger
 * trip. Only then do the tries begin, each going back to the board for the next.
 */
export default [
  {
    name: 'a stop with 100 goods lines shows after a tap on the board',
    atMost: 300,
    unit: 'ms',
    async measure({ openPhone, signIn, median }) {
      const page = await openPhone()
      await signIn(page, 'driver')
      await page.getByRole('tab', { name: 'Đang chạy' }).click()
      await page.getByText('Đại lý Minh Phát').waitFor()

      await page.route('**/Distribution_Item', async route => {
        const response = await route.fetch()
        const trip = await response.json()
        // The first line is copied 99 times and spread over twenty orders: copies 0 and 20 both
        // belong to order 5000, copy 19 to 5019.
        const [line] = trip.ListGroupProduct
        trip.ListGroupProduct.push(
          ...Array.from({ length: 99 }, (_, i) => ({
            ...line,
            ID: i,
            OrderID: 5000 + (i % 20),
            OrderCode: `SO${5000 + (i % 20)}`,
          })),
        )
        await route.fulfill({ response, json: trip })
      })
      // The board has read the trip: its stops wait for no answer.
      await page.getByRole('tab', { name: 'Đã nhận' }).click()
      // Coming back to the tab makes the board ask for the trip again, now through the route
      // above.
      await page.getByRole('tab', { name: 'Đang chạy' }).click()
      await page.getByText('Đại lý Minh Phát').waitFor()
      await page.getByRole('status').waitFor({ state: 'detached' })
      return median(7, async () => {
        const took = await page.evaluate(async () => {
          const stop = [...document.querySelectorAll('.card b')].find(name => name.textContent === 'Đại lý Minh Phát')
          const tapped = performance.now()
          stop.click()
          while (!document.querySelector('.page h1')) await new Promise(requestAnimationFrame)
          // The heading is in the document by now. One more frame lets the browser draw it.
          await new Promise(requestAnimationFrame)
          return performance.now() - tapped
        })
        await page.goBack()
        await page.getByText('Đại lý Minh Phát').waitFor()
        return took
      })
    },
  },
]
