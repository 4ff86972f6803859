/**
 * Compares two hundred trip cards with the same words as bare paragraphs, and times the popup of a
 * card's button. `openTrips` repeats the server's few trips until there are two hundred and waits
 * for the last card. `compareWithWords` then takes both times in the same page, one right after
 * the other, and the figure is their ratio, which depends less on the machine than milliseconds
 * do.
 */
const lists = { driver: 'Distribution_MasterList', container: 'Container_MasterList' }

/** The new trips of a driver who has two hundred of them. */
async function openTrips({ openPhone, signIn }, account = 'driver') {
  const page = await openPhone()
  // The route has to stand before the sign-in, which may already ask for the list.
  await page.route(`**/${lists[account]}`, async route => {
    const response = await route.fetch()
    const trips = await response.json()
    // The trips repeat in turn, with new IDs so that no two cards share one. Of three trips, the
    // fifth card is a copy of the second, with ID 5.
    await route.fulfill({
      response,
      json: Array.from({ length: 200 }, (_, i) => ({ ...trips[i % trips.length], ID: i + 1 })),
    })
  })
  await signIn(page, account)
  await page.getByRole('tab', { name: 'Lệnh mới' }).click()
  // Counting from zero, this is the two hundredth card. It only has to exist, since it lies far
  // below the screen.
  await page.locator('.card').nth(199).waitFor({ state: 'attached' })
  return page
}

/** Milliseconds from the tap until the cards are seen, and until their words alone are, as plain HTML. */
const compareWithWords = page =>
  page.evaluate(async () => {
    // Waits for a frame and then for a timer, so that the layout and painting of what was just
    // changed are in the time.
    const seen = async () => {
      await new Promise(requestAnimationFrame)
      await new Promise(done => setTimeout(done))
      return performance.now()
    }
    const cards = () => document.querySelectorAll('.card')

    // The words are gathered before the clock starts, so reading them costs neither side anything.
    const words = [...cards()].map(card => {
      const texts = document.createTreeWalker(card, NodeFilter.SHOW_TEXT)
      let html = ''
      // Blank text between elements is skipped. The `<` is escaped, or a word could open a tag and
      // change what is compared.
      while (texts.nextNode())
        if (texts.currentNode.data.trim()) html += `<p>${texts.currentNode.data.replaceAll('<', '&lt;')}</p>`
      return `<div>${html}</div>`
    })

    // The old first card is kept to tell a fresh list from the one that still stands there: the
    // tap counts as answered when another element has taken its place and all two hundred are
    // back.
    const first = cards()[0]
    const tapped = performance.now()
    document.querySelector('.foot [role=tab]').click()
    while (cards()[0] === first || cards().length < 200) await new Promise(requestAnimationFrame)
    const cardsTook = (await seen()) - tapped

    const plain = document.createElement('main')
    const start = performance.now()
    plain.innerHTML = words.join('')
    // Placed before everything else in the body, the words lie at the top, where the browser has
    // to paint them.
    document.body.prepend(plain)
    const wordsTook = (await seen()) - start
    // Without this, the next try would find the old words still in the page and have more to lay
    // out.
    plain.remove()
    return { cardsTook, wordsTook }
  })

export default [
  ...Object.keys(lists).map(account => ({
    name: `two hundred new trips of the ${account}, against the same words as plain HTML`,
    atMost: 3,
    unit: '×',
    async measure(tools) {
      const page = await openTrips(tools, account)
      return tools.median(7, async () => {
        const { cardsTook, wordsTook } = await compareWithWords(page)
        // 240 ms for the cards and 100 ms for the words give 2.4, which is within 3.
        return cardsTook / wordsTook
      })
    },
  })),
  {
    name: "a tap on a trip's button until its popup shows",
    atMost: 100,
    unit: 'ms',
    async measure(tools) {
      const page = await openTrips(tools)
      return tools.median(5, async () => {
        const took = await page.evaluate(async () => {
          const start = performance.now()
          ;[...document.querySelectorAll('.card button')]
            .find(button => button.textContent.trim() === 'TỪ CHỐI')
            .click()
          while (!document.querySelector('[role=dialog]')) await new Promise(requestAnimationFrame)
          return performance.now() - start
        })
        await page.getByRole('dialog').getByRole('button').first().click()
        // The dialog has to be gone, or the loop of the next try would end at once on the old one.
        await page.getByRole('dialog').waitFor({ state: 'detached' })
        return took
      })
    },
  },
]
