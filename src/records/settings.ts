import type { DecisionField } from './dock'
import type { FuelFieldSetting } from './fuel'

/** The server's system settings, the answer of `App_SYSSettingSystem`. Each screen adds what it reads. */
export interface SysSetting {
  IsMobileShowUserGuide?: boolean
  UserGuideFile?: string
  UserGuideCustomerFile?: string
  IsMobileShowPolicyRegulation?: boolean
  PolicyRegulationFile?: string
  IsBindingUserAcceptTermAndCondition?: boolean
  IsConstraintAccecptUseDriverInfo?: boolean
  IsAllowViewContactInformation?: boolean
  /** Rules for a new password: on when true or above 0. */
  IsPasswordRequireDigit?: boolean | number
  IsPasswordRequireLowercase?: boolean | number
  IsPasswordRequireUppercase?: boolean | number
  IsPasswordRequireNonAlphanumeric?: boolean | number
  PasswordRequiredLength?: number
  MobileConstraintKM_ListObjectApplyID?: number[]
  // Photos
  /** 5 to 100, or 1 for the fixed size. */
  QualityImage?: number
  /** The same for the photos of a trip as a whole. */
  QualityImageTrip?: number
  MaximumImagesCount?: number
  IsMobileImageConstraintCamera?: boolean
  /** Photos of papers need the phone's position. */
  IsMobileActionConstraintGPSRunning?: boolean
  /** Megabytes. */
  MaxImageSize?: number
  IsMobileConstraintKM_AllowOCRToGetValueKm?: boolean
  IsMobileInputFuelAllowOCRToGetLitOfOil?: boolean

  // What a driver earns
  DriverFeeSetup?: { DisplayData?: { FieldCode: string; IsHidden?: boolean | null }[] | null } | null
  /** The driver's fuel is tracked by kind, from one fee period to the next. */
  IsMobileShowTrackingFuelByOwnerMaterialAudit?: boolean

  /** The server has the invoice of an order that its driver collects for. */
  IsORDGetFileExternal?: boolean

  // Requests to the fleet: the driver can look up whom the garage writes its invoice to.
  IsMobileShowVehicleOfficeInvoice_Repair?: boolean
  IsMobileShowVehicleOfficeInvoice_Insurance?: boolean
  IsMobileShowVehicleOfficeInvoice_Registry?: boolean
  /** The fees of a registration are entered line by line: with the request, and once it is approved. */
  IsMobileNewReceiptRegistryAllowInputCost?: boolean
  IsMobileReceiptRegistryAllowInputCost?: boolean
  ListSettingInfoFieldWhenCreateRegistrationRequest?: FieldEntry[] | string | null
  /** The fields of an incurred repair: the first list, or the second where that is empty. */
  CustomReceiptRepair_ListMobileSetupFieldsApply?: FieldEntry[] | string | null
  CustomReceiptRepair_ListMobileSetupFields?: FieldEntry[] | string | null

  // Fuel: the fields of a request, of its filling, and of both where they have no list of their own.
  ListFuelSettingsRequestCreate?: FuelFieldSetting[] | null
  ListFuelSettingsRequestApproved?: FuelFieldSetting[] | null
  ListFuelSettings?: FuelFieldSetting[] | null
  IsMobileHideFilterFuelRequestAndFuelHistory?: boolean
  /** Quantity and amount are both entered: when fuel is asked for, and when it is filled. */
  IsMobileReceiptAllowInputActualPriceAndActualQuantityBeforeApproveRequest?: boolean
  IsMobileReceiptAllowInputActualPriceAndActualQuantity?: boolean
  /** No more is filled than approved. */
  IsMobileReceiptMaterialConstraintQuantityLessThanOrEqualQuantityRequest?: boolean

  /** The tenant's own route service. */
  APICallOSM?: string

  /** A manager or customer who confirms less than was planned has to say why. */
  IsMobileTruckConfirmStockProductRequireReasonDelivery?: boolean
  // What a customer confirms at a stop: order by order; as it stands, without changing it; with what goes back, unless
  // that has an order of its own
  IsMobileTruckConfirmStockProductByOrder?: boolean
  IsMobileTruckConfirmStockProductSkipCustomerUpdateQuantity?: boolean
  IsMobileTruckConfirmStockProductTransferSkipCustomerUpdateQuantity?: boolean
  IsMobileContainerConfirmStockProductSkipCustomerUpdateQuantity?: boolean
  IsMobileTruckConfirmStockProductCustomerUpdateQuantityReturn?: boolean
  IsMobileTruckConfirmStockProductCustomerCreateOrderReturn?: boolean
  // The warehouse hands goods over: the driver confirms them first; a line may leave in part.
  IsMobileTruckConstraintDriverConfirmPick?: boolean
  MobileTruckUseEPOD_AllowSplitOpsGroup?: boolean

  /** Managers rate the trips that have been delivered. */
  IsMobileManagerRate?: boolean
  /** The steps of an order that customers see: 1 new, 2 scheduled, 3 moving, 4 finished. */
  ListMobileCustomerConfigOrderStatusFilterID?: number[]

  // A trip as its customers see it
  /** The totals of a trip: those of the orders, of what was carried, of what was received. */
  TripQuantitySetting?: { Code: string; STT?: number | null }[] | null
  /**
   * The fields that show for a trip's goods, how many stand side by side, and whether lines of one group are shown
   * together.
   */
  TripSettingShowInfor?: (GoodsField & { Field?: string | null; Describe?: string | null })[] | null
  MobileTruckCustomerShowProductInfoNumberColumnDisplay?: number
  IsMobileTruckCustomerShowProductInfoGroupByGroupProduct?: boolean
  /** Customers see the papers that the office has attached to the trip's orders. */
  IsMobileCustomerHasOrderDocument?: boolean
  /** The first lets the customer call the driver, besides the switchboard. The second hides the switchboard. */
  IsMobileCustomerAllowToCallDriver?: boolean
  IsMobileCustomerAllowToCallDriver_HideSysPhone?: boolean
  /**
   * The trips of an order can be rated; by several criteria; and with fewer stars than this only if all criteria are
   * rated.
   */
  IsMobileCustomerRate?: boolean
  IsMobileCustomerRateByMultipleReason?: boolean
  CustomerRating?: number
  /** For an order that has no trip yet its goods are shown. */
  IsMobileShowOrderDetailNotTrip?: boolean
  /** The customer's list names the orders of each trip. */
  IsMobileMONTruckAllowFilterOrderCode?: boolean

  // The delivery driver's trip lists
  MobileTruckTripFilterInterval_PrevDay?: number
  MobileTruckTripFilterInterval_NextDay?: number
  /** The lists that name products instead of their codes. */
  ListMobileTruckShowProductName?: { ViewCode: string }[]
  IsMobileTruckShowProductName?: boolean
  IsMobileTruckAllowEditInfoWhenTripCompleted?: boolean
  IsMobileTripLoadByCATDriver?: boolean
  /** Drivers only receive trips and register at docks. */
  IsMobileDistributionOnlyUsesMobileDriverReceiveTripAndRegister?: boolean
  IsMobileTruckShowLocationEstimateTime?: boolean
  IsMobileShowInfoTimeslotMasterLocation?: boolean
  IsMobileShowInfoShipmentTypeNameMasterLocation?: boolean
  IsMobileTruckIsShowDockInfo?: boolean
  IsMobileTruckShowOrderCodeInTabTripCompleted?: boolean
  IsMobileTruckShowOrderCodeInTabTripNew?: boolean
  IsMobileTruckShowLitre?: boolean
  IsMobileTruckUseEPOD?: boolean
  IsMobileAllowDriverRatingTripComplete?: boolean
  IsMobileTruckShowDataCODWhenTripCompleted?: boolean
  /**
   * A completed trip is corrected by delivery point, line by line or by product. Without these two it is corrected by
   * order.
   */
  IsMobileTruckStockGetByDelivery?: boolean
  IsMobileTruckStockGetByProductDelivery?: boolean
  IsMobileTruckAllowChangeQuantityByOrder?: boolean
  IsMobileTruckAllowChangeQuantityReceivedByOrder?: boolean
  /** How often a completed trip may be corrected without the dispatcher. */
  MobileTruckConfigEditTripInfoMaxEditTimes?: number
  /** On which lists trips are searched, and by what: see `trip-search.ts`. */
  MobileTruckShowSearchFilters_Config?: { ListPositionApplyID?: unknown; ListFieldApplyID?: unknown }

  // The container driver
  /** The driver may take free containers, and looks for them by their numbers. */
  IsMobileContAllowDriverCreateTrip?: boolean
  IsMobileBreakRomoocIsNormalTrip?: boolean
  IsMobileShowDrivingDirections?: boolean
  IsMobileContAllowKwfDriverAddHubToTripDelivery?: boolean
  /** Loading is timed: a stop has four steps. */
  IsMobileLoadingTime?: boolean
  /** Containers need their numbers before a trip starts, and before it ends. */
  IsContConstraintInputContainerNoWhenStartTrip?: boolean
  IsMobileContConstraintContainerNoEndTrip?: boolean
  /** The server reads the numbers of containers and seals from photos. */
  IsMobileAllowUploadContNumberOrSeal?: boolean
  /** Containers are put down one by one. */
  IsContainerAllowHewContByCont?: boolean
  /** Where the driver may name another depot: 1 taking an empty container, 2 returning one. */
  ListAllowDriverChangeDepotID?: number[]

  // Starting with the stops in an order of the driver's own
  IsMobileTruckEmptyVendorAlwaysReturnToStand?: boolean
  /** 3: the yard to return to is chosen before the start. */
  MobileTruckEmptyVendor_TimeToShowPopupSelectStandID?: number
  IsMobileTruckConstraintStationStart?: boolean

  // Costs on the road belong to a leg of the trip, or to a stop
  IsMobileTroubleByRoute?: boolean
  IsMobileTroubleByLocation?: boolean

  // The board of the running trip
  IsMobileTruckConstraintPODByLocationTo?: boolean
  IsTruckMonitorReasonDelivery?: boolean
  IsMobileTruckCheckToCompleteTrip?: boolean

  // The stop screen
  IsMobileTruckShowListOrder?: boolean
  /** Orders are shown with their lines, in place of the goods. */
  IsMobileTruckShowOrderGroup?: boolean
  IsMobileTruckShowOrderGroupContact?: boolean
  IsMobileTruckShowOrderGroupQuantity?: boolean
  IsMobileShowLocationToInfomation?: boolean
  IsMobileDriverChangeVehicle?: boolean
  IsMobileTruckConfirmStockProduct?: boolean
  IsMobileAllowsDriverViewRegisterLocation?: boolean
  IsMobileAllowsDriverViewRegisterInfor?: boolean
  /** The registration is filled in, and left to the driver. */
  IsMobileWhenButtonRegisterAutoFillInfoAndNotAutoRegister?: boolean
  /** The code of a dock also registers the vehicle there. */
  IsDockMobileTruckScanQRToAddAndIntoDock?: boolean
  IsMobileTruckAllowScanBD10?: boolean
  IsMobileTruckAllowCancelOrderConstraintCustomer?: boolean
  /** Goods that are delivered another day may stay on the vehicle. */
  IsMobileTruckAllowRedeliveryKeepInVehicle?: boolean
  /** How often an order may be put off; 0 is no limit. */
  MobileMaximumRedelivery?: number
  ListCustomerAllowCancelOrder?: { CustomerID: number }[]
  ValidationBarcodeLength?: number
  ValidationBarcodeToDeliveryLength?: number
  ValidationBarcodeContLength?: number
  ValidationBarcodeContToDeliveryLength?: number
  /** What is shown of the goods that are scanned, on delivery trips and on container trips. */
  ListSettingShowInforBarcode?: GoodsField[]
  ListSettingShowInforBarcodeCont?: GoodsField[]
  IsMobileConfirmationMessage?: boolean
  /** Markup. */
  MobileConfirmationMessageSetting?: {
    ConfirmationMessageLeaveLocationFrom?: string
    ConfirmationMessageLeaveLocationTo?: string
    ConfirmationMessageCustomerEPOD?: string
  }
  /** Who signs several documents is asked once for all of them. */
  MobileTruckUseEPOD_AllowSignMultiple?: boolean
  /** What is shown of a document to sign, row by row. */
  MobileTruckUseEPOD_ListSetupFieldApply?: { Code?: string; IsHide?: boolean | null }[] | null

  // Docks and gate
  /** The driver scans the code of the dock that he is called to: once he waits for it, or only when he may enter. */
  IsDockMobileTruckScanQRDock?: boolean
  IsDockMobileTruckScanQRDockStatusGateInOnly?: boolean
  /** The scales are compared with the papers, and a difference is approved before the vehicle leaves. */
  IsDockApplyCheckWeightDifferenceVehicleGateIn?: boolean
  SettingInfoCensorToleranceGateOut?: DecisionField[] | null
  /** Own drivers register by the plate (1) or by the trip (2). */
  SetUpTypeOfRegisterDock?: number[] | null
  /** Drivers from outside register only within so many metres of the warehouse. */
  IsDockConstraintGPSForVendorDriver?: boolean
  DockConstraintGPSForVendorDriverRadius?: number
  /** A registration says where the phone was. */
  IsDockNoteLatLngWhenDockRegister?: boolean
  /**
   * Drivers from outside may register on their own phones: by a code that leads to this public page, with a proof made
   * with the key.
   */
  AllowScanQrCodeForExternalRegistrationPublicLink?: boolean
  ScanQrCodeForExternalRegistrationPublicLink?: string
  ScanQrCodeForExternalRegistrationSecretKey?: string
  /** A dock is free only when its last vehicle has left the yard. */
  IsDockBusyUntilGateOut?: boolean
  /** The papers are photographed before a vehicle leaves the yard. */
  IsDockGateOutConstraintPOD?: boolean
}

/** What the server says about a field of a form. Its lists name the same things in several ways. */
export interface FieldEntry {
  Code?: string
  Field?: string
  ID?: number
  IsHide?: boolean | null
  IsHidden?: boolean | null
  IsConstraint?: boolean | null
  IsNonConstraint?: boolean | null
  /** The field is only there for these suppliers. */
  ListSupplierID?: number[] | null
}

/** A field of a goods line under a caption of the tenant's own; `STT` is its place. */
interface GoodsField {
  Code: string
  Name: string
  STT?: number | null
}
