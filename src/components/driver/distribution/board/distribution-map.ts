/*
 * Turns a trip into what the route map shows: markers from `mapStops`, the vehicle and its track
 * from `mapVehicle`, and the rows below from `routeStops`. They share no state and read the trip
 * they are given, so a reloaded trip needs a new call. The looks and texts come from the shared
 * trip map helpers.
 */
import { stopKind, type DITOLocation, type DITOMaster } from '@/records/distribution'
import { dates } from '@/services/dates'
import type { TenantSettings } from '@/services/session/setting.service'
import { stopDate } from '@/trips/cards/times'
import type { CardStop } from '@/trips/cards/trip-card'
import { isLocated, listedStop, stopInfo, vehicleLook, type MapStop, type MapVehicle } from '@/trips/cards/trip-map'
import { estimates } from '../list/trip-list-card'

const timeOf = (stop: DITOLocation, trip: DITOMaster) => dates.toDMYAtHM(stopDate(stop, trip))

/** The stops on the map. Some tenants number the deliveries. */
export function mapStops(trip: DITOMaster, { IsShowLocationToWithSortOrder: numbers }: TenantSettings): MapStop[] {
  let deliveries = 0
  return trip.ListLocation.map(stop => {
    // The counter goes up just for deliveries with a position. Of three deliveries where the
    // second has none, the first becomes 1 and the third 2, leaving no gap among the visible
    // markers.
    const isNumbered = numbers && stop.LocationType === stopKind.delivery && isLocated(stop)
    const look: Partial<MapStop> = isNumbered
      ? { icon: 'LocationToWithSortOrder', color: 'steelblue', label: { text: String(++deliveries) } }
      : { icon: stop.IsStock ? 'LocationLeave' : 'LocationCome', color: 'blue' }
    return { Lat: stop.Lat, Lng: stop.Lng, ...look, info: stopInfo(stop, timeOf(stop, trip)) }
  })
}

/** The vehicle, with its track so far. Undefined until the trip has started. */
export function mapVehicle(trip: DITOMaster): MapVehicle | undefined {
  const { ATD: dtfrom, ATA, VehicleRegNo: plate = '', VehicleGPSCode, VehicleGPSCodeMobile } = trip
  if (!dtfrom) return undefined
  // `||` makes an empty vehicle code give way to the phone's. While `ATA` is missing, the track
  // ends at the moment of this call.
  return {
    plate,
    ...vehicleLook(trip),
    track: { vehiclecode: VehicleGPSCode || VehicleGPSCodeMobile, dtfrom, dtto: ATA || new Date(), isMobile: true },
  }
}

/** The stops in the list below the map. */
export const routeStops = (trip: DITOMaster): CardStop[] =>
  trip.ListLocation.map(stop =>
    listedStop(stop, stop.IsMobileTruckShowLocationEstimateTime ? [{ text: timeOf(stop, trip) }] : estimates(stop)),
  )
