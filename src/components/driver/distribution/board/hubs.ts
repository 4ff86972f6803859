/*
 * Lets a driver bring yards into a running trip: dropping the goods of open deliveries at one,
 * adding one as a stop, or taking one out again. Each action asks the driver first, then goes
 * through `act` with fields that are worked out from a freshly loaded trip, because the route may
 * have changed while the question was open. After success the screen or the trip is reloaded.
 * `mayAddHub` and `mayRemoveHub` decide from the trip at hand whether a stop offers these actions.
 */
import { chooseRow, chooseRows } from '@/flows/ask'
import { stopKind, stopStatus, type DITOLocation, type DITOMaster } from '@/records/distribution'
import { apiService } from '@/services/api/api.service'
import { read, type ReadOptions } from '@/services/api/read'
import { dialogService } from '@/services/dialogs/dialog.service'
import { reloadState } from '@/services/navigation'
import { settingService } from '@/services/session/setting.service'
import { loading } from '@/services/dialogs/toast'
import { act } from '@/trips/actions'
import { fromNow, ifOffered } from '@/trips/if-offered'
import { addedTo, changedInTrip } from '@/trips/made'
import { runningNow } from '../../trip/running-trip'
import { agreesToRemove, chooseStand, type Stand } from '../../trip/stands'

export type Hub = Omit<Stand, 'SortOrder'>

const done = 'Thao tác thành công !!!'
const warn = (template: string) => loading.show({ template, timehide: 2000 })

/**
 * The deliveries that were ticked last. They are ticked again when the question is opened again, unless the trip has
 * been loaded since.
 */
const ticked = new WeakMap<DITOMaster, DITOLocation[]>()

/** Loads the yards. Undefined: that failed. */
export async function loadHubs(how?: ReadOptions): Promise<Hub[] | undefined> {
  // `null` is an answer without yards and becomes an empty list, while `undefined` passes through
  // as failure. `onDropHub` needs the difference: it warns about the first and stops silently on
  // the second.
  const hubs = await read<Hub[]>(apiService.url.DOD.App_StandHub_List, {}, how)
  return hubs === null ? [] : hubs
}

const openDeliveries = ({ ListLocation }: DITOMaster) =>
  ListLocation.filter(
    stop => stop.LocationType === stopKind.delivery && stop.DITOLocationStatusID === stopStatus.planned,
  )

/** Drops the goods of open deliveries at a yard. `known` are the yards, if they are already loaded. */
export async function onDropHub(trip: DITOMaster, known?: Hub[]) {
  // An empty `known` list counts as loaded, so it leads to the warning below and not to another
  // request.
  const hubs = known ?? (await loadHubs())
  if (!hubs) return
  if (!hubs.length) return warn('Vui lòng thiết lập bãi xe trước !!!')
  const stops = openDeliveries(trip)
  if (!stops.length) return warn('Chuyến không còn điểm giao chưa đến !!!')
  const chosen = await chooseRows({
    title: 'Danh sách các điểm chưa giao',
    rows: stops,
    text: stop => `${stop.LocationName}\nĐịa chỉ: ${stop.LocationAddress ?? ''}`,
    agree: 'Đồng ý',
    chosen: ticked.get(trip),
    // The rows are kept under the trip object itself, so a newly loaded trip, being another
    // object, starts with nothing ticked.
    left: rows => void ticked.set(trip, rows),
  })
  // No result means the question was left, which needs no message. An empty result means that he
  // agreed with nothing ticked.
  if (!chosen) return
  if (!chosen.length) return warn('Vui lòng chọn ít nhất 1 điểm giao!')
  // Place IDs are sent here, not the `ID` of the stops. `drop` has to compare by `LocationID` for
  // the same reason.
  const ListID = chosen.map(({ LocationID }) => LocationID)
  const hub = await chooseRow({
    title: 'Danh sách các bãi xe',
    rows: hubs,
    key: ({ LocationID }) => LocationID,
    lines: ({ Name, Address }) => [`Bãi xe: ${Name}`, `Địa chỉ: ${Address ?? ''}`],
    save: hub => drop(trip, hub.LocationID, ListID),
  })
  if (hub) reloadState()
}

function drop(trip: DITOMaster, StandID: number, ListID: number[]) {
  const sent = { StandID, ListID }
  // Narrows the open deliveries to the chosen places, so that other open deliveries don't affect
  // the checks below.
  const open = (now: DITOMaster) => openDeliveries(now).filter(({ LocationID }) => ListID.includes(LocationID))
  const { fields, once } = fromNow({
    load: () => runningNow(trip),
    sent,
    // One chosen place without an open delivery is enough to give `false` in place of the fields.
    // With 7 and 9 chosen and 9 already reached, nothing is offered for 7 either.
    fields: now => ListID.every(id => open(now).some(({ LocationID }) => LocationID === id)) && sent,
    // Tells from the trip whether the drop has taken effect. Both signs are needed: the chosen
    // deliveries are no longer open, and the yard occurs more often than before. If the yard was
    // already on the route once, it must now be there twice.
    find: before =>
      changedInTrip(before, {
        part: now => ({
          open: open(now).map(({ ID }) => ID),
          yards: now.ListLocation.filter(({ LocationID }) => LocationID === StandID).map(({ ID }) => ID),
        }),
        isMade: (now, { yards }) => !now.open.length && now.yards.length > yards.length,
      }),
  })
  return act(trip, 'dropHub', fields, { once })
}

/** Adds a yard as a stop after this one. */
export async function addHub(trip: DITOMaster, stop: DITOLocation, reload: () => Promise<void>) {
  const stopsNow = async () => (await runningNow(trip))?.ListLocation
  function add({ LocationID }: Stand) {
    const { fields, once } = fromNow({
      load: stopsNow,
      sent: LocationID,
      // The stop after which the yard goes must still be on the route, otherwise there are no
      // fields to send.
      fields: stops => stops.some(({ ID }) => ID === stop.ID) && { HubID: LocationID },
      find: before => addedTo({ load: stopsNow, before, sent: [{ LocationID }], by: ['LocationID'] }),
    })
    return act(trip, 'addHub', fields, { stop, done, once })
  }
  const added = await chooseStand(trip.VehicleID, {
    single: 'take',
    none: { text: 'Vui lòng chọn ít nhất một bãi xe', as: 'question' },
    save: add,
  })
  // Without an added yard the open popups stay as they are. After success they close before the
  // reload.
  if (!added) return
  dialogService.closeAllPopup()
  await reload()
}

export async function removeHub(trip: DITOMaster, stop: DITOLocation, reload: () => Promise<void>) {
  const isThere = (now?: DITOMaster) => now?.ListLocation.some(({ ID }) => ID === stop.ID)
  // The empty object means that the action needs no fields of its own. It is truthy, unlike the
  // result for a stop that has gone or a trip that is not found.
  const fields = ifOffered(async () => isThere(await runningNow(trip)) && {})
  // The order matters: `||` stops at a refusal, so nothing is sent before the driver has agreed.
  if (!(await agreesToRemove(stop)) || !(await act(trip, 'removeHub', fields, { stop, done, once: {} }))) return
  dialogService.closeAllPopup()
  await reload()
}

/** Whether a yard can be added after a stop: only where the rest of the route is still open. */
export function mayAddHub(trip: DITOMaster, stop: DITOLocation): boolean {
  if (!trip.IsMobileTruckAllowDriverAddHubWhenTripRunning) return false
  // A missing order counts as 0 for the other stops, but a stop without an order is itself not
  // last. Equal highest orders are all last.
  const isLast = (order: 'SortOrder' | 'SortOrderReal', stops: DITOLocation[]) =>
    !!stop[order] && stops.every(other => (other[order] || 0) <= stop[order]!)
  // With `SortOrderReal` 1, 2 and none, a yard can follow the second and the third stop, but not
  // the first.
  if (!settingService.data.IsQuillbert) return !stop.SortOrderReal || isLast('SortOrderReal', trip.ListLocation)
  const deliveries = trip.ListLocation.filter(({ LocationType }) => LocationType === stopKind.delivery)
  // Here the planned order counts, and the last stop is refused. A delivery is measured against
  // deliveries alone, so the last one is refused even if a yard comes after it.
  return !isLast('SortOrder', stop.LocationType === stopKind.delivery ? deliveries : trip.ListLocation)
}

/** Whether a stop can be removed: only a yard that was added on the way. */
export const mayRemoveHub = (trip: DITOMaster, stop: DITOLocation) =>
  !!trip.IsMobileTruckAllowDriverAddHubWhenTripRunning && stop.CreatedFrom === 3
