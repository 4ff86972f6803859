import type { Tenant } from '../tenant.ts'
import { siteContainerTrips, type ContainerTrip } from './container.ts'
import { siteTrips, type Trip } from './distribution.ts'

type AnyTrip = Trip | ContainerTrip

/** Why a trip has still to wait: its driver, who has all these trips, or the truck is on the road with another one. */
export function whyWaits(tenant: Tenant, trip: AnyTrip, trips: AnyTrip[], truck = trip.record.VehicleID) {
  const isRunning = (other: AnyTrip) => other !== trip && other.state === 'running'
  const own = trips.find(isRunning)
  if (own) return `Chuyến <b>${own.record.Code}</b> đang chạy.`
  const other = [...siteTrips(tenant), ...siteContainerTrips(tenant)].find(
    other => isRunning(other) && other.record.VehicleID === truck,
  )
  return other && `Xe <b>${other.record.VehicleRegNo}</b> đang chạy chuyến <b>${other.record.Code}</b>.`
}
