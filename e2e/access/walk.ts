import { readFileSync } from 'node:fs'
import type { Page } from 'playwright-core'
import { expect } from 'vitest'
import { ready } from '../browser'

const axe = readFileSync(`${import.meta.dirname}/../../node_modules/axe-core/axe.min.js`, 'utf8')

interface Finding {
  id: string
  nodes: { target: string[]; failureSummary: string }[]
}

/** Faults that keep somebody from reading or using the screen: small contrasts, controls without a name … */
async function faults(page: Page): Promise<string[]> {
  // A screen that has just opened still fades in, which falsifies its colours.
  await page.waitForFunction(() =>
    document.getAnimations().every(({ effect }) => effect?.getTiming().iterations === Infinity),
  )
  await page.evaluate(axe)
  const { violations } = (await page.evaluate('axe.run()')) as { violations: Finding[] }
  return violations.flatMap(({ id, nodes }) =>
    nodes.map(({ target, failureSummary }) => `${id}: ${target.join(' ')} ${failureSummary}`),
  )
}

/** Walks through screens and popups. A new screen joins the road of its role with one line. */
export async function walk(page: Page, road: Record<string, () => Promise<unknown>>) {
  const found: Record<string, string[]> = {}
  for (const [name, open] of Object.entries(road)) {
    await open()
    await ready(page)
    found[name] = await faults(page)
  }
  expect(found).toEqual(Object.fromEntries(Object.keys(road).map(name => [name, []])))
}

export const by = (page: Page) => ({
  async button(name: string | RegExp) {
    await ready(page)
    await page.getByRole('button', { name }).first().click()
  },
  tab: (name: string) => page.getByRole('tab', { name }).click(),
  text: (text: string | RegExp) => page.getByText(text).first().waitFor(),
})
