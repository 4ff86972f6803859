import { markRaw, ref, shallowRef, watch } from 'vue'
import { dialogService } from '@/services/dialogs/dialog.service'
import { whileLoading } from '@/services/api/read'
import { top, useVisit } from '@/services/navigation'
import { session } from '@/services/session/session'
import { useRenewal } from '@/services/unsent'
import { ifOffered } from '@/trips/if-offered'

interface ListedTrip {
  ID: number
  /** The trip that the driver runs. */
  IsMasterRunning?: boolean
}

/**
 * The rows of one of a driver's lists. Every load tells the phone which trip is running, or -1. A list for fixed days
 * first shows its rows from the last time, under the overlay.
 */
export function useTripRows<Row extends ListedTrip>(
  ask: () => Promise<Row[] | null | undefined>,
  setRunning: (id: number) => void,
  { sameDays = true } = {},
) {
  const visit = useVisit()
  const rows = shallowRef((sameDays && (session.tripRows[visit.state] as Row[] | undefined)) || [])
  /** The server has answered: an empty list is really empty. */
  const loaded = ref(false)
  let loads = 0

  /** Loads the rows again. Until they have come, the old ones stay. */
  const renew = useRenewal(async () => {
    const asked = ++loads
    const found = (await whileLoading(ask())) ?? []
    if (asked !== loads) return
    rows.value = found
    loaded.value = true
    // Once another screen is open, a late answer must not change the running trip, nor reach the next user.
    if (top.value !== visit) return
    setRunning(found.find(({ IsMasterRunning }) => IsMasterRunning)?.ID ?? -1)
    if (sameDays) session.tripRows[visit.state] = markRaw(found)
  })

  /** The body of a post about one of the trips, if the list still has it. */
  const ifListed = ({ ID }: { ID: number }, fields: (now: Row) => object | false) =>
    ifOffered(async () => {
      await renew()
      const now = rows.value.find(trip => trip.ID === ID)
      return now && fields(now)
    })

  /** The last load has failed, or there was none yet. */
  let isDue = true
  const loadData = () => {
    isDue = false
    return renew().catch(error => {
      isDue = true
      void dialogService.alertErr(error)
    })
  }
  // The completed trips stay open behind other screens. What failed to load there loads when the driver is back.
  watch(top, here => here === visit && isDue && void loadData())
  return { rows, loaded, ifListed, loadData }
}
