import type { DITOGroupProduct } from './goods-lines'
import type { ServerDate, ServerReply } from './reply'
import type { TripListRow } from './trip-list'

/** Trips and goods as the warehouse has them. */

/**
 * Who has confirmed that a goods line was handed over, `ConfirmStatusID`. Empty: nobody yet. Above `byDriver`: the
 * goods are on their way.
 */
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
  /** How much of the line leaves, where lines may leave in part. */
  QuantityExport?: number | null
  /** A date where lines may leave in part, a text elsewhere. */
  ManufactureDate?: ServerDate | Date
  ManufactureDateText?: string | null
  /** Where the goods stand in the warehouse. */
  ProductLocation?: string | null
  /** Above 0: the line is a package of this kind. */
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
  /** How much goes along, and how much can at the most. */
  QuantityPlan: number
  QuantityPlanEdit: number
  /** The line is chosen. */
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
