/*
 * Drives the delivery driver's trip lists through the whole app: each of the upper tests opens a
 * list as a driver, taps what the screen shows, and then compares the screen with the requests
 * that the fake tenant recorded. Server answers can be refused, lost or held back with a promise,
 * which brings out the states between request and answer. The lower tests need no app: they call
 * checkDriver, packages and tripListCard directly with small records built by trip and view.
 */
import { screen, waitFor } from '@testing-library/dom'
import { expect, test } from 'vitest'
import type { DITOMasterRow } from '@/records/distribution'
import { apiService } from '@/services/api/api.service'
import { dates } from '@/services/dates'
import { loadingService } from '@/services/dialogs/loading.service'
import { goState } from '@/services/navigation'
import { answersHeard, driversTrips, postedActions } from '../../../../../tests/delivery'
import { openApp } from '../../../../../tests/open-app'
import { packages, tripListCard, type CardView } from './trip-list-card'
import { checkDriver } from './use-trip-list-actions'

test('a driver refuses a trip with a reason, and accepts another with who drives it', async () => {
  const { tenant, user } = await openApp('distribution_new', { as: 'driver' })
  const [first] = await screen.findAllByText('TỪ CHỐI')
  // No running trip in this list: the phone forgets the one it may have known.
  expect(apiService.getIDDITOMaster()).toBe(-1)
  await user.click(first)
  await user.click(screen.getByText('Đồng ý'))
  await user.type(screen.getByPlaceholderText('Nhập lý do'), 'Xe hỏng')
  await user.click(screen.getByText('Lưu'))
  // Refusing ends in a fresh load of the list, so polling the number of list requests waits until
  // the refusal is through before the posted action is compared.
  await expect.poll(() => tenant.calls('Distribution_MasterList')).toHaveLength(3)
  expect(postedActions(tenant)).toMatchObject([
    { ActionType: 'reject', ReasonNote: 'Xe hỏng', Version: '20260831', VersionString: '20260831', Lat: null },
  ])

  // The refused trip came first, so this button belongs to another one. It asks for the driver's
  // name and phone, hence the popup instead of a plain question.
  await user.click((await screen.findAllByText('NHẬN LỆNH'))[0])
  await user.type(screen.getByPlaceholderText('Nhập họ và tên tài xế'), 'Trần Văn Tư')
  await user.click(screen.getByText('Xác nhận'))
  // With the phone still empty, checkDriver stops the popup before the question whether to accept
  // is put, and nothing is posted.
  await screen.findByText('Vui lòng điền đầy đủ thông tin tài xế.')
  await user.click(screen.getByText('OK'))
  await user.type(screen.getByPlaceholderText('Nhập số điện thoại'), '0903111222')
  // The fault holds for one request: this acceptance fails and the next one goes through.
  tenant.answer('Distribution_Action', { fault: 'refused', times: 1 })
  await user.click(screen.getByText('Xác nhận'))
  await user.click(await screen.findByText('Đồng ý'))
  await screen.findByText('Máy chủ từ chối yêu cầu này.')
  await user.click(screen.getByText('OK'))
  // The popup's confirm handler returns false, so the popup stays open behind the message and the
  // driver needn't type again after a refusal.
  expect(screen.getByPlaceholderText<HTMLInputElement>('Nhập số điện thoại').value).toBe('0903111222')
  await user.click(await screen.findByRole('button', { name: 'Xác nhận' }))
  await user.click(await screen.findByText('Đồng ý'))
  await screen.findByText('Đã nhận lệnh')
  const ActionNote = 'Nhận lệnh (view danh sách lệnh mới)'
  // Index 2, because the rejection and the refused acceptance were posted before. The phone
  // travels as InputString and the name as InputString1.
  expect(postedActions(tenant)[2]).toMatchObject({
    ActionType: 'accept',
    ActionNote,
    InputString: '0903111222',
    InputString1: 'Trần Văn Tư',
  })
})

test('a trip whose acceptance got no answer is taken all the same, and not refused as taken', async () => {
  const { tenant, user } = await openApp('distribution_new', {
    as: 'driver',
    // Asking for the name sends the acceptance through the driver popup, so there are entries to
    // send along with it.
    prepare: site => driversTrips(site).forEach(({ record }) => (record.IsMobileTruckAllowChangeDriverName = true)),
  })
  await user.click((await screen.findAllByText('NHẬN LỆNH'))[0])
  await user.type(screen.getByPlaceholderText('Nhập họ và tên tài xế'), 'Trần Văn Tư')
  tenant.answer('Distribution_Action', { fault: 'lost', times: 1 })
  // Confirm the entries, agree to the question, dismiss the message about the lost answer, then
  // confirm and agree once more.
  for (const name of ['Xác nhận', 'Đồng ý', 'OK', 'Xác nhận', 'Đồng ý'])
    await user.click(await screen.findByRole('button', { name }))
  await screen.findByText('Đã nhận lệnh')
  // The second try must not post again: the first one did reach the server, and the app finds that
  // out by itself. A second post would give a length of 2.
  expect(postedActions(tenant)).toHaveLength(1)
})

test('a refused resume shows why and stays on the list', async () => {
  const { tenant, user } = await openApp('distribution_new', { as: 'driver' })
  await user.click(await screen.findByText('TIẾP TỤC CHẠY CHUYẾN'))
  await screen.findByText(/^Chuyến .*đang chạy/)
  // toEqual on the whole array also proves that the refused action was sent just once.
  expect(postedActions(tenant)).toEqual([
    expect.objectContaining({ ActionType: 'unPauseTrip', OPSLocationID: expect.any(Number) }),
  ])
  // A rejection posts Lat as null, but a resume has no such key at all. The partial match above
  // would not notice one.
  expect(postedActions(tenant)[0]).not.toHaveProperty('Lat')
  await user.click(screen.getByText('Đóng'))
  // Resuming changes the screen only after act has succeeded, so the header of the new trips is
  // still there.
  expect(screen.getByText('Lệnh mới', { selector: 'header h1' })).toBeTruthy()
})

test('a trip that demands a position is not accepted without one', async () => {
  const { tenant, user } = await openApp('distribution_new', {
    as: 'driver',
    // The flag is set on each of the driver's trips, so it doesn't matter which button comes
    // first.
    prepare: tenant => driversTrips(tenant).forEach(({ record }) => (record.IsMobileActionConstraintGPSRunning = true)),
  })
  await user.click((await screen.findAllByText('NHẬN LỆNH'))[0])
  await screen.findByText('Vui lòng bật GPS điện thoại để thao tác chức năng này.')
  // The position is checked before anything is asked, so neither the driver popup nor a request
  // follows the tap.
  expect(postedActions(tenant)).toEqual([])
})

test('the settings may narrow the days of a list; what they leave out is as usual', async () => {
  const { tenant } = await openApp('distribution_new', {
    as: 'driver',
    // Zero and null are different cases: 0 days back is a real choice and starts the list today,
    // while null leaves the usual number of days ahead.
    prepare: (_, { answer }) =>
      answer('App_SYSSettingSystem', () => ({
        MobileTruckTripFilterInterval_PrevDay: 0,
        MobileTruckTripFilterInterval_NextDay: null,
      })),
  })
  // Nobody waits for the settings: the usual days are asked for beside them.
  await expect.poll(() => tenant.calls('Distribution_MasterList')).toHaveLength(2)
  // Midnight of the day that lies so many days from today, written as the request carries it.
  const midnight = (days: number) => dates.getDate(dates.addDay(new Date(), days)).toISOString()
  // The last request counts, as the first one still had the usual window. Here it runs from
  // today's midnight (0) to the one five days on, the usual reach forward.
  expect(tenant.calls('Distribution_MasterList').at(-1)).toEqual({ dtfrom: midnight(0), dtto: midnight(5), TypeID: 1 })
})

test('a list that answers late leaves the running trip to the board', async () => {
  let answer: ((rows: object[]) => void) | undefined
  await openApp('distribution_new', {
    as: 'driver',
    // Keeps the promise's resolve function, so that the test decides when the list is answered.
    prepare: (_, server) =>
      server.answer('Distribution_MasterList', () => new Promise<object[]>(resolve => (answer = resolve))),
  })
  // Until the request has come in, answer is undefined, and the optional call further down would
  // silently do nothing.
  await expect.poll(() => answer).toBeTruthy()
  // Stands for the board learning of a running trip while the list's request is still open.
  apiService.setIDDITOMaster(101001)
  goState('distribution_status')
  await screen.findByText('Cửa hàng Thanh Hà')
  answer?.([])
  // Gives the late answer time to be handled. Without this wait the check below would pass even if
  // the empty list reset the trip to -1.
  await answersHeard()
  expect(apiService.getIDDITOMaster()).toBe(101001)
})

test('a list opens with what it showed last, and takes no tap before the server has answered', async () => {
  const { tenant } = await openApp('distribution_new', { as: 'driver' })
  await screen.findAllByText('NHẬN LỆNH')
  goState('notification')
  // The list must have left the screen first, or the buttons found later could be those of the old
  // visit rather than the kept rows of a new one.
  await waitFor(() => expect(screen.queryByText('NHẬN LỆNH')).toBeNull())
  let answer: ((rows: object[]) => void) | undefined
  tenant.answer('Distribution_MasterList', () => new Promise<object[]>(resolve => (answer = resolve)))
  goState('distribution_new')
  await screen.findAllByText('NHẬN LỆNH')
  // The rows are visible, but loading still counts as running, which is what keeps taps away from
  // them.
  expect(loadingService.isLoading()).toBe(true)
  await expect.poll(() => answer).toBeTruthy()
  // An empty answer replaces the kept rows, so their buttons give way to the text for an empty
  // list.
  answer?.([])
  await screen.findByText('KHÔNG CÓ LỆNH MỚI')
  expect(loadingService.isLoading()).toBe(false)
})

test('while a trip runs none can be started from what a list begins with', async () => {
  const { tenant } = await openApp('distribution_accept', {
    as: 'driver',
    // Only trips with this flag can show the quick start, so its absence below is due to the
    // running trip alone.
    prepare: site => driversTrips(site).forEach(({ record }) => (record.IsMobileTruckAutoStartOnAccept = true)),
  })
  await screen.findAllByText('CHI TIẾT')
  goState('notification')
  await waitFor(() => expect(screen.queryByText('CHI TIẾT')).toBeNull())
  let answer: ((rows: object[]) => void) | undefined
  tenant.answer('Distribution_MasterList', () => new Promise<object[]>(resolve => (answer = resolve)))
  goState('distribution_accept')
  await screen.findAllByText('CHI TIẾT')
  // The kept rows include the running trip, and until the server answers they count for
  // HasRunning.
  expect(screen.queryByText('BẮT ĐẦU NHANH')).toBeNull()
  await expect.poll(() => answer).toBeTruthy()
  // It has ended meanwhile.
  answer?.([{ ID: 7, Code: 'DI-7', IsMobileTruckAutoStartOnAccept: true }])
  // The answer has no row with IsRunning, so HasRunning turns false and the button appears on the
  // new row.
  await screen.findByText('BẮT ĐẦU NHANH')
})

test('a trip that the driver has taken is not shown as a new one again', async () => {
  const { tenant, user } = await openApp('distribution_new', {
    as: 'driver',
    // With neither phone nor name to ask for, a tap leads straight to the question and no popup
    // comes between.
    prepare: site =>
      driversTrips(site).forEach(({ record }) =>
        Object.assign(record, { IsMobileTruckAllowChangeDriverTel: false, IsMobileTruckAllowChangeDriverName: false }),
      ),
  })
  await user.click((await screen.findAllByText('NHẬN LỆNH'))[0])
  await user.click(screen.getByText('Đồng ý'))
  await screen.findByText('Đã nhận lệnh')
  // This request never ends, so whatever the list shows next can only come from the rows it kept.
  tenant.answer('Distribution_MasterList', () => new Promise(() => {}))
  goState('distribution_new')
  // Waiting for the title makes sure that the list is open; otherwise the missing button would
  // prove nothing.
  await screen.findByText('Lệnh mới', { selector: 'header h1' })
  expect(screen.queryByText('NHẬN LỆNH')).toBeNull()
})

test('the completed list takes the window that other lists share', async () => {
  const { tenant } = await openApp('distribution_new', { as: 'driver' })
  // Months count from 0, so this is 1 to 2 January 2026.
  apiService.setTimeFilter(new Date(2026, 0, 1), new Date(2026, 0, 2))
  goState('list_ran_di')
  await screen.findByText('KHÔNG CÓ CHUYẾN HOÀN TẤT TRONG THỜI GIAN NÀY')
  const [dtfrom, dtto] = [1, 2].map(day => new Date(2026, 0, day).toISOString())
  // The shared window goes out unchanged, with 5 as the type of the completed list, instead of the
  // days that the settings would give.
  expect(tenant.calls('Distribution_MasterList').at(-1)).toEqual({ dtfrom, dtto, TypeID: 5 })
})

test.each([
  [{ DriverTel1: '0901234567' }, true],
  [{ DriverTel1: '090123456' }, false],
  [{ DriverTel1: '1901234567' }, false],
  [{ DriverTel1: '0901234567 ' }, false],
  [{ DriverTel1: '' }, false],
  [{ DriverTel1: '0901234567', DriverName1: ' ', IsMobileTruckAllowChangeDriverName: true }, false],
])('driver information %o is complete: %s', (info, complete) => {
  // The name is empty and not asked for unless a row says so, so most rows test the phone alone: a
  // 0 and nine more characters. A trailing space makes eleven and fails, and a name of one blank
  // counts as missing.
  expect(checkDriver({ DriverName1: '', IsMobileTruckAllowChangeDriverTel: true, ...info })).toBe(complete)
})

/**
 * The least a card needs; each test adds just the fields it is about.
 */
const trip = (more: Partial<DITOMasterRow>): DITOMasterRow => ({
  ID: 1,
  Code: 'DI1',
  ListLocation: [],
  ListGroupProduct: [],
  ...more,
})
const view = (more: Partial<CardView>): CardView => ({
  list: 'distribution_new',
  tenant: {},
  settings: {},
  showCodes: () => {},
  ...more,
})
const stop = { ID: 1, LocationID: 1, LocationName: 'Kho', LocationType: 2, SortOrder: 1, DITOLocationStatusID: 222 }
const line = { ID: 1, OrderID: 1, CATLocationFromID: 1, CATLocationToID: 2, DITOGroupProductStatusID: 217 }

test('an accepted trip warns some hours before a stop’s estimate, a new one never', () => {
  // One hour from now, which lies within the two hours of warning set below.
  const DateComeEstimate = new Date(Date.now() + 3_600_000).toISOString()
  const soon = trip({
    IsMobileWarningEstimateTime: true,
    MobileWarningEstimateTime: 2,
    ListLocation: [{ ...stop, DateComeEstimate }],
  })
  const warns = (list: CardView['list']) => tripListCard(soon, view({ list })).stops[0].lines[0].warning
  expect([warns('distribution_accept'), warns('distribution_new')]).toEqual([true, false])
})

test('packages count once for each order, by its first line that has them', () => {
  // Order 1 skips its empty line, takes 5 and ignores the later 3; order 2 adds 4, which makes 9.
  const lines = [
    { ...line, UserDefine2: '' },
    { ...line, UserDefine2: '5' },
    { ...line, UserDefine2: '3' },
    { ...line, OrderID: 2, UserDefine2: '4' },
  ]
  expect(packages(trip({ ListGroupProduct: lines }))).toBe(9)
})

test('tenants choose their figures', () => {
  const ListGroupProduct = [{ ...line, Ton: 8.4, CBM: 21.6, CustomerShortName: 'Minh Phát' }]
  const loaded = trip({ QuantityTotal: 1250, TonTotal: 8.4, CBMTotal: 21.6, ListGroupProduct })
  // Only the labels are compared, in the order of the card; the same trip serves each tenant.
  const labels = (tenant: CardView['tenant'], settings = {}) =>
    tripListCard(loaded, view({ tenant, settings })).facts.map(([label]) => label)
  expect(labels({})).toEqual(['KHÁCH HÀNG', 'SỐ LƯỢNG', 'SỐ TẤN', 'SỐ KHỐI'])
  expect(labels({ Is7pk: true })).toEqual(['KHÁCH HÀNG', 'SỐ LƯỢNG', 'SỐ KG', 'SỐ LÍT'])
  expect(labels({ IsZHQ: true })).toEqual(['SỐ KIỆN', 'SỐ LƯỢNG', 'SỐ KG', 'SỐ KHỐI'])
  expect(labels({}, { IsMobileDistributionOnlyUsesMobileDriverReceiveTripAndRegister: true })).toEqual([])
})

test('more than three order codes fold', () => {
  // Each line gets an order of its own, 0 to 3, so four different codes come together, one more
  // than the folded card shows.
  const lines = ['A', 'B', 'C', 'D'].map((OrderCode, i) => ({ ...line, OrderID: i, OrderCode }))
  const settings = { IsMobileTruckShowOrderCodeInTabTripCompleted: true }
  const codes = (allCodes: boolean) =>
    tripListCard(trip({ ListGroupProduct: lines }), view({ list: 'distribution_ran', settings, allCodes })).facts[0]
  expect(codes(false)).toEqual(['MÃ ĐƠN HÀNG', 'A, B, C...', expect.objectContaining({ text: 'Xem thêm' })])
  expect(codes(true)).toEqual(['MÃ ĐƠN HÀNG', 'A, B, C, D', expect.objectContaining({ text: 'Thu gọn' })])
})
