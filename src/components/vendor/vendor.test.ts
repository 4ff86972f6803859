/*
 * Plays a carrier who builds trips in the opened app, against a test server whose data the tests
 * can read and change. Most of them gather goods, post the trip and compare what the app shows
 * with what was sent and what the office then has. Many disturb the line or the server's answers
 * in between, to show that a repeated try neither books twice nor loses goods. open() starts the
 * app and gives the helpers for this; gathered() goes on from there until only the post is left to
 * do.
 */
import { screen, waitFor, within } from '@testing-library/dom'
import { expect, test, vi } from 'vitest'
import { scanner } from '@/device/scanner'
import type { StateName } from '@/app/states'
import type { BuiltTrip, VendorData, VendorTrip } from '@/records/vendor'
import { top } from '@/services/navigation'
import { driverOfTrip } from '../../../server/data/distribution'
import { ownTrips, ownVehicles } from '../../../server/data/vendor-trips'
import { waitingOrders } from '../../../server/data/waiting-orders'
import type { Tenant } from '../../../server/tenant'
import { chooseTime } from '../../../tests/choose-time'
import { openApp, type OpenOptions, type TestTenant } from '../../../tests/open-app'
import type { FoundGoods } from './vendor-requests'

// There is no camera here. The scanner says that it is ready, and scan() gives no code until a
// test has put one in.
vi.mock('@/device/scanner', () => ({ scanner: { ready: async () => true, scan: vi.fn() } }))

async function open<Name extends StateName>(state: Name, options: Partial<OpenOptions<Name>> = {}) {
  // Filled by prepare() while the app is being opened, so it can be read only after openApp has
  // finished.
  let site!: Tenant
  const { tenant, user } = await openApp(state, {
    as: 'vendor',
    ...options,
    // It stands after the spread options and so replaces a prepare of the test. Therefore it calls
    // that one itself.
    prepare(own, server) {
      site = own
      options.prepare?.(own, server)
    },
  })
  const tap = async (...names: (string | RegExp)[]) => {
    // Waits for each button before the next tap. Of several with the same name the last in the
    // document is taken, such as that of a dialog which lies after the page.
    for (const name of names) await user.click((await screen.findAllByRole('button', { name })).at(-1)!)
  }
  const choose = async (name: string | RegExp) => user.click((await screen.findAllByRole('option', { name }))[0])
  const scan = async (code: string) => {
    // The code must be ready before the tap, because the tap starts the scan. It serves for one
    // scan only.
    vi.mocked(scanner.scan).mockResolvedValueOnce(code)
    await tap('QUÉT MÃ ĐƠN HÀNG')
  }
  const register = async (code: string) => user.type(await screen.findByLabelText(/^Mã ĐKVC \*/), code)
  // The same address also answers the searches and the carrier's data, so only the saving calls
  // are kept. Those that were refused or whose answer was lost count too.
  const sent = () =>
    (tenant.calls('Vendor_Action') as { action: { ActionType: string; MasterItem: BuiltTrip } }[])
      .filter(({ action }) => action.ActionType === 'savemaster')
      .map(({ action }) => action.MasterItem)
  /** What the office has of a trip that was registered. */
  const built = (code: string) =>
    ownTrips(site).filter(({ record }) => (record as { RegisterCode?: string }).RegisterCode === code)
  return { tenant, user, tap, choose, scan, register, sent, built, site }
}

/** A vehicle that has no trip yet, and one that has. */
const [free, busy] = [ownVehicles[0], ownVehicles[2]].map(({ plate }) => plate)

test('a trip of looked-up orders takes what is chosen at every place, and is in the history and with its driver', async () => {
  const { user, tap, register, sent, built } = await open('ops_create_main')
  await tap('Tạo chuyến Shuttle', 'Thêm hàng')
  const popup = within(await screen.findByRole('dialog', { name: 'Thêm mới' }))
  const search = async (code: string) => {
    await user.clear(popup.getByRole('searchbox'))
    await user.type(popup.getByRole('searchbox'), `${code}{Enter}`)
  }
  await search('DH-10')
  await popup.findByText('Đại lý Minh Phát')
  // The search is for a whole code: DH-10 must not bring DH-100 as well.
  expect(popup.queryByText('DH-100')).toBeNull()
  // Goods of an earlier search disappear, also if the next one finds nothing.
  await search('XX')
  await screen.findByText('Không có hàng hóa')
  await tap('OK')
  expect(popup.queryByText('Đại lý Minh Phát')).toBeNull()

  await search('DH-10')
  await tap(/^Đại lý Minh Phát/)
  // A function, because the field has to be looked up anew after its place was closed and opened
  // again.
  const quantity = () => popup.getAllByLabelText('Số lượng')[0]
  await user.clear(quantity())
  // The first tap closes the place while its quantity is empty, so the refusal concerns a field
  // that is out of sight.
  await tap(/^Đại lý Minh Phát/, 'Đồng ý')
  await screen.findByText('Lỗi: Hàng hóa tại điểm nhận Đại lý Minh Phát không thõa mãn!!!')
  await tap('OK')
  // Its place has opened again.
  await user.type(quantity(), '7')
  // save() asks for goods before it asks for the code. The message about the code thus shows also
  // that the goods have arrived in the trip.
  await tap('Đồng ý', 'Tạo chuyến')
  await screen.findByText('Cần phải nhập mã ĐKVC!!!')
  await tap('OK')
  await register('VC-1')
  await tap('Tạo chuyến', 'Đồng ý')
  await screen.findByText('Tạo chuyến thành công !!!')

  const [trip] = built('VC-1')
  // Compares the names and their order, so a field too many fails as well.
  expect(Object.keys(sent()[0])).toEqual([
    'MasterID',
    'VehicleID',
    'ETD',
    'ETA',
    'RegisterCode',
    'CATDriverID',
    'ListDetails',
  ])
  // A new trip is sent with -1 as its number. The vehicle was never chosen here: the first of the
  // list is preselected.
  expect(sent()[0]).toMatchObject({ MasterID: -1, VehicleID: ownVehicles[0].id })
  const lines = sent()[0].ListDetails
  expect(new Set(lines.map(({ ID }) => ID)).size).toBe(lines.length)
  // Only one place was opened and changed, yet the goods of the others go along too.
  expect(new Set(lines.map(({ LocationToName }) => LocationToName)).size).toBeGreaterThan(1)
  expect(lines.some(({ QuantityPlan }) => QuantityPlan === 7)).toBe(true)
  expect(trip).toMatchObject({ state: 'new', record: { DriverName1: 'Nguyễn Văn Tâm', VehicleRegNo: free } })
  // After success the lines are emptied and the state is loaded again, which must keep its
  // parameters.
  expect(screen.queryByRole('button', { name: /^Xóa DH/ })).toBeNull()
  expect(top.value!.params).toEqual({ typeID: '1' })

  await tap('Quay lại', 'Lịch sử chuyến')
  await screen.findByText(trip.record.Code)
  screen.getByText('ĐKVC: VC-1')
})

test('two scanned orders make one trip, whatever the line does; what is added later can join it', async () => {
  const { tenant, tap, scan, register, sent, built } = await open('ops_vendor_scan_create_trip')
  await tap('Thêm hàng')
  await screen.findByRole('dialog', { name: 'Thêm đơn hàng' })
  await scan('DH-101')
  await screen.findByText('DH-101')
  // The same order a second time is refused, so its goods can't be in the trip twice.
  await scan('DH-101')
  await screen.findByText('Đơn hàng DH-101đã tồn tại!')
  await tap('OK')
  await scan('DH-102')
  await screen.findByText('DH-102')
  await tap('Đồng ý')
  await register('VC-2')
  // With this fault the server books the trip, but the app gets no answer. The app can't know
  // that, so the goods must stay on the page.
  tenant.answer('writes', { fault: 'lost', times: 1 })
  await tap('Tạo chuyến', 'Đồng ý', 'OK')
  expect(screen.getAllByRole('button', { name: /^Xóa DH-101/ }).length).toBeGreaterThan(0)

  await tap('Thêm hàng')
  await scan('DH-103')
  await screen.findByText('DH-103')
  // Now the lines differ from those that were sent. The app finds the booked trip, takes its goods
  // out of the lines and posts nothing; DH-103 remains, and the button offers to join that trip.
  await tap('Đồng ý', 'Tạo chuyến', 'Đồng ý')
  await screen.findByText('Nội dung gửi lần trước đã được lưu. Vui lòng kiểm tra lại.')
  await tap('OK')
  expect(sent()).toHaveLength(1)
  expect(built('VC-2')).toHaveLength(1)
  await waitFor(() => expect(screen.queryByRole('button', { name: /^Xóa DH-101/ })).toBeNull())
  await tap('Ghép chuyến')
  await screen.findByText('Bạn muốn ghép chuyến này?')
  await tap('Đồng ý')
  await screen.findByText('Ghép chuyến thành công !!!')
  // The second post carries the number of the trip that the first one made, not -1, so the three
  // orders end up in one trip.
  expect(sent()[1].MasterID).toBe(built('VC-2')[0].record.ID)
  const codes = built('VC-2')[0].record.ListGroupProduct.map(({ OrderCode }) => OrderCode)
  expect(new Set(codes)).toEqual(new Set(['DH-101', 'DH-102', 'DH-103']))
})

test('an open trip gives its hours and gets more goods; a refusal keeps them, and another vehicle begins a new trip', async () => {
  const { tenant, tap, choose, scan, register, sent } = await open('ops_vendor_scan_create_trip')
  await tap(/^Xe/)
  await choose(busy)
  // This vehicle has open trips, so the carrier is asked for one of them before he can scan.
  await tap('Thêm hàng')
  const dialog = await screen.findByRole('dialog', { name: 'Tạo chuyến' })
  // The code of the trip is the first line of its option. It is read from the page, so the test
  // needs no fixed name.
  const code = within(dialog).getAllByRole('option')[0].querySelector('span span')!.textContent!
  await choose(new RegExp(`^${code}`))
  await screen.findByRole('dialog', { name: 'Bổ sung chi tiết chuyến' })
  await scan('DH-104')
  await screen.findByText('DH-104')
  await tap('Đồng ý')
  await register('VC-3')
  tenant.answer('writes', { fault: 'refused', times: 1, text: 'Chuyến đã khóa.' })
  await tap('Ghép chuyến', 'Đồng ý')
  await screen.findByText('Chuyến đã khóa.')
  await tap('OK')
  expect(screen.getAllByRole('button', { name: /^Xóa DH-104/ }).length).toBeGreaterThan(0)

  // Another vehicle lets go of the joined trip at once, while the goods and the registration code
  // stay. That is why nothing is scanned or typed again.
  await tap(/^Xe/)
  await choose(free)
  expect(screen.queryByRole('button', { name: /^Chuyến/ })).toBeNull()
  await tap('Tạo chuyến')
  await screen.findByText('Bạn muốn tạo chuyến này?')
  await tap('Đồng ý')
  await screen.findByText('Tạo chuyến thành công !!!')
  // The refused post is the first of the two: it named an existing trip, the second one has -1.
  expect(sent().map(({ MasterID, VehicleID }) => [MasterID > 0, VehicleID])).toEqual([
    [true, ownVehicles[2].id],
    [false, ownVehicles[0].id],
  ])
})

test.each([
  ['its own driver', undefined],
  ['another one, if the carrier says so', 'Hồ Ngọc An'],
])('an open trip that gets more goods goes with %s', async (_, other) => {
  const { site, tap, choose, scan, register } = await open('ops_vendor_scan_create_trip')
  const trip = ownTrips(site).find(({ record }) => record.Code === 'DANG-TAI-2')!
  // Kept before the post, because the record itself gets the other driver's name.
  const own = trip.record.DriverName1!
  await tap(/^Xe/)
  await choose(trip.record.VehicleRegNo!)
  await tap('Thêm hàng')
  await choose(/^DANG-TAI-2/)
  await scan('DH-104')
  await screen.findByText('DH-104')
  await tap('Đồng ý')
  // Choosing the trip has also chosen its driver. Without that, the first driver of the list would
  // be sent and would replace him.
  expect(screen.getByRole('button', { name: /^Tài xế/ }).textContent).toContain(own)
  if (other) {
    await tap(/^Tài xế/)
    await choose(other)
  }
  await register('VC-4')
  await tap('Ghép chuyến', 'Đồng ý')
  await screen.findByText('Ghép chuyến thành công !!!')
  // The trip must also reach the right driver's account, not only show his name.
  expect(driverOfTrip(site, trip)).toMatchObject({ userName: other ? 'everyone' : 'registering' })
  expect(trip.record.DriverName1).toBe(other ?? own)
})

/** Goods of one order, for a new trip or an open one of this vehicle. */
async function gathered(plate: string, order: string, code: string) {
  const at = await open('ops_vendor_scan_create_trip')
  const { tap, choose, scan, register } = at
  // The free vehicle is the first, and chosen already.
  if (plate === busy) {
    await tap(/^Xe/)
    await choose(plate)
  }
  await tap('Thêm hàng')
  if (plate === busy) {
    const dialog = await screen.findByRole('dialog', { name: 'Tạo chuyến' })
    // Any open trip will do, so the first is taken, and looked for within the dialog alone.
    await at.user.click(within(dialog).getAllByRole('option')[0])
  }
  await scan(order)
  await screen.findByText(order)
  await tap('Đồng ý')
  await register(code)
  return at
}

// The open trips can't show this one, so it has to be recognised in the history: it has the code
// VC-5 and wasn't there before the post. The second try then reports success without a second
// post.
test('a new trip that starts next week is known after a lost answer', async () => {
  const { tenant, tap, sent, built } = await gathered(free, 'DH-105', 'VC-5')
  tenant.answer('writes', { fault: 'lost', times: 1 })
  await tap('Tạo chuyến', 'Đồng ý')
  await screen.findByText(/Mất kết nối/)
  // The vehicle's open trips don't reach as far.
  built('VC-5')[0].record.ETD = new Date(Date.now() + 7 * 86_400_000).toISOString()
  await tap('OK', 'Tạo chuyến', 'Đồng ý')
  await screen.findByText('Tạo chuyến thành công !!!')
  expect(sent()).toHaveLength(1)
})

test('only the vehicle for which a trip was built goes on with it after a lost answer', async () => {
  const { tenant, tap, choose, built } = await gathered(free, 'DH-105', 'VC-6')
  tenant.answer('writes', { fault: 'lost', times: 1 })
  await tap('Tạo chuyến', 'Đồng ý', 'OK', /^Xe/)
  await choose(ownVehicles[1].plate)
  await tap('Tạo chuyến', 'Đồng ý')
  // The goods are booked and leave the page, but the trip belongs to the first vehicle. Joining it
  // with the second one chosen would move the goods to the wrong trip, so no such button may
  // appear.
  await screen.findByText(/^Nội dung gửi lần trước đã được lưu/)
  expect(built('VC-6')).toHaveLength(1)
  expect(screen.queryByRole('button', { name: 'Ghép chuyến' })).toBeNull()
})

test('goods whose request was cut join the trip at the next try', async () => {
  const { tenant, site, tap } = await gathered(busy, 'DH-106', 'VC-7')
  // Here the request doesn't reach the server, unlike with a lost answer: nothing is booked, as
  // the empty result below shows.
  tenant.answer('writes', { fault: 'cut', times: 1 })
  const asked = tenant.calls('Vendor_Action').length
  await tap('Ghép chuyến', 'Đồng ý', 'OK')
  // The goods are at hand: their orders are not searched again.
  expect(tenant.calls('Vendor_Action')).toHaveLength(asked + 1)
  const joined = () =>
    ownTrips(site).filter(({ record }) => record.ListGroupProduct.some(line => line.OrderCode === 'DH-106'))
  expect(joined()).toEqual([])
  // The order still has all its goods and the trip is unchanged, so they are posted again, and
  // land in one trip only.
  await tap('Ghép chuyến', 'Đồng ý')
  await screen.findByText('Ghép chuyến thành công !!!')
  expect(joined()).toHaveLength(1)
})

test('goods that another carrier has taken meanwhile are not taken for those that got lost on the line', async () => {
  const { tenant, site, tap } = await gathered(busy, 'DH-107', 'VC-8')
  tenant.answer('writes', { fault: 'cut', times: 1 })
  await tap('Ghép chuyến', 'Đồng ý')
  await screen.findByText(/Mất kết nối/)
  // Now nothing is left of the order, just as if the post had arrived. If 5 of 5 were sent, 0 left
  // fits both stories; only the unchanged trip tells them apart.
  for (const line of site.data(waitingOrders)) if (line.OrderCode === 'DH-107') line.QuantityPlan = 0
  await tap('OK', 'Ghép chuyến', 'Đồng ý')
  await screen.findByText(/^Không rõ nội dung gửi lần trước/)
  // After the unclear result the next try does post, and the server itself refuses. The goods stay
  // on the page for the carrier to remove.
  await tap('OK', 'Ghép chuyến', 'Đồng ý')
  await screen.findByText('Hàng hóa không còn đủ để ghép chuyến.')
  expect(screen.getAllByRole('button', { name: /^Xóa DH-107/ }).length).toBeGreaterThan(0)
})

/** Other companies' servers send fewer fields than ours, or refuse what belongs to another function. */
test.each<[string, (server: TestTenant) => void]>([
  [
    'whose history does not name registration codes',
    server =>
      server.alter<VendorTrip[]>('Vendor_ListMaster', trips => trips.map(({ RegisterCode: _, ...trip }) => trip)),
  ],
  ['without a right to the history', server => server.answer('Vendor_ListMaster', { fault: 'refused' })],
])('a carrier %s builds his trip once', async (_, spoil) => {
  const { tenant, tap, built } = await gathered(free, 'DH-105', 'VC-9')
  spoil(tenant)
  tenant.answer('writes', { fault: 'lost', times: 1 })
  // The trip begins now, so the vehicle's open trips include it, with its code. That must be
  // enough when the history has no codes or is refused.
  await tap('Tạo chuyến', 'Đồng ý', 'OK', 'Tạo chuyến', 'Đồng ý')
  await screen.findByText('Tạo chuyến thành công !!!')
  expect(built('VC-9')).toHaveLength(1)
})

test('a trip that starts much later is not built twice by a carrier whose history names no trips', async () => {
  const { tenant, tap, built } = await gathered(free, 'DH-105', 'VC-10')
  // Neither source can name the trip: there are no open ones, and the history gives only times and
  // places. A new entry without a code might be this trip, so the result is unclear and nothing is
  // posted again.
  tenant.answer('Vendor_Vehicle_Check', () => [])
  tenant.alter<VendorTrip[]>('Vendor_ListMaster', trips =>
    trips.map(({ ETD, ListLocation }) => ({ ETD, ListLocation })),
  )
  tenant.answer('writes', { fault: 'lost', times: 1 })
  await tap('Tạo chuyến', 'Đồng ý', 'OK', 'Tạo chuyến', 'Đồng ý')
  await screen.findByText(/^Không rõ nội dung gửi lần trước/)
  expect(built('VC-10')).toHaveLength(1)
})

test('goods that have joined a trip are found there, though their order is no longer known', async () => {
  const { tenant, tap, sent } = await gathered(busy, 'DH-106', 'VC-11')
  // Only an empty search result becomes an error; other replies of the same address pass
  // unchanged. An order that is refused like this counts as having 0 left, which is what a
  // successful post leaves behind.
  tenant.alter<FoundGoods>('Vendor_Action', reply =>
    reply.ListOPSGroupProduct?.length === 0 ? { Error: 'Không tìm thấy đơn hàng.' } : reply,
  )
  tenant.answer('writes', { fault: 'lost', times: 1 })
  await tap('Ghép chuyến', 'Đồng ý', 'OK', 'Ghép chuyến', 'Đồng ý')
  await screen.findByText('Ghép chuyến thành công !!!')
  expect(sent()).toHaveLength(1)
})

test('vehicles and drivers without a name are chosen by their numbers', async () => {
  const { tap } = await open('ops_vendor_scan_create_trip', {
    // The change must be in place before the app opens, because the page asks for vehicles and
    // drivers at once.
    prepare: (_, server) =>
      server.alter<VendorData>('Vendor_Action', data => ({
        ListVehicle: data.ListVehicle!.map(({ ID }) => ({ ID })),
        ListDriver: data.ListDriver!.map(({ Value }) => ({ Value })),
      })),
  })
  for (const field of [/^Xe/, /^Tài xế/]) {
    await tap(field)
    for (const { textContent } of await screen.findAllByRole('option')) expect(textContent).toMatch(/\d/)
    // Closes the list, so that the options of the next field are not mixed with these.
    await tap('Hủy bỏ')
  }
})

test('a trip that is built late at night ends after it has begun', async () => {
  // Only the date is faked. The timers go on, as waiting for elements needs them. At 23:30 the
  // usual end, 23:00, is past, so it moves to the next day.
  vi.useFakeTimers({ toFake: ['Date'], now: new Date(2027, 0, 5, 23, 30) })
  await open('ops_vendor_scan_create_trip')
  await screen.findByRole('button', { name: /^Kết thúc/ })
  expect(screen.getByRole('button', { name: /^Bắt đầu/ }).textContent).toContain('05/01/2027 23:30')
  expect(screen.getByRole('button', { name: /^Kết thúc/ }).textContent).toContain('06/01/2027 23:00')
})

test('a trip that begins later than it would have ended keeps its length, and never ends before it begins', async () => {
  vi.useFakeTimers({ toFake: ['Date'], now: new Date(2027, 0, 5, 20) })
  const { user, tap } = await open('ops_vendor_scan_create_trip')
  // From 20:00 to 23:00 are three hours. With the start moved to the 6th at 20:00, the end follows
  // to 23:00 on the 6th.
  await tap(/^Bắt đầu/, '6')
  await tap('Đồng ý')
  expect(screen.getByRole('button', { name: /^Kết thúc/ }).textContent).toContain('06/01/2027 23:00')
  await tap(/^Kết thúc/)
  // One minute before the start, on the same day, so the smallest step too early is refused.
  await chooseTime(user, 'Giờ', '19:59')
  await tap('Đồng ý')
  await screen.findByText('Giờ kết thúc không được trước giờ bắt đầu!')
})

test('without vehicles the carrier is told why, and can ask again', async () => {
  const { tenant, tap } = await open('ops_create_master_vendor', {
    params: { typeID: 0 },
    // The refusal holds for one call, so asking again succeeds. Hence the two calls at the end.
    prepare: (_, server) =>
      server.answer('Vendor_Action', { fault: 'refused', times: 1, text: 'Chưa có <b>nhà xe</b>.' }),
  })
  await screen.findByText('nhà xe')
  await tap('Đóng', 'Tải lại')
  await screen.findByRole('button', { name: /^Xe/ })
  expect(tenant.calls('Vendor_Action')).toHaveLength(2)
})

test('a search in the history goes on beyond its first page', async () => {
  const trip = (page: number, i: number) => ({
    MasterCode: `C${page}-${i}`,
    ETD: '2027-01-02T03:04:00',
    ListLocation: [{ ID: i, LocationName: 'Kho' }],
  })
  const { tenant, user } = await open('ops_vendor_history', {
    // Pages 1 and 2 are full with ten trips each, page 3 is empty. The filter is ignored, so a
    // search finds the same twenty.
    prepare: (_, server) =>
      server.answer('Vendor_ListMaster', ({ body }) =>
        body.pageIndex > 2 ? [] : Array.from({ length: 10 }, (_, i) => trip(body.pageIndex, i)),
      ),
  })
  await screen.findByText('C2-9')
  expect(screen.getAllByText('02/01/2027 lúc 03:04')).toHaveLength(20)
  await user.type(screen.getByRole('searchbox'), 'C{Enter}')
  // The search must start again at the first page and go on until the empty third one, with its
  // filter in the request for that page too.
  await expect.poll(() => tenant.calls('Vendor_ListMaster')).toContainEqual({ pageIndex: 3, pageSize: 10, filter: 'C' })
  expect(screen.getByText('C2-9')).toBeTruthy()
})
