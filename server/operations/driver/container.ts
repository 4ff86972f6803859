import { stopKind, type ContainerMasterRow } from '../../../src/records/container.ts'
import { listKind } from '../../../src/records/distribution.ts'
import { containerActions } from '../../container-actions/index.ts'
import { take } from '../../container-actions/offers.ts'
import { listPlaces, type PlaceFilter } from '../../container-actions/places.ts'
import { listHubs } from '../../container-actions/tools.ts'
import { containerRequests } from '../../container-actions/requests.ts'
import type { ContainerAction } from '../../container-actions/rules.ts'
import { containerTripsOf, type ContainerState, type ContainerTrip } from '../../data/container.ts'
import { within } from '../../data/distribution.ts'
import type { Operations, Request } from '../../tenant.ts'

const listed: Record<number, ContainerState[]> = {
  [listKind.new]: ['new', 'free'],
  [listKind.accepted]: ['accepted'],
  [listKind.running]: ['running'],
  [listKind.completed]: ['completed'],
}

function row({ state, record }: ContainerTrip, trips: ContainerTrip[]): ContainerMasterRow {
  return { ...record, IsMasterRunning: state === 'running', IsRunning: trips.some(trip => trip.state === 'running') }
}

function act({ body: { action }, ...request }: Request<{ action: ContainerAction }>) {
  const trips = containerTripsOf(request.tenant, request.account)
  const trip = trips.find(({ record }) => record.ID === Number(action.COTOMasterID))
  const rule = containerActions[action.ActionType]
  if (!trip) return { Error: 'Chuyến không còn tồn tại.' }
  if (!rule) return { Error: `Máy chủ chưa có thao tác ${action.ActionType}.` }
  return rule({ ...request, action, trip, trips }) ?? {}
}

export const container: Operations = {
  Container_MasterList: ({ body, tenant, account }: Request<{ dtfrom: string; dtto: string; TypeID: number }>) => {
    const trips = containerTripsOf(tenant, account)
    return trips
      .filter(trip => listed[body.TypeID]?.includes(trip.state) && within(trip, body.dtfrom, body.dtto))
      .map(trip => row(trip, trips))
  },
  Container_Item: ({ body, tenant, account }: Request<{ id: number }>) =>
    containerTripsOf(tenant, account).find(({ record }) => record.ID === Number(body.id))?.record,
  Container_Action: act,
  Container_ActionAsync: act,
  Mobile_Container_EditLocation: act,
  Mobile_Container_ListLocationDepot: ({ body: { filter } }: Request<{ filter: PlaceFilter }>) =>
    listPlaces(filter).map(({ id, name }) => ({ LocationID: id, LocationName: name })),
  Container_ListLocationStation: ({ body: { filter } }: Request<{ filter: { UsedIDs: number[] } }>) => ({
    Data: listHubs(filter.UsedIDs),
  }),
  /** Something has been asked for wherever goods are delivered. */
  Container_ActionRequest_List({
    body: { request },
    tenant,
    account,
  }: Request<{ request: { OPSLocationID: number } }>) {
    const stop = containerTripsOf(tenant, account)
      .flatMap(({ record }) => record.ListLocation)
      .find(({ ID }) => ID === Number(request.OPSLocationID))
    return stop?.isCheck === stopKind.delivery ? tenant.data(containerRequests) : []
  },

  ContainerDriver_StartTripBreakMooc: ({
    body: { request },
    tenant,
    account,
  }: Request<{ request: { COTOMasterID: number; VehicleID: number; RomoocID: number } }>) => {
    const trips = containerTripsOf(tenant, account)
    const trip = trips.find(({ record }) => record.ID === request.COTOMasterID)
    return (trip ? take({ trip, trips, action: request }) : { Error: 'Chuyến không còn tồn tại.' }) ?? {}
  },
}
