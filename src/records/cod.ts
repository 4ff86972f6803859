import type { StoredPhoto } from './files'
import type { ServerDate } from './reply'

/**
 * How far the cash of an order or a trip has come, by `StatusID`. Each screen shows these steps in words of its own.
 */
export const codStatus = {
  notAdvanced: 11,
  declared: 12,
  advanced: 22,
  notCollected: 30,
  collected: 33,
  handedOver: 44,
  cancelled: 45,
  sent: 55,
  completed: 66,
} as const

/** How a customer pays, by `TypeOfContractPaymentID`. */
export const paidIn = { cash: 760, nothing: 761, transfer: 762 } as const
/** The ways that everybody may choose. */
export const waysToPay = [
  { ID: paidIn.cash, Name: 'Tiền mặt' },
  { ID: paidIn.transfer, Name: 'Chuyển khoản' },
]
export const wayToPay = (id?: number | null) => waysToPay.find(({ ID }) => ID === id)?.Name

/** An order that is paid in cash to the driver. `ID` is the number of the cash record, `OrderID` that of the order. */
export interface CODOrder {
  ID: number
  OrderID: number
  OrderCode: string
  SOCode?: string | null
  StatusID: number
  TypeOfContractPaymentID?: number | null
  CODPlan?: number | null
  CODActual?: number | null
  ConfirmNote?: string | null
  /** The package that the cash belongs to, see `CODPackage`. */
  CODConfirmationID?: number | null
  ApprovedDate?: ServerDate
  LocationToName?: string | null
}

/** How far a package is, by `StatusID`. */
export const packageStatus = { created: 11, sent: 22, completed: 33 } as const

/** Collected cash that goes to the accountants in one piece. `ListDetail` holds no more than the first five orders. */
export interface CODPackage {
  ID: number
  Code: string
  StatusID: number
  TotalCOD?: number | null
  TotalOrder?: number | null
  CreatedBy?: string | null
  CreatedDate?: ServerDate
  ListDetail?: CODOrder[] | null
}

/** Cash that a driver has advanced for his trip, as the manager sees it. */
export interface MonitorCOD {
  ID: number
  StatusID: number
  DITOMasterCode?: string
  DriverName?: string
  /** How much the orders should bring. */
  CODPlan?: number | null
  /** Declared by the driver. */
  CODDriver?: number | null
  /** Counted by the office. */
  CODByOperator?: number | null
  /** What is left of `CODPlan`. */
  CODOperatorAdvance?: number | null
  AdvanceTypeID?: number
  CreatedDate?: ServerDate
  ListFile?: StoredPhoto[] | null
}

/** How much a driver may owe in all. */
export interface MonitorCODQuota {
  CODQuota?: number | null
  CODUsed?: number | null
  CODRemain?: number | null
}
