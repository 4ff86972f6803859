import { outside } from '@/app/addresses'
import { openExternalUrl } from '@/device/links'
import { platform } from '@/device/platform'
import type { UserFunction } from '@/records/user'

const newApp = 'plxe://screens/app/home'

/**
 * The newer app only knows the functions for managing trips: a user with any other function can't use it. The first
 * function of his list doesn't count.
 */
export function mayUseNewApp([, ...others]: UserFunction[]): boolean {
  const codes = others.map(({ Code }) => Code)
  if (codes.length === 1) return codes[0] === 'MobileOPSTruck'
  return codes.length === 2 && codes.every(code => ['MobileOPSTruck', 'MobileOPSContainer'].includes(code))
}

/** Opens the maker's newer app, or its store page if it is not installed. */
export function openNewAppWithFallback() {
  const name = platform.name()
  const store = name === 'android' ? outside.newAppStoreAndroid : outside.newAppStoreIOS
  if (name === 'web' && /iPad|iPhone|iPod/.test(navigator.userAgent)) return choose(store)
  openExternalUrl(newApp)
  // iOS doesn't tell whether the newer app has come to the front.
  if (name === 'ios') setTimeout(() => openExternalUrl(store), 800)
  else setTimeout(() => document.hidden || openExternalUrl(store), 1000)
}

/** Safari shows an error for an address that no app opens, so the user is asked whether the newer app is installed. */
function choose(store: string) {
  const installed = confirm(
    'Bạn đã cài đặt ứng dụng PLX Orvalle chưa?\n\nChọn "OK" nếu đã cài đặt để mở ứng dụng.\nChọn "Cancel" để tải về từ App Store.',
  )
  location.assign(installed ? newApp : store)
}
