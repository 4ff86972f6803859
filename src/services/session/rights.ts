/*
 * Turns the functions that a user holds into one flat record of flags and action lists. Three
 * constant tables drive both the types and the loops, so an entry added to a table appears in
 * `Rights` and in the result together. The loops walk the tables, not the user's functions: a
 * function he lacks still yields false or an empty list, and a function code that the tables don't
 * name has no effect. `session.ts` spreads the result for no functions into its empty user record.
 */
import type { UserFunction } from '@/records/user'

/** The flags that each function of the user switches on. Roles without a flag here are looked up in `roles.ts`. */
const functionFlags = {
  MobileDriverTruck: ['isMobileDriver', 'isMobileDriverTruck', 'isNotManager'],
  MobileDriverContainer: ['isMobileDriver', 'isMobileDriverContainer', 'isNotManager'],
  MobileDriverSchedule: ['isMobileDriverSchedule'],
  MobileDriverSalary: ['isMobileDriverSalary'],
  MobileDriverKPI: ['isMobileDriverKPI'],
  MobileDriverFuel: ['isMobileDriverFuel'],
  MobileDriverVehicleRental: ['isMobileDriverVehicleRental'],
  MobileSaleVehicleRental: ['isMobileSaleVehicleRental'],
  MobileDriverReceiptMaterial: ['isHasMaterial'],
  MobileDriverReceiptRequest: ['isHasFleetRequest'],
  MobileCustomer: ['isHasCustomer'],
  MobileTrackingGPS: ['isMobileTrackingGPS'],
  MobileTrackingTrip: ['isMobileTrackingTrip'],
  MobileVendorOPSTruck: ['isMobileVendorOPSTruck'],
  MobileVendorOPSTruckScan: ['isMobileCreateTripOPSTruck'],
  MobileScanEmptyTrip: ['isMobileStockAddOrderIntoMaster'],
  MobileCheckTrip: ['isMobileCheckTrip'],
  MobileDock: ['isMobileDockManage'],
  MobileDriverDock: ['isMobileDriverDock'],
  MobileDockVehicle: ['isMobileDockVehicleManage'],
  MobileDriverCODPayment: ['isMobileDriverCODPayment'],
  MobilePOSTracking: ['isMobilePOSTracking'],
  MobileCODManagement: ['isMobileCODManagement'],
  MobileActionRequestManagement: ['isMobileActionRequestManagement'],
  MobileDriverCOD: ['isMobileDriverCOD'],
  MobileAssembling: ['isMobileAssembling'],
  MobileContainerDuty: ['isMobileContainerDuty'],
  MobilePackageDebit: ['isMobilePackageDebit'],
  MobileManagementReceiptRequest: ['isMobileManagementReceiptRequest'],
  MobileDockScheduleOperation: ['isMobileDockScheduleOperation'],
  MobilePackageTracking: ['isMobilePackageTracking'],
} as const

/** Action codes of which each becomes a flag, named "is" plus the code. */
const actionFlags = {
  MobileDockVehicle: [
    'ViewVehicleGateIn',
    'ViewVehicleGateIn_GateIn',
    'ViewVehicleGateIn_Cancel',
    'ViewVehicleGateOut',
    'ViewVehicleGateOut_POD',
    'ViewVehicleGateOut_GateOut',
    'ViewVehicleGateOut_Cancel',
    'ViewVehicleGateOut_ApprovedLevel1',
    'ViewVehicleGateOut_UnApprovedLevel1',
    'ViewVehicleGateOut_ApprovedLevel2',
    'ViewVehicleGateOut_UnApprovedLevel2',
    'ViewVehicleGateOut_HistoryApproved',
    'ViewVehicleDockHistory',
  ],
  MobileDock: ['ViewVendorDriver', 'ViewInHouseDriver'],
  MobileDriverCOD: ['ViewCOD_ActOrderInvoice'],
  MobileManagementReceiptRequest: [
    'ViewFuelSupplyActDel',
    'ViewFuelSupplyActApproved',
    'ViewFuelSupplyActApprovedRequest',
    'ViewFuelSupplyActUnApproved',
    'ViewFuelSupplyActUnApprovedRequest',
    'ViewFuelSupplyActReturn',
    'ViewRepairReceiptActDel',
    'ViewRepairReceiptActApproved',
    'ViewRepairReceiptActApprovedRequest',
    'ViewRepairReceiptActUnApproved',
    'ViewRepairReceiptActUnApprovedRequest',
    'ViewRepairReceiptViewSpecialTrip_Return',
    'ViewRegisAndInsurReceiptActDel',
    'ViewRegisAndInsurReceiptActApproved',
    'ViewRegisAndInsurReceiptActApprovedRequest',
    'ViewRegisAndInsurReceiptActUnApproved',
    'ViewRegisAndInsurReceiptActUnApprovedRequest',
    'ViewRegisAndInsurReceiptActReturn',
  ],
  MobileDockScheduleOperation: [
    'ViewDock_Manual',
    'ViewDock_NextVehicle',
    'ViewDock_ChangeDock',
    'ViewDock_CancelCalling',
    'ViewDock_Cancel',
    'ActEdit',
    'ViewDock_Loading',
    'ViewDock_LoadingComplete',
    'ViewDock_GateOutConfirm',
    'ViewDock_StationIn',
    'ViewDock_WaitingWeight',
    'ViewDock_GateIn',
  ],
} as const

/** Action codes that screens read as a list. */
const actionLists = {
  MobileCheckTrip: 'mobileCheckTripActionCodes',
  MobileDriverDock: 'mobileDriverDockActionCodes',
  MobilePackageDebit: 'mobilePackageDebitActionCodes',
  MobilePackageTracking: 'mobilePackageTrackingActionCodes',
} as const

/**
 * The union of a table's values. The tables have to stay `as const`: otherwise the names would
 * widen to `string`, and `Rights` would accept any key.
 */
type Values<Table> = Table[keyof Table]
/**
 * The last two names are in no table. `rightsOf` sets them by hand, and the cast at its end would
 * hide it if one were left out.
 */
type FunctionFlag = Values<typeof functionFlags>[number] | 'isCommonNotification' | 'isHasFleetPODRequest'
type ActionFlag = `is${Values<typeof actionFlags>[number]}`
export type Rights = Record<FunctionFlag | ActionFlag, boolean> & Record<Values<typeof actionLists>, string[]>

/** Answers every flag and list, also those that are false or empty: so they replace all rights of an earlier user. */
export function rightsOf(functions: UserFunction[]): Rights {
  // If a code occurs twice, the last entry counts, as in `roleFor`. A function that is not held,
  // or that has no `ListAction`, gives an empty list.
  const actions = (code: string) => functions.findLast(entry => entry.Code === code)?.ListAction ?? []
  const rights: Record<string, boolean | string[]> = {
    isCommonNotification: true,
    isHasFleetPODRequest: actions('MobileDriverReceiptRequest').includes('ActPOD'),
  }

  for (const [code, flags] of Object.entries(functionFlags)) {
    const isHeld = functions.some(entry => entry.Code === code)
    // Two functions can share a flag, so a true from an earlier turn has to survive. With only
    // `MobileDriverTruck` held, its turn sets `isMobileDriver` to true; in the turn of
    // `MobileDriverContainer` `isHeld` is false and would otherwise reset it.
    for (const flag of flags) rights[flag] = isHeld || rights[flag] === true
  }
  for (const [code, names] of Object.entries(actionFlags)) {
    // Nothing is merged here, since each action code stands under a single function. A code listed
    // under two would keep only the answer of the later one.
    for (const name of names) rights[`is${name}`] = actions(code).includes(name)
  }
  // Copied, so that a change to the list in the rights leaves the user's `ListAction` as it was.
  for (const [code, list] of Object.entries(actionLists)) rights[list] = [...actions(code)]
  return rights as Rights
}
