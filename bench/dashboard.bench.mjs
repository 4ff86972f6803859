/*
 * Measures two costs of a dispatcher's charts: the time to draw them and the size of the script
 * they need. Both figures start from `openHome`, which swaps the server's counts for twelve fixed
 * ones and holds them back for half a second. `draw` counts from the end of that answer, so
 * neither the delay nor the network is in its figure.
 */
import { gzipSync } from 'node:zlib'

/** A month of 5,000 trips, in as many steps as a phone has room for. */
const rows = [1240, 87, 31, 412, 112, 2460, 308, 61, 12, 22, 9, 246].map((Value, i) => ({
  Legend: `Chuyến ở bước ${i + 1}`,
  Value,
}))
const operation = 'Manager_Distribution_DashBoard_Item_Change'

async function openHome({ openPhone, signIn }) {
  const page = await openPhone()
  await page.route(`**/${operation}`, async route => {
    const response = await route.fetch()
    // A real server takes a moment to count. Meanwhile the screen gets ready.
    await new Promise(done => setTimeout(done, 500))
    await route.fulfill({ response, json: { ListData: rows } })
  })
  await signIn(page, 'dispatcher')
  await page.getByRole('button', { name: 'GIÁM SÁT TẢI' }).click()
  await page.getByRole('button', { name: 'Phí phát sinh' }).waitFor()
  return page
}

/** How long the charts take from the server's last answer until they are seen. */
const draw = page =>
  page.evaluate(async operation => {
    const answers = () => performance.getEntriesByType('resource').filter(({ name }) => name.endsWith(operation))
    // Otherwise the answer of an earlier try would stay in the list that `answers()` reads.
    performance.clearResourceTimings()
    ;[...document.querySelectorAll('.van-cell')].find(({ textContent }) => textContent.trim() === 'Chuyến').click()
    // Two paths for each of the twelve steps in `rows`: with another number of steps, this count
    // has to change as well.
    while (document.querySelectorAll('.ground svg path').length < 2 * 12) await new Promise(requestAnimationFrame)
    await new Promise(done => setTimeout(done))
    // Both times count from the page's start, so they can be subtracted: drawn at 1580 and
    // answered at 1500 gives 80 ms.
    return performance.now() - answers().at(-1).responseEnd
  }, operation)

export default [
  {
    name: 'the charts of a month of 5,000 trips, from the answer until they are seen',
    atMost: 100,
    unit: 'ms',
    async measure(tools) {
      const page = await openHome(tools)
      const openCharts = async () => {
        const took = await draw(page)
        await page.getByRole('button', { name: 'Quay lại' }).click()
        await page.getByRole('button', { name: 'Phí phát sinh' }).waitFor()
        return took
      }
      // This run is not counted. It loads what is loaded only once, so the nine others measure the
      // drawing.
      await openCharts()
      return tools.fastest(9, openCharts)
    },
  },
  {
    name: 'script that the first chart waits for, compressed',
    atMost: 180,
    unit: 'KB',
    async measure(tools) {
      const page = await openHome(tools)
      // The wait begins before the tap, or a quick response could be missed.
      const library = page.waitForResponse(response => response.url().includes('/draw-chart-'))
      await page.getByRole('button', { name: 'Chuyến' }).click()
      return gzipSync(await (await library).body()).length / 1024
    },
  },
]
