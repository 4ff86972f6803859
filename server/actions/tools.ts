/*
 * Lets a driver correct a stop of a delivery trip, add stops to it, or change the crew, by writing
 * straight into the trip's record. Where a rule can refuse, it does so before it writes. Stops for
 * a distributor's points also need memory: `addLocationTo` keeps in the tenant's map which stops
 * it put in, so that `forget` can take out exactly those, for a new choice or a cancel.
 */
import type { DITOLocation } from '../../src/records/distribution.ts'
import { placeFields, stands } from '../data/places.ts'
import { partnerPlaces } from '../data/listed-rows.ts'
import { fullName } from '../data/accounts.ts'
import { containerDrivers } from '../data/container.ts'
import { tripDrivers } from '../data/distribution.ts'
import type { Tenant } from '../tenant.ts'
import { atStop, refuse, type Asked, type AtStop, type Rules } from './rules.ts'

/** The stops that a driver has added, by the one that they were added to. */
const addedStops = () => new Map<number, DITOLocation[]>()
/**
 * Compares the stop objects themselves, not their IDs, and gives the record a new array. The map
 * entry stays, so a second call simply finds nothing left to remove.
 */
const forget = (tenant: Tenant, { record }: AtStop['trip'], { ID }: DITOLocation) => {
  const added = tenant.data(addedStops).get(ID) ?? []
  record.ListLocation = record.ListLocation.filter(stop => !added.includes(stop))
}

/** The name of a driver who can go along. */
export function nameOf(tenant: Tenant, id?: number) {
  const driver = [...tripDrivers(tenant), ...containerDrivers(tenant)].find(({ userID }) => userID === id)
  return driver && fullName(driver)
}

/** Further actions of a driver at a stop, and the crew. */
export const tools: Rules = {
  // The stop
  locationupdate: atStop(
    ({ stop, action: { Lat, Lng } }: AtStop<{ Lat: number; Lng: number }>) => void Object.assign(stop, { Lat, Lng }),
  ),
  changeHub: atStop(({ stop, action: { HubID } }: AtStop<{ HubID: number }>) => {
    const yard = stands.find(({ id }) => id === HubID)
    if (!yard) return refuse('Bãi xe không tồn tại.')
    Object.assign(stop, placeFields(yard))
  }),
  notedriverlocation: atStop(({ stop, action }: AtStop<{ Note: string }>) => void (stop.DriverNote = action.Note)),
  paymentcollectlocation: atStop(
    ({ stop, action }: AtStop<{ PaymentCollected: number }>) => void (stop.PaymentCollected = action.PaymentCollected),
  ),
  datecomedriverlocation: atStop(
    ({ stop, action }: AtStop<{ OPSLocationDate: string }>) =>
      void (stop.DateComeEstimateDriver = action.OPSLocationDate),
  ),
  estimatetodelivery: atStop(() => undefined),
  checkQRCodeLocation: atStop(({ stop, action }: AtStop<{ InputString: string }>) =>
    action.InputString === stop.LocationCode ? undefined : refuse('Mã QR không đúng với điểm này.'),
  ),
  addReasonDeliveryLate: atStop(
    ({ stop }) => void (stop.ActionConfigs = stop.ActionConfigs?.filter(key => key !== 'ReasonDeliveryLate')),
  ),

  // The points of a distributor
  addLocationTo: atStop(({ stop, trip, action: { ListID = [] }, ...request }) => {
    const points = partnerPlaces(request.tenant)
    // Holds the list as it was before `forget` replaces it. New IDs therefore count from the old
    // maximum: with stops 11, 12 and 13, where 13 was added earlier, two new points become 14 and
    // 15, and 13 is not used again.
    const stops = trip.record.ListLocation
    forget(request.tenant, trip, stop)
    const added = points
      .filter(({ LocationID }) => ListID.includes(LocationID))
      .map(({ LocationID, LocationName, LocationAddress }, i) => ({
        ...stop,
        ID: Math.max(...stops.map(({ ID }) => ID)) + i + 1,
        LocationID,
        LocationName,
        LocationAddress,
        IsAllowAddLocation: false,
      }))
    request.tenant.data(addedStops).set(stop.ID, added)
    // The list must be read anew here, because `forget` has replaced the array behind `stops`. An
    // empty `ListID` adds nothing, which leaves the same stops as a cancel.
    trip.record.ListLocation.splice(trip.record.ListLocation.indexOf(stop) + 1, 0, ...added)
  }),
  cancel_addLocationTo: atStop(({ stop, trip, tenant }) => forget(tenant, trip, stop)),

  // The trip
  recordRentalOrder: ({
    trip: { record },
    action: { InputInt1, InputInt2 },
  }: Asked<{ InputInt1?: number; InputInt2?: number }>) => {
    if (!InputInt1 || !InputInt2) return refuse('Thiếu ca làm việc hoặc số chuyến.')
    record.IsRental = false
  },
  changeDriverEx: ({
    trip: { record },
    tenant,
    action: { DriverID2, DriverID3 },
  }: Asked<{ DriverID2?: number; DriverID3?: number }>) => {
    // With both IDs given, `DriverID2` decides and the second driver's name stays as it is.
    const name = nameOf(tenant, DriverID2 ?? DriverID3)
    if (!name) return refuse('Tài xế không còn làm việc.')
    Object.assign(record, DriverID2 ? { DriverID2, DriverName2: name } : { SubDriverName2: name })
  },
}
