import type { ServerDate } from './reply'

/** Goods-line status: both lower values are "not delivered". */
export const lineStatus = { waiting: 217, picked: 218, delivered: 219 } as const

/** Whether goods that were not delivered stay on the vehicle, `StatusKeepInVehicleConfirmID`: the dispatcher is asked, or has agreed. */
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
  /** Fuel as taken on board and as delivered: its correction factor, and the litres at 15 degrees. */
  VCFTransfer?: number
  VCFBBGN?: number
  QuantityConfigTransfer?: number
  QuantityConfigBBGN?: number
  InvoiceNote?: string
  RON?: string
  ReimbursementPrice?: number
  /** The kind of a request about the line that the dispatcher has not answered yet. */
  TypeOfActionRequestID?: number
  /** The goods of its order that go back have been photographed. */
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
  /** By the tonne. */
  Price?: number
  Ton?: number
  CBM?: number
  DITOGroupProductStatusID: number
  IsCancelDelivery?: boolean
  /** 1: its delivery was put off, not given up. */
  CancelTypeID?: number
  /** Above 0: it is on its way back to the stock. */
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
  /** The last day on which its order may be delivered, and how often that has been put off. */
  DateRescheduleMax?: ServerDate
  RescheduleCount?: number
  /** The line that this one is sold with. */
  SaleParentID?: number

  // What its order says of itself, where orders are closed one by one
  /** With it the way to pay, a row of `App_TypeOfPayment_List`, decides how the money is taken; 0 is none. */
  IsPOD?: boolean
  TypeOfPaymentID?: number | null
  TypeOfPaymentName?: string
  IsNotAllowChangePaymentMethod?: boolean
  /** Empties come back with it. They are planned (1) or have come from a hub (2), until the driver has them. */
  IsPackageReturn?: boolean
  StatusPackageReturnID?: number | null
  /** The kind of request whose outcome applies to it, and how the one that is open stands; 0 is none. */
  StatusActionID?: number | null
  StatusActionRequestID?: number | null
  /** What the dispatcher may be asked about it: "Redelivery", "PartiallyCancel", … All, where nothing is said. */
  ActionConfigs?: string[] | null
  OrderNote?: string
  /** The driver's note on its order, and the kilograms of it that he has taken on board. */
  CustomOrderNote?: string
  CustomOrderKg?: number | null
  /** It brings back something that was ordered before. */
  IsServiceOrderReturn?: boolean
  CellPhone1?: string
  CellPhone2?: string
  LocationFromIsHub?: boolean
  /** Where it goes back to, as the server has it. */
  LocationReturnID?: number | null
  LocationReturnName?: string
  /** Its order takes goods back itself. */
  IsReturn?: boolean
  /** When its pick-up was left. */
  DateFromLeave?: ServerDate
  IsCloseToExpiredDate?: boolean
  /** What is to be collected by what was delivered, and where that was put right. */
  CODBBGN?: number
  /** The same by what was taken on board, and as planned. */
  CODTransfer?: number
  CODPlan?: number
  IsDisabledEdit?: boolean
  IsCODEdited?: boolean
  CODEdited?: number

  /** What may still be put right of it on a completed trip, by the numbers of the fields; all, where nothing is said. */
  FieldApplyIds?: number[] | null
  CATLocationToName?: string
  /** Its order, or its place, has been put right as often as it may. */
  IsEditExceedLimitByOrder?: boolean
  IsEditExceedLimitByLocationTo?: boolean
  /** How the last request to do so once more stands: see `requestStatus`. */
  StatusActionRequestEditExceedLimitByOrder?: number | null
  StatusActionRequestEditExceedLimitLocationTo?: number | null
  /** Promotional goods. */
  IsPOSM?: boolean
  RoutePrice?: number
  CODUnitPrice?: number
  /** Percent. */
  Tax?: number
  /** 760: cash. */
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
