/*
 * Serves the container driver's trip lists, single trips and actions. Trips come from the tenant's
 * data, are filtered by state and period, and leave as records with a few running marks added.
 * Actions are not decided here: they go on to the container-actions modules, whose reply is
 * returned. Lists of depots, hubs and stop requests are reshaped into the fields that the app
 * reads.
 */
import { stopKind, type ContainerMasterRow } from '../../../src/records/container.ts'
import { listKind } from '../../../src/records/distribution.ts'
import { takeContainerAction } from '../../container-actions/index.ts'
import { take } from '../../container-actions/offers.ts'
import { listPlaces, type PlaceFilter } from '../../container-actions/places.ts'
import { listHubs } from '../../container-actions/tools.ts'
import { containerRequests } from '../../container-actions/requests.ts'
import type { ContainerAction } from '../../container-actions/rules.ts'
import {
  containerTripsBeside,
  containerTripsOf,
  findContainerTrip,
  type ContainerState,
  type ContainerTrip,
} from '../../data/container.ts'
import { within } from '../../data/distribution.ts'
import type { Operations, Request, Tenant } from '../../tenant.ts'

/**
 * Which trip states belong to each tab of the list. A TypeID without an entry matches no trip, so
 * the reply is an empty list and not an error.
 */
const listed: Record<number, ContainerState[]> = {
  [listKind.new]: ['new', 'free'],
  [listKind.accepted]: ['accepted'],
  [listKind.running]: ['running'],
  [listKind.completed]: ['completed'],
}

/**
 * IsMasterRunning is about this trip itself, IsRunning about the trips that containerTripsBeside
 * finds for it. Both follow the spread, so they win over fields of the same name in the record.
 */
const row = (tenant: Tenant, trip: ContainerTrip): ContainerMasterRow => ({
  ...trip.record,
  IsMasterRunning: trip.state === 'running',
  IsRunning: containerTripsBeside(tenant, trip).some(({ state }) => state === 'running'),
})

/**
 * Takes the action out of the body and passes the rest of the request on without it. Three
 * operations share this, so they behave alike.
 */
const act = ({ body: { action }, ...request }: Request<{ action: ContainerAction }>) =>
  takeContainerAction(request, action)

export const container: Operations = {
  Container_MasterList: ({ body, tenant, account }: Request<{ dtfrom: string; dtto: string; TypeID: number }>) =>
    containerTripsOf(tenant, account)
      .filter(trip => listed[body.TypeID]?.includes(trip.state) && within(trip, body.dtfrom, body.dtto))
      .map(trip => row(tenant, trip)),
  // An unknown id gives undefined here, where the trip start below replies with an error.
  Container_Item: (request: Request<{ id: number }>) => findContainerTrip(request, request.body.id)?.record,
  Container_Action: act,
  Container_ActionAsync: act,
  Mobile_Container_EditLocation: act,
  Mobile_Container_ListLocationDepot: ({ body: { filter } }: Request<{ filter: PlaceFilter }>) =>
    listPlaces(filter).map(({ id, name }) => ({ LocationID: id, LocationName: name })),
  Container_ListLocationStation: ({ body: { filter } }: Request<{ filter: { UsedIDs: number[] } }>) => ({
    Data: listHubs(filter.UsedIDs),
  }),
  /** Every delivery has the sample requests. */
  Container_ActionRequest_List({
    body: { request },
    tenant,
    account,
  }: Request<{ request: { OPSLocationID: number } }>) {
    // The request names a stop but no trip, so the stops of all the driver's trips are searched.
    // The id may come as text and is therefore converted.
    const stop = containerTripsOf(tenant, account)
      .flatMap(({ record }) => record.ListLocation)
      .find(({ ID }) => ID === Number(request.OPSLocationID))
    // Stops of other kinds, and ids that match no stop, get an empty list.
    return stop?.isCheck === stopKind.delivery ? tenant.data(containerRequests) : []
  },

  ContainerDriver_StartTripBreakMooc({
    body: { request: action },
    ...request
  }: Request<{ request: { COTOMasterID: number; VehicleID: number; RomoocID: number } }>) {
    const trip = findContainerTrip(request, action.COTOMasterID)
    if (!trip) return { Error: 'Chuyến không còn tồn tại.' }
    // The action goes along with its trip and the trips beside it. If take returns nothing, the
    // reply becomes an empty object; otherwise its result is passed on.
    return take({ ...request, trip, trips: containerTripsBeside(request.tenant, trip), action }) ?? {}
  },
}
