/** Asks for the track on the map's page. `freeze` is the longest time without a frame, `total` the time until the track is seen. */
async function drawTrack({ openPhone }) {
  const page = await openPhone('playground.html#map')
  await page.locator('.leaflet-tile-loaded').first().waitFor()
  await page.waitForTimeout(1000)
  const times = await page.evaluate(async () => {
    const frame = () => new Promise(requestAnimationFrame)
    const answer = document.querySelector('output')
    await frame()
    const start = performance.now()
    let [last, freeze, total] = [start, 0, 0]
    const noteFrame = () => {
      const now = performance.now()
      freeze = Math.max(freeze, now - last)
      last = now
    }
    ;[...document.querySelectorAll('button')].find(button => button.textContent.includes('10.000 vị trí')).click()
    while (!answer.textContent) await frame().then(noteFrame)
    for (let i = 0; i < 30; i++) {
      await frame().then(noteFrame)
      // The line is drawn in the frame after the answer, and seen when that frame has ended.
      if (i === 1) total = last - start
    }
    return { freeze, total }
  })
  await page.context().close()
  return times
}

export default [
  {
    name: 'a track of 10,000 positions, the longest freeze of the screen',
    atMost: 200,
    unit: 'ms',
    measure: tools => tools.median(5, async () => (await drawTrack(tools)).freeze),
  },
  {
    name: 'a track of 10,000 positions, from the tap until it is seen',
    atMost: 600,
    unit: 'ms',
    measure: tools => tools.median(5, async () => (await drawTrack(tools)).total),
  },
]
