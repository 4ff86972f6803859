import type { ServerDate } from './reply'

/** Status of a fuel receipt, as the driver sees it. The numbers differ from those in `fleetStatus`. */
export const fuelStatus = {
  new: 1,
  /** The driver may fill up. */
  requestApproved: 2,
  cancelled: 3,
  toCorrect: 4,
  corrected: 5,
  approved: 6,
  filled: 7,
} as const

/** Fuel that a driver asks for, fills and is paid for. The receipt is sent back with all its fields. */
export interface FuelReceipt {
  /** Above 0 once the server has stored the receipt. */
  ID: number
  ReceiptCode?: string
  DateReceipt?: ServerDate
  StatusID?: number
  StatusName?: string
  SupplierID?: number
  SupplierName?: string
  SupplierLocationID?: number
  SupplierLocationName?: string
  MaterialID?: number
  MaterialName?: string
  /** The unit, after a quantity. */
  MaterialNote?: string
  VehicleID?: number
  VehicleCode?: string
  /** The quantity that is asked for; later, the quantity that is approved. */
  QuantityRequest?: number | null
  /** The quantity that was filled. */
  Quantity?: number | null
  /** The amount that is asked for; later, the amount that was paid. */
  Amount?: number | null
  KMEnd?: number | null
  MileEnd?: number | null
  /** A code that the driver learns at the station. */
  ConfirmCode?: string | null
  /** The same code as the driver has typed it. */
  confirmPassword?: string
  DateMaterial?: ServerDate
  IsFullFuel?: boolean
  InvoiceNo?: string
  InvoiceNote?: string
  DriverNote?: string
  /** Why the office wants the receipt changed, or has cancelled it. */
  RejectReasonName1?: string
  RejectReasonNote1?: string
  IsMobileInputFuelByAmount?: boolean
  IsConstraintInputMaterialReceiptCode?: boolean
}

/** A fuel receipt as lists show it. The amounts are for the salary. */
export interface FuelRow extends FuelReceipt {
  AmountRequested?: number | null
  AmountVAT?: number | null
}

export interface FuelStation {
  ID: number
  Name: string
  SupplierName?: string
  FullName?: string
  TypeOfSupplier?: string | null
  /** The fleet's own. */
  IsFleet?: boolean
}

/** A place of a station: a yard, a pump. */
export interface FuelPlace {
  LocationID: number
  LocationName: string
}

export interface Fuel {
  ID: number
  Name: string
  IsDisabled?: boolean | null
}

export interface FuelVehicle {
  ID: number
  VehicleCode: string
}

/** What the server says about a field of the form. */
export interface FuelFieldSetting {
  Code: string
  IsHide?: boolean | null
  IsConstraint?: boolean | null
  /** In the entry for the invoice number: the suppliers that give invoices. */
  SupplierIds?: number[] | null
}
