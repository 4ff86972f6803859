/*
 * Checks the lists of the container driver, mostly through the whole app: openApp starts it at a
 * page against a test tenant, the test clicks as a driver would, and then compares the recorded
 * requests and the page on top. Tests about free containers share `take`, which opens the question
 * for one of them and hands back a way to press start. The last tests need no app: they pass small
 * made-up rows straight to containerCard and countTypes.
 */
import { screen } from '@testing-library/dom'
import { expect, test } from 'vitest'
import { freeContainer, type ContainerMasterRow } from '@/records/container'
import { apiService } from '@/services/api/api.service'
import { dates } from '@/services/dates'
import { goState, top } from '@/services/navigation'
import { containerPosts, containerTrips } from '../../../../../tests/container'
import { answersHeard } from '../../../../../tests/delivery'
import { openApp, type TestTenant } from '../../../../../tests/open-app'
import type { Tenant } from '../../../../../server/tenant'
import { containerCard, type ContainerCardView } from './container-card'
import { countTypes } from './trip-types'

/**
 * Stands in for the version in expected requests, so that toEqual stays strict about the other
 * fields without depending on the build.
 */
const VersionString = expect.any(String)
/**
 * Turns running trips into completed ones in the tenant's data. It has to happen before the app
 * opens, so that no other trip is under way when a container is taken.
 */
const nothingRuns = (tenant: Tenant) =>
  void containerTrips(tenant).forEach(trip => trip.state === 'running' && (trip.state = 'completed'))

test('a driver refuses a trip with a reason, and takes on another one', async () => {
  const { tenant, user } = await openApp('container_new', { as: 'container' })
  // Waiting for the buttons also means that the first list has arrived, which the check of the
  // remembered trip below relies on.
  const refusals = await screen.findAllByRole('button', { name: 'TỪ CHỐI' })
  // No running trip in this list: the phone forgets the one it may have known.
  expect(apiService.getIDCOTOMaster()).toBe(-1)
  await user.click(refusals[0])
  await user.click(screen.getByText('Đồng ý'))
  await user.type(screen.getByRole('textbox', { name: 'Lý do không nhận lệnh' }), 'Xe hỏng')
  await user.click(screen.getByText('Lưu'))
  // The third call is the reload that refuseTrip does after a success. In the next test, where the
  // refusal fails, the count stays at two.
  await expect.poll(() => tenant.calls('Container_MasterList')).toHaveLength(3)
  expect(containerPosts(tenant)).toEqual([
    { ActionType: 'reject', COTOMasterID: 9101, ReasonNote: 'Xe hỏng', VersionString },
  ])

  // A driver who is still on another trip has to wait with the next one.
  const [waits, starts] = await screen.findAllByRole('button', { name: 'NHẬN LỆNH' })
  expect(waits).toHaveProperty('disabled', true)
  await user.click(starts)
  await user.click(screen.getByText('Đồng ý'))
  // acceptTrip goes to the detail page only for a trip with IsMobileContQuickStart, otherwise to
  // the accepted list. The page holds its parameters as strings, hence '9103' here and the number
  // 9103 in the request.
  await expect.poll(() => top.value).toMatchObject({ state: 'container_detail', params: { masterID: '9103' } })
  // Index 1, because the refusal from the first half of the test is still at index 0.
  expect(containerPosts(tenant)[1]).toEqual({ ActionType: 'accept', COTOMasterID: 9103, VersionString })
})

test('a refusal that the server refuses keeps the reason', async () => {
  const { tenant, user } = await openApp('container_accept', { as: 'container' })
  await user.click((await screen.findAllByRole('button', { name: 'HỦY LỆNH' }))[0])
  await user.click(screen.getByText('Đồng ý'))
  await user.type(screen.getByRole('textbox'), 'Xe hỏng')
  // The answer is replaced just before saving, so the list itself has loaded normally and only the
  // refusal meets the error.
  tenant.answer('Container_Action', () => ({ Error: 'Lệnh đã khóa' }))
  await user.click(screen.getByText('Lưu'))
  await screen.findByText('Lệnh đã khóa')
  expect(screen.getByDisplayValue('Xe hỏng')).toBeTruthy()
  // refuseTrip is still waiting for its question to close, so it hasn't reloaded the list.
  expect(tenant.calls('Container_MasterList')).toHaveLength(2)
})

/**
 * `type` is also the position of the button, counted from 1: type 2 clicks buttons[1]. This works
 * only while the free containers are listed in the order of their types.
 */
async function take(type: number, prepare?: (tenant: Tenant, server: TestTenant) => void) {
  const opened = await openApp('container_new', {
    as: 'container',
    // nothingRuns goes first, so a test's own preparation has the last word on the data.
    prepare(tenant, server) {
      nothingRuns(tenant)
      prepare?.(tenant, server)
    },
  })
  const buttons = await screen.findAllByRole('button', { name: 'NHẬN CONT' })
  await opened.user.click(buttons[type - 1])
  await screen.findByText('Nhận cont')
  // `start` is a function because several tests press the button again while the question stays
  // open.
  return { ...opened, start: () => opened.user.click(screen.getByRole('button', { name: 'BẮT ĐẦU CHUYẾN' })) }
}

test('the container of a refused trip starts with the tractor and trailer that the driver names', async () => {
  // No vehicle or trailer has the ID -5, so `choice` finds nothing to preselect and the driver has
  // to name both.
  const { tenant, user, start } = await take(freeContainer.refused, tenant => {
    const trip = containerTrips(tenant).find(({ record }) => record.TypeOfTripID === freeContainer.refused)!
    Object.assign(trip.record, { VehicleID: -5, RomoocID: -5 })
  })
  await start()
  await screen.findByText('Bạn chưa chọn Đầu kéo')
  await user.click(screen.getByText('OK'))
  await user.click(screen.getByRole('button', { name: /^Đầu kéo/ }))
  await user.click(await screen.findByRole('option', { name: '51C-681.93' }))
  await start()
  await screen.findByText('Bạn chưa chọn Romooc')
  await user.click(screen.getByText('OK'))
  // Both attempts so far were stopped on the phone, first for the tractor and then for the
  // trailer, before anything was sent.
  expect(containerPosts(tenant)).toEqual([])
  await user.click(screen.getByRole('button', { name: /^Romooc/ }))
  // The same plate may be on the page more than once, so the last match is clicked.
  await user.click((await screen.findAllByText('51R-114.20')).at(-1)!)
  await start()
  await screen.findByText('Chuyến đang chạy')
  // The request carries the IDs behind the chosen plates: 681 for 51C-681.93 and 901 for
  // 51R-114.20.
  expect(containerPosts(tenant)).toEqual([
    { ActionType: 'startTripReject', COTOMasterID: 9107, VehicleID: 681, RomoocID: 901, VersionString },
  ])
  await expect.poll(() => apiService.getIDCOTOMaster()).toBe(9107)
})

test('a container on a trailer that was left is checked first: a refusal starts nothing, and leaves the question open', async () => {
  const { tenant, start } = await take(freeContainer.dropped, (_, server) =>
    server.answer('Container_Action', () => ({ Error: 'Romooc đang được xe khác kéo' })),
  )
  // For a container on a trailer that was left, formFor leaves out `romooc`, so the question has
  // no such field.
  expect(screen.queryByText('Romooc', { selector: 'span' })).toBeNull()
  await start()
  await screen.findByText('Romooc đang được xe khác kéo')
  // The start is sent only after the check has succeeded. Here Container_Action answers with an
  // error, so the second request must not appear.
  expect(tenant.calls('ContainerDriver_StartTripBreakMooc')).toEqual([])
  expect(screen.getByText('Nhận cont')).toBeTruthy()
})

test('once it has been checked it starts with its own trailer', async () => {
  const { tenant, start } = await take(freeContainer.dropped)
  await start()
  await screen.findByText('Chuyến đang chạy')
  // Both requests share these fields. The check sends them flat beside its ActionType, while the
  // start wraps them in `request` and adds the trailer 905 from the row.
  const request = { COTOMasterID: 9108, OPSContainerID: 91080, VehicleID: expect.any(Number) }
  expect(containerPosts(tenant)).toEqual([{ ActionType: 'checkTripBreakMooc', ...request, VersionString }])
  expect(tenant.calls('ContainerDriver_StartTripBreakMooc')).toEqual([
    { request: { ...request, RomoocID: 905, VersionString } },
  ])
})

test('a start whose answer was lost leads to the trip that it has started', async () => {
  const { tenant, user, start } = await take(freeContainer.dropped)
  // Only the first answer gets lost. The second press must find the trip that the first one made,
  // so the count below stays at one instead of two.
  tenant.answer('ContainerDriver_StartTripBreakMooc', { fault: 'lost', times: 1 })
  await start()
  await user.click(await screen.findByText('OK'))
  await start()
  await screen.findByText('Chuyến đang chạy')
  expect(tenant.calls('ContainerDriver_StartTripBreakMooc')).toHaveLength(1)
})

test('a row without a container starts nothing', async () => {
  // The server's rows carry null instead of a list here. The driver should get the message from
  // startDropped, not an error from reading the first container.
  const { tenant, start } = await take(freeContainer.dropped, tenant =>
    containerTrips(tenant).forEach(({ state, record }) => state === 'free' && (record.ListContainer = null!)),
  )
  await start()
  await screen.findByText('Chuyến không có container để nhận.')
  expect(containerPosts(tenant)).toEqual([])
})

test('new trips are found by a part of a container’s number, in any case', async () => {
  const { user } = await openApp('container_new', {
    as: 'container',
    // Only the fifth trip, at index 4, keeps a container number, so the search can match just the
    // card whose code ends in -005.
    prepare: tenant =>
      containerTrips(tenant).forEach(({ record }, i) =>
        record.ListContainer.forEach(container => (container.ContainerNo = i === 4 ? 'MSKU777' : undefined)),
      ),
  })
  // The other card must be seen first. Otherwise its absence after typing could simply mean that
  // the list hadn't loaded.
  await screen.findByText(/-002$/)
  // 'ku7' is lower case and from the middle of 'MSKU777', so it covers both the case and the
  // partial match.
  await user.type(screen.getByPlaceholderText('Nhập số container để tìm kiếm'), 'ku7')
  await expect.poll(() => screen.queryByText(/-002$/)).toBeNull()
  expect(screen.getByText('MSKU777').closest('section')!.textContent).toContain('-005')
})

test('only the completed list takes the window that other lists share', async () => {
  const { tenant } = await openApp('container_new', { as: 'container' })
  await screen.findByText(/-002$/)
  apiService.setTimeFilter(new Date(2026, 0, 1), new Date(2026, 0, 2))
  goState('container_accept')
  // Waits for the request of the accepted list before moving on, because the comparison below
  // expects the three calls in this order.
  await expect.poll(() => tenant.calls('Container_MasterList')).toHaveLength(2)
  goState('list_ran_co')
  await screen.findByText('KHÔNG CÓ CHUYẾN HOÀN TẤT TRONG THỜI GIAN NÀY')
  // Counts in days from today, so the expected window of 15 days back to 5 days ahead holds on
  // whatever day the test runs.
  const midnight = (days: number) => dates.getDate(dates.addDay(new Date(), days)).toISOString()
  const usual = { dtfrom: midnight(-15), dtto: midnight(5) }
  const chosen = { dtfrom: new Date(2026, 0, 1).toISOString(), dtto: new Date(2026, 0, 2).toISOString() }
  expect(tenant.calls('Container_MasterList')).toEqual([
    { ...usual, TypeID: 1 },
    { ...usual, TypeID: 3 },
    { ...chosen, TypeID: 5 },
  ])
})

test('of a completed trip the costs, the photos and the papers of its stops can be looked up', async () => {
  const { user } = await openApp('list_ran_co', { as: 'container' })
  const [more] = await screen.findAllByRole('button', { name: 'Xem thêm' })
  await user.click(more)
  await user.click(await screen.findByText('Xem phí trạm'))
  expect(top.value).toMatchObject({ state: 'container_station', params: { ID: expect.any(String) } })
  goState('list_ran_co')
  await user.click((await screen.findAllByRole('button', { name: /^Depot Cát Lái/ }))[0])
  expect(top.value).toMatchObject({
    state: 'container_pod_image',
    params: { masterID: expect.any(String), locationID: '601' },
  })
  await answersHeard()
})

/**
 * ETD is the only date of this stop, so shownTime has to fall back on it. Tests add deadlines by
 * spreading this object.
 */
const stop = {
  ID: 1,
  LocationID: 1,
  LocationName: 'Cảng',
  TypeOfTOLocationName: 'Giao hàng',
  isCheck: 2,
  COTOLocationStatusID: 294,
  ETD: '2027-02-01T08:05',
}
/**
 * The spread is shallow: a list given in `more` replaces the default one as a whole.
 */
const trip = (more: Partial<ContainerMasterRow>): ContainerMasterRow => ({
  ID: 1,
  Code: 'CO1',
  ListLocation: [stop],
  ListContainer: [{ ID: 1, OrderTypeOfServiceName: 'Nhập khẩu' }],
  ...more,
})
/**
 * Tenant and settings are empty by default, so entries tied to one of them show only in a test
 * that turns them on.
 */
const card = (more: Partial<ContainerMasterRow>, view: Partial<ContainerCardView> = {}) =>
  containerCard(trip(more), { list: 'container_new', tenant: {}, settings: {}, ...view })

// The badges come in the order of tripKinds, not of the fields given. Status 195 doesn't count as
// a repair, while 196 below does.
test('a card says what is special about its trip, and whether it can start', () => {
  expect(
    card({ IsContainerSwap: true, IsBreakRomooc: true, StartStatusID: 1, StatusOfAssetTimeSheetID: 195 }),
  ).toMatchObject({
    badges: ['Đơn cắt mooc', 'Đơn swap'],
    lines: ['Nhập khẩu'],
    routeState: { text: 'Chuyến trước chưa hoàn thành', warning: true },
  })
  const repaired = { StatusOfAssetTimeSheetID: 196, StatusOfAssetTimeSheetName: 'Sửa chữa' }
  expect(card(repaired).lines).toEqual(['Sửa chữa'])
  // The same repair as a free container loses its badge and its status line, and gets the alert
  // instead.
  expect(card({ ...repaired, TypeOfTripID: 2, IsBreakRomooc: true })).toMatchObject({
    alert: 'Cont có thể nhận',
    badges: [],
    lines: [],
  })
  // A container that has been taken is a trip like any other.
  expect(card({ TypeOfTripID: 2, IsBreakRomooc: true }, { list: 'container_accept' })).toMatchObject({
    badges: ['Đơn cắt mooc'],
    stops: [{ name: 'Cảng - Giao hàng' }],
  })
  const own = { StartStatusID: 2, StartStatusName: 'Xe sẵn sàng' }
  expect(card(own, { tenant: { IsZanfir: true } }).routeState?.text).toBe('Xe sẵn sàng')
  expect(card({ ...own, TypeOfTripID: 1 }, { tenant: { IsZanfir: true } }).routeState?.text).toBe(
    'Có thể bắt đầu chuyến',
  )
})

test('the deadlines of a stop show by how near they are; the first of two stops only says when to take the container', () => {
  const due = { ...stop, DateDelivery: '2027-02-01T10:00', CutOffTime: '2027-02-02T10:00', WarningLevel: 2 }
  const returned = { ...stop, ID: 2, isCheck: 6, TypeOfTOLocationID: 674, DateReturnEmpty: '2027-02-03T10:00' }
  const lines = (tenant: ContainerCardView['tenant'], more = {}) =>
    card({ ListLocation: [due, returned] }, { tenant, ...more }).stops.map(({ lines }) => lines.map(({ text }) => text))
  const time = '01/02/2027 lúc 08:05'
  const take = 'Hạn lấy container: 01/02/2027 lúc 10:00'
  // Folded: the first stop keeps back its cut-off, and the last shows no date for the empty return
  // without the tenant's flag.
  expect(lines({})).toEqual([[time, take], [time]])
  // Expanded for this tenant, the first stop adds its cut-off, while the second hides its time and
  // shows when the empty container is due back.
  expect(lines({ IsWembrix: true }, { expanded: true })).toEqual([
    [time, 'Giờ Cut-off: 02/02/2027 lúc 10:00', take],
    ['Hạn trả rỗng: 03/02/2027 lúc 10:00'],
  ])
  // A single stop is both first and last. As the first it has the time at index 0 and the deadline
  // for taking the container, with its warning level, at index 1.
  expect(card({ ListLocation: [due] }).stops[0].lines[1]).toMatchObject({ level: 2 })
})

test('trips are counted by the nine types; others count in the total alone', () => {
  // 'Khác' and the missing type match none of the nine, so they give no entry. The result follows
  // the order of the types, not of the trips.
  const types = ['Swap & Hạ cont', 'Thường', 'Swap & Hạ cont', 'Khác', undefined]
  expect(countTypes(types.map(TripType => trip({ TripType })))).toEqual([
    { type: 'Thường', count: 1 },
    { type: 'Swap & Hạ cont', count: 2 },
  ])
})
