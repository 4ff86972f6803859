import { ahead } from '@/app/ahead'
import { away } from './away'
import { platform } from './platform'

/** Where the phone is, in degrees. */
export interface Fix {
  Lat: number
  Lng: number
}

/**
 * A position may be up to three seconds old. The search ends after 14.5 seconds, just before the position loop starts
 * the next one.
 */
const options = { maximumAge: 3000, timeout: 14_500 }
const servicesOff = 'OS-PLUG-GLOC-0007'

const plugin = () => ahead(import('@capacitor/geolocation'))
const fixOf = ({ coords }: { coords: { latitude: number; longitude: number } }): Fix => ({
  Lat: coords.latitude,
  Lng: coords.longitude,
})

async function phoneFix(): Promise<Fix> {
  const { Geolocation } = await plugin()
  if (platform.name() !== 'android')
    return fixOf(await Geolocation.getCurrentPosition({ ...options, enableHighAccuracy: true }))
  // Without the permission the plug-in would ask the user for it. Only `ask` should do that.
  const { location, coarseLocation } = await Geolocation.checkPermissions()
  if (coarseLocation !== 'granted') throw new Error('The position is not allowed')
  return fixOf(await Geolocation.getCurrentPosition({ ...options, enableHighAccuracy: location === 'granted' }))
}

const browserFix = () =>
  new Promise<Fix>((resolve, reject) =>
    navigator.geolocation.getCurrentPosition(found => resolve(fixOf(found)), reject, {
      ...options,
      enableHighAccuracy: true,
    }),
  )

let route: Iterator<Fix> | undefined

/**
 * For development only: replaces the phone's positions by those of a recorded route, one at a time. After the last one
 * no position is found.
 */
export const replay = (recorded?: Iterable<Fix>) => void (route = recorded?.[Symbol.iterator]())

export const position = {
  /** Rejects without the permission, with the location services off, and if no position is found in time. */
  async now(): Promise<Fix> {
    if (!route) return platform.native() ? phoneFix() : browserFix()
    const { done, value } = route.next()
    if (done) throw new Error('The recorded route has ended')
    return value
  },

  /** Whether the app may know the position. Rejects while a phone's location services are off. */
  async allowed(): Promise<boolean> {
    const { Geolocation } = await plugin()
    return (await Geolocation.checkPermissions()).coarseLocation === 'granted'
  },

  /** Opens the system's question whether the app may know the position while it is in use. Answers whether it may. */
  async ask(): Promise<boolean> {
    const { Geolocation } = await plugin()
    return (await away(() => Geolocation.requestPermissions())).coarseLocation === 'granted'
  },

  /** Whether the phone's location services are on. Always true in a browser, which can't tell. */
  async enabled(): Promise<boolean> {
    if (!platform.native()) return true
    const { Geolocation } = await plugin()
    try {
      await Geolocation.checkPermissions()
      return true
    } catch (error) {
      if ((error as { code?: string }).code === servicesOff) return false
      throw error
    }
  },

  /** Opens the phone's location settings. Only Android can do that. */
  async openSettings(): Promise<void> {
    if (platform.name() !== 'android') return
    const { AndroidSettings, NativeSettings } = await import('capacitor-native-settings')
    await away(() => NativeSettings.openAndroid({ option: AndroidSettings.Location }))
  },
}
