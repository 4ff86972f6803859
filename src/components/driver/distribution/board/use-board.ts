import { computed, reactive } from 'vue'
import { stopStatus, type DITOMaster } from '@/records/distribution'
import { dialogService } from '@/services/dialogs/dialog.service'
import { backTo } from '@/services/navigation'
import { settingService } from '@/services/session/setting.service'
import { useSysSetting } from '@/services/session/sys-setting'
import { loading } from '@/services/dialogs/toast'
import { loadTrip } from '@/trips/trip-record'
import { isFinished } from '@/trips/stop/stop-status'
import { boardStop, remainingWeight, type BoardView } from '@/trips/cards/board-stop'
import {
  followNone,
  isOnTheRoad,
  leaveFinishedTrip,
  loadStations,
  runningTripID,
  takeUpTrip,
} from '../../trip/running-trip'
import { showMustConfirm, watchPosition } from '../../trip/trip-notices'
import { useRunningTrip } from '../../trip/use-running-trip'
import { loadHubs, type Hub } from './hubs'

/**
 * Loads the running trip for its board, and makes it the trip that this phone runs. A tenant can have its own `row` for
 * a stop, and its own way to `announce` news.
 */
export function useBoard(variant: BoardView['variant'], { row = boardStop, announce = showMustConfirm } = {}) {
  const { value: settings, answered } = useSysSetting()
  const { trip, reload } = useRunningTrip<DITOMaster>('distribution_status', {
    find: runningTripID,
    load: loadTrip,
    answered,
    none: leave,
    over: loaded => (loaded && isOnTheRoad(loaded) ? undefined : leaveFinishedTrip),
    take(loaded, tells) {
      takeUpTrip(loaded)
      if (loaded.IsMobileTruckAutoCheckStation) void loadStations()
      if (!tells) return
      announce(loaded)
      void watchPosition(loaded)
      // Nobody waits for the yards: after a failure they are loaded when they are needed.
      if (loaded.IsMobileTruckAllowDropHub)
        void loadHubs({ loads: true, quiet: true, failed: () => {} }).then(hubs => (board.hubs = hubs))
      if (settingService.data.IsOraxel) warnOfSkipped(loaded)
    },
  })
  const board = reactive({ trip, hubs: undefined as Hub[] | undefined, tenant: settingService.data, settings, variant })

  const stops = computed(() => {
    if (!trip.value) return []
    const view: BoardView = {
      trip: trip.value,
      settings: settings.value,
      tenant: board.tenant,
      variant,
      weight: remainingWeight(trip.value),
    }
    return trip.value.ListLocation.map(stop => row(stop, view))
  })

  function leave() {
    followNone('DI')
    backTo('distribution_accept')
    loading.show({ template: 'Chưa có chuyến đang chạy !!!' })
  }

  return { board, stops, load: reload }
}

/** For postal trips: warns if the last stop is done although others have not been visited. */
function warnOfSkipped({ ListLocation: stops }: DITOMaster) {
  const [last] = [...stops].sort((a, b) => b.SortOrder - a.SortOrder)
  if (!last || !isFinished(last) || stops.some(({ SortOrderReal }) => (SortOrderReal ?? 0) > (last.SortOrderReal ?? 0)))
    return
  const open = stops.filter(({ DITOLocationStatusID }) => DITOLocationStatusID === stopStatus.planned).length
  const message = `Chuyến thư còn ${open} điểm chưa thao tác. Vui lòng thao tác các điểm còn lại để hoàn thành chuyến.`
  if (open) void dialogService.tell(message)
}
