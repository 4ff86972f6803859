import type { CoLoadTarget, OperatingLeg, StationFee, TroubleItem } from './costs'
import type { DITOGroupProduct, GoodsColumn } from './goods-lines'
import type { LocationActionConfig } from './location-action'
import type { BankAccount, OrderCOD, OrderPayment } from './money'
import type { PostalBag, PostalHub, SingleBag } from './postal'
import type { ServerDate } from './reply'

/**
 * A delivery trip as the server knows it: its stops, its goods lines, and the switches that say what this trip shows
 * and asks for.
 */

/** Trip status. Every value from `completed` on counts as complete. */
export const tripStatus = { planned: 97, running: 98, completed: 99 } as const

/** Stop status. A stop of two steps goes from `arrived` to `left`; one with loading times goes through all. */
export const stopStatus = { cancelled: 221, planned: 222, arrived: 223, loading: 224, loaded: 225, left: 226 } as const

/** Stop kind, `LocationType`. */
export const stopKind = { stand: 1, pickUp: 2, delivery: 3, hub: 4 } as const

/** Planning type of a stop, `TypeOfTOLocationID`. At the last one tenant `quillbert` takes no photos. */
export const stopType = { startStand: 665, returnStand: 666, withoutPhotos: 332 } as const

/** What becomes of goods that were not delivered, `RedeliveryStatusID`: `toStock` is the stop that takes them back. */
export const redelivery = { failed: -4, toStock: -1, sameDay: 1 } as const

/** Status of a roll cage. */
export const cageStatus = { handedOver: 22 } as const

/** Which of the driver's trips a list asks for. */
export const listKind = { new: 1, accepted: 3, running: 4, completed: 5, runningOrCompleted: 6 } as const

// prettier-ignore
type TripSwitch =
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
  /** 1: the office has cancelled the trip. */
  StatusCanceledID?: number | null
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
  /** Cash that drivers have advanced at the trip's pick-ups. */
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
  /** Above 0: the server reads the photos of costs, and the kinds of cost in the list need a photo. */
  OCRTrouble_ValidateTypeID?: number | null
  OCRTrouble_ListGroupOfTroubleApplyID?: number[] | null
  ListLocation: DITOLocation[]
  ListGroupProduct: DITOGroupProduct[]
  ListGroupProductReturn?: DITOGroupProduct[]
  ListBD10?: PostalBag[] | null
  /** Lists of bags that other means of transport carry on, and the single bags in them. */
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
  /** See `stopType`. */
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
  /** See `redelivery`. */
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
  /** How much of that cash the dispatcher has approved. */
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
  /** See `cageStatus`. */
  StatusID?: number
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

/** A trip as the driver's lists show it. */
export interface DITOMasterRow extends Omit<DITOMaster, 'StatusOfDITOMasterID'> {
  OrderCode?: string
  OrderServiceName?: string
  StatusOfAssetTimeSheetID?: number
  StatusOfAssetTimeSheetName?: string
  ApiStatusID?: number
  KMGPS?: number
  IsPaused?: boolean
  /** The driver runs a trip: this one or another. */
  IsRunning?: boolean
  /** The trip that the driver runs. */
  IsMasterRunning?: boolean
  QuantityTotal?: number
  TonTotal?: number
  CBMTotal?: number
  TripCODPriceTotal?: number
  /** The cash that is due for what was delivered, and the cash that was collected. */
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
  NumOfLocationToSuccess?: number
  /** Photos of the trip as a whole. */
  NumOfImageTrip?: number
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
