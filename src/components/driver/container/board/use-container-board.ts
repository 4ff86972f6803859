import { platform } from '@/device/platform'
import { position } from '@/device/position'
import { tripStatus, type COTOMaster } from '@/records/container'
import { reloadState } from '@/services/navigation'
import { useSysSetting } from '@/services/session/sys-setting'
import { refreshState } from '@/services/unsent'
import { isContainerTripComplete, loadContainerTrip } from '@/trips/container/trip-record'
import {
  finishContainerTrip,
  leaveNoContainerTrip,
  noneRuns,
  runningContainerID,
  takeUpContainerTrip,
} from '../running-trip'
import { watchPosition } from '../../trip/trip-notices'
import { useRunningTrip } from '../../trip/use-running-trip'

/** Loads the running container trip for its board, and makes it the trip that this phone runs. */
export function useContainerBoard() {
  const { value: settings, answered } = useSysSetting()
  let shownID: number | undefined
  const { trip, reload } = useRunningTrip<COTOMaster>('container_status', {
    find: runningContainerID,
    load: loadContainerTrip,
    answered,
    none: leaveNoContainerTrip,
    over(loaded) {
      // The office may have taken the trip back to the plan.
      if (!loaded || loaded.StatusOfCOTOMasterID === tripStatus.planned) return leaveNoContainerTrip
      return isContainerTripComplete(loaded) ? () => finishContainerTrip(loaded, settings.value, noneRuns) : undefined
    },
    take(loaded, tells) {
      takeUpContainerTrip(loaded)
      // After a change of trailer another trip may run. The tabs beside the board still show the former one.
      if (shownID && shownID !== loaded.ID) void refreshState()
      shownID = loaded.ID
      // Only on Android can an app open the phone's location settings.
      if (tells) void watchPosition(loaded, platform.name() === 'android' ? position.openSettings : reloadState)
    },
  })
  return { trip, settings, load: reload }
}
