import type { COTOLocation } from './container'
import type { DITOLocation } from './distribution'
import type { ServerDate } from './reply'

/** What a driver earns. All sums are the server's: nothing is added up on the phone. */

/** A month as it is paid. */
export interface FeePeriod {
  /** "01/2025 (26/12 - 25/01)" */
  Text: string
  ValueInt: number
}

/** What a driver gets for some days: the answer of `Mobile_Driver_Fee`. */
export interface DriverFee {
  /** The tenant's own name for the pay. */
  ViewName?: string | null
  /** Drivers are paid by fee periods, not by days of their choice. */
  IsFilterBySchedule?: boolean
  TotalFee?: number | null
  FeeByTrips?: FeeRow[] | null
  /** Only the first row of each of these two lists counts. */
  FeeByReceiptRepairs?: ReceiptFeeRow[] | null
  FeeByReceiptMaterials?: ReceiptFeeRow[] | null
  /** Whether there are container trips, and delivery trips. */
  IsHaveCOTOMasterData?: boolean
  IsHaveDITOMasterData?: boolean
}

export interface FeeRow {
  FeeName: string
  ApprovedFee?: number | null
  UnapprovedFee?: number | null
  /** The part that nobody has decided about yet. */
  PendingFee?: number | null
}

export interface ReceiptFeeRow extends FeeRow {
  TotalPendingReceipt?: number | null
}

/** A completed trip with its pay. */
export interface SalaryTrip {
  ID: number
  Code: string
  ETD?: ServerDate
  VehicleRegNo?: string | null
  SalaryDriverMaster?: number | null
  /** Toll fees. */
  SalaryStationMaster?: number | null
  /** Extra costs: approved, and not yet. */
  SalaryTroubleMaster?: number | null
  PendingTroubleMaster?: number | null
}

export interface DeliverySalaryTrip extends SalaryTrip {
  OrderServiceName?: string | null
  ListLocation?: DITOLocation[] | null
}

export interface ContainerSalaryTrip extends SalaryTrip {
  RomoocRegNo?: string | null
  IsBreakRomooc?: boolean
  IsContainerDown?: boolean
  IsContainerSwap?: boolean
  Is2Container?: boolean
  IsContainerBorrowEmpty?: boolean
  ListLocation?: COTOLocation[] | null
}

/** Litres that the quota allows, and those of receipts. */
export interface FuelQuota {
  QuantityByQuota?: number | null
  QuantityByReceipt?: number | null
}

/** One fuel over a fee period: left from before, allowed, received, and left at the end. */
export interface FuelBalance {
  MaterialName?: string | null
  QuantityRemain?: number | null
  QuantityTOMaster?: number | null
  QuantityReceipt?: number | null
  QuantityTotal?: number | null
}

/** How a driver has answered orders this month. */
export interface DriverKPI {
  TotalAccept?: number | null
  TotalReject?: number | null
  /** Orders that he refused after he had accepted them. */
  TotalReject_Accepted?: number | null
}
