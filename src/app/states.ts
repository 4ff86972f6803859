/*
 * Describes the app's screen states as plain data, with their addresses, titles, bars, tabs and
 * footers, and derives from that data the types that check callers. The table is written as
 * literals that are checked against the record type without being widened to it, so the compiler
 * can still read the state names and the `:name` parts of the addresses. Those literals yield the
 * allowed names and the parameters of a given state. Run-time code reads the same object under a
 * wider type. Nothing here opens a screen: the few functions stored in the entries just turn the
 * parameters they receive into an answer.
 */
import type { TextKey } from './texts'

/** The parameters of a screen. Values arrive as text ("true", "12"); those that were left out are absent. */
export type Params = Record<string, string | undefined>

/** Which buttons stand on the left of the navigation bar. "bare" is a bar without any, "none" is no bar at all. */
type Bar = 'menu' | 'back' | 'both' | 'bare' | 'none'

/**
 * A plain string is the title text itself, as in 'Lệnh mới', while an object points to a text by
 * its key, as in { key: 'Navbar_Notice' }. Code that shows a title has to tell the two forms apart
 * first, for example with typeof, because an object put straight into a text would not give the
 * wording. The key is checked against TextKey, so a misspelt one fails to compile, whereas a plain
 * string is accepted whatever it says. States and tabs both use this type:
 * customer_truck_master_detail has a key for its own title and for both of its tabs.
 */
export type Title = string | { key: TextKey }

/**
 * Says what fills one spot on the display. The same shape serves a state itself, a tab and a
 * footer, so the fields mean the same in all three. A screen name alone need not identify a use:
 * container_new and container_accept both name 'container-list-data-component' and differ by
 * comType, 'container_new' against 'container_accept'. Keep the pair together when copying or
 * moving an entry. Both fields are typed as plain strings, so the compiler accepts any spelling,
 * and a renamed screen or variant has to be changed by hand in every entry that mentions it, tabs,
 * footers and `inner` lists included.
 */
export interface Place {
  screen: string
  /** Selects the variant of a screen that several states share. */
  comType?: string
  /**
   * Set in the three list_ran states and left out elsewhere, so a screen that reads it must cope
   * with undefined. It separates uses that are otherwise equal: 'distribution-list-data-component'
   * with comType 'distribution_ran' stands in a tab of list_ran with 'ALL' and in list_ran_di with
   * 'DI', and the container list does the same with 'ALL' and 'CO'. Dropping the field would make
   * those entries describe the same place. It is also distinct from comType, which happens to hold
   * 'DI' or 'CO' in other states, such as distribution_pod_image; a value in one field does not
   * set the other.
   */
  driverType?: 'ALL' | 'DI' | 'CO'
}

/**
 * One entry of the table. The fields of Place are optional here because a state may leave its
 * content to `tabs`, as container_detail does, or have just a footer, as
 * 'dock-vehicle-manage-footer' does, so readers must expect `screen` to be undefined. `address` is
 * the one required field, and its type demands a leading slash: '/main' compiles, 'main' does not.
 * The compiler does not compare addresses with one another, so look for overlaps when adding one:
 * pod_image_with_type and cont_pod_image_with_type both start with '/pod-image-with-type/' and are
 * told apart by having three parameters against four.
 */
export interface StateRecord extends Partial<Place> {
  address: `/${string}`
  /** Absent: the screen sets it. */
  title?: Title
  /** Absent: "back". */
  bar?: Bar | ((params: Params) => Bar)
  /** The screen is kept, and shows as it was left when the user goes back to it. */
  cached?: true
  /** Opens also when a signed-in user enters its address in the running app: no button leads there. */
  opensByAddress?: true
  /** The name of a further parameter, which is not part of `address`. */
  extra?: string
  /**
   * A tab must name its own screen and title, since it uses Place in full and not the partial form
   * that the state gets. In this table the states that have tabs leave out a screen of their own,
   * so the tabs are their whole content. The state's title stays separate from those of the tabs:
   * container_status is 'Chuyến đang chạy' and its three tabs carry their own labels. A tab cannot
   * hold a footer, which belongs to the state as a whole. Two states may share a tab screen:
   * 'container-map-component' gets comType 'containerroute' in container_detail and
   * 'containerrouterun' in container_status.
   */
  tabs?: (Place & { title: Title })[]
  /**
   * The key under which the phone keeps the state's next tab. A screen behind the tabs writes it there, as
   * `prevTabIndex`.
   */
  tabsName?: string
  /**
   * A footer is a place of its own, so its comType is set apart from the state's and may differ:
   * manager_container has a footer variant though the state itself has none, and
   * 'rental-footer-component' serves two states without any variant. `shown` lets the parameters
   * decide about the footer. 'dock-manage-home' is the one entry that sets it, using the same test
   * as its bar: isFromMainMenu "true" gives true here and the "menu" bar, while "false" or a
   * missing value gives false here and the "both" bar. Other footers leave it out, so readers must
   * check that it exists before calling it.
   */
  footer?: Place & { shown?: (params: Params) => boolean }
  /** Screens that this state's screen shows inside it: their code is loaded together with its own. */
  inner?: string[]
}

/**
 * Compares with the text 'true' because parameters arrive as text. Testing the value for
 * truthiness instead would go wrong, as "false" is a non-empty string and would count as yes.
 * Anything but the exact text gives false: "false", "1", "True", an empty string and a parameter
 * that was left out. It accepts the parameters of any state, and one that does not know
 * isFromMainMenu simply yields false. The result drives both the bar, through `dock`, and the
 * footer of 'dock-manage-home', so a change to this test moves the two together, which keeps them
 * in agreement.
 */
const fromMenu = (params: Params) => params.isFromMainMenu === 'true'
/**
 * Picks the bar for the three states whose address ends in :isFromMainMenu: 'dock-manage-home',
 * 'dock-manage-vendor' and distribution_dock_register_list. With "true" the result is "menu";
 * otherwise it is "both", which adds the way back to the screen the user came from. A caller that
 * forgets the parameter therefore gets the bar with the back button, not an error. The entries
 * store this function and not a fixed value, because the answer depends on parameters that are
 * known when the state is opened, not when the table is built. The declared return type makes a
 * misspelt bar name fail to compile here.
 */
const dock = (params: Params): Bar => (fromMenu(params) ? 'menu' : 'both')
/**
 * Works the other way round from `dock`: here "true" brings the back button, and any other value,
 * or none, gives "menu". So a driverFuelHistory opened without parameters has the bar of a main
 * screen, and opened with isInsideSalaryReceiptTabs "true" it has a way back; "both" is not a
 * possible result. The two states that use it, driverFuelHistory and driverFleetRequest, declare
 * the parameter in `extra`, as it is not part of their addresses. Their screens also serve as tabs
 * of driverSalaryDetailReceipt, where this function plays no part: that state sets no bar and so
 * falls under the "back" default.
 */
const insideSalary = (params: Params): Bar => (params.isInsideSalaryReceiptTabs === 'true' ? 'back' : 'menu')

/** Every screen that the app can show, by the name under which others open it. */
// prettier-ignore
const table = {
  // Home and sign-in
  main: { address: '/main', title: 'DOD', bar: 'menu', screen: 'main-component' },
  login: { address: '/login/:isAutoLogin', bar: 'none', screen: 'login-component' },

  // Password change
  change_password: { address: '/change_password/:email/:isAccessTemp', title: 'Đổi mật khẩu', bar: 'menu', screen: 'change-password-component' },

  // Container driver
  container_new: {
    address: '/container_new', title: 'Lệnh mới', bar: 'menu',
    screen: 'container-list-data-component', comType: 'container_new',
    footer: { screen: 'container-footer-component', comType: 'container_new' },
  },
  container_accept: {
    address: '/container_accept', title: 'Đã nhận lệnh', bar: 'menu',
    screen: 'container-list-data-component', comType: 'container_accept',
    footer: { screen: 'container-footer-component', comType: 'container_accept' },
  },
  container_detail: {
    address: '/container_detail/:masterID', title: 'Chi tiết chuyến',
    tabs: [
      { title: 'ĐƠN HÀNG', screen: 'container-detail-component', comType: 'containerdetail' },
      { title: 'LỘ TRÌNH', screen: 'container-map-component', comType: 'containerroute' },
    ],
  },
  container_status: {
    address: '/container_status', title: 'Chuyến đang chạy', bar: 'menu',
    tabs: [
      { title: 'TRẠNG THÁI', screen: 'container-status-component', comType: 'containerrun' },
      { title: 'LỘ TRÌNH', screen: 'container-map-component', comType: 'containerrouterun' },
      { title: 'HÌNH ẢNH', screen: 'picture-status-component', comType: 'containerpicture' },
    ],
    footer: { screen: 'container-footer-component', comType: 'containerrun' },
  },
  container_showStatusLocation: {
    address: '/container_showStatusLocation/:opsLocationID', title: 'Chuyến đang chạy',
    screen: 'container-detail-component', comType: 'container_status_location',
  },
  container_trouble_old: {
    address: '/container_trouble_old/:ID/:opsLocationID', title: 'Chi phí phát sinh',
    screen: 'trouble-component', comType: 'containerTrouble',
  },
  container_trouble: {
    address: '/container_trouble/:ID/:opsLocationID', title: 'Chi phí phát sinh',
    screen: 'trouble-cost-component', comType: 'containerTrouble',
  },
  container_station: { address: '/container-station/:ID', title: 'Phí trạm', screen: 'station-component', comType: 'stationTroubleCont' },
  container_master_image: {
    address: '/container-master-image/:ID/:isNotAllowChange', title: 'Hình ảnh chuyến',
    screen: 'container-master-image-component',
  },
  container_pod_image: {
    address: '/container-pod-image/:masterID/:locationID/:opsLocationID/:contIDs/:isNotAllowChange', title: 'Hình ảnh chứng từ',
    screen: 'location-pod-image-component', comType: 'CO',
  },
  container_master_order_file_list: {
    address: '/container-master-order-file-list/:masterID/:orderID/:viewTitle/:typeID/:travelID/:romoocID/',
    screen: 'master-order-file-list-component', comType: 'CO',
  },
  container_duty_new: {
    address: '/container_duty_new', title: 'Lệnh trực mới', bar: 'menu',
    screen: 'container-duty-list-data-component', comType: 'container_duty_new',
    footer: { screen: 'container-duty-footer-component', comType: 'container_duty_new' },
  },
  container_duty_run: {
    address: '/container_duty_run', title: 'Lệnh trực', bar: 'menu',
    screen: 'container-duty-detail-component', comType: 'container_duty_run',
    footer: { screen: 'container-duty-footer-component', comType: 'container_duty_run' },
  },
  container_duty_ran: {
    address: '/container_duty_ran', title: 'Lệnh trực đã hoàn tất', bar: 'menu',
    screen: 'container-duty-list-data-component', comType: 'container_duty_ran',
    footer: { screen: 'container-duty-footer-component', comType: 'container_duty_ran' },
  },
  container_action_request_list_data: {
    address: '/container-action-request-list-data/:currentLocationID', title: 'Danh sách đề nghị',
    screen: 'container-action-request-list-data-component', comType: 'CO',
  },

  // Delivery driver
  distribution_new: {
    address: '/distribution_new', title: 'Lệnh mới', bar: 'menu',
    screen: 'distribution-list-data-component', comType: 'distribution_new',
    footer: { screen: 'distribution-footer-component', comType: 'distribution_new' },
  },
  distribution_accept: {
    address: '/distribution_accept', title: 'Đã nhận lệnh', bar: 'menu',
    screen: 'distribution-list-data-component', comType: 'distribution_accept',
    footer: { screen: 'distribution-footer-component', comType: 'distribution_accept' },
  },
  distribution_detail: {
    address: '/distribution_detail/:masterId', title: 'Chi tiết chuyến',
    tabs: [
      { title: 'ĐƠN HÀNG', screen: 'distribution-detail-component', comType: 'distribution_accept_detail' },
      { title: 'LỘ TRÌNH', screen: 'distribution-map-component', comType: 'distributionroute' },
    ],
  },
  distribution_status: {
    address: '/distribution_status/:TabIndex', title: 'Chuyến đang chạy', bar: 'menu',
    screen: 'distribution-status-tab-component', inner: ['distribution-status-component', 'distribution-status-meridox-component'],
    footer: { screen: 'distribution-footer-component', comType: 'distributionrun' },
  },
  distribution_showStatusLocation: {
    address: '/distribution_showStatusLocation/:ID', extra: 'masterId', title: 'Chuyến đang chạy',
    screen: 'distribution-detail-component', comType: 'distribution_running_detail',
  },
  distribution_meridox_showStatusLocation: {
    address: '/distribution_meridox_showStatusLocation/:ID', title: 'Chuyến đang chạy',
    screen: 'distribution-detail-meridox-component', comType: 'distribution_running_detail',
  },
  distribution_meridox_showOrderDetail: {
    address: '/distribution_meridox_showOrderDetail/:ID/:OrderID', title: 'Chi Tiết Đơn Hàng',
    screen: 'distribution-order-detail-meridox-component', comType: 'distribution_running_detail',
  },
  distribution_meridox_showCCDCDetail: {
    address: '/distribution_meridox_showCCDCDetail/:ID', title: 'Phiếu XK CCDC',
    screen: 'distribution-c-c-d-c-detail-meridox-component', comType: 'distribution_running_detail',
  },
  distribution_meridox_sendRequest: {
    address: '/distribution_meridox_sendRequest/:ID/:OrderID/:IsViewActiveActionRequest/:listChangedOrder/:listChangedGroupProduct/:typeOfRequestID', title: 'Gửi Đề Nghị Duyệt',
    screen: 'distribution-send-request-meridox-component', comType: 'distribution_running_detail',
  },
  distribution_meridox_sendReDeliveryRequest: {
    address: '/distribution_meridox_sendReDeliveryRequest/:ID/:listChangedOrder/:listChangedOrderCOD/:listChangedGroupProduct/:typeOfRequestID', title: 'Hẹn Giao Lại Sau',
    screen: 'distribution-send-request-meridox-component', comType: 'distribution_running_detail',
  },
  distribution_meridox_showPOD: {
    address: '/distribution_meridox_showPOD/', title: 'Hình ảnh chuyến',
    screen: 'picture-status-component', comType: 'distributionpicture',
  },
  distribution_ran_detail: {
    address: '/distribution_ran_detail/:ID/:masterId', title: 'Chuyến đã chạy',
    screen: 'distribution-detail-component', comType: 'distribution_ran_detail',
  },
  distribution_trouble_old: {
    address: '/distribution_trouble_old/:ID/:opsLocationID', title: 'Chi phí phát sinh',
    screen: 'trouble-component', comType: 'distributionTrouble',
  },
  distribution_trouble: {
    address: '/distribution_trouble/:ID/:opsLocationID', title: 'Chi phí phát sinh',
    screen: 'trouble-cost-component', comType: 'distributionTrouble',
  },
  distribution_station: { address: '/distribution-station/:ID', title: 'Phí trạm', screen: 'station-component', comType: 'stationTroubleDist' },
  distribution_coload: { address: '/distribution-coload/:ID', title: 'Chuyển hàng', screen: 'distribution-coload-component' },
  scan_component: { address: '/scan-barcode-test', title: 'Scan barcode with Finger', bar: 'menu', screen: 'scan-component', comType: 'scan' },
  distribution_barcode: {
    address: '/distribution_barcode/:ID/:opsLocationID/:masterID/:isContainer/:comType/:CATLocationID/:isStock', title: 'Mã Barcode',
    screen: 'distribution-barcode-component', comType: 'distributionBarcode',
  },
  distribution_pod_image: {
    address: '/distribution-pod-image/:masterID/:locationID/:opsLocationID/:isNotAllowChange/:isHasPODInfo/:PODInfo/:isStock', title: 'Hình ảnh chứng từ',
    screen: 'location-pod-image-component', comType: 'DI',
  },
  distribution_map_route: {
    address: '/distribution-map-route/', title: 'Lộ trình',
    screen: 'distribution-map-component', comType: 'distributionrouterun',
  },
  distribution_master_order_file_list: {
    address: '/distribution-master-order-file-list/:masterID/:orderID/:viewTitle/:typeID/:travelID/:romoocID/:hasDeliveryPODConfig/',
    screen: 'master-order-file-list-component', comType: 'DI',
  },
  distribution_reorder_location: {
    address: '/distribution-reorder-location/:masterID/:isFromAcceptView/:isFromRunningView', title: 'Sắp xếp điểm giao', bar: 'bare',
    screen: 'distribution-reorder-location-component', comType: 'DI',
  },
  distribution_action_request_list_data: {
    address: '/distribution-action-request-list-data/:currentLocationID', title: 'Danh sách đề nghị',
    screen: 'distribution-action-request-list-data-component', comType: 'DI',
  },

  // Driver's cash-on-delivery orders
  manage_order_cod: {
    address: '/manage_order_cod/:TabIndex', title: 'Danh sách đơn hàng', bar: 'menu', tabsName: 'manageOrderTabComponent',
    tabs: [
      { title: 'ĐƠN HÀNG', screen: 'order-list-component' },
      { title: 'GÓI ĐƠN HÀNG', screen: 'order-package-list-component' },
    ],
  },
  order_package_detail: { address: '/order-package-detail/:ID/', title: 'Chi tiết gói đơn hàng', screen: 'order-package-detail-component' },
  order_package_add_order: { address: '/order-package-add-order/:ID/', title: 'Thêm đơn vào gói', screen: 'order-package-add-order-component' },

  // Driver, common screens
  list_ran: {
    address: '/list_ran', title: 'Chuyến đã chạy', bar: 'menu', cached: true,
    tabs: [
      { title: 'Container', screen: 'container-list-data-component', comType: 'container_ran', driverType: 'ALL' },
      { title: 'Phân phối', screen: 'distribution-list-data-component', comType: 'distribution_ran', driverType: 'ALL' },
    ],
  },
  list_ran_di: {
    address: '/list_ran_di', title: 'Chuyến đã chạy', bar: 'menu', cached: true,
    screen: 'distribution-list-data-component', comType: 'distribution_ran', driverType: 'DI',
  },
  list_ran_co: {
    address: '/list_ran_co', title: 'Chuyến đã chạy', bar: 'menu', cached: true,
    screen: 'container-list-data-component', comType: 'container_ran', driverType: 'CO',
  },
  KPI: { address: '/KPI', title: 'KPI', bar: 'menu', screen: 'kpi-component' },
  tracking_fuel: { address: '/tracking_fuel', title: 'Theo dõi dầu', bar: 'menu', screen: 'tracking-fuel-component' },
  schedule: { address: '/schedule', title: 'Bảng chấm công', bar: 'menu', cached: true, screen: 'schedule-component' },
  notification: { address: '/notification', title: { key: 'Navbar_Notice' }, screen: 'notification-component' },
  driverMessage: { address: '/driver-message', title: 'Thông báo chung', screen: 'driver-message-component' },
  pod_image_with_type: {
    address: '/pod-image-with-type/:currentLocationID/:orders/:viewOnly/', extra: 'masterID',
    screen: 'location-pod-image-with-type-component', comType: 'DI',
  },
  cont_pod_image_with_type: {
    address: '/pod-image-with-type/:currentLocationID/:orders/:opsContainers/:viewOnly/', extra: 'masterID',
    screen: 'location-pod-image-with-type-component', comType: 'CO',
  },

  // Driver salary
  driverSalary: { address: '/driver-salary', title: 'Lương tài xế', bar: 'menu', screen: 'driver-salary-component' },
  driverSalaryDetail: {
    address: '/driverSalaryDetail', title: 'Chuyến đã chạy', extra: 'TabIndex',
    tabs: [
      { title: 'Container', screen: 'container-driver-salary-component', comType: 'list_container_ran' },
      { title: 'Phân phối', screen: 'distribution-driver-salary-component', comType: 'list_distribution_ran' },
    ],
  },
  driverSalaryDetailReceipt: {
    address: '/driverSalaryDetailReceipt', title: 'Phiếu đã yêu cầu',
    tabs: [
      { title: 'Đội xe', screen: 'fleet-request-component' },
      { title: 'Nhiên liệu', screen: 'fuel-history-component' },
    ],
  },

  // Fuel
  driverFuel: { address: '/driver-fuel', title: 'Quản lí đổ dầu', bar: 'menu', screen: 'fuel-main-component' },
  driverFuelRequest: { address: '/driver-fuel-request', title: 'Yêu cầu đổ dầu', screen: 'fuel-request-component' },
  driverFuelRequestDetail: {
    address: '/driver-fuel-request-detail/:id/:isManager', title: 'Thông tin đổ dầu',
    screen: 'fuel-request-detail-component',
  },
  driverFuelHistory: {
    address: '/driver-fuel-history', title: 'Lịch sử đổ dầu', extra: 'isInsideSalaryReceiptTabs', bar: insideSalary,
    screen: 'fuel-history-component',
  },

  // Fleet requests
  driverFleetRequest: {
    address: '/driver-fleet-request', title: 'Yêu cầu đội xe', extra: 'isInsideSalaryReceiptTabs', bar: insideSalary,
    screen: 'fleet-request-component',
  },
  driverFleetRequestInsurance: {
    address: '/driver-fleet-request-insurance/:id/:isManager', title: 'Yêu cầu bảo hiểm',
    screen: 'fleet-request-insurance-component',
  },
  driverFleetRequestRegistry: {
    address: '/driver-fleet-request-registry/:id/:isManager', title: 'Yêu cầu đăng kiểm',
    screen: 'fleet-request-registry-component',
  },
  driverFleetRequestRepair: {
    address: '/driver-fleet-request-repair/:id/:isManager', title: 'Yêu cầu sửa chữa',
    screen: 'fleet-request-repair-component',
  },
  driverFleetRequestDelivery: {
    address: '/driver-fleet-request-delivery/:id', title: 'Yêu cầu xuất thiết bị',
    screen: 'fleet-request-delivery-component',
  },
  driverFleetRequestRepairIncurred: {
    address: '/driver-fleet-request-repair-incurred/:id/:isManager', title: 'Phiếu sửa chữa phát sinh',
    screen: 'fleet-request-repair-incurred-component',
  },

  // Rented-truck trips
  rental_driver_vehicle: {
    address: '/rental-driver-vehicle', title: 'Chuyến thuê xe', bar: 'menu',
    screen: 'rental-driver-vehicle-component', footer: { screen: 'rental-footer-component' },
  },
  rental_driver_vehicle_image_pod: {
    address: '/rental-driver-vehicle-image-pod/:idPod/:isNotAllowChange', title: 'Hình ảnh chuyến',
    screen: 'rental-driver-vehicle-image-pod-component',
  },
  rental_sale_vehicle: {
    address: '/rental-sale-vehicle', title: 'Quản lý chuyến', bar: 'menu',
    screen: 'rental-sale-vehicle-component', footer: { screen: 'rental-footer-component' },
  },
  rental_sale_vehicle_image_km: {
    address: '/rental-sale-vehicle-image-km/:id', title: 'Hình ảnh KM',
    screen: 'rental-sale-vehicle-image-km-component', comType: 'all',
  },
  rental_sale_vehicle_image_km_start: {
    address: '/rental-sale-vehicle-image-km-start/:id', title: 'Hình ảnh KM bắt đầu',
    screen: 'rental-sale-vehicle-image-km-component', comType: 'start',
  },
  rental_sale_vehicle_image_km_end: {
    address: '/rental-sale-vehicle-image-km-end/:id', title: 'Hình ảnh KM kết thúc',
    screen: 'rental-sale-vehicle-image-km-component', comType: 'end',
  },
  rental_sale_location: { address: '/rental-sale-location', title: 'Mốc thời gian', screen: 'rental-sale-location-component' },

  // Vendor trip creation
  ops_create_main: { address: '/ops-vendor-main', title: 'DOD', bar: 'menu', screen: 'ops-vendor-main-component' },
  ops_create_master_vendor: { address: '/ops-vendor-create-master/:typeID', title: 'Tạo chuyến', screen: 'ops-vendor-create-master-component' },
  ops_vendor_history: { address: '/ops-vendor-history', title: 'Lịch sử chuyến', screen: 'ops-vendor-history-component' },
  ops_vendor_scan_create_trip: {
    address: '/ops-vendor-scan-create-trip', title: 'Tạo chuyến', bar: 'menu',
    screen: 'ops-vendor-scan-create-trip-component',
  },

  // Warehouse: orders into prepared trips, trip checks
  stock_list_master: { address: '/stock-list-master', title: 'Danh sách chuyến rỗng', bar: 'menu', screen: 'stock-list-master-component' },
  stock_add_order_into_master: {
    address: '/stock-add-order-into-master/:masterID', title: 'Thêm đơn',
    screen: 'stock-add-order-into-master-component',
  },
  stock_list_check_master: {
    address: '/stock-list-check-master', title: 'Danh sách chuyến', bar: 'menu',
    screen: 'stock-list-check-master-component',
  },
  stock_check_master: { address: '/stock-check-master/:masterID', title: 'Kiểm tra chuyến', screen: 'stock-check-master-component' },

  // Managers
  manager_dashboard_cont_master: {
    address: '/dashboard-cont-master', title: 'Chuyến',
    screen: 'manager-dashboard-component', comType: 'containerTrips',
  },
  manager_dashboard_cont_order: {
    address: '/dashboard-cont-order', title: 'Đơn hàng',
    screen: 'manager-dashboard-component', comType: 'containerOrders',
  },
  manager_dashboard_cont_trouble: {
    address: '/dashboard-cont-trouble', title: 'Phí phát sinh',
    screen: 'manager-dashboard-component', comType: 'containerCosts',
  },
  manager_dashboard_dist_master: {
    address: '/dashboard-dist-master', title: 'Chuyến',
    screen: 'manager-dashboard-component', comType: 'deliveryTrips',
  },
  manager_dashboard_dist_order: {
    address: '/dashboard-dist-order', title: 'Đơn hàng',
    screen: 'manager-dashboard-component', comType: 'deliveryOrders',
  },
  manager_dashboard_dist_trouble: {
    address: '/dashboard-dist-trouble', title: 'Phí phát sinh',
    screen: 'manager-dashboard-component', comType: 'deliveryCosts',
  },
  manager_container: {
    address: '/manager_container/:statusId', title: 'Danh sách chuyến', cached: true,
    screen: 'container-component',
    footer: { screen: 'manager-footer-component', comType: 'manager_container' },
  },
  manager_distribution: {
    address: '/manager_distribution/:statusId', title: 'Danh sách chuyến',
    screen: 'distribution-component',
    footer: { screen: 'manager-footer-component', comType: 'manager_distribution' },
  },
  manager_container_detail: {
    address: '/manager_container_detail/:id', title: 'Chi tiết chuyến',
    tabs: [
      { title: 'TRẠNG THÁI', screen: 'manager-container-detail-component' },
      { title: 'LỘ TRÌNH', screen: 'manager-container-detail-map-component' },
    ],
  },
  manager_distribution_detail: {
    address: '/manager_distribution_detail/:id', title: 'Chi tiết chuyến',
    tabs: [
      { title: 'TRẠNG THÁI', screen: 'manager-distribution-detail-component' },
      { title: 'LỘ TRÌNH', screen: 'manager-distribution-detail-map-component' },
    ],
  },
  manager_distribution_detail_add_group_product: {
    address: '/manager_distribution_detail_add_group_product/:id/:isReturn', title: 'Thêm đơn hàng giao',
    screen: 'manager-distribution-detail-add-group-product-component',
  },
  manager_container_detail_add_container: {
    address: '/manager_container_detail_add_container/:id', title: 'Thêm cont/chặng',
    screen: 'manager-container-detail-add-container-component',
  },
  manager_distribution_detail_list_order: {
    address: '/manager_distribution_detail_list_order/:list', title: 'Chi tiết',
    screen: 'manager-distribution-detail-list-order-component',
  },
  container_trouble_manager: {
    address: '/container_trouble_manager/:id', title: 'Duyệt phí phát sinh',
    screen: 'trouble-manager-component', comType: 'container_trouble_manager',
  },
  distribution_trouble_manager: {
    address: '/distributon_trouble_manager/:id', title: 'Duyệt phí phát sinh',
    screen: 'trouble-manager-component', comType: 'distribution_trouble_manager',
  },
  main_manager_container: {
    address: '/main-manager-container', title: 'Giám sát Container', bar: 'menu',
    screen: 'main-manager-component', comType: 'mainManagerContainer',
    footer: { screen: 'manager-footer-component', comType: 'main_manager_cont' },
  },
  main_manager_distribution: {
    address: '/main-manager-distribution', title: 'Giám sát tải', bar: 'menu',
    screen: 'main-manager-component', comType: 'mainManagerDistribution',
    footer: { screen: 'manager-footer-component', comType: 'main_manager_distribution' },
  },
  manager_receipt_request: {
    address: '/manager-receipt-request', title: 'Chọn loại phiếu', bar: 'menu',
    screen: 'manager-receipt-request-component',
  },
  manager_registry_insurance_request_list_data: {
    address: '/manager-registry-insurance-request-list-data/:viewType', title: 'Phiếu đăng kiểm & bảo hiểm',
    screen: 'manager-receipt-request-list-data-component', comType: 'registry_insurance_request',
  },
  manager_repair_request_list_data: {
    address: '/manager-repair-request-list-data/:viewType', title: 'Phiếu sửa chữa',
    screen: 'manager-receipt-request-list-data-component', comType: 'repair_request',
  },
  manager_fuel_request_list_data: {
    address: '/manager-fuel-request-list-data/:viewType', title: 'Phiếu nhiên liệu',
    screen: 'manager-receipt-request-list-data-component', comType: 'fuel_request',
  },

  // GPS check
  check_gps_main: { address: '/check-gps-main', title: 'DOD', bar: 'menu', screen: 'check-gps-main-component' },
  check_GPS: { address: '/check-gps-vehicle', title: 'Kiểm tra kết nối', screen: 'checkgps-component' },
  manage_vehicle_driver: {
    address: '/manage_vehicle_driver/:TabIndex', title: 'Quản lý xe và tài xế', bar: 'menu',
    screen: 'manage-vehicle-driver-tab-component',
  },
  detail_check_GPS: { address: '/detail-check-gps-vehicle/:gpsCode', title: 'Vị trí hiện tại', screen: 'detail-checkgps-component' },

  // Trip check
  check_Trip: { address: '/check-trip-vehicle', title: 'Kiểm tra chuyến', screen: 'check-trip-component' },
  check_Trip_Detail: { address: '/check-trip-vehicle-detail/:masterID', title: 'Chi tiết chuyến', screen: 'check-trip-detail-component' },

  // Postal trip tracking
  pos_tracking_master_list: {
    address: '/pos_tracking_master_list', title: 'Danh sách chuyến', bar: 'menu',
    screen: 'pos-tracking-master-list-component',
  },
  pos_tracking_master_location: {
    address: '/pos_tracking_master_location/:masterID', title: 'Chi tiết chuyến',
    screen: 'pos-tracking-master-location-component',
  },

  // Customer
  dashboard_customer_order: {
    address: '/dashboard-customer-order', title: { key: 'Navbar_Dashboard' }, bar: 'menu',
    screen: 'dashboard-customer-component',
  },
  customer_order_list: { address: '/customer-order-list', title: { key: 'Navbar_OrderList' }, screen: 'order-list-customer-component' },
  customer_order_detail: {
    address: '/customer-order-detail/:id/:OrderCode/:TypeStatus', title: { key: 'Navbar_ListShipments' },
    screen: 'order-detail-customer-component',
  },
  customer_truck_master_detail: {
    address: '/customer-master-truck-detail/:orderID/:masterID', title: { key: 'Navbar_DetailShipment' },
    tabs: [
      { title: { key: 'Navbar_Status' }, screen: 'master-truck-detail-customer-component' },
      { title: { key: 'Navbar_Route' }, screen: 'master-detail-map-customer-component', comType: 'di' },
    ],
  },
  customer_cont_master_detail: {
    address: '/customer-master-cont-detail/:orderID/:masterID', title: { key: 'Navbar_DetailShipment' },
    tabs: [
      { title: { key: 'Navbar_Status' }, screen: 'master-cont-detail-customer-component' },
      { title: { key: 'Navbar_Route' }, screen: 'master-detail-map-customer-component', comType: 'co' },
    ],
  },
  customer_distribution_list: { address: '/customer-distribution-list', title: 'Danh sách chuyến', screen: 'distribution-list-customer-component' },
  customer_distribution_detail: {
    address: '/customer-distribution-detail/:masterID', title: { key: 'Navbar_DetailShipment' },
    tabs: [
      { title: { key: 'Navbar_Status' }, screen: 'distribution-detail-customer-component' },
      { title: { key: 'Navbar_Route' }, screen: 'master-detail-map-customer-component', comType: 'di' },
    ],
  },
  customer_distribution_order_file_list: {
    address: '/customer-distribution-order-file-list/:masterID/:orderID/:viewTitle/:typeID/:travelID/:romoocID/',
    screen: 'master-order-file-list-component', comType: 'CUS',
  },
  'manage-package-debit': { address: '/manage-package-debit', title: 'BÁO CÁO CÔNG NỢ BB/PL', bar: 'menu', screen: 'package-debit-component' },
  'manage-package-tracking': {
    address: '/manage-package-tracking', title: 'Theo dõi công nợ đi đường', bar: 'menu',
    screen: 'package-tracking-component',
  },

  // Dock registration
  'dock-manage-home': {
    address: '/dock-manage-home/:vehicleRegNo/:masterCode/:opsLocationID/:locationID/:autoRegister/:isFromMainMenu', bar: dock,
    screen: 'dock-manage-component', comType: 'home',
    footer: { screen: 'dock-manage-footer-component', comType: 'home', shown: fromMenu },
  },
  'dock-manage-vendor': {
    address: '/dock-manage-vendor/:isFromMainMenu', bar: dock,
    screen: 'dock-manage-component', comType: 'vendor',
    footer: { screen: 'dock-manage-footer-component', comType: 'vendor' },
  },
  distribution_dock_register_list: {
    address: '/distribution-dock-register-list/:isFromMainMenu', title: 'Danh sách lượt đăng tài', bar: dock,
    screen: 'distribution-dock-register-list-component',
  },

  // Vehicles at the gate, dock schedule
  'dock-vehicle-manage': {
    address: '/dock-vehicle-manage', title: 'QUẢN LÝ XE RA DOCK', bar: 'menu', opensByAddress: true,
    screen: 'dock-vehicle-manage-component',
  },
  'dock-vehicle-gate-in': {
    address: '/dock-vehicle-gate-in', bar: 'menu',
    screen: 'dock-vehicle-manage-v2-component', comType: 'vehicle_gate_in',
    footer: { screen: 'dock-vehicle-manage-footer-component', comType: 'vehicle_gate_in' },
  },
  'dock-vehicle-gate-out': {
    address: '/dock-vehicle-gate-out', bar: 'menu',
    screen: 'dock-vehicle-manage-v2-component', comType: 'vehicle_gate_out',
    footer: { screen: 'dock-vehicle-manage-footer-component', comType: 'vehicle_gate_out' },
  },
  'dock-vehicle-history': {
    address: '/dock-vehicle-history', bar: 'menu',
    screen: 'dock-vehicle-manage-v2-component', comType: 'vehicle_history',
    footer: { screen: 'dock-vehicle-manage-footer-component', comType: 'vehicle_history' },
  },
  'dock-vehicle-manage-footer': { address: '/dock-vehicle-manage-footer', bar: 'menu', footer: { screen: 'dock-vehicle-manage-footer-component' } },
  'manager-dock-schedule-operation': {
    address: '/manager-dock-schedule-operation/:viewType', title: 'Quản lý Dock', bar: 'menu', cached: true,
    screen: 'manager-dock-schedule-operation-component', comType: 'waiting',
    footer: { screen: 'manager-dock-schedule-operation-footer-component' },
  },
  'manager-dock-schedule-operation-detail': {
    address: '/manager-dock-schedule-operation-detail/:dockID/:dockName/:cusLocationID/:dockLocationID',
    screen: 'manager-dock-schedule-operation-detail-component', comType: 'waiting',
  },

  // Cash-on-delivery payment management
  'manage-payment-cod': {
    address: '/manage-payment-cod', title: 'Quản lý thanh toán COD', bar: 'menu', cached: true,
    screen: 'manage-payment-cod-component',
  },

  // Approvals and cash on delivery of tenant `meridox`
  'manage-cod': { address: '/manage-cod', title: 'Quản lý COD', bar: 'menu', screen: 'manage-payment-cod-meridox-component' },
  'manage-cod-detail': { address: '/manage-cod-detail/:ID', title: 'Quản lý COD', screen: 'manage-payment-cod-detail-meridox-component' },
  'manage-action-request': {
    address: '/manage-action-request', title: 'Quản lý đề nghị phê duyệt', bar: 'menu',
    screen: 'manage-action-request-meridox-component',
  },
  'manage-action-request-detail': {
    address: '/manage-action-request-detail/:ID', title: 'Quản lý đề nghị phê duyệt',
    screen: 'manage-action-request-detail-meridox-component',
  },

  // Forwarder
  fwd_orderServiceDocument: {
    address: '/dich-vu', title: 'Dịch vụ', bar: 'menu',
    screen: 'fwd-order-service-document-component', comType: 'fwdOrderService',
  },
  fwd_orderServiceDocumentDetailTask: {
    address: '/chi-tiet-dich-vu/:id/:taskStatusValue', title: 'Danh sách chứng từ',
    screen: 'fwd-order-service-document-detail-task-component', comType: 'fwdOrderServiceDocumentDetailTask',
  },
  fwd_orderServiceDocumentDetailTaskImage: {
    address: '/chi-tiet-dich-vu/hinh-anh/:id/:taskID/:orderServiceDocumentStatusID', title: 'Danh sách hình ảnh',
    screen: 'fwd-order-service-document-detail-task-image-component',
  },
  fwd_orderServiceDocumentDetailTaskTrouble: {
    address: '/chi-tiet-dich-vu/phi-phat-sinh/:id/:taskID/:orderServiceDocumentStatusID', title: 'Phí phát sinh',
    screen: 'fwd-order-service-document-detail-task-trouble-component',
  },

  // Assembling
  assembling_order_searching: {
    address: '/assembling-order-searching', title: 'Lắp đặt/Tháo dỡ', bar: 'menu',
    screen: 'assembling-order-searching-component',
  },
  assembling_order_detail: { address: '/assembling-order-detail/:code/', title: 'Chi tiết đơn hàng', screen: 'assembling-order-detail-component' },

  // Contact and terms
  contact_terms: {
    address: '/contact_terms', title: 'Liên hệ', bar: 'menu',
    tabs: [
      { title: 'Thông tin liên hệ', screen: 'contact-detail-component' },
      { title: 'Điều khoản và Điều kiện', screen: 'terms-and-conditions-component' },
    ],
  },
  contact: { address: '/contact', title: 'Thông tin liên hệ', bar: 'menu', screen: 'contact-detail-component' },
  terms: { address: '/terms', title: 'Điều khoản và Điều kiện', bar: 'menu', screen: 'terms-and-conditions-component' },

  // Trip rating
  distribution_rating_trip: {
    address: '/distribution_rating_trip/:ID/:Code/:Rating/:ViewOnly/', title: 'Đánh giá chuyến',
    screen: 'rating-component', comType: 'DI',
  },
  container_rating_trip: {
    address: '/container_rating_trip/:ID/:Code/:Rating/:ViewOnly/', title: 'Đánh giá chuyến',
    screen: 'rating-component', comType: 'CO',
  },

  // Chat
  chat_list: { address: '/chat-list', title: 'Chat', bar: 'menu', screen: 'chat-list-component' },
  chat_detail: { address: '/chat-detail/:id/:name', screen: 'chat-detail-component' },
} as const satisfies Record<string, StateRecord>

/**
 * The union of the exact keys of the table, quoted ones such as 'manage-cod' included. It stays
 * exact because the table is checked with `satisfies`; an annotation as Record<string,
 * StateRecord> would turn this into plain string, and a misspelt name would then compile. Case and
 * separators count: check_GPS and check_gps_main are two different states. The name need not
 * resemble the address, as fwd_orderServiceDocument has '/dich-vu', so neither can be derived from
 * the other. The check exists at compile time only: a name that comes in as data while the app
 * runs has to be looked up before use.
 */
export type StateName = keyof typeof table

/**
 * Collects the `:name` parts of an address, one per step. For
 * '/container_trouble/:ID/:opsLocationID' the first pattern takes Name = 'ID' and Rest =
 * ':opsLocationID'; the recursion puts the slash back, because both patterns look for '/:', and
 * the second pattern then finds 'opsLocationID'. The result is 'ID' | 'opsLocationID'. The order
 * of the patterns matters: tried first, the second would take 'ID/:opsLocationID' as a single
 * name. A closing slash does no harm: '/order-package-detail/:ID/' leaves an empty Rest, so the
 * last step sees '/' and adds never. An address without parameters, such as '/main', gives never
 * at once.
 */
type InAddress<Address extends string> = Address extends `${string}/:${infer Name}/${infer Rest}`
  ? Name | InAddress<`/${Rest}`>
  : Address extends `${string}/:${infer Name}`
    ? Name
    : never

/**
 * Takes the name out of `extra` as a literal type, such as 'masterId' for
 * distribution_showStatusLocation, and gives never for a state without one. Since never disappears
 * in a union, ParamsOf can add this result to the names from the address without asking whether
 * there is one. It must be fed entries of `table`, not of `states`: in StateRecord the field is
 * optional, which does not match the required `extra` in this test, so the result would be never
 * throughout. The spelling is taken over as it stands, so 'masterId' here and 'masterID' in
 * pod_image_with_type are different parameters.
 */
type Extra<State> = State extends { extra: infer Name extends string } ? Name : never

/** The parameters of a state; all of them may be left out. */
export type ParamsOf<Name extends StateName> = {
  /**
   * Joins the names from the address with the extra one. For distribution_showStatusLocation,
   * '/distribution_showStatusLocation/:ID' gives ID and `extra` gives masterId, so both may be
   * passed; for main neither source has a name and no property results. The type is read from
   * `table`, whose literal addresses still contain the names. Callers may pass numbers, booleans
   * or null, but Params holds text or undefined, so a screen that was given true must compare with
   * "true". Because the properties are optional, a forgotten parameter still compiles, and screens
   * have to handle its absence. If Name is a union of states, the parameters of all of them are
   * accepted.
   */
  [Param in InAddress<(typeof table)[Name]['address']> | Extra<(typeof table)[Name]>]?: string | number | boolean | null
}

/**
 * The same object as `table`, not a copy, seen through the wider record type. With the literal
 * types, reading `footer` of a state whose name is a variable would not compile, since many
 * entries lack that property; here the optional fields can be read on any entry and come back
 * undefined where they were left out. The keys stay limited to StateName, so a misspelt literal
 * name is still refused. The price is that addresses lose their literal form, which is why
 * ParamsOf reads `table`. Treat the entries as fixed: `as const` does not freeze them at run time,
 * and a write would reach every reader.
 */
export const states: Record<StateName, StateRecord> = table
