/*
 * Answers checks of a vehicle by its plate: the state of its tracker, the trip it is on, and the
 * goods of that trip. A plate is matched by a part of it, and the trip found for a vehicle gives
 * the id with which the details are then asked for. Nothing is changed here.
 */
import type { CheckedTrip, GpsCheckRow, TripCheckRow } from '../../../src/records/vehicle-checks.ts'
import { vehicles } from '../../data/company.ts'
import { siteTrips, type Trip } from '../../data/distribution.ts'
import { seenTrip } from '../../data/vendor-trips.ts'
import type { Operations, Request, Tenant } from '../../tenant.ts'

type ByPlate = Request<{ filter: { RegNo: string } }>

/**
 * Case and punctuation do not count: "51C-123.45" becomes "51c12345".
 */
const letters = (plate: string) => plate.toLowerCase().replace(/[^a-z0-9]/g, '')
/**
 * An empty plate matches every vehicle, since each text contains the empty one.
 */
const found = ({ body: { filter } }: ByPlate) =>
  vehicles.filter(({ plate }) => letters(plate).includes(letters(filter.RegNo)))

/** The trip that a vehicle drives, or drives next. */
const tripOf = (tenant: Tenant, vehicle: number): Trip | undefined => {
  const trips = siteTrips(tenant).filter(({ record }) => record.VehicleID === vehicle)
  // A running trip wins wherever it stands in the list. Otherwise the first accepted or new one is
  // taken, and trips in other states are ignored.
  return (
    trips.find(({ state }) => state === 'running') ?? trips.find(({ state }) => state === 'accepted' || state === 'new')
  )
}

/** Looked up by those who stand at a gate. */
export const vehicleChecks: Operations = {
  /** One tracker in four is dead. */
  Manager_List_VehicleGPSCheck: (request: ByPlate): GpsCheckRow[] =>
    found(request).map(({ id, plate }) => ({ RegNo: plate, StatusID: 1 + (id % 4), GPSCode: `51C${id}` })),

  Manager_VehicleTripCheck_List: (request: ByPlate): TripCheckRow[] => {
    const rows = found(request).map(({ id, plate }) => {
      const record = tripOf(request.tenant, id)?.record
      return record
        ? { RegNo: plate, StatusID: 1, MasterID: record.ID, MasterCode: record.Code }
        : { RegNo: plate, StatusID: 2 }
    })
    // Status 1 is a vehicle with a trip, 2 one without. If no plate matches, a single row with
    // status 0 repeats the text that was asked for.
    return rows.length ? rows : [{ RegNo: request.body.filter.RegNo, StatusID: 0 }]
  },

  Manager_VehicleTripCheck_Item: ({ body, tenant }: Request<{ masterID: string }>): CheckedTrip | undefined => {
    // The id arrives as text, while records hold a number.
    const trip = siteTrips(tenant).find(({ record }) => record.ID === Number(body.masterID))
    return (
      trip && {
        ...seenTrip(trip),
        ListOPSGroupProduct: trip.record.ListGroupProduct.map(line => ({ ...line, OrderCode: line.OrderCode ?? '' })),
      }
    )
  },
}
