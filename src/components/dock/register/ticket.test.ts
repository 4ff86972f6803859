/*
 * Pins down what is derived from a registration reply: the rows on the screen, the lines on paper,
 * the offer to combine trips and the link for external registration. One base reply feeds the
 * ticket cases, and ticket and printed vary it by tenant flags or single fields, so a difference
 * between expected lists comes from that variation. The last test changes a shared object for a
 * moment and puts it back.
 */
import { outside } from '@/app/addresses'
import { expect, test, vi } from 'vitest'
import type { RegisterReply } from '@/records/dock-registration'
import type { SysSetting } from '@/records/settings'
import type { TenantSettings } from '@/services/session/setting.service'
import { factsOf } from '../card-rows'
import { offerOf } from './combine-trips'
import { hardKey, registrationLink } from './external-registration'
import { layoutFor, layouts, linesOf } from './paper'
import { calledRows, ticketNumbers, ticketRows, ticketsOf } from './ticket'

// Vitest hoists this call above the imports, so ticketsOf already gets the stub. Returning the
// text with a prefix lets a test see which code went into the picture.
vi.mock('@/services/code/qr-image', () => ({ generateQrCode: (text: string) => `QR ${text}` }))

/**
 * Several values are chosen for edge cases. 1.005 is stored slightly too low and would round to 1
 * without the epsilon in tons; the plate is in lower case to show which layouts capitalise it; the
 * repeated product must appear once, and the one without a code must get no dash.
 */
const reply: RegisterReply = {
  Error: '',
  StockName: 'Kho 2',
  StockAddress: 'Số 8',
  DITOMasterID: 12,
  DITOMasterCode: 'CO1',
  SortCode: '57',
  RegisterDate: '2026-08-31T08:05:00',
  DriverName: 'Tư',
  DriverAssistantName: 'Phúc',
  DriverCard: '079',
  RegNo: '51c-1',
  TonTranfer: 1.005,
  ProductTypeName: 'Sữa',
  TypeOfProductLoading: 'Pallet',
  VendorCode: 'HL',
  VendorShortName: 'Hoàng Long',
  VendorFullName: 'Cty HL',
  DockSchedulingFlowName: 'Tải',
  ShipmentTypeName: 'Rời',
  LocationToName: 'NPP',
  GroupProductName: 'Sữa',
  QuantityString: '320 thùng',
  TypeOfDockName: 'Lấy',
  Note1: '2T',
  Note2: '79',
  RegisterCode: 'RE1',
  SortCodeGateCalling: '41',
  ListProduct: [
    { ProductName: 'Sữa', UserDefine8: 'S1' },
    { ProductName: 'Sữa', UserDefine8: 'S1' },
    { ProductName: 'Gạo', UserDefine8: '' },
  ],
}
/**
 * The first ticket is the reply itself, as ticketsOf puts the children after it.
 */
const ticket = (more: Partial<RegisterReply> = {}, tenant: TenantSettings = {}, isVendor = false) =>
  ticketsOf({ ...reply, ...more }, tenant, isVendor)[0]
/**
 * The second flag matters only together with the first: the row LOẠI HÌNH needs both.
 */
const registersOnly: SysSetting = {
  IsMobileDistributionOnlyUsesMobileDriverReceiveTripAndRegister: true,
  IsMobileShowInfoShipmentTypeNameMasterLocation: true,
}

// prettier-ignore
test.each<[string, TenantSettings, SysSetting, string[]]>([
  ['usually', {}, {}, ['NGÀY 31/08/2026', 'MÃ CHUYẾN CO1', 'TÀI XẾ Tư', 'SỐ XE 51c-1', 'TẢI TRỌNG HÀNG HÓA 1.01 TẤN', 'LOẠI LOADING Pallet', 'KHO Kho 2', 'NHÀ PHÂN PHỐI NPP']],
  ['for Tolveg', { IsTolveg: true }, {}, ['NGÀY 31/08/2026', 'MÃ CHUYẾN CO1', 'TÀI XẾ Tư', 'SỐ XE 51c-1', 'TẢI TRỌNG HÀNG HÓA 1.01 TẤN', 'LOẠI LOADING Pallet', 'KHO Kho 2']],
  ['for Jexlar', { IsJexlar: true }, {}, ['NGÀY 31/08/2026', 'MÃ CHUYẾN CO1', 'TÀI XẾ Tư', 'SỐ XE 51c-1', 'KHO Kho 2', 'PHỤ LÁI XE Phúc', 'SỐ TẤN LẤY 1.01 TẤN']],
  ['for Ferunbal', { IsFerunbal: true }, {}, ['NGÀY 31/08/2026', 'MÃ CHUYẾN CO1', 'TÀI XẾ Tư', 'SỐ XE 51c-1', 'TẢI TRỌNG HÀNG HÓA 1.01 TẤN', 'LOẠI LOADING Pallet', 'KHO Kho 2', 'NHÀ PHÂN PHỐI NPP', 'GIỜ ĐĂNG TÀI 08:05']],
  ['where drivers only register', {}, registersOnly, ['NGÀY 31/08/2026', 'TÀI XẾ Tư', 'SỐ XE 51c-1', 'TẢI TRỌNG HÀNG HÓA 1.01 TẤN', 'LOẠI HÀNG Sữa', 'KHO Kho 2', 'NHÀ VẬN TẢI Hoàng Long', 'LUỒNG TÀI Tải', 'LOẠI HÌNH Rời']],
])('the ticket %s', (_, tenant, settings, rows) => {
  // The tenant goes in twice, since ticketsOf uses it to derive the ticket and the row conditions
  // read it from the host.
  const facts = factsOf(ticketRows, ticket({}, tenant), { tenant, settings })
  expect(facts.map(([label, value]) => `${label} ${value}`)).toEqual(rows)
})

test('who has priority sees it, and who was called last; two tickets tell their trips apart', () => {
  // The rows for priority and for the last call appear only under this setting; with empty
  // settings calledRows would give nothing.
  const host = { tenant: {}, settings: registersOnly }
  const numbers = (more: RegisterReply) => [ticketNumbers, calledRows].map(rows => factsOf(rows, ticket(more), host))
  expect(numbers({})).toEqual([[['STT', '57']], [['STT', '41']]])
  // Priority adds a row to the driver's own numbers but replaces the called one: 57 stays beside
  // UT1, while 41 gives way to UT0.
  expect(numbers({ PriorityCode: 'UT1', PriorityCodeGateCalling: 'UT0' })).toEqual([
    [
      ['STT', '57'],
      ['STT ƯU TIÊN', 'UT1'],
    ],
    [['STT ƯU TIÊN', 'UT0']],
  ])
  // The child has only a MasterCode, so its row tests the fallback from DITOMasterCode. Two
  // tickets make count 2, which brings back the trip code that this setting hides on a single
  // ticket.
  const both = ticketsOf({ ...reply, ListDockRegisterChild: [{ DITOMasterID: 13, MasterCode: 'CO2' }] }, {}, false)
  expect(both.map(one => factsOf(ticketRows, one, host)[1])).toEqual([
    ['MÃ CHUYẾN', 'CO1'],
    ['MÃ CHUYẾN', 'CO2'],
  ])
})

/** What stands on a ticket, line by line. */
function printed(tenant: TenantSettings, more: Partial<RegisterReply> = {}, isPrinted = true) {
  const layout = layoutFor(tenant)
  // Months count from zero, so this is 1 September. It differs from the RegisterDate of 31 August,
  // so that a layout printing the wrong one of the two is noticed.
  const paper = { ...ticket(more, tenant), openedAt: new Date(2026, 8, 1, 9, 30) }
  // Pieces of one line are joined by a bar, and a piece without label or value adds an empty text.
  // That is why 'Số tấn lấy:' and '1.01 Tấn' stand apart in the expected lines.
  return linesOf(layout, paper, isPrinted).map(({ pieces }) =>
    pieces.map(({ label = '', value }) => label + (value?.(paper) ?? '')).join(' | '),
  )
}
const head = ['PHIẾU ĐĂNG TÀI', 'Site: Số 8', 'Ngày: 31/08/2026 | Số tài: 57']
/**
 * Shared by Jexlar and KWF, whose layout capitalises the plate; the usual one prints it as it was
 * entered. The Ferunbal case sets IsJexlar as well, to show that Ferunbal takes precedence.
 */
const load = [
  'Biển số xe: 51C-1 | Mã chuyến: CO1',
  'Đơn vị vận tải: Cty HL',
  'Tên sản phẩm: Sữa - S1, Gạo',
  'Số tấn lấy: | 1.01 Tấn',
]

// prettier-ignore
test.each<[string, TenantSettings, string[]]>([
  ['usual', {}, [...head, 'Đơn vị vận tải: HL', 'Biển số xe: 51c-1', 'Loại dock: Lấy - Pallet']],
  ['Ferunbal', { IsFerunbal: true, IsJexlar: true }, [...head, 'Giờ: 08:05 | Đơn vị vận tải: HL', 'Biển số xe: 51c-1', 'Loại dock: Lấy - Pallet']],
  ['Tolveg', { IsTolveg: true }, ['PHIẾU ĐĂNG TÀI', 'Kho 2', '57', 'Ngày in: 01/09/2026 | Giờ in: 09:30', 'Đơn vị vận tải: HL', 'Tên tài xế: Tư', 'Số CMND: 079', 'Thông tin lấy hàng:', 'DOCK: ', 'Số xe: 51c-1', 'Tên hàng: Sữa', 'Số lượng: 320 thùng', 'Hình thức vận chuyển: Pallet', 'Vị trí lấy hàng: ']],
  ['Jexlar', { IsJexlar: true }, ['NHÀ MÁY JEXLAR', 'Số 8', 'PHIẾU ĐĂNG TÀI', 'Số tài: 57', 'Ngày: 31/08/2026', ...load]],
  ['KWF', { IsKWF: true }, ['Kho 2', 'Số 8', 'PHIẾU ĐĂNG TÀI', 'Số tài: 57', 'Ngày: 31/08/2026', ...load]],
])('the printed ticket: %s', (_, tenant, lines) => expect(printed(tenant)).toEqual(lines))

test('a vehicle without a trip shows what it carries, and one from outside its code', () => {
  // isForTrip treats null as 0, so the ticket counts as having no trip.
  const none = { DITOMasterID: null }
  // Skips the three lines of the head. The load from Note1 takes the place of the carrier, and the
  // dock type loses its loading kind.
  expect(printed({}, none).slice(3)).toEqual(['Biển số xe: 51c-1', 'Trọng tải: 2T', 'Loại dock: Lấy'])
  // The licence number appears only when the lines are not meant for printing.
  expect(printed({}, none, false)).toContain('Số bằng lái: 79')
  expect(printed({ IsFerunbal: true }, none)).toContain('Giờ: 08:05')
  // Inside this test the name hides the imported object. A weight of 0 passes through tons
  // unchanged, and the expected end has no weight line between products and code.
  const outside = { ...none, IsOthers: true, TonTranfer: 0 }
  expect(printed({ IsKWF: true }, outside).slice(-2)).toEqual(['Tên sản phẩm: Sữa - S1, Gạo', 'Mã đăng tài: RE1'])
  expect(ticket(outside, { IsKWF: true }).qrCode).toBe('QR RE1')
  // The assertion is needed because copies is optional in a layout. Only dock type 2 gives a
  // single copy; 1 and an absent value give two.
  const copies = (TypeOfDockCustomID?: number) =>
    layouts.tolveg.copies!({ ...ticket({ TypeOfDockCustomID }), openedAt: new Date() })
  expect([copies(), copies(1), copies(2)]).toEqual([2, 2, 1])
})

test('an offer says which trips it means, and whether it can be declined', () => {
  // The registering trip is always 12, so the listed IDs decide whether the offer concerns that
  // same trip or others.
  const trips = (...IDs: number[]) => ({
    StockName: 'Kho 2',
    DITOMasterID: 12,
    ListTrip: IDs.map(MasterID => ({ MasterID, OPSLocationID: 1 })),
  })
  // The list holds only the trip itself, so the offer can be declined even though the reply asks
  // for force.
  expect(offerOf({ ...trips(12), IsForceCombineOtherTrips: true })).toEqual({
    message:
      'Trong chuyến có nhận hàng tại Kho 2 có thể kết hợp sau khi giao hàng. Bạn có muốn kết hợp đăng tài giao hàng và lấy hàng trong chuyến?',
    isForced: false,
  })
  // Trip 13 is another one: the text counts 1 listed trip and 2 with the driver's own, and asks
  // for confirmation instead of consent.
  expect(offerOf({ ...trips(13), IsForceCombineOtherTrips: true })).toEqual({
    message:
      'Có 1 chuyến nhận hàng tại Kho 2 có thể kết hợp sau khi giao hàng. Xác nhận kết hợp đăng tài cho 2 chuyến?',
    isForced: true,
  })
  // With 12 and 13 listed both are counted, and without the force flag the driver is asked.
  expect(offerOf(trips(12, 13)).message).toMatch(/^Có 2 chuyến .* Bạn có muốn/)
})

test('the link for the phones of others proves its warehouse and its day', () => {
  // The expected texts are fixed, so a change in how the key is derived shows up here.
  expect(hardKey('K 01', '2026-08-31', 'khóa')).toBe('JIdDdFIHi0GrD7yUMpTwsz8ECjJBHPZ8AH5P0xHGHXLRz2cbdBan6wBKzg7Pys3L')
  expect(hardKey('K01', '2026-08-31')).toBe('dUUz62ifDIu1FHNJnrTuF5m8zEhQhd3EsOCqBGNqlEpJmnjWWfATOprMfgOlvWuo')
  const settings = {
    ScanQrCodeForExternalRegistrationPublicLink: 'https://kho.example//',
    ScanQrCodeForExternalRegistrationSecretKey: 'khóa',
  }
  // The two slashes that end the configured link must become one before the path. The ampersand in
  // the name has to be encoded, or it would start a new parameter.
  expect(registrationLink({ LocationCode: 'K 01', LocationName: 'Kho Bắc & Nam' }, settings, '2026-08-31')).toBe(
    'https://kho.example/dang-tai?WarehouseName=Kho%20B%E1%BA%AFc%20%26%20Nam&Date=2026-08-31&HardKey=JIdDdFIHi0GrD7yUMpTwsz8ECjJBHPZ8AH5P0xHGHXLRz2cbdBan6wBKzg7Pys3L',
  )
  const { registrationVector } = outside
  // A vector of unusable length must leave the key empty and still give a link, not throw.
  Object.assign(outside, { registrationVector: 'too short' })
  expect(registrationLink({ LocationCode: 'K 01' }, settings, '2026-08-31')).toMatch(/&HardKey=$/)
  // The object is shared by the whole module graph, so later callers need the original vector
  // back.
  Object.assign(outside, { registrationVector })
})
