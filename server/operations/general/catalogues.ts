/*
 * Builds the rows of the lookup lists once, when the module loads, from the shared company, place
 * and goods data. `lists` holds the fixed answers, `always` wraps each in a handler that ignores
 * its request, and `catalogues` adds the handlers that depend on the tenant or on the request's
 * body. Those handlers mostly filter or extend the same prepared rows, so the IDs in an answer
 * match those in the fixed lists.
 */
import type { Operation } from '../../../src/app/endpoints.ts'
import { fullName, type Account } from '../../data/accounts.ts'
import { carriers, customers, drivers, ownFleet, products, trailers, vehicles } from '../../data/company.ts'
import { containerDrivers } from '../../data/container.ts'
import { tripDrivers } from '../../data/distribution.ts'
import { turnStatusNames } from '../../data/dock-turns.ts'
import { suppliers } from '../../data/fuel.ts'
import {
  addedPlaces,
  goodsRows,
  named,
  partnerPlaces,
  paymentTypes,
  place,
  stations,
  type PartnerPlace,
} from '../../data/listed-rows.ts'
import { supplierCosts, registryFees } from '../../data/receipt-lines.ts'
import { shops, stands, warehouses, type Place } from '../../data/places.ts'
import { isChosen } from '../../data/searched.ts'
import type { Operations, Request } from '../../tenant.ts'

/** Reasons to choose from. One that ends in "…" needs a note. Their numbers differ from list to list. */
// prettier-ignore
const reasons: Partial<Record<Operation, string[]>> = {
  App_GroupReason_List: ['Xe hư dọc đường', 'Kẹt xe, cấm tải', 'Khách hàng đổi kế hoạch', 'Lý do khác…'],
  App_GroupGetReason_List: ['Kho thiếu hàng', 'Hàng không đạt chất lượng', 'Xe không đủ chỗ', 'Lý do khác…'],
  App_GroupDeliveryReason_List: ['Khách từ chối nhận', 'Hàng hư hỏng, móp méo', 'Giao sai hàng', 'Cửa hàng đóng cửa', 'Lý do khác…'],
  App_GroupReDeliveryReason_List: ['Khách hẹn ngày khác', 'Không liên lạc được khách', 'Hết giờ nhận hàng', 'Lý do khác…'],
  App_GroupReturnDifference_List: ['Khách giữ lại một phần', 'Vỏ bị vỡ', 'Đếm sai khi nhận', 'Lý do khác…'],
  App_GroupLocationTempReason_List: ['Nghỉ giữa ca', 'Đổ nhiên liệu', 'Sửa xe', 'Lý do khác…'],
  App_GroupTroubleRejectReason_List: ['Thiếu chứng từ', 'Vượt định mức', 'Chi phí trùng'],
  App_ReasonConfirmPicked_List: ['Thiếu hàng so với đơn', 'Thùng rách, ướt', 'Lý do khác…'],
  App_ReasonDeliveryLate_List: ['Kẹt xe', 'Chờ xuống hàng ở điểm trước', 'Thời tiết xấu', 'Lý do khác…'],
  App_ReasonDeliveryFailed_List: ['Khách vắng mặt', 'Sai địa chỉ', 'Khách không đủ tiền', 'Lý do khác…'],
  App_ReasonProductReturn_List: ['Hàng cận hạn', 'Hàng lỗi từ nhà máy', 'Đổi trả theo chương trình', 'Lý do khác…'],
  App_ReasonCODEdited_List: ['Khách trả thiếu', 'Trừ hàng trả lại', 'Áp dụng khuyến mãi', 'Lý do khác…'],
  App_ReasonRatingTrip_List: ['Giao đúng giờ', 'Tài xế lịch sự', 'Hàng nguyên vẹn', 'Góp ý khác…'],
  App_ReasonApprovedDifferenceWeight_List: ['Chênh lệch trong mức cho phép', 'Cân lại đúng', 'Lý do khác…'],
  App_ReasonUnApprovedDifferenceWeight_List: ['Chênh lệch vượt mức cho phép', 'Sai mặt hàng', 'Lý do khác…'],
  Manager_Container_ReasonCompleteMasterList: ['Tài xế quên thao tác', 'Điện thoại hết pin', 'Lý do khác…'],
  CAT_Reason_TypeOfReasonGroupProductDelivery: ['Khách nhận thiếu', 'Hàng hư khi vận chuyển', 'Lý do khác…'],
  Manager_Distribution_GroupOfProductReturn_ReasonData: ['Khách hủy đơn', 'Trùng đơn', 'Hết hàng'],
}

/**
 * `list` is the position of the list in `reasons`, and each list has a hundred numbers of its own:
 * the second reason of the first list is (0 + 1) * 100 + 1 = 101. A list inserted further up
 * therefore renumbers all that follow it, and `lists` and `everyReason` agree only because both
 * count through `reasons` in the same order.
 */
function reasonRows(list: number, texts: string[]) {
  return texts.map((text, i) => {
    // The mark goes from the shown name only. `IsNoteRequired` below still looks at the original
    // text, so "Lý do khác…" becomes "Lý do khác" with a note required.
    const Name = text.replace('…', '')
    return { ID: (list + 1) * 100 + i, Name, ReasonName: Name, IsNoteRequired: text.endsWith('…'), IsDefault: i === 0 }
  })
}

/** The reasons of all lists. */
export const everyReason = Object.values(reasons).flatMap((texts, i) => reasonRows(i, texts))

/** Rows with the field names that lists of system values have. */
const valued = (...texts: string[]) => texts.map((Text, i) => ({ ID: i + 1, ValueInt: i + 1, Text, ValueOfVar: Text }))

/**
 * Used for warehouses as well as for stands, as both are a `Place`.
 */
const stand = ({ id, name, address }: Place) => ({ LocationID: id, Name: name, Address: address })
/**
 * The place's ID stands under three names and its name under two, so that the different dock lists
 * can share one shape.
 */
const stock = ({ id, name }: Place) => ({ ID: id, Name: name, ValueInt: id, ValueString: name, ValueInt1: id })
/**
 * Customers are dealt out in turn by the row's index: with three customers, row 4 gets the one at
 * index 1. The index is that of the mapped array, so the same shop can have another `CustomerID`
 * in a list that begins with the warehouses.
 */
const partner = ({ id, code, name }: Place, i: number) => ({
  ID: id,
  CUSPartnerID: id,
  CusPartID: id,
  PartnerCode: code,
  PartnerName: name,
  CustomerID: customers[i % customers.length].id,
})
/** The place of a partner, of which he has only one here. */
const point = ({ id, name, address }: Place) => ({
  CUSLocationID: id,
  CusLocationID: id,
  LocationID: id,
  CatLocationID: id,
  LocationName: name,
  Address: address,
})
/**
 * A partner's ID is the ID of his place, since `partner` copies it, so looking for the place by
 * `partnerID` is enough. An ID that is neither a warehouse nor a shop gives an empty list, and so
 * does a number sent as text, as the comparison is strict.
 */
const pointsOf = (partnerID: number) => [...warehouses, ...shops].filter(({ id }) => id === partnerID).map(point)

const customerRows = customers.map(({ id, name }) => ({ ID: id, CustomerName: name }))
/**
 * Meant for `map`: the flag for choosing a vehicle from the category depends on the index alone,
 * so just the first row of a list has it.
 */
const vendorRow = ({ id, code, name }: typeof ownFleet, i: number) => ({
  ID: id,
  CustomerCode: code,
  CustomerName: name,
  ShortName: name,
  IsDockRegisterSelectVehicleFromCategory: i === 0,
})
/**
 * Carriers only. `fleetRows` puts the own fleet last, which leaves the first carrier at index 0
 * and its flag as it is here.
 */
const vendorRows = carriers.map(vendorRow)
/** Who can drive a trip. */
const fleetRows = [...carriers, ownFleet].map(vendorRow)
/**
 * `VendorID` is what `ofVendor` filters by. The group goes round the four entries of
 * `ALL_CATGroupOfVehicle`: the vehicle at index 5 gets 1 + 5 % 4 = 2. Filters must hand on these
 * very objects, because `Manager_Distribution_VehicleByVendor_List` finds a row's index with
 * `indexOf`, which would answer -1 for a copy.
 */
const vehicleRows = vehicles.map(({ id, plate, code, carrier }, i) => ({
  ID: id,
  VehicleID: id,
  VehicleCode: code,
  RegNo: plate,
  Regno: plate,
  TractorRegNo: plate,
  VendorID: carrier,
  GroupOfVehicleID: 1 + (i % 4),
}))
/**
 * `COTOMasterRomoocID` is derived from the trailer's ID, so trailer 12 has 120. It stays unique as
 * long as the trailers' IDs are.
 */
const trailerRows = trailers.map(({ id, plate, carrier }) => ({
  ID: id,
  RegNo: plate,
  RomoocRegNo: plate,
  COTOMasterRomoocID: id * 10,
  VendorID: carrier,
}))
/**
 * Takes just the three fields it needs, so that an account fits and so does a driver of the
 * company data once `App_CusDriver_List` has put his `id` in as `userID`. `DriverID` is the
 * `userID` here too, not the account's own `driverID`.
 */
const driverRow = (driver: Pick<Account, 'userID' | 'firstName' | 'lastName'>) => ({
  ID: driver.userID,
  DriverID: driver.userID,
  Name: fullName(driver),
  DriverName: fullName(driver),
  FirstName: driver.firstName,
  LastName: driver.lastName,
})

/**
 * Feeds both the asset rows and `Mobile_Driver_AssetOffice_AllList`, so that the two name the same
 * office.
 */
const office = { OfficeName: 'Chi nhánh Cần Thơ', OfficeCode: 'CN-CT', Address: 'KCN Trà Nóc 1, Bình Thủy, Cần Thơ' }
/**
 * Vehicles and trailers share one list and are told apart by looking the ID up among the trailers.
 * Their IDs must not overlap, or a vehicle with a trailer's number would be given the trailer's
 * type.
 */
const assetRows = [...vehicles, ...trailers].map(({ id, plate }) => ({
  ID: id,
  AssetCode: plate,
  Code: plate,
  TypeOfAssetCode: trailers.some(trailer => trailer.id === id) ? 'TypeOfAssetRomooc' : 'TypeOfAssetTruck',
  OfficeID: 1,
  OfficePaymentName: office.OfficeName,
  OfficeTaxCode: '1800123456',
  OfficeAddress: office.Address,
}))

/**
 * One group for each product, numbered from 31 by position, so the third product gives group 33.
 * The same number stands under `ID`, `ValueInt` and `GroupProductID`; reordering the products
 * changes it in all the lists that use these rows.
 */
const goodsGroups = products.map(({ group, groupName, unit }, i) => ({
  ID: 31 + i,
  ValueInt: 31 + i,
  Text: groupName,
  Code: group,
  GroupName: groupName,
  Unit: unit,
  GroupProductID: 31 + i,
  GroupProductName: groupName,
}))

/**
 * The order of the keys gives the numbers. `App_Province_List` counts the keys and
 * `App_District_List` the values, both from 1, so "Long An" is province 3 and its third district,
 * "Đức Hòa", is 302 with `ProvinceID` 3. A province added at the end leaves the others' numbers
 * alone.
 */
const provinces: Record<string, string[]> = {
  'TP. Hồ Chí Minh': ['Quận 7', 'Quận 8', 'Bình Tân', 'Gò Vấp', 'TP. Thủ Đức'],
  'Bình Dương': ['Dĩ An', 'Thuận An', 'Bến Cát'],
  'Long An': ['Tân An', 'Bến Lức', 'Đức Hòa'],
  'Tiền Giang': ['Mỹ Tho', 'Cai Lậy'],
  'Cần Thơ': ['Ninh Kiều', 'Bình Thủy', 'Cái Răng'],
}

/** Lists that are the same for every user. */
// prettier-ignore
const lists: Partial<Record<Operation, unknown>> = {
  ...Object.fromEntries(Object.entries(reasons).map(([operation, texts], i) => [operation, reasonRows(i, texts)])),

  // Money
  App_TypeOfPayment_List: paymentTypes.map((Value, i) => ({ ID: i + 1, Value })),
  App_GroupTrouble_List: [38, 39].flatMap(TypeOfGroupTroubleID => [
    { Name: 'Bốc xếp', IsConfigPrice: false, ListConfigPrice: [] },
    { Name: 'Gửi xe qua đêm', IsConfigPrice: true, ListConfigPrice: [{ Name: 'Xe dưới 5 tấn', Price: 80_000 }, { Name: 'Xe từ 5 tấn', Price: 120_000 }] },
    { Name: 'Vá vỏ', IsConfigPrice: false, ListConfigPrice: [] },
  ].map((kind, i) => ({ ID: TypeOfGroupTroubleID * 10 + i, TypeOfGroupTroubleID, ...kind }))),
  FWDORDServiceDocument_TroubleData: named('Lệ phí hải quan', 'Phí lưu kho', 'Phí nâng hạ'),
  Mobile_Driver_ReceiptRegistryTypeOfCost_AllList: registryFees,

  // Places
  App_Province_List: Object.keys(provinces).map((ProvinceName, i) => ({ ID: i + 1, ProvinceName })),
  App_District_List: Object.values(provinces).flatMap((names, i) => names.map((DistrictName, j) => ({ ID: (i + 1) * 100 + j, DistrictName, ProvinceID: i + 1 }))),
  App_Station_List: stations,
  App_AreaLocation_List: named('Miền Đông', 'TP. Hồ Chí Minh', 'Bắc sông Hậu', 'Nam sông Hậu'),
  App_StandMooc_List: stands.map(stand),
  App_Stock_List: warehouses.map(stand),
  App_StockReturnList: [{ ID: -1, Name: 'Không có hàng trả về' }, ...warehouses.map(({ id, name }) => ({ ID: id, Name: name }))],
  App_LocationStockTolveg_List: [...warehouses, ...shops].map(place),
  App_CATLocation_List: [...warehouses, ...shops].map(place),
  App_CUSPartner_List: shops.map(partner),
  App_CATPartner_List: shops.map(partner),
  Mobile_Container_ListCarrier: [{ CUSPartnerID: 651, PartnerName: 'Hãng tàu Hậu Giang' }, { CUSPartnerID: 652, PartnerName: 'Hãng tàu Biển Đông' }],

  // Customers, orders and carriers
  App_Customer_List: customerRows,
  App_CustomerVehicleRental_List: customerRows,
  App_TransportMode_List: ['Xe tải nguyên chuyến', 'Xe tải ghép', 'Container'].map((TransportModeName, i) => ({ ID: i + 1, TransportModeName })),
  App_ServiceOfOrder_List: named('Giao hàng nội địa', 'Hàng xuất khẩu', 'Hàng nhập khẩu'),
  App_TemplateMaster_List: ['Chở hàng theo yêu cầu của khách', 'Chuyển kho nội bộ', 'Thu hồi vỏ và pallet'],
  App_CUSWorkingTime_List: named('Ca sáng 06:00 - 14:00', 'Ca chiều 14:00 - 22:00', 'Ca đêm 22:00 - 06:00'),
  App_Vendor_List: vendorRows,
  Manager_Distribution_VendorOfVehicle_List: vendorRows,
  Manager_Distribution_Vendor_List: fleetRows,
  Manager_Container_VendorList: fleetRows,
  Distribution_DITOPackage_ListComboBoxServiceType: ['PHBC', 'EMS', 'BĐTT'].map((Code, i) => ({ ID: i + 1, Code, Name: ['Phát hành báo chí', 'Chuyển phát nhanh', 'Bưu điện truyền thống'][i] })),

  // Vehicles and people
  App_Vehicle_List: vehicleRows,
  App_VehicleDefault_List: vehicleRows,
  App_GetVehicleDefault: vehicleRows[0],
  Distribution_Vehicle_List: vehicleRows,
  App_Romooc_List: trailerRows,
  App_Romooc_Available_List: trailerRows.slice(2),
  App_Romooc_Available2_List: trailerRows.slice(4),
  App_VehicleRomooc_List: assetRows,
  App_CusDriver_List: drivers.map(driver => driverRow({ ...driver, userID: driver.id })),
  Mobile_DriverRating_ReasonList: ['Đúng giờ', 'Thái độ', 'Giữ gìn hàng hóa'].map((ReasonName, i) => ({ ReasonID: i + 1, ReasonName, IsDefault: i < 2 })),

  // Goods
  App_GroupProductReturn_List: goodsGroups,
  CUSGroupOfProduct_List: goodsGroups,
  Customer_Distribution_ListGroupProduct: goodsGroups,
  Manager_OPSGroupProduct_ListGroupOfProduct: goodsGroups,
  DockVehicleManage_ListCUSProductDifference: products.map(({ group, groupName }, i) => ({ TypeOfProductCode: group, TypeOfProductName: groupName, CUSProductID: 301 + i })),

  // Fuel, repairs and equipment
  App_Supplier_List: suppliers,
  Mobile_Driver_AssetOffice_AllList: { ListCostOfficeRental: [], ListCostOfficeOwner: [{ DateStart: '2020-01-01T00:00:00Z', DateEnd: null, ...office }] },
  FLMAsset_List: { Data: assetRows },
  Stock_List: { Data: [{ ID: 1, StockName: 'Kho phụ tùng Tân Tạo' }, { ID: 2, StockName: 'Kho phụ tùng Cần Thơ' }] },
  ALL_CATGroupOfEquipment: { Data: [{ ID: 1, GroupName: 'Lốp xe' }, { ID: 2, GroupName: 'Dụng cụ chằng buộc' }] },
  ALL_CATEquipmentType: {
    Data: ['Lốp 11R22.5', 'Lốp 12R22.5', 'Dây tăng đơ 5 m', 'Bạt phủ'].map((EquipmentName, i) => ({ ID: i + 1, EquipmentName, GroupOfEquipmentID: i < 2 ? 1 : 2, IsDisabled: i === 1 })),
  },
  ListEquipmentStatus: { 1: 'Mới', 2: 'Đang dùng tốt', 3: 'Cần thay' },

  // Docks
  SYSVarTypeOfDockHome_List: valued('Lấy hàng'),
  SYSVarTypeOfDockVendor_List: valued('Nhập kho', 'Xuất kho'),
  CATTypeOfDock_List: valued('Nhập kho', 'Xuất kho', 'Chuyển kho').map(kind => ({ ...kind, ValueInt1: kind.ValueInt })),
  CATTypeOfGroupLoading_List: valued('Hàng pallet', 'Hàng rời', 'Hàng bao'),
  ALL_CATTypeOfCategory_Business: { Data: ['Nhập mua', 'Nhập trả', 'Xuất bán'].map((CategoryName, i) => ({ ID: i + 1, CategoryName, IsDefault: i === 0 })) },
  ALL_CATGroupOfVehicle: { Data: ['1,5 tấn', '2,5 tấn', '5 tấn', '8 tấn'].map((GroupName, i) => ({ ID: i + 1, GroupName })) },
  DockCustomer_List: customerRows,
  DockPartnerSupplier_List: shops.map(partner),
  DockVendor_List: vendorRows,
  DockScheduling_StockList: warehouses.map(stock),
  DockScheduling_GateListFollowStock: ['Cổng 1', 'Cổng 2'].map((ValueString, i) => ({ ValueInt: i + 1, ValueString })),
  DockVehicleManage_DockRegister_ListStock: warehouses.map(stock),
  Distribution_DockRegisterStock_List: warehouses.map(stock),
  Distribution_DockRegisterStatus_List: Object.entries(turnStatusNames).map(([ID, Name]) => ({ ID: Number(ID), Name })),
}

/**
 * Each handler answers the very object in `lists`, not a copy, for every tenant. A handler that
 * changed such a row would change it in later answers too, so those that need more fields spread
 * the row into a new one.
 */
const always = Object.fromEntries(
  Object.entries(lists).map(([operation, rows]) => [operation, () => rows]),
) as Operations

/**
 * Builds a handler over the given rows. A vendor that is missing, null or negative means all rows:
 * an empty body becomes -1, which is below 0. Any other number, 0 included, must equal the row's
 * `VendorID`, and one that no row has gives an empty list.
 */
const ofVendor =
  <Row extends { VendorID: number }>(rows: Row[]) =>
  ({ body }: Request<{ vendorID?: number }>) =>
    rows.filter(({ VendorID }) => (body.vendorID ?? -1) < 0 || VendorID === body.vendorID)

/** The lookup lists. One that needs a trip's own data is answered where that subject is, and leaves this table. */
export const catalogues: Operations = {
  ...always,
  // The body is not read, so the answer is the same whichever partner is asked for.
  App_CUSLocationByPartner_List: ({ tenant }) => partnerPlaces(tenant),
  App_CUSLocationByPartner_Create: ({
    body: { data },
    tenant,
  }: Request<{ data: Omit<PartnerPlace, 'LocationID'> }>) => {
    // Only these two fields are taken over; other fields in the sent data are not stored.
    const { LocationName, LocationAddress } = data
    const places = tenant.data(addedPlaces)
    // The number is worked out before the push: with two places stored, the next one is 802. It
    // stays unique only while places are never removed from this list.
    places.push({ LocationID: 800 + places.length, LocationName, LocationAddress })
    // The row just pushed, with the `LocationID` that the sender could not know.
    return places.at(-1)
  },
  // Both lists are built on each call and `TypeCode` then picks one, so `supplierCosts` also runs
  // when reasons are asked for, perhaps without a `TypeID`. For another code `Data` is undefined.
  App_Combobox_List: ({ body: { filter } }: Request<{ filter: { TypeCode: string; TypeID?: number } }>) => ({
    Data: {
      CAT_Reason: ['Hư đột xuất', 'Đến hạn bảo dưỡng', 'Tai nạn'].map((Text, i) => ({ Value: i + 1, Text })),
      FLM_SupplierCost: supplierCosts(filter.TypeID),
    }[filter.TypeCode],
  }),
  // Several vendors can be asked for at once, unlike with `ofVendor`. The list may be missing,
  // which `isChosen` has to deal with, but `filter` itself must be there.
  App_CUSVehicle_List: ({ body }: Request<{ filter: { ListVendorID?: number[] } }>) =>
    vehicleRows.filter(({ VendorID }) => isChosen(body.filter.ListVendorID, VendorID)),
  // Strict comparison, so a missing group matches no goods that have one.
  // `Manager_OPSGroupProduct_ListProduct` does the same under another field name.
  App_ProductReturn_List: ({ body }: Request<{ groupID: number }>) =>
    goodsRows.filter(({ GroupOfProductID }) => GroupOfProductID === body.groupID),
  Manager_OPSGroupProduct_ListProduct: ({ body }: Request<{ groupOfProductID: number }>) =>
    goodsRows.filter(({ GroupOfProductID }) => GroupOfProductID === body.groupOfProductID),

  // Worked out per call, since the drivers depend on the tenant; the fixed `App_CusDriver_List`
  // comes from the company data instead.
  Mobile_Driver_List: ({ tenant }) => tripDrivers(tenant).map(driverRow),
  /** With one of the first vehicles the form proposes a driver. */
  Manager_Distribution_VehicleByVendor_List: request =>
    ofVendor(vehicleRows)(request).map(row => ({
      ...row,
      CATDriverID: tripDrivers(request.tenant)[vehicleRows.indexOf(row)]?.userID ?? -1,
    })),
  /** Here all drivers drive for every vendor. */
  Manager_Distribution_DriverByVendor_List: ({ tenant }) => tripDrivers(tenant).map(driverRow),
  Manager_Container_TractorByVendorList: ofVendor(vehicleRows),
  Manager_Container_RomoocByVendorList: ofVendor(trailerRows),
  // Container drivers come from a source of their own. The vendor in the request is not looked at.
  Manager_Container_DriverByVendorList: ({ tenant }) => containerDrivers(tenant).map(driverRow),
  // This operation spells the field `vendorId`, so a new request with `vendorID` is made for the
  // shared filter. It holds nothing but the body, which is all that `ofVendor` reads; were the
  // filter to use the tenant as well, it would have to be passed on here.
  DockVendor_ListVehicle: ({ body }: Request<{ vendorId: number }>) =>
    ofVendor(vehicleRows)({ body: { vendorID: body.vendorId } } as Request<{ vendorID: number }>).map((row, i) => {
      // The index is that of the filtered list, so a vehicle's driver can change with the vendor
      // asked for. The remainder starts again when vehicles outnumber drivers: with three drivers,
      // row 4 gets `drivers[1]`.
      const { name, phone, licence } = drivers[i % drivers.length]
      return { ...row, DriverName: name, Cellphone: phone, CardNumber: licence, DrivingLicence: licence }
    }),

  // Either list is counted from 0, so the first warehouse and the first shop both get the first
  // customer.
  Customer_Distribution_ListDistributor: ({ body }: Request<{ isStock: boolean }>) =>
    (body.isStock ? warehouses : shops).map(partner),
  // The `cusPartID` is the one that `partner` gave out in the list of distributors, so that list
  // is asked for first.
  Customer_Distribution_ListLocation: ({ body }: Request<{ cusPartID: number }>) => pointsOf(body.cusPartID),
  // The index runs on from the warehouses into the shops, which shifts the shops' customers
  // compared with `App_CUSPartner_List`.
  Manager_OPSGroupProduct_ListPartner: () => [...warehouses, ...shops].map(partner),
  Manager_OPSGroupProduct_ListLocation: ({ body }: Request<{ cusPartID: number }>) => pointsOf(body.cusPartID),
}
