import type { FleetRequestReceipt } from './receipts'
import type { ServerDate } from './reply'

type Day = ServerDate | Date

/** A fee of a vehicle's inspection, and how long it covers. */
export interface RegistryCost {
  /** Tells the lines apart on the phone; it goes to the server with them. */
  LocalID?: string
  /** Above 0 once the server has stored the line. */
  ID?: number
  CostID: number
  CostName: string
  /** What the driver has asked for, in a request with one fee. */
  Amount?: number | null
  /** What has been paid. */
  Price?: number | null
  EffectiveDate?: Day
  ExpiredDate?: Day
  Note?: string | null
  /** Whom its invoice is written to. */
  InvoiceOfficeName?: string | null
  TaxCode?: string | null
  Address?: string | null
}

export interface RegistryReceipt extends FleetRequestReceipt {
  TypeOfPaymentReceiptID?: number | null
  /** When the inspection is due again, and what it has cost in the end. Some tenants ask for both. */
  EffectiveTo?: Day
  Price?: number | null
  ListCost?: RegistryCost[] | null
}

/** What a supplier has been paid for. */
export interface SupplierCost {
  CostID: number
  CostName: string
  Amount?: number | null
  Note?: string
}

/** A repair on the road by somebody else's garage. `Note1` is what was repaired, `Note` where. */
export interface IncurredRepair extends FleetRequestReceipt {
  IsCustom?: boolean
  ReasonID?: number | null
  SupplierID?: number | null
  InvoiceOfficeID?: number | null
  InvoiceNo?: string
  RequestDate?: Day
  ActualDate?: Day
  ListCost?: SupplierCost[] | null
}

/**
 * A device that a driver is to be handed. A "type" is the device itself here, its group what the user calls its type.
 */
export interface EquipmentLine {
  EquipmentTypeID: number
  EquipmentTypeName: string
  GroupOfEquipmentID: number
  GroupOfEquipmentName: string
  EquipmentStatusID: number | string
  EquipmentStatusName: string
  /** The serial number of the device that is replaced. */
  SerialNumber?: string
  Position?: string
  /** Kilometres at the beginning and now. */
  BaseValue?: number | null
  CurrentValue?: number | null
  StatusID?: number | null
}

export interface EquipmentRequest {
  ID: number
  ReceiptCode?: string
  DateReceipt?: ServerDate
  StatusID: number
  VehicleID?: number | null
  StockID?: number | null
  Note?: string
  ListDetail?: EquipmentLine[] | null
}
