import { ref } from 'vue'
import type { ItemRegister } from '@/records/dock-registration'
import { whileLoading } from '@/services/api/read'
import type { TenantSettings } from '@/services/session/setting.service'
import { choiceList, onlyOne, type ChoiceList } from './choice-list'

interface DockKind {
  ID: number
  /** The name. With one tenant it is in `Text`. */
  ValueOfVar?: string
  Text?: string
  ValueInt?: number
  ValueInt1?: number
}
interface Carrier {
  ID: number
  ShortName: string
  IsDockRegisterSelectVehicleFromCategory?: boolean | null
}
interface CarrierVehicle {
  ID: number
  VehicleID: number
  VendorID: number
  RegNo?: string | null
  DriverName?: string | null
  Cellphone?: string | null
  CardNumber?: string | null
  DrivingLicence?: string | null
  GroupOfVehicleID?: number | null
}
interface Supplier {
  ID: number
  PartnerName: string
  CustomerID: number
}
interface Named {
  ValueInt: number
  Text: string
}
interface Place {
  ValueInt: number
  ValueString: string
  ValueInt1?: number
}

export interface RegistrationLists {
  dock: ChoiceList<DockKind>
  /** The purpose of the visit. */
  business: ChoiceList<{ ID: number; CategoryName: string; IsDefault?: boolean }>
  carrier: ChoiceList<Carrier>
  vehicle: ChoiceList<CarrierVehicle>
  customer: ChoiceList<{ ID: number; CustomerName: string }>
  supplier: ChoiceList<Supplier>
  vehicleType: ChoiceList<{ ID: number; GroupName: string }>
  goods: ChoiceList<Named>
  productGroups: ChoiceList<Named>
  stock: ChoiceList<Place>
  gate: ChoiceList<Place>
}
export type ListName = keyof RegistrationLists

interface Host {
  isVendor: boolean
  tenant: TenantSettings
  /** The location of the stop from which the driver opened the form. */
  locationID?: string
  /** The form's record, which a chosen vehicle fills in. */
  item: ItemRegister
  /** Tells the user that a list could not be loaded. */
  tellFailure(error: unknown): unknown
}

/** Lists that are loaded with the choice of a carrier or a warehouse, to which their rows belong. */
const follows: ListName[] = ['vehicle', 'gate']

/** Lists whose failure the user isn't told, because the form can be filled in without them. */
const silent: ListName[] = ['dock', 'business', 'vehicleType', 'goods', 'productGroups', 'stock', 'gate']

/** The lists of the form, and how a choice in one changes the others. */
export function useRegistrationLists(host: Host) {
  const { isVendor, tenant, locationID, item, tellFailure } = host
  const picksVehicle = ref(false)

  const dock = choiceList<DockKind>({
    title: 'Loại dock',
    text: tenant.IsTolveg ? 'Text' : 'ValueOfVar',
    id: 'ID',
    operation: tenant.IsTolveg
      ? 'CATTypeOfDock_List'
      : isVendor
        ? 'SYSVarTypeOfDockVendor_List'
        : 'SYSVarTypeOfDockHome_List',
  })
  const business: RegistrationLists['business'] = choiceList({
    title: tenant.IsQuillbert ? 'Mô tả dock' : 'Nghiệp vụ kho',
    text: 'CategoryName',
    id: 'ID',
    operation: 'ALL_CATTypeOfCategory_Business',
    first: rows => rows.find(({ IsDefault }) => IsDefault),
  })
  const goods = choiceList<Named>({
    title: 'Loại hàng',
    text: 'Text',
    id: 'ValueInt',
    operation: 'CATTypeOfGroupLoading_List',
  })
  const productGroups = choiceList<Named>({
    title: 'Chọn nhóm hàng',
    placeholder: 'Tìm kiếm tên nhóm hàng',
    text: 'Text',
    id: 'ValueInt',
    operation: 'CUSGroupOfProduct_List',
    isMultiSelect: true,
    closes: false,
  })

  // A choice of warehouse loads its gates. Even a single gate is not chosen ahead for the driver.
  const gate = choiceList<Place>({
    title: 'Chọn cổng',
    placeholder: 'Tìm kiếm tên cổng',
    text: 'ValueString',
    id: 'ValueInt',
    operation: 'DockScheduling_GateListFollowStock',
    closes: false,
    first: () => undefined,
  })
  const stock = choiceList<Place>({
    title: 'Chọn kho đăng tài',
    placeholder: 'Tìm kiếm tên kho',
    text: 'ValueString',
    id: 'ValueInt',
    operation: 'DockScheduling_StockList',
    closes: false,
    first: rows => rows.find(({ ValueInt1 }) => locationID && String(ValueInt1) === locationID),
    onLoad: loadGates,
    onSelect: loadGates,
  })
  function loadGates() {
    gate.empty()
    const [{ ValueInt: cusLocationID } = {}] = stock.lstSelected
    if (cusLocationID !== undefined) whileLoading(gate.load({ cusLocationID })).catch(() => {})
  }

  // The choice of a carrier may load its vehicles. A chosen vehicle fills in its driver.
  const carrier = choiceList<Carrier>({
    title: 'Chọn nhà vận tải',
    placeholder: 'Tìm kiếm tên nhà vận tải',
    text: 'ShortName',
    id: 'ID',
    operation: 'DockVendor_List',
    onLoad: rows => rows.length === 1 && listVehicles(),
    onSelect() {
      if (picksVehicle.value || isListed()) dropVehicle()
      listVehicles()
    },
  })
  const vehicle: RegistrationLists['vehicle'] = choiceList({
    title: 'Chọn số xe',
    placeholder: 'Tìm kiếm số xe',
    text: 'RegNo',
    id: 'ID',
    operation: 'DockVendor_ListVehicle',
    // A plate that was typed before the vehicles came is not replaced by another one.
    first: rows => (item.RegNoInput ? undefined : onlyOne(rows)),
    onLoad: () => vehicle.lstSelected.length && takeVehicle({ keeps: true }),
    onSelect: () => takeVehicle(),
  })
  /** One tenant's form never lists vehicles, so the typed plate stays. */
  const isListed = () => !tenant.IsQuillbert && carrier.lstSelected[0]?.IsDockRegisterSelectVehicleFromCategory === true
  function listVehicles() {
    picksVehicle.value = isListed()
    if (picksVehicle.value) whileLoading(vehicle.load({ vendorId: carrier.lstSelected[0].ID })).catch(tellFailure)
  }
  function dropVehicle() {
    vehicle.empty()
    takeVehicle()
  }
  /** Fills in the chosen vehicle's driver. Only a vehicle that was not chosen by the user keeps what he has typed. */
  function takeVehicle({ keeps = false } = {}) {
    const chosen: Partial<CarrierVehicle> = vehicle.lstSelected[0] ?? {}
    const typed = keeps ? Object.entries(item).filter(([, text]) => text) : []
    Object.assign(
      item,
      {
        RegNoInput: chosen.RegNo ?? '',
        DriverName: chosen.DriverName ?? '',
        DriverTel: chosen.Cellphone ?? '',
        DriverCard: chosen.CardNumber ?? '',
        Note2: chosen.DrivingLicence ?? '',
      },
      Object.fromEntries(typed),
    )
    if (keeps && vehicleType.lstSelected.length) return
    typeID = chosen.GroupOfVehicleID ?? undefined
    takeType()
  }
  /** The type of the chosen vehicle, kept because the list of types may still be loading. */
  let typeID: number | undefined
  const vehicleType: RegistrationLists['vehicleType'] = choiceList({
    title: 'Loại xe',
    text: 'GroupName',
    id: 'ID',
    operation: 'ALL_CATGroupOfVehicle',
    first: rows => rows.find(({ ID }) => ID === typeID),
  })
  const takeType = () => vehicleType.choose(vehicleType.data.find(({ ID }) => ID === typeID))

  // Each supplier belongs to one customer. A choice of customer leaves only his suppliers.
  let suppliers: Supplier[] = []
  const customer: RegistrationLists['customer'] = choiceList({
    title: 'Khách hàng',
    text: 'CustomerName',
    id: 'ID',
    operation: 'DockCustomer_List',
    onLoad: filterSuppliers,
    onSelect: filterSuppliers,
  })
  const supplier = choiceList<Supplier>({
    title: 'Chọn nhà cung cấp',
    placeholder: 'Tìm kiếm tên nhà cung cấp',
    text: 'PartnerName',
    id: 'ID',
    operation: 'DockPartnerSupplier_List',
    onLoad(rows) {
      suppliers = rows
      filterSuppliers()
    },
    onSelect([chosen]) {
      if (!customer.lstSelected.length) customer.choose(customer.data.find(({ ID }) => ID === chosen?.CustomerID))
      filterSuppliers()
    },
  })
  function filterSuppliers() {
    const [chosen] = customer.lstSelected
    supplier.data = suppliers.filter(({ CustomerID }) => !chosen || CustomerID === chosen.ID)
    const [before] = supplier.lstSelected
    supplier.choose(supplier.data.length === 1 ? supplier.data[0] : supplier.data.find(({ ID }) => ID === before?.ID))
  }

  const lists: RegistrationLists = {
    dock,
    business,
    carrier,
    vehicle,
    customer,
    supplier,
    vehicleType,
    goods,
    productGroups,
    stock,
    gate,
  }
  const known = new Set(follows)

  return {
    lists,
    /** Loads those of these lists that are not there yet. */
    load(names: ListName[]) {
      for (const name of names.filter(name => !known.has(name))) {
        known.add(name)
        lists[name].load().catch(error => silent.includes(name) || tellFailure(error))
      }
    },
    picksVehicle,
    /** Has the plate typed again, in place of a choice among the carrier's vehicles. */
    typePlate() {
      if (picksVehicle.value) dropVehicle()
      picksVehicle.value = false
    },
    /** Resolves once every list is there. Lists that have failed are tried once more. */
    complete: () => Promise.all(Object.values(lists).map(list => list.complete())),
  }
}
