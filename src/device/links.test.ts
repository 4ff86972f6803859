/*
 * Checks where an address ends up on iOS, on Android and in a browser. Each stubbed opener adds
 * its place and the address to the shared list `opened`, which the tests then compare with what
 * they expect; an address that is refused leaves no entry. `on` has to set the platform before an
 * address is opened.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { openExternalUrl, openOverApp, openUrlSafely } from './links'
import { platform, type Platform } from './platform'

/** The opened addresses, with their places. */
const opened: [string, string][] = []
let systemOpens = true
// The factories may run before `opened` has its value. That does no harm, as only the inner
// functions touch it, when they are called.
vi.mock('@capacitor/app-launcher', () => ({
  AppLauncher: {
    // The attempt is noted even if the system then reports that it opened nothing.
    openUrl: async ({ url }: { url: string }) => (opened.push(['system', url]), { completed: systemOpens }),
  },
}))
vi.mock('@capacitor/browser', () => ({
  Browser: { open: async ({ url }: { url: string }) => opened.push(['sheet', url]) },
}))
vi.mock('@capacitor-community/file-opener', () => ({
  FileOpener: { open: async ({ filePath }: { filePath: string }) => opened.push(['viewer', filePath]) },
}))
vi.mock('@capacitor/clipboard', () => ({
  Clipboard: { write: async ({ string }: { string: string }) => opened.push(['clipboard', string]) },
}))

function on(name: Platform) {
  vi.spyOn(platform, 'name').mockReturnValue(name)
  // Derived from the name, so that the two answers can't contradict each other.
  vi.spyOn(platform, 'native').mockReturnValue(name !== 'web')
}

beforeEach(() => {
  opened.length = 0
  systemOpens = true
  vi.spyOn(console, 'error').mockImplementation(() => {})
  vi.spyOn(window, 'open').mockImplementation(
    (url, target) => (opened.push([target === '_self' ? 'page' : 'tab', String(url)]), null),
  )
})

// Undefined means that nothing may open. Only an address that ends in ".pdf", in either case, gets
// the sheet on iOS; with "?v=2" behind it, it goes to the system.
test.each([
  // address, iOS, Android, browser
  ['https://a.example/terms', 'system', 'system', 'tab'],
  ['https://a.example/terms.pdf', 'sheet', 'system', 'tab'],
  ['https://a.example/TERMS.PDF', 'sheet', 'system', 'tab'],
  ['https://a.example/terms.pdf?v=2', 'system', 'system', 'tab'],
  ['https://a.example/photo.jpg', 'system', 'system', 'tab'],
  ['tel:0903000101', 'system', 'system', 'page'],
  ['file:///data/a.xlsx', 'viewer', 'viewer', 'tab'],
  ['content://media/1', undefined, 'viewer', undefined],
  ['javascript:alert(1)', undefined, undefined, undefined],
  [' java\nscript:alert(1)', undefined, undefined, undefined],
  ['data:text/html,<script>', undefined, undefined, undefined],
  ['   ', undefined, undefined, undefined],
])('%s', async (address, ...expected) => {
  // The order has to match the columns of the table, since `expected` is read by index.
  for (const [i, name] of (['ios', 'android', 'web'] as const).entries()) {
    on(name)
    opened.length = 0
    await openUrlSafely(address)
    // The name stands on both sides only so that a failure shows which platform it was.
    expect([name, opened]).toEqual([name, expected[i] ? [[expected[i], address]] : []])
  }
})

test('an address that the system does not open can be copied', async () => {
  on('ios')
  systemOpens = false
  const confirm = vi.spyOn(window, 'confirm').mockReturnValue(true)
  const alert = vi.spyOn(window, 'alert').mockImplementation(() => {})
  await openUrlSafely('https://a.example/terms')
  expect(confirm.mock.calls[0][0]).toBe(
    'Unable to open link automatically. Copy this link and open it in Safari:\n\nhttps://a.example/terms\n\nPress OK to copy to clipboard.',
  )
  // The last entry, because the failed attempt of the system stands before it.
  expect(opened.at(-1)).toEqual(['clipboard', 'https://a.example/terms'])
  expect(alert).toHaveBeenCalledWith('Link copied to clipboard!')
})

// Nothing is awaited here: in a browser the address has to be opened within the call itself. The
// script leaves no entry, and each blank of the phone number arrives as "%20".
test('no script is handed to the system, and no address with a blank', () => {
  on('web')
  openExternalUrl('javascript:alert(1)')
  openExternalUrl('https://a.example/')
  openExternalUrl('tel:0903 000 101')
  expect(opened).toEqual([
    ['tab', 'https://a.example/'],
    ['page', 'tel:0903%20000%20101'],
  ])
})

// Unlike a plain link, which goes to the system on both phones, this one has to use the sheet
// there.
test('a guide opens over the app, where it can reach nothing of it', async () => {
  for (const name of ['ios', 'android', 'web'] as const) {
    on(name)
    await openOverApp('https://a.example/guide.mp4')
  }
  expect(opened.map(([where]) => where)).toEqual(['sheet', 'sheet', 'tab'])
})
