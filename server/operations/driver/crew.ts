/*
 * Lets a driver swap the vehicle of an accepted trip. The trip and the vehicle must both be found
 * before anything is written.
 */
import { vehicles } from '../../data/company.ts'
import { findTrip } from '../../data/distribution.ts'
import type { Operations, Request } from '../../tenant.ts'

/** The vehicle of a trip that has not begun. */
export const crew: Operations = {
  Distribution_Vehicle_Action: ({
    body: { action },
    tenant,
    account,
  }: Request<{ action: { DITOMasterID: number; VehicleID: number } }>) => {
    const trip = findTrip({ tenant, account }, action.DITOMasterID)
    const vehicle = vehicles.find(({ id }) => id === action.VehicleID)
    if (trip?.state !== 'accepted' || !vehicle) return { Error: 'Không đổi được xe của chuyến này.' }
    // Id, plate and code are written together, so the record never mixes the details of two
    // vehicles.
    Object.assign(trip.record, { VehicleID: vehicle.id, VehicleRegNo: vehicle.plate, VehicleCode: vehicle.code })
    return {}
  },
}
