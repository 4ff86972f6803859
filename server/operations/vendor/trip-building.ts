/*
 * Lets a carrier find waiting orders and put them on its own vehicles, as a new trip or as an
 * addition to an open one. One request dispatches by ActionType; the others list the open trips of
 * a vehicle and all trips of the carrier. Goods come from the tenant's waiting orders, the same
 * list from which the office loads its trips, so they can be gone by the time a trip is saved.
 */
import type { BuiltTrip, OpenTrip, VendorData } from '../../../src/records/vendor.ts'
import type { OrderLine } from '../../../src/records/warehouse.ts'
import { fold } from '../../../src/services/fold.ts'
import { fullName } from '../../data/accounts.ts'
import { giveTrip } from '../../data/distribution.ts'
import { loadPart } from '../../data/load-part.ts'
import { buildTrip, openTrips, ownDrivers, ownTrips, ownVehicles, seenTrip } from '../../data/vendor-trips.ts'
import { waitingOrders } from '../../data/waiting-orders.ts'
import type { Operations, Request, Tenant } from '../../tenant.ts'

interface Action {
  ActionType: string
  OrderCode?: string
  MasterItem?: BuiltTrip
}

/**
 * Lines with nothing left to plan are skipped. The editable quantity starts out equal to the
 * planned one, and IsCheckGroupProduct is passed on unchanged to each line.
 */
function goods(tenant: Tenant, isMeant: (code: string) => boolean, IsCheckGroupProduct?: boolean) {
  const lines = tenant.data(waitingOrders).filter(({ OrderCode, QuantityPlan }) => QuantityPlan && isMeant(OrderCode!))
  return {
    ListOPSGroupProduct: lines.map((line): OrderLine => ({
      ID: line.ID,
      OrderCode: line.OrderCode!,
      ProductName: line.ProductName,
      Unit: line.Unit,
      LocationToID: line.CATLocationToID,
      LocationToName: line.LocationToName,
      QuantityPlan: line.QuantityPlan!,
      QuantityPlanEdit: line.QuantityPlan!,
      IsCheckGroupProduct,
    })),
  }
}

const actions: Record<string, (request: Request<{ action: Action }>, action: Action) => object> = {
  getdata: ({ tenant }): VendorData => ({
    ListVehicle: ownVehicles.map(({ id, plate }) => ({ ID: id, RegNo: plate })),
    ListDriver: ownDrivers(tenant).map(driver => ({ Value: driver.userID, Text: fullName(driver) })),
    LocationFromName: 'Kho Bình Dương 2',
  }),
  /** Finds orders by a part of their code; without any code all of them. */
  listopsgroup: ({ tenant }, { OrderCode = '' }) =>
    goods(tenant, code => code.toLowerCase().includes(OrderCode.trim().toLowerCase()), !!OrderCode),
  // Needs the exact code, unlike the search above. An order that is known but has nothing left to
  // plan gives an empty list, not an error.
  listOPSGroup({ tenant }, { OrderCode }) {
    const isKnown = tenant.data(waitingOrders).some(line => line.OrderCode === OrderCode)
    return isKnown
      ? goods(tenant, code => code === OrderCode)
      : { Error: `Không tìm thấy đơn hàng <b>${OrderCode}</b>.` }
  },
  savemaster({ tenant }, { MasterItem }) {
    const item = MasterItem!
    // A negative MasterID stands for a trip that does not exist yet. buildTrip gives the reason if
    // it refuses, and an empty text means success.
    if (item.MasterID < 0) return { Error: buildTrip(tenant, item) ?? '' }
    const trip = openTrips(tenant).find(({ record }) => record.ID === item.MasterID)
    // The trip may have closed since the carrier opened the form, and it must still belong to the
    // vehicle that was chosen.
    if (!trip || trip.record.VehicleID !== item.VehicleID) return { Error: 'Chuyến không còn nhận thêm hàng.' }
    if (!ownDrivers(tenant).some(({ userID }) => userID === item.CATDriverID)) return { Error: 'Vui lòng chọn tài xế.' }
    // Comes after the checks of trip and driver, so that those refuse before any goods are
    // touched. Driver and times are written only once the load has succeeded.
    if (!loadPart(tenant, trip, item.ListDetails)) return { Error: 'Hàng hóa không còn đủ để ghép chuyến.' }
    giveTrip(tenant, trip, item.CATDriverID)
    Object.assign(trip.record, { ETD: item.ETD, ETA: item.ETA, RegisterCode: item.RegisterCode })
    return {}
  },
}

/** Carriers put orders on their own vehicles. Their drivers and the office have the trips at once. */
export const tripBuilding: Operations = {
  Vendor_Action: request => actions[request.body.action.ActionType](request, request.body.action),
  Vendor_Vehicle_Check: ({ tenant, body }: Request<{ vehilceID: number }>) =>
    openTrips(tenant)
      .filter(({ record }) => record.VehicleID === body.vehilceID)
      .map((trip): OpenTrip => ({
        ...seenTrip(trip),
        DITOMasterID: trip.record.ID,
        CATDriverID: trip.record.CUSDriverID,
        ETA: trip.record.ETA as string,
      })),
  // The highest id comes first. Code, vehicle and RegisterCode are searched as one text, folded in
  // the same way as the filter, and the page, counted from 1, is cut from the matches.
  Vendor_ListMaster({ tenant, body }: Request<{ pageIndex: number; pageSize: number; filter: string }>) {
    const { pageIndex, pageSize, filter } = body
    return ownTrips(tenant)
      .sort((one, other) => other.record.ID - one.record.ID)
      .map(seenTrip)
      .filter(trip => fold(`${trip.MasterCode} ${trip.VehicleCode} ${trip.RegisterCode}`).includes(fold(filter)))
      .slice((pageIndex - 1) * pageSize, pageIndex * pageSize)
  },
}
