/*
 * Turns delivery and container trips into rows for the managers' lists and picks one page of them.
 * deliveryInList and containerInList each pair a visible row with the texts, dates and number
 * lists it can be searched by, so pageOfTrips can filter both kinds without knowing which it has.
 * Status numbers are worked out from the trip's state, stops and costs at each call, while ratings
 * are looked up in the tenant's data. deliveriesIn translates a delivery request into the form
 * that pageOfTrips takes.
 */
import { costStatus } from '../../src/records/costs.ts'
import { stopKind, stopStatus } from '../../src/records/distribution.ts'
import type { TripListRow } from '../../src/records/trip-list.ts'
import { fold } from '../../src/services/fold.ts'
import { distinct } from '../../src/services/values.ts'
import type { Tenant } from '../tenant.ts'
import { vehicles } from './company.ts'
import type { ContainerState, ContainerTrip } from './container.ts'
import type { Trip } from './distribution.ts'
import { isOpen } from './trip-course.ts'

export type Either = Trip | ContainerTrip

/** What managers have said of trips, by the trip's number. */
export const ratings = () => new Map<number, Pick<TripListRow, 'NumStar' | 'RateNote'>>()
/**
 * A trip that nobody has rated gets zero stars and no note; the fallback is not stored in the map.
 */
export const ratingOf = (tenant: Tenant, { record }: Either) => tenant.data(ratings).get(record.ID) ?? { NumStar: 0 }

/** By the numbers of `deliveryCostStatuses`. */
function costStatusOf({ record: { ListTrouble } }: Either): number {
  const has = (status: number) => ListTrouble?.some(cost => cost.TroubleCostStatusID === status)
  if (!ListTrouble?.length) return 1
  // The order of the tests decides mixed cases: one waiting cost among approved ones gives 2, and
  // 3 needs an approved cost with none waiting. Costs with neither status give 4.
  return has(costStatus.waiting) ? 2 : has(costStatus.approved) ? 3 : 4
}

/** By the numbers of `deliveryStatuses`. Some completed trips are locked. */
function deliveryStatus({ state, record: { ID, ListLocation } }: Trip): number {
  // The remainder picks the status, so a trip keeps the same one at each call: ID 24 gives 7, 25
  // gives 8 and 26 gives 6.
  if (state === 'completed') return ({ 0: 7, 1: 8 } as Record<number, number>)[ID % 12] ?? 6
  if (state !== 'running') return 1
  const open = ListLocation.find(isOpen)
  // The first open stop decides, even if other pick-ups are still planned.
  if (open) return open.LocationType === stopKind.pickUp ? 3 : 5
  const waits = ListLocation.some(
    stop => stop.LocationType === stopKind.pickUp && stop.DITOLocationStatusID === stopStatus.planned,
  )
  // Between stops, one planned pick-up is enough for 2; with none left the trip is at 4.
  return waits ? 2 : 4
}
/**
 * A state that is not listed here gives a row without TypeID, which no list of status numbers then
 * matches.
 */
export const containerStatus: Partial<Record<ContainerState, number>> = {
  new: 1,
  accepted: 1,
  running: 2,
  completed: 3,
  rejected: 6,
}

/** A trip's row in a list, with all that a list can be narrowed by. */
export interface ListedTrip {
  row: TripListRow
  /** By the kind of search. */
  texts: Record<number, (string | null | undefined)[]>
  /** By the kind of date. */
  dates: Record<number, string | Date | null | undefined>
  /** By the list of the request that narrows it. */
  has: Record<string, (number | undefined)[]>
}

export function deliveryInList(tenant: Tenant, trip: Trip): ListedTrip {
  const { ID, Code, ETD, ETA, ATD, ATA, VehicleID, VehicleRegNo, DriverName1, Note, ...record } = trip.record
  const lines = record.ListGroupProduct
  const row = {
    ...{ ID, Code, ETD, ETA, ATA, VehicleRegNo, DriverName1, Note },
    TypeID: deliveryStatus(trip),
    TroubleStatusID: costStatusOf(trip),
    CustomerShortName: distinct(lines.map(line => line.CustomerShortName)).join(', '),
    ListLocation: record.ListLocation.filter(({ LocationType }) => LocationType > 1).map(stop => ({
      ID: stop.ID,
      LocationName: stop.LocationName,
      TypeOfLocationID: stop.LocationType === stopKind.pickUp ? 1 : 2,
    })),
    ...ratingOf(tenant, trip),
  }
  // Each array serves two filter names below: places of origin for ListCATLocationID and
  // ListLocationFromID, destinations for ListLocationToID and ListCATPartnerID.
  const from = lines.map(line => line.LocationFromID)
  const to = lines.map(line => line.CATLocationToID)
  return {
    row,
    texts: {
      0: [Code],
      1: lines.map(line => line.OrderCode),
      2: [VehicleRegNo],
      3: [record.MasterCodeSync],
      4: [Note],
      5: [DriverName1],
    },
    dates: { 1: ETD, 2: ETA, 3: ETD, 4: ATD, 5: ATA },
    has: {
      ListStatusID: [row.TypeID],
      ListStatusTroubleID: [row.TroubleStatusID],
      ListTransportModeID: [1 + (ID % 2)],
      ListVendorID: [vehicles.find(({ id }) => id === VehicleID)?.carrier],
      ListCustomerID: lines.map(line => line.CustomerID),
      ListCATLocationID: from,
      ListLocationFromID: from,
      ListLocationToID: to,
      ListCATPartnerID: to,
      ListServiceOfOrderID: lines.map(line => line.ServiceOfOrderID),
      ListTypeGroupProductID: [record.ApiStatusID === 1 ? 2 : 1],
    },
  }
}

export function containerInList(tenant: Tenant, trip: ContainerTrip): ListedTrip {
  const { ID, Code, ETD, VehicleRegNo, RomoocRegNo, CustomerName, ListContainer, ListLocation } = trip.record
  // ATA has to be null, not undefined, until the trip is completed, because pageOfTrips compares
  // it with null to tell who is on the road. Cost status 4 is lowered to 3 here.
  const row = {
    ...{ ID, Code, ETD, VehicleRegNo, RomoocRegNo, CustomerName },
    ATA: trip.state === 'completed' ? ListLocation.at(-1)?.DateLeave : null,
    TypeID: containerStatus[trip.state],
    TroubleStatusID: Math.min(costStatusOf(trip), 3),
    ContainerNo: ListContainer.map(({ ContainerNo }) => ContainerNo).join(', '),
    DriverName1: trip.record.DriverName1,
    CustomerShortName: distinct(ListContainer.map(own => own.CustomerName)).join(', '),
    ...ratingOf(tenant, trip),
  }
  return {
    row,
    texts: {
      0: [Code],
      1: ListContainer.map(({ OrderCode }) => OrderCode),
      2: [VehicleRegNo, RomoocRegNo],
      3: ListContainer.map(({ Bill }) => Bill),
      10: ListContainer.map(({ Booking }) => Booking),
      11: ListContainer.map(({ ContainerNo }) => ContainerNo),
    },
    dates: { 1: ETD },
    has: {
      ListStatusID: [row.TypeID],
      ListStatusTroubleID: [row.TroubleStatusID],
      ListCustomerID: ListContainer.map(({ CustomerID }) => CustomerID),
      ListTransportModeID: [3],
    },
  }
}

interface Wanted {
  from: string
  to: string
  page: number
  size: number
  text: string
  kind: number
  date?: number
  lists: Record<string, unknown>
  /** Sorts the trips otherwise than usual. */
  order?: (one: ListedTrip, other: ListedTrip) => number
}

/** The request for a list of delivery trips; its lists of numbers narrow it too. */
export interface DeliveryFilter extends Record<string, unknown> {
  DateFrom: string
  DateTo: string
  PageIndex: number
  PageSize: number
  Filter: string
  FilterType: number
  TypeOfDate: number
}
/**
 * The whole request is passed as lists. That works because pageOfTrips looks up just the names in
 * a trip's has, so fields such as PageSize are never taken for a list.
 */
export const deliveriesIn = (filter: DeliveryFilter): Wanted => ({
  from: filter.DateFrom,
  to: filter.DateTo,
  page: filter.PageIndex,
  size: filter.PageSize,
  text: filter.Filter,
  kind: filter.FilterType,
  date: filter.TypeOfDate,
  lists: filter,
})

/**
 * Drops spaces and punctuation on both sides of a search, so that "51C-123.45" and "51C 12345"
 * compare as equal.
 */
const letters = (text?: string | null) => fold(text ?? '').replace(/[^\p{L}\d]/gu, '')

/** One page of the trips that are wanted. Those on the road come first, then the latest. */
export function pageOfTrips(all: ListedTrip[], { from, to, page, size, text, kind, date = 1, lists, order }: Wanted) {
  // Adds one day in milliseconds so that the last day counts in full: with to as "2024-05-10",
  // trips before midnight UTC at the start of 11 May still match.
  const end = Date.parse(to) + 86_400_000
  // A missing date becomes NaN, which fails both comparisons below, so a trip without the chosen
  // kind of date drops out.
  const time = ({ dates }: ListedTrip) => Date.parse(String(dates[date]))
  const isOffRoad = ({ row }: ListedTrip) => Number(row.ATA !== null || row.TypeID === 1)
  return all
    .filter(trip => time(trip) >= Date.parse(from) && time(trip) < end)
    .filter(({ texts }) => !text || texts[kind]?.some(own => letters(own).includes(letters(text))))
    .filter(({ has }) =>
      Object.entries(has).every(([list, own]) => {
        // An absent or empty list does not narrow anything. Otherwise one shared number is enough
        // within a list, but every list has to match.
        const ids = lists[list] as number[] | undefined
        return !ids?.length || own.some(id => ids.includes(id!))
      }),
    )
    .sort(order ?? ((one, other) => isOffRoad(one) - isOffRoad(other) || time(other) - time(one)))
    .slice((page - 1) * size, page * size)
    .map(({ row }) => row)
}
