import { stopKind, stopStatus, type DITOLocation } from '../../src/records/distribution.ts'
import { lineStatus, type DITOGroupProduct } from '../../src/records/goods-lines.ts'
import type { ManagerDITOGroupProduct } from '../../src/records/managed-trips.ts'
import type { Tenant } from '../tenant.ts'
import { products } from './company.ts'
import { makeStop, siteTrips, type Trip } from './distribution.ts'
import { shops, warehouses, type Place } from './places.ts'
import { addUp, askForCash, routeOf } from './trip-load.ts'
import { waitingOrders } from './waiting-orders.ts'

/**
 * A goods line as the office has it. Its ids are all different numbers, so that a request that sends the wrong one of them
 * finds nothing.
 */
export const officeLine = (line: DITOGroupProduct): ManagerDITOGroupProduct => ({
  OPSGroupProductID: line.ID * 10 + 1,
  OPSProductID: line.ID * 10 + 2,
  OrderGroupProductID: line.ID * 10 + 3,
  ProductID: 301 + products.findIndex(({ code }) => code === line.ProductCode),
  ProductPackingID: 1,
  PackingType: 3,
  ListOrderPlanningProductID: [],
  IsAllowChangeProduct: line.OrderID % 2 === 0,
  IsUrgent: false,
  IsHub: false,
  CusPartFromID: line.CATLocationFromID,
  CusPartToID: line.CATLocationToID,
  CusLocationFromID: line.CATLocationFromID,
  CusLocationToID: line.CATLocationToID,
  ...line,
})
type Key = 'ID' | 'OPSGroupProductID' | 'OPSProductID' | 'OrderGroupProductID' | 'OrderID'

export const hasNumber = (key: Key, ids: number[]) => (line: DITOGroupProduct) => ids.includes(officeLine(line)[key]!)

/** Finds a line among the goods, and those that come back, on all trips of the site. */
export function findLine(tenant: Tenant, key: Key, id: number) {
  for (const trip of siteTrips(tenant)) {
    const { ListGroupProduct, ListGroupProductReturn = [] } = trip.record
    for (const list of [ListGroupProduct, ListGroupProductReturn]) {
      const line = list.find(hasNumber(key, [id]))
      if (line) return { trip, list, line }
    }
  }
  return undefined
}

const made = () => ({ lines: 8_000_000 })
export const nextLineID = (tenant: Tenant) => ++tenant.data(made).lines

/** Goods that wait to be fetched back. */
export const waitingReturns = (tenant: Tenant): DITOGroupProduct[] =>
  waitingOrders(tenant)
    .slice(0, 6)
    .map(line => ({
      ...line,
      ID: line.ID + 500_000,
      OrderCode: line.OrderCode!.replace('DH', 'TH'),
      CATLocationFromID: line.CATLocationToID,
      CATLocationToID: line.CATLocationFromID,
      LocationFromName: line.LocationToName,
      LocationToName: line.LocationFromName,
      QuantityReturn: line.QuantityPlan,
    }))

const places = [...warehouses, ...shops]

/** The stop where the driver has still to deliver at a place. One that the trip did not go to becomes its last stop. */
function stopAt({ record: { ListLocation: stops } }: Trip, place: Place): DITOLocation {
  const planned = stops.find(
    stop =>
      stop.LocationID === place.id &&
      stop.LocationType === stopKind.delivery &&
      stop.DITOLocationStatusID !== stopStatus.left,
  )
  if (planned) return planned
  const added = {
    ...makeStop(place, stopKind.delivery),
    ID: Math.max(...stops.map(({ ID }) => ID)) + 1,
    SortOrder: stops.length + 1,
    DateComeEstimate: stops.at(-1)?.DateLeaveEstimate,
  }
  stops.push(added)
  return added
}

/** Binds a line to the stop where it is delivered. */
export function deliverAt(trip: Trip, line: DITOGroupProduct, placeID: number) {
  const place = places.find(({ id }) => id === placeID)!
  Object.assign(line, {
    CATLocationToID: placeID,
    OPSLocationID: stopAt(trip, place).ID,
    LocationToCode: place.code,
    LocationToName: place.name,
    LocationToAddress: place.address,
  })
}

/**
 * Puts a line on a trip. Where the truck has left the warehouse already, the line counts as loaded: nobody drives back
 * for it.
 */
export function loadOn(trip: Trip, line: DITOGroupProduct) {
  const { ListLocation, ListGroupProduct } = trip.record
  const isLoaded = ListLocation.some(
    stop => stop.LocationID === line.CATLocationFromID && stop.DITOLocationStatusID === stopStatus.left,
  )
  const QuantityTranfer = isLoaded ? line.QuantityPlan : 0
  ListGroupProduct.push(
    Object.assign(line, {
      QuantityTranfer,
      QuantityBBGN: QuantityTranfer,
      DITOGroupProductStatusID: isLoaded ? lineStatus.picked : lineStatus.waiting,
    }),
  )
  deliverAt(trip, line, line.CATLocationToID)
}

/** Has the driver fetch goods back. He finds them at the stop where they are handed over. */
export function fetchBack(trip: Trip, lines: DITOGroupProduct[]) {
  const { record } = trip
  record.IsMobileShowReturnOrder = true
  record.ListGroupProductReturn = [...(record.ListGroupProductReturn ?? []), ...lines]
  for (const place of places) if (lines.some(line => line.CATLocationFromID === place.id)) stopAt(trip, place)
  addUp(record)
}

/** Brings what a trip says of its load in line with its goods: totals, cash, and no planned stop without goods. */
export function followLoad({ record }: Trip) {
  record.ListLocation = record.ListLocation.filter(
    ({ ID, LocationID, LocationType, DITOLocationStatusID }) =>
      LocationType !== stopKind.delivery ||
      DITOLocationStatusID !== stopStatus.planned ||
      record.ListGroupProduct.some(line => line.CATLocationToID === LocationID && (line.OPSLocationID || ID) === ID) ||
      record.ListGroupProductReturn?.some(line => line.CATLocationFromID === LocationID),
  )
  record.CATRoutingName = routeOf(record.ListLocation)
  addUp(record)
  askForCash(record)
}
