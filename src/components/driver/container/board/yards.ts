/*
 * Lets the driver put extra yards into the running container trip and take them out again. Each
 * handler takes the board and a stop, gets a choice or consent from the driver, and posts through
 * `actOnContainer`. Both ways of adding meet in `addYard`, which compares the trip's stops before
 * and after so that a repeated try adds no second yard. The board is reloaded only once the change
 * has gone through; giving up at a question leaves the trip as it was.
 */
import { chooseAction, chooseRow } from '@/flows/ask'
import { standFor, type COTOLocation, type COTOMaster } from '@/records/container'
import { apiService } from '@/services/api/api.service'
import { read } from '@/services/api/read'
import { dialogService } from '@/services/dialogs/dialog.service'
import { fromNow, ifOffered } from '@/trips/if-offered'
import { addedTo } from '@/trips/made'
import { agreesToRemove } from '../../trip/stands'
import { actOnContainer, type ContainerAction } from '../actions'
import { chooseYardFor } from '../stop/stands'
import { runningContainerNow } from '../running-trip'
import type { RunningBoard } from './running-board'

/** Yards that the driver adds to the running trip, and takes out again. */

interface Addition {
  yard: number
  fields: object
  done?: string
}

/** Adds a yard after this stop, once. */
function addYard(
  trip: COTOMaster,
  stop: COTOLocation,
  action: 'addStand' | 'addHub',
  { yard: LocationID, fields: own, done }: Addition,
) {
  // Undefined when the trip is no longer the running one, so the check for the stop below then
  // fails as well.
  const load = async () => (await runningContainerNow(trip))?.ListLocation
  const { fields, once } = fromNow({
    load,
    sent: own,
    // Gives false once the stop has gone from the freshly loaded trip, because the yard is placed
    // relative to that stop.
    fields: stops => stops.some(({ ID }) => ID === stop.ID) && own,
    find: before => addedTo({ load, before, sent: [{ LocationID }], by: ['LocationID'] }),
  })
  // `once` goes along with the post, so that a retry can recognise a yard that an earlier try has
  // already added.
  return actOnContainer(trip, action, fields, { stop, once, done })
}

const returns = [
  { text: 'Mooc về bãi', kind: standFor.trailer },
  { text: 'Đầu về bãi', kind: standFor.tractor },
  { text: 'Đầu và mooc về bãi', kind: standFor.both },
]

/**
 * Adds a yard after this stop, for tractor, trailer or both. If the trailer is returned here, only the tractor is left.
 */
export async function addStand_Click({ trip, reload }: RunningBoard, stop: COTOLocation) {
  const TypeOfStandID = stop.IsLocationReturnRomooc
    ? standFor.tractor
    : (await chooseAction(returns, { title: 'Loại bãi về' }))?.kind
  // Closing the choice without a kind ends here, before a yard is asked for.
  if (!TypeOfStandID) return
  // The chosen yard is used twice: as `yard` to recognise the addition among the stops, and as
  // `StandID` in the post.
  const add = ({ LocationID: StandID }: { LocationID: number }) =>
    addYard(trip, stop, 'addStand', {
      yard: StandID,
      fields: { StandID, TypeOfStandID },
      done: 'Thao tác thành công !!!',
    })
  // The list includes the yard of this stop: the tractor may stay where its trailer does.
  if (await chooseYardFor(TypeOfStandID, { trip }, add)) await reload()
}

const removal =
  (ActionType: ContainerAction) =>
  async ({ trip, reload }: RunningBoard, stop: COTOLocation) => {
    if (!(await agreesToRemove(stop))) return
    const isThere = (now?: COTOMaster) => now?.ListLocation.some(({ ID }) => ID === stop.ID)
    // The empty object means that the post needs no fields of its own but may go out. If the stop
    // has already left the trip, the result is false or undefined instead.
    const fields = ifOffered(async () => isThere(await runningContainerNow(trip)) && {})
    if (await actOnContainer(trip, ActionType, fields, { stop, once: {}, done: 'Đã xóa bãi !!!' })) await reload()
  }
export const removeStand_Click = removal('removeStand')
export const removeHub_Click = removal('removeHub')

interface Hub {
  LocationID: number
  LocationName: string
  LocationAddress?: string
  StandTypeID?: number
}

/** Asks whether goods are loaded or unloaded at the stop, if both are possible. */
async function askUnload({ IsUnloadLoad }: COTOLocation): Promise<{ AddUnload: boolean } | undefined> {
  // A stop that cannot do both is not asked about, and counts as not unloading.
  if (!IsUnloadLoad) return { AddUnload: false }
  const answer = dialogService.popup({
    title: 'Thông báo',
    body: 'Vui lòng xác nhận điểm hiện tại là kho đóng hàng hay hạ hàng',
    buttons: [
      { text: 'Hủy' },
      { text: 'Đóng hàng', main: true, onTap: () => ({ AddUnload: false }) },
      { text: 'Hạ hàng', main: true, onTap: () => ({ AddUnload: true }) },
    ],
  })
  return (await answer.closed) as { AddUnload: boolean } | undefined
}

/** Adds a yard between this stop and the next one. */
export async function addHub_Click({ trip, reload }: RunningBoard, stop: COTOLocation) {
  const unload = await askUnload(stop)
  if (!unload) return
  const { VehicleID, RomoocID, ListLocation: stops } = trip
  const place = stops.findIndex(({ ID }) => ID === stop.ID)
  // The yard goes between two stops, so both are passed as used. For the stop at index 2,
  // `slice(2, 4)` takes the stops at 2 and 3; for the last stop it takes that one alone.
  const UsedIDs = stops.slice(place, place + 2).map(({ LocationID }) => LocationID)
  const hubs = await read<{ Data?: Hub[] | null }>(apiService.url.DOD.Container_ListLocationStation, {
    filter: { VehicleID, RomoocID, UsedIDs },
  })
  // Only undefined ends here. A reply without `Data` goes on and shows an empty list.
  if (hubs === undefined) return
  const added = await chooseRow({
    title: 'Danh sách các bãi xe',
    agree: 'Đồng ý',
    close: 'Đóng',
    rows: hubs?.Data ?? [],
    key: ({ LocationID }) => LocationID,
    lines: ({ LocationName, LocationAddress }) => [`Bãi xe: ${LocationName}`, `Địa chỉ: ${LocationAddress ?? ''}`],
    none: { text: 'Vui lòng chọn bãi xe trước.', as: 'question', closes: true },
    // The yard carries its own `StandTypeID` into the post, together with the answer about
    // unloading.
    save: ({ LocationID: CATLocationID, StandTypeID }) =>
      addYard(trip, stop, 'addHub', { yard: CATLocationID, fields: { CATLocationID, StandTypeID, ...unload } }),
  })
  if (added) await reload()
}
