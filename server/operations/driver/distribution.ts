/*
 * Serves the delivery driver's trips, and the lists and distances that go with them. The list
 * operations filter the driver's trips by state and period and build each row from the stored
 * record plus values worked out at the time of asking. Actions go on to takeAction. The handlers
 * below only read the trips, so what they return follows from the state that the actions leave
 * behind.
 */
import { waysToPay } from '../../../src/records/cod.ts'
import { distance } from '../../../src/services/values.ts'
import { listKind, stopKind, type DITOMasterRow } from '../../../src/records/distribution.ts'
import { takeAction } from '../../actions/index.ts'
import type { TripAction } from '../../actions/rules.ts'
import { findTrip, tripsBeside, tripsOf, within, type Trip, type TripState } from '../../data/distribution.ts'
import { stands } from '../../data/places.ts'
import type { Operations, Request } from '../../tenant.ts'
import { photosOfTrip } from '../general/photos.ts'

/**
 * Paused trips stand among the new ones, and running and completed trips also appear under the
 * combined kind. A TypeID without an entry gives an empty list.
 */
const listed: Record<number, TripState[]> = {
  [listKind.new]: ['new', 'paused'],
  [listKind.accepted]: ['accepted'],
  [listKind.running]: ['running'],
  [listKind.completed]: ['completed'],
  [listKind.runningOrCompleted]: ['running', 'completed'],
}

/**
 * The computed fields come after the spread and so replace stored ones of the same name. A
 * delivery stop counts as done once it has a DateLeave, so a trip with three deliveries of which
 * two were left shows 2.
 */
function row(request: Request, trip: Trip): DITOMasterRow {
  const isRunning = tripsBeside(request.tenant, trip).some(({ state }) => state === 'running')
  const { ID, ListLocation } = trip.record
  return {
    ...trip.record,
    NumOfLocationToSuccess: ListLocation.filter(stop => stop.LocationType === stopKind.delivery && stop.DateLeave)
      .length,
    NumOfImageTrip: photosOfTrip(request, ID).length,
    IsPaused: trip.state === 'paused',
    IsRunning: isRunning,
    IsMasterRunning: trip.state === 'running',
    HasRunning: isRunning,
  }
}

export const distribution: Operations = {
  // The body is emptied before row passes the request to the photo lookup, so the list's own
  // filter fields do not travel along.
  Distribution_MasterList: ({ body, ...request }: Request<{ dtfrom: string; dtto: string; TypeID: number }>) =>
    tripsOf(request.tenant, request.account)
      .filter(trip => listed[body.TypeID]?.includes(trip.state) && within(trip, body.dtfrom, body.dtto))
      .map(trip => row({ ...request, body: {} }, trip)),

  Distribution_Item: (request: Request<{ id: number }>) => {
    const trip = findTrip(request, request.body.id)
    // Leaves the trip itself out: a running trip with no other running beside it has HasRunning
    // false here.
    const isRunning = (other: Trip) => other !== trip && other.state === 'running'
    return trip && { ...trip.record, HasRunning: tripsBeside(request.tenant, trip).some(isRunning) }
  },

  Distribution_Action: ({ body: { action }, ...request }: Request<{ action: TripAction }>) =>
    takeAction(request, action),

  /** Labels carry the first ten characters of a trip's code. */
  Distribution_ScanTripByApiCode: ({ body: { tripCode }, tenant, account }: Request<{ tripCode: string }>) => {
    // Code stands in when ApiCode is null or undefined. Both sides must be equal, so "ABCDEFGHIJ"
    // finds a trip with the code "ABCDEFGHIJ-07", but a shorter scan of the same label does not.
    const trip = tripsOf(tenant, account).find(
      ({ record: { ApiCode, Code } }) => (ApiCode ?? Code).slice(0, 10) === tripCode,
    )
    if (!trip) return { Error: `Không tìm thấy chuyến ${tripCode}.` }
    // A found trip can still be refused: paused, running and finished ones get their own message.
    return trip.state === 'new' || trip.state === 'accepted'
      ? { ID: trip.record.ID }
      : { Error: `Chuyến ${tripCode} không còn chờ bắt đầu.` }
  },

  Distribution_TotalMaster: ({ tenant, account }) => {
    // Takes several states so that paused trips are counted with the new ones, as in the list of
    // new trips.
    const count = (...states: TripState[]) =>
      tripsOf(tenant, account).filter(({ state }) => states.includes(state)).length
    return { NumOfTripNew: count('new', 'paused'), NumOfTripAccept: count('accepted'), NumOfTripRun: count('running') }
  },

  Distribution_DeliveryPODConfigList: ({ body, tenant, account }: Request<{ masterID: number }>) => {
    const trip = findTrip({ tenant, account }, body.masterID)
    // Keyed by order, so an order with several lines gives one row, with the address of its last
    // line. Without a trip the map is empty and so is the reply.
    const orders = new Map(trip?.record.ListGroupProduct.map(line => [line.OrderID, line]))
    const ListOPSDIPOD = ['Phiếu giao hàng có chữ ký', 'Biên bản giao nhận', 'Hóa đơn đỏ'].map(TypeOfPODName => ({
      TypeOfPODName,
    }))
    return [...orders.values()].map(({ OrderID, OrderCode, LocationToName, LocationToAddress }) => ({
      OrderID,
      OrderCode,
      ListLocationTo: [{ LocationToName, LocationToAddress, ListOPSDIPOD }],
    }))
  },

  Distribution_AllTypeOfContractPayment: () => waysToPay,

  App_Stand_List: () =>
    stands.map(({ id, name, address }, i) => ({ LocationID: id, Name: name, Address: address, SortOrder: i })),
  App_StandHub_List: () => stands.map(({ id, name, address }) => ({ LocationID: id, Name: name, Address: address })),
  App_StationCheck_List: () => [
    { ID: 1, Name: 'Trạm thu phí Trung Lương', Lat: 10.4105, Lng: 106.3342, KMCome: 0.3, KMOut: 0.5 },
  ],

  App_GetDistance: ({
    body: { action },
    tenant,
    account,
  }: Request<{ action: { LocationID: number; FromLat: number; FromLng: number } }>) => {
    // Looks for the place among the stops of all the driver's trips, since the request names no
    // trip.
    const stop = tripsOf(tenant, account)
      .flatMap(({ record }) => record.ListLocation)
      .find(({ LocationID }) => LocationID === action.LocationID)
    // Adds 30 percent to the measured distance and turns metres into kilometres with one decimal:
    // 10,000 becomes 13,000, then 130 after the first division, then 13 km. At 38 km an hour that
    // takes about 0.34 hours.
    const KM = Math.round((distance({ Lat: action.FromLat, Lng: action.FromLng }, stop).Distance * 1.3) / 100) / 10
    return { KM, Hour: KM / 38 }
  },
}
