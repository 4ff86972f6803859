/*
 * Gathers helpers from several modules into one object, so that a screen reaches them through a
 * single import. Many entries are the imported functions themselves, so a change in their modules
 * shows here too. Its own logic is the choice of a trip list and a tap guard, whose flag is shared
 * by whoever uses this object.
 */
import { log } from '@/app/log'
import type { StateName } from '@/app/states'
import { activeRunBackground, stopRunBackground } from '@/device/background-tracking'
import { openExternalUrl, openUrlSafely } from '@/device/links'
import { dates } from './dates'
import { getParams, goState, reloadState } from './navigation'
import { openNewAppWithFallback } from './new-app'
import { generateQrCode } from './code/qr-image'
import { loading } from './dialogs/toast'
import { linkUpdateApp } from './dialogs/update-notice'
import { distance, distinct, distinctByField, encryptMiddlePart, hasValue, hasValueString, sum } from './values'

/** Helpers that every screen uses. */
export const utilityService = {
  state: {
    getParams,
    goState,
    /** The completed trips of the driver's kind. */
    goStateByDriverType(driverType: string) {
      // `DI` leads to `list_ran_di` and `CO` to `list_ran_co`; another value, such as an empty
      // text, falls back to `list_ran`.
      const lists: Record<string, StateName> = { DI: 'list_ran_di', CO: 'list_ran_co' }
      goState(lists[driverType] ?? 'list_ran')
    },
  },
  reloadState,
  log,
  loading,
  openExternalUrl,
  openUrlSafely,
  openNewAppWithFallback,
  linkUpdateApp,
  activeRunBackground,
  stopRunBackground,
  hasValue,
  hasValueString,
  distinct,
  distinctByField,
  sum,
  distance,
  encryptMiddlePart,
  generateQrCode,

  date: dates,

  /** One guard for all buttons that post scans and quantities: a second tap within two seconds is none. */
  tapTimer: {
    isTapped: false,
    // It starts the two seconds but blocks nothing itself: a button has to read `isTapped` first
    // and call this only if it is false.
    count() {
      utilityService.tapTimer.isTapped = true
      // After a tap at 0 ms, one at 1500 ms still finds the flag set, and one at 2500 ms finds it
      // cleared.
      setTimeout(() => (utilityService.tapTimer.isTapped = false), 2000)
    },
  },

  colors: {
    Black: '#000',
    White: '#fff',
    Vehicle: {
      GpsOff: '#6C757D',
      GpsOn: '#138FE9',
      GpsNot: '#B365DA',
      Tendered: '#F7B20C',
      Get: '#844e0e',
      Delivery: '#48BA52',
      Loading: '#f7fb09',
      Complete: '#678BFB',
      Closed: '#ff0000',
      DriverReject: '#d3d5d6',
      GateIn: '#6FD5B2',
    },
  },
}
