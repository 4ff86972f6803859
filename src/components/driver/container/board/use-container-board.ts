import { shallowRef } from 'vue'
import { platform } from '@/device/platform'
import { position } from '@/device/position'
import { tripStatus, type COTOMaster } from '@/records/container'
import { loading } from '@/services/dialogs/toast'
import { backTo, reloadState } from '@/services/navigation'
import { useSysSetting } from '@/services/session/sys-setting'
import { finishContainerTrip, runningContainerID, takeUpContainerTrip } from '@/trips/container/running-trip'
import { isContainerTripComplete, loadContainerTrip } from '@/trips/container/trip-record'
import { followNone } from '@/trips/running-trip'
import { fleetMessageRead, watchPosition } from '@/trips/trip-notices'
import { useRunningTrip } from '@/trips/use-running-trip'

const noneRuns = 'Chưa có chuyến nào đang chạy !!!'

/** The running container trip on its board: found, loaded, and made the trip of this phone. */
export function useContainerBoard() {
  const { value: settings, answered } = useSysSetting()
  const trip = shallowRef<COTOMaster>()

  async function take(loaded: COTOMaster | undefined, tells: boolean) {
    // The office may have taken it back to the plan.
    if (!loaded || loaded.StatusOfCOTOMasterID === tripStatus.planned) return none()
    if (isContainerTripComplete(loaded)) return finishContainerTrip(loaded, settings.value, noneRuns)
    if (tells && !(await fleetMessageRead(loaded))) return
    takeUpContainerTrip(loaded)
    trip.value = loaded
    // Only Android opens the settings of its location from here.
    if (tells) void watchPosition(loaded, platform.name() === 'android' ? position.openSettings : reloadState)
  }

  function none() {
    followNone('CO')
    backTo('container_accept')
    loading.show({ template: noneRuns })
  }

  return {
    trip,
    settings,
    load: useRunningTrip({ find: runningContainerID, load: loadContainerTrip, answered, take, none }),
  }
}
