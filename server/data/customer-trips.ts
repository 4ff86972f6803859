/**
 * Trips as the sample customer has them: with his own goods only, and the stops that these go to. `order` narrows them to
 * one order. These are copies: what he confirms or changes is stored in the trip's own record, which its driver has too.
 */
import { stopKind as containerStopKind, stopType, type COTOLocation } from '../../src/records/container.ts'
import type { CustomerCOTOMaster, CustomerDITOMaster } from '../../src/records/customer-trips.ts'
import { stopKind, stopStatus } from '../../src/records/distribution.ts'
import { sum } from '../../src/services/values.ts'
import type { Tenant } from '../tenant.ts'
import { ownCustomer } from './company.ts'
import type { ContainerTrip } from './container.ts'
import type { Trip } from './distribution.ts'
import { deliveryInList } from './managed-lists.ts'
import { officeLine } from './office-lines.ts'
import { daysOf } from './site-trips.ts'

const ContactTel = '19006133'

const statusNames = { running: 'Đang vận chuyển', completed: 'Hoàn tất v/chuyển' }
/**
 * States without an entry, such as accepted or paused, all read as planned. The `in` test is what
 * makes the cast hold.
 */
const statusName = ({ state }: Trip | ContainerTrip) =>
  state in statusNames ? statusNames[state as keyof typeof statusNames] : 'Hoàn tất kế hoạch'

/** The status by which the map draws a vehicle, by the trip's status in lists. */
const vehicleStatus: Record<number, number> = { 1: 1, 2: 8, 3: 2, 4: 4, 5: 4 }

/**
 * Yards are missing here on purpose of the lookup: customerTrip falls back to the stop's planning
 * type, where 665 is the starting yard and anything else the final one.
 */
const stopNames: Record<number, string> = {
  [stopKind.pickUp]: 'Kho',
  [stopKind.delivery]: 'Giao hàng',
}
/**
 * Keeps three decimals, which also removes the noise of adding fractions: 0.1 + 0.2 becomes 0.3.
 */
const round = (value: number) => Math.round(value * 1000) / 1000

/**
 * Leaving `order` out, or passing 0, gives all goods of the customer on this trip. The record is
 * spread only one level deep, so nested values that are not rebuilt below are still the ones of
 * the driver's record and must not be changed through the result.
 */
export function customerTrip(tenant: Tenant, trip: Trip, order?: number): CustomerDITOMaster {
  const { record, state } = trip
  const lines = record.ListGroupProduct.filter(
    ({ CustomerID, OrderID }) => CustomerID === ownCustomer.id && (!order || OrderID === order),
  )
  // Both ends of each remaining line. A stop is kept when its place is in this set or when it is a
  // stand, so without any matching goods only the stands are left.
  const places = new Set(
    lines.flatMap(({ CATLocationFromID, CATLocationToID }) => [CATLocationFromID, CATLocationToID]),
  )
  /** Tons or cubic metres that were loaded or delivered so far, by the share of the planned quantity. */
  const moved = (field: 'QuantityTranfer' | 'QuantityBBGN', measure: 'Ton' | 'CBM') =>
    round(lines.reduce((total, line) => total + (line[measure]! * line[field]!) / line.QuantityPlan!, 0))
  // The record comes first so that the totals below replace its own: they count the customer's
  // lines, not the whole load. Weight moved is a share of the plan: a line of 2 tons with 400
  // planned and 100 delivered adds 2 * 100 / 400 = 0.5. The plan is the divisor, so it has to be
  // above zero.
  return {
    ...record,
    CustomerID: ownCustomer.id,
    ContactTel,
    DriverTel: record.DriverTel1,
    StatusOfDITOMasterName: statusName(trip),
    StatusID: vehicleStatus[deliveryInList(tenant, trip).row.TypeID!] ?? 5,
    TonTotal: round(sum(lines, 'Ton')),
    CBMTotal: round(sum(lines, 'CBM')),
    QuantityTotal: sum(lines, 'QuantityPlan'),
    TonTransferTotal: moved('QuantityTranfer', 'Ton'),
    CBMTransferTotal: moved('QuantityTranfer', 'CBM'),
    QuantityTransferTotal: sum(lines, 'QuantityTranfer'),
    TonBBGNTotal: moved('QuantityBBGN', 'Ton'),
    CBMBBGNTotal: moved('QuantityBBGN', 'CBM'),
    QuantityBBGNTotal: sum(lines, 'QuantityBBGN'),
    ListLocation: record.ListLocation.filter(
      ({ LocationType, LocationID }) => LocationType === stopKind.stand || places.has(LocationID),
    ).map(stop => ({
      ...stop,
      TypeOfLocationName:
        stopNames[stop.LocationType] ?? (stop.TypeOfTOLocationID === 665 ? 'Bãi bắt đầu' : 'Bãi kết thúc'),
      IsConfirmStockProductRequired: stop.LocationType === stopKind.delivery,
      IsConfirmStockProductTransferRequired: stop.LocationType === stopKind.pickUp,
      IsShowQRCode:
        state === 'running' && stop.LocationType === stopKind.delivery && stop.DITOLocationStatusID !== stopStatus.left,
    })),
    ListGroupProduct: lines.map(line => ({
      ...line,
      OPSLocationToID: line.CATLocationToID,
      ProductPackingName: line.Unit,
      DNCode: line.DNCode ?? `PO${line.OrderID}`,
      UserDefine1: `HD${line.OrderID}`,
      PartnerID: line.CATLocationToID,
      PartnerFromID: line.CATLocationFromID,
    })),
    ListGroupProductReturn: (record.ListGroupProductReturn ?? []).map(officeLine),
  }
}

/** How the map draws a stop, and the stop's name, by its planning type. */
const containerStops: Record<number, [TypeID: number, name: string]> = {
  [stopType.startStand]: [4, 'Bãi bắt đầu'],
  [stopType.tractorStand]: [5, 'Bãi kết thúc'],
  [stopType.trailerPickUp]: [6, 'Lấy romooc'],
  [stopType.trailerStand]: [7, 'Trả romooc'],
  [stopType.pickUp]: [2, 'Kho đóng hàng'],
  [stopType.delivery]: [3, 'Kho hạ hàng'],
  [stopType.emptyWithPhotos]: [12, 'Bãi container lấy'],
  [stopType.returnEmpty]: [13, 'Bãi container trả'],
  [stopType.inspection]: [14, 'Bãi kiểm hóa'],
}

/**
 * Types without an entry in the table, such as a hub, keep their own name and are drawn as 2 when
 * goods are picked up there and as 3 otherwise, the same numbers that the table gives to loading
 * and delivery.
 */
export const containerStopType = ({ TypeOfTOLocationID, TypeOfTOLocationName, isCheck }: COTOLocation) =>
  containerStops[TypeOfTOLocationID!] ?? [isCheck === containerStopKind.pickUp ? 2 : 3, TypeOfTOLocationName]

export function customerContainerTrip(trip: ContainerTrip): CustomerCOTOMaster {
  const { record } = trip
  // A trip can carry containers of several customers. With none of his own, the joined numbers
  // become an empty text and the packing is undefined.
  const containers = record.ListContainer.filter(({ CustomerID }) => CustomerID === ownCustomer.id)
  // The order of the spreads decides: the days from daysOf replace those of the record, and the
  // fields below replace both. Two containers are shown as one text, their numbers parted by a
  // comma, while the packing is that of the first alone.
  return {
    ...record,
    ...daysOf(trip),
    ContactTel,
    StatusOfCOTOMasterName: statusName(trip),
    ContainerNo: containers.map(({ ContainerNo }) => ContainerNo).join(', '),
    PackingName: containers[0]?.PackingName,
    ListContainer: containers,
    ListLocation: record.ListLocation.map(stop => {
      const [TypeID, TypeOfLocationName] = containerStopType(stop)
      // Compares with the stop kinds of container trips. The module for truck trips exports a
      // `stopKind` too, hence the alias; the two must not be mixed up.
      const IsConfirmStockProductRequired = stop.isCheck === containerStopKind.delivery
      // A new object for each stop, so the type and name for the map do not end up in the driver's
      // record.
      return { ...stop, TypeID, TypeOfLocationName, IsConfirmStockProductRequired }
    }),
  }
}
