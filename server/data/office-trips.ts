/**
 * Trips as the office has them. These are copies: what the office changes is stored in the trip's own record, where the
 * driver finds it the next time he loads the trip.
 */
import { stopStatus as containerStopStatus } from '../../src/records/container.ts'
import type { ManagerCOTOMaster, ManagerDITOMaster } from '../../src/records/managed-trips.ts'
import { sampleAccounts } from './accounts.ts'
import { carrierName, trailers, vehicles } from './company.ts'
import type { ContainerTrip } from './container.ts'
import { containerStopType } from './customer-trips.ts'
import type { Trip } from './distribution.ts'
import { officeLine } from './office-lines.ts'

/**
 * Gives undefined when no sample account has this id.
 */
const phoneOf = (id?: number | null) => sampleAccounts().find(({ userID }) => userID === id)?.phone

export function officeTrip({ record }: Trip): ManagerDITOMaster {
  // The office stores its changes in the same record, though the driver's type does not declare
  // those fields. A stored value wins below, and the vehicle's carrier or the driver's own fields
  // fill in otherwise.
  const officeFields = record as Partial<ManagerDITOMaster>
  // Used for the arrival and departure dates of goods lines; a place without a stop leaves the
  // date undefined.
  const stopOf = (place: number) => record.ListLocation.find(({ LocationID }) => LocationID === place)
  // Spread order matters: the record comes first so that the derived fields replace its own, while
  // a goods line comes last and keeps any dates it already has.
  return {
    ...record,
    VendorID: officeFields.VendorID ?? vehicles.find(({ id }) => id === record.VehicleID)?.carrier,
    CATDriverID: officeFields.CATDriverID ?? record.CUSDriverID,
    CATDriverID2: officeFields.CATDriverID2 ?? record.DriverID2,
    CATDriverID3: officeFields.CATDriverID3,
    IsFTLAllowUpdateORDTypeOfVehicle: record.ID % 4 === 3,
    ListLocation: record.ListLocation.map(stop => ({ ...stop, Note3: stop.OpsNote || stop.LocationNote1 })),
    ListGroupProduct: record.ListGroupProduct.map(line => ({
      DateFromCome: stopOf(line.CATLocationFromID)?.DateCome,
      DateToLeave: stopOf(line.CATLocationToID)?.DateLeave,
      ...officeLine(line),
    })),
    ListGroupProductReturn: (record.ListGroupProductReturn ?? []).map(officeLine),
  }
}

export function officeContainerTrip({ state, record }: ContainerTrip): ManagerCOTOMaster {
  const officeFields = record as Partial<ManagerCOTOMaster>
  const [first, last] = [record.ListLocation[0], record.ListLocation.at(-1)]
  // Worked out before the object because its sign also chooses the driver fields: a negative id
  // fills DriverID1, any other value, or none, fills CUSDriverID1 and CUSDriverID2.
  const VendorID = officeFields.VendorID ?? record.VendorOfVehicleID
  // Holds the same stop objects as the record, which indexOf below relies on. With two of three
  // stops reached, SortOrderReal becomes 1, 2 and 0, where 0 means not reached yet.
  const reached = record.ListLocation.filter(stop => stop.COTOLocationStatusID > containerStopStatus.planned)
  // The dates and GPS code before the record are defaults that its own fields replace; what
  // follows the record overrides it.
  return {
    ATD: state === 'running' || state === 'completed' ? first?.DateLeave : null,
    ATA: state === 'completed' ? last?.DateLeave : null,
    ETA: last?.DateComeEstimate,
    VehicleGPSCode: `51C${record.VehicleID}`,
    ...record,
    VendorID,
    ...(VendorID! < 0
      ? { DriverID1: record.CUSDriverID }
      : { CUSDriverID1: record.CUSDriverID, CUSDriverID2: record.DriverID2 }),
    DriverTel1: officeFields.DriverTel1 ?? phoneOf(record.CUSDriverID),
    ListLocation: record.ListLocation.map(stop => ({
      ...stop,
      SortOrderReal: reached.indexOf(stop) + 1,
      TypeOfLocationName: containerStopType(stop)[1],
    })),
    ListContainer: record.ListContainer.map(container => ({ PackingID: 1, ...container })),
  }
}

/** The fields that a trip of either kind gets with another vehicle, trailer or vendor. */
export const vehicleFields = (id?: number) => {
  // An unknown id makes the result undefined rather than an object of empty fields, so callers can
  // tell that there is no such vehicle.
  const vehicle = vehicles.find(own => own.id === id)
  return (
    vehicle && {
      VehicleID: id,
      VehicleRegNo: vehicle.plate,
      VehicleCode: vehicle.code,
      VehicleGPSCodeMobile: `M51C${id}`,
      VehicleGPSCode: `51C${id}`,
    }
  )
}
export const trailerFields = (id?: number) => {
  const trailer = trailers.find(own => own.id === id)
  return trailer && { RomoocID: id, RomoocRegNo: trailer.plate }
}
/**
 * Sets both vendor ids together, since officeContainerTrip falls back from the first to the
 * second.
 */
export const vendorFields = (id: number) => ({
  VendorID: id,
  VendorOfVehicleID: id,
  VendorShortName: carrierName(id) ?? '',
})
