import { shallowReactive, shallowRef } from 'vue'
import { apiService } from '@/services/api/api.service'
import { whileLoading } from '@/services/api/read'
import { session } from '@/services/session/session'
import type { Reading } from '@/trips/trip-record'
import type { FleetTrip } from './trip-notices'
import { heldTrip, useTripReading, type Board } from './use-trip-reading'

interface RunningTripOptions<Trip> {
  find: () => Promise<number | undefined>
  load: (id: number, how: Reading) => Promise<Trip | undefined>
  /** Settles when the settings have come, which the trip needs. */
  answered: Promise<void>
  /** How the driver is led on if no trip runs. */
  none: () => void
  /** The same for a trip that does not run any more, or is gone. */
  over: (trip: Trip | undefined) => (() => unknown) | undefined
  /** Takes up the trip that shows now. `tells`: the driver learns what he should know. */
  take: (trip: Trip, tells: boolean) => void
}

/** Finds and loads the running trip for its board. A load in the background only changes the shown records. */
export function useRunningTrip<Trip extends FleetTrip & { ID: number }>(
  board: Board,
  { find, load, answered, none, over, take }: RunningTripOptions<Trip>,
) {
  const held = heldTrip<Trip>(board)
  // Reactive, because the notes change the record that the board shows.
  const trip = shallowRef(held && shallowReactive(held))

  const reload = useTripReading<Trip | null | undefined>({
    isShown: !!held,
    async read(how, isWanted) {
      const settingsLoaded = session.sysSetting ?? (how.quiet ? answered : whileLoading(answered))
      // Most of the time the trip that ran last still does: it is asked for together with the question which one runs.
      const last = apiService.getRunningItem() as Trip | undefined
      const early = last && load(last.ID, how).catch(() => undefined)
      const id = await find()
      if (!id || !isWanted()) return null
      const [found] = await Promise.all([id === last?.ID ? early : undefined, settingsLoaded])
      return found ?? (isWanted() ? load(id, how) : null)
    },
    take(loaded, { tells, message, leadOn, hold }) {
      if (loaded === null) return leadOn(none)
      const way = over(loaded)
      if (leadOn(way ?? message) || way || !loaded) return
      hold(board, loaded)
      trip.value = shallowReactive(loaded)
      take(loaded, tells)
    },
  })
  apiService.setGPS()
  return { trip, reload }
}
