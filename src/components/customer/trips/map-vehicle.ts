import type { MapVehicle } from '@/trips/cards/trip-map'
import type { CustomerTripKind, TripView } from './trip-kinds'

/** The vehicle on the map, at the end of the route that it has driven. Undefined until the trip has ended. */
export function mapVehicle(
  { trip, tenant }: Pick<TripView, 'trip' | 'tenant'>,
  { vehicle }: Pick<CustomerTripKind, 'vehicle'>,
): MapVehicle | undefined {
  const { ATD: dtfrom, ATA: dtto, VehicleRegNo: plate = '', VehicleGPSCode, VehicleGPSCodeMobile } = trip
  if (!dtfrom || !dtto) return undefined
  return {
    plate,
    ...vehicle(trip),
    track: {
      vehiclecode: VehicleGPSCode || VehicleGPSCodeMobile,
      isMobile: !VehicleGPSCode,
      dtfrom,
      dtto,
      hide: tenant.IsQuillbert === true,
    },
  }
}
