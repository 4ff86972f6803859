import { chooseRow, type ChooseRow } from '@/flows/ask'
import type { COTOMaster } from '@/records/container'
import { apiService } from '@/services/api/api.service'
import { read } from '@/services/api/read'
import { unless } from '@/services/api/write'
import { loadContainerTrip } from '@/trips/container/trip-record'
import { ifOffered } from '@/trips/if-offered'
import { tellNews } from '@/trips/if-seen'
import { actOnContainer } from '../actions'
import type { ContainerSession } from './container-kind'

const { DOD } = apiService.url

export interface Trailer {
  ID: number
  RegNo: string
}

/**
 * Takes another trailer, unless an earlier try has already done so. If the office has given the trip one meanwhile, the
 * driver is told first.
 */
export const pull = (
  shown: { trip: Pick<COTOMaster, 'ID' | 'RomoocID'> },
  fields: { ID: number; COTOMasterRomoocID?: number | null },
) =>
  unless(
    () => shown.trip.RomoocID === fields.ID,
    ifOffered(async () => {
      const now = await loadContainerTrip(shown.trip.ID)
      if (now && ![shown.trip.RomoocID, fields.ID].includes(now.RomoocID)) tellNews('romooc', [now.RomoocRegNo])
      return now && fields
    }),
  )

export const chooseTrailer = <Row extends Trailer>(
  trailers: Row[] | null,
  how: Pick<ChooseRow<Row>, 'title' | 'agree' | 'selected' | 'save'>,
) =>
  chooseRow({
    ...how,
    rows: trailers ?? [],
    lines: ({ RegNo }) => [RegNo],
    close: 'Hủy Bỏ',
    search: 'Nhập gợi ý số Romooc',
    atLeastOne: true,
  })

/** Chooses the trailer of a trip that has not begun. */
export async function addRomooc(session: ContainerSession) {
  const { trip, reload } = session
  const trailers = await read<Trailer[]>(DOD.App_Romooc_List, {
    vendorID: trip.VendorOfVehicleID,
    lstAssignRomoocID: trip.ListAssignRomoocID,
  })
  if (trailers === undefined) return
  const chosen = await chooseTrailer(trailers, {
    title: 'Chọn romooc',
    agree: 'Lưu',
    selected: trailers?.find(({ ID }) => ID === trip.RomoocID),
    save: ({ ID }) => actOnContainer(trip, 'changeMooc', pull(session, { ID }), { once: {} }),
  })
  if (chosen) await reload()
}

/** Chooses another trailer, because that of the trip is still under way on another trip. */
export async function changeRomoocBusy(session: ContainerSession) {
  const { trip, reload } = session
  const trailers = await read<Trailer[]>(DOD.App_Romooc_Available_List, { masterID: trip.ID })
  if (trailers === undefined) return
  const chosen = await chooseTrailer(trailers, {
    title: 'Romooc',
    agree: 'Đổi mooc',
    save: ({ ID }) => actOnContainer(trip, 'changeRomoocBusy', pull(session, { ID }), { once: {} }),
  })
  if (chosen) await reload()
}
