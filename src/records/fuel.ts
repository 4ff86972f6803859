import type { ServerDate } from './reply'

/** How the driver sees a fuel receipt. Its numbers are not those of his requests to the fleet. */
export const fuelStatus = {
  new: 1,
  /** He may fill up. */
  requestApproved: 2,
  cancelled: 3,
  toCorrect: 4,
  corrected: 5,
  approved: 6,
  filled: 7,
} as const

/** What a driver asks for, fills and is paid for. It goes back whole. */
export interface FuelReceipt {
  /** Not above 0 until the server has it. */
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
  /** What is asked for, then what is approved. */
  QuantityRequest?: number | null
  /** What was filled. */
  Quantity?: number | null
  /** What is asked for, then what was paid. */
  Amount?: number | null
  KMEnd?: number | null
  MileEnd?: number | null
  /** The station knows it. */
  ConfirmCode?: string
  /** What the driver has typed for it. */
  confirmPassword?: string
  DateMaterial?: ServerDate
  IsFullFuel?: boolean
  InvoiceNo?: string
  InvoiceNote?: string
  DriverNote?: string
  /** Why the office wants it changed, or has cancelled it. */
  RejectReasonName1?: string
  RejectReasonNote1?: string
  IsMobileInputFuelByAmount?: boolean
  IsConstraintInputMaterialReceiptCode?: boolean
}

/** As lists show it. The amounts are for the salary. */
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
  /** The stations that give invoices, in the entry of their number. */
  SupplierIds?: number[] | null
}
