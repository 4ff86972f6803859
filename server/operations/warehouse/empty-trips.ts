/*
 * Serves the warehouse screen on which goods are put on a trip. Every action first looks the trip
 * up and stops with an error object when it is missing or no longer in stock. After that,
 * saveMaster hands the chosen lines to loadPart, getMaster reads back what the trip holds, and any
 * other action type searches the waiting orders by code. Goods lines leave in the same OrderLine
 * shape whether they come from the trip or from the waiting orders.
 */
import type { DITOGroupProduct } from '../../../src/records/goods-lines.ts'
import type { OrderLine } from '../../../src/records/warehouse.ts'
import { findTrip } from '../../data/distribution.ts'
import { loadPart } from '../../data/load-part.ts'
import { isInStock, stockList, stockTrip } from '../../data/stock-trips.ts'
import { waitingOrders } from '../../data/waiting-orders.ts'
import type { Operations, Request } from '../../tenant.ts'

interface FillAction {
  ActionType: string
  MasterID: number
  OrderCode?: string
  MasterItem?: { ListDetails: OrderLine[] }
}
type Asked = Request<{ action: FillAction }>

/**
 * The planned quantity fills both fields, so the editable one starts out equal to the plan.
 */
const orderLine = (line: DITOGroupProduct): OrderLine => ({
  ID: line.ID,
  OrderCode: line.OrderCode!,
  ProductName: line.ProductName,
  Unit: line.Unit,
  LocationToName: line.LocationToName,
  QuantityPlan: line.QuantityPlan!,
  QuantityPlanEdit: line.QuantityPlan!,
})

/** Trips that were set up without goods, and the orders that the warehouse puts on them. */
export const emptyTrips: Operations = {
  Stock_List_Master_PageLoadingFull: stockList(true),
  StockAddOrderIntoMaster_Action(request: Asked) {
    const { ActionType, MasterID, OrderCode, MasterItem } = request.body.action
    const trip = findTrip(request, MasterID)
    if (!trip || !isInStock(trip))
      return { ErrorCode: 'NotFoundMaster', ErrorMessage: 'Chuyến không còn nhận hàng tại kho.' }
    if (ActionType === 'saveMaster')
      return loadPart(request.tenant, trip, MasterItem?.ListDetails ?? [])
        ? {}
        : { ErrorMessage: 'Hàng hóa không còn đủ để thêm vào chuyến.' }
    if (ActionType === 'getMaster')
      return { MasterItem: { ...stockTrip(trip), ListDetails: trip.record.ListGroupProduct.map(orderLine) } }
    // The error depends on all lines of the order, before those without a quantity are dropped. An
    // order whose lines are all at zero gives an empty list, not an error.
    const lines = request.tenant.data(waitingOrders).filter(line => line.OrderCode === OrderCode)
    return lines.length
      ? { ListOPSGroupProduct: lines.filter(line => line.QuantityPlan).map(orderLine) }
      : { ErrorMessage: `Không tìm thấy đơn hàng <b>${OrderCode}</b>.` }
  },
}
