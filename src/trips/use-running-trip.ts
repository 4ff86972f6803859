import { apiService } from '@/services/api/api.service'
import { dialogService } from '@/services/dialogs/dialog.service'
import { underOverlay } from '@/services/dialogs/loading.service'
import { top, useVisit } from '@/services/navigation'
import { useRenewal } from '@/services/unsent'

interface RunningTripOptions<Trip> {
  find: () => Promise<number | undefined>
  load: (id: number) => Promise<Trip | undefined>
  /** What the trip is judged by. */
  settled: Promise<void>
  take: (trip: Trip | undefined) => void | Promise<void>
  /** No trip runs. */
  none: () => void
}

/** Finds and loads the running trip for its board. Whoever has left the board is not led away by what it finds. */
export function useRunningTrip<Trip extends { ID: number }>({
  find,
  load,
  settled,
  take,
  none,
}: RunningTripOptions<Trip>) {
  const visit = useVisit()
  const hasLeft = () => top.value !== visit
  let loads = 0

  async function renew() {
    if (hasLeft()) return
    const asked = ++loads
    const judged = underOverlay(settled)
    // Most of the time the trip that ran last still does: it is asked for together with the question which one runs.
    const last = apiService.getRunningItem() as Trip | undefined
    const early = last && load(last.ID).catch(() => undefined)
    const id = await find()
    if (asked !== loads || hasLeft()) return
    if (!id) return none()
    const [held] = await Promise.all([id === last?.ID ? early : undefined, judged])
    const loaded = held ?? (await load(id))
    if (asked === loads && !hasLeft()) await take(loaded)
  }

  const reload = () => renew().catch(error => void dialogService.alertErr(error))
  useRenewal(renew)
  void reload()
  apiService.setGPS()
  return reload
}
