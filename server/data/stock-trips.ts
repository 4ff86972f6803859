import { stopKind, stopStatus } from '../../src/records/distribution.ts'
import type { DITOGroupProduct } from '../../src/records/goods-lines.ts'
import { dispatch, type StockLine } from '../../src/records/warehouse.ts'
import type { Request } from '../tenant.ts'
import { findTrip, siteTrips, type Trip } from './distribution.ts'
import { deliveryInList, pageOfTrips } from './managed-lists.ts'
import { isChosen } from './searched.ts'

/** A goods line of the driver's trip, with the fields that the warehouse has added. */
export type HeldLine = DITOGroupProduct & Partial<StockLine>

export const stockLine = (line: HeldLine): StockLine => ({
  DeliveryConfirmedStatusID: dispatch.open,
  QuantityExport: line.Quantity,
  ...line,
})

export const pickUpOf = ({ record }: Trip) =>
  record.ListLocation.find(({ LocationType }) => LocationType === stopKind.pickUp)

/** Whether the goods of a trip are still in the warehouse: its driver has not left the pick-up. */
export const isInStock = (trip: Trip) =>
  ['new', 'accepted', 'running'].includes(trip.state) && pickUpOf(trip)?.DITOLocationStatusID !== stopStatus.left

interface StockFilter {
  DateFrom: string
  DateTo: string
  PageIndex: number
  PageSize: number
  ListVendorID: number[]
  ListVehicleID: number[]
}

/** The site's trips that still load, with goods or without any. */
export const stockList =
  (isEmpty: boolean) =>
  ({ body: { filter }, tenant }: Request<{ filter: StockFilter }>) =>
    pageOfTrips(
      siteTrips(tenant)
        .filter(trip => isInStock(trip) && !trip.record.ListGroupProduct.length === isEmpty)
        .filter(({ record }) => isChosen(filter.ListVehicleID, record.VehicleID))
        .map(trip => deliveryInList(tenant, trip)),
      {
        from: filter.DateFrom,
        to: filter.DateTo,
        page: filter.PageIndex,
        size: filter.PageSize,
        text: '',
        kind: 0,
        lists: { ListVendorID: filter.ListVendorID },
      },
    )

/** The fields of a trip that the warehouse sees. */
export const stockTrip = ({ record: { ID, Code, VehicleRegNo, DriverName1, ETD } }: Trip) => ({
  ID,
  Code,
  VehicleRegNo,
  DriverName1,
  ETD,
})

/** Lets goods leave in two steps: the warehouse confirms them (`Action` 2), then somebody verifies that (3). */
export function settleDispatch(
  request: Request<{ request: { MasterID: number; Action: number; OPSGroups: StockLine[] } }>,
) {
  const { MasterID, Action, OPSGroups } = request.body.request
  const lines: HeldLine[] = findTrip(request, MasterID)?.record.ListGroupProduct ?? []
  const named = OPSGroups.map(sent => ({ sent, line: lines.find(({ ID }) => ID === sent.ID) }))
  const before = Action === 2 ? dispatch.open : dispatch.confirmed
  if (!named.length || named.some(({ line }) => !line || (line.DeliveryConfirmedStatusID ?? 0) !== before))
    return { Error: 'Trạng thái của hàng hóa đã thay đổi, vui lòng tải lại chuyến.' }
  for (const { sent, line } of named) {
    const { ManufactureDate, ManufactureDateText, ProductLocation, QuantityExport } = sent
    Object.assign(
      line!,
      { DeliveryConfirmedStatusID: before + 1 },
      Action === 2 && { ManufactureDate, ManufactureDateText, ProductLocation, QuantityExport },
    )
  }
  return { Error: '' }
}
