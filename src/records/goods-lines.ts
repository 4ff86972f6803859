import type { ServerDate } from './reply'

/** Goods-line status: both lower values are "not delivered". */
export const lineStatus = { waiting: 217, picked: 218, delivered: 219 } as const

/**
 * Whether undelivered goods may stay on the vehicle, `StatusKeepInVehicleConfirmID`: the dispatcher is asked, or has
 * agreed.
 */
export const keptOnBoard = { asked: 1, agreed: 3 } as const

/** A goods line: one product of one order, from one place to another. */
export interface DITOGroupProduct {
  ID: number
  OrderID: number
  OrderCode?: string
  SOCode?: string
  CustomerID?: number
  CustomerShortName?: string
  /** The distributor who receives the goods. */
  PartnerID?: number
  PartnerName?: string
  PartnerCode?: string
  ProductID?: number
  ProductCode?: string
  ProductName?: string
  GroupOfProductID?: number
  GroupOfProductCode?: string
  GroupOfProductName?: string
  GroupLevelName4?: string
  PackingID?: number
  PackingName?: string
  Unit?: string
  /** The delivery note's number. */
  DNCode?: string
  InventoryZone?: string
  /** The places, as `LocationID` of the stops. */
  CATLocationFromID: number
  CATLocationToID: number
  LocationFromID?: number
  LocationFromCode?: string
  LocationFromName?: string
  LocationFromAddress?: string
  LocationToID?: number
  LocationToCode?: string
  LocationToName?: string
  LocationToAddress?: string
  ORDLocationToID?: number
  ORDLocationToName?: string
  ORDLocationToAddress?: string
  /** The stop (its `ID`) that the line is bound to. */
  OPSLocationID?: number | null
  ReferOPSLocationToID?: number
  ReferOPSLocationFromID?: number
  QuantityPlan?: number
  QuantityProduct?: number
  /** Taken on board. */
  QuantityTranfer?: number
  /** Delivered. */
  QuantityBBGN?: number
  QuantityReturn?: number
  /** More may be delivered than was carried. */
  IsOverTransfer?: boolean
  /** Why less was taken on board, or delivered, than there should have been. */
  ReasonGetID?: number
  ReasonGetNote?: string
  ReasonDeliveryID?: number
  ReasonDeliveryNote?: string
  /** For fuel, as taken on board and as delivered: the correction factor, and the litres at 15 degrees. */
  VCFTransfer?: number
  VCFBBGN?: number
  QuantityConfigTransfer?: number
  QuantityConfigBBGN?: number
  InvoiceNote?: string
  RON?: string
  ReimbursementPrice?: number
  /** The kind of a request about the line that the dispatcher has not answered yet. */
  TypeOfActionRequestID?: number
  /** The order's goods that go back have been photographed. */
  HasUploadPODReturn?: boolean
  Quantity?: number
  OpsQuantity?: number
  OpsQuantityTranfer?: number
  OpsQuantityBBGN?: number
  /** 42 and 43: weighed, in fractions; 44: counted in packages already. */
  TypeOfPackageID?: number
  /** On a parcel's label: the receiver's telephone, the sender and the receiver. */
  UserDefine2?: string
  UserDefine4?: string
  UserDefine33?: string
  /** The price of a tonne. */
  Price?: number
  Ton?: number
  CBM?: number
  DITOGroupProductStatusID: number
  IsCancelDelivery?: boolean
  /** 1: the delivery was put off, not given up. */
  CancelTypeID?: number
  /** Above 0: the goods are on their way back to the stock. */
  TypeOfDITOGroupProductReturnID?: number
  /** There is a photo of the order's papers. */
  HasUpload?: boolean
  IsRedelivery?: boolean
  ConfirmStatusID?: number
  /** See `keptOnBoard`. */
  StatusKeepInVehicleConfirmID?: number
  IsGroupReturn?: boolean
  IsCreateOrderReturn?: boolean
  OrderCodeReturn?: string
  IsNotAllowToRedeliveryToStock?: boolean
  /** The last day on which the order may be delivered, and how often the delivery has been put off. */
  DateRescheduleMax?: ServerDate
  RescheduleCount?: number
  /** The line that this one is sold with. */
  SaleParentID?: number

  // Fields of the order, for stops where orders are closed one by one
  /** True: `TypeOfPaymentID`, a row of `App_TypeOfPayment_List`, decides how the money is taken; 0 is none. */
  IsPOD?: boolean
  TypeOfPaymentID?: number | null
  TypeOfPaymentName?: string
  IsNotAllowChangePaymentMethod?: boolean
  /** Empties come back with the order. Until the driver has them they are planned (1) or have come from a hub (2). */
  IsPackageReturn?: boolean
  StatusPackageReturnID?: number | null
  /** The kind of request whose outcome applies to the order, and the status of its open request; 0 is none. */
  StatusActionID?: number | null
  StatusActionRequestID?: number | null
  /** What the dispatcher may be asked for: "Redelivery", "PartiallyCancel", … Absent: everything. */
  ActionConfigs?: string[] | null
  OrderNote?: string
  /** The driver's note on the order, and the kilograms that he has taken on board. */
  CustomOrderNote?: string
  CustomOrderKg?: number | null
  /** The order brings back something that was ordered before. */
  IsServiceOrderReturn?: boolean
  CellPhone1?: string
  CellPhone2?: string
  LocationFromIsHub?: boolean
  /** The stock that the goods go back to, as the server has it. */
  LocationReturnID?: number | null
  LocationReturnName?: string
  /** The order is itself one that takes goods back. */
  IsReturn?: boolean
  /** When the vehicle left the pick-up. */
  DateFromLeave?: ServerDate
  IsCloseToExpiredDate?: boolean
  /** The cash that is due for what was delivered; `CODEdited` where somebody has corrected it. */
  CODBBGN?: number
  /** The cash that is due for what was taken on board, and the cash as planned. */
  CODTransfer?: number
  CODPlan?: number
  IsDisabledEdit?: boolean
  IsCODEdited?: boolean
  CODEdited?: number

  /** The numbers of the fields that may still be corrected on a completed trip. Absent: all of them. */
  FieldApplyIds?: number[] | null
  CATLocationToName?: string
  /** The order, or its delivery point, has been corrected as often as is allowed. */
  IsEditExceedLimitByOrder?: boolean
  IsEditExceedLimitByLocationTo?: boolean
  /** Status of the last request for one more correction: see `requestStatus`. */
  StatusActionRequestEditExceedLimitByOrder?: number | null
  StatusActionRequestEditExceedLimitLocationTo?: number | null
  /** Promotional goods. */
  IsPOSM?: boolean
  RoutePrice?: number
  CODUnitPrice?: number
  /** Percent. */
  Tax?: number
  /** See `paidIn`. */
  TypeOfContractPaymentID?: number
  ServiceOfOrderID?: number
  ContractID?: number
  ORDGroupOfVehicleName?: string
  Contact?: { ContactName?: string; ContactTelNo?: string }
  LocationToContact?: string
  LocationToPhone?: string
  /** Scan state at pick-up and at delivery: 0 none asked for, 1 still to scan, 2 scanned. */
  ConstraintBarCodeStatusID?: number
  ConstraintBarCodeDeliveryStatusID?: number
  /** Notes of the line (`DitoGopNote1` to 5) and of the order line (`ORDGroupNote1` to 15). */
  [note: `DitoGopNote${number}` | `ORDGroupNote${number}`]: string | undefined
}

/** A column of the goods list that a tenant has set up. */
export interface GoodsColumn {
  STT: number
  Code: string
  Describe?: string
  Value?: string
}
