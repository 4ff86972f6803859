import { markRaw } from 'vue'
import { apiService } from '@/services/api/api.service'
import { whileLoading } from '@/services/api/read'
import { dialogService } from '@/services/dialogs/dialog.service'
import { top, useVisit } from '@/services/navigation'
import { session } from '@/services/session/session'
import { useRenewal } from '@/services/unsent'
import type { Reading } from '@/trips/trip-record'
import { useLeadOn } from './lead-on'

/**
 * The running trip as a board or a stop of it has loaded it last, if nothing has been written since. The next screen
 * shows it at once, and loads it again while the driver looks.
 */
export const asLoaded = <Trip>(board: string) => session.tripRows[board]?.[0] as Trip | undefined
/** To be called before the trip is asked for. The answer keeps it, unless something is written meanwhile. */
export function keeper(board: string) {
  const rows = session.tripRows
  return (trip: object) => void (rows[board] = markRaw([trip]))
}

interface RunningTripOptions<Trip> {
  find: () => Promise<number | undefined>
  load: (id: number, how: Reading) => Promise<Trip | undefined>
  /** Settles when the settings have come, which the trip needs. */
  answered: Promise<void>
  /**
   * Shows the trip. Of one that does not run any more it answers how the driver is led on. `tells`: he has opened the
   * board or done something there, and learns what he should know.
   */
  take: (trip: Trip | undefined, tells: boolean) => Promise<(() => unknown) | undefined>
  /** No trip runs. */
  none: () => void
}

/**
 * Finds and loads the running trip for its board. If the user has left the board in the meantime, he stays where he is.
 * A load in the background only changes the shown records.
 */
export function useRunningTrip<Trip extends { ID: number }>({
  find,
  load,
  answered,
  take,
  none,
}: RunningTripOptions<Trip>) {
  const visit = useVisit()
  const isShown = !!asLoaded(visit.state)
  const hasLeft = () => top.value !== visit
  const leadOn = useLeadOn()
  let loads = 0
  /** The driver has opened the board or done something there: the next load tells him the office's news. */
  let isExpected = true

  const renew = useRenewal(async () => {
    if (hasLeft()) return
    const asked = ++loads
    const keep = keeper(visit.state)
    const how = { quiet: !isExpected || (asked === 1 && isShown) }
    const settingsLoaded = how.quiet ? answered : whileLoading(answered)
    // Most of the time the trip that ran last still does: it is asked for together with the question which one runs.
    const last = apiService.getRunningItem() as Trip | undefined
    const early = last && load(last.ID, how).catch(() => undefined)
    const id = await find()
    if (asked !== loads || hasLeft()) return
    if (!id) return void leadOn(none)
    const [held] = await Promise.all([id === last?.ID ? early : undefined, settingsLoaded])
    const loaded = held ?? (await load(id, how))
    if (asked !== loads || hasLeft()) return
    const tells = isExpected
    isExpected = false
    if (!leadOn(await take(loaded, tells)) && loaded) keep(loaded)
  })

  function reload() {
    isExpected = true
    return renew().catch(error => void dialogService.alertErr(error))
  }
  void reload()
  apiService.setGPS()
  return reload
}
