import { platform, type Platform } from './platform'

/** The whole address. Undefined if it is none, or if it would run a script in the app. */
function openable(address: string): string | undefined {
  try {
    const url = address.trim() && new URL(address.trim(), location.href)
    // A phone number may hold blanks, and iOS 15 opens no address with blanks.
    if (url && !['javascript:', 'data:', 'vbscript:'].includes(url.protocol)) return url.href.replaceAll(' ', '%20')
  } catch {
    // The text is no address.
  }
  console.error('Not opened:', address)
  return undefined
}

/** Whether the browser would refuse to open a tab now: it only does so soon after a tap of the user. */
export const needsTap = () => !platform.native() && navigator.userActivation?.isActive === false

/** Lets the system open an address: in its browser, its phone app, its store, or the app that owns the scheme. */
export function openExternalUrl(address: string) {
  const url = openable(address)
  if (!url) return
  if (platform.native()) system(url).catch(error => console.error('Not opened:', url, error))
  else openTab(url)
}

/** Opens a page in a new tab. An address for another app opens in place, since its tab would stay empty. */
const openTab = (url: string) =>
  void window.open(url, /^(https?|file|blob):/.test(url) ? '_blank' : '_self', 'noopener')

/** Opens the address, and answers whether that worked. */
type Opener = (url: string) => Promise<boolean>

const system: Opener = async url => {
  const { AppLauncher } = await import('@capacitor/app-launcher')
  return (await AppLauncher.openUrl({ url })).completed
}

const tab: Opener = async url => {
  if (needsTap()) return false
  openTab(url)
  return true
}

/** Shows a page over the app. The user closes it to come back. */
const sheet: Opener = async url => {
  const { Browser } = await import('@capacitor/browser')
  await Browser.open({ url, presentationStyle: 'popover' })
  return true
}

const viewer: Opener = async url => {
  const { viewFile } = await import('./files')
  // The system knows more types than the app.
  await viewFile(url, '')
  return true
}

/** For addresses that mean nothing on this platform. */
const nothing: Opener = async () => true

/** What opens each kind of address. The first row that fits counts. */
const openers: { address: RegExp; by: Record<Platform, Opener> }[] = [
  { address: /^content:/, by: { ios: nothing, android: viewer, web: nothing } },
  { address: /^file:/, by: { ios: viewer, android: viewer, web: tab } },
  { address: /^https?:.*\.pdf$/i, by: { ios: sheet, android: system, web: tab } },
  { address: /^/, by: { ios: system, android: system, web: tab } },
]

/** Opens a link or a file of the server where this platform shows it best. */
export const openUrlSafely = (address: string) =>
  open(address, url => openers.find(({ address }) => address.test(url))!.by[platform.name()])

/** Opens a page of another server over the app; in a browser, in a new tab. */
export const openOverApp = (address: string) => open(address, () => (platform.native() ? sheet : tab))

/** Opens an address. If that fails, the user may copy it. */
async function open(address: string, openerFor: (url: string) => Opener): Promise<void> {
  const url = openable(address)
  if (!url) return
  const opener = openerFor(url)
  const opened = await opener(url).catch(error => console.error('Not opened:', url, error))
  if (!opened) await offerCopy(url)
}

async function offerCopy(url: string) {
  if (
    !confirm(
      `Unable to open link automatically. Copy this link and open it in Safari:\n\n${url}\n\nPress OK to copy to clipboard.`,
    )
  )
    return
  const { Clipboard } = await import('@capacitor/clipboard')
  await Clipboard.write({ string: url }).then(
    () => alert('Link copied to clipboard!'),
    () => alert(`Please manually copy the link: ${url}`),
  )
}
