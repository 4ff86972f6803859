/*
 * Turns one list of operation names into both a compile-time type and a run-time table of request
 * targets. When the module loads, `url.DOD` is built by going through the list once: a name with
 * an entry in `elsewhere` takes that path, and the others get `api/Mobile/` in front of their
 * name. The paths in `DOD` carry neither a host nor a leading slash, while the GPS, tender and
 * chat addresses start from the values in `outside`. Since those values are read at load, the
 * finished table does not follow later changes of configuration.
 */
import { outside } from './addresses'

/** The tenant server's operations, by the role of the screens that call them. */
// prettier-ignore
const operations = [
  // General
  'App_GetAuthorization', 'App_ClearAuthorization', 'App_ChangePassword', 'App_GetDistance', 'App_ReadNotify', 'App_ConnectFCM',
  'App_SaveLoginHistory', 'App_SYSSettingSystem', 'App_GetCurrentTime', 'App_GroupTrouble_List', 'DriverDistribution_LocationInvoiceList',
  'DriverContainer_LocationInvoiceList', 'App_GroupTroubleRejectReason_List', 'App_GroupReason_List', 'App_GroupGetReason_List',
  'App_GroupDeliveryReason_List', 'App_GroupReDeliveryReason_List', 'App_GroupReturnDifference_List', 'App_ReasonConfirmPicked_List',
  'App_ReasonDeliveryLate_List', 'App_ReasonRatingTrip_List', 'App_ReasonDeliveryFailed_List', 'App_ReasonProductReturn_List',
  'App_ReasonUnApprovedDifferenceWeight_List', 'App_ReasonApprovedDifferenceWeight_List', 'CAT_Reason_TypeOfReasonGroupProductDelivery',
  'App_TypeOfPayment_List', 'App_ReasonCODEdited_List', 'App_StockReturnList', 'App_StandHub_List', 'App_Station_List', 'App_Romooc_List',
  'App_Romooc_Available_List', 'App_Romooc_Available2_List', 'App_UploadFile', 'App_UploadFiles', 'Mobile_ChangeDriverAvatar', 'App_Stand_List',
  'App_StandMooc_List', 'App_Customer_List', 'App_TransportMode_List', 'App_LocationStockTolveg_List', 'App_AreaLocation_List',
  'App_CUSPartner_List', 'App_CUSLocation_List', 'App_CUSProduct_List', 'App_CUSLocationByPartner_List', 'App_Province_List', 'App_District_List',
  'App_CUSLocationByPartner_Create', 'App_CATPartner_List', 'App_CATLocation_List', 'App_StationCheck_List', 'App_ProductReturn_List',
  'App_Stock_List', 'App_CustomerVehicleRental_List', 'App_Vehicle_List', 'App_VehicleRomooc_List', 'App_VehicleDefault_List', 'App_CusDriver_List',
  'App_Combobox_List', 'App_TemplateMaster_List', 'App_Schedule_List', 'App_GetVehicleDefault', 'Mobile_Driver_TrackingFuel',
  'Mobile_Driver_TrackingFuel_New', 'Mobile_Driver_ReceiptRegistryTypeOfCost_AllList', 'Mobile_Driver_AssetOffice_AllList',
  'App_ServiceOfOrder_List', 'Mobile_DriverRating_ReasonList', 'Mobile_DriverRating_List', 'Mobile_DriverRating_Save', 'App_OcrTripCode',
  'App_UploadFileContOrSeal', 'App_Vendor_List', 'App_CUSVehicle_List', 'App_Supplier_List', 'App_Material_List',
  'App_Material_SortByQuota_All_List', 'App_SupplierLocationBySupplierID', 'App_CUSWorkingTime_List', 'Vendor_Vehicle_Check', 'Vendor_Action',
  'Vendor_ListMaster',
  // Driver
  'Container_MasterList', 'Container_Item', 'Container_Action', 'Container_ActionAsync', 'ContainerDriver_StartTripBreakMooc',
  'Container_ListLocationStation', 'Container_TroubleFileList', 'Container_ActionTroubleFile', 'Container_ActionTroubleFiles', 'Container_ActionPOD',
  'Container_ListPOD', 'Container_ActionPODFile', 'Container_ActionPODFiles', 'Container_PODFileList', 'Container_ActionCOLocationFile',
  'Container_ActionCOLocationFiles', 'Container_COLocationFileList', 'Container_MasterFileList', 'Container_ActionMasterFile',
  'Container_ActionMasterFiles', 'Container_StationFileList', 'Container_ActionStationFile', 'Container_ActionStationFiles',
  'Container_GroupReturn_List', 'Container_MasterGroupList', 'Container_MasterGroupStockList', 'Container_MasterGroupChange',
  'Container_MasterGroupChangeLocation', 'Container_MasterOrderFileList_New', 'Container_ActionRequest_List', 'Manager_MasterContainerDuty_List',
  'Manager_MasterContainerDuty_Action', 'Manager_MasterContainerDuty_ListContainer', 'Manager_MasterContainerDuty_ActionFiles',
  'Manager_MasterContainerDuty_TotalMaster', 'Mobile_Container_ListLocationDepot', 'Mobile_Container_ListCarrier', 'Mobile_Container_EditLocation',
  'Distribution_MasterList', 'Distribution_TotalMaster', 'Distribution_GetOrderInfoByTrip', 'Distribution_GetDockInfo', 'Distribution_Item',
  'Distribution_Manager_Item', 'Distribution_Action', 'Distribution_CODAdvance_Item', 'Distribution_CODAdvance_FileList',
  'Distribution_CODAdvance_FileAction', 'Distribution_ActionRequest_Item', 'Distribution_DITOPackage_FileAction',
  'Distribution_DITOPackage_ListComboBoxServiceType', 'Distribution_TroubleFileList', 'Distribution_ActionTroubleFile',
  'Distribution_ActionTroubleFiles', 'Distribution_ActionPODFile', 'Distribution_ActionPODFiles', 'Distribution_PODFileList',
  'Distribution_PODFileByOrderList', 'Distribution_OPSDIPODFileByOrderList', 'Distribution_ActionPODPickupFile', 'Distribution_ActionPODPickupFiles',
  'Distribution_PODPickupFileList', 'Distribution_LocationFileList', 'Distribution_ActionQRcodeFiles', 'Distribution_QRcodeFileList',
  'Distribution_DICOD_FileList', 'Distribution_DICOD_FileAction', 'Distribution_MasterFileList', 'Distribution_MasterRentalFileList',
  'Distribution_ActionMasterFile', 'Distribution_ActionMasterFiles', 'Distribution_StationFileList', 'Distribution_ActionStationFile',
  'Distribution_ActionStationFiles', 'Distribution_GroupReturn_List', 'Distribution_LocationTemp', 'Distribution_LocationTemp_Action',
  'Distribution_LocationTemp_PODFileList', 'Distribution_LocationTempPODFile_Action', 'App_GroupLocationTempReason_List',
  'Distribution_GetRoutingLocationHub', 'Distribution_MasterOrderFileList', 'Distribution_OrderFileList', 'Distribution_ScanTripByApiCode',
  'AppMobile_FileList', 'App_GroupProductReturn_List', 'Distribution_DeliveryPODConfigList', 'Distribution_ActionRequest_List',
  'Distribution_AllTypeOfContractPayment', 'Distribution_DockRegisterStock_GetInfoGateCallingSlot',
  'Distribution_DockRegisterStock_ActionCancelByDriver', 'Schedule_Detail_Driver', 'KPI_Action', 'Mobile_Message_Driver',
  'Mobile_Message_Driver_File', 'Mobile_Driver_VehicleRental_List', 'Mobile_Driver_VehicleRental_Item', 'Mobile_Driver_VehicleRental_Action',
  'Mobile_Sale_VehicleRental_List', 'Mobile_Sale_VehicleRental_Item', 'Mobile_Sale_VehicleRental_Action', 'Mobile_Driver_PlanDinner_Item',
  'Mobile_Driver_PlanDinner_Action', 'Mobile_Driver_Fee', 'Mobile_Driver_DITOMasterSalary', 'Mobile_Driver_COTOMasterSalary', 'Mobile_Driver_List',
  'Distribution_Vehicle_List', 'Distribution_Vehicle_Action', 'Distribution_DriverCOD_ListOrder', 'Distribution_DriverCOD_Save',
  'Distribution_Driver_GetOrderPOD', 'Distribution_DriverCOD_Package_ListPackage', 'Distribution_DriverCOD_Package_Item',
  'Distribution_DriverCOD_Package_Save', 'Distribution_DriverCOD_Package_Delete', 'Distribution_DriverCOD_Package_Completed',
  'DistributionEPODDI_List', 'DistributionEPODDI_Action', 'DistributionEPODDI_EKYCCheck', 'DistributionEPODDI_SignCheck', 'MobileDriver_OCRAction',
  // Driver receipts
  'Mobile_Driver_ReceiptMaterial_List', 'Mobile_Driver_ReceiptMaterial_HistoryList', 'Mobile_Driver_ReceiptMaterial_Item',
  'Mobile_Driver_ReceiptMaterial_Action', 'App_FleetRequestType_List', 'Mobile_Driver_FleetRequest_List', 'Mobile_Driver_FleetRequest_Item',
  'Mobile_Driver_FleetRequest_Action', 'Mobile_Driver_FLMReceipt_FileList', 'Mobile_Driver_FLMReceipt_ActionFile',
  'Mobile_Driver_ReceiptExportSuggest_Item', 'Mobile_Driver_ReceiptExportSuggest_Action', 'ListEquipmentStatus', 'FLMAsset_List',
  'ALL_CATEquipmentType', 'ALL_CATGroupOfEquipment', 'Stock_List',
  // Manager
  'Manager_Item_Cont', 'Manager_Container_Action', 'Manager_Container_PODFileList', 'Manager_Container_DashBoard_Item',
  'Manager_List_Cont_PageLoadingFull', 'Manager_Container_MasterUpdateInfo_Action', 'Manager_Container_VendorList',
  'Manager_Container_TractorByVendorList', 'Manager_Container_RomoocByVendorList', 'Manager_Container_DriverByVendorList',
  'Manager_Container_StartTripCheck', 'Manager_Container_StartTrip', 'Manager_Container_Master_Action', 'Manager_Container_ReasonCompleteMasterList',
  'Manager_Container_AddContainer_ListData', 'Manager_Container_AddContainer_Action', 'Manager_Container_CreateOpsContainerLTL',
  'Manager_Distribution_DashBoard_Item', 'Manager_Distribution_DashBoard_Item_Change', 'Manager_Distribution_Action', 'Manager_Item_Distribution',
  'Manager_Distribution_PODFileList', 'Manager_List_Distribution_PageLoadingFull_Change', 'Manager_Distribution_DeliveryProductList',
  'Manager_Distribution_DeliveryProduct_Update', 'Manager_Distribution_FTLGroupOfVehicle_Check', 'Manager_Distribution_FTLGroupOfVehicle_Update',
  'Manager_Distribution_VendorOfVehicle_List', 'MONMonitorCOD_List', 'MONMonitorCOD_Get', 'MONMonitorCOD_Action', 'MONMonitor_ActionRequest_List',
  'MONMonitor_ActionRequest_Detail', 'MONMonitor_ActionRequest_Action', 'MONMonitor_ActionRequest_LocationReturn_Get',
  'Manager_Distribution_Vendor_List', 'Manager_Distribution_VehicleByVendor_List', 'Manager_Distribution_DriverByVendor_List',
  'Manager_Distribution_InfoAction', 'Manager_Distribution_LocationAction', 'Manager_Distribution_MasterAction',
  'Manager_Distribution_GroupOfProduct_DropHubData', 'Manager_Distribution_GroupOfProductReturn_DropHubData',
  'Manager_Distribution_GroupOfProduct_CheckLastOrderCOD', 'Manager_Distribution_GroupProductAction',
  'Manager_Distribution_GroupOfProduct_NotInList', 'Manager_Distribution_GroupOfProductReturn_ReasonData', 'Manager_OPSGroupProduct_ListPartner',
  'Manager_OPSGroupProduct_ListLocation', 'Manager_OPSGroupProduct_UpdateLocation', 'Manager_OPSGroupProduct_ListGroupOfProduct',
  'Manager_OPSGroupProduct_ListProduct', 'Mobile_ManagerReceipt_TypeOfReceipt_Get', 'Mobile_ManagerReceipt_List', 'Mobile_ManagerReceipt_Detail',
  'Mobile_ManagerReceipt_Action',
  // Stock
  'Stock_List_Master_PageLoadingFull', 'StockAddOrderIntoMaster_Action', 'Stock_List_Check_Master_PageLoadingFull', 'StockCheckMaster_Action',
  // Customer
  'Manager_Customer_DashBoard', 'Manager_Customer_DashBoard_Tranfer', 'Customer_List_Order', 'Customer_List_Order_Change',
  'Customer_List_Order_Master', 'Customer_Master_Item_Truck', 'Customer_Master_Item_Container', 'Customer_Container_PODFileList',
  'Customer_Truck_PODFileList', 'Customer_TOMaster_Action', 'Customer_List_Distribution', 'Customer_Item_Distribution',
  'Customer_Distribution_ListDistributor', 'Customer_Distribution_ListLocation', 'Customer_Distribution_ListGroupProduct',
  'Customer_Distribution_ListProductByGroupID', 'Customer_Distribution_GroupReturn_Action', 'Customer_Item_Distribution_PODFileList',
  'Customer_Master_Truck_ShowLocationQRCode', 'Customer_Distribution_DeliveryProduct_Update', 'Customer_Distribution_DeliveryProductList',
  'Customer_Distribution_StockProduct_Update', 'Customer_Distribution_StockProductList', 'Customer_Container_DeliveryProduct_Update',
  'Customer_Container_DeliveryProductList', 'Customer_Order_Master_Rating', 'Customer_TOMaster_Action_Rating', 'GetPackageDebits',
  'GetPackageTracking', 'AppCommonFilter_CUSLocation_List', 'AppCommonFilter_CUSLocationTo_List', 'AppCommonFilter_Vendor_List',
  'AppCommonFilter_CUSProduct_List',
  // Dock
  'CATTypeOfDock_List', 'SYSVarTypeOfDockHome_List', 'SYSVarTypeOfDockVendor_List', 'ALL_CATTypeOfCategory_Business', 'ALL_CATGroupOfVehicle',
  'DockScheduling_Register', 'DockScheduling_GetTripInfo', 'DockVehicleManage_PageLoadingFull', 'DockVehicleManage_Action',
  'DockVehicleManage_ActionCensor', 'DockVehicleManage_PODFileList', 'DockVehicleManagePODFile_Action', 'DockVehicleManage_WareHouseInfo',
  'DockVehicleManage_GetHistoryApproved', 'DockCustomer_List', 'DockPartnerSupplier_List', 'DockVendor_List', 'DockVendor_ListVehicle',
  'Distribution_DockRegister_List', 'Distribution_DockRegisterStatus_List', 'Distribution_DockRegisterStock_List', 'CATTypeOfGroupLoading_List',
  'DockScheduling_StockList', 'DockScheduling_GateListFollowStock', 'CUSGroupOfProduct_List', 'DockManagement_List', 'DockManagement_Action',
  'DockManagement_ActionFiles', 'DockScheduleOperation_DockRegister_ListVehicle', 'DockScheduleOperation_DockRegister_ListVehicleDetailDock',
  'DockScheduleOperation_DockRegister_ListVehicleManual', 'DockScheduleOperation_ListStock', 'DockScheduleOperation_ListDock',
  'DockScheduleOperation_ListDockChange', 'DockScheduleOperation_Action', 'DockScheduleOperation_ActionFiles',
  'DockVehicleManage_DockRegister_ListStock', 'DockVehicleManage_ListCUSProductDifference',
  // Forwarder
  'FWDORDServiceDocument_TroubleData', 'FWDOrderServiceDocument_GetTaskList', 'FWDOrderServiceDocument_GetTaskDetail',
  'FWDOrderServiceDocument_Action', 'Forwarder_OrderServiceDocument_FileList', 'Forwarder_OrderServiceDocument_FileAction',
  'FWDOrderServiceDocument_TroubleFileList', 'FWDOrderServiceDocument_ActionTroubleFile',
  // Assembling
  'Assembling_Get', 'Assembling_Action', 'Assembling_OrderFileList',
  // GPS check
  'Manager_List_VehicleGPSCheck', 'CheckGPS_ManageVehicle_PageLoadingFull', 'CheckGPS_ManageVehicle_Action', 'CheckGPS_ManageVehicle_PODFileList',
  'CheckGPS_ManageDriver_PageLoadingFull', 'CheckGPS_ManageDriver_Action', 'CheckGPS_ManageDriver_PODFileList',
  // Trip check
  'Manager_VehicleTripCheck_List', 'Manager_VehicleTripCheck_Item',
  // Postal trip tracking
  'Manager_List_Distribution_Oraxel_Trips', 'Manager_List_Distribution_Oraxel_GetItem',
  // Notification
  'Mobile_Driver_NotiCheck', 'Mobile_Driver_Read',
  // Terms
  'SYSTermCondition_User_CheckAccept', 'SYSTermCondition_User_Accept', 'SYSTermCondition_ContactContentAndTermsConditions',
  'Mobile_TermCondition_CheckAcceptUseDriverInfo', 'Mobile_TermCondition_AcceptUseDriverInfo',
] as const

/**
 * The union of the literal names in the list. It depends on the list's `as const`: without it the
 * type would widen to `string`, and a misspelled key would pass in `elsewhere`, in `url.DOD` and
 * in the handlers of server/tenant.ts. Adding a name to the list is enough to give it a path, so
 * `App_UploadFile` becomes `api/Mobile/App_UploadFile`, while `Container_Action` is found in
 * `elsewhere` and becomes `api/Mobile/Container_Action_Change`. Renaming an entry therefore also
 * changes the path requested, unless `elsewhere` holds the old path under the new name.
 */
export type Operation = (typeof operations)[number]

/** The paths of the operations that do not lie at "api/Mobile/" plus their name. */
// prettier-ignore
const elsewhere: Partial<Record<Operation, string>> = {
  CAT_Reason_TypeOfReasonGroupProductDelivery: 'api/cat/CAT_Reason_TypeOfReasonGroupProductDelivery',
  App_StockReturnList: 'api/Mobile/Distribution_ActionRequest_StockReturnList',
  Container_Action: 'api/Mobile/Container_Action_Change',
  Forwarder_OrderServiceDocument_FileList: 'api/Mobile/FWDOrderServiceDocument_FileList',
  Forwarder_OrderServiceDocument_FileAction: 'api/Mobile/FWDOrderServiceDocument_FileAction',
  SYSTermCondition_User_CheckAccept: 'api/SYS/SYSTermCondition_User_CheckAccept',
  SYSTermCondition_User_Accept: 'api/SYS/SYSTermCondition_User_Accept',
  SYSTermCondition_ContactContentAndTermsConditions: 'api/SYS/SYSTermCondition_ContactContentAndTermsConditions',
}

/**
 * Shared by the live and the test address of the tender service, so both change together. It
 * begins with a slash because it is appended to a base that has none at its end: the default
 * `/dev/tender` gives `/dev/tender/v1/tracking/vehicle/location`, and a configured base that ended
 * with a slash would give two in a row. The chat service works the other way round: its base ends
 * with the slash, and its paths start without one.
 */
const tracking = '/v1/tracking/vehicle/location'

/** Where each request goes: paths on the tenant server by operation, addresses of the outside services by purpose. */
// prettier-ignore
export const url = {
  DOD: Object.fromEntries(operations.map(name => [name, elsewhere[name] ?? `api/Mobile/${name}`])) as Record<Operation, string>,
  GPS: {
    _token: outside.gpsToken,
    SaveListPositionByCode: `${outside.gps}/v1/gps?t=${outside.gpsToken}`,
    SaveListPositionCheckingByCode: `${outside.gps}/v1/gps/newest-position?t=${outside.gpsToken}&heading=false`,
    SendGPSPingFailed: `${outside.gps}/v1/gps/mobile/gps-off`,
    SaveListPositionByBidding: outside.tender + tracking,
    SaveListPositionByBiddingTest: outside.tenderTest + tracking,
  },
  Report: { Register: '/auth/register' },
  Weavy: {
    Endpoint: outside.chat,
    APIKey: outside.chatKey,
    Conversations: 'api/conversations',
    Users: 'api/users',
    Apps: 'api/apps',
  },
} as const
