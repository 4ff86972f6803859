import { reactive } from 'vue'
import { VERSION_STRING } from '@/app/build'
import { selectOne, type SelectOptions } from '@/controls/select'
import { freeContainer, type ContainerMasterRow } from '@/records/container'
import type { ServerReply } from '@/records/reply'
import { apiService } from '@/services/api/api.service'
import { attempt, read } from '@/services/api/read'
import { write, type Making } from '@/services/api/write'
import { dialogService } from '@/services/dialogs/dialog.service'
import { goState } from '@/services/navigation'
import { toDate } from '@/services/dates'
import { fromNow } from '@/trips/if-offered'
import { listTrips } from '@/trips/list-trips'
import { addedTo } from '@/trips/made'
import { actOnContainer } from '../actions'
import { changesRun } from '../board/running-board'
import type { Trailer } from '../stop/trailers'
import TakeContainerPopup from './take-container.popup.vue'

interface Vehicle {
  ID: number
  VehicleCode: string
}

export interface TakeForm {
  vehicle: SelectOptions<Vehicle>
  /** Missing if the container stands on a trailer that was left with it: then there is none to choose. */
  romooc?: SelectOptions<Trailer>
}

/** Makes a free container the driver's trip, and starts it at once with the tractor and the trailer that he chooses. */
export async function takeContainer(trip: ContainerMasterRow) {
  const form = await formFor(trip)
  if (!form) return
  const started = await dialogService.popup({
    title: 'Nhận cont',
    body: TakeContainerPopup,
    popupdata: form,
    // The question stays open, with its choices, until the trip has started.
    buttons: [
      { text: 'HỦY' },
      {
        text: 'BẮT ĐẦU CHUYẾN',
        main: true,
        onTap: async () => !!(await start(trip, form)),
      },
    ],
  }).closed
  if (!started) return
  // The server takes a moment to list the new trip.
  if (await attempt(new Promise(resolve => setTimeout(() => resolve(true), 700)))) goState('container_status')
}

const choice = <Row extends { ID: number }>(
  title: string,
  dataTextField: keyof Row,
  rows: Row[] | null,
  preset: number | null | undefined,
) =>
  selectOne<Row>(
    title,
    dataTextField,
    'ID',
    rows ?? [],
    rows?.find(({ ID }) => ID === preset),
  )

async function formFor(trip: ContainerMasterRow): Promise<TakeForm | undefined> {
  const { DOD } = apiService.url
  const vehicles = await read<Vehicle[]>(DOD.App_Vehicle_List, {})
  if (vehicles === undefined) return undefined
  const vehicle = choice<Vehicle>('Đầu kéo', 'VehicleCode', vehicles, trip.VehicleID)
  if (trip.TypeOfTripID !== freeContainer.refused) return reactive({ vehicle }) as TakeForm
  const trailers = await read<Trailer[]>(DOD.App_Romooc_List, { vendorID: trip.VendorOfVehicleID })
  return trailers === undefined
    ? undefined
    : (reactive({ vehicle, romooc: choice<Trailer>('Romooc', 'RegNo', trailers, trip.RomoocID) }) as TakeForm)
}

/**
 * The body of the start, and its options. Without `once`, a second try after a lost answer would be refused: the container
 * is taken, by this very driver. Its trip may get another ID: it is the one that did not run with this tractor before.
 */
function takesOnce(trip: ContainerMasterRow, sent: { VehicleID: number; RomoocID?: number }, body: object = sent) {
  const load = () => listTrips('Container_MasterList', 'running', toDate(trip.ETD))
  const { fields, once } = fromNow({
    load,
    sent,
    fields: body,
    find: before => addedTo({ load, before, sent: [sent], by: ['VehicleID'] }),
  })
  return { fields, how: { ...changesRun(), once: { subject: `container ${trip.ID} taken`, ...once } } }
}

async function start(
  trip: ContainerMasterRow,
  { vehicle, romooc }: TakeForm,
): Promise<ServerReply | false | undefined> {
  const VehicleID = vehicle.lstSelected[0]?.ID
  const RomoocID = romooc?.lstSelected[0]?.ID
  if (!VehicleID) return dialogService.deny('Bạn chưa chọn Đầu kéo')
  if (!romooc) return startDropped(trip, VehicleID)
  if (!RomoocID) return dialogService.deny('Bạn chưa chọn Romooc')
  const { fields, how } = takesOnce(trip, { VehicleID, RomoocID })
  return actOnContainer(trip, 'startTripReject', fields, how)
}

/** Starts a trip with a container on a trailer that was left. The server first checks whether it still stands there. */
async function startDropped(trip: ContainerMasterRow, VehicleID: number) {
  const OPSContainerID = trip.ListContainer[0]?.ID
  if (!OPSContainerID) return dialogService.deny('Chuyến không có container để nhận.')
  const request = {
    COTOMasterID: trip.ID,
    OPSContainerID,
    VehicleID,
    RomoocID: trip.RomoocID,
    VersionString: VERSION_STRING,
  }
  const { fields, how } = takesOnce(trip, { VehicleID }, { request })
  // What he has confirmed goes out, even if he closes the question meanwhile.
  const checked: Making = async earlier =>
    (await actOnContainer(trip, 'checkTripBreakMooc', { OPSContainerID, VehicleID }, { anywhere: true })) &&
    fields(earlier)
  return write(apiService.url.DOD.ContainerDriver_StartTripBreakMooc, checked, how)
}
