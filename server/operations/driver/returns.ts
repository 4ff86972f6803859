/*
 * Lists the goods that go back with one of the driver's trips, or an empty list if the trip is not
 * found.
 */
import { findTrip } from '../../data/distribution.ts'
import { returnsOf } from '../../data/returns.ts'
import type { Operations, Request } from '../../tenant.ts'

export const returns: Operations = {
  Distribution_GroupReturn_List: ({ body, tenant, account }: Request<{ masterID: number }>) => {
    const trip = findTrip({ tenant, account }, body.masterID)
    return trip ? returnsOf(trip) : []
  },
}
