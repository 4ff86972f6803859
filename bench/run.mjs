// Prints the figures that keep the app quick on a cheap phone. The CPU is slowed six times.
import { readdirSync, readFileSync } from 'node:fs'
import { chromium } from 'playwright-core'
import { preview } from 'vite'

/** Map tiles are pictures here, as on a real server. The development server's are drawings, which cost the browser more. */
const tilePictures = {
  name: 'tile-pictures',
  enforce: 'pre',
  configurePreviewServer({ middlewares }) {
    const tile = readFileSync(`${import.meta.dirname}/tile.png`)
    middlewares.use('/dev/tiles', (_, response) => response.setHeader('Content-Type', 'image/png').end(tile))
  },
}

const server = await preview({
  plugins: [tilePictures],
  build: { outDir: process.env.WWW ?? '.cache/www' },
  preview: { port: 0, strictPort: false },
  logLevel: 'error',
})
const address = server.resolvedUrls.local[0]
const browser = await chromium.launch({ executablePath: process.env.CHROMIUM })

/** A phone with its CPU slowed, at an address of the app. */
async function openPhone(path = '') {
  const context = await browser.newContext({ viewport: { width: 390, height: 844 }, hasTouch: true, isMobile: true })
  const page = await context.newPage()
  // The app's log costs next to nothing on a phone, but much here, where a tool listens to the console.
  await page.addInitScript(() => (console.log = () => {}))
  const devtools = await context.newCDPSession(page)
  await devtools.send('Emulation.setCPUThrottlingRate', { rate: 6 })
  await page.goto(address + path)
  return page
}

async function signIn(page, account) {
  await page.getByPlaceholder('Tài khoản').fill(account)
  await page.getByPlaceholder('Mật khẩu').fill('demo')
  await page.getByRole('button', { name: 'ĐĂNG NHẬP' }).click()
}

async function inOrder(tries, measure) {
  const values = []
  for (let i = 0; i < tries; i++) values.push(await measure())
  return values.sort((a, b) => a - b)
}
/** The median of several tries, so that one slow moment of the machine decides nothing. */
const median = async (tries, measure) => (await inOrder(tries, measure))[tries >> 1]
/** The fastest of several tries of the same, for what a busy machine often delays. */
const fastest = async (tries, measure) => (await inOrder(tries, measure))[0]

const only = process.argv[2]
let failed = false
for (const file of readdirSync(import.meta.dirname)
  .filter(name => name.endsWith('.bench.mjs'))
  .sort()) {
  const { default: figures } = await import(`./${file}`)
  for (const { name, atMost, unit, measure } of figures) {
    if (only && !`${file} ${name}`.includes(only)) continue
    const value = await measure({ address, browser, openPhone, signIn, median, fastest })
    const within = value <= atMost
    failed ||= !within
    console.log(
      `${within ? ' ' : '!'} ${name.padEnd(70)} ${value.toFixed(value < 10 ? 2 : 0).padStart(7)} ${unit.padEnd(3)} of ${atMost}`,
    )
  }
}
await browser.close()
await server.close()
process.exit(failed ? 1 : 0)
