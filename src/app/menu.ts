/*
 * Describes the side menu as an ordered table and holds the two functions that read it, one for an
 * entry's caption and one for opening it. An entry's `open` is either a state name, which goes
 * straight to `goState`, or a function that receives the user, for entries that must choose
 * between screens or set something first. Both readers tell the two forms apart by `typeof`, so a
 * further form has to be handled in both. Neither of them looks at `shown`; leaving out the
 * entries a user may not see is up to the caller.
 */
import { apiService } from '@/services/api.service'
import { dialogService } from '@/services/dialog.service'
import { goState } from '@/services/navigation'
import type { UserInfo } from '@/services/session'
import { endSession } from '@/services/session-end'
import { states, type StateName } from './states'
import { text } from './texts'
import { titleText } from './titles'

/**
 * An entry whose `open` is a function must bring its own caption, since there is no state from
 * which to take a title and `captionOf` would give an empty string. The caption is a function so
 * that its text is looked up when it is asked for, not when the table is built.
 */
export interface MenuEntry {
  /** Absent: the title of the state that opens. */
  caption?: () => string
  icon: string
  /**
   * Decides about display alone: `openEntry` does not ask it again.
   */
  shown: (user: UserInfo) => boolean
  /** A state to open, or what else the entry does. */
  open: StateName | ((user: UserInfo) => unknown)
}

/**
 * For entries that depend on no right of the user, such as the start page and signing out.
 */
const always = () => true

/** Opens a state with the rights of its own function. */
const withRights = (state: StateName, rights: (user: UserInfo) => string[]) => (user: UserInfo) => {
  // The codes are set before the state opens, so that the new screen does not start with those of
  // the function entered before. They are read from the user at the tap, not when the table is
  // built.
  apiService.setListAction(rights(user))
  goState(state)
}

/**
 * The table calls this while the module loads, so the outer function must do nothing but return
 * the handler. The customer flag is cleared only at the tap, and before the screen opens.
 */
const notAsCustomer = (state: StateName) => () => {
  apiService.setMobileCustomerAction(false)
  goState(state)
}

/**
 * Chooses the list of completed trips by the kinds of trip the user has. With the delivery
 * function alone it is `list_ran_di`, with the container function alone `list_ran_co`.
 */
function completedTrips(user: UserInfo) {
  const holds = (code: string) => user.ListFunction.some(({ Code }) => Code === code)
  const [delivery, container] = [holds('MobileDriverTruck'), holds('MobileDriverContainer')]
  // The two flags are equal when the user holds both functions or neither, and both cases open the
  // common list. Past that test exactly one is true, so looking at `delivery` is enough.
  goState(delivery === container ? 'list_ran' : delivery ? 'list_ran_di' : 'list_ran_co')
}

/**
 * The order decides for a user with both rights: the in-house screen wins over the vendor's. With
 * neither right no state is opened.
 */
function dockRegistration(user: UserInfo) {
  if (user.isViewInHouseDriver) goState('dock-manage-home', { isFromMainMenu: true })
  else if (user.isViewVendorDriver) goState('dock-manage-vendor', { isFromMainMenu: true })
}

/**
 * Opens the first screen the user may see, in the order gate in, gate out, history. Someone with
 * the rights for gate out and history lands on gate out. With none of the three no state is
 * opened.
 */
function vehicleGate(user: UserInfo) {
  if (user.isViewVehicleGateIn) goState('dock-vehicle-gate-in')
  else if (user.isViewVehicleGateOut) goState('dock-vehicle-gate-out')
  else if (user.isViewVehicleDockHistory) goState('dock-vehicle-history')
}

function notifications() {
  // Whatever this call returns is not waited for, so the screen opens at once.
  apiService.setReadNewNotification()
  goState('notification')
}

/**
 * Nothing happens unless the user confirms. The menu is not closed here: menu-state.ts does that
 * on the session's `ended` event.
 */
async function signOut() {
  if (await dialogService.confirm({ title: 'Xác nhận', message: 'Bạn muốn thực hiện đăng xuất ?' })) await endSession('menu')
}

/** The side menu, top to bottom. */
export const entries: MenuEntry[] = [
  { caption: () => text('Index_Main'), icon: 'wap-home-o', shown: always, open: 'main' },
  { caption: () => text('Navbar_Notice'), icon: 'bell', shown: user => user.isCommonNotification, open: notifications },
  { icon: 'completed-o', shown: user => user.isMobileDriver, open: completedTrips, caption: () => 'Chuyến đã chạy' },
  { icon: 'calendar-o', shown: user => user.isMobileDriverSchedule, open: 'schedule' },
  { icon: 'medal-o', shown: user => user.isMobileDriverKPI, open: 'KPI' },
  { icon: 'gold-coin-o', shown: user => user.isMobileDriverSalary, open: 'driverSalary' },
  { icon: 'volume-o', shown: user => user.isMobileDriver, open: 'driverMessage' },
  { icon: 'refund-o', shown: user => user.isHasMaterial, open: notAsCustomer('driverFuel'), caption: () => 'Quản lí đổ dầu' },
  { icon: 'chart-trending-o', shown: user => user.isMobileDriverFuel, open: 'tracking_fuel' },
  { icon: 'orders-o', shown: user => user.isHasFleetRequest, open: notAsCustomer('driverFleetRequest'), caption: () => 'Yêu cầu đội xe' },
  { icon: 'underway-o', shown: user => user.isMobileContainerDuty, open: 'container_duty_new', caption: () => 'Lệnh trực' },
  { icon: 'balance-list-o', shown: user => user.isMobileDriverCOD, open: 'manage_order_cod', caption: () => 'Đơn hàng COD' },
  { icon: 'logistics', shown: user => user.isMobileDriverVehicleRental, open: 'rental_driver_vehicle' },
  { icon: 'manager-o', shown: user => user.isMobileSaleVehicleRental, open: 'rental_sale_vehicle', caption: () => 'Quản lý chuyến thuê xe' },
  { icon: 'guide-o', shown: user => user.isMobileDockManage, open: dockRegistration, caption: () => 'Đăng tài' },
  { icon: 'notes-o', shown: user => user.isMobileDriverDock, open: () => goState('distribution_dock_register_list', { isFromMainMenu: true }), caption: () => 'Danh sách lượt đăng tài' },
  { icon: 'wap-nav', shown: user => user.isMobileDockScheduleOperation, open: 'manager-dock-schedule-operation' },
  { icon: 'sign', shown: user => user.isMobileDockVehicleManage, open: vehicleGate, caption: () => 'Quản lý xe ra vào cổng' },
  { icon: 'passed', shown: user => user.isMobileManagementReceiptRequest, open: 'manager_receipt_request', caption: () => 'Duyệt phiếu' },
  { icon: 'cash-back-record-o', shown: user => user.isMobileCODManagement, open: 'manage-cod' },
  { icon: 'certificate', shown: user => user.isMobileActionRequestManagement, open: 'manage-action-request' },
  { icon: 'bill-o', shown: user => user.isMobileDriverCODPayment, open: 'manage-payment-cod' },
  { icon: 'shop-o', shown: user => user.isMobileVendorOPSTruck, open: 'ops_create_main', caption: () => 'Tạo chuyến nhà thầu' },
  { icon: 'scan', shown: user => user.isMobileCreateTripOPSTruck, open: 'ops_vendor_scan_create_trip', caption: () => 'Quét mã tạo chuyến' },
  { icon: 'add-o', shown: user => user.isMobileStockAddOrderIntoMaster, open: 'stock_list_master' },
  { icon: 'records-o', shown: user => user.isMobileCheckTrip, open: 'stock_list_check_master', caption: () => 'Kiểm tra hàng chuyến' },
  { icon: 'location-o', shown: user => user.isMobileTrackingGPS, open: 'check_gps_main', caption: () => 'Kiểm tra GPS' },
  { icon: 'search', shown: user => user.isMobileTrackingTrip, open: 'check_Trip' },
  { icon: 'envelop-o', shown: user => user.isMobilePOSTracking, open: 'pos_tracking_master_list', caption: () => 'Theo dõi chuyến bưu chính' },
  { icon: 'setting-o', shown: user => user.isMobileAssembling, open: 'assembling_order_searching' },
  { icon: 'bar-chart-o', shown: user => user.isMobilePackageDebit, open: withRights('manage-package-debit', user => user.mobilePackageDebitActionCodes), caption: () => 'Báo cáo công nợ BB/PL' },
  { icon: 'exchange', shown: user => user.isMobilePackageTracking, open: withRights('manage-package-tracking', user => user.mobilePackageTrackingActionCodes), caption: () => 'Theo dõi công nợ đi đường' },
  { icon: 'qr', shown: user => user.isMobileDriver, open: 'scan_component', caption: () => 'Quét thử mã vạch' },
  { icon: 'lock', shown: always, open: 'change_password' },
  { caption: () => text('Index_Logout'), icon: 'revoke', shown: always, open: signOut },
]

/**
 * The entry's own caption comes first, even if it is an empty string, because `??` passes on only
 * null and undefined. Without a caption the title of the state is used: the entry that opens
 * `schedule` has none and shows the title of `states.schedule`.
 */
export const captionOf = ({ caption, open }: MenuEntry) => caption?.() ?? (typeof open === 'string' ? titleText(states[open].title) : '')

/**
 * A function gets the present user at the tap, and those that need no user ignore it. `void` drops
 * the result, so an entry that takes time, such as signing out with its question, does not hold up
 * the caller.
 */
export function openEntry({ open }: MenuEntry, user: UserInfo) {
  if (typeof open === 'string') goState(open)
  else void open(user)
}
