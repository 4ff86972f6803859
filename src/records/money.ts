import type { ServerDate } from './reply'

/** Cash that a driver advances at a pick-up: it is due, he has declared it, the dispatcher has approved it. */
export const advanceStatus = { none: 0, due: 1, declared: 2, approved: 3 } as const

/** What became of such an advance. */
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
  /** Empty: nothing has been said; 1: not collected; 2: collected. */
  StatusOfOrderDirectPaymentID?: number | null
  DataCOD?: CollectedMoney | null
  TypeOfContractPaymentID?: number | null
}

/** `StatusID` goes by the same numbers. */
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
  /** As planned, due by what was delivered, and collected. */
  CODPlan?: number
  CODDelivery?: number
  CODActual?: number
  TypeOfContractPaymentID?: number
  TypeOfContractPaymentName?: string
}
