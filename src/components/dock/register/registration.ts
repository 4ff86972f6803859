/*
 * Checks a dock registration form for completeness and turns it into the record for the server.
 * Both paths start from the same form: missingIn walks the demands in order and returns the first
 * one unmet, while registrationOf layers the typed entries, the main field and the chosen rows,
 * later layers overwriting earlier ones. The situation in the form steers both, deciding which
 * demands apply and which lists are sent. registrationOf does no checking itself: an unchosen row
 * becomes -1, undefined or an empty list, so missingIn has to find nothing first if the record is
 * to be complete.
 */
import { searchKind, type ItemRegister } from '@/records/dock-registration'
import type { TenantSettings } from '@/services/session/setting.service'
import { listsAt, type Situation } from './form-rows'
import type { ListName, RegistrationLists } from './lists'

/** The form with its present entries. */
export interface RegistrationForm {
  at: Situation
  /**
   * RegNoInput holds the main field whatever its kind; only mainEntry sorts it into RegNo,
   * MasterCode or RegisterCode. registrationOf copies this object and leaves it unchanged.
   */
  item: ItemRegister
  /**
   * An empty lstSelected means that nothing is chosen. Only the chosen rows matter here, so the
   * rest of each list is left out of the type.
   */
  lists: { [Name in keyof RegistrationLists]: Pick<RegistrationLists[Name], 'lstSelected'> }
  /** The stop from which the driver opened the form. */
  opsLocationID?: string
}

/**
 * Builds a fresh object on each call, so that two forms never share entries. The -1 for dock type
 * and business is the same value that the entries below send when no row is chosen.
 */
export const newItem = (isVendor: boolean): ItemRegister => ({
  RegNo: '',
  RegNoInput: '',
  IsOthers: isVendor,
  TypeOfDockID: -1,
  CATTypeOfDockID: 0,
  CategoryBusinessID: -1,
  DriverName: '',
  DriverTel: '',
  LocationToName: '',
  Note1: '',
  Note2: '',
  Note4: '',
})

/**
 * Spaces alone count as blank here, whereas isEmpty below accepts them: ' ' is missing as
 * RegNoInput but passes as DriverName.
 */
const isBlank = (text?: string) => !text?.trim()
/** True in the general form for drivers from outside, which tenants without a form of their own use. */
const isGeneral = (t: Situation) => t.isVendor && !t.IsTolveg && !t.IsIXO && !t.IsQuillbert
/**
 * Yields the flag itself, possibly undefined, and not a strict boolean; missingIn tests only
 * whether it is truthy.
 */
const fromOutside = (flag: keyof TenantSettings) => (t: Situation) => t.isVendor && t[flag]
/**
 * These tenants also pass isGeneral, so their vendors meet both sets: business, driver name and
 * telephone first, then customer, supplier and vehicle type.
 */
const hasSupplier = (t: Situation) => t.isVendor && (t.IsKWF || t.IsFerunbal)

/** The docks at which a container is handled. */
const containerDocks = [1042, 1043]

/**
 * Demands may rely on the ones before them, because the search stops at the first unmet one. The
 * container check reads the first dock row without a guard, which works only while the dock demand
 * stands at the top.
 */
export type Demand = {
  applies: (t: Situation) => unknown
  says: string
} & (
  | { lacks: (form: RegistrationForm) => unknown }
  /** A row of this list has to be chosen. */
  | { list: ListName }
)

/**
 * An absent field counts as empty too, which matters for VendorShortName, as newItem doesn't set
 * it.
 */
const isEmpty =
  (field: 'DriverName' | 'DriverTel' | 'LocationToName' | 'Note1' | 'Note2' | 'VendorShortName') =>
  ({ item }: RegistrationForm) =>
    !item[field]

/** The entries that the form demands, in the order in which the driver is told of them. */
// prettier-ignore
export const demands: Demand[] = [
  { applies: () => true, list: 'dock', says: 'Vui lòng chọn loại dock!' },
  { applies: fromOutside('IsQuillbert'), lacks: ({ item }) => isBlank(item.RegNoInput), says: 'Vui lòng nhập số xe hoặc mã đăng tài!' },
  { applies: t => !t.IsQuillbert && !t.picksVehicle, lacks: ({ item }) => isBlank(item.RegNoInput), says: 'Vui lòng nhập số xe hoặc mã chuyến!' },
  { applies: t => t.IsHBR7, list: 'gate', says: 'Vui lòng chọn cổng!' },

  { applies: isGeneral, list: 'business', says: 'Vui lòng chọn nghiệp vụ kho!' },
  { applies: isGeneral, lacks: isEmpty('DriverName'), says: 'Vui lòng nhập họ tên tài xế!' },
  { applies: isGeneral, lacks: isEmpty('DriverTel'), says: 'Vui lòng nhập số điện thoại tài xế!' },
  { applies: t => isGeneral(t) && !t.IsKWF && !t.IsFerunbal && !t.IsRWQVixta, lacks: isEmpty('LocationToName'), says: 'Vui lòng nhập nhà phân phối kho!' },
  { applies: t => isGeneral(t) && !t.IsKWF && !t.IsFerunbal, lacks: isEmpty('Note1'), says: 'Vui lòng nhập trọng tải!' },
  { applies: t => isGeneral(t) && !t.IsRWQVixta && !t.IsKWF && !t.IsHBR7, lacks: isEmpty('Note2'), says: 'Vui lòng nhập số bằng lái!' },

  { applies: fromOutside('IsRWQVixta'), list: 'goods', says: 'Vui lòng chọn loại hàng!' },
  { applies: fromOutside('IsRWQVixta'), list: 'carrier', says: 'Vui lòng chọn nhà vận tải!' },
  { applies: t => t.picksVehicle, list: 'vehicle', says: 'Vui lòng chọn số xe!' },

  { applies: fromOutside('IsIXO'), lacks: isEmpty('DriverName'), says: 'Vui lòng nhập họ tên tài xế!' },
  { applies: fromOutside('IsIXO'), lacks: isEmpty('DriverTel'), says: 'Vui lòng nhập số điện thoại tài xế!' },
  { applies: fromOutside('IsIXO'), lacks: ({ item, lists }) => !item.Note4 && containerDocks.includes(lists.dock.lstSelected[0].ID), says: 'Vui lòng nhập số Container!' },
  { applies: fromOutside('IsIXO'), lacks: isEmpty('LocationToName'), says: 'Vui lòng nhập nhà phân phối/kho!' },
  { applies: fromOutside('IsIXO'), lacks: isEmpty('VendorShortName'), says: 'Vui lòng nhập nhà vận tải!' },
  { applies: fromOutside('IsIXO'), list: 'goods', says: 'Vui lòng chọn loại hàng!' },
  { applies: fromOutside('IsIXO'), list: 'productGroups', says: 'Vui lòng chọn nhóm hàng!' },

  { applies: hasSupplier, list: 'customer', says: 'Vui lòng chọn khách hàng!' },
  { applies: hasSupplier, list: 'supplier', says: 'Vui lòng chọn nhà cung cấp!' },
  { applies: hasSupplier, list: 'vehicleType', says: 'Vui lòng chọn loại xe!' },

  { applies: t => t.isVendor && t.IsQuillbert && t.kind === searchKind.registration, lacks: ({ item }) => isBlank(item.RegNo), says: 'Vui lòng nhập số xe/container!' },
  { applies: fromOutside('IsQuillbert'), list: 'carrier', says: 'Vui lòng chọn nhà vận tải!' },
  { applies: fromOutside('IsQuillbert'), list: 'business', says: 'Vui lòng chọn mô tả dock!' },
  { applies: fromOutside('IsQuillbert'), lacks: isEmpty('Note1'), says: 'Vui lòng nhập trọng tải!' },
]

/** The first demand that the form does not meet. */
export const missingIn = (form: RegistrationForm) =>
  demands.find(
    demand =>
      demand.applies(form.at) && ('list' in demand ? !form.lists[demand.list].lstSelected.length : demand.lacks(form)),
  )

/** The text of the main field, in the field of the record that belongs to its kind. */
function mainEntry({ at, item, opsLocationID }: RegistrationForm): Partial<ItemRegister> {
  const text = item.RegNoInput
  // Blanks all four fields before the switch fills those of the current kind, so that a text from
  // another kind is not sent along. With the plate kind, '51C-1' ends up in RegNo and the other
  // three stay ''.
  const none = { RegNo: '', MasterCode: '', RegisterCode: '', QRCodeDockRegister: '' }
  switch (at.kind) {
    case searchKind.plate:
      return { ...none, RegNo: text, OPSLocationID: 0 }
    case searchKind.trip:
      return { ...none, MasterCode: text, OPSLocationID: opsLocationID || 0 }
    case searchKind.registration:
      return { ...none, RegNo: item.RegNo, RegisterCode: text, QRCodeDockRegister: text }
  }
}

/** What the server is told of the rows chosen in a list. */
const entries: {
  /**
   * The mapped type makes the compiler ask for an entry for each list name. Only lists named by
   * listsAt are run, so a row still chosen in another list stays out of the record.
   */
  [Name in ListName]: (chosen: RegistrationLists[Name]['lstSelected'], at: Situation) => Partial<ItemRegister>
} = {
  // Without a chosen row, Tolveg's undefined CATTypeOfDockID still overwrites the 0 from newItem,
  // since Object.assign copies undefined values. For other tenants that 0 stays.
  dock: ([kind], { IsTolveg }) =>
    IsTolveg
      ? { TypeOfDockID: kind?.ValueInt1 ?? -1, CATTypeOfDockID: kind?.ValueInt }
      : { TypeOfDockID: kind?.ID ?? -1 },
  business: ([purpose]) => ({ CategoryBusinessID: purpose?.ID ?? -1 }),
  carrier: ([carrier]) => ({ VendorID: carrier?.ID }),
  // Without a vehicle this gives undefined, which Object.assign skips, leaving the record as it
  // was. For Ferunbal the vehicle's RegNo replaces the one from mainEntry, because the lists are
  // assigned after it.
  vehicle: ([vehicle], { IsFerunbal }) =>
    vehicle && {
      VehicleID: vehicle.VehicleID,
      ...(IsFerunbal && { VendorID: vehicle.VendorID, RegNo: vehicle.RegNo ?? '' }),
    },
  customer: ([customer]) => ({ CustomerID: customer?.ID }),
  supplier: ([supplier]) => ({ CUSPartnerSupplierID: supplier?.ID }),
  vehicleType: ([type]) => ({ GroupOfVehicleID: type?.ID }),
  goods: ([kind]) => ({ TypeOfGroupLoadingID: kind?.ValueInt }),
  // Takes all chosen rows, not just the first: ValueInt 3 and 5 give [3, 5], and no choice gives
  // [].
  productGroups: groups => ({ ListGroupProductID: groups.map(({ ValueInt }) => ValueInt) }),
  stock: ([stock]) => ({ CUSLocationID: stock?.ValueInt }),
  gate: ([gate]) => ({ CUSGateID: gate?.ValueInt }),
}

/** The complete form as a record for the server. */
export const registrationOf = (form: RegistrationForm): ItemRegister =>
  Object.assign(
    { ...form.item, ...mainEntry(form), AllowUpdateDockRegister: true },
    ...listsAt(form.at).map(name => entries[name](form.lists[name].lstSelected as never, form.at)),
  )
