import type { BackgroundGeolocationPlugin, Location } from '@capgo/background-geolocation'
import { registerPlugin } from '@capacitor/core'
import { GPS_BACKGROUND_MODE } from '@/app/build'
import { log } from '@/app/log'
import { onLeave, onReturn } from './app-events'
import { platform } from './platform'
import { position } from './position'
import { positionStore } from './position-store'

const plugin = registerPlugin<BackgroundGeolocationPlugin>('BackgroundGeolocation')

let vehicle = ''
let watcher: Promise<void> | undefined
let inBackground = false

/**
 * Makes the phone note the vehicle's positions while the app is in the background (Android only). A further call only
 * changes the vehicle.
 */
export function activeRunBackground(vehicleCode: string) {
  vehicle = vehicleCode
  if (platform.name() !== 'android' || watcher) return
  watchAppState()
  const started: Promise<void> = watch(() => {
    // The next load of the trip tries again.
    if (watcher === started) watcher = undefined
  })
  watcher = started
}

/** Starts to watch the position. `failed` is called if the phone refuses, which may be much later. */
async function watch(failed: () => void) {
  try {
    if (!(await mayWatch())) return failed()
    // The phone refuses a second watch, and one may be left from before the web view was reloaded.
    await plugin.stop()
    await plugin.start(
      // In the background, Android tells the position only while a notification shows.
      {
        backgroundTitle: 'PLX background is tracking',
        backgroundMessage: 'PLX đang chạy nền ứng dụng',
        minIntervalMs: 10_000,
        distanceFilter: 10,
        // There is no GPS inside a hall.
        networkFallback: true,
        requestPermissions: false,
      },
      (location, error) => {
        if (location) return void queue(location)
        log(`[ERROR] Background tracking: ${error?.code ?? ''} ${error?.message ?? ''}`)
        failed()
      },
    )
  } catch (error) {
    log(`[ERROR] Background tracking did not start: ${(error as Error).message}`)
    failed()
  }
}

let isAsked = false

/**
 * Whether the app has the permission to watch. A watch that was started without it never gets its notification, and
 * then Android tells it no positions. The user is asked only once, since this runs each time that the trip is loaded.
 */
async function mayWatch(): Promise<boolean> {
  // While the location services are off, the phone can't tell. It will refuse the watch itself.
  if (await position.allowed().catch(() => true)) return true
  if (isAsked) return false
  isAsked = true
  if (await position.ask()) return true
  log('[INFO] Background tracking is not authorised')
  // Lets the system's own question close first.
  setTimeout(() => {
    if (window.confirm('App requires location tracking permission. Would you like to open app settings?'))
      void plugin.openSettings()
  }, 1000)
  return false
}

export async function stopRunBackground() {
  const running = watcher
  watcher = undefined
  await running
  // If the next trip has started a watch meanwhile, that has ended this one.
  if (!running || watcher) return
  try {
    await plugin.stop()
  } catch (error) {
    window.alert(`err ${(error as Error).message}`)
  }
}

let isWatchingApp = false
function watchAppState() {
  if (isWatchingApp) return
  isWatchingApp = true
  void onLeave(() => {
    inBackground = true
    if (watcher) log('[INFO] App is in background')
  })
  void onReturn(() => {
    inBackground = false
    if (watcher) log('[INFO] App is in foreground')
  })
}

/** Keeps a position to be sent later. Not while the app is in front: then the position loop sends them. */
async function queue({ latitude, longitude, time }: Location) {
  if (!inBackground) return
  const noted = {
    VehicleCode: vehicle,
    Lat: latitude,
    Lng: longitude,
    GpsDate: time ?? Date.now(),
    Note: GPS_BACKGROUND_MODE,
  }
  try {
    await (await positionStore()).add(noted)
  } catch (error) {
    log(`[ERROR] The position is lost: ${(error as Error).message}`)
  }
}
