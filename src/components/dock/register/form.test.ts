/*
 * Checks the form's rules as plain functions, with neither a screen nor a server. `situation`
 * turns a tenant's flags into the state that `rowsAt` and `demands` judge, and `filled` adds a
 * record and chosen list rows for `missingIn` and `registrationOf`. The tests go from the rows
 * shown, through what is demanded and in which order, to the values that are sent. A change to a
 * condition in the rows or demands is therefore likely to need a change in the tables here.
 */
import { expect, test } from 'vitest'
import { searchKind, type ItemRegister } from '@/records/dock-registration'
import type { TenantSettings } from '@/services/session/setting.service'
import { labelOf, rowsAt, type Situation } from './form-rows'
import type { ListName } from './lists'
import { demands, missingIn, newItem, registrationOf, type RegistrationForm } from './registration'

/**
 * One flag at most is set per tenant, so combinations of flags are not covered here. `satisfies`
 * keeps the keys literal, which lets the table of demands below accept only these names.
 */
const tenants = {
  others: {},
  HBR7: { IsHBR7: true },
  IXO: { IsIXO: true },
  KWF: { IsKWF: true },
  Quillbert: { IsQuillbert: true },
  Ferunbal: { IsFerunbal: true },
  RWQVixta: { IsRWQVixta: true },
  Tolveg: { IsTolveg: true },
} satisfies Record<string, TenantSettings>

/**
 * By default this is the form for drivers from outside, with a plate as the main field. Quillbert
 * starts with a registration code, because its row for plate and code offers that kind and its row
 * 'SỐ XE/CONTAINER' is shown only then. `more` is spread last, so a test can override any of this,
 * the kind included.
 */
const situation = (flags: TenantSettings, more: Partial<Situation> = {}): Situation => ({
  ...flags,
  isVendor: true,
  kind: flags.IsQuillbert ? searchKind.registration : searchKind.plate,
  severalDocks: false,
  registersOnly: false,
  picksVehicle: false,
  ...more,
})

/** Each tenant's rows; a star as the form shows it. */
const columns = (more: Partial<Situation> = {}) =>
  Object.fromEntries(
    Object.entries(tenants).map(([name, flags]) => {
      // The same situation decides the rows, the labels that are functions, and the stars. A row
      // without `marked` gets no star.
      const at = situation(flags, more)
      return [name, rowsAt(at).map(row => labelOf(row, at) + (row.marked?.(at) ? ' *' : ''))]
    }),
  )

// prettier-ignore
test('each tenant asks a driver from outside for his own things', () => {
  // `toEqual` compares whole arrays, so the order of the rows and their stars count too. Tolveg
  // has just two rows because `rowsAt` leaves out the further rows for that tenant. Ferunbal and
  // RWQVixta have no dock row, since `severalDocks` is false here.
  expect(columns()).toEqual({
    others: ['LOẠI DOCK', 'SỐ XE', 'HỌ TÊN TÀI XẾ', 'SỐ ĐIỆN THOẠI', 'NPP/KHO', 'TRỌNG TẢI', 'SỐ BẰNG LÁI', 'NGHIỆP VỤ KHO'],
    HBR7: ['LOẠI DOCK', 'SỐ XE', 'KHO ĐĂNG TÀI', 'CỔNG', 'HỌ TÊN TÀI XẾ', 'SỐ ĐIỆN THOẠI', 'NPP/KHO', 'SỐ CCCD', 'TRỌNG TẢI', 'NHÀ VẬN TẢI', 'NGHIỆP VỤ KHO'],
    IXO: ['LOẠI DOCK', 'SỐ XE', 'HỌ TÊN TÀI XẾ', 'SỐ ĐIỆN THOẠI', 'SỐ CONTAINER', 'NPP/KHO', 'SỐ BẰNG LÁI', 'NHÀ VẬN TẢI', 'LOẠI HÀNG', 'NHÓM HÀNG'],
    KWF: ['LOẠI DOCK', 'SỐ XE', 'HỌ TÊN TÀI XẾ', 'SỐ ĐIỆN THOẠI', 'SỐ CCCD', 'KHÁCH HÀNG', 'NHÀ CUNG CẤP', 'LOẠI XE', 'NGHIỆP VỤ KHO'],
    Quillbert: ['LOẠI DOCK *', 'MÔ TẢ DOCK *', 'TÌM THEO *', 'SỐ XE/CONTAINER *', 'NHÀ VẬN TẢI *', 'HỌ TÊN TÀI XẾ', 'SỐ ĐIỆN THOẠI', 'ĐẠI LÝ/KHO GIAO', 'TRỌNG TẢI *'],
    Ferunbal: ['NHÀ VẬN TẢI', 'SỐ XE *', 'HỌ TÊN TÀI XẾ', 'SỐ ĐIỆN THOẠI', 'SỐ CCCD', 'KHÁCH HÀNG', 'NHÀ CUNG CẤP', 'SỐ BẰNG LÁI', 'LOẠI XE', 'NGHIỆP VỤ KHO'],
    RWQVixta: ['MÃ CHUYẾN', 'SỐ XE *', 'SỐ CONTAINER', 'HỌ TÊN TÀI XẾ *', 'SỐ ĐIỆN THOẠI *', 'NPP/KHO', 'TRỌNG TẢI *', 'SỐ BẰNG LÁI', 'LOẠI HÀNG *', 'NGHIỆP VỤ KHO *', 'NHÀ VẬN TẢI *'],
    Tolveg: ['LOẠI DOCK', 'SỐ XE'],
  })
})

test('own drivers need one field, and the dock is asked for wherever there is more than one', () => {
  // The kind given here replaces Quillbert's default as well. 'TÌM THEO' has no star in any of
  // these forms, as the row for own drivers has no `marked`.
  const home = { isVendor: false, kind: searchKind.trip }
  const usual = ['LOẠI DOCK', 'TÌM THEO']
  // Tenants that are not named here are not compared, but each array that is named has to match in
  // full.
  expect(columns(home)).toMatchObject({
    others: usual,
    HBR7: [...usual, 'KHO ĐĂNG TÀI', 'CỔNG'],
    Quillbert: usual,
    Ferunbal: ['TÌM THEO'],
    RWQVixta: ['TÌM THEO'],
  })
  // `severalDocks` alone shows the dock row, even for tenants that hide it otherwise and although
  // `registersOnly` is set. The pattern has no end because Quillbert's label carries a star.
  for (const rows of Object.values(columns({ severalDocks: true, registersOnly: true })))
    expect(rows[0]).toMatch(/^LOẠI DOCK/)
})

const name = 'Vui lòng nhập họ tên tài xế!'
const phone = 'Vui lòng nhập số điện thoại tài xế!'
/**
 * Each text is put into the same sentence, so `load` becomes 'Vui lòng nhập trọng tải!'.
 */
const [business, goods, carrier, load] = [
  'chọn nghiệp vụ kho',
  'chọn loại hàng',
  'chọn nhà vận tải',
  'nhập trọng tải',
].map(what => `Vui lòng ${what}!`)
const supplied = ['Vui lòng chọn khách hàng!', 'Vui lòng chọn nhà cung cấp!', 'Vui lòng chọn loại xe!']
/**
 * IXO has a wording of its own for `goal`, with a slash, and so spells it out in the table.
 */
const [goal, licence] = ['Vui lòng nhập nhà phân phối kho!', 'Vui lòng nhập số bằng lái!']

// prettier-ignore
test.each<[keyof typeof tenants, string[]]>([
  ['others', [business, name, phone, goal, load, licence]],
  ['HBR7', ['Vui lòng chọn cổng!', business, name, phone, goal, load]],
  ['IXO', [name, phone, 'Vui lòng nhập số Container!', 'Vui lòng nhập nhà phân phối/kho!', 'Vui lòng nhập nhà vận tải!', goods, 'Vui lòng chọn nhóm hàng!']],
  ['KWF', [business, name, phone, ...supplied]],
  ['Quillbert', ['Vui lòng nhập số xe/container!', carrier, 'Vui lòng chọn mô tả dock!', load]],
  ['Ferunbal', [business, name, phone, licence, ...supplied]],
  ['RWQVixta', [business, name, phone, load, goods, carrier]],
  ['Tolveg', []],
])('the form of %s refuses what is missing, one thing after the other', (tenant, own) => {
  // The first two demands are the same for all tenants, except that this one names the
  // registration code for Quillbert and the trip's code for the others.
  const plate = `Vui lòng nhập số xe hoặc mã ${tenant === 'Quillbert' ? 'đăng tài' : 'chuyến'}!`
  const at = situation(tenants[tenant])
  // `applies` sees only the situation and not what is filled in, so this is the full list of
  // possible refusals in their order. The dock is among them even for Ferunbal, whose form has no
  // dock row here.
  expect(demands.filter(({ applies }) => applies(at)).map(({ says }) => says)).toEqual(['Vui lòng chọn loại dock!', plate, ...own])
})

/** A form in which these are chosen and typed. */
function filled(flags: TenantSettings, item: Partial<ItemRegister>, more: Partial<Situation> = {}): RegistrationForm {
  // Each number differs, so a value that is sent tells which property it came from: 7 is `ID`, 71
  // `ValueInt`, 72 `ValueInt1`, 73 `VehicleID` and 74 `VendorID`. All lists of one form share this
  // very object, so changing it through one list changes it in the others.
  const row = { ID: 7, ValueInt: 71, ValueInt1: 72, VehicleID: 73, VendorID: 74, RegNo: '51C-1' }
  const names: ListName[] = [
    'dock',
    'business',
    'carrier',
    'vehicle',
    'customer',
    'supplier',
    'vehicleType',
    'goods',
    'productGroups',
    'stock',
    'gate',
  ]
  const at = situation(flags, more)
  // The cast hides that these lists have nothing but `lstSelected`. Code under test that reads
  // `data` or calls a method of a list would fail here.
  return {
    at,
    item: { ...newItem(at.isVendor), ...item },
    lists: Object.fromEntries(
      names.map(name => [name, { lstSelected: [row] }]),
    ) as unknown as RegistrationForm['lists'],
    opsLocationID: '615',
  }
}

test('blanks are no plate but may be a name; a container is needed only where containers are handled', () => {
  // The dock is already chosen by `filled`, so the plate is the first thing that can be missing.
  expect(missingIn(filled({}, { RegNoInput: '  ' }))?.says).toBe('Vui lòng nhập số xe hoặc mã chuyến!')
  // The single blank passes as a name, which is why the telephone number is the next thing asked
  // for.
  expect(missingIn(filled({}, { RegNoInput: '51C', DriverName: ' ' }))?.says).toBe(phone)
  expect(missingIn(filled({ IsQuillbert: true }, {}, { isVendor: false }))?.says).toBeUndefined()
  const ixo = filled({ IsIXO: true }, { RegNoInput: '51C', DriverName: 'An', DriverTel: '09' })
  // The dock's ID is 7 here, and no container is demanded although none was typed.
  expect(missingIn(ixo)?.says).toBe('Vui lòng nhập nhà phân phối/kho!')
  // With this ID the container is demanded, and it comes before the distributor, which is still
  // missing as well.
  ixo.lists.dock.lstSelected[0].ID = 1042
  expect(missingIn(ixo)?.says).toBe('Vui lòng nhập số Container!')
  const listed = filled(
    { IsFerunbal: true },
    { DriverName: 'An', DriverTel: '09', Note2: '79' },
    { picksVehicle: true },
  )
  // No plate was typed. The row chosen in the list of vehicles stands in for it, until that choice
  // is taken away below.
  expect(missingIn(listed)?.says).toBeUndefined()
  listed.lists.vehicle.lstSelected = []
  expect(missingIn(listed)?.says).toBe('Vui lòng chọn số xe!')
})

// prettier-ignore
test.each<[string, TenantSettings, Partial<Situation>, Partial<ItemRegister>]>([
  ['a plate', {}, {}, { RegNo: 'X1', MasterCode: '', RegisterCode: '', OPSLocationID: 0, TypeOfDockID: 7, CategoryBusinessID: 7, IsOthers: true }],
  ['a trip', {}, { isVendor: false, kind: searchKind.trip }, { RegNo: '', MasterCode: 'X1', OPSLocationID: '615', CategoryBusinessID: -1, IsOthers: false }],
  ['a registration', tenants.Quillbert, {}, { RegNo: 'R', RegisterCode: 'X1', QRCodeDockRegister: 'X1', VendorID: 7, CategoryBusinessID: 7 }],
  ['Tolveg', tenants.Tolveg, {}, { TypeOfDockID: 72, CATTypeOfDockID: 71, CategoryBusinessID: -1 }],
  ['HBR7', tenants.HBR7, {}, { CUSLocationID: 71, CUSGateID: 71 }],
  ['IXO', tenants.IXO, {}, { CategoryBusinessID: -1, TypeOfGroupLoadingID: 71, ListGroupProductID: [71] }],
  ['KWF', tenants.KWF, {}, { CustomerID: 7, CUSPartnerSupplierID: 7, GroupOfVehicleID: 7 }],
  ['Ferunbal', tenants.Ferunbal, {}, { VendorID: 7, RegNo: 'X1', GroupOfVehicleID: 7 }],
  ['a listed vehicle', tenants.Ferunbal, { picksVehicle: true }, { VendorID: 74, VehicleID: 73, RegNo: '51C-1' }],
  ['RWQVixta', tenants.RWQVixta, {}, { VendorID: 7, TypeOfGroupLoadingID: 71 }],
])('what is sent for %s', (_, flags, more, sent) => {
  // Two different plates show which one is used: 'X1' is sent when the main field holds a plate,
  // but 'R' when it holds a registration code. A listed vehicle overrules both with its own
  // '51C-1'.
  const form = filled(flags, { RegNoInput: 'X1', RegNo: 'R' }, more)
  // Every list has a chosen row, so a `CategoryBusinessID` of -1 proves that a choice is not sent
  // when its list is not on the form. Fields that are not named in the table are not checked.
  expect(registrationOf(form)).toMatchObject({ ...sent, AllowUpdateDockRegister: true })
})
