import type { DITOGroupProduct } from './goods-lines'
import type { ServerDate, ServerReply } from './reply'
import type { TripListRow } from './trip-list'

/** Trips and goods as those in the warehouse have them. */

/** How far a goods line has been handed over, `ConfirmStatusID`. Nothing: not yet; above `byDriver` it is on its way. */
export const handOver = { cancelled: -1, byWarehouse: 1, byDriver: 2 } as const

/** Whether a goods line may leave, `DeliveryConfirmedStatusID`. */
export const dispatch = { open: 0, confirmed: 1 } as const

/** A goods line of a trip that is checked before it leaves. */
export interface StockLine extends Pick<
  DITOGroupProduct,
  | 'ID'
  | 'OrderID'
  | 'OrderCode'
  | 'ProductCode'
  | 'ProductName'
  | 'Unit'
  | 'QuantityPlan'
  | 'Quantity'
  | 'IsCancelDelivery'
> {
  ConfirmStatusID?: number | null
  /** Why customer service has cancelled its order. */
  ReasonCancelNote?: string | null

  DeliveryConfirmedStatusID?: number | null
  /** Where lines may leave in part: how much of it does. */
  QuantityExport?: number | null
  /** A date where lines may leave in part, a text elsewhere. */
  ManufactureDate?: ServerDate | Date
  ManufactureDateText?: string | null
  /** Where it stands in the warehouse. */
  ProductLocation?: string | null
  /** The kind of package; above 0 it is one. */
  TypeOfProductID?: number | null
}

type StockTripRow = Pick<TripListRow, 'ID' | 'Code' | 'VehicleRegNo' | 'DriverName1' | 'ETD'>

/** A trip whose goods are handed over to its driver. */
export interface CheckedTrip extends StockTripRow {
  ListOPSGroup?: StockLine[] | null
}

/** The goods of an order for one delivery point, as they are put on a trip. */
export interface OrderLine {
  ID: number
  OrderCode: string
  ProductName?: string
  Unit?: string
  LocationToID?: number
  LocationToName?: string
  /** How much of it goes along, and how much may. */
  QuantityPlan: number
  QuantityPlanEdit: number
  /** Chosen. */
  IsCheckGroupProduct?: boolean
}

/** A trip that orders are put on. */
export interface FilledTrip extends StockTripRow {
  ListDetails?: OrderLine[] | null
}

export interface StockReply<Trip = { ID: number }> extends ServerReply {
  MasterItem?: Trip | null
  ListOPSGroupProduct?: OrderLine[] | null
}
