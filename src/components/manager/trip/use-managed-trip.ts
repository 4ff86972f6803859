import { computed, shallowRef } from 'vue'
import type { ManagerCOTOMaster, ManagerDITOMaster } from '@/records/managed-trips'
import type { SysSetting } from '@/records/settings'
import { apiService } from '@/services/api/api.service'
import { type Once } from '@/services/api/once'
import { attempt, unrefused, whileLoading } from '@/services/api/read'
import { dialogService } from '@/services/dialogs/dialog.service'
import { getParams } from '@/services/navigation'
import { useSysSetting } from '@/services/session/sys-setting'
import { useRenewal, useUnsent } from '@/services/unsent'
import { madeIn } from '@/trips/made'
import { managedTrips, type ManagedKind } from '../managed-trips'
import { usePageTimes, type PageTimes } from './page-times'

interface ManagedRecords {
  CO: ManagerCOTOMaster
  DI: ManagerDITOMaster
}
export type ManagedRecord = ManagedRecords[ManagedKind]

/** A trip on its manager's page. All flows of the page take it. */
export interface TripPage<Trip = ManagedRecord> {
  kind: ManagedKind
  /** The trip's ID as the screen got it, as a text. Most requests use it in this form. */
  id: string
  trip: Trip
  status: number
  times: PageTimes
  settings: Promise<SysSetting>
  /** Reads the trip again, after a change to it. */
  reload(): Promise<unknown>
  /**
   * Reads the trip again before a step that depends on its status, and answers the new page. Undefined: the status is
   * no longer the one that the user saw, or the trip could not be loaded. The user has been told.
   */
  current(): Promise<TripPage<Trip> | undefined>
  /** Asks the server for the trip's present state, without changing what the page shows. */
  find(): Promise<Trip | undefined>
  /**
   * For a post that must not arrive twice. `shows` tells from the trip's record whether it has arrived. By default a
   * changed status of the trip shows it.
   */
  once(name: string, shows?: (now: Trip) => unknown): Once
}

/**
 * Loads the trip that the screen's parameters name. Undefined until it is there. `prepare` completes the record, for
 * instance with lists that the server has left out. The map tab finds the trip, with its ID, in `getMapItem`.
 */
export function useManagedTrip<Kind extends ManagedKind>(
  kind: Kind,
  prepare: (trip: ManagedRecords[Kind]) => ManagedRecords[Kind],
) {
  type Trip = ManagedRecords[Kind]
  const id = getParams().id ?? ''
  const { item, status } = managedTrips[kind]
  const url = apiService.url.DOD[item]
  const statusOf = (record: Trip) => (record as unknown as Record<string, number>)[status]
  const trip = shallowRef<Trip>()
  const times = usePageTimes()
  const settings = useSysSetting().ready
  void attempt(settings, dialogService.alertErr, { quiet: true })
  useUnsent(() => times.edited.size)

  async function find(): Promise<Trip | undefined> {
    const found = unrefused(await apiService.call<Trip | undefined>({ url, data: { id } }))
    return found && prepare(found)
  }

  const load = useRenewal(async () => {
    const found = await whileLoading(find())
    if (!found) return void dialogService.tell('Không tìm thấy chuyến!')
    times.take(found, trip.value && statusOf(trip.value), statusOf(found))
    trip.value = found
    apiService.setMapItem({ id, record: found })
  })
  const reload = () => attempt(load(), dialogService.alertErr, { quiet: true })
  async function current(): Promise<TripPage<Trip> | undefined> {
    const before = statusOf(trip.value!)
    if (!(await attempt(load().then(() => true)))) return undefined
    if (statusOf(trip.value!) === before) return page.value
    return void dialogService.tell('Trạng thái chuyến vừa được thay đổi, vui lòng kiểm tra lại.')
  }
  if (Number(id) > 0) void reload()

  function once(name: string, shows?: (now: Trip) => unknown): Once {
    const subject = `${name} ${kind} ${id}`
    const before = statusOf(trip.value!)
    const hasMoved = (now: Trip) => statusOf(now) !== before
    return { subject, sent: before, find: madeIn(async () => (await find()) ?? null, shows ?? hasMoved) }
  }

  const page = computed((): TripPage<Trip> | undefined => {
    const shown = trip.value
    return shown && { kind, id, trip: shown, status: statusOf(shown), times, settings, reload, current, find, once }
  })
  return page
}
