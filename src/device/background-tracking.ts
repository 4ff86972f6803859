import type { BackgroundGeolocationPlugin, CallbackError, Location } from '@capacitor-community/background-geolocation'
import { registerPlugin } from '@capacitor/core'
import { GPS_BACKGROUND_MODE } from '@/app/build'
import { log } from '@/app/log'
import { onLeave, onReturn } from './app-events'
import { platform } from './platform'
import { positionStore } from './position-store'

const plugin = registerPlugin<BackgroundGeolocationPlugin>('BackgroundGeolocation')

let vehicle = ''
let watcher: Promise<string> | undefined
let inBackground = false

/**
 * Has the phone note the vehicle's positions while the app is in the background; Android only. Called again, it
 * goes on for the vehicle given last.
 */
export function activeRunBackground(vehicleCode: string) {
  vehicle = vehicleCode
  if (platform.name() !== 'android' || watcher) return
  watchAppState()
  const started = plugin.addWatcher(
    // Android goes on telling the position only beside a notification that stays.
    { backgroundTitle: 'PLX background is tracking', backgroundMessage: 'PLX đang chạy nền ứng dụng', distanceFilter: 10 },
    (location, error) => (error ? failed(error) : location && queue(location)),
  )
  watcher = started
  started.catch(error => {
    log(`[ERROR] Background tracking did not start: ${error.message}`)
    if (watcher === started) watcher = undefined
  })
}

export async function stopRunBackground() {
  const running = watcher
  watcher = undefined
  const id = await running?.catch(() => undefined)
  if (!id) return
  try {
    await plugin.removeWatcher({ id })
  } catch (error) {
    window.alert(`err ${(error as Error).message}`)
  }
}

let watching = false
function watchAppState() {
  if (watching) return
  watching = true
  void onLeave(() => {
    inBackground = true
    if (watcher) log('[INFO] App is in background')
  })
  void onReturn(() => {
    inBackground = false
    if (watcher) log('[INFO] App is in foreground')
  })
}

/** In front the position loop sends what is to be sent. */
async function queue({ latitude, longitude, time }: Location) {
  if (!inBackground) return
  const noted = { VehicleCode: vehicle, Lat: latitude, Lng: longitude, GpsDate: time ?? Date.now(), Note: GPS_BACKGROUND_MODE }
  try {
    await (await positionStore()).add(noted)
  } catch (error) {
    console.error('The position was not queued:', error)
  }
}

function failed({ code, message }: CallbackError) {
  log(`[ERROR] Background tracking: ${code ?? ''} ${message}`)
  if (code !== 'NOT_AUTHORIZED') return
  // The system's own question closes first.
  setTimeout(() => window.confirm('App requires location tracking permission. Would you like to open app settings?') && void plugin.openSettings(), 1000)
}
