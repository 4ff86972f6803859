import type { CoLoadTarget, OperatingLeg, StationFee, TroubleItem } from './costs'
import type { LocationActionConfig } from './location-action'

/** A delivery trip as the server knows it: its stops, its goods lines, and the switches that say what this trip shows and asks for. */

/** Trip status. Every value from `completed` on counts as complete. */
export const tripStatus = { planned: 97, running: 98, completed: 99 } as const

/** Stop status. A stop of two steps goes from `arrived` to `left`; one with loading times goes through all. */
export const stopStatus = { cancelled: 221, planned: 222, arrived: 223, loading: 224, loaded: 225, left: 226 } as const

/** Stop kind, `LocationType`. */
export const stopKind = { stand: 1, pickUp: 2, delivery: 3, hub: 4 } as const

/** Goods-line status: both lower values are "not delivered". */
export const lineStatus = { waiting: 217, picked: 218, delivered: 219 } as const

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

/** Which of the driver's trips a list asks for. */
export const listKind = { new: 1, accepted: 3, running: 4, completed: 5 } as const

/** A date as the server sends it: ISO 8601 text. */
export type ServerDate = string | null

export type TripSwitch =
  // Start
  | 'IsMobileWarningStart' | 'IsMobileTruckLocationStart' | 'IsMobileTruckAllowDriverSortLocation_StartTrip' | 'IsMobileConstraintKM'
  // Position
  | 'IsMobileActionConstraintGPSRunning' | 'IsMobileTruckConstraintGPSMobileOnComingStock' | 'IsMobileTruckConstraintGPSMobileOnComingDelivery'
  | 'IsMobileTruckConstraintGPSMobileOnLeavingStock' | 'IsMobileTruckConstraintGPSMobileOnLeavingDelivery' | 'IsMobileTruckConstraintDistance' | 'IsMobileBackgroundGPS'
  | 'IsMobileAutoGEO' | 'IsMobileAutoLocation'
  // Arrival and departure guards
  | 'IsMobileTruckConstraintKMLeave' | 'IsMobileInspectionCheck' | 'IsMobileTruckConstraintDriverConfirmPick' | 'IsMobileTruckUsingBarcode'
  | 'IsMobilePODLeaveLocationStock' | 'IsMobileTruckUsingBarcodeToDelivery' | 'IsMobileTruckScanBarcodeBeforeLeaveLocationStock'
  | 'IsMobileTruckScanBarcodeBeforeLeaveLocationDelivery' | 'IsMobilePODLocationLeave' | 'IsMobileTruckDriverApplySerialManagement_WhenLocationCome'
  | 'IsTruckMonitorReasonDeliveryByDateComeAndLatestETA' | 'IsTruckMonitorReasonDeliveryByDateComeAndLatestDateDN' | 'IsMobileWarningScanMissing'
  | 'IsMobileWarningScanMissingBD10LeaveLocationDelivery' | 'IsMobileAllowUndoComeIn' | 'IsMobileTruckAllowCancelGroup'
  | 'IsMobileTruckAllowCancelGroupLocationDelivery'
  // End of trip and stand
  | 'IsMobileTruckEmpty' | 'IsMobileTruckEmptyAlwaysReturnToStand' | 'IsMobileTruckEmptyVendor' | 'IsMobileTruckEmptyVendorAlwaysReturnToStand'
  // Quantities
  | 'IsMobileTruckAllowChangeQuantity' | 'IsMobileTruckAllowChangeQuantityByOrder' | 'IsMobileTruckAllowChangeQuantityReceivedByOrder'
  | 'IsMobileTruckStockGetByDelivery' | 'IsMobileTruckStockGetByProductDelivery' | 'IsMobileTruckHideInputQuantityTransfer'
  | 'IsMobileTruckNotChangeQuantityGroupProductReturn' | 'IsMobileTruckNotChangeQuantityGroupProductBBGN' | 'IsMobileTruckChangeQuantityReturn'
  | 'IsMobileTruckRecordReasonGet' | 'IsMobileTruckRecordReasonDelivery' | 'IsMobileTruckAutoCreateOrderCantPickUp'
  | 'IsMobileTruckAllowOCRConfirmReceivedLocationTo' | 'IsMobileTruckAllowDriverToGetCombineProduct' | 'IsMobileOwner'
  | 'IsMobileOTPConfirmDeliver_AllowCreateActionRquest'
  // Goods display
  | 'IsMobileShowProduct' | 'IsMobileTruckShowProduct' | 'IsMobileShowColumnQuantityReturn' | 'IsMobileTruckHideReturnProduct'
  | 'IsMobileTruckRunningShowDetailByOrder_InLocationFrom' | 'IsMobileTruckRunningShowDetailByOrder_InLocationTo' | 'IsMobileTruckDisplayUserDefine3'
  | 'IsMobileTruckDisplayGroupNote1' | 'IsMobileTruckShowLocationFromZone'
  // Returns, redelivery, cancellation
  | 'IsMobileCancelDelivery' | 'IsMobileCancelGetByLocationTo' | 'IsMobileCancelDeliveryChooseStockReturn'
  | 'IsMobileCancelDeliveryConstraintApproved' | 'IsMobileTruckRedeliverConstraintApproved' | 'IsMobileTruckRecordRedeliverInfo'
  | 'IsMobileTruckAllowRepickup' | 'IsMobileTruckDisableGroupReturn' | 'IsMobileShowReturnOrder' | 'IsMobileTruckOrderReturnNotReturnStand'
  | 'IsMobileTruckOrderReturnNotEnterConfirmationCode' | 'IsSkipPOExpired'
  // Money
  | 'IsMobileTruckConfirmCODDelivery' | 'IsMobileTruckConfirmCODDeliveryPerOrder' | 'IsMobileTruckConfirmCODDeliveryAllowChangePaymentMethod'
  | 'IsMobileTruckConfirmCODDeliveryAllowChangeCustomerBanking' | 'IsMobileTruckAllowDriverToConfirmCODByLineItem'
  | 'IsMobileTruckShowTypeOfContractPayment' | 'IsMobilePaymentCollect'
  // Photos and documents
  | 'IsMobilePODByOrder' | 'IsMobilePODByOrderWithTypeOfPOD' | 'IsMobileConstraintPODImageLockedMaster'
  | 'IsMobileTruckNotAllowToUploadPODLocationPlan' | 'IsMobileTruckNotAllowToDeleteAllPODLocationCome'
  | 'IsMobileTruckNotAllowToDeletePODLocationLeave' | 'IsMobilePODReturnLocationLeave' | 'IsMobileTruckDisablePODImage'
  | 'IsMobileImageConstraintCamera' | 'IsMobileTruckAllowInputQrCode' | 'IsMobileShowLocationDefaultImage' | 'IsMobileTruckUseEPOD'
  // Postal scans
  | 'IsMobileTruckAllowScanBD10' | 'IsMobileTruckConstraintDistanceScanBD10'
  // Stop tools and display
  | 'IsMobileLocationAllowUpdate' | 'IsMobileWarningEstimateTime' | 'IsMobileTruckShowLocationEstimateTime' | 'IsMobileLocationRequestTime'
  | 'IsMobileEstimateTimeToCome' | 'IsMobileUsingCustomerContactInformation' | 'IsMobileUsingContactOrder' | 'IsMobileTruckDisableLocationAction'
  | 'IsMobileTruckDisableStation' | 'IsMobileTruckDisableTrouble' | 'IsMobilePrintBarcode'
  // Crew
  | 'IsMobileTruckAllowDriverToChangeSubDriver' | 'IsMobileTruckAllowDriverToChangeLoadingDriver'
  // Goods barcodes
  | 'IsMobileTruckAutoApplyOrder'
  // Running board
  | 'IsMobileConstraintGPSRunning' | 'IsMobileTruckAutoCheckStation' | 'IsMobileTruckAllowDropHub' | 'IsMobileTruckAllowDriverAddHubWhenTripRunning'
  | 'IsMobileShowDrivingLicence' | 'IsMobileShowAssetLicence' | 'IsMobileShowCustomerContract' | 'IsMobileTruckAllowDriverPauseTrip'
  | 'IsMobileTruckAllowDriverSortLocation_RunningTrip' | 'IsMobileTruckAllowDriverSortLocation_RunningTrip_WhenNotLeavingAllStock'
  | 'IsMobileConstraintNotAllowActionLocationWithStockSettingRegister' | 'IsMobileShowUserGuide' | 'IsMobileTruckShowLocationCode'
  | 'IsMobileShowDrivingDirections' | 'IsMobileTruckAllowScanBarcodeToFillInfo'
  // Costs on the road, goods that change vehicles
  | 'IsTroubleApproved' | 'IsMobileTruckDisableStationAction' | 'IsMobileContDisableStationAction' | 'IsMobileTruckAllowCoLoadMultiple'
  | 'IsMobileTruckAllowCoLoadByDelivery'

export interface DITOMaster extends Partial<Record<TripSwitch, boolean>> {
  ID: number
  Code: string
  StatusOfDITOMasterID: number
  VehicleID?: number
  VehicleCode?: string
  VehicleRegNo?: string
  /** The vehicle's code at the GPS service, for positions taken by a phone. */
  VehicleGPSCodeMobile?: string
  VehicleGPSCode?: string
  TypeOfVehicleID?: number
  /** Tonnes and metres, set against the limits of the stops. */
  VehicleBaseWeight?: number
  VehicleMaxHeight?: number
  IsBidding?: boolean
  IsBiddingTest?: boolean
  VendorShortName?: string
  TripApprovedBy?: string
  /** Cash that drivers have advanced at its pick-ups. */
  TripCODByOperatorPriceTotal?: number
  ApiCode?: string
  DriverName1?: string
  DriverTel1?: string
  DriverID2?: number
  DriverName2?: string
  SubDriverName1?: string
  SubDriverName2?: string
  SubDriverName3?: string
  SubDriverName4?: string
  CUSDriverID?: number
  CUSVehicleID?: number
  ETD?: ServerDate
  ETA?: ServerDate
  ATD?: ServerDate
  ATA?: ServerDate
  /** The dispatcher's note. */
  Note?: string
  /** The driver's notes: on the trip, and on the sub-drivers. */
  Note1?: string
  Note5?: string
  IsOpsNoteRead?: boolean
  KMStart?: number
  KMEnd?: number
  /** The driver already runs another trip. */
  HasRunning?: boolean
  IsMasterRepair?: boolean
  IsRental?: boolean
  IsVendorTrip?: boolean
  /** Stops at one address are not merged: goods lines name their stops. */
  IsNotMergeLocationTrip?: boolean
  IsPriorityForGateIn?: boolean
  TypeOfTransportModeID?: number
  /** Above 0: completing the trip cancels its open deliveries. */
  TypeOfTripID?: number
  /** Above 0: a transfer link to another trip is open. */
  ParentID?: number
  StatusID?: number
  MustConfirmMessageID?: number
  /** Markup. */
  MustConfirmMessage?: string
  IsMobileConstraintReadNotifyFromFleet?: boolean
  SYSCustomerID?: number
  SYSCustomerShortName?: string
  RentalCustomerID?: number
  PaymentConfig?: BankAccount | null
  ListTripSurvey?: TripSurvey[] | null
  CATRoutingName?: string
  UserGuideFile?: string
  TypeOfPrintTOMaster?: string
  IsCompletedMobile?: boolean
  HasDeliveryPODConfig?: boolean
  IsHasOrderDocument?: boolean
  IsMobileLoadingTime?: boolean
  ListMasterRefer?: CoLoadTarget[] | null
  ListTrouble?: TroubleItem[] | null
  ListStation?: StationFee[] | null
  ListRoute?: OperatingLeg[] | null
  /** Above 0: the server reads the photos of costs, and these kinds need one. */
  OCRTrouble_ValidateTypeID?: number | null
  OCRTrouble_ListGroupOfTroubleApplyID?: number[] | null
  ListLocation: DITOLocation[]
  ListGroupProduct: DITOGroupProduct[]
  ListGroupProductReturn?: DITOGroupProduct[]
  ListBD10?: PostalBag[] | null
  /** Lists that other means of transport carry on, and their bags. */
  ListBD10DPT?: PostalBag[] | null
  ListBD8DPT?: SingleBag[] | null
  ListLocationHub?: PostalHub[] | null
  ListMobileLocationActionConfig?: LocationActionConfig[]
  ListMobileLocationAllowUpdateTypeID?: number[]
  ListMobileLocationAllowUpdateSysTypeOfPartnerID?: number[]
  DitoGopInforFromSetting?: GoodsColumn[]
  DitoGopInforToSetting?: GoodsColumn[]
  QualityImage?: number
  /** Megabytes. */
  MaxImageSize?: number
  MaximumImagesCount?: number
  /** Kilometres. */
  GPSTruckKMCome?: number
  GPSTruckKMOut?: number
  /** Hours before a stop's estimated arrival at which its time starts to warn. */
  MobileWarningEstimateTime?: number
  MobileMaximumRedelivery?: number
  NumDayRedeliveryToStock?: number
  MobileTruckScanBD10ConstraintDistance?: number
  MobileTruckOrderReturnType?: number
  MobileTruckBarcodeRule?: number
  MobileTruckBarcodeField?: string
  /** 2: the stand is chosen at the last arrival; below or empty: at the last departure; above: never. */
  MobileTruckEmpty_TimeToShowPopupSelectStandID?: number
  MobileTruckEmptyVendor_TimeToShowPopupSelectStandID?: number
  /** A record, or its JSON text. */
  MobileTruckAllowScanBarcodeToFillInfo_FieldApply?: string | ScannedFields
}

/** The fields that a scanned code may fill. */
export interface ScannedFields {
  DriverNoteEnabled?: boolean
  DriverDeliveryOrPickupNoteInPointEnabled?: boolean
}

/** A stop of a trip. `ID` is sent as `OPSLocationID`, `LocationID` (the place) as `CATLocationID`. */
export interface DITOLocation {
  ID: number
  LocationID: number
  LocationCode?: string
  LocationName: string
  LocationAddress?: string
  LocationType: number
  /** The kind, on rows that come without `LocationType`. */
  TypeOfLocationID?: number
  /** 665 starting stand, 666 stand to return to. */
  TypeOfTOLocationID?: number
  TypeOfTOLocationName?: string
  SysTypeOfPartnerID?: number
  SortOrder: number
  /** The position in which the stop was reached; 0 or empty before. */
  SortOrderReal?: number
  IsStock?: boolean
  IsReturn?: boolean
  IsLocationHub?: boolean
  IsLocationDCReturn?: boolean
  IsLocationStockReturn?: boolean
  /** Goods go back to a stock here. */
  IsStockToReturn?: boolean
  IsInspectionStand?: boolean
  /** Result of the inspection: empty none, 1 failed, any other passed. */
  HubStatusID?: number
  MasterTimeslotName?: string
  ShipmentTypeName?: string
  DockGet?: { DockName?: string; ETD?: ServerDate; ETA?: ServerDate }

  DITOLocationStatusID: number
  IsMobileLoadingTime?: boolean
  /** 1 redelivery within the day, -1 stock to which postponed orders go back, -4 failed delivery. */
  RedeliveryStatusID?: number
  DateComeEstimate?: ServerDate
  DateLeaveEstimate?: ServerDate
  DateCome?: ServerDate
  LoadingStart?: ServerDate
  LoadingEnd?: ServerDate
  DateLeave?: ServerDate
  DateComeRequest?: ServerDate
  DateComeEstimateDriver?: ServerDate
  ETARequest?: ServerDate
  OrderETARequest?: ServerDate
  DateDN?: ServerDate
  DisableInOut?: boolean

  Lat?: number | null
  Lng?: number | null
  /** Metres; 0 leaves the arrival distance to the trip. */
  Radius?: number
  /** Kilometres, for arrivals and departures that the phone notices by itself. */
  KMCome?: number
  KMOut?: number
  IsSkipGPSComeConstraint?: boolean
  IsAllowUpdatePosition?: boolean
  LocationConfirmStatusID?: number
  KMLeave?: number

  /** Keys of what may be done here: "Redelivery", "CancelDelivery", … */
  ActionConfigs?: string[]
  ListActionReturnToHideID?: number[]
  IsMobileTruckConfirmCODDelivery?: boolean
  IsMobileTruckConstraintDirectPayment?: boolean
  IsMobileTruckConstraintDriverCheckSO?: boolean
  IsMobileTruckConstraintReturnOrderComfirm?: boolean
  ConfirmCode?: string
  /** The cash that the driver advances at a pick-up: see `advanceStatus`. */
  CODAdvanceStatusID?: number
  /** What has been approved of it. */
  CODByOperator?: number
  IsMobileTruckSurveyWhenConfirmCOD?: boolean
  IsMobileTruckHideInputQuantityReceived?: boolean
  IsMobileTruckShowLocationEstimateTime?: boolean
  IsConfirmStockProductRequired?: boolean
  IsConstraintSealCome?: boolean
  IsConstraintSealLeave?: boolean
  SealIn?: string
  IsQRCodeComeConstraint?: boolean
  TypeOfQRCodeConstraintID?: number
  IsShowScanQRCode?: boolean
  IsShowScanQRCodeOUT?: boolean
  IsStockHasSettingDock?: boolean
  IsAllowAddLocation?: boolean
  IsAllowToMergeSameDeliveryLocation?: boolean
  IsAllowRollCageReturn?: boolean
  IsDisableActionDeliveryFail?: boolean
  IsMissingSerial?: boolean
  IsMissingSerialKVW?: boolean
  HasDeliveryPODConfig?: boolean
  /** The papers that are to be photographed here, each by itself. */
  ListDeliveryPODConfig?: PaperType[] | null
  HasPODInfo?: boolean
  PODInfo?: string
  /** 1: delivery is confirmed with a one-time code. */
  OTPRun?: number

  IsPODUploaded?: boolean
  IsQuantityChanged?: boolean
  IsBDScanned?: boolean
  HasTrouble?: boolean
  IsDockRegisterCancel?: boolean
  DockStatusID?: number
  ScheduleRun?: number
  DriverConfirmPickStatusID?: number
  ConfirmStatusID?: number
  HasActiveActionRequestConfirmOTP?: boolean
  IsHasActiveActionRequest?: boolean
  EPODMessage?: string
  /** Cages to hand over here, and those taken back. */
  ListRollCage?: RollCage[] | null
  ListRollCageReturn?: RollCage[] | null
  ListCellPhone?: string[]
  ListPhone?: string[]
  ListContact?: { ContactName?: string; ContactTelNo?: string }[]
  ReceiveBy?: string
  ListPaymentDirect?: OrderPayment[] | null
  PaymentCollect?: number
  PaymentCollected?: number
  PaymentCollectNote?: string
  PaymentNote?: string
  OpsNote?: string
  DriverNote?: string
  UserDefine3?: string
  BoxInfo?: string
  LocationNote1?: string
  IsChangeLocation?: boolean
  IsWrongInfo?: boolean
  VesselName?: string
  DockFromName?: string
  DockToName?: string
  UnloadingEquipmentFromName?: string
  UnloadingEquipmentToName?: string
  /** Limits for vehicles: metres and tonnes; empty or 0 is none. */
  LocationVehicleMaxHeight?: number
  LocationGrossWeight?: number
  IsSkipSort?: boolean
  TotalQuantity?: number
  /** 3: a hub that was added during the run. */
  CreatedFrom?: number
}

/** A wheeled cage for goods. One that the server does not know yet has no `ID`. */
export interface RollCage {
  ID?: number
  Code: string
  /** From 22 on it has been handed over. */
  StatusID?: number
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

export interface TripSurvey {
  SurveyQuestion: string
  /** "true" or "false"; empty until it is answered. */
  IsChoose?: string | null
}

/** A kind of paper that a delivery is proved with. */
export interface PaperType {
  TypeOfPODID: number
  TypeOfPODName: string
  /** Its photo must show the trip's code. */
  IsCodeConfirm?: boolean
}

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

/** What a postal trip carries: a list of sealed bags (BD10), or a bag on a form of its own, which `PackageType` names. */
export interface PostalBag {
  /** Absent until the server has it. */
  ID?: number
  Code: string
  PackageType?: string | null
  /** 1 on board, 2 handed over, 3 on its way to another vehicle. */
  StatusID?: number
  SortOrder?: number
  /** The post offices that closed it and are to receive it: their codes, their places, and the stops where it was scanned. */
  LocationFromCode?: string
  LocationToCode?: string
  LocationFromID?: number
  LocationToID?: number
  ReferOPSLocationFromID?: number | null
  ReferOPSLocationToID?: number | null
  /** Bags, letters and parcels in them, and kilograms, real and converted. */
  QuantityPackage?: number | null
  Quantity?: number | null
  KG?: number | null
  KGExchange?: number | null
  /** One QR code of several: its place among them, and their number. */
  PackageSortOrder?: number
  PackageTotal?: number
  /** On a form of its own. `StaffCode` is the postman's. */
  StaffCode?: string
  MailTripType?: string
  MailTripNumber?: string
  ServiceCode?: string
  Year?: string

  // Where other means of transport carry it on
  IsReturn?: boolean
  /** How many of its bags have been scanned. */
  QuantityPackageScan?: number
}

/** A single bag (BD8) of a list that other means of transport carry on. */
export interface SingleBag {
  ID?: number
  Code: string
  /** The list's `ID`. */
  PackageID?: number
}

/** A post office whose bags are handled at another one, on the way out or back. */
export interface PostalHub {
  LocationParentID: number
  IsReturn?: boolean
  LocationHubCode: string
}

/** A trip as the driver's lists show it. */
export interface DITOMasterRow extends Omit<DITOMaster, 'StatusOfDITOMasterID'> {
  OrderCode?: string
  OrderServiceName?: string
  StatusOfAssetTimeSheetID?: number
  StatusOfAssetTimeSheetName?: string
  ApiStatusID?: number
  KMGPS?: number
  IsPaused?: boolean
  /** The driver runs a trip, this one or another. */
  IsRunning?: boolean
  /** The trip that the driver runs. */
  IsMasterRunning?: boolean
  QuantityTotal?: number
  TonTotal?: number
  CBMTotal?: number
  TripCODPriceTotal?: number
  /** Due by what was delivered, and collected. */
  TripCODPriceDelivery?: number
  TripCODPriceActual?: number
  IsMobileShowCODWithTypeOfContractPayment?: boolean
  QuantityTransfer?: number
  QuantityBBGN?: number
  QuantityDiff?: number
  OrderCount?: number
  OrderSuccessCount?: number
  OrderCancelDeliveryCount?: number
  OrderRedeliveryCount?: number
  OrderRedeliveryInDayCount?: number
  NumOfLocationTo?: number
  CODPriceTotal?: number
  TotalBox?: number
  VesselName?: string
  MasterCodeSync?: string
  StatusDITOMasterTroubleName?: string
  TotalTroubleCost?: number
  TotalTroubleApprovedCost?: number
  TotalStationPrice?: number
  TotalStationApprovedPrice?: number
  AllowRating?: boolean
  TypeOfContractPaymentName?: string
  IsShowPaymentBy?: boolean
  PaymentBy?: string
  IsMobileTruckTabNewHideGroupProductCode?: boolean
  IsMobileTruckAllowMasterFileCompletedTrip?: boolean
  IsMobileTruckAllowLocationPODFileCompletedTrip?: boolean
  IsMobileTruckShowCODByOrder?: boolean
  IsMobileTruckDisableReject?: boolean
  IsMobileTruckAutoStartOnAccept?: boolean
  IsMobileTruckAllowChangeDriverTel?: boolean
  IsMobileTruckAllowChangeDriverName?: boolean
  ListCOD?: OrderCOD[]
  ListConfigEditTripInfoByService?: { ServiceOfOrderID: number; FieldApplyIds?: number[] | null }[] | null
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
