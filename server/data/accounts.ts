import type { SysSetting } from '../../src/records/settings.ts'
import type { UserFunction } from '../../src/records/user.ts'
import { distinct } from '../../src/services/values.ts'
import { numberOf } from './number-of.ts'
import { sites, tenants } from './tenants.ts'
import { sampleTrips } from './trips/index.ts'

export interface Account {
  userName: string
  password: string
  firstName: string
  lastName: string
  userID: number
  driverID: number
  functions: UserFunction[]
  /** By id; the first is where the user signs in. */
  tenants: string[]
  email: string
  phone: string
  /** The sign-in asks for this code after the password. */
  code?: string
  /** The sign-in demands a new password first, and names this rule as the reason. */
  rule?: string
  image?: string
  /** Where push messages reach the user. */
  pushToken?: string
  /** System settings for this account alone. */
  settings?: SysSetting
  /** Has no trips but those of `trips/`. */
  isForSamples?: true
}

export const fullName = ({ lastName, firstName }: Pick<Account, 'lastName' | 'firstName'>) => `${lastName} ${firstName}`

const fn = (Code: string, ...ListAction: string[]): UserFunction => ({ Code, ListAction })

/** Rights that every driver's role has. */
const driverTools = [
  fn('MobileDriverSchedule'),
  fn('MobileDriverSalary'),
  fn('MobileDriverKPI'),
  fn('MobileDriverFuel'),
  fn('MobileDriverReceiptMaterial'),
  fn('MobileDriverReceiptRequest', 'ActPOD'),
]

const deliveryDriver = [
  fn('MobileDriverTruck', 'ActEdit', 'ActDel', 'ActApproved', 'ActReject', 'ViewTripAttachment', 'ActSign'),
  ...driverTools,
  fn('MobileDriverCOD', 'ViewCOD_ActOrderInvoice'),
  fn('MobileDriverCODPayment'),
  fn('MobileDriverDock', 'ActRegister', 'ActDockCancel', 'ActViewGateCallingSlot'),
  fn('MobileDriverVehicleRental'),
]
/** A delivery driver who also registers his vehicle at the docks of a warehouse. */
const dockDriver = [...deliveryDriver, fn('MobileDock', 'ViewInHouseDriver')]
const containerDriver = [
  fn('MobileDriverContainer', 'ActEdit', 'ActDel', 'ActApproved', 'ActReject', 'ViewTripAttachment'),
  ...driverTools,
  fn('MobileContainerDuty'),
]
/** Rights of the office for trips of both kinds. */
// prettier-ignore
const steering = ['ActAdd', 'ActEdit', 'ActDel', 'ActApproved', 'ActUnApproved', 'ActStartSpecial', 'ViewInfo_Edit', 'ViewInfo_Save']
const dispatcher = [
  fn(
    'MobileOPSTruck',
    ...steering,
    'ViewOPSTO_Edit',
    ...['', '_Add', '_Edit', '_Save', '_Delete', '_IsUrgent'].map(action => `ViewGroupProduct${action}`),
    ...['', '_Add', '_Edit', '_Save', '_Delete'].map(action => `ViewGroupProductReturn${action}`),
  ),
  fn('MobileOPSContainer', ...steering),
  fn('MobileTrackingGPS'),
  fn('MobileTrackingTrip'),
  fn('MobileCODManagement'),
  fn('MobileActionRequestManagement'),
  fn(
    'MobileManagementReceiptRequest',
    ...['FuelSupply', 'RepairReceipt', 'RegisAndInsurReceipt'].flatMap(kind =>
      ['Del', 'Approved', 'ApprovedRequest', 'UnApproved', 'UnApprovedRequest'].map(
        action => `View${kind}Act${action}`,
      ),
    ),
    'ViewFuelSupplyActReturn',
    'ViewRegisAndInsurReceiptActReturn',
    'ViewRepairReceiptViewSpecialTrip_Return',
  ),
]
const customer = [
  fn(
    'MobileCustomer',
    'ActEdit',
    'ActSign',
    'ViewTripAttachment',
    'ViewTrip',
    'ViewGroupProductReturn',
    'ActBBGNQuantityConfirm_Distribution',
    'ActTranferQuantityConfirm_Distribution',
    'ActBBGNQuantityConfirm_Container',
  ),
  fn('MobilePackageDebit', 'ViewPackageDebit'),
  fn('MobilePackageTracking', 'ViewPackageTracking'),
]
/** What a customer sees of his trips. The code on a delivery note opens its trip. */
const followed: SysSetting = {
  IsMobileTruckConfirmStockProduct: true,
  IsMobileCustomerHasOrderDocument: true,
  IsMobileCustomerAllowToCallDriver: true,
  IsMobileTruckConfirmStockProductRequireReasonDelivery: true,
  IsMobileTruckUseEPOD: true,
  IsMobileCustomerRate: true,
  TripQuantitySetting: ['Order', 'Transfer', 'BBGN'].map((Code, i) => ({ Code, STT: i + 1 })),
}
const forwarder = [fn('MobileOPSForwarder', 'ActEdit'), fn('MobileAssembling')]
const guard = [
  fn('MobileDock', 'ViewInHouseDriver', 'ViewVendorDriver'),
  fn(
    'MobileDockVehicle',
    'ViewVehicleGateIn',
    'ViewVehicleGateIn_GateIn',
    'ViewVehicleGateIn_Cancel',
    'ViewVehicleGateOut',
    'ViewVehicleGateOut_GateOut',
    'ViewVehicleGateOut_Cancel',
    'ViewVehicleGateOut_POD',
    'ViewVehicleGateOut_ApprovedLevel1',
    'ViewVehicleGateOut_UnApprovedLevel1',
    'ViewVehicleGateOut_ApprovedLevel2',
    'ViewVehicleGateOut_UnApprovedLevel2',
    'ViewVehicleGateOut_HistoryApproved',
    'ViewVehicleDockHistory',
  ),
  fn(
    'MobileDockScheduleOperation',
    'ViewDock_Manual',
    'ViewDock_NextVehicle',
    'ViewDock_ChangeDock',
    'ViewDock_Cancel',
    'ActEdit',
    'ViewDock_Loading',
    'ViewDock_LoadingComplete',
    'ViewDock_GateIn',
    'ViewDock_WaitingWeight',
    'ViewDock_CancelCalling',
    'ViewDock_GateOutConfirm',
  ),
]
/** Settings of a yard with scales. The second approval needs a photo of the weight, and the goods that cause the difference. */
const weighed: SysSetting = {
  IsDockApplyCheckWeightDifferenceVehicleGateIn: true,
  SettingInfoCensorToleranceGateOut: [
    ...['ApproveLevel1', 'ApproveLevel2', 'RejectLevel1', 'RejectLevel2'].map(decision => ({
      Field: `${decision}Reason`,
      IsRequired: true,
    })),
    { Field: 'ApproveLevel1Image' },
    { Field: 'ApproveLevel2Image', IsRequired: true },
    { Field: 'ApproveLevel2ProductDifference', IsRequired: true },
  ],
}
const warehouse = [
  fn('MobileScanEmptyTrip'),
  fn('MobileCheckTrip', 'ActEdit', 'ActCheck', 'ActSign', 'ActConfirmDispatch', 'ActVerifyDispatch'),
]
const vendor = [fn('MobileVendorOPSTruck'), fn('MobileVendorOPSTruckScan'), fn('MobileSaleVehicleRental')]
const postal = [fn('MobilePOSTracking'), fn('MobileDriverCODPayment')]

const everyone = [
  ...deliveryDriver,
  ...containerDriver,
  ...dispatcher,
  ...customer,
  ...forwarder,
  ...guard,
  ...warehouse,
  ...vendor,
  ...postal,
]

const roles = {
  everyone,
  driver: deliveryDriver,
  dockDriver,
  container: containerDriver,
  dispatcher,
  customer,
  forwarder,
  guard,
  warehouse,
  vendor,
  postal,
}
export type Role = keyof typeof roles

let userIDs = 100
function account(
  userName: string,
  lastName: string,
  firstName: string,
  functions: UserFunction[],
  overrides: Partial<Account> = {},
): Account {
  const userID = ++userIDs
  const driverID = functions.some(({ Code }) => Code.startsWith('MobileDriver')) ? userID : 0
  return {
    userName,
    password: 'demo',
    firstName,
    lastName,
    userID,
    driverID,
    functions,
    tenants: ['mekong', 'meridox', 'khobac', 'taydo'],
    email: `${userName}@mekong.example`,
    phone: `0903${String(userID).padStart(6, '4')}`,
    ...overrides,
  }
}

const familyNames = ['Trần Văn', 'Nguyễn Hữu', 'Lê Minh', 'Phạm Quốc', 'Võ Thành', 'Huỳnh Văn', 'Bùi Thanh']
const givenNames = [
  'Dũng',
  'Khánh',
  'Phúc',
  'Tài',
  'Sang',
  'Thịnh',
  'Lợi',
  'Nghĩa',
  'Quân',
  'Trí',
  'Vinh',
  'Đạt',
  'Hòa',
]

/** An account of a sample site or trip. Its id and name follow from the user name, so that a new account changes no other. */
function madeAccount(userName: string, role: Role, overrides: Partial<Account>): Account {
  const nameOf = (names: string[]) => names[numberOf(userName, 0, names.length)]
  const made = account(userName, nameOf(familyNames), nameOf(givenNames), roles[role])
  const userID = numberOf(userName, 10_000, 90_000)
  return { ...made, userID, driverID: made.driverID && userID, ...overrides }
}

const ofSites = () =>
  sites.flatMap(({ id, accounts = { [id]: 'driver' } }) =>
    Object.entries(accounts).map(([userName, role]) => madeAccount(userName, role, { tenants: [id] })),
  )

/** Gives the drivers of sample trips their settings, and an account to those who have none. */
function withDrivers(accounts: Account[]): Account[] {
  for (const driver of distinct(sampleTrips.map(trip => trip.driver))) {
    const trips = sampleTrips.filter(trip => trip.driver === driver)
    const misplaced = trips.find(({ site }) => !tenants.some(({ id }) => id === site))
    if (misplaced) throw new Error(`Sample trip ${misplaced.code} lies on "${misplaced.site}", which is no sample site`)
    const known = accounts.find(({ userName }) => userName === driver)
    const own =
      known ??
      madeAccount(driver, trips[0].role ?? 'driver', {
        tenants: distinct(trips.map(({ site }) => site)),
        isForSamples: true,
      })
    own.settings = Object.assign({}, own.settings, ...trips.map(({ settings }) => settings))
    if (!known) accounts.push(own)
  }
  return accounts
}

/** A fresh set for each server: passwords and pictures change as they are used. */
export function sampleAccounts(): Account[] {
  userIDs = 100
  return withDrivers([
    account('driver', 'Nguyễn Văn', 'Tâm', deliveryDriver),
    account('container', 'Trần Quốc', 'Bảo', containerDriver, { driverID: 9 }),
    account('dispatcher', 'Lê Thị', 'Hạnh', dispatcher, {
      settings: { IsMobileTruckConfirmStockProductRequireReasonDelivery: true },
    }),
    account('customer', 'Phạm Minh', 'Phát', customer, { settings: followed }),
    account('forwarder', 'Võ Thanh', 'Sơn', forwarder),
    account('guard', 'Đặng Văn', 'Lực', guard, { settings: weighed }),
    account('warehouse', 'Huỳnh Kim', 'Ngân', warehouse),
    account('vendor', 'Bùi Đức', 'Long', vendor),
    account('postal', 'Đỗ Hoài', 'Nam', postal, {
      tenants: ['buuchinh'],
      settings: { IsMobileTruckAllowScanBD10: true },
    }),
    account('everyone', 'Hồ Ngọc', 'An', everyone),
    // An account with only this function: the home screen offers it the newer app.
    account('planner', 'Đinh Gia', 'Bình', [fn('MobileTrackingTrip'), ...dispatcher.slice(0, 2)]),
    account('twofactor', 'Ngô Bích', 'Liên', deliveryDriver, { code: '123456' }),
    account('newcomer', 'Lý Gia', 'Huy', deliveryDriver, { rule: 'ChangePasswordOnFirstTimeLogin' }),
    // Each site words its terms in another way: links in a text, a file, a text without a link.
    account('terms', 'Mai Thu', 'Hà', deliveryDriver, {
      tenants: ['mekong', 'meridox', 'buuchinh'],
      settings: { IsBindingUserAcceptTermAndCondition: true, IsConstraintAccecptUseDriverInfo: true },
    }),
    account('consent', 'Cao Hữu', 'Nghĩa', deliveryDriver, { settings: { IsConstraintAccecptUseDriverInfo: true } }),
    // Another server counts its users from the same number: this one shares it with `driver`.
    account('central', 'Tôn Thất', 'Thành', deliveryDriver, {
      tenants: ['meridox'],
      userID: 101,
      email: 'central@meridox.example',
    }),
    // The office of the tenant whose drivers advance cash.
    account('treasurer', 'Vũ Thị', 'Mai', dispatcher, { tenants: ['meridox'] }),
    // Drivers here confirm first which goods they take on board; the warehouse then only releases them.
    account('releases', 'Tạ Minh', 'Kha', warehouse, {
      tenants: ['taydo'],
      settings: { IsMobileTruckConstraintDriverConfirmPick: true },
    }),
    // This customer has to rate his trips, by several criteria.
    account('ratings', 'Trương Mỹ', 'Dung', customer, {
      settings: { ...followed, IsMobileCustomerRateByMultipleReason: true, CustomerRating: 3 },
    }),
    ...ofSites(),
  ])
}

/** Drives himself, and goes along on every third trip of others. */
const coDriver = sampleAccounts().find(({ userName }) => userName === 'everyone')!
export const coDriverOf = (driver: Account, trip: number) =>
  trip % 3 || driver.userID === coDriver.userID
    ? { DriverID2: 0, DriverName2: '' }
    : { DriverID2: coDriver.userID, DriverName2: fullName(coDriver) }
