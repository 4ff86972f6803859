/*
 * Holds the side menu as two lists of entries, each with an icon, a condition for showing it and
 * either the name of a state or an action. Conditions and captions are worked out when they are
 * asked for, from the user, the session and the language. A tap goes through openEntry, which
 * opens the state or runs the action. States opened from here go through one helper that brings
 * the rights of the last tile back into force, unless the entry sets its own. Home takes its offer
 * from the first list.
 */
import { reactive } from 'vue'
import { openGuide } from '@/flows/open-guide'
import { apiService } from '@/services/api/api.service'
import { attempt } from '@/services/api/read'
import { findChatUser } from '@/services/chat'
import { cookiesService } from '@/services/storage/cookies.service'
import { dialogService } from '@/services/dialogs/dialog.service'
import { loginService } from '@/services/session/login.service'
import { goState } from '@/services/navigation'
import { mayUseNewApp, openNewAppWithFallback } from '@/services/new-app'
import { completedTrips, type RoleInForce } from '@/services/session/roles'
import { session, type UserInfo } from '@/services/session/session'
import { endSession } from '@/services/session/session-end'
import { hasValue } from '@/services/values'
import { outside } from '@/app/addresses'
import { checkSYSTermCondition_ContactContentAndTermsConditions } from '../consent-gates'
import { Common } from '@/app/log'
import { states, type ParamsOf, type StateName } from '@/app/states'
import { language, text } from '@/app/texts'
import { titleText } from '@/app/titles'

/**
 * The caption, the dot and the condition are functions because the lists are built once, while the
 * language, the session and the count of taps change later. An entry that opens by an action needs
 * a caption, since there is no state to take a title from.
 */
export interface MenuEntry {
  /** Absent: the title of the state that opens. */
  caption?: () => string
  icon: string
  /** Whether a dot marks the entry, because something new waits there. */
  dot?: () => boolean
  /**
   * Decides only whether the entry is seen. An action may still find that the user lacks every
   * right it looks for, and then open nothing.
   */
  shown: (user: UserInfo) => boolean
  /** The state that the entry opens, or its action. */
  open: StateName | ((user: UserInfo) => unknown)
}

const always = () => true

/** Opens a state with the rights of the last tile, not with those that the present screen may have for itself. */
const go = <Name extends StateName>(state: Name, params?: ParamsOf<Name>, role?: Partial<RoleInForce>) =>
  goState(state, params, { role: { rights: session.tileRights, ...role } })

/** Opens a state with the rights of its own function. */
const withRights = (state: StateName, rights: (user: UserInfo) => string[]) => (user: UserInfo) =>
  go(state, {}, { rights: rights(user) })

/**
 * Opens the state with the customer role switched off, while the rights stay those of the last
 * tile.
 */
const notAsCustomer = (state: StateName) => () => go(state, {}, { customer: false })

/**
 * In-house drivers come first for a user who holds both rights. With neither, the tap has no
 * effect.
 */
function dockRegistration(user: UserInfo) {
  if (user.isViewInHouseDriver) go('dock-manage-home', { isFromMainMenu: true })
  else if (user.isViewVendorDriver) go('dock-manage-vendor', { isFromMainMenu: true })
}

/**
 * The order is the preference: a user with the rights to gate-out and history gets gate-out, and
 * history opens only if he has no gate right. With none of the three, nothing opens.
 */
function vehicleGate(user: UserInfo) {
  if (user.isViewVehicleGateIn) go('dock-vehicle-gate-in')
  else if (user.isViewVehicleGateOut) go('dock-vehicle-gate-out')
  else if (user.isViewVehicleDockHistory) go('dock-vehicle-history')
}

function notifications() {
  // Opening the list already counts as having read the news.
  apiService.setReadNewNotification()
  go('notification')
}

function switchLanguage() {
  // Captions that go through text() follow this value at once; the cookie below keeps the choice
  // for the next start. Any value other than 'vn' turns into 'vn'.
  language.value = language.value === 'vn' ? 'eng' : 'vn'
  cookiesService.put('indexController', 'languageUseIndex', language.value)
}

/**
 * Customers have a guide of their own. Each branch passes its own message, which is shown if no
 * file has been set up.
 */
function userGuide({ isHasCustomer, UserGuideCustomerFile, UserGuideFile }: UserInfo) {
  if (isHasCustomer) return openGuide(UserGuideCustomerFile, 'Chưa thiết lập hướng dẫn sử dụng!')
  return openGuide(UserGuideFile, 'Chưa thiết lập hướng dẫn giao hàng, sử dụng!')
}

/**
 * A missing file is passed on as it is, so that openGuide can say so instead of opening the viewer
 * with nothing to show. The address is encoded because it travels as a parameter: in
 * 'a.pdf?v=1&x=2' the bare '&' would end it after 'v=1'.
 */
const policyRegulation = ({ PolicyRegulationFile: file }: UserInfo) =>
  openGuide(
    file && `${outside.documentViewer}?url=${encodeURIComponent(file)}&embedded=true`,
    'Chưa thiết lập quy định, chính sách!',
  )

async function contact() {
  // A failure here goes to the console only, and no screen opens.
  const reply = await attempt(checkSYSTermCondition_ContactContentAndTermsConditions(), error =>
    console.error('The contact did not arrive:', error),
  )
  if (!reply) return
  // A reply without content does not overwrite the contact that the session already has, but the
  // screen opens all the same.
  if (hasValue(reply)) session.contact = reply
  // The screen with the terms needs both permissions to be exactly true; a missing one leads to
  // the plain contact.
  go(
    reply.IsAllowReviewTermsAndConditions === true && reply.IsAllowViewContactInformation === true
      ? 'contact_terms'
      : 'contact',
  )
}

/**
 * The user and his token have to be in the session before the list opens. If the lookup fails, the
 * user stays where he is.
 */
async function chat() {
  const account = await attempt(findChatUser())
  if (!account) return
  loginService.setWeavyUserInfo(account.user, account.token)
  go('chat_list')
}

/** Seven taps on the version show the entry of the log, the eighth hides it. */
export const logTaps = reactive({
  countActiveLog: 0,
  // The count runs from 0 to 7: the seventh tap makes it 7, which shows the entry, and the next
  // gives 8 % 8 = 0, which hides it and starts over. It goes by logTaps and not by 'this', so it
  // also works when handed over as a bare handler.
  touchActiveLog: () => void (logTaps.countActiveLog = (logTaps.countActiveLog + 1) % 8),
})

/**
 * Joined at the tap, so it contains what has been logged up to that moment.
 */
const showLog = () => dialogService.alert({ message: Common.LogHistory.join('\n\n') })

async function signOut() {
  if (await dialogService.confirm({ title: 'Xác nhận', message: 'Bạn muốn thực hiện đăng xuất ?' }))
    await endSession('menu')
}

/**
 * The order here is the order on the screen. Home is recognised further down by its state 'main',
 * so that entry must go on opening by name and not by an action.
 */
const work: MenuEntry[] = [
  { caption: () => text('Index_Main'), icon: 'wap-home-o', shown: always, open: 'main' },
  {
    caption: () => text('Navbar_Notice'),
    icon: 'bell',
    shown: user => user.isCommonNotification,
    open: notifications,
    dot: () => session.newNotification,
  },
  {
    icon: 'completed-o',
    shown: user => user.isMobileDriver,
    // The state depends on the kinds of driver: with the container function alone it is
    // 'list_ran_co', with container and truck 'list_ran'.
    open: ({ ListFunction }) => go(completedTrips(ListFunction)),
    caption: () => 'Chuyến đã chạy',
  },
  { icon: 'clock-o', shown: user => user.isMobileDriverSchedule, open: 'schedule' },
  { icon: 'medal-o', shown: user => user.isMobileDriverKPI, open: 'KPI' },
  { icon: 'paid', shown: user => user.isMobileDriverSalary, open: 'driverSalary', caption: () => session.salaryTitle },
  { icon: 'volume-o', shown: user => user.isMobileDriver, open: 'driverMessage' },
  {
    icon: 'fire-o',
    shown: user => user.isHasMaterial,
    open: notAsCustomer('driverFuel'),
    caption: () => 'Quản lí đổ dầu',
  },
  { icon: 'chart-trending-o', shown: user => user.isMobileDriverFuel, open: 'tracking_fuel' },
  {
    icon: 'orders-o',
    shown: user => user.isHasFleetRequest,
    open: notAsCustomer('driverFleetRequest'),
    caption: () => 'Yêu cầu đội xe',
  },
  {
    icon: 'underway-o',
    shown: user => user.isMobileContainerDuty,
    open: 'container_duty_new',
    caption: () => 'Lệnh trực',
  },
  { icon: 'points', shown: user => user.isMobileDriverCOD, open: 'manage_order_cod', caption: () => 'Đơn hàng COD' },
  { icon: 'logistics', shown: user => user.isMobileDriverVehicleRental, open: 'rental_driver_vehicle' },
  {
    icon: 'manager-o',
    shown: user => user.isMobileSaleVehicleRental,
    open: 'rental_sale_vehicle',
    caption: () => 'Quản lý chuyến thuê xe',
  },
  { icon: 'guide-o', shown: user => user.isMobileDockManage, open: dockRegistration, caption: () => 'Đăng tài' },
  {
    icon: 'notes-o',
    shown: user => user.isMobileDriverDock,
    // An action because the state needs a parameter; a bare name is opened without any.
    open: () => go('distribution_dock_register_list', { isFromMainMenu: true }),
    caption: () => 'Danh sách lượt đăng tài',
  },
  { icon: 'wap-nav', shown: user => user.isMobileDockScheduleOperation, open: 'manager-dock-schedule-operation' },
  {
    icon: 'sign',
    shown: user => user.isMobileDockVehicleManage,
    open: vehicleGate,
    caption: () => 'Quản lý xe ra vào cổng',
  },
  {
    icon: 'passed',
    shown: user => user.isMobileManagementReceiptRequest,
    open: 'manager_receipt_request',
    caption: () => 'Duyệt phiếu',
  },
  { icon: 'credit-pay', shown: user => user.isMobileCODManagement, open: 'manage-cod' },
  { icon: 'certificate', shown: user => user.isMobileActionRequestManagement, open: 'manage-action-request' },
  { icon: 'peer-pay', shown: user => user.isMobileDriverCODPayment, open: 'manage-payment-cod' },
  {
    icon: 'shop-o',
    shown: user => user.isMobileVendorOPSTruck,
    open: 'ops_create_main',
    caption: () => 'Tạo chuyến nhà thầu',
  },
  {
    icon: 'scan',
    shown: user => user.isMobileCreateTripOPSTruck,
    open: 'ops_vendor_scan_create_trip',
    caption: () => 'Quét mã tạo chuyến',
  },
  { icon: 'add-o', shown: user => user.isMobileStockAddOrderIntoMaster, open: 'stock_list_master' },
  {
    icon: 'records-o',
    shown: user => user.isMobileCheckTrip,
    open: 'stock_list_check_master',
    caption: () => 'Kiểm tra hàng chuyến',
  },
  {
    icon: 'location-o',
    shown: user => user.isMobileTrackingGPS,
    open: 'check_gps_main',
    caption: () => 'Kiểm tra GPS',
  },
  { icon: 'search', shown: user => user.isMobileTrackingTrip, open: 'check_Trip' },
  {
    icon: 'envelop-o',
    shown: user => user.isMobilePOSTracking,
    open: 'pos_tracking_master_list',
    caption: () => 'Theo dõi chuyến bưu chính',
  },
  { icon: 'setting-o', shown: user => user.isMobileAssembling, open: 'assembling_order_searching' },
  {
    icon: 'bar-chart-o',
    // The report runs with the action codes of its own function, not with those of the tile. The
    // next entry opened through go gets the tile's rights again, so these do not spread.
    shown: user => user.isMobilePackageDebit,
    open: withRights('manage-package-debit', user => user.mobilePackageDebitActionCodes),
    caption: () => 'Báo cáo công nợ BB/PL',
  },
  {
    icon: 'exchange',
    shown: user => user.isMobilePackageTracking,
    open: withRights('manage-package-tracking', user => user.mobilePackageTrackingActionCodes),
    caption: () => 'Theo dõi công nợ đi đường',
  },
  { icon: 'qr', shown: user => user.isMobileDriver, open: 'scan_component', caption: () => 'Quét thử mã vạch' },
]

/**
 * Stands below the work entries and is not offered on home.
 */
const general: MenuEntry[] = [
  { icon: 'chat-o', shown: always, open: chat, caption: () => 'Chat' },
  {
    icon: 'phone-o',
    // Only a real true shows the entry; a missing value hides it.
    shown: user => user.IsAllowViewContactInformation === true,
    open: contact,
    caption: () => 'Liên hệ',
  },
  {
    icon: 'video-o',
    shown: user => user.IsMobileShowUserGuide === true,
    open: userGuide,
    caption: () => 'Hướng dẫn sử dụng',
  },
  {
    icon: 'description-o',
    shown: user => user.IsMobileShowPolicyRegulation === true,
    open: policyRegulation,
    caption: () => 'Quy định, chính sách',
  },
  {
    icon: 'gift-o',
    shown: user => mayUseNewApp(user.ListFunction),
    open: openNewAppWithFallback,
    caption: () => 'Dùng thử ứng dụng mới',
  },
  { caption: () => text('Index_Language'), icon: 'font-o', shown: always, open: switchLanguage },
  { icon: 'shield-o', shown: always, open: 'change_password' },
  { caption: () => text('Index_Logout'), icon: 'revoke', shown: always, open: signOut },
  // Last, so that it pushes no other entry down: the sign-out would come to lie under the finger that still taps.
  { icon: 'orders-o', shown: () => logTaps.countActiveLog === 7, open: showLog, caption: () => 'Nhật ký ứng dụng' },
]

/** The side menu, top to bottom. */
export const menuGroups = [work, general]
/** What home offers to a user without a role: his work, but for home itself. */
export const workEntries = work.filter(({ open }) => open !== 'main')

/**
 * An entry's own caption wins, then the title of its state. An action without a caption would show
 * as an empty line.
 */
export const captionOf = ({ caption, open }: MenuEntry) =>
  caption?.() ?? (typeof open === 'string' ? titleText(states[open].title) : '')

/**
 * The result of an action is dropped, even if it is a promise, so each action has to deal with its
 * own failures.
 */
export function openEntry({ open }: MenuEntry, user: UserInfo) {
  if (typeof open === 'string') go(open)
  else void open(user)
}
