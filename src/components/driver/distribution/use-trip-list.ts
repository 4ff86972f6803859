import { reactive, shallowRef } from 'vue'
import { useDateWindow, type DateWindow } from '@/flows/lists/use-date-window'
import { listKind, type DITOMasterRow } from '@/records/distribution'
import { apiService } from '@/services/api/api.service'
import { dialogService } from '@/services/dialogs/dialog.service'
import { underOverlay } from '@/services/dialogs/loading.service'
import { top, useVisit } from '@/services/navigation'
import { useSysSetting } from '@/services/session/sys-setting'
import { useRenewal } from '@/services/unsent'
import { whole } from '@/trips/running-trip'
import { tripWindow } from '@/trips/trip-window'
import type { TripList } from './trip-list-card'

const kinds: Record<TripList, number> = { distribution_new: listKind.new, distribution_accept: listKind.accepted, distribution_ran: listKind.completed }

/** One of the driver's lists. Every load tells the phone which trip is running. */
export function useTripList(variant: TripList) {
  const { value: settings, settled } = useSysSetting()
  const rows = shallowRef<DITOMasterRow[]>([])
  const list = reactive({
    rows,
    /** The answer is in: what is empty is known to be. */
    loaded: false,
    /** Once a trip runs, none can be started from here. */
    HasRunning: false,
    /** Completed trips show for a window that the driver chooses. */
    window: undefined as DateWindow | undefined,
  })
  const visit = useVisit()
  let loads = 0

  /** The rows before stay until the new ones are there. */
  async function load() {
    const asked = ++loads
    const { from, to } = list.window ?? usualWindow()
    const data = { dtfrom: from, dtto: to, TypeID: kinds[variant] }
    const answer = await underOverlay(apiService.call<DITOMasterRow[] | undefined>({ url: apiService.url.DOD.Distribution_MasterList, data }))
    const found = (answer ?? []).map(whole)
    if (asked !== loads) return
    rows.value = found
    list.loaded = true
    list.HasRunning ||= found.some(({ IsRunning }) => IsRunning)
    // A late answer does not take the running trip from the screen that has opened meanwhile.
    if (top.value === visit) apiService.setIDDITOMaster(found.find(({ IsMasterRunning }) => IsMasterRunning)?.ID ?? -1)
  }

  const loadData = () => load().catch(error => void dialogService.alertErr(error))

  function usualWindow() {
    const { MobileTruckTripFilterInterval_PrevDay: before, MobileTruckTripFilterInterval_NextDay: after } = settings.value
    const { dtfrom: from, dtto: to } = tripWindow(before, after)
    return { from, to }
  }

  async function start() {
    await underOverlay(settled)
    if (top.value !== visit) return
    const { from, to } = usualWindow()
    if (variant === 'distribution_ran') list.window = useDateWindow({ start: () => [from, to], changed: loadData })
    await loadData()
  }

  useRenewal(load)
  void start()
  return { list, loadData, settings }
}
