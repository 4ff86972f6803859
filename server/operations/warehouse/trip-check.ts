/*
 * Takes a trip through its check at the warehouse, up to the release of its goods. The operation
 * finds the trip, by scanned code or by ID, refuses it unless it is in stock, and then picks a
 * handler from the actions table by ActionType. The handlers change the trip's own record in
 * place, so a later read through tripItem shows what they did. Refusals come back as objects with
 * an ErrorMessage, and a plain success as an empty object.
 */
import { stopStatus } from '../../../src/records/distribution.ts'
import { handOver, type CheckedTrip } from '../../../src/records/warehouse.ts'
import { findTrip, siteTrips, type Trip } from '../../data/distribution.ts'
import { followLoad } from '../../data/office-lines.ts'
import { isInStock, pickUpOf, stockLine, stockList, stockTrip, type HeldLine } from '../../data/stock-trips.ts'
import type { Operations, Request } from '../../tenant.ts'

interface CheckAction {
  ActionType: string
  MasterID: number
  Barcode?: string
  OrderID?: number
  ListOrderID?: number[]
  ReasonID?: number
  MasterItem?: CheckedTrip & { groupedProducts?: object[] }
}
type Asked = Request<{ action: CheckAction }>

const linesOf = ({ record }: Trip): HeldLine[] => record.ListGroupProduct
const tripItem = (trip: Trip) => ({ MasterItem: { ...stockTrip(trip), ListOPSGroup: linesOf(trip).map(stockLine) } })

const actions: Record<string, (trip: Trip, action: CheckAction) => object> = {
  getMaster: tripItem,
  recheckConfirmMasterSO: tripItem,
  /** Some customers cancel while their goods are being checked: these orders show it from here on. */
  startScan(trip) {
    // Scanning waits for the dock only where the pick-up stop has docks set up and DockStatusID is
    // still empty or zero. Without such a stop the scan goes on.
    const stop = pickUpOf(trip)
    if (stop?.IsStockHasSettingDock && !stop.DockStatusID)
      return { ErrorCode: 'DockNotCome', ErrorMessage: `Xe chưa vào <b>${stop.DockGet?.DockName}</b>.` }
    // A line that already has a ConfirmStatusID keeps it, so a repeated startScan doesn't
    // overwrite an earlier result.
    for (const line of linesOf(trip))
      if (line.ReasonCancelNote && !line.ConfirmStatusID) line.ConfirmStatusID = handOver.cancelled
    return {}
  },
  cancelPickup(trip, { OrderID }) {
    const { record } = trip
    // All lines of the order go at once. An unchanged length means that the order wasn't on the
    // trip.
    const remaining = record.ListGroupProduct.filter(line => line.OrderID !== OrderID)
    if (remaining.length === record.ListGroupProduct.length) return { ErrorMessage: 'Đơn hàng không còn trong chuyến.' }
    record.ListGroupProduct = remaining
    // It gets nothing but the trip, so the shortened list must be in place before this call.
    followLoad(trip)
    return {}
  },
  confirmMasterSO(trip, { ListOrderID = [], ReasonID, MasterItem }) {
    const stop = pickUpOf(trip)!
    // Where the driver confirms first, the goods that he has confirmed are released.
    if (MasterItem?.groupedProducts) {
      // The mere presence of groupedProducts chooses this branch, even when it is empty. Its
      // contents and ListOrderID are not read here.
      const confirmed = linesOf(trip).filter(line => line.ConfirmStatusID === handOver.byDriver)
      if (!confirmed.length) return { ErrorMessage: 'Tài xế chưa xác nhận hàng hóa.' }
      for (const line of confirmed) line.ConfirmStatusID = handOver.byDriver + 1
      stop.DriverConfirmPickStatusID = handOver.byDriver + 1
      return {}
    }
    // A truck that hasn't arrived can still be confirmed when a ReasonID is given.
    if (stop.DITOLocationStatusID !== stopStatus.arrived && !ReasonID)
      return {
        ErrorCode: 'ShippedStatusError',
        ErrorMessage: `Xe chưa đến <b>${stop.LocationName}</b>.`,
        ListID: [stop.ID],
      }
    // Order IDs that aren't on the trip are ignored, and an empty list confirms nothing.
    const named = linesOf(trip).filter(line => ListOrderID.includes(line.OrderID))
    for (const line of named) line.ConfirmStatusID = handOver.byWarehouse
    return {}
  },
}

/** The warehouse checks the orders of a trip, and hands them over to its driver, who finds them released. */
export const tripCheck: Operations = {
  Stock_List_Check_Master_PageLoadingFull: stockList(false),
  StockCheckMaster_Action(request: Asked) {
    const { action } = request.body
    const trip =
      action.ActionType === 'scanTripConfirm'
        ? siteTrips(request.tenant).find(({ record }) => record.Code === action.Barcode)
        : findTrip(request, action.MasterID)
    if (!trip || !isInStock(trip))
      return { ErrorCode: 'NotFoundMaster', ErrorMessage: 'Không tìm thấy chuyến đang chờ tại kho.' }
    // Types without a handler, scanTripConfirm among them, just read the trip.
    return (actions[action.ActionType] ?? tripItem)(trip, action)
  },
}
