import type { ServerDate } from './reply'

/** A vehicle or a trailer that receipts are written for, and the office that its invoices name. */
export interface Asset {
  ID: number
  AssetCode: string
  TypeOfAssetCode?: string
  OfficeID?: number
  OfficePaymentName?: string
  OfficeTaxCode?: string
  OfficeAddress?: string
}

/** Status of a request to the fleet, as the driver sees it. */
export const fleetStatus = {
  new: 1,
  requestApproved: 2,
  requestCancelled: 3,
  approved: 4,
  toCorrect: 5,
  corrected: 6,
} as const

/**
 * A request to the fleet as its form edits it. All fields are sent back. What they mean depends on the kind of request.
 */
export interface FleetRequestReceipt extends Partial<ManagerReceipt> {
  /** Above 0 once the server has stored the request. */
  ID: number
  StatusID: number
  AssetID?: number
  /** The vehicle as it was chosen in the form. */
  itemAsset?: Asset
  Note1?: string
  Note5?: number | string | null
  /** The request has photos. */
  HasUploadPriceImage?: boolean | null
}

/** A request as the driver's list shows it. */
export interface FleetRequestRow {
  ID: number
  ReceiptCode: string
  TypeOfReceiptCode: string
  TypeOfReceiptName: string
  StatusID: number
  StatusName: string
  DateReceipt?: ServerDate
  RequestDate?: ServerDate
  ActualDate?: ServerDate
  AssetCode?: string
  ReasonName?: string
  Note1?: string
  /** Why the office has decided so. */
  ActionReason?: string
  ActionReasonNote?: string
  AmountRequested?: number | null
  Amount?: number | null
}

/** Status of a receipt, as the office sees it. */
export const RECEIPT_STATUS = {
  NEW: 839,
  APPROVED_REQUEST: 840,
  APPROVED: 843,
  UNAPPROVED_REQUEST: 841,
  COMPLETE: 842,
  RETURN: 801,
} as const

export const RECEIPT_ACTION_TYPES = {
  UNAPPROVE_REQUEST: 0,
  APPROVE_REQUEST: 1,
  APPROVE: 2,
  UNAPPROVE: 3,
  RETURN: 4,
  REMOVE: 5,
} as const

/** Kinds of receipts as the office numbers them. A repair of any of its three kinds may be an incurred one. */
export const receiptType = {
  plain: 166,
  repair: 168,
  repairCustom: 169,
  registry: 174,
  returnable: 900,
  insurance: 906,
}

/** A receipt that a manager decides about, with the fields that his lists show. */
export interface ManagerReceipt {
  ReceiptID: number
  ReceiptTypeID: number
  ReceiptStatusID: number
  ReceiptCode: string
  IsRepairCustom?: boolean
  TypeOfReceiptName?: string
  VehicleNo?: string
  DriverName?: string
  DateReceipt?: ServerDate
  Amount?: number | null
  Note?: string
}
