/*
 * Keeps the rows of one list and loads them when it is set up. useTripRows runs `ask` for each
 * load and keeps the result; for completed trips a change of the period triggers loadData again.
 */
import { reactive } from 'vue'
import { useDateWindow, type DateWindow } from '@/flows/lists/use-date-window'
import type { ContainerMasterRow } from '@/records/container'
import { listKind } from '@/records/distribution'
import { apiService } from '@/services/api/api.service'
import { unrefused } from '@/services/api/read'
import { wholeContainerTrip } from '@/trips/container/trip-record'
import { tripWindow } from '@/trips/trip-window'
import { useTripRows } from '../../trip/use-trip-rows'
import type { ContainerList } from './container-card'

const kinds: Record<ContainerList, number> = {
  container_new: listKind.new,
  container_accept: listKind.accepted,
  container_ran: listKind.completed,
}

/** One of the lists of a container driver. For completed trips he chooses the period. */
export function useContainerList(variant: ContainerList) {
  async function ask(): Promise<ContainerMasterRow[] | undefined> {
    // The window is read at each load, so a new period counts from the next request on.
    const { dtfrom, dtto } = list.window ? { dtfrom: list.window.from, dtto: list.window.to } : tripWindow()
    const data = { dtfrom, dtto, TypeID: kinds[variant] }
    return unrefused(
      await apiService.call<ContainerMasterRow[] | undefined>({ url: apiService.url.DOD.Container_MasterList, data }),
    )?.map(wholeContainerTrip)
  }

  const { rows, loaded, loadData, ifListed } = useTripRows(ask, apiService.setIDCOTOMaster, {
    sameDays: variant !== 'container_ran',
  })
  // `ask` reads this object, so no load may run before it exists.
  const list = reactive({ rows, loaded, window: undefined as DateWindow | undefined })
  if (variant === 'container_ran') list.window = useDateWindow({ start: [-15, 5], changed: loadData })
  // Comes after the window is set; earlier, the completed list would first ask for the usual
  // period.
  void loadData()
  return { list, loadData, ifListed }
}
