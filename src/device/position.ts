import { ahead } from '@/app/ahead'
import { away } from './away'
import { platform } from './platform'

/** Where the phone is, in degrees. */
export interface Fix {
  Lat: number
  Lng: number
}

/** A fix up to three seconds old will do. The search ends just before the next one begins, 15 seconds later. */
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
  // Asked for a position, the plug-in would ask for the permission too: that question is for `ask` alone.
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

/** Development only: takes the positions from a recorded route, one at a time, in place of the phone's. At its end the phone finds none. */
export const replay = (recorded?: Iterable<Fix>) => void (route = recorded?.[Symbol.iterator]())

export const position = {
  /** One fix. It rejects without permission, with the location services off and when none is found in time. */
  async now(): Promise<Fix> {
    if (!route) return platform.native() ? phoneFix() : browserFix()
    const { done, value } = route.next()
    if (done) throw new Error('The recorded route has ended')
    return value
  },

  /** Whether the app may know the position. With the location services off a phone does not say: it rejects. */
  async allowed(): Promise<boolean> {
    const { Geolocation } = await plugin()
    return (await Geolocation.checkPermissions()).coarseLocation === 'granted'
  },

  /** Asks the user, in the system's words, for the position while the app is in use. */
  async ask(): Promise<boolean> {
    const { Geolocation } = await plugin()
    return (await away(() => Geolocation.requestPermissions())).coarseLocation === 'granted'
  },

  /** Whether the phone's location services are on. A browser does not say. */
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

  /** The phone's own page of location settings; only Android opens it. */
  async openSettings(): Promise<void> {
    if (platform.name() !== 'android') return
    const { AndroidSettings, NativeSettings } = await import('capacitor-native-settings')
    await away(() => NativeSettings.openAndroid({ option: AndroidSettings.Location }))
  },
}
