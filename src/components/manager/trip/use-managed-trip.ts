import { computed, shallowRef } from 'vue'
import type { ManagerCOTOMaster, ManagerDITOMaster } from '@/records/managed-trips'
import type { SysSetting } from '@/records/settings'
import { apiService } from '@/services/api/api.service'
import { attempt, unrefused, whileLoading } from '@/services/api/read'
import type { Making } from '@/services/api/write'
import { alreadyTold, dialogService } from '@/services/dialogs/dialog.service'
import { getParams } from '@/services/navigation'
import { useSysSetting } from '@/services/session/sys-setting'
import { renewScreen, useRenewal, useUnsent } from '@/services/unsent'
import { ifOffered } from '@/trips/if-offered'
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
   * Reads the trip again just before a post, and answers the new page. Undefined: its status is no longer the one that
   * the user has seen, or it no longer offers the step. Rejects if the trip does not load.
   */
  current(): Promise<TripPage<Trip> | undefined>
  /** This page, for a step that is on offer only while `isOffered` is true of the newest record. */
  only(isOffered: (now: TripPage<Trip>) => unknown): TripPage<Trip>
  /** Asks the server for the trip's present state, without changing what is shown. Null: it is gone. */
  find(): Promise<TripPage<Trip> | null>
}

/** The body of a post about a trip: it is made from the newest record, and goes out only if that still offers it. */
export const ifStill = <Trip>(
  page: TripPage<Trip>,
  fields: (now: TripPage<Trip>) => object | undefined | Promise<object | undefined>,
  what?: string,
): Making =>
  ifOffered(async () => {
    const now = await page.current()
    return now && fields(now)
  }, what)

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
  const stateOf = (record: Trip) => `${statusOf(record)} ${record.StatusCanceledID === 1}`
  const trip = shallowRef<Trip>()
  const times = usePageTimes()
  const settings = useSysSetting().ready
  void attempt(settings, dialogService.alertErr, { quiet: true })
  useUnsent(() => times.edited.size)

  async function ask(): Promise<Trip | undefined> {
    const found = unrefused(await apiService.call<Trip | undefined>({ url, data: { id } }))
    return found && prepare(found)
  }

  /** Reads the trip with its times, which the page shows at once. */
  async function look() {
    const found = await whileLoading(ask())
    if (found) times.take(found, trip.value && statusOf(trip.value), statusOf(found))
    else void dialogService.tell('Không tìm thấy chuyến!')
    return found
  }

  const load = useRenewal(async () => {
    const found = await look()
    if (!found) return
    trip.value = found
    apiService.setMapItem({ id, record: found })
  })
  /** Unsaved times stay if the trip does not load again: it is read until it does. */
  async function failed(error: unknown) {
    await dialogService.alertErr(error, !!trip.value)
    if (trip.value) void renewScreen()
  }
  const reload = () => attempt(load(), failed, { quiet: true })
  if (Number(id) > 0) void reload()

  function pageOf(shown: Trip, isOffered: (now: TripPage<Trip>) => unknown = () => true): TripPage<Trip> {
    let seen = stateOf(shown)
    return {
      ...{ kind, id, trip: shown, status: statusOf(shown), times, settings, reload },
      only: isOfferedThen => pageOf(shown, isOfferedThen),
      async find() {
        const found = await ask()
        return found ? pageOf(found) : null
      },
      async current() {
        const now = await look()
        if (!now) throw alreadyTold
        // Whoever has been told of a new status may go on from there.
        const before = seen
        seen = stateOf(now)
        const next = pageOf(now)
        return seen === before && isOffered(next) ? next : undefined
      },
    }
  }
  return computed(() => trip.value && pageOf(trip.value))
}
