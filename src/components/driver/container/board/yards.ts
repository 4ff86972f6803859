import { chooseAction, chooseRow } from '@/flows/ask'
import { standFor, type COTOLocation } from '@/records/container'
import { apiService } from '@/services/api/api.service'
import { read } from '@/services/api/read'
import { dialogService } from '@/services/dialogs/dialog.service'
import { inContainerTrip } from '@/trips/made'
import { agreesToRemove } from '../../trip/stands'
import { actOnContainer, type ContainerAction } from '../actions'
import { chooseYardFor } from '../stop/stands'
import { joinsOnce, type RunningBoard } from './running-board'

/** Yards that the driver adds to the running trip, and takes out again. */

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
  if (!TypeOfStandID) return
  const add = ({ LocationID: StandID }: { LocationID: number }) =>
    actOnContainer(
      trip,
      'addStand',
      { StandID, TypeOfStandID },
      { stop, once: joinsOnce(trip, StandID), done: 'Thao tác thành công !!!' },
    )
  // The list includes the yard of this stop: the tractor may stay where its trailer does.
  if (await chooseYardFor(TypeOfStandID, { trip }, add)) await reload()
}

const removal =
  (ActionType: ContainerAction) =>
  async ({ trip, reload }: RunningBoard, stop: COTOLocation) => {
    if (!(await agreesToRemove(stop))) return
    const once = { find: inContainerTrip(trip, now => !now.ListLocation.some(({ ID }) => ID === stop.ID)) }
    if (await actOnContainer(trip, ActionType, {}, { stop, once, done: 'Đã xóa bãi !!!' })) await reload()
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
  const UsedIDs = stops.slice(place, place + 2).map(({ LocationID }) => LocationID)
  const hubs = await read<{ Data?: Hub[] | null }>(apiService.url.DOD.Container_ListLocationStation, {
    filter: { VehicleID, RomoocID, UsedIDs },
  })
  if (hubs === undefined) return
  const added = await chooseRow({
    title: 'Danh sách các bãi xe',
    agree: 'Đồng ý',
    close: 'Đóng',
    rows: hubs?.Data ?? [],
    key: ({ LocationID }) => LocationID,
    lines: ({ LocationName, LocationAddress }) => [`Bãi xe: ${LocationName}`, `Địa chỉ: ${LocationAddress ?? ''}`],
    none: { text: 'Vui lòng chọn bãi xe trước.', as: 'question', closes: true },
    save: ({ LocationID: CATLocationID, StandTypeID }) =>
      actOnContainer(
        trip,
        'addHub',
        { CATLocationID, StandTypeID, ...unload },
        { stop, once: joinsOnce(trip, CATLocationID) },
      ),
  })
  if (added) await reload()
}
