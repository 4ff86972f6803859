import { platform, type Platform } from './platform'

/** The whole address; undefined when there is none to open, or when opening it would run it as a script of the app. */
function openable(address: string): string | undefined {
  try {
    const url = address.trim() && new URL(address.trim(), location.href)
    // A phone number may be written with blanks, which iOS 15 takes in no address.
    if (url && !['javascript:', 'data:', 'vbscript:'].includes(url.protocol)) return url.href.replaceAll(' ', '%20')
  } catch {
    // No address at all.
  }
  console.error('Not opened:', address)
  return undefined
}

/** A browser opens a tab only soon after a tap of the user. */
export const needsTap = () => !platform.native() && navigator.userActivation?.isActive === false

/** Hands an address to the system: its browser, its phone, its store, the app that owns the scheme. */
export function openExternalUrl(address: string) {
  const url = openable(address)
  if (!url) return
  if (platform.native()) system(url).catch(error => console.error('Not opened:', url, error))
  else openTab(url)
}

/** Pages that a browser can show get a tab. Another scheme opens in place: its tab would stay empty. */
const openTab = (url: string) =>
  void window.open(url, /^(https?|file|blob):/.test(url) ? '_blank' : '_self', 'noopener')

/** Opens the address and answers whether it did. */
type Road = (url: string) => Promise<boolean>

const system: Road = async url => {
  const { AppLauncher } = await import('@capacitor/app-launcher')
  return (await AppLauncher.openUrl({ url })).completed
}

const tab: Road = async url => {
  if (needsTap()) return false
  openTab(url)
  return true
}

/** Over the app, to be closed again. */
const sheet: Road = async url => {
  const { Browser } = await import('@capacitor/browser')
  await Browser.open({ url, presentationStyle: 'popover' })
  return true
}

const viewer: Road = async url => {
  const { viewFile } = await import('./files')
  // The system knows more types than the app.
  await viewFile(url, '')
  return true
}

/** An address that this platform has no use for. */
const nothing: Road = async () => true

/** The places for each kind of address; the first fitting row counts. */
const roads: { address: RegExp; to: Record<Platform, Road> }[] = [
  { address: /^content:/, to: { ios: nothing, android: viewer, web: nothing } },
  { address: /^file:/, to: { ios: viewer, android: viewer, web: tab } },
  { address: /^https?:.*\.pdf$/i, to: { ios: sheet, android: system, web: tab } },
  { address: /^/, to: { ios: system, android: system, web: tab } },
]

/** Opens a link or a file of the server where this platform shows it best. */
export const openUrlSafely = (address: string) =>
  open(address, url => roads.find(({ address }) => address.test(url))!.to[platform.name()])

/** Opens a page of another server over the app, to be closed again; a browser has tabs for it. */
export const openOverApp = (address: string) => open(address, () => (platform.native() ? sheet : tab))

/** When nothing opens it, the user may copy the address. */
async function open(address: string, roadOf: (url: string) => Road): Promise<void> {
  const url = openable(address)
  if (!url) return
  const road = roadOf(url)
  const opened = await road(url).catch(error => console.error('Not opened:', url, error))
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
