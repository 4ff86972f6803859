import { shallowRef } from 'vue'
import { platform } from '@/device/platform'
import { position } from '@/device/position'
import { tripStatus, type COTOMaster } from '@/records/container'
import { reloadState } from '@/services/navigation'
import { useSysSetting } from '@/services/session/sys-setting'
import { isContainerTripComplete, loadContainerTrip } from '@/trips/container/trip-record'
import {
  finishContainerTrip,
  leaveNoContainerTrip,
  noneRuns,
  runningContainerID,
  takeUpContainerTrip,
} from '../running-trip'
import { fleetMessageRead, watchPosition } from '../../trip/trip-notices'
import { asLoaded, useRunningTrip } from '../../trip/use-running-trip'

/** Loads the running container trip for its board, and makes it the trip that this phone runs. */
export function useContainerBoard() {
  const { value: settings, answered } = useSysSetting()
  const trip = shallowRef(asLoaded<COTOMaster>('container_status'))

  async function take(loaded: COTOMaster | undefined, tells: boolean) {
    // The office may have taken the trip back to the plan.
    if (!loaded || loaded.StatusOfCOTOMasterID === tripStatus.planned) return leaveNoContainerTrip
    if (isContainerTripComplete(loaded)) return () => finishContainerTrip(loaded, settings.value, noneRuns)
    if (tells && !(await fleetMessageRead(loaded))) return undefined
    takeUpContainerTrip(loaded)
    trip.value = loaded
    // Only on Android can an app open the phone's location settings.
    if (tells) void watchPosition(loaded, platform.name() === 'android' ? position.openSettings : reloadState)
    return undefined
  }

  return {
    trip,
    settings,
    load: useRunningTrip({
      find: runningContainerID,
      load: loadContainerTrip,
      answered,
      take,
      none: leaveNoContainerTrip,
    }),
  }
}
