import { computed, shallowRef } from 'vue'
import type { ManagerCOTOMaster, ManagerDITOMaster } from '@/records/managed-trips'
import type { SysSetting } from '@/records/settings'
import { apiService } from '@/services/api/api.service'
import { noDoubt, type Once } from '@/services/api/once'
import { attempt, unrefused, whileLoading } from '@/services/api/read'
import { dialogService } from '@/services/dialogs/dialog.service'
import { layers } from '@/services/dialogs/layers'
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

/** A trip on the page of its manager: what every flow there takes. */
export interface TripPage<Trip = ManagedRecord> {
  kind: ManagedKind
  /** As the address has it. Most requests name the trip so. */
  id: string
  trip: Trip
  status: number
  times: PageTimes
  settings: Promise<SysSetting>
  /** Reads the trip again, after a change to it. */
  reload(): Promise<unknown>
  /** The trip as the server has it now. What the page shows stays as it is. */
  find(): Promise<Trip | undefined>
  /**
   * For a post that would be refused, or move the trip on once more, if it came twice. `shows` finds it in the record; without
   * it another status of the trip does.
   */
  once(name: string, shows?: (now: Trip) => unknown): Once
}

/**
 * Loads the trip that the address names; until then there is none. `prepare` completes the record for the page, for
 * instance with lists that the server has left out. The map tab finds the trip, with its id, in `getMapItem`.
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
  /** Subjects of the posts that went out `once`. */
  const posted = new Set<string>()

  async function find(): Promise<Trip | undefined> {
    const found = unrefused(await apiService.call<Trip | undefined>({ url, data: { id } }))
    return found && prepare(found)
  }

  async function load() {
    const since = Date.now()
    const found = await whileLoading(find())
    if (!found) return void dialogService.tell('Không tìm thấy chuyến!')
    // While a popup is open the user does not see the page: he can't know yet whether his post has arrived.
    if (!layers.some(({ kind }) => kind === 'popup')) posted.forEach(subject => noDoubt(subject, since))
    times.take(found, trip.value && statusOf(trip.value), statusOf(found))
    trip.value = found
    apiService.setMapItem({ id, record: found })
  }
  const reload = () => attempt(load(), dialogService.alertErr, { quiet: true })
  useRenewal(load)
  if (Number(id) > 0) void reload()

  function once(name: string, shows?: (now: Trip) => unknown): Once {
    const subject = `${name} ${kind} ${id}`
    posted.add(subject)
    const before = statusOf(trip.value!)
    const hasMoved = (now: Trip) => statusOf(now) !== before
    return { subject, sent: before, find: madeIn(async () => (await find()) ?? null, shows ?? hasMoved) }
  }

  return computed(
    (): TripPage<Trip> | undefined =>
      trip.value && { kind, id, trip: trip.value, status: statusOf(trip.value), times, settings, reload, find, once },
  )
}
