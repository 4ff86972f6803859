/** A warehouse's part of the packaging-debt report of one day. */
export interface PackageDebitGroup {
  StockCodeName?: string | null
  ListDetail?: PackageDebitLine[]
}

/** Above 0 the distributor has to pay, below 0 the distributor gets. */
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

/** Rows of the lists that reports are narrowed by. */
export interface CUSLocation {
  /** A warehouse of the debt report is known by its place. */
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
