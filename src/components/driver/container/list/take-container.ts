import { reactive } from 'vue'
import { VERSION_STRING } from '@/app/build'
import { selectOne, type SelectOptions } from '@/controls/select'
import { freeContainer, type ContainerMasterRow } from '@/records/container'
import type { ServerReply } from '@/records/reply'
import { apiService } from '@/services/api/api.service'
import type { Once } from '@/services/api/once'
import { attempt, read } from '@/services/api/read'
import { write } from '@/services/api/write'
import { dialogService } from '@/services/dialogs/dialog.service'
import { goState } from '@/services/navigation'
import { toDate } from '@/services/dates'
import { listTrips } from '@/trips/list-trips'
import { changedIn } from '@/trips/made'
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

/** Without `once`, a second try after a lost answer would be refused: the container is taken, by this very driver. */
const takesOnce = (trip: ContainerMasterRow, sent: { VehicleID: number; RomoocID?: number }): Once<ServerReply> => ({
  subject: `container ${trip.ID} taken`,
  sent,
  find: changedIn({
    load: () => listTrips('Container_MasterList', 'running', toDate(trip.ETD)),
    part: trips => trips.find(({ ID }) => ID === trip.ID)?.VehicleID,
    before: undefined,
    isMade: vehicle => vehicle === sent.VehicleID,
  }),
})

async function start(
  trip: ContainerMasterRow,
  { vehicle, romooc }: TakeForm,
): Promise<ServerReply | false | undefined> {
  const VehicleID = vehicle.lstSelected[0]?.ID
  const RomoocID = romooc?.lstSelected[0]?.ID
  if (!VehicleID) return dialogService.deny('Bạn chưa chọn Đầu kéo')
  if (!romooc) return startDropped(trip, VehicleID)
  if (!RomoocID) return dialogService.deny('Bạn chưa chọn Romooc')
  const taken = { VehicleID, RomoocID }
  return actOnContainer(trip, 'startTripReject', taken, { ...changesRun(), once: takesOnce(trip, taken) })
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
  return write(
    apiService.url.DOD.ContainerDriver_StartTripBreakMooc,
    async () => (await actOnContainer(trip, 'checkTripBreakMooc', { OPSContainerID, VehicleID })) && { request },
    { ...changesRun(), once: takesOnce(trip, { VehicleID }) },
  )
}
