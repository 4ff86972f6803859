/**
 * For those who look after the trips of many drivers. `siteTrips(tenant)` and `siteContainerTrips(tenant)` are all of a
 * site; `managed-lists.ts` searches them. Whatever an operation changes in a trip's record, its driver finds changed, and
 * what he can do himself `takeAction` and `takeContainerAction` do for others too.
 */
import { carriers, customers, vehicles } from './company.ts'
import type { ContainerTrip } from './container.ts'
import { isBetween, type Trip } from './distribution.ts'

type AnyTrip = Trip | ContainerTrip

/** The customers whose goods a trip carries. */
export function customersOf({ record }: AnyTrip) {
  const carried: { CustomerID?: number }[] = 'ListContainer' in record ? record.ListContainer : record.ListGroupProduct
  return customers.filter(({ id }) => carried.some(({ CustomerID }) => CustomerID === id))
}

/** The carrier whose vehicle drives a trip. */
export function vendorOf({ record }: AnyTrip) {
  const vehicle = vehicles.find(({ id }) => id === record.VehicleID)
  return carriers.find(({ id }) => id === vehicle?.carrier)
}

const hours = 3_600_000

/**
 * When a trip was ordered, is planned (`ETD` to `ETA`), and was driven (`ATD` to `ATA`). Customers order for the same
 * day: at any hour, what is on the road and what has just arrived was ordered yesterday or today, as their lists ask.
 */
export function daysOf({ state, record }: AnyTrip) {
  const [first, last] = [record.ListLocation[0], record.ListLocation.at(-1)]
  // Nobody has been at a stop that was cancelled.
  const reached = record.ListLocation.findLast(({ DateCome }) => DateCome)
  return {
    DateRequest: new Date(Date.parse(String(record.ETD)) - 6 * hours).toISOString(),
    ETD: record.ETD,
    ETA: last?.DateComeEstimate,
    ATD: first?.DateCome,
    ATA: state === 'completed' ? reached?.DateCome : null,
  }
}

interface Choice {
  from: string
  to: string
  /** The day that has to lie between them; "ETD" when left out. */
  day?: keyof ReturnType<typeof daysOf>
  /** Ids of customers; all when there are none. */
  customers?: number[]
}

/** The trips that were ordered, planned or driven in a window of days, with goods of these customers. */
export const chosenTrips = <Kind extends AnyTrip>(
  trips: Kind[],
  { from, to, day = 'ETD', customers: chosen = [] }: Choice,
): Kind[] =>
  trips
    .filter(trip => isBetween(daysOf(trip)[day], from, to))
    .filter(trip => !chosen.length || customersOf(trip).some(({ id }) => chosen.includes(id)))
