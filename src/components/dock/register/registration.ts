import { searchKind, type ItemRegister } from '@/records/dock-registration'
import type { TenantSettings } from '@/services/session/setting.service'
import type { Situation } from './form-rows'
import type { RegistrationLists } from './lists'

/** The form as it is filled in. */
export interface RegistrationForm {
  at: Situation
  item: ItemRegister
  lists: { [Name in keyof RegistrationLists]: Pick<RegistrationLists[Name], 'lstSelected'> }
  /** The stop that the driver comes from. */
  opsLocationID?: string
}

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

const isBlank = (text?: string) => !text?.trim()
/** Drivers from outside, where the tenant has no form of its own for them. */
const isGeneral = (t: Situation) => t.isVendor && !t.IsTolveg && !t.IsIXO && !t.IsQuillbert
const fromOutside = (flag: keyof TenantSettings) => (t: Situation) => t.isVendor && t[flag]
const hasSupplier = (t: Situation) => t.isVendor && (t.IsKWF || t.IsFerunbal)

/** The docks at which a container is handled. */
const containerDocks = [1042, 1043]

interface Demand {
  of: (t: Situation) => unknown
  lacks: (form: RegistrationForm) => unknown
  says: string
}

const typed =
  (field: 'DriverName' | 'DriverTel' | 'LocationToName' | 'Note1' | 'Note2' | 'VendorShortName') =>
  ({ item }: RegistrationForm) =>
    !item[field]
const chosen =
  (list: keyof RegistrationLists) =>
  ({ lists }: RegistrationForm) =>
    !lists[list].lstSelected.length

/** What has to be filled in, in the order in which it is asked for. */
// prettier-ignore
export const demands: Demand[] = [
  { of: () => true, lacks: chosen('dock'), says: 'Vui lòng chọn loại dock!' },
  { of: fromOutside('IsQuillbert'), lacks: ({ item }) => isBlank(item.RegNoInput), says: 'Vui lòng nhập số xe hoặc mã đăng tài!' },
  { of: t => !t.IsQuillbert && !t.picksVehicle, lacks: ({ item }) => isBlank(item.RegNoInput), says: 'Vui lòng nhập số xe hoặc mã chuyến!' },
  { of: t => t.IsHBR7, lacks: chosen('gate'), says: 'Vui lòng chọn cổng!' },

  { of: isGeneral, lacks: chosen('business'), says: 'Vui lòng chọn nghiệp vụ kho!' },
  { of: isGeneral, lacks: typed('DriverName'), says: 'Vui lòng nhập họ tên tài xế!' },
  { of: isGeneral, lacks: typed('DriverTel'), says: 'Vui lòng nhập số điện thoại tài xế!' },
  { of: t => isGeneral(t) && !t.IsKWF && !t.IsFerunbal && !t.IsRWQVixta, lacks: typed('LocationToName'), says: 'Vui lòng nhập nhà phân phối kho!' },
  { of: t => isGeneral(t) && !t.IsKWF && !t.IsFerunbal, lacks: typed('Note1'), says: 'Vui lòng nhập trọng tải!' },
  { of: t => isGeneral(t) && !t.IsRWQVixta && !t.IsKWF && !t.IsHBR7, lacks: typed('Note2'), says: 'Vui lòng nhập số bằng lái!' },

  { of: fromOutside('IsRWQVixta'), lacks: chosen('goods'), says: 'Vui lòng chọn loại hàng!' },
  { of: fromOutside('IsRWQVixta'), lacks: chosen('carrier'), says: 'Vui lòng chọn nhà vận tải!' },
  // A trip that was looked up may have filled in the plate.
  { of: t => t.picksVehicle && !t.IsQuillbert, lacks: form => chosen('vehicle')(form) && isBlank(form.item.RegNoInput), says: 'Vui lòng chọn số xe!' },

  { of: fromOutside('IsIXO'), lacks: typed('DriverName'), says: 'Vui lòng nhập họ tên tài xế!' },
  { of: fromOutside('IsIXO'), lacks: typed('DriverTel'), says: 'Vui lòng nhập số điện thoại tài xế!' },
  { of: fromOutside('IsIXO'), lacks: ({ item, lists }) => !item.Note4 && containerDocks.includes(lists.dock.lstSelected[0].ID), says: 'Vui lòng nhập số Container!' },
  { of: fromOutside('IsIXO'), lacks: typed('LocationToName'), says: 'Vui lòng nhập nhà phân phối/kho!' },
  { of: fromOutside('IsIXO'), lacks: typed('VendorShortName'), says: 'Vui lòng nhập nhà vận tải!' },
  { of: fromOutside('IsIXO'), lacks: chosen('goods'), says: 'Vui lòng chọn loại hàng!' },
  { of: fromOutside('IsIXO'), lacks: chosen('productGroups'), says: 'Vui lòng chọn nhóm hàng!' },

  { of: hasSupplier, lacks: chosen('customer'), says: 'Vui lòng chọn khách hàng!' },
  { of: hasSupplier, lacks: chosen('supplier'), says: 'Vui lòng chọn nhà cung cấp!' },
  { of: hasSupplier, lacks: chosen('vehicleType'), says: 'Vui lòng chọn loại xe!' },

  { of: t => t.isVendor && t.IsQuillbert && t.kind === searchKind.registration, lacks: ({ item }) => isBlank(item.RegNo), says: 'Vui lòng nhập số xe/container!' },
  { of: fromOutside('IsQuillbert'), lacks: chosen('carrier'), says: 'Vui lòng chọn nhà vận tải!' },
  { of: fromOutside('IsQuillbert'), lacks: chosen('business'), says: 'Vui lòng chọn mô tả dock!' },
  { of: fromOutside('IsQuillbert'), lacks: typed('Note1'), says: 'Vui lòng nhập trọng tải!' },
]

/** What the form lacks first. */
export const missingIn = (form: RegistrationForm) => demands.find(({ of, lacks }) => of(form.at) && lacks(form))?.says

/** What the main field says, by what it holds. */
function searched({ at, item, opsLocationID }: RegistrationForm): Partial<ItemRegister> {
  const text = item.RegNoInput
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

/** The complete form, as the server takes it. */
export function registrationOf(form: RegistrationForm): ItemRegister {
  const { at, item, lists } = form
  const first = <Name extends keyof RegistrationLists>(name: Name) =>
    lists[name].lstSelected[0] as RegistrationLists[Name]['lstSelected'][0] | undefined
  const dock = first('dock')
  const vehicle = at.picksVehicle ? first('vehicle') : undefined
  const record: ItemRegister = {
    ...item,
    ...searched(form),
    TypeOfDockID: (at.IsTolveg ? dock?.ValueInt1 : dock?.ID) ?? -1,
    AllowUpdateDockRegister: true,
  }
  if (at.IsTolveg) Object.assign(record, { CATTypeOfDockID: dock?.ValueInt, CategoryBusinessID: -1 })
  if (at.IsHBR7) Object.assign(record, { CUSLocationID: first('stock')?.ValueInt, CUSGateID: first('gate')?.ValueInt })
  if (!at.isVendor) return record

  if (isGeneral(at) || at.IsQuillbert) record.CategoryBusinessID = first('business')?.ID ?? -1
  if (at.IsIXO) {
    record.CategoryBusinessID = -1
    record.ListGroupProductID = lists.productGroups.lstSelected.map(({ ValueInt }) => ValueInt)
  }
  if (at.IsRWQVixta || at.IsIXO) record.TypeOfGroupLoadingID = first('goods')?.ValueInt
  if (at.IsRWQVixta || at.IsQuillbert || at.IsFerunbal) record.VendorID = first('carrier')?.ID
  if (hasSupplier(at)) {
    record.CustomerID = first('customer')?.ID
    record.CUSPartnerSupplierID = first('supplier')?.ID
    record.GroupOfVehicleID = first('vehicleType')?.ID
  }
  if (vehicle) {
    record.VehicleID = vehicle.VehicleID
    if (at.IsFerunbal) Object.assign(record, { VendorID: vehicle.VendorID, RegNo: vehicle.RegNo ?? '' })
  }
  return record
}
