/*
 * Checks how a driver puts the stops of a trip in order, first through the app and then on the
 * functions that sort and describe the stops. The app tests use `open`, which starts from the
 * accepted trips so that cancelling has somewhere to lead back to, and they judge by the posted
 * actions and the rows on the screen. The remaining tests call `sortedStops`, `stopLines`,
 * `movableStops` and `inOrder` directly, on small trips built by `place`, `line` and `tripOf`.
 */
import { screen, waitFor, within } from '@testing-library/dom'
import { expect, test, vi } from 'vitest'
import { scanner } from '@/device/scanner'
import { stopStatus, tripStatus, type DITOLocation, type DITOMaster } from '@/records/distribution'
import type { DITOGroupProduct } from '@/records/goods-lines'
import { apiService } from '@/services/api/api.service'
import { dates } from '@/services/dates'
import { goBack, goState, top } from '@/services/navigation'
import { session } from '@/services/session/session'
import { tripID } from '../../../../../server/data/trips/index'
import { answersHeard, driversTrips, postedActions } from '../../../../../tests/delivery'
import { openApp, type OpenOptions } from '../../../../../tests/open-app'
import { inOrder, movableStops, sortedStops, stopLines } from './sorted-stop'

const masterID = tripID('XEP-1')
const started = 'Chuyến đang chạy'

/** The screen from which trips start in the driver's own order, opened from the accepted trips. */
async function open(as: string, params: object, prepare?: OpenOptions<'KPI'>['prepare']) {
  // `prepare` changes the stored trip or the server's replies for the opened app. `enter` is kept
  // apart and handed out, because some tests leave the screen and come back to see what it has
  // remembered.
  const { tenant, user } = await openApp('distribution_accept', { as, prepare })
  const enter = () => goState('distribution_reorder_location', params)
  enter()
  const tap = async (name: string) => user.click(await screen.findByRole('button', { name }))
  // Reads the names in the rows as they stand now, without waiting. While the trip is loading this
  // gives an empty list, so a test has to await something on the screen first.
  const order = () => screen.queryAllByRole('listitem').map(row => row.querySelector(':scope > div > b')!.textContent)
  async function move(name: string, key: string) {
    const row = screen.getAllByRole('listitem').find(row => within(row).queryByText(name))!
    // Moves a row by keyboard: the first button of the row takes the focus and the arrows go to
    // it. Each arrow is one place, and several can be sent at once, so the focus has to stay with
    // the row while it moves.
    row.querySelector('button')!.focus()
    await user.keyboard(key)
  }
  return {
    tenant,
    user,
    enter,
    tap,
    order,
    move,
    // Looks in the header alone, since the same words may also stand on a button or in a text.
    titled: (title: string) => screen.findByText(title, { selector: 'header h1' }),
  }
}

test('what a start needs is asked first; the stops go out in their order, and only then the phone runs the trip', async () => {
  const { tenant, user, tap, order, move, titled } = await open('sorts', { masterID, isFromAcceptView: true })
  // The questions come in a fixed order: the yard where the trip ends, the yard where it starts,
  // then the reading. The list of stops can be worked on after that.
  await screen.findByText('Chọn bãi kết thúc')
  await user.click(screen.getByText('Bãi xe: Bãi xe Hưng Phú'))
  await tap('Chọn bãi')
  await screen.findByText('Danh sách các bãi xe')
  await tap('Không chọn')
  await tap('Đồng ý')
  await user.type(await screen.findByRole('textbox'), '128500')
  await tap('Đồng ý')

  // Two arrows take the first stop to the third place, and the two it passes move up by one.
  await move('Đại lý Minh Phát', '{ArrowDown}{ArrowDown}')
  await waitFor(() =>
    expect(order().slice(0, 3)).toEqual(['Siêu thị Bình An Quận 8', 'Cửa hàng Thanh Hà', 'Đại lý Minh Phát']),
  )
  // Taken before saving: arranging the stops must not make the phone treat the trip as running.
  expect([session.trip.running, session.trip.item]).toEqual([false, undefined])
  const stops = order()
  await tap('Lưu')
  await titled(started)

  // The yard chosen for the end goes into the check as well as into the start.
  const end = { StandEndID: 507, TypeOfStandEndID: 2 }
  const [check, reading, start] = postedActions(tenant)
  expect(check).toMatchObject({ ActionType: 'startcheck', ...end })
  expect(check).not.toHaveProperty('Lat')
  expect(reading).toMatchObject({ ActionType: 'inputkmstart', KMStart: 128500, Lat: null })
  expect(start).toMatchObject({
    ActionType: 'start',
    ActionNote: 'Bắt đầu chuyến sau khi đã sắp xếp thứ tự điểm giao',
    IsAccept: true,
    Lat: null,
    ...end,
  })
  // The stops are sent in the order that the driver saw when he saved.
  expect((start.ListLocation as DITOLocation[]).map(({ LocationName }) => LocationName)).toEqual(stops)
  // No yard was chosen for the start, so its key is missing altogether. A later test picks one and
  // finds 505 here.
  expect(start).not.toHaveProperty('StandID')
  expect(start).not.toHaveProperty('InputString')
  expect(session).toMatchObject({
    deliveryTripID: masterID,
    trip: { running: true, item: { ListLocation: { length: 6 } } },
  })
})

test('a single yard to return to is taken at once; "Quay lại" among several leaves the screen', async () => {
  // This place is both a customer of the trip and the one yard on offer. It is taken as the end
  // without a question, and so drops out of the stops that can be moved.
  const shop = { LocationID: 508, Name: 'Đại lý Minh Phát', SortOrder: 0 }
  const { tenant, enter, tap, order, titled } = await open('sorts', { masterID }, (_, { answer }) =>
    answer('App_Stand_List', () => [shop]),
  )
  await tap('Không chọn')
  await tap('Hủy')
  // A delivery where the trip ends anyway is not put in order.
  expect(order()).toEqual([
    'Siêu thị Bình An Quận 8',
    'Cửa hàng Thanh Hà',
    'Nhà phân phối Tiền Giang',
    'Đại lý Hồng Phúc',
  ])
  // A second entry is enough to bring the question back, though it differs only in its ID.
  tenant.answer('App_Stand_List', () => [shop, { ...shop, LocationID: 1 }])
  enter()
  await tap('Quay lại')
  await titled('Đã nhận lệnh')
})

/** A trip that asks nothing before its start. */
const plain = { IsMobileTruckEmptyVendor: false, IsMobileTruckLocationStart: false, IsMobileConstraintKM: false }
/**
 * Changes the trip before the screen loads it. Tests that need more of their own call this from
 * inside their `prepare`.
 */
const plainTrip: OpenOptions<'KPI'>['prepare'] = tenant =>
  void Object.assign(driversTrips(tenant, 'sorts')[0].record, plain)

test('what the server still wants is brought, and the driver starts again; a refused reading can be put right', async () => {
  let trip: DITOMaster
  const { tenant, user, tap, titled } = await open('sorts', { masterID }, (site, server) => {
    plainTrip(site, server)
    trip = driversTrips(site, 'sorts')[0].record
  })
  // Refusals still to be given, by kind of action. Each post takes the next one; when none is
  // left, the reply is empty and counts as success. Here a start fails twice and a reading once.
  const replies: Record<string, object[]> = {
    start: [
      { Error: 'Chưa chọn bãi', ErrorCode: 'ConstraintStationStart' },
      { Error: 'Chưa nhập KM', ErrorCode: 'KMStart' },
    ],
    inputkmstart: [{ Error: 'Số KM quá lớn' }],
  }
  tenant.answer('Distribution_Action', ({ body: { action } }) => {
    const reply = replies[action.ActionType]?.shift() ?? {}
    // This function answers in place of the server, so it has to set the trip running itself once
    // a start goes through.
    if (action.ActionType === 'start' && !('Error' in reply)) trip.StatusOfDITOMasterID = tripStatus.running
    return reply
  })
  await tap('Lưu')
  await tap('Đồng ý')
  await tap('Chọn bãi')
  // The next tap has to wait until the dialog is gone, otherwise it could come while the choice is
  // still being dealt with.
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull())
  await tap('Lưu')
  await screen.findByText('Chưa nhập KM')
  await tap('Đồng ý')
  await user.type(await screen.findByRole('textbox'), '99')
  await tap('Đồng ý')
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull())
  await tap('Lưu')
  await screen.findByText('Số KM quá lớn')
  await tap('Đồng ý')
  // The refused reading is still in the field, so the driver can correct it instead of typing it
  // anew.
  expect(await screen.findByDisplayValue('99')).toBeTruthy()
  await tap('Đồng ý')
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull())
  await tap('Lưu')
  await titled(started)
  // The trip is checked again after the yard has been chosen, but not after the reading. The
  // chosen yard 505 stays with each later start, so the driver isn't asked for it twice.
  expect(postedActions(tenant).map(({ ActionType, StandID }) => [ActionType, StandID])).toEqual([
    ['startcheck', undefined],
    ['start', undefined],
    ['startcheck', undefined],
    ['start', 505],
    ['inputkmstart', undefined],
    ['inputkmstart', undefined],
    ['start', 505],
  ])
})

test('an order outlasts the screen until the trip has started with it', async () => {
  const { tenant, enter, tap, order, move } = await open('sorts', { masterID }, plainTrip)
  await screen.findByText('Cửa hàng Thanh Hà')
  await move('Cửa hàng Thanh Hà', '{ArrowUp}{ArrowUp}')
  await tap('Hủy bỏ')
  // Cancelling a start has to tell the driver that his order is kept; coming back below proves it.
  expect((await screen.findByText(/Bạn có muốn huỷ bắt đầu chuyến/)).textContent).toContain(
    'Thứ tự xếp điểm vẫn được ghi nhớ',
  )
  await tap('Đồng ý')
  await screen.findByText('Đã nhận lệnh', { selector: 'header h1' })
  enter()
  await waitFor(() => expect(order()[0]).toBe('Cửa hàng Thanh Hà'))

  // The server takes the start, but its answer is lost: the driver is led on all the same, and nothing starts twice.
  await answersHeard()
  tenant.answer('Distribution_Action', { fault: 'lost', times: 1 })
  await tap('Lưu')
  await waitFor(() => expect(top.value?.state).toBe('distribution_status'))
  // Filtered, because the checks made on entering the screen are posted too. A second start after
  // the lost answer would show here.
  expect(postedActions(tenant).filter(({ ActionType }) => ActionType === 'start')).toHaveLength(1)
})

test('on the road the stops that are still to come change places, and the board shows it', async () => {
  const { tenant, tap, order, move } = await open('sortsrunning', {
    masterID: tripID('XEP-2'),
    isFromRunningView: true,
  })
  await screen.findByText('Cửa hàng Thanh Hà')
  expect(order()).toHaveLength(5)
  await move('Tạp hóa Út Mười', '{ArrowUp}')
  await tap('Lưu')
  await waitFor(() => expect(top.value?.state).toBe('distribution_accept'))
  // One action and nothing besides: a running trip is sorted without the check that comes before a
  // start.
  const [action, ...more] = postedActions(tenant)
  expect(more).toEqual([])
  expect(action).toMatchObject({
    ActionType: 'sortLocation',
    ActionNote: 'Sắp xếp thứ tự điểm giao của chuyến đang chạy',
    IsAccept: true,
  })
  // Reads the stored trip and not the screen, so it shows that the server has taken the order. One
  // arrow up has made the last two stops change places.
  const names = driversTrips(
    tenant.tenants.find(({ id }) => id === 'taydo')!,
    'sortsrunning',
  )[0].record.ListLocation.map(({ LocationName }) => LocationName)
  expect(names.slice(-2)).toEqual(['Tạp hóa Út Mười', 'Đại lý Hồng Phúc'])
})

test('the driver sees a stop that the office has cancelled before he saves his order; "back" forgets that', async () => {
  // Hides the constant of the same name above: this test needs the trip that is already running.
  const masterID = tripID('XEP-2')
  const { tenant, enter, tap, order, move } = await open('sortsrunning', { masterID, isFromRunningView: true })
  await screen.findByText('Cửa hàng Thanh Hà')
  const planned = order()
  await move('Tạp hóa Út Mười', '{ArrowUp}')
  const own = order()
  // If the move had done nothing, the last check could not tell the driver's order from the
  // planned one.
  expect(own).not.toEqual(planned)

  const site = tenant.tenants.find(({ id }) => id === 'taydo')!
  const gone = driversTrips(site, 'sortsrunning')[0].record.ListLocation.find(
    ({ LocationName }) => LocationName === own[0],
  )!
  // The office cancels the stop behind the open screen, which still shows it until the driver
  // saves.
  gone.DITOLocationStatusID = stopStatus.cancelled
  await tap('Lưu')
  await screen.findByText('Trạng thái chuyến vừa được thay đổi, vui lòng kiểm tra lại.')
  await tap('OK')
  // The cancelled stop is gone, but the others stay as the driver has put them. Nothing is posted
  // until he has seen this and saves again.
  expect(order()).toEqual(own.slice(1))
  expect(postedActions(tenant)).toEqual([])
  goBack()
  enter()
  // After going back, the planned order returns without the cancelled stop. This differs from
  // cancelling a start, which keeps the driver's order.
  await waitFor(() => expect(order()).toEqual(planned.filter(name => name !== own[0])))
})

test('a trip that does not load, or is gone, does not hold the driver on a screen without a way back', async () => {
  const { tenant, enter, tap, titled } = await open('sorts', { masterID }, (site, server) => {
    plainTrip(site, server)
    server.answer('Distribution_Item', { fault: 500, times: 2 })
  })
  await tap('OK')
  await screen.findByRole('button', { name: 'Thử lại' })
  // No question follows here, unlike when a start is cancelled with the trip in view: one tap
  // leads back.
  await tap('Hủy bỏ')
  await titled('Đã nhận lệnh')

  enter()
  await screen.findByRole('button', { name: 'Lưu' })
  // The trip was loaded but has vanished by the time it is saved. This must leave the same way out
  // as a trip that never loaded.
  tenant.answer('Distribution_Item', () => null)
  await tap('Lưu')
  await tap('OK')
  await tap('Hủy bỏ')
  await titled('Đã nhận lệnh')
})

test('without a running trip there is nothing to put in order', async () => {
  await open('sorts', {})
  await screen.findByText('Chưa có chuyến đang chạy !!!')
  await waitFor(() => expect(top.value?.state).toBe('distribution_accept'))
})

test.each([
  [
    'stops without a code are named',
    { TypeOfQRCodeConstraintID: 0 },
    {},
    /^Ship-to D01 - Đại lý Minh Phát, D02 - .* chưa được thiết lập loại QR, liên hệ XUD SCM để thiết lập QR code\.$/,
  ],
  [
    'a vehicle that no phone can report for is named',
    {},
    { VehicleGPSCodeMobile: '', VehicleCode: '51C69294' },
    'Chưa nhập mã GPS Mobile cho xe 51C69294',
  ],
])('%s, and nothing starts', async (_, stop, trip, text) => {
  const { tenant, tap } = await open('sorts', { masterID, isFromAcceptView: false }, tenant => {
    const { record } = driversTrips(tenant, 'sorts')[0]
    // The row's own values come last and win over the plain ones; the changes to a stop go to all
    // stops of the trip.
    Object.assign(record, plain, trip)
    record.ListLocation.forEach(each => Object.assign(each, stop))
  })
  // The check is posted by opening the screen, before anything is saved. Waiting for it keeps it
  // apart from what the tap may cause.
  await waitFor(() => expect(postedActions(tenant)).toHaveLength(1))
  await tap('Lưu')
  await screen.findByText(text)
  expect(postedActions(tenant).map(({ ActionType }) => ActionType)).toEqual(['startcheck'])
})

test('the code of a trip leads to its stops, and the start tells of it', async () => {
  vi.spyOn(scanner, 'ready').mockResolvedValue(true)
  // The first scan gives blanks, the later ones a code with spaces around it and an ending.
  const scan = vi.spyOn(scanner, 'scan').mockResolvedValueOnce('   ').mockResolvedValue(' DI2612-001-VN ')
  const { tenant, user } = await openApp('distribution_new', { as: 'scans' })
  const button = await screen.findByRole('button', { name: 'QUÉT MÃ CHUYẾN' })
  await user.click(button)
  await waitFor(() => expect(scan).toHaveBeenCalledOnce())
  tenant.answer('Distribution_ScanTripByApiCode', { fault: 'refused', text: 'Chuyến chưa được duyệt', times: 1 })
  await user.click(button)
  await user.click(
    within((await screen.findByText('Chuyến chưa được duyệt')).closest<HTMLElement>('[role=dialog]')!).getByText('OK'),
  )
  await user.click(button)
  await user.click(await screen.findByRole('button', { name: 'Lưu' }))
  await screen.findByText(started, { selector: 'header h1' })
  const scanned = { tripCode: 'DI2612-001', Version: '20260831', VersionString: '20260831' }
  // Two requests for three scans: the blank one asks nothing. The spaces and the ending "-VN" are
  // cut off, so " DI2612-001-VN " is asked for as "DI2612-001".
  expect(tenant.calls('Distribution_ScanTripByApiCode')).toEqual([scanned, scanned])
  expect(postedActions(tenant).at(-1)).toMatchObject({ ActionType: 'start', InputString: 'startByScanTripCode' })
  expect(apiService.getIDDITOMaster()).toBe(tripID('XEP-QUET'))
})

/**
 * A stop whose `ID` also serves as its `LocationID`, so `line(1, 4)` brings its goods to
 * `place(1)`. Type 3 makes it a delivery that can be moved.
 */
const place = (ID: number, more: Partial<DITOLocation> = {}): DITOLocation => ({
  ID,
  LocationID: ID,
  LocationName: `Điểm ${ID}`,
  LocationType: 3,
  SortOrder: ID,
  DITOLocationStatusID: stopStatus.planned,
  ...more,
})
const line = (to: number, Ton: number) =>
  ({
    ID: to * 10,
    OrderID: to,
    CATLocationFromID: 9,
    CATLocationToID: to,
    Ton,
    DITOGroupProductStatusID: 217,
  }) as DITOGroupProduct
/**
 * Each trip built here carries 4 tons for place 1 and 4 for place 2, in a vehicle of 5, unless
 * `more` says otherwise.
 */
const tripOf = (ListLocation: DITOLocation[], more: Partial<DITOMaster> = {}): DITOMaster => ({
  ID: 1,
  Code: 'DI1',
  StatusOfDITOMasterID: 97,
  VehicleBaseWeight: 5,
  ListLocation,
  ListGroupProduct: [line(1, 4), line(2, 4)],
  ...more,
})

test('a place that does not bear the vehicle says so only where it comes too early', () => {
  const [a, b] = [place(1, { LocationGrossWeight: 10 }), place(2)]
  const trip = tripOf([a, b])
  const warnings = (order: DITOLocation[]) =>
    sortedStops(trip, order).map(stop =>
      stopLines(stop, {})
        .filter(({ warning }) => warning)
        .map(({ text }) => text),
    )
  // With place 1 first, the vehicle arrives with 5 + 4 + 4 = 13 tons where 10 are allowed. With
  // place 2 first, 4 tons are already unloaded, and the remaining 9 pass.
  expect(warnings([a, b])).toEqual([['Trọng tải xe và hàng còn lại: 13.000 tấn'], []])
  expect(warnings([b, a])).toEqual([[], []])
})

test.each<[string, Partial<DITOLocation>, Partial<DITOMaster>, string[]]>([
  [
    'a place too low for the vehicle',
    { LocationVehicleMaxHeight: 3.5 },
    { VehicleMaxHeight: 4 },
    ['Chiều cao tối đa của điểm: 3.5 m'],
  ],
  ['a place high enough', { LocationVehicleMaxHeight: 3.5 }, { VehicleMaxHeight: 3 }, []],
  ['an order due today', { ETARequest: new Date().toISOString() }, {}, [`Sắp hết hạn PO: ${dates.toDMY(new Date())}`]],
  [
    'an order due yesterday',
    { ETARequest: dates.addDay(new Date(), -1).toISOString() },
    {},
    [`Đã hết hạn PO: ${dates.toDMY(dates.addDay(new Date(), -1))}`],
  ],
  ['an order due tomorrow', { ETARequest: dates.addDay(new Date(), 1).toISOString() }, {}, []],
])('%s', (_, stop, trip, warnings) => {
  const given = tripOf([place(1, stop)], trip)
  const lines = sortedStops(given, given.ListLocation).flatMap(sorted => stopLines(sorted, { IsQuillbert: true }))
  // Lines can stand out by `warning` or by `level`, so both are gathered; the ordinary lines of a
  // stop are left out.
  expect(lines.filter(({ warning, level }) => warning || level).map(({ text }) => text)).toEqual(warnings)
})

test('only deliveries move; a remembered order names those that are still there, the others follow', () => {
  const trip = tripOf([
    place(1, { LocationType: 2 }),
    place(2, { IsSkipSort: true }),
    place(3),
    place(4, { DITOLocationStatusID: stopStatus.left }),
    place(5),
    place(6, { LocationType: 1 }),
  ])
  const ids = (stops: DITOLocation[]) => stops.map(({ ID }) => ID)
  // Before the start, a stop with `IsSkipSort` stays out and the status doesn't matter. On the
  // road it's the other way round: stop 2 may move, and stop 4, already left, may not. Types 1 and
  // 2 are out in both cases.
  expect([ids(movableStops(trip, false)), ids(movableStops(trip, true))]).toEqual([
    [3, 4, 5],
    [2, 3, 5],
  ])
  // The remembered 99 no longer exists and is passed over, 5 comes first, and 3 and 4 follow in
  // the order they had.
  expect(ids(inOrder(movableStops(trip, false), [99, 5]))).toEqual([5, 3, 4])
})
