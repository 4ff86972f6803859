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
 * Has the phone note the vehicle's positions while the app is in the background; Android only. Called again, it
 * goes on for the vehicle given last.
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

/** `failed` is called when the phone does not watch, which it may say late. */
async function watch(failed: () => void) {
  try {
    if (!(await mayWatch())) return failed()
    // The phone refuses a second watch, and a web view that has been reloaded left one behind.
    await plugin.stop()
    await plugin.start(
      // Android goes on telling the position only beside a notification that stays.
      {
        backgroundTitle: 'PLX background is tracking',
        backgroundMessage: 'PLX đang chạy nền ứng dụng',
        minIntervalMs: 10_000,
        distanceFilter: 10,
        // In a hall there is no GPS.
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

let asked = false

/**
 * A watch that begins without the permission gets no notification later, and Android silences it. The user is asked
 * once: every load of the trip comes by here.
 */
async function mayWatch(): Promise<boolean> {
  // With the location services off the phone does not say. It refuses the watch then.
  if (await position.allowed().catch(() => true)) return true
  if (asked) return false
  asked = true
  if (await position.ask()) return true
  log('[INFO] Background tracking is not authorised')
  // The system's own question closes first.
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
  // The next trip's watch ends the one before it.
  if (!running || watcher) return
  try {
    await plugin.stop()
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

/** While the app is in front, the position loop sends the positions. */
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
