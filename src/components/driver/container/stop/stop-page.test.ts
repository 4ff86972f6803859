/*
 * Checks the page of a container stop in two ways. The tables near the top build a session by hand
 * with `at` and compare the controls or the head as text, without a server. The later tests open
 * the app at a stop of a running trip, tap through its dialogs, and compare the page reached with
 * the actions posted. There the place counts the stops of the trip from 1, and stop 3 has the ID
 * 910003; several tests change the server's records midway to play the office.
 */
import { screen, waitFor, within } from '@testing-library/dom'
import { expect, test, vi } from 'vitest'
import { stopKind, stopStatus, stopType, tripStatus, type COTOLocation, type COTOMaster } from '@/records/container'
import type { SysSetting } from '@/records/settings'
import { apiService } from '@/services/api/api.service'
import { loading as toast } from '@/services/dialogs/toast'
import { goState, top } from '@/services/navigation'
import type { TenantSettings } from '@/services/session/setting.service'
import { session as phone } from '@/services/session/session'
import { containersAt } from './containers'
import type { AtContainerStop, ContainerPlace, ContainerTrip } from './container-kind'
import { controlsOf } from '../../trip/stop/controls'
import { settings } from '../../../../../server/operations/general/general'
import { answersHeard } from '../../../../../tests/delivery'
import { openContainerStop, postedForContainers, runningContainer, type Change } from '../../../../../tests/container'
import { openApp } from '../../../../../tests/open-app'
import { container } from './profile'
import { stopHead } from './stop-head'

const { planned, arrived, loading, loaded, left } = stopStatus

/** A stop of a trip with one more, which is still to come. */
function at(
  stop: Partial<COTOLocation>,
  {
    trip,
    settings = {},
    tenant = {},
    ...more
  }: { trip?: Partial<COTOMaster>; settings?: SysSetting; tenant?: TenantSettings; hasRequests?: boolean } = {},
) {
  // A planned delivery without coordinates is the default, so each row names only what differs
  // from it.
  const here = {
    ID: 1,
    LocationID: 1,
    LocationName: 'Cảng',
    isCheck: stopKind.delivery,
    COTOLocationStatusID: planned,
    ...stop,
  } as COTOLocation
  // The second stop stays planned, so the stop under test is never the last open one.
  const record = {
    ID: 7,
    ListLocation: [here, { ID: 2, COTOLocationStatusID: planned }],
    ListContainer: [],
    ListGroupProduct: [],
    ...trip,
  } as unknown as ContainerTrip
  // The order of the spreads matters: what is worked out for stop 1 replaces the values for a stop
  // not yet known, and `more` comes last so that a row can force `hasRequests`.
  return {
    profile: container,
    settings,
    tenant,
    trip: record,
    ...container.unknown(),
    ...container.at(record, 1),
    ...more,
  } as unknown as AtContainerStop
}

/** A step that can be taken now stands in brackets, one that is done has a tick. */
const drawn = (session: AtContainerStop, place: ContainerPlace = 'steps') =>
  controlsOf(session, place)
    .map(({ text, enabled, done }) => `${enabled ? `[${text}]` : text}${done ? ' ✓' : ''}`.replace('\n', ' '))
    .join(', ')

const yard = { isCheck: stopKind.stand, TypeOfTOLocationID: stopType.tractorStand }
const trailerYard = { isCheck: stopKind.trailer, TypeOfTOLocationID: stopType.trailerStand }
/**
 * Four steps need this setting as well as the flag of the stop in `loads`. With the setting alone
 * the two loading steps drop out, which leaves 'ĐẾN ✓, [ĐI]'.
 */
const timed = { settings: { IsMobileLoadingTime: true } }
const loads = { IsMobileLoadingTime: true }
/**
 * The gates need only this flag on the stop. They also win over the loading time, as the row that
 * sets `timed` too still shows gates.
 */
const gates = { IsMobileTime: true }

// In each ordinary stop exactly one step is open, the one after the last tick, and none once the
// stop is left. A yard has a single step, whichever scheme its flags would otherwise select.
test.each<[string, AtContainerStop, string]>([
  ['two steps, planned', at({}), '[VÀO], RA'],
  ['two steps, arrived', at({ COTOLocationStatusID: arrived }), 'VÀO ✓, [RA]'],
  ['two steps, left', at({ COTOLocationStatusID: left }), 'VÀO ✓, RA ✓'],
  ['a yard, at any time', at({ ...yard, COTOLocationStatusID: arrived }), '[VỀ BÃI]'],
  ['a trailer’s yard', at(trailerYard), '[VÀO], RA'],
  ['four steps, planned', at(loads, timed), '[ĐẾN], VÀO, RỜI, ĐI'],
  ['four steps, arrived', at({ ...loads, COTOLocationStatusID: arrived }, timed), 'ĐẾN ✓, [VÀO], RỜI, ĐI'],
  ['four steps, loading', at({ ...loads, COTOLocationStatusID: loading }, timed), 'ĐẾN ✓, VÀO ✓, [RỜI], ĐI'],
  ['four steps, loaded', at({ ...loads, COTOLocationStatusID: loaded }, timed), 'ĐẾN ✓, VÀO ✓, RỜI ✓, [ĐI]'],
  ['four steps, without loading', at({ COTOLocationStatusID: loading }, timed), 'ĐẾN ✓, [ĐI]'],
  [
    'four steps, in a tenant’s words',
    at(loads, { ...timed, tenant: { IsWiraf: true } }),
    '[VÀO], BẮT ĐẦU ĐÓNG/DỠ HÀNG, KẾT THÚC ĐÓNG/DỠ HÀNG, RA',
  ],
  ['four steps, a yard', at({ ...yard, ...loads }, timed), '[VỀ BÃI]'],
  [
    'gates, arrived',
    at({ ...gates, COTOLocationStatusID: arrived }, timed),
    'VÀO CỔNG ✓, [VÀO KHO], HẠ HÀNG, ĐÓNG HÀNG, RA CỔNG',
  ],
  [
    'gates, inside',
    at({ ...gates, COTOLocationStatusID: arrived, GateIn: '2026-01-02' }),
    'VÀO CỔNG ✓, VÀO KHO ✓, [HẠ HÀNG], ĐÓNG HÀNG, RA CỔNG',
  ],
  [
    'gates, loaded',
    at({ ...gates, COTOLocationStatusID: loaded, GateIn: '2026-01-02' }),
    'VÀO CỔNG ✓, VÀO KHO ✓, HẠ HÀNG ✓, ĐÓNG HÀNG ✓, [RA CỔNG]',
  ],
  ['gates, a yard', at({ ...gates, ...yard }), '[VỀ BÃI]'],
])('%s', (_, session, expected) => {
  expect(drawn(session)).toBe(expected)
})

/**
 * Coordinates that are already known lock the update button, unless the trip allows changes.
 */
const placed = { Lat: 10, Lng: 106 }
const mayUpdate = { IsMobileLocationAllowUpdate: true }

// Permission to change coordinates can be narrowed to certain planning types: with the list [666],
// a stop of type 667 stays locked although the trip itself allows updates.
test.each<[string, AtContainerStop, ContainerPlace, string]>([
  ['a stop without coordinates', at({}), 'place', '[Cập nhật vị trí]'],
  ['a stop with coordinates', at(placed), 'place', 'Cập nhật vị trí'],
  ['a stop whose coordinates may change', at(placed, { trip: mayUpdate }), 'place', '[Cập nhật vị trí]'],
  [
    'a stop of another type than those that may change',
    at({ ...placed, TypeOfTOLocationID: 667 }, { trip: { ...mayUpdate, ListMobileLocationAllowUpdateTypeID: [666] } }),
    'place',
    'Cập nhật vị trí',
  ],
  ['a yard', at({ ...yard, ...placed }), 'place', '[Đổi bãi], [Hủy về bãi], Vị trí'],
  ['a yard behind the driver', at({ ...yard, COTOLocationStatusID: left }, timed), 'place', '[Đổi bãi], [Vị trí]'],
  ['a trailer’s yard', at(trailerYard), 'place', '[Đổi bãi], [Hủy về bãi]'],
  ['a yard with gates', at({ ...yard, ...gates }), 'place', ''],
  ['any stop', at({}), 'foot', '[XEM PHÍ TRẠM], [NHẬP PHÍ PHÁT SINH]'],
  ['a stop with requests', at({}, { hasRequests: true }), 'foot', '[XEM ĐỀ NGHỊ]'],
  ['an inspection stand ahead', at({ IsInspectionStand: true }), 'foot', ''],
  [
    'an inspection stand',
    at({ IsInspectionStand: true, COTOLocationStatusID: arrived, HubStatusID: 2 }),
    'foot',
    '[Kết quả kiểm hóa: Đạt]',
  ],
  [
    'a port to be confirmed',
    at({ IsUpdateDeliveryStatus: true, DeliveryStatusID: 1 }, { hasRequests: true }),
    'foot',
    'Cảng giao hàng: Khác kế hoạch, [XEM ĐỀ NGHỊ]',
  ],
])('%s offers, at its %s: %s', (_, session, place, expected) => {
  expect(drawn(session, place)).toBe(expected)
})

// The first row has no date of its own, so the departure of the trip, 02/01/2026 at 08:00, stands
// in. The next two show that an actual or an estimated arrival goes before it.
test.each<[Partial<COTOLocation>, string, string]>([
  [{ isCheck: 4, TypeOfTOLocationID: 665 }, 'BẮT ĐẦU TẠI', '02/01/2026 lúc 08:00'],
  [{ isCheck: 4, TypeOfTOLocationID: 666, DateCome: '2026-01-03T09:05:00' }, 'VỀ BÃI XE', '03/01/2026 lúc 09:05'],
  [
    { isCheck: 3, TypeOfTOLocationID: 667, DateComeEstimate: '2026-01-03T09:05:00' },
    'LẤY ROMOOC TẠI',
    '03/01/2026 lúc 09:05',
  ],
  [{ isCheck: 6, CutOffTime: '2026-01-04T10:00:00' }, 'TRẢ RỖNG TẠI', 'Hạn trả rỗng: 04/01/2026 lúc 10:00'],
])('a stop of %o is headed %s', (stop, what, line) => {
  // The tenant is the same for all rows, yet only the return of an empty container swaps its time
  // for a deadline.
  const head = stopHead(at(stop, { trip: { ETD: '2026-01-02T08:00:00' }, tenant: { IsWembrix: true } }))
  // Times and facts are joined into one string, so a line too many fails the row just as a missing
  // one does.
  expect([head.what, [...head.time, ...head.facts].map(({ text }) => text).join()]).toEqual([what, line])
})

test('the containers of a stop are those of its place and of its goods, each once', () => {
  const box = (ID: number, more = {}) => ({ ID, ...more })
  const line = (ID: number, OPSContainerID: number, LocationToID = 1) => ({
    ID,
    OPSContainerID,
    LocationFromID: 9,
    LocationToID,
    OrderID: 1,
  })
  const trip = {
    ListContainer: [
      box(5),
      box(1, { LocationDepotID: 1 }),
      box(2, { LocationToID: 8 }),
      box(3, { IsContSwapped: true }),
      box(4),
    ],
    ListGroupProduct: [line(11, 4), line(12, 1), line(13, 4), line(14, 77), line(15, 2, 8)],
  }
  const here = { ID: 1, LocationID: 1, LocationName: '', isCheck: 2, COTOLocationStatusID: planned }
  // The numbers run from 1 over the containers that remain, in the order of the trip. Container 4
  // has two lines, 11 and 13, but appears once.
  expect(containersAt(trip, here).map(({ ID, STTCont, lines }) => [STTCont, ID, lines.map(({ ID }) => ID)])).toEqual([
    [1, 1, [12]],
    [2, 3, []],
    [3, 4, [11, 13]],
  ])
  // For a stop of this type no container is filtered out, so all five are listed.
  expect(containersAt(trip, { ...here, TypeOfTOLocationID: 730 })).toHaveLength(5)
})

async function open(place: number, change?: Change) {
  const { tenant, user } = await openContainerStop(place, change)
  // Taps the buttons one after another, waiting for each to appear, so a single call can lead
  // through several dialogs.
  const tap = async (...names: (string | RegExp)[]) => {
    for (const name of names) await user.click(await screen.findByRole('button', { name }))
  }
  return { tenant, user, tap, posts: () => postedForContainers(tenant) }
}
const isHere = (state: string) => waitFor(() => expect(top.value?.state).toBe(state))

// Further stops are still open after the third, so the departure leads to the board of the running
// trip and not to the accepted ones.
test('a driver arrives, and leaves for the board', async () => {
  const { tap, posts } = await open(3)
  await tap('VÀO', 'Đồng ý')
  await screen.findByText('Đã đến')
  await tap('RA', 'Đồng ý')
  await isHere('container_status')
  expect(posts()).toMatchObject([
    { ActionType: 'locationcome', OPSLocationID: 910003 },
    { ActionType: 'locationleave' },
  ])
})

test('settings that do not arrive are asked for again: the loading is not left out', async () => {
  await openApp('container_showStatusLocation', {
    as: 'container',
    params: { opsLocationID: 910003 },
    prepare(site, server) {
      Object.assign(site.data(settings), { IsMobileLoadingTime: true })
      // Index 2 is the third stop, the one opened above as 910003. Both this flag and the setting
      // are needed for the loading steps.
      runningContainer(site).record.ListLocation[2].IsMobileLoadingTime = true
      // Only the first request for settings fails. If it were not repeated, the page would fall
      // back to two steps and begin with 'VÀO' instead of 'ĐẾN'.
      server.answer('App_SYSSettingSystem', { fault: 'cut', times: 1 })
    },
  })
  await screen.findByRole('button', { name: 'ĐẾN' })
})

test('a request for new settings that hangs holds up neither the board nor a step', async () => {
  const { tenant, user } = await openApp('container_new', { as: 'container' })
  // The first settings must have been stored before later requests are made to hang; otherwise the
  // page would have nothing to work with.
  await vi.waitUntil(() => phone.sysSetting)
  tenant.answer('App_SYSSettingSystem', () => new Promise(() => {}))
  goState('container_status')
  await screen.findAllByText('Đang kế hoạch')
  goState('container_showStatusLocation', { opsLocationID: 910003 })
  await user.click(await screen.findByRole('button', { name: 'VÀO' }))
  await user.click(await screen.findByRole('button', { name: 'Đồng ý' }))
  await screen.findByText('Đã đến')
})

// The result of the inspection is stored but the departure after it is cut off, so the stop is
// still open when the office adds a container.
test('a stop for which the office has just planned another container is not left by itself', async () => {
  const { tenant, user, tap } = await open(3, {
    trip: { IsMobileInspectionCheck: true },
    stop: { IsInspectionStand: true, COTOLocationStatusID: stopStatus.arrived },
  })
  await tap('RA')
  await user.click(await screen.findByText('Đạt'))
  // The result arrives; the departure that follows it at once does not.
  tenant.answer('writes', { fault: 'cut', every: 2, times: 1 })
  await tap('Cập nhật', 'OK')
  const { ListContainer } = runningContainer(tenant.tenants[0]).record
  // A copy under a new ID counts as another container. Only the server's record has it so far; the
  // page still shows the old list.
  ListContainer.push({ ...ListContainer[0], ID: 1 })
  // This tap would finish the interrupted departure. The changed stop is noticed first, and the
  // driver is told to look again.
  await tap('RA')
  await screen.findByText('Trạng thái điểm vừa được thay đổi, vui lòng kiểm tra lại.')
  await tap('OK', 'Sửa ghi chú')
  await user.type(await screen.findByRole('textbox'), 'Thêm một cont')
  await tap('Lưu')
  await screen.findByText('Thêm một cont')
  // With the new container known to the page, the departure goes through after the usual question.
  await tap('RA', 'Đồng ý')
  await isHere('container_status')
})

test('a trip that the office takes back to the plan leads from its stop to the accepted ones', async () => {
  const { tenant, tap } = await open(3)
  await screen.findByRole('button', { name: 'VÀO' })
  const trip = runningContainer(tenant.tenants[0])
  // The list that holds the trip and the status in its record are changed together, so that both
  // tell the same story.
  trip.state = 'accepted'
  trip.record.StatusOfCOTOMasterID = tripStatus.planned
  // The trip is read again after the driver has agreed and before anything is sent, which is why
  // no post is expected at the end.
  await tap('VÀO', 'Đồng ý')
  await screen.findByText('Trạng thái điểm vừa được thay đổi, vui lòng kiểm tra lại.')
  // The board finds no running trip and passes the driver on to the accepted ones.
  await screen.findByText('Chưa có chuyến nào đang chạy !!!')
  await isHere('container_accept')
  expect(postedForContainers(tenant)).toEqual([])
})

test('with the last stop the trip is over, and the phone runs none', async () => {
  // With the odometer constraint off, no last reading comes between the question and the end of
  // the trip.
  const { tap } = await open(7, { trip: { IsMobileConstraintKM: false } })
  // Set by hand, so that the final comparison proves that ending the trip clears the flag.
  phone.trip.running = true
  phone.trip.gpscodemobile = 'M51C698'
  await tap('VỀ BÃI', 'Đồng ý')
  await screen.findByText('Đã hoàn thành chuyến !!!')
  await isHere('container_accept')
  expect(phone.trip.running).toBe(false)
})

test('the same if the office has closed the other stops while the driver was asked', async () => {
  const { tenant, tap } = await open(3, {
    trip: { IsMobileConstraintKM: false },
    stop: { COTOLocationStatusID: stopStatus.arrived },
  })
  await tap('RA')
  // The question is already open when the remaining stops are closed. From index 3 on these are
  // all stops after the third, so leaving it completes the trip.
  const { ListLocation: stops } = runningContainer(tenant.tenants[0]).record
  for (const stop of stops.slice(3)) stop.COTOLocationStatusID = stopStatus.left
  // The trip is read before the departure, and after it.
  tenant.answer('Container_Item', { fault: 'lost', every: 2, times: 1 })
  await tap('Đồng ý')
  await screen.findByText('Đã hoàn thành chuyến !!!')
  await isHere('container_accept')
})

// The photo comes before the question about the yard, and the step resumes without a second tap on
// 'VỀ BÃI'.
test('the photo of the last reading is taken on the way, and the step goes on', async () => {
  const { tenant, tap } = await open(7, {
    trip: { IsMobileConstraintKM: false, IsMobileContConstraintTakePictureKMEndTrip: true },
  })
  await tap('VỀ BÃI')
  await screen.findByText('Vui lòng chụp hình KM kết thúc')
  await tap('OK')
  await screen.findByText('Xác nhận về bãi?')
  await tap('Đồng ý')
  await isHere('container_accept')
  // Unlike the photo at the start, this one names the stop at which it was taken.
  expect(tenant.calls('Distribution_ActionMasterFile')).toMatchObject([{ MasterID: 9100, ReferTempID: 910007 }])
})

test('the last reading is asked for once, also where the arrival that waited for it is refused', async () => {
  const { tenant, user, tap, posts } = await open(5, { stop: { IsBreakRomooc: true } })
  // This stop needs the last reading before the arrival can be sent, so agreeing leads to the
  // odometer first.
  await tap('VÀO', 'Đồng ý', 'OK')
  await user.type(await screen.findByRole('textbox'), '128500')
  // Every second action is refused, once: the reading passes as the first, and the arrival right
  // after it is turned down.
  tenant.answer('Container_Action', { fault: 'refused', every: 2, times: 1 })
  await tap('Đồng ý', 'OK', 'VÀO', 'Đồng ý')
  await screen.findByText('Đã đến')
  // The arrival appears twice and the reading once, so the second attempt knew that it had been
  // stored.
  expect(posts().map(({ ActionType }) => ActionType)).toEqual(['inputkmend', 'locationcome', 'locationcome'])
})

test('a refused step leaves the driver at his stop, and says why', async () => {
  const { tenant, tap } = await open(3, { stop: { COTOLocationStatusID: arrived } })
  tenant.answer('Container_Action', () => ({ Error: 'Cổng <b>đóng</b>' }))
  await tap('RA', 'Đồng ý')
  // The word is found as the text of an element of its own, so the `b` in the message was rendered
  // as markup and not printed as characters.
  await screen.findByText('đóng')
  expect(top.value?.state).toBe('container_showStatusLocation')
})

test('a departure whose answer was lost leads on all the same', async () => {
  const { tenant, tap, posts } = await open(3, { stop: { COTOLocationStatusID: arrived } })
  // The server has carried out the departure although its answer is lost. One post in the end
  // shows that it was not repeated.
  tenant.answer('Container_Action', { fault: 'lost', times: 1 })
  await tap('RA', 'Đồng ý')
  await isHere('container_status')
  expect(posts()).toHaveLength(1)
})

test('who has gone elsewhere meanwhile stays there', async () => {
  const { tenant, tap } = await open(3, { stop: { COTOLocationStatusID: arrived } })
  let answer = () => {}
  // Keeps the request open until `answer` is called, which leaves time to go to another page in
  // between.
  tenant.answer('Container_Action', () => new Promise(resolve => (answer = () => resolve({}))))
  await tap('RA', 'Đồng ý')
  // Only once the request is out has `answer` been replaced by the function that settles it;
  // called earlier, it would do nothing.
  await waitFor(() => expect(postedForContainers(tenant)).toHaveLength(1))
  goState('container_accept')
  await screen.findAllByText('CHI TIẾT')
  answer()
  // One more round trip gives the late answer time to take effect. Without it the state would be
  // compared before a wrong jump could happen.
  await apiService.call({ url: apiService.url.DOD.App_SYSSettingSystem })
  expect(top.value?.state).toBe('container_accept')
})

test('another yard is chosen, never the one of the stop; without a choice the list closes', async () => {
  const { tap, posts } = await open(7)
  await tap('Đổi bãi')
  // The yard of the stop itself must not be on offer.
  expect((await screen.findAllByRole('option')).map(row => row.textContent)).not.toContainEqual(
    expect.stringContaining('Bến Lức'),
  )
  await tap('Đồng ý')
  // Here agreeing without a choice closes the list along with the message, so it has to be opened
  // afresh before a row can be picked.
  await screen.findByText('Vui lòng chọn bãi xe trước.')
  expect(screen.queryByRole('listbox')).toBeNull()
  await tap('Hủy', 'Đổi bãi')
  ;(await screen.findAllByRole('option'))[0].click()
  await tap('Đồng ý')
  await screen.findByRole('heading', { name: 'Bãi xe An Sương' })
  expect(posts()).toEqual([{ ActionType: 'changeStand', OPSLocationID: 910007, StandID: 505 }])
})

test('a trailer’s yard is no longer changed once the driver is there; its list stays open without a choice', async () => {
  const { tap } = await open(6)
  await tap('Đổi bãi', 'Đồng ý')
  const question = within(
    (await screen.findByText('Vui lòng chọn bãi romooc trước.')).closest<HTMLElement>('[role=dialog]')!,
  )
  // This 'Hủy' belongs to the message. The list of yards beneath it stays open and is closed by
  // its own 'Đóng' in the next step.
  question.getByText('Hủy').click()
  await tap('Đóng', 'VÀO', 'Đồng ý')
  await screen.findByText('Đã đến')
  // The button is still there after the arrival, but a tap now only brings the reason why the yard
  // can't be changed.
  await tap('Đổi bãi')
  await screen.findByText('Không thể đổi bãi romooc khi đã vào điểm')
})

const complete = [{ template: 'Đã hoàn thành chuyến !!!' }]
// Place 6 leaves stop 7 open, so the trip goes on; place 7 is the last. In the third row the
// office closes stop 7 in the meantime, and cancelling 6 ends the trip.
test.each([
  ['one of two', 6, 'container_status', []],
  ['the last one', 7, 'container_accept', [complete]],
  ['one whose next the office has just closed', 6, 'container_accept', [complete]],
])('a yard that is cancelled takes its stop along, and may end the trip: %s', async (which, place, state, told) => {
  const { tenant, tap, posts } = await open(place, { trip: { ListTrouble: [] } })
  const toasts = vi.spyOn(toast, 'show')
  await tap('Hủy về bãi')
  // The change is made while the question is open, so the outcome must depend on the trip as it is
  // after the cancelling, not on the page.
  if (which.includes('closed'))
    runningContainer(tenant.tenants[0]).record.ListLocation.at(-1)!.COTOLocationStatusID = stopStatus.left
  await tap('Đồng ý')
  await isHere(state)
  // Waits for answers still on their way, so that a surplus message would be counted too.
  await answersHeard()
  expect(toasts.mock.calls).toEqual(told)
  // `StandID` carries the ID of the stop itself, for instance 910006 for place 6.
  expect(posts()).toEqual([{ ActionType: 'cancelstand', StandID: 910000 + place }])
})

test('a stop gets the phone’s coordinates, and none without a position', async () => {
  // Zero for both coordinates counts as having none, so the update is on offer.
  const { tap, posts } = await open(3, { stop: { Lat: 0, Lng: 0 } })
  await tap('Cập nhật vị trí', 'Đồng ý')
  await screen.findByText('Vui lòng bật GPS điện thoại để thao tác chức năng này.')
  expect(posts()).toEqual([])
  // A position is available only from here on. The attempt before it had none and was stopped on
  // the phone without a post.
  vi.spyOn(apiService, 'getGPS').mockReturnValue({ Lat: 10.5, Lng: 106.5, GPSDate: new Date() })
  await tap('OK', 'Cập nhật vị trí', 'Đồng ý')
  // The button locks once the stop has its coordinates, which shows that the page has taken them
  // over.
  await waitFor(() =>
    expect(screen.getByRole('button', { name: 'Cập nhật vị trí' }).hasAttribute('disabled')).toBe(true),
  )
  expect(posts()).toMatchObject([{ ActionType: 'locationupdate', Lat: 10.5, Lng: 106.5 }])
})

test('lists that are null leave the page standing', async () => {
  // The types do not allow null for these lists, hence the cast. The page has to treat them like
  // empty ones.
  const lists = {
    ListContainer: null,
    ListGroupProduct: null,
    ListMobileLocationAllowUpdateTypeID: null,
  } as unknown as Partial<COTOMaster>
  await open(3, { trip: lists, stop: { ActionConfigs: null, ListContainerBreakHew: null } })
  // The step can be found only if the whole page was drawn in spite of the null lists.
  await screen.findByRole('button', { name: 'VÀO' })
})
