/**
 * For those who look after the trips of many drivers. `siteTrips(tenant)` and `siteContainerTrips(tenant)` are all of a
 * site; `managed-lists.ts` searches them. Whatever an operation changes in a trip's record, its driver finds changed, and
 * what he can do himself `takeAction` and `takeContainerAction` do for others too.
 */
import { carriers, customers, vehicles } from './company.ts'
import type { ContainerTrip } from './container.ts'
import { isBetween, type Trip } from './distribution.ts'

type AnyTrip = Trip | ContainerTrip

/** Whose goods it carries. */
export function customersOf({ record }: AnyTrip) {
  const carried: { CustomerID?: number }[] = 'ListContainer' in record ? record.ListContainer : record.ListGroupProduct
  return customers.filter(({ id }) => carried.some(({ CustomerID }) => CustomerID === id))
}

/** Whose vehicle drives it. */
export function vendorOf({ record }: AnyTrip) {
  const vehicle = vehicles.find(({ id }) => id === record.VehicleID)
  return carriers.find(({ id }) => id === vehicle?.carrier)
}

const hours = 3_600_000

/** Ordered the day before; planned (`ETD` to `ETA`), and driven (`ATD` to `ATA`). */
export function daysOf({ state, record }: AnyTrip) {
  const [first, last] = [record.ListLocation[0], record.ListLocation.at(-1)]
  return {
    DateRequest: new Date(Date.parse(String(record.ETD)) - 24 * hours).toISOString(),
    ETD: record.ETD,
    ETA: last?.DateComeEstimate,
    ATD: first?.DateCome,
    ATA: state === 'completed' ? last?.DateCome : null,
  }
}

interface Choice {
  from: string
  to: string
  /** The day that has to lie between them; "ETD" when left out. */
  day?: keyof ReturnType<typeof daysOf>
  /** By their numbers. None chosen: all. */
  customers?: number[]
}

/** Goods that were ordered, planned or driven in a window of days, for these customers. */
export const chosenTrips = <Kind extends AnyTrip>(
  trips: Kind[],
  { from, to, day = 'ETD', customers: chosen = [] }: Choice,
): Kind[] =>
  trips
    .filter(trip => isBetween(daysOf(trip)[day], from, to))
    .filter(trip => !chosen.length || customersOf(trip).some(({ id }) => chosen.includes(id)))
