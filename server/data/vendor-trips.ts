import type { BuiltTrip, VendorTrip } from '../../src/records/vendor.ts'
import { distinct } from '../../src/services/values.ts'
import type { Tenant } from '../tenant.ts'
import { carriers, vehicles } from './company.ts'
import { addTrip, driverOfTrip, makeTrip, siteTrips, tripDrivers, type Trip } from './distribution.ts'
import { loadPart } from './load-part.ts'
import { vehicleFields } from './office-trips.ts'
import { shops, warehouses } from './places.ts'
import { waitingOrders } from './waiting-orders.ts'

/** Vehicles and trips of the sample carrier. */
export const ownVehicles = vehicles.filter(({ carrier }) => carrier === carriers[0].id)
export const ownTrips = (tenant: Tenant) =>
  siteTrips(tenant).filter(({ record }) => ownVehicles.some(({ id }) => id === record.VehicleID))

const hours = 3_600_000

/** Those that still take goods. */
export const openTrips = (tenant: Tenant) =>
  ownTrips(tenant)
    .filter(({ state }) => state === 'new' || state === 'accepted')
    .filter(({ record }) => Date.parse(String(record.ETD)) < Date.now() + 24 * hours)

/** All drivers of the site drive for the carrier, and so does whoever has one of his open trips. */
export const ownDrivers = (tenant: Tenant) =>
  distinct([...tripDrivers(tenant), ...openTrips(tenant).map(trip => driverOfTrip(tenant, trip)!)])

const statusNames: Partial<Record<Trip['state'], string>> = { running: 'Đang chạy', accepted: 'Đã nhận', new: 'Mới' }

/** What a trip says to those who look at it from outside. */
export const seenTrip = ({ state, record }: Trip): VendorTrip => ({
  MasterCode: record.Code,
  VehicleCode: record.VehicleRegNo,
  StatusCode: statusNames[state] ?? 'Hoàn tất',
  RegisterCode: (record as Pick<VendorTrip, 'RegisterCode'>).RegisterCode ?? (record.ID % 2 ? `VC${record.ID}` : null),
  ETD: record.ETD as string,
  ListLocation: record.ListLocation,
})

/** The ids of new trips are above those of all samples: lists show the highest id first. */
const counter = () => ({ ID: 500_000_000 })

/** Sets up a trip for one of the carrier's drivers, who finds it among his new ones. */
export function buildTrip(tenant: Tenant, { VehicleID, ETD, ETA, RegisterCode, CATDriverID, ListDetails }: BuiltTrip) {
  const driver = ownDrivers(tenant).find(({ userID }) => userID === CATDriverID)
  if (!driver) return 'Vui lòng chọn tài xế.'
  const waiting = tenant.data(waitingOrders)
  const places = distinct(ListDetails.map(({ ID }) => waiting.find(line => line.ID === ID)?.CATLocationToID))
  const deliveries = shops.filter(({ id }) => places.includes(id))
  if (!deliveries.length) return 'Hàng hóa không còn đủ để tạo chuyến.'
  const plan = { state: 'new' as const, pickUps: [warehouses[0]], deliveries, start: Date.parse(String(ETD)) }
  const ID = ++tenant.data(counter).ID
  const trip = makeTrip(tenant.id, plan, ID, driver, `NT-${ID % 1000}`)
  Object.assign(trip.record, { ...vehicleFields(VehicleID), ETD, ETA, RegisterCode, ListGroupProduct: [], ListCOD: [] })
  if (!loadPart(tenant, trip, ListDetails)) return 'Hàng hóa không còn đủ để tạo chuyến.'
  addTrip(tenant, driver, trip)
  return undefined
}
