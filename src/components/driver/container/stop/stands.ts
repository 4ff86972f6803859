import { chooseRow, type ChooseRow } from '@/flows/ask'
import { standFor, stopStatus, type COTOLocation, type COTOMaster } from '@/records/container'
import { apiService } from '@/services/api/api.service'
import { read } from '@/services/api/read'
import { dialogService } from '@/services/dialogs/dialog.service'
import { hasPosition } from '@/trips/actions'
import { loadContainerTrip } from '@/trips/container/trip-record'
import { ifOffered } from '@/trips/if-offered'
import type { Stand } from '../../trip/stands'
import type { Verdict } from '../../trip/stop/stop-session'
import { actOnContainer } from '../actions'
import type { AtContainerStop, ContainerRun } from './container-kind'
import { statusOf } from './facts'
import { leaveBehind } from './post-step'
import { isTractorStand } from './stop-kinds'

const { DOD } = apiService.url
const title = 'Thông báo'

/** The trip whose vehicle needs a yard. The list leaves out the yard at `stop`. */
interface Asked {
  trip: COTOMaster
  stop?: COTOLocation
}

interface YardList {
  title: string
  url: string
  request: (asked: Asked) => object
}
const ofTractor: YardList = {
  title: 'Danh sách các bãi xe',
  url: DOD.App_Stand_List,
  request: ({ trip }) => ({ vehicleID: trip.VehicleID }),
}
const ofTrailer: YardList = {
  title: 'Danh sách các bãi romooc',
  url: DOD.App_StandMooc_List,
  request: ({ trip }) => ({ romoocID: trip.RomoocID }),
}
const noTractorStand = { text: 'Vui lòng chọn ít nhất một bãi xe', as: 'question' } as const
const noTrailerStand = { text: 'Vui lòng chọn bãi romooc trước.', as: 'question' } as const

/** Asks for one of the yards where the tractor or the trailer may stand. */
async function chooseYard(
  asked: Asked,
  { title, url, request }: YardList,
  how: Pick<ChooseRow<Stand>, 'none' | 'save'>,
) {
  const stands = await read<Stand[]>(url, request(asked))
  if (stands === undefined) return undefined
  return chooseRow({
    title,
    agree: 'Đồng ý',
    close: 'Đóng',
    ...how,
    rows: (stands ?? []).filter(({ LocationID }) => LocationID !== asked.stop?.LocationID),
    key: ({ LocationID }) => LocationID,
    lines: ({ Name, Address }) => [`Bãi xe: ${Name}`, `Địa chỉ: ${Address ?? ''}`],
  })
}

/** Asks for a yard for the tractor, its trailer, or both. */
export const chooseYardFor = (TypeOfStandID: number, asked: Asked, save?: ChooseRow<Stand>['save']) =>
  TypeOfStandID === standFor.trailer
    ? chooseYard(asked, ofTrailer, { none: noTrailerStand, save })
    : chooseYard(asked, ofTractor, { none: noTractorStand, save })

/** Turns a step into the departure to a yard, for the tractor, its trailer, or both. */
export const toYard =
  (TypeOfStandID: number) =>
  async (run: ContainerRun): Promise<Verdict> => {
    run.stand = await chooseYardFor(TypeOfStandID, run.session)
    run.step = 'locationleave'
    run.fields = { TypeOfStandID }
    return run.stand ? 'post' : 'stop'
  }

/** Replaces the planned yard by another one. */
export async function changeStand(session: AtContainerStop) {
  const { trip, stop, reload } = session
  const isForTractor = isTractorStand(stop)
  if (!isForTractor && statusOf(session) >= stopStatus.arrived)
    return dialogService.tell('Không thể đổi bãi romooc khi đã vào điểm')
  const stand = await chooseYard(session, isForTractor ? ofTractor : ofTrailer, {
    none: isForTractor ? { text: 'Vui lòng chọn bãi xe trước.', as: 'question', closes: true } : noTrailerStand,
    // Posting the same yard twice changes nothing.
    save: ({ LocationID }) => actOnContainer(trip, 'changeStand', { StandID: LocationID }, { stop }),
  })
  if (stand) await reload()
}

export async function cancelStand(session: AtContainerStop) {
  const { trip, stop } = session
  if (!(await dialogService.confirm({ title, message: 'Bạn có chắc muốn hủy về bãi?', takesAway: true }))) return
  const seen = { ...session }
  const fields = ifOffered(async () => {
    const now = await loadContainerTrip(trip.ID)
    if (!now?.ListLocation.some(({ ID }) => ID === stop.ID)) return false
    // The office may have closed the other stops meanwhile: then this was the last one.
    seen.trip = now
    return { StandID: stop.ID }
  })
  // The stop was the yard, and is no longer on the trip.
  const accepted = () => leaveBehind(seen)
  await actOnContainer(trip, 'cancelstand', fields, { once: {}, accepted })
}

/** Gives the stop the coordinates of the phone, if they are known. Posting them twice changes nothing. */
export async function updateLocation({ trip, stop, reload }: AtContainerStop) {
  if (!(await dialogService.confirm({ title, message: 'Xác nhận cập nhật tọa độ cho vị trí' }))) return
  if (!hasPosition({ IsMobileActionConstraintGPSRunning: true })) return
  if (await actOnContainer(trip, 'locationupdate', {}, { stop })) await reload()
}
