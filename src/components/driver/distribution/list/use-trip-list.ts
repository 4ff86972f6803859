import { computed, reactive, ref } from 'vue'
import { useDateWindow, type DateWindow } from '@/flows/lists/use-date-window'
import { listKind, type DITOMasterRow } from '@/records/distribution'
import { apiService } from '@/services/api/api.service'
import { attempt, unrefused } from '@/services/api/read'
import { top, useVisit } from '@/services/navigation'
import { session } from '@/services/session/session'
import { useSysSetting } from '@/services/session/sys-setting'
import { whole } from '@/trips/trip-record'
import { tripWindow } from '@/trips/trip-window'
import { useTripRows } from '../../trip/use-trip-rows'
import type { TripList } from './trip-list-card'

const kinds: Record<TripList, number> = {
  distribution_new: listKind.new,
  distribution_accept: listKind.accepted,
  distribution_ran: listKind.completed,
}

/** One of the delivery driver's lists. */
export function useTripList(variant: TripList) {
  const { value: settings, answered } = useSysSetting()
  const visit = useVisit()
  const { rows, loaded, loadData, ifListed } = useTripRows(ask, apiService.setIDDITOMaster, {
    sameDays: variant !== 'distribution_ran',
  })
  const hasRunning = (trips?: DITOMasterRow[]) => !!trips?.some(({ IsRunning }) => IsRunning)
  const hasRun = ref(false)
  const list = reactive({
    rows,
    loaded,
    /**
     * A trip is running, so none can be started from here. Rows that were kept from the last time count only until the
     * server has answered.
     */
    HasRunning: computed(() => hasRun.value || hasRunning(rows.value)),
    /** The period of the completed trips, which the driver chooses. */
    window: undefined as DateWindow | undefined,
  })

  async function ask(): Promise<DITOMasterRow[] | undefined> {
    const { from, to } = list.window ?? usualWindow()
    const data = { dtfrom: from, dtto: to, TypeID: kinds[variant] }
    const answer = apiService.call<DITOMasterRow[] | undefined>({
      url: apiService.url.DOD.Distribution_MasterList,
      data,
    })
    // The cards need both the trips and the settings.
    const [trips] = await Promise.all([answer, answered])
    const found = unrefused(trips)?.map(whole)
    hasRun.value ||= hasRunning(found)
    return found
  }

  function usualWindow() {
    const { MobileTruckTripFilterInterval_PrevDay: before, MobileTruckTripFilterInterval_NextDay: after } =
      settings.value
    const { dtfrom: from, dtto: to } = tripWindow(before, after)
    return { from, to }
  }

  /**
   * Loads at once, for the period by the settings held so far. If the fresh settings name another period, loads again.
   */
  async function start() {
    if (variant === 'distribution_ran' && !session.sysSetting) await attempt(answered)
    const { from, to } = usualWindow()
    if (variant === 'distribution_ran') list.window = useDateWindow({ start: () => [from, to], changed: loadData })
    if (top.value !== visit) return
    void loadData()
    await answered
    const now = usualWindow()
    if (top.value === visit && !list.window && (+now.from !== +from || +now.to !== +to)) await loadData()
  }

  void start()
  return { list, loadData, ifListed, settings }
}
