/**
 * Trips as the office has them. Its changes go into the record that the driver has too: his next look at the trip shows
 * them.
 */
import { stopStatus as containerStopStatus } from '../../src/records/container.ts'
import type { ManagerCOTOMaster, ManagerDITOMaster } from '../../src/records/managed-trips.ts'
import { sampleAccounts } from './accounts.ts'
import { carrierName, drivers, trailers, vehicles } from './company.ts'
import type { ContainerTrip } from './container.ts'
import type { Trip } from './distribution.ts'
import { officeLine } from './office-lines.ts'

const phoneOf = (id?: number | null) => sampleAccounts().find(({ userID }) => userID === id)?.phone

export function officeTrip({ record }: Trip): ManagerDITOMaster {
  const held = record as Partial<ManagerDITOMaster>
  const stopOf = (place: number) => record.ListLocation.find(({ LocationID }) => LocationID === place)
  return {
    ...record,
    VendorID: held.VendorID ?? vehicles.find(({ id }) => id === record.VehicleID)?.carrier,
    CATDriverID: held.CATDriverID ?? record.CUSDriverID,
    CATDriverID2: held.CATDriverID2 ?? record.DriverID2,
    CATDriverID3: held.CATDriverID3,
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
  const held = record as Partial<ManagerCOTOMaster>
  const [first, last] = [record.ListLocation[0], record.ListLocation.at(-1)]
  const reached = record.ListLocation.filter(stop => stop.COTOLocationStatusID > containerStopStatus.planned)
  return {
    ATD: state === 'running' || state === 'completed' ? first?.DateLeave : null,
    ATA: state === 'completed' ? last?.DateLeave : null,
    ETA: last?.DateComeEstimate,
    VehicleGPSCode: `51C${record.VehicleID}`,
    ...record,
    VendorID: held.VendorID ?? record.VendorOfVehicleID,
    CUSDriverID1: held.CUSDriverID1 ?? record.CUSDriverID,
    CUSDriverID2: held.CUSDriverID2 ?? record.DriverID2,
    DriverTel1: held.DriverTel1 ?? phoneOf(record.CUSDriverID),
    ListLocation: record.ListLocation.map(stop => ({
      ...stop,
      SortOrderReal: reached.indexOf(stop) + 1,
      TypeOfLocationName: stop.TypeOfTOLocationName,
    })),
    ListContainer: record.ListContainer.map(container => ({ PackingID: 1, ...container })),
  }
}

/** What a trip of either kind gets with a vehicle, a trailer, a vendor or a driver. */
export const vehicleFields = (id?: number) => {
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
export const vendorFields = (id: number) => ({
  VendorID: id,
  VendorOfVehicleID: id,
  VendorShortName: carrierName(id) ?? '',
})
export const driverOf = (id?: number | null) => drivers.find(own => own.id === id)
