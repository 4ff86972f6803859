import type { ServerDate } from './reply'

/** Status of the cash that a driver advances at a pick-up: due, declared by him, approved by the dispatcher. */
export const advanceStatus = { none: 0, due: 1, declared: 2, approved: 3 } as const

/** The cash that a driver has advanced at a pick-up, and what the office has said to it. */
export interface CODAdvance {
  /** Declared by the driver. */
  CODDriver?: number
  CreatedDate?: ServerDate
  ConfirmedBy?: string
  ConfirmedDate?: ServerDate
  CODPlan?: number
  CODOperator?: number
}

/** What one order owes at a stop, and what the driver has said about it. */
export interface OrderPayment {
  OrderID: number
  OrderCode?: string
  ProductName?: string
  LocationFromCode?: string
  LocationToCode?: string
  RoutePrice?: number
  /** Empty: the driver has not said yet; 1: not collected; 2: collected. */
  StatusOfOrderDirectPaymentID?: number | null
  DataCOD?: CollectedMoney | null
  TypeOfContractPaymentID?: number | null
}

/** What the driver has said of the money. `StatusID` has the numbers of `StatusOfOrderDirectPaymentID`. */
export interface CollectedMoney {
  StatusID?: number
  Price?: number
  Note?: string
}

/** Where customers transfer money to. */
export interface BankAccount {
  /** The picture of a QR code that their banks' apps read. */
  FilePath?: string
  AccountNumber?: string
  /** The bank. */
  AccountName?: string
  /** Who holds the account. */
  CompanyName?: string
}

/** What an order pays on delivery. */
export interface OrderCOD {
  OrderCode: string
  OrderTon?: number
  CODPrice?: number
  CODByDriver?: number
  StatusDetail?: string
  LocationToName?: string
  /** The cash as planned, as due for what was delivered, and as collected. */
  CODPlan?: number
  CODDelivery?: number
  CODActual?: number
  TypeOfContractPaymentID?: number
  TypeOfContractPaymentName?: string
}
