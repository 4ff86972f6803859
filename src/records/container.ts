import type { ServerDate } from './reply'
import type { StationFee, TroubleItem } from './costs'

/**
 * A container trip as the server knows it: tractor, trailer, containers, and the stops between depots, ports and
 * customers.
 */

/** Trip status, `StatusOfCOTOMasterID`. Every value from `completed` on counts as complete. */
export const tripStatus = { planned: 110, running: 111, completed: 112 } as const

/** Stop status, `COTOLocationStatusID`. A stop without loading times goes from `arrived` to `left`. */
export const stopStatus = { planned: 294, arrived: 295, loading: 296, loaded: 297, left: 298 } as const

/** Stop kind, `isCheck`: what the vehicle does there. */
export const stopKind = {
  none: 0,
  pickUp: 1,
  delivery: 2,
  trailer: 3,
  stand: 4,
  takeEmpty: 5,
  returnEmpty: 6,
  other: 7,
} as const

/**
 * Planning type of a stop, `TypeOfTOLocationID`. Those from `hubFirst` to `hubLast` are points that the driver has
 * added.
 */
export const stopType = {
  startStand: 665,
  tractorStand: 666,
  trailerPickUp: 667,
  trailerStand: 668,
  pickUp: 669,
  delivery: 670,
  emptyWithPhotos: 673,
  returnEmpty: 674,
  inspection: 678,
  otherTractorStand: 729,
  hubFirst: 730,
  hubLast: 736,
  trailerBreak: 736,
} as const

/** What goes to a stand, `TypeOfStandID`. Steps that name no stand say `tractor`. */
export const standFor = { trailer: 1, tractor: 2, both: 3 } as const

type ContainerTripSwitch =
  // Position
  | 'IsMobileBackgroundGPS'
  | 'IsMobileConstraintGPSRunning'
  | 'IsMobileContConstraintDistance'
  | 'IsMobileAutoGEO'
  // Odometer
  | 'IsMobileConstraintKM'
  | 'IsMobileContConstraintTakePictureKMStartTrip'
  | 'IsMobileContConstraintTakePictureKMEndTrip'
  // Guards of a stop
  | 'IsMobilePODLocationLeave'
  | 'IsMobileContEmpty'
  | 'IsMobileContNotAllowToRejectBreakMooc'
  | 'IsMobileInspectionCheck'
  | 'IsMobileContDeliveryConfirm'
  | 'IsMobileContAllowChangeSeaPortToWhenWrongPlan'
  // Crew
  | 'IsMobileContAllowDriverToChangeSubDriver'
  | 'IsMobileContAllowDriverToChangeLoadingDriver'
  // Quantities
  | 'IsTruckNotTonBBGN'
  | 'IsMobileContTotalJoinMultipleStock'
  | 'IsLCLConstraintTransfer'
  | 'IsLCLConstraintBBGN'
  | 'IsShowReceivedInvoiceNumber'
  | 'IsShowDeliveredInvoiceNumber'
  | 'IsMobileOwner'
  | 'IsMobileContShowGroupReturn'
  // What the containers' cards show
  | 'IsMobileContShowProductInfo'
  | 'IsMobileContShowListOrder'
  | 'IsMobileContShowOrderDetailGroupByOrder'
  | 'IsMobileContShowLocationPickUpAtLocationFrom'
  | 'IsMobileContShowSeaportDestinationHub'
  | 'IsMobileContNotAllowInputContainerInfo'
  // Photos and documents
  | 'IsMobileContAllowLocationEmptyPODFile'
  | 'IsMobileContPODByOrder'
  | 'IsMobileContPODByOrderWithContainerAndOrder'
  | 'IsMobileContPODByOrderWithTypeOfPOD'
  | 'IsMobileImageConstraintCamera'
  | 'IsMobileConstraintPODImageLockedMaster'
  // Goods barcodes
  | 'IsNotMergeLocationTrip'
  | 'IsMobileContUsingBarcode'
  | 'IsMobileContUsingBarcodeToDelivery'
  | 'IsMobileContScanBarcodeBeforeLeaveLocationStock'
  | 'IsMobileContScanBarcodeBeforeLeaveLocationDelivery'
  | 'IsMobileContAutoApplyOrder'
  | 'IsMobileTruckAutoApplyOrder'
  | 'IsMobileContAllowCancelGroup'
  | 'IsMobileContAllowCancelGroupLocationDelivery'
  | 'IsMobileTruckAllowCancelGroup'
  | 'IsMobileTruckAllowCancelGroupLocationDelivery'
  // Display
  | 'IsMobileLocationAllowUpdate'
  | 'IsMobileContainerDisableStation'
  | 'IsMobileContainerDisableTrouble'
  | 'IsMobileTripLoadByCATDriver'
  | 'IsMobileLoadingTime'
  // Tools of the running trip
  | 'IsMobileContAllowToChangeRomooc'
  | 'IsMobileContAllowToStop'
  | 'IsHasOrderDocument'
  | 'IsMobileShowDrivingLicence'
  | 'IsMobileShowAssetLicence'
  | 'IsMobileShowCustomerContract'

/** What lists and boards both know of a trip. */
interface ContainerTripHead {
  ID: number
  Code: string
  VehicleID?: number
  VehicleRegNo?: string
  /** The trailer. Empty or 1: none has been entered yet. */
  RomoocID?: number | null
  RomoocRegNo?: string
  VendorOfVehicleID?: number
  VendorShortName?: string
  DriverID2?: number
  DriverName1?: string
  DriverName2?: string
  ETD?: ServerDate
  IsMasterRepair?: boolean
}

export interface COTOMaster extends ContainerTripHead, Partial<Record<ContainerTripSwitch, boolean>> {
  StatusOfCOTOMasterID: number
  VehicleCode?: string
  /** The tractor's code at the GPS service, for positions taken by a phone. Without it no trip starts. */
  VehicleGPSCodeMobile?: string
  /** 1: the trailer is still to be entered, whatever `RomoocID` says. */
  TenderedRomoocID?: number | null
  ListAssignRomoocID?: number[] | null
  IsBidding?: boolean
  IsBiddingTest?: boolean
  /** The loading driver. */
  SubDriverName2?: string
  CUSDriverID?: number
  CUSVehicleID?: number
  CUSRomoocID?: number
  KMStart?: number | null
  KMEnd?: number | null
  /** The dispatcher's note, and the driver's. */
  Note?: string
  Note1?: string
  /** Layouts of the delivery document and of the trip's. */
  PrintOrder?: string
  TypeOfPrintTOMaster?: string
  /** Kilometres: no arrival from farther off, no departure from nearer. */
  GPSContainerKMCome?: number
  GPSContainerKMOut?: number
  QualityImage?: number
  /** Megabytes. */
  MaxImageSize?: number
  MaximumImagesCount?: number
  MobileContAllowLocationEmptyPODFile_NumOfFiles?: number
  MobileContBarcodeRule?: number
  MobileContBarcodeField?: string
  MobileTruckBarcodeRule?: number
  MobileTruckBarcodeField?: string
  ListMobileLocationAllowUpdateTypeID?: number[] | null
  ListMobileLocationAllowUpdateSysTypeOfPartnerID?: number[] | null
  /**
   * Whether the running trip may change its trailer: true for a free one, false for one from a list of its own, absent
   * for neither.
   */
  IsRunningMaster1?: boolean | null
  /** The fleet has sent a message that the driver has to read first. */
  IsMobileConstraintReadNotifyFromFleet?: boolean
  ListLocation: COTOLocation[]
  ListContainer: COTOContainer[]
  ListGroupProduct: COTOGroupProduct[]
  ListTrouble?: TroubleItem[] | null
  ListStation?: StationFee[] | null
  IsTroubleApproved?: boolean
  /** Above 0: the server reads the photos of costs, and the kinds of cost in the list need a photo. */
  OCRTrouble_ValidateTypeID?: number | null
  OCRTrouble_ListGroupOfTroubleApplyID?: number[] | null
}

/** A stop of a trip. `ID` is sent as `OPSLocationID`, `LocationID` (the place) as `CATLocationID`. */
export interface COTOLocation {
  ID: number
  LocationID: number
  LocationCode?: string
  LocationName: string
  LocationAddress?: string
  SysTypeOfPartnerID?: number | null
  TypeOfTOLocationID?: number
  TypeOfTOLocationName?: string
  isCheck: number
  COTOLocationStatusID: number
  ETD?: ServerDate
  DateComeEstimate?: ServerDate
  DateCome?: ServerDate
  GateIn?: ServerDate
  LoadingStart?: ServerDate
  LoadingEnd?: ServerDate
  DateLeave?: ServerDate
  DateReturnEmpty?: ServerDate
  /**
   * Deadlines: of the port or of the empty container's return, and for taking the container. `WarningLevel`, 0 to 3,
   * says how near they are.
   */
  CutOffTime?: ServerDate
  DateDelivery?: ServerDate
  WarningLevel?: number
  Lat?: number | null
  Lng?: number | null
  KMCome?: number
  KMOut?: number

  /** Loading start and end are recorded. */
  IsMobileLoadingTime?: boolean
  /** Five steps: gate, warehouse, unloading, loading, gate. */
  IsMobileTime?: boolean
  IsQRCodeComeConstraint?: boolean
  IsShowScanQRCode?: boolean
  IsShowScanQRCodeOUT?: boolean
  /** The trailer is left here, or containers are put down. */
  IsBreakRomooc?: boolean
  IsHewDown?: boolean
  ListContainerBreakHew?: { OPSContainerID: number; ContainerNo?: string }[] | null
  IsInspectionStand?: boolean
  /** Result of the inspection: empty none, 1 failed, 2 passed. */
  HubStatusID?: number | null
  IsUpdateDeliveryStatus?: boolean
  /** The port of delivery: empty not confirmed, 1 another than planned, 2 as planned. */
  DeliveryStatusID?: number | null
  IsLocationAddHub?: boolean
  IsGroupProduct?: boolean
  IsGroupProductLoad?: boolean
  IsGroupProductUnLoad?: boolean
  IsConfirmStockProductRequired?: boolean
  /** 2: the warehouse has confirmed the goods. */
  ConfirmStatusID?: number | null
  IsMobileContConstraintContainerNoLeaveDepotExport?: boolean
  IsSkipPOD?: boolean
  IsPODUploaded?: boolean
  NumOfPODUploaded?: number
  HasDeliveryPODConfig?: boolean
  ListDeliveryPODConfig?: { TypeOfPODID: number; TypeOfPODName?: string }[] | null
  IsStock?: boolean
  ConfirmCode?: string
  AllowAddHub?: boolean
  AllowRemoveHub?: boolean
  AllowAddStand?: boolean
  AllowRemoveStand?: boolean
  IsLocationReturnRomooc?: boolean
  IsUnloadLoad?: boolean
  /** Keys of what may be done here: "ReturnSameOrder", … */
  ActionConfigs?: string[] | null
  ReceiveBy?: string
  CellPhone?: string
  /** Markup. */
  OrderNote?: string
  DriverNote?: string
}

export interface COTOContainer {
  /** Sent as `OPSContainerID`. */
  ID: number
  ContainerNo?: string
  SealNo1?: string
  SealNo2?: string
  SealNo3?: string
  PackingName?: string
  Ton?: number
  Bill?: string
  Booking?: string
  /** The voyage, and its vessel. */
  VesselMasterCode?: string
  VesselMasterName?: string
  ContainerNote3?: string
  SeaportDestination?: string
  SeaportHub?: string
  OrderCode?: string
  /** 26: known by its bill, not by its booking. */
  OrderTypeOfServiceID?: number
  OrderTypeOfServiceName?: string
  CustomerID?: number
  CustomerName?: string
  /** The shipping line. */
  CUSPartnerID?: number
  SYSServiceOfOrderID?: number
  ContractID?: number
  /**
   * Places, as `LocationID` of the stops: goods from and to, and the depots that the container comes from and goes back
   * to.
   */
  LocationFromID?: number
  LocationToID?: number
  LocationDepotID?: number
  LocationDepotReturnID?: number
  /** The driver is not asked for the container's number. */
  IsContFloor?: boolean
  /** The container is shown at every stop, not only at its own places. */
  IsContSwapped?: boolean
  /** The trailer is free once this container is done with. */
  IsRomoocRelease?: boolean
  /** The container has been left behind already. */
  IsBreakMoocOrHewDown?: boolean
}

/** A goods line: what a container, or a part of it, carries from one place to another. */
export interface COTOGroupProduct {
  ID: number
  OPSContainerID: number
  OrderID: number
  OrderCode?: string
  CustomerName?: string
  ProductID?: number
  ProductCode?: string
  ProductName?: string
  GroupProductCode?: string
  Unit?: string
  ProductTempMin?: number | null
  LocationFromID: number
  LocationToID: number
  /** Where present, these count instead of `LocationFromID` and `LocationToID`. */
  CATLocationFromID?: number | null
  CATLocationToID?: number | null
  /** The stops that the line is tied to, on trips with `IsNotMergeLocationTrip`. */
  ReferOPSLocationFromID?: number
  ReferOPSLocationToID?: number
  QuantityPlan?: number
  /** Received, and delivered. */
  QuantityTranfer?: number
  QuantityBBGN?: number
  Ton?: number
  TonTransfer?: number
  TonBBGN?: number
  Note?: string
  ReceivedInvoiceNumber?: string
  DeliveredInvoiceNumber?: string
  IsOverTransfer?: boolean
  Bill?: string
  VesselMasterName?: string
  LocationToName?: string
  InventoryZone?: string
  HasUpload?: boolean
  QuantityReturn?: number
  StatusActionRequestID?: number | null
  /** Scan state at pick-up and at delivery: 0 none asked for, 1 still to scan, 2 scanned. */
  ConstraintBarCodeStatusID?: number
  ConstraintBarCodeDeliveryStatusID?: number
}

/**
 * What a row offers beside a trip of the driver's own: the container of a refused trip, or one on a trailer that was
 * left.
 */
export const freeContainer = { refused: 1, dropped: 2 } as const

/** A trip as the driver's lists show it. */
export interface ContainerMasterRow extends ContainerTripHead {
  /** See `freeContainer`; any other value is a trip. */
  TypeOfTripID?: number
  /** The kind of trip under which the row is counted: "Swap & Hạ cont". */
  TripType?: string
  /** 1: the trip before it is not finished; 2: it can start. */
  StartStatusID?: number
  StartStatusName?: string
  /** The trip that the driver runs. */
  IsMasterRunning?: boolean
  IsRunning?: boolean
  IsBreakRomooc?: boolean
  IsContainerDown?: boolean
  IsContainerSwap?: boolean
  Is2Container?: boolean
  IsContainerBorrowEmpty?: boolean
  StatusOfCOTOMasterName?: string
  StatusOfAssetTimeSheetID?: number | null
  StatusOfAssetTimeSheetName?: string
  StatusOfCOContainerName?: string
  IsHasOrderDocument?: boolean
  KMGPS?: number
  CustomerName?: string
  ProductName?: string
  GroupProductCode?: string
  ContainerNote3?: string
  MasterCodeSync?: string
  QuantityTransfer?: number
  QuantityBBGN?: number
  QuantityDiff?: number
  AllowRating?: boolean
  StatusCOTOMasterTroubleName?: string
  TotalTroubleCost?: number
  TotalTroubleApprovedCost?: number
  TotalStationPrice?: number
  TotalStationApprovedPrice?: number
  IsMobileContDisableReject?: boolean
  IsMobileContQuickStart?: boolean
  IsMobileContainerDisableTrouble?: boolean
  IsMobileContainerDisableStation?: boolean
  IsMobileContAllowMasterFileCompletedTrip?: boolean
  IsMobileContAllowLocationPODFileCompletedTrip?: boolean
  IsMobileConstraintPODImageLockedMaster?: boolean
  ListLocation: COTOLocation[]
  ListContainer: COTOContainer[]
}

/**
 * A yard duty: containers at one place that the driver watches over for a while. `ID` is its container trip, `MasterID`
 * the duty itself.
 */
export interface DutyOrder {
  ID: number
  MasterID: number
  MasterCode: string
  DriverID?: number
  DriverEmail?: string
  LocationID?: number
  LocationCode?: string
  LocationAddress?: string
  ETD?: ServerDate
  ETA?: ServerDate
  ATD?: ServerDate
  ATA?: ServerDate
  MasterNote1?: string
  ContainerNo?: string
  ListContainer?: DutyContainer[] | null
  IsMasterRunning?: boolean
  QualityImage?: number
  MaxImageSize?: number
  IsMobileContainerDisableStation?: boolean
  IsMobileContainerDisableTrouble?: boolean
}

export interface DutyContainer {
  ID: number
  OPSContainerID: number
  ContainerNo?: string
  PackingName?: string
  DutyNote?: string | null
  /** The address of its photo. */
  FilePath?: string | null
}
