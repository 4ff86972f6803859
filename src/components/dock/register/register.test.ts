/*
 * Runs the registration screens in the whole app against a test server, from the taps of a user to
 * the turns that the server keeps. `open` starts the app for one tenant and user and hands back
 * the helpers with which a test taps, types and picks. Tests then compare the texts on the screen,
 * the bodies that were posted and the server's own list of turns, since one turn may take several
 * requests. Faults are set on the server beforehand, either in `prepare` or just before the tap
 * that should meet them.
 */
import { screen, waitFor, within } from '@testing-library/dom'
import { beforeEach, expect, test, vi } from 'vitest'
import { turnsOf } from '../../../../server/data/dock-turns'
import { tripID } from '../../../../server/data/trips'
import { openApp, type TestTenant } from '../../../../tests/open-app'
import { scanCode } from '@/flows/scan-code'
import type { SysSetting } from '@/records/settings'
import { apiService } from '@/services/api/api.service'
import { goBack, goState, reloadState } from '@/services/navigation'
import { settingService, type TenantSettings } from '@/services/session/setting.service'
import { tapTimer } from '@/services/tap-timer'

// The scanner gives nothing unless a test queues a code for it.
vi.mock('@/flows/scan-code', () => ({ scanCode: vi.fn() }))
// The image's address contains the coded text itself, so a test can read the link back from `src`.
vi.mock('@/services/code/qr-image', () => ({ generateQrCode: (text: string) => `data:${encodeURIComponent(text)}` }))
// The tap timer is shared by all tests of this file, so a tap at the end of one would otherwise
// carry over into the next.
beforeEach(() => void (tapTimer.isTapped = false))

/**
 * Options that are not named here are passed on to the state as its parameters, such as
 * `masterCode` or `autoRegister`.
 */
interface Opening {
  flags?: TenantSettings
  settings?: SysSetting
  prepare?: (server: TestTenant) => unknown
}

async function open(
  state: 'dock-manage-home' | 'dock-manage-vendor',
  as: string,
  { flags, settings, prepare, ...params }: Opening & Record<string, unknown> = {},
) {
  const { tenant, user } = await openApp(state, {
    as,
    params,
    // The tenant's flags and settings are put in place first, so a test's own `prepare` can rely
    // on them or change them.
    prepare(site, server) {
      Object.assign(settingService.data, flags)
      site.settings = settings
      prepare?.(server)
    },
  })
  // Taps buttons one after the other, waiting for each to appear. The timer's flag is cleared
  // before every click, so none starts with what the click before has left.
  const tap = async (...names: (string | RegExp)[]) => {
    for (const name of names) {
      tapTimer.isTapped = false
      // Of several buttons with the same name the last in the document is taken, which is how a
      // dialog's button can be preferred to one on the page beneath it.
      await user.click((await screen.findAllByRole('button', { name })).at(-1)!)
    }
  }
  // Labels are matched whole, so a field that has to be filled in needs its star, as in 'SỐ XE *'.
  // Text is added to what the field already holds; a test that corrects a field clears it first.
  const type = async (fields: Record<string, string>) => {
    for (const [label, text] of Object.entries(fields)) await user.type(await screen.findByLabelText(label), text)
  }
  // The label is a pattern because the button's name also contains other text, such as the present
  // choice.
  const pick = async (label: RegExp, row: string | RegExp) => {
    await tap(label)
    await user.click(await screen.findByRole('option', { name: row }))
  }
  // All requests to this operation, from the first on. Looking up a registration code uses it too,
  // so the count here is not the number of registrations.
  const posted = () => tenant.calls('DockScheduling_Register').map(body => (body as { filter: object }).filter)
  // `turns` is the server's live array and grows during a test. Tests therefore keep its length in
  // `before` and not a reference to compare with.
  return { tenant, user, tap, type, pick, posted, turns: tenant.tenants[0].data(turnsOf) }
}
const said = (text: string | RegExp) => screen.findByText(text)
/**
 * Reads at once and throws if the field is not there, so it has to be wrapped in `waitFor` where
 * the form is still changing.
 */
const valueOf = (label: string) => screen.getByLabelText<HTMLInputElement>(label).value

/** As the stop's button opens the form. */
const fromStop = (autoRegister: boolean) => ({
  masterCode: 'DANG-TAI-1',
  opsLocationID: tripID('DANG-TAI-1') * 100 + 1,
  locationID: 501,
  autoRegister,
})
/**
 * What is typed into the form of a tenant without flags. The dock is left out on purpose of the
 * first refusal below, and is picked separately.
 */
const outside = {
  'SỐ XE': '86D-12345',
  'HỌ TÊN TÀI XẾ': 'An',
  'SỐ ĐIỆN THOẠI': '09',
  'NPP/KHO': 'Kho',
  'TRỌNG TẢI': '2T',
  'SỐ BẰNG LÁI': '79',
}

test('a driver who comes from his stop is registered once, as soon as the form has what it needs', async () => {
  const { tap, posted, turns } = await open('dock-manage-home', 'registering', {
    ...fromStop(true),
    // The docks come 0.2 seconds late. The `TypeOfDockID` of 1 in the request below shows that the
    // automatic registration waited for them.
    prepare: server => server.answer('SYSVarTypeOfDockHome_List', { fault: 'late', seconds: 0.2, times: 1 }),
  })
  const before = turns.length
  await said(/Có 1 chuyến nhận hàng tại Kho Bình Dương 2/)
  // The array has to have exactly one entry, so a second automatic request would fail here. The
  // plate is empty because the trip's code identifies the vehicle.
  expect(posted()).toMatchObject([
    { MasterCode: 'DANG-TAI-1', RegNo: '', TypeOfDockID: 1, AllowUpdateDockRegister: true },
  ])
  await tap('Không kết hợp')
  await said('THÔNG TIN PHIẾU')
  // The empty object matches whatever the first request was. The second one refers to the stop of
  // the turn that was just booked, so two requests leave a single new turn.
  expect(posted()).toMatchObject([{}, { ActionType: 'unCombine', OPSLocationID: turns.at(-1)!.at!.stop.ID }])
  expect(turns).toHaveLength(before + 1)

  // Later news starts the screen afresh: the vehicle may have left.
  reloadState()
  // The ticket has to go before the form is looked at, or the old screen could satisfy the next
  // check.
  await waitFor(() => expect(screen.queryByText('THÔNG TIN PHIẾU')).toBeNull())
  await waitFor(() => expect(valueOf('MÃ CHUYẾN')).toBe('DANG-TAI-1'))
  goState('main')
  goBack()
  await waitFor(() => expect(valueOf('MÃ CHUYẾN')).toBe('DANG-TAI-1'))
  // Gives a wrongly repeated automatic registration time to be sent. Without this pause the count
  // of two could be read too early.
  await new Promise(resolve => setTimeout(resolve, 50))
  expect(posted()).toHaveLength(2)
})

test('whoever chooses none of several trips is asked again; a refused choice stays open', async () => {
  // Trip A gets the `OPSLocationID` 70 and trip B 71. Four destinations are one more than the card
  // shows before 'Xem thêm' is tapped.
  const trips = ['A', 'B'].map((MasterCode, i) => ({
    MasterID: i,
    MasterCode,
    OPSLocationID: 70 + i,
    ListLocationTo: ['1', '2', '3', '4'].map(LocationName => ({ LocationName })),
  }))
  const { tenant, user, tap, posted } = await open('dock-manage-home', 'registering', fromStop(false))
  // This answer forces a combination, so the button that declines it must be missing from the
  // question.
  tenant.answer('DockScheduling_Register', () => ({
    Error: '',
    ListTrip: trips,
    OPSLocationID: 9,
    IsForceCombineOtherTrips: true,
  }))
  await tap('ĐĂNG KÝ')
  await said(/^Có 2 chuyến .* Xác nhận/)
  expect(screen.queryByRole('button', { name: 'Không kết hợp' })).toBeNull()
  // Opens the choice of trips, leaves it with 'Hủy', and is then asked the same question again,
  // from which the choice is opened a second time.
  await tap('Kết hợp', 'Hủy', 'Kết hợp')

  const card = (await said('B')).closest<HTMLElement>('.card')!
  expect(card.textContent).not.toContain('4')
  await user.click(within(card).getByRole('button', { name: 'Xem thêm' }))
  expect(card.textContent).toContain('4')
  // The refusal is shown in a dialog above the choice. After 'OK' the same button still works,
  // which proves that the choice was not closed.
  tenant.answer('DockScheduling_Register', () => ({ Error: 'Chuyến đã hủy' }))
  await tap('KẾT HỢP')
  await said('Chuyến đã hủy')
  await tap('OK')
  tenant.answer('DockScheduling_Register', () => ({ Error: '', SortCode: '99', TypeOfRegister: 'CombineOtherTrip' }))
  await tap('KẾT HỢP')
  await said('CHUYẾN KẾT HỢP ĐĂNG TÀI')
  expect(screen.queryByRole('dialog')).toBeNull()
  // The 9 comes from the server's first answer, and 71 is trip B.
  expect(posted().at(-1)).toMatchObject({
    ActionType: 'combine',
    OPSLocationID: 9,
    CombineOPSLocationID: 71,
    CombineTypeOfDockID: 1,
    CombineCATTypeOfDockID: 1,
  })
})

test('an answer that is refused or lost takes nothing away, and a second try books nothing twice', async () => {
  const { tenant, tap, type, pick, turns } = await open('dock-manage-vendor', 'guard')
  await type(outside)
  await tap('ĐĂNG KÝ')
  await said('Vui lòng chọn loại dock!')
  await tap('OK')
  await pick(/LOẠI DOCK/, 'Xuất kho')
  // Counted before three attempts: one that is refused, one whose answer is lost, and one that
  // finds the vehicle registered. Together they may add only one turn.
  const before = turns.length
  tenant.answer('writes', { fault: 'refused', text: 'Kho đã đóng', times: 1 })
  await tap('ĐĂNG KÝ')
  await said('Kho đã đóng')
  expect(screen.queryByText('THÔNG TIN PHIẾU')).toBeNull()
  // The server does book this turn and only its answer fails to arrive, so the next try is told
  // that the vehicle is already registered.
  tenant.answer('writes', { fault: 'lost', times: 1 })
  await tap('ĐĂNG KÝ', 'OK')
  // The failure has left the typed fields as they were, so the driver can simply try again.
  expect(valueOf('HỌ TÊN TÀI XẾ')).toBe('An')
  await tap('ĐĂNG KÝ')
  await said(/đã đăng tài/)
  await tap('IN LẠI PHIẾU', 'Đóng', /XÓA/)
  await waitFor(() => expect(screen.queryByText('THÔNG TIN PHIẾU')).toBeNull())
  expect(turns).toHaveLength(before + 1)

  // An answer without any of the expected fields must end in a message, not in an empty ticket.
  tenant.answer('DockScheduling_Register', () => ({}))
  await tap('ĐĂNG KÝ')
  await said('Không xác định')
})

test('whoever corrects the plate after a lost answer learns once that the first vehicle may have a turn, too', async () => {
  const { tenant, user, tap, type, pick } = await open('dock-manage-vendor', 'guard')
  await type(outside)
  await pick(/LOẠI DOCK/, 'Xuất kho')
  tenant.answer('writes', { fault: 'lost', times: 1 })
  await tap('ĐĂNG KÝ', 'OK')
  // The first correction brings the warning about 86D-12345, whose turn may exist after the lost
  // answer. The second follows a registration that was answered, so there is nothing left to warn
  // of.
  for (const plate of ['86D-54321', '86D-2']) {
    await user.clear(screen.getByLabelText('SỐ XE'))
    await type({ 'SỐ XE': plate })
    await tap('ĐĂNG KÝ')
    await said(plate)
    if (plate === '86D-2') expect(screen.queryByRole('dialog')).toBeNull()
    else {
      await said(/^Có thể 86D-12345 cũng đã được đăng tài/)
      await tap('OK')
    }
  }
})

test('Enter after a plate does not register it with the driver of the vehicle before', async () => {
  const { user, tap, type, pick, posted } = await open('dock-manage-vendor', 'guard')
  await type(outside)
  await pick(/LOẠI DOCK/, 'Xuất kho')
  await tap('ĐĂNG KÝ')
  await said('THÔNG TIN PHIẾU')
  // Cleared so that a leftover of the tap on 'ĐĂNG KÝ' cannot be what keeps Enter from
  // registering.
  tapTimer.isTapped = false
  await user.clear(screen.getByLabelText('SỐ XE'))
  await type({ 'SỐ XE': '86D-2{Enter}' })
  // The name and telephone number still belong to the vehicle before, so the single request is the
  // one made by the button.
  expect(posted()).toHaveLength(1)
})

test('a registration code fills the form and registers nothing; then it does', async () => {
  const { tap, pick, posted, turns } = await open('dock-manage-vendor', 'guard', { flags: { IsQuillbert: true } })
  const [turn] = turns
  // Three scans in turn: one that yields nothing, a code that the server does not know, and the
  // code of an existing turn.
  vi.mocked(scanCode)
    .mockResolvedValueOnce(undefined)
    .mockResolvedValueOnce('RE000000')
    .mockResolvedValueOnce(`RE0${turn.ID}`)
  await tap('Quét mã', 'Quét mã')
  await said(/Không tìm thấy mã đăng tài/)
  await tap('OK', 'Quét mã')
  await waitFor(() => expect(valueOf('SỐ XE/CONTAINER *')).toBe(turn.plate))
  expect(valueOf('HỌ TÊN TÀI XẾ')).toBe(turn.driver.name)
  // Elsewhere its vehicles are listed.
  await pick(/NHÀ VẬN TẢI/, 'Vận tải Hoàng Long')
  // Taken after the lookups, so the difference below covers only the tap on 'ĐĂNG KÝ'.
  const before = turns.length
  await tap('ĐĂNG KÝ')
  await said('THÔNG TIN PHIẾU')
  // The scan without a result sent nothing. The two lookups have the flag false, and only the
  // registration itself has it true.
  expect(posted().map(filter => 'AllowUpdateDockRegister' in filter && filter.AllowUpdateDockRegister)).toEqual([
    false,
    false,
    true,
  ])
  expect(posted().at(-1)).toMatchObject({
    RegisterCode: `RE0${turn.ID}`,
    QRCodeDockRegister: `RE0${turn.ID}`,
    VendorID: 81,
  })
  expect(turns).toHaveLength(before + 1)
})

test('a list that did not come is asked for again, and stops nobody who can do without it', async () => {
  const { tap, type, pick, posted } = await open('dock-manage-vendor', 'guard', {
    flags: { IsIXO: true },
    prepare(server) {
      // Without `times` this list fails at every attempt. IXO's form has no row for it, so the
      // registration goes out with -1 in its place.
      server.answer('ALL_CATTypeOfCategory_Business', { fault: 500 })
      // The first failure stays untold because 'dock' is among the silent lists. 'ĐĂNG KÝ' and the
      // tap on the list show the next two, and the fourth attempt brings the docks.
      server.answer('SYSVarTypeOfDockVendor_List', { fault: 500, times: 3 })
    },
  })
  // IXO's form has no field for the load, and `type` would wait for it in vain. Its carrier is a
  // text field, not a list.
  const { 'TRỌNG TẢI': _, ...fields } = outside
  await type({ ...fields, 'NHÀ VẬN TẢI': 'HL' })
  await pick(/LOẠI HÀNG/, 'Hàng rời')
  await pick(/NHÓM HÀNG/, 'Sữa')
  await tap('Áp dụng', 'ĐĂNG KÝ')
  await said(/Máy chủ gặp lỗi/)
  await tap('OK', /LOẠI DOCK/)
  await said(/Máy chủ gặp lỗi/)
  await tap('OK')
  await pick(/LOẠI DOCK/, 'Xuất kho')
  await tap('ĐĂNG KÝ')
  await said('THÔNG TIN PHIẾU')
  expect(posted()).toMatchObject([{ CategoryBusinessID: -1 }])
})

test('a list that fails after the driver has gone disturbs nobody who types elsewhere', async () => {
  const { tenant, type } = await open('dock-manage-vendor', 'guard', {
    flags: { IsKWF: true },
    // The customers are not among the silent lists, so on the form that asked for them this
    // failure would open a dialog.
    prepare: server => server.answer('DockCustomer_List', { fault: 500, seconds: 0.5, times: 1 }),
  })
  await said('KHÁCH HÀNG')
  goState('dock-manage-home')
  await waitFor(() => expect(screen.queryByText('KHÁCH HÀNG')).toBeNull())
  await type({ 'SỐ XE': '51C' })
  expect(tenant.calls('DockCustomer_List')).toHaveLength(1)
  // Longer than the half second after which the list fails, so the failure has arrived by the time
  // the dialog is looked for.
  await new Promise(resolve => setTimeout(resolve, 700))
  expect(screen.queryByRole('dialog')).toBeNull()
  expect(valueOf('SỐ XE')).toBe('51C')
})

test('a trip that is looked up fills the form', async () => {
  const { tap, type, posted } = await open('dock-manage-vendor', 'guard', { flags: { IsRWQVixta: true } })
  await said('Quản lý đăng ký vào cổng')
  await tap('Tìm chuyến')
  await said('Vui lòng nhập mã chuyến!')
  await tap('OK')
  await type({ 'MÃ CHUYẾN': 'DANG-TAI-2' })
  await tap('Tìm chuyến')
  await waitFor(() => expect(valueOf('SỐ CONTAINER')).toBe('TCLU4821003'))
  expect(screen.getByRole('button', { name: /NHÀ VẬN TẢI/ }).textContent).toContain('Nam Tiến')
  // Unlike the lookup of a registration code, that of a trip does not use the operation that
  // registers.
  expect(posted()).toEqual([])
})

test('a trip that is looked up ends the choice of a vehicle', async () => {
  const { tap, type, pick, posted } = await open('dock-manage-vendor', 'guard', { flags: { IsRWQVixta: true } })
  await pick(/NHÀ VẬN TẢI/, 'Vận tải Hoàng Long')
  // This carrier's vehicles are listed, so 'SỐ XE' is a button here. After the lookup it has to be
  // a text field again, which is what the search by label below relies on.
  await pick(/SỐ XE/, '51C-678.90')
  await type({ 'MÃ CHUYẾN': 'DANG-TAI-2' })
  await tap('Tìm chuyến')
  const plate = await screen.findByLabelText<HTMLInputElement>('SỐ XE *')
  const RegNo = plate.value
  // Makes sure that the lookup filled in a plate at all; two empty values would otherwise pass as
  // equal below.
  expect(RegNo).toMatch(/^\d+C/)
  await pick(/LOẠI DOCK/, 'Xuất kho')
  await pick(/LOẠI HÀNG/, 'Hàng rời')
  await tap('ĐĂNG KÝ')
  await said('THÔNG TIN PHIẾU')
  // This form has no row for the driver's card, so a number left over from the listed vehicle
  // would be sent without anyone seeing it.
  expect(posted()).toMatchObject([{ RegNo, DriverCard: '' }])
  expect(posted()[0]).not.toHaveProperty('VehicleID')
})

test('a single carrier that comes late takes away nothing that was typed, and no plate goes out unseen', async () => {
  const typed = { 'SỐ XE *': '86D-12345', 'HỌ TÊN TÀI XẾ': 'An', 'SỐ ĐIỆN THOẠI': '09' }
  const { tenant, tap, type, pick, posted } = await open('dock-manage-vendor', 'guard', {
    flags: { IsFerunbal: true },
    prepare(server) {
      // Holds the carriers back until the telephone number is typed. Being the only one, the
      // carrier then lists its vehicles without a tap, and the typed plate's field turns into a
      // list.
      server.answer('DockVendor_List', async () => {
        await vi.waitFor(() => expect(valueOf('SỐ ĐIỆN THOẠI')).toBe('09'))
        return [{ ID: 81, ShortName: 'Hoàng Long', IsDockRegisterSelectVehicleFromCategory: true }]
      })
      // A single vehicle would be chosen ahead, but not while a typed plate is in the record.
      // Hence the request to choose one below, although the plate 86D-12345 was typed.
      server.answer('DockVendor_ListVehicle', () => [{ ID: 5, VehicleID: 5, VendorID: 81, RegNo: '51C-1' }])
    },
  })
  await type(typed)
  await screen.findByRole('button', { name: /SỐ XE/ })
  await waitFor(() => expect(tenant.calls('DockVendor_ListVehicle')).toHaveLength(1))
  expect([valueOf('HỌ TÊN TÀI XẾ'), valueOf('SỐ ĐIỆN THOẠI')]).toEqual(['An', '09'])
  await type({ 'SỐ BẰNG LÁI': '79' })
  await pick(/LOẠI DOCK/, 'Xuất kho')
  await tap('ĐĂNG KÝ')
  await said('Vui lòng chọn số xe!')
  expect(posted()).toEqual([])
  await tap('OK')
  await pick(/SỐ XE/, '51C-1')
})

test('a carrier with vehicles of its own fills in their drivers, and takes them away again', async () => {
  const { pick } = await open('dock-manage-vendor', 'guard', { flags: { IsFerunbal: true } })
  await pick(/NHÀ VẬN TẢI/, 'Vận tải Hoàng Long')
  await pick(/SỐ XE/, '51C-678.90')
  expect(valueOf('HỌ TÊN TÀI XẾ')).toBe('Trần Văn Tư')
  // The types of vehicle may come later than the choice of the vehicle, whose type is kept until
  // then.
  await waitFor(() => expect(screen.getByRole('button', { name: /LOẠI XE/ }).textContent).toContain('1,5 tấn'))
  await pick(/NHÀ VẬN TẢI/, 'Vận tải Nam Tiến')
  // The new carrier has no listed vehicles, so the plate is a text field again, emptied together
  // with the driver that came with the old vehicle.
  expect([valueOf('SỐ XE *'), valueOf('HỌ TÊN TÀI XẾ')]).toEqual(['', ''])

  // Each supplier belongs to a customer.
  await pick(/NHÀ CUNG CẤP/, 'Đại lý Minh Phát')
  // No customer was chosen, so the supplier brings his own with him. Another customer then drops
  // that supplier, and the button falls back to its placeholder.
  expect(screen.getByRole('button', { name: /KHÁCH HÀNG/ }).textContent).toContain('Minh Phát')
  await pick(/KHÁCH HÀNG/, 'Bình An Mart')
  expect(screen.getByRole('button', { name: /NHÀ CUNG CẤP/ }).textContent).toContain('Chọn')
})

// The radius is 500 metres and includes its edge: 501 is refused, while 500 gets as far as the
// next demand, the dock. A distance of -1 leads to the request to switch on GPS.
test.each([
  [-1, 'Vui lòng bật GPS điện thoại để thao tác chức năng này.'],
  [501, 'Không thể thao tác đăng tài vì xe không nằm trong bán kính đã thiết lập so với kho'],
  [500, 'Vui lòng chọn loại dock!'],
])('drivers from outside register near the warehouse only (%i metres)', async (metres, text) => {
  vi.spyOn(apiService, 'checkDistance').mockReturnValue(metres)
  const settings = { IsDockConstraintGPSForVendorDriver: true, DockConstraintGPSForVendorDriverRadius: 500 }
  const { tap, posted } = await open('dock-manage-vendor', 'guard', { settings })
  await tap('ĐĂNG KÝ')
  await said(text)
  expect(posted()).toEqual([])
})

test('a driver may register on his own phone', async () => {
  const { tap } = await open('dock-manage-vendor', 'guard', {
    settings: { AllowScanQrCodeForExternalRegistrationPublicLink: true },
  })
  await tap('Dùng QRCode để đăng tài')
  const code = await screen.findByRole<HTMLImageElement>('img', { name: 'Mã QR đăng tài' })
  expect(decodeURIComponent(code.src)).toContain('/dang-tai?WarehouseName=Kho%20B%C3%ACnh')
  // Moves the date only, so that the renewed code shows another day than before. Months count from
  // 0, which makes this 2 January.
  vi.setSystemTime(new Date(2030, 0, 2))
  await tap('Cập nhật')
  await said('02/01/2030')
})

test('the warehouse of the stop is chosen, and its gate is left to the driver', async () => {
  const { tap, pick, posted } = await open('dock-manage-home', 'registering', {
    ...fromStop(false),
    flags: { IsHBR7: true },
  })
  // `fromStop` passes the location 501, by which the warehouse is found among the loaded ones.
  await waitFor(() => expect(screen.getByRole('button', { name: /KHO ĐĂNG TÀI/ }).textContent).toContain('Bình Dương'))
  await tap('ĐĂNG KÝ')
  await said('Vui lòng chọn cổng!')
  await tap('OK')
  await pick(/CỔNG/, 'Cổng 2')
  // Choosing a row does not close the lists of warehouses and gates, so each choice needs this
  // tap.
  await tap('Áp dụng')
  expect(screen.getByRole('button', { name: /CỔNG/ }).textContent).toContain('Cổng 2')
  await pick(/KHO ĐĂNG TÀI/, 'Kho Tân Tạo')
  await tap('Áp dụng')
  // Another warehouse empties the gate at once, so 'Cổng 2' of the first one cannot be sent with
  // the second.
  await waitFor(() => expect(screen.getByRole('button', { name: /CỔNG/ }).textContent).toContain('Chọn'))
  await pick(/CỔNG/, 'Cổng 1')
  await tap('Áp dụng', 'ĐĂNG KÝ')
  // Just one request is expected, which also shows that the refused tap without a gate sent
  // nothing.
  await waitFor(() => expect(posted()).toMatchObject([{ CUSLocationID: 502, CUSGateID: 1 }]))
})
