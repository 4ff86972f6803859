/*
 * Runs `startTrip` inside an opened app for the roads `detail`, `accept` and `fast`, and compares
 * what reaches the server with an expected list of actions. The helper `start` seeds a planned
 * trip, fixes the phone's position, queues the server's replies and hands back the running promise
 * with the means to answer popups. Tests answer the popups in the order in which they open, wait
 * for the promise, then look at the posts, the top screen and the session. The tables cover
 * accepted starts and starts stopped by a guard; the single tests cover reordering, the odometer
 * popup and a vehicle without yards.
 */
import { screen, within } from '@testing-library/dom'
import { expect, test, vi } from 'vitest'
import { tripStatus, type DITOMaster, type DITOMasterRow } from '@/records/distribution'
import type { ServerReply } from '@/records/reply'
import { apiService } from '@/services/api/api.service'
import { top } from '@/services/navigation'
import { session } from '@/services/session/session'
import { driversTrips, postedActions } from '../../../../tests/delivery'
import { openApp } from '../../../../tests/open-app'
import { startTrip } from './start-trip'

const here = { Lat: 10.74, Lng: 106.58 }
/**
 * The fields that `driverFields` builds from the trip. `trip` below takes its phone number and
 * name from here, so the expected posts and the input cannot drift apart.
 */
const driver = { InputString: '0903111222', InputString1: 'Trần Văn Tư', IsAccept: true }
/**
 * What a start carries once a yard is chosen: `StandID` is the yard's `LocationID`. The tests pick
 * no row, because `chooseStand` is called with `preselect` and the first yard is already selected.
 */
const stand = { StandID: 505, TypeOfStandID: 1 }
const trip: DITOMasterRow = {
  ID: 101014,
  Code: 'DI1',
  VehicleID: 7,
  VehicleCode: '51C69294',
  VehicleGPSCodeMobile: 'M51C692',
  VehicleRegNo: '51C-692.94',
  DriverTel1: driver.InputString,
  DriverName1: driver.InputString1,
  IsMobileTruckAutoStartOnAccept: true,
  ListLocation: [],
  ListGroupProduct: [],
}

type Road = Parameters<typeof startTrip>[1]

/** Opens the app, starts a trip there, and takes each question in turn by a button's caption. */
async function start(
  road: Road,
  switches: Partial<DITOMasterRow>,
  replies: Case['replies'] = {},
  position: typeof here | null = here,
) {
  // Kept outside `prepare` because the answer to a start changes this same record later.
  let record!: DITOMaster
  const { tenant, user } = await openApp('KPI', {
    as: 'driver',
    prepare(site) {
      record = driversTrips(site, 'driver').find(({ record }) => record.ID === trip.ID)!.record
      // `postStart` loads the record first and posts nothing for a trip that is running or beyond,
      // so the trip has to be planned here.
      record.StatusOfDITOMasterID = tripStatus.planned
    },
  })
  vi.spyOn(apiService, 'getGPS').mockReturnValue(position ? { ...position, GPSDate: new Date() } : undefined)
  tenant.answer('Distribution_Action', ({ body: { action } }) => {
    // Each reply is used once. With `start: [wantsStand, wantsOdometer]` the first start is
    // refused for the yard, the second for the odometer, and the third gets an empty reply, which
    // counts as accepted.
    const reply = replies[action.ActionType]?.shift() ?? {}
    // A refused start must leave the trip planned, or the repeated start after a remedy would be
    // held back.
    if (action.ActionType === 'start' && !reply.ErrorCode) record.StatusOfDITOMasterID = tripStatus.running
    return reply
  })
  // Not awaited, since the promise stays open until the popups are answered. It is returned within
  // an object because an async function that returned it directly would make the caller wait for
  // it.
  const done = startTrip({ ...trip, ...switches }, road)
  return {
    done,
    user,
    async answer(question: string, button: string, typed?: string) {
      // The search stays within the popup that holds the question, because captions such as 'Đồng
      // ý' recur and one popup can open above another.
      const popup = within((await screen.findByText(question)).closest<HTMLElement>('[role=dialog]')!)
      if (typed) await user.type(popup.getByRole('textbox'), typed)
      await user.click(popup.getByText(button))
    },
    /** What was posted, but for the fields that everything carries. */
    posts: () => postedActions(tenant).map(({ DITOMasterID: _, Version: _v, VersionString: _s, ...action }) => action),
  }
}

type Question = [question: string, button: string, typed?: string]
/**
 * The codes are keys of `remedies` in `startTrip`'s module. The text is what the driver confirms
 * first; without a text the remedy opens directly.
 */
const wantsStand = { Error: 'Chưa chọn bãi', ErrorCode: 'ConstraintStationStart' }
const wantsOdometer = { Error: 'Chưa nhập KM', ErrorCode: 'KMStart' }
const stands = 'Danh sách các bãi xe'
const odometer = 'Nhập số KM bắt đầu'
/**
 * Every expected start carries the position; `more` holds the fields that depend on the road and
 * the cause.
 */
const started = (ActionNote: string, more: object = {}) => ({ ActionType: 'start', ActionNote, ...more, ...here })

interface Case {
  road: Road
  starts: string
  trip?: Partial<DITOMasterRow>
  /** By the type of the action, in their order; what is not here is accepted. */
  replies?: Record<string, ServerReply[]>
  questions?: Question[]
  posts: object[]
}

// The note in a post shows which cause was reached. In the first case the check's text is ignored
// because the trip has no `IsMobileWarningStart`, so the cause is `unchecked` and the note has a
// 2. In the last case the yard turns the cause into `stand`, which adds the driver's fields on the
// `fast` road, and the odometer then repeats that same action, yard included.
test.each<Case>([
  {
    road: 'detail',
    starts: 'at once, whatever the check says',
    replies: { startcheck: [{ Error: 'DI9' }] },
    posts: [{ ActionType: 'startcheck' }, started('Bắt đầu chuyến 2(view chi tiết)')],
  },
  {
    road: 'detail',
    starts: 'after a check for earlier trips',
    trip: { IsMobileWarningStart: true },
    replies: { startcheck: [{ Error: 'DI9', ErrorCode: 'KMStart' }] },
    posts: [{ ActionType: 'startcheck' }, started('Bắt đầu chuyến 1(view chi tiết)', { TypeOfStandID: 1 })],
  },
  {
    road: 'detail',
    starts: 'before an earlier trip, without a yard',
    trip: { IsMobileWarningStart: true, IsMobileTruckLocationStart: true },
    replies: { startcheck: [{ Error: 'DI9', ErrorCode: 'LackOfInventory' }] },
    questions: [['Có chuyến DI9 sớm hơn, bạn vẫn muốn bắt đầu chuyến này ?', 'Đồng ý']],
    posts: [{ ActionType: 'startcheck' }, started('Bắt đầu chuyến khi có chuyến sớm hơn (view chi tiết)')],
  },
  {
    road: 'detail',
    starts: 'although stock is short',
    replies: { startcheck: [{ Error: 'Thiếu tồn', ErrorCode: 'LackOfInventory' }] },
    questions: [['Thiếu tồn', 'Bắt đầu chuyến']],
    posts: [
      { ActionType: 'startcheck' },
      started('Bắt đầu chuyến khi kho thiếu tồn hoặc không có tồn (view chi tiết)'),
    ],
  },
  {
    road: 'detail',
    starts: 'from a yard, which survives the odometer',
    trip: { IsMobileTruckLocationStart: true },
    replies: { start: [wantsOdometer] },
    questions: [
      [stands, 'Chọn bãi'],
      ['Chưa nhập KM', 'Đồng ý'],
      [odometer, 'Đồng ý', '128500'],
    ],
    posts: [
      { ActionType: 'startcheck' },
      started('Bắt đầu chuyến chọn bãi xe (view chi tiết)', stand),
      { ActionType: 'inputkmstart', KMStart: 128500 },
      started('Bắt đầu chuyến chọn bãi xe (view chi tiết)', stand),
    ],
  },
  { road: 'accept', starts: 'unchecked', posts: [started('Bắt đầu chuyến nhanh 2', driver)] },
  {
    road: 'accept',
    starts: 'checked',
    trip: { IsMobileWarningStart: true },
    posts: [{ ActionType: 'startcheck', ...here }, started('Bắt đầu chuyến nhanh 1', driver)],
  },
  {
    road: 'accept',
    starts: 'before an earlier trip',
    trip: { IsMobileWarningStart: true },
    replies: { startcheck: [{ Error: 'DI9', ErrorCode: 'KMStart' }] },
    questions: [['Có chuyến DI9 sớm hơn, bạn vẫn muốn bắt đầu chuyến này?', 'Đồng ý']],
    posts: [{ ActionType: 'startcheck', ...here }, started('Bắt đầu chuyến nhanh khi có chuyến sớm hơn', driver)],
  },
  {
    road: 'accept',
    starts: 'before an earlier trip, without a yard by choice',
    trip: { IsMobileWarningStart: true, IsMobileTruckLocationStart: true },
    replies: { startcheck: [{ Error: 'DI9', ErrorCode: 'KMStart' }] },
    questions: [
      ['Có chuyến DI9 sớm hơn, bạn vẫn muốn bắt đầu chuyến này?', 'Đồng ý'],
      [stands, 'Không chọn'],
    ],
    posts: [{ ActionType: 'startcheck', ...here }, started('Bắt đầu chuyến không chọn bãi xe', driver)],
  },
  {
    road: 'fast',
    starts: 'whatever its switches',
    trip: { IsMobileWarningStart: true, IsMobileTruckLocationStart: true },
    posts: [started('Bắt đầu chuyến nhanh 3')],
  },
  {
    road: 'fast',
    starts: 'after a refusal that has no text',
    replies: { start: [{ ErrorCode: 'KMStart' }] },
    questions: [[odometer, 'Đồng ý', '7']],
    posts: [
      started('Bắt đầu chuyến nhanh 3'),
      { ActionType: 'inputkmstart', KMStart: 7, ...here },
      started('Bắt đầu chuyến nhanh 3'),
    ],
  },
  {
    road: 'fast',
    starts: 'with all that the server asks for',
    replies: { start: [wantsStand, wantsOdometer] },
    questions: [
      ['Chưa chọn bãi', 'Đồng ý'],
      [stands, 'Chọn bãi'],
      ['Chưa nhập KM', 'Đồng ý'],
      [odometer, 'Đồng ý', '7'],
    ],
    posts: [
      started('Bắt đầu chuyến nhanh 3'),
      started('Bắt đầu chuyến chọn bãi xe', { ...driver, ...stand }),
      { ActionType: 'inputkmstart', KMStart: 7, ...here },
      started('Bắt đầu chuyến chọn bãi xe', { ...driver, ...stand }),
    ],
  },
])('$road: a trip starts $starts', async ({ road, trip: switches = {}, replies, questions = [], posts: expected }) => {
  const { done, answer, posts } = await start(road, switches, replies)
  // One after the other, as a popup opens only after the one before it has been answered.
  for (const question of questions) await answer(...question)
  await done
  expect(posts()).toEqual(expected)
  expect(top.value?.state).toBe('distribution_status')
  // Set when the server accepts the start.
  expect(session).toMatchObject({
    deliveryTripID: trip.ID,
    trip: { running: true, gpscodemobile: 'M51C692', regNo: '51C-692.94' },
  })
})

// Guards run in order and the first that fails speaks alone. Rows with two obstacles pin that
// order: position, vehicle code, running trip, and only then the sorting of stops.
test.each<[Road, Partial<DITOMasterRow>, string]>([
  [
    'detail',
    { IsMobileActionConstraintGPSRunning: true, VehicleGPSCodeMobile: '' },
    'Vui lòng bật GPS điện thoại để thao tác chức năng này.',
  ],
  ['detail', { VehicleGPSCodeMobile: '', HasRunning: true }, 'Chưa nhập mã GPS Mobile cho xe 51C69294'],
  ['detail', { HasRunning: true, IsMobileTruckAllowDriverSortLocation_StartTrip: true }, 'Đã có chuyến đang chạy'],
  ['accept', { VehicleGPSCodeMobile: '' }, 'Chưa nhập mã GPS Mobile cho xe 51C69294'],
  ['fast', { IsMobileActionConstraintGPSRunning: true }, 'Vui lòng bật GPS điện thoại để thao tác chức năng này.'],
])('%s: with %o nothing is posted', async (road, switches, text) => {
  // Null rather than undefined, which would bring back the default position.
  const { done, posts } = await start(road, switches, {}, null)
  await done
  await screen.findByText(text)
  expect([posts(), top.value?.state, session.trip.running]).toEqual([[], 'KPI', false])
})

test('stops that the driver puts in order first are ordered before the start', async () => {
  const { done, posts } = await start('detail', { IsMobileTruckAllowDriverSortLocation_StartTrip: true })
  await done
  // The guard opens the reorder screen and then answers false, so not even the check is posted.
  // The parameters are compared as strings, although the trip's ID is a number.
  expect([posts(), top.value]).toMatchObject([
    [],
    { state: 'distribution_reorder_location', params: { masterID: '101014', isFromAcceptView: 'true' } },
  ])
})

test('a refused reading keeps its popup; a position lost meanwhile ends it', async () => {
  const replies = { start: [wantsOdometer], inputkmstart: [{ Error: 'Số KM quá lớn' }] }
  const { done, user, answer, posts } = await start('fast', { IsMobileActionConstraintGPSRunning: true }, replies)
  await answer('Chưa nhập KM', 'Đồng ý')
  // Agreed with nothing typed: the popup refuses this itself, which is why the posts at the end
  // hold one reading only.
  await answer(odometer, 'Đồng ý')
  await answer('Số KM cần lớn hơn 0', 'OK')
  await answer(odometer, 'Đồng ý', '99')
  await answer('Số KM quá lớn', 'OK')
  expect(screen.getByDisplayValue('99')).toBeTruthy()
  // The position is tested anew at each attempt, so losing it now closes the popup instead of
  // posting 99 again.
  vi.mocked(apiService.getGPS).mockReturnValue(undefined)
  await user.click(screen.getByText('Đồng ý'))
  await done
  await screen.findByText('Vui lòng bật GPS điện thoại để thao tác chức năng này.')
  expect(screen.queryByText(odometer)).toBeNull()
  // No second `start`, because it follows only a reading that was noted.
  expect(posts().map(({ ActionType }) => ActionType)).toEqual(['start', 'inputkmstart'])
})

test.each([
  ['detail', 'Vui lòng chọn bãi xe trước'],
  ['accept', 'Vui lòng chọn bãi xe trước.'],
] as const)('%s: without yards there is none to choose', async (road, text) => {
  const { tenant } = await openApp('KPI', { as: 'driver' })
  // Replaces the vehicle's yards with an empty list, so `chooseStand` has no row to preselect and
  // ends without a yard.
  tenant.answer('App_Stand_List', () => [])
  const done = startTrip({ ...trip, IsMobileTruckLocationStart: true }, road)
  ;(await screen.findByText('Chọn bãi')).click()
  await done
  await screen.findByText(text)
  expect(screen.queryByText(stands)).toBeNull()
  expect(session.trip.running).toBe(false)
})
