/** A warehouse's part of the packaging-debt report of one day. */
export interface PackageDebitGroup {
  StockCodeName?: string | null
  ListDetail?: PackageDebitLine[]
}

/** The debt in one kind of packaging. Above 0 the distributor owes it, below 0 it is owed to the distributor. */
export interface PackageDebitLine {
  ProductCode: string
  QuantityInDebit: number
  TotalInBound: number
  TotalOutBound: number
  AdjustmentQuantity: number
  BeginningAdjust: number
  CumulativeAdjust: number
  CloseQuantityPC: number
}

/** Packaging that a carrier has on the road. */
export interface PackageTrackingRow {
  VendorCode: string
  ProductCode: string
  Quantity: number
  IsWarningLate?: boolean
  LocationFromCode: string
  LocationToCode: string
}

export interface CUSLocation {
  /** The debt report knows its warehouses by this number. */
  LocationID: number
  ID: number
  LocationCode: string
  LocationName: string
}

export interface CUSProduct {
  ID: number
  ProductCode: string
  ProductName: string
}

export interface VendorRow {
  ID: number
  CustomerCode: string
  CustomerName: string
}
