/*
 * Runs single steps of a stop through the guards of `meridox` and `part`, and compares everything
 * the driver meets on the way. Each row gives a step, a situation and the expected record: dialog
 * texts as they are, a task the driver is sent to after "→", a posted step after "✓". The mocked
 * tasks write to the shared array `met`, which `takeAt` gets too, so the order of entries is
 * tested as well.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { stopKind, stopStatus } from '@/records/distribution'
import { session as user } from '@/services/session/session'
import type { StopStep } from '../../trip/stop/stop-session'
import { takeAt, yards, type Given } from '../../../../../tests/take-at'
import { meridox, part } from './profile'

/**
 * `vi.mock` is moved above the imports, so the array that its factory uses has to be created by
 * `vi.hoisted`.
 */
const { met } = vi.hoisted(() => ({ met: [] as string[] }))
vi.mock('./tasks', async load => {
  // Whatever name a guard asks for, it gets a function that records the name and resolves to true,
  // since `push` returns the new length. A misspelt task would therefore be recorded too, and
  // shows only by comparison with the expected name. The other exports of the module stay real.
  const tasks = new Proxy({}, { get: (_, name: string) => () => Promise.resolve(met.push(`→ ${name}`) > 0) })
  return { ...(await load<object>()), tasks, partTasks: tasks }
})

// The array is emptied in place, because the mocked tasks hold on to this very one.
beforeEach(() => {
  met.length = 0
  user.userInfo.Email = 'tam@mekong.example'
})

const { pickUp, delivery, stand } = stopKind
const { planned, left } = stopStatus
/**
 * With the only other stop already left, the current one counts as the last.
 */
const last = { others: [{ DITOLocationStatusID: left }] }
const cash = { IsMobileTruckConfirmCODDelivery: true, ListPaymentDirect: [{ OrderID: 1 }] }
/**
 * Goods that go from location 5 to location 1. Rows that add a planned pick-up with `LocationID` 5
 * thus make it the source of these goods.
 */
const fed = { CATLocationFromID: 5, CATLocationToID: 1 }
/**
 * Papers count by order, not by line: `order(1), order(1, false), order(2)` passes, because
 * another line of order 1 has them. With `order(2, false)` as the only line of order 2, the driver
 * is sent to take photos.
 */
const order = (OrderID: number, HasUpload = true) => ({ ...fed, OrderID, HasUpload })
const pickUpFirst = 'Vui lòng thao tác vào và ra điểm lấy hàng của điểm giao này.'
/**
 * What a departure without objections records. It is shorter when `documented` finds all papers:
 * that guard answers 'post', so the question is skipped.
 */
const agreed = ['Xác nhận rời điểm?', '✓ locationleave']

/** Only the differences from the general stop. */
test.each<[StopStep, string, Given, ...string[]]>([
  [
    'locationcome',
    'after a pick-up that comes later in the trip',
    {
      others: [{ ID: 5, LocationID: 5, SortOrder: 8, LocationType: pickUp, DITOLocationStatusID: planned }],
      lines: [fed],
    },
    pickUpFirst,
  ],
  [
    'locationcome',
    'without a seal or a code',
    { stop: { IsConstraintSealCome: true, IsQRCodeComeConstraint: true } },
    'Xác nhận đến điểm?',
    '✓ locationcome',
  ],
  [
    'locationleave',
    'with goods that are still on board',
    { trip: { IsMobileTruckUsingBarcode: true }, lines: [{ ...fed, DITOGroupProductStatusID: 218 }] },
    '→ quickGoods',
  ],
  ['locationleave', 'with cash that nobody has confirmed', { stop: cash }, ...agreed],
  [
    'locationleave',
    'with freight, also where orders are paid one by one',
    {
      trip: { IsMobileTruckConfirmCODDeliveryPerOrder: true },
      stop: { IsMobileTruckConstraintDirectPayment: true, ListPaymentDirect: [{ OrderID: 1 }] },
    },
    'Vui lòng xác nhận thu tiền trước khi rời điểm.',
    '→ locationConfirmDirectPayment',
  ],
  [
    'locationleave',
    'without the papers of one order',
    { trip: { IsMobilePODLocationLeave: true }, lines: [order(1), order(2, false)] },
    'Vui lòng chụp hình chứng từ trước khi rời điểm giao.',
    '→ confirmDelivery7pkView1',
  ],
  [
    'locationleave',
    'from which the office has taken all orders',
    { trip: { IsMobilePODLocationLeave: true }, lines: [] },
    '✓ locationleave',
  ],
  [
    'locationleave',
    'with all papers',
    { trip: { IsMobilePODLocationLeave: true }, lines: [order(1), order(1, false), order(2)] },
    '✓ locationleave',
  ],
  [
    'locationleave',
    'from the last stop',
    { trip: { IsMobileTruckEmpty: true }, ...last },
    'Xác nhận điểm cuối',
    '✓ locationleave',
  ],
  [
    'locationleave',
    'from the last stop, which is not loaded yet',
    { trip: { IsMobileTruckEmpty: true, IsMobileLoadingTime: true }, ...last },
    ...agreed,
  ],
  [
    'locationcome',
    'at the yard of a rented truck',
    { stop: { LocationType: stand, TypeOfTOLocationID: 666 }, trip: { IsRental: true } },
    'Vui lòng ghi nhận ca làm việc trước khi kết thúc chuyến.',
    '→ onReCordWorkingTime',
  ],
])('%s %s', async (step, _, given, ...expected) => {
  expect(await takeAt(meridox, met, step, given)).toEqual(expected)
})

const noPosition = 'Vui lòng bật GPS điện thoại để thao tác chức năng này.'
/**
 * The limits are in kilometres, the measured distance in metres: 0.2 * 1000 = 200. Exactly 200 is
 * allowed both for coming (`<=`) and for leaving (`>=`), while 201 is too far to come.
 */
const keepsDistance = { IsMobileTruckConstraintDistance: true, GPSTruckKMCome: 0.2, GPSTruckKMOut: 0.2 }
const ends = { trip: { IsMobileTruckEmpty: true }, ...last }

/** Only the differences from the tenant's stop. */
test.each<[StopStep, string, Given, ...string[]]>([
  ['locationcome', 'just near enough', { trip: keepsDistance }, 'Xác nhận đến điểm?', '✓ locationcome'],
  [
    'locationcome',
    'too far away, whatever the place allows',
    { trip: keepsDistance, metres: 201, stop: { Radius: 500, IsSkipGPSComeConstraint: true } },
    'Bạn chưa tới vị trí này, vui lòng tới đúng điểm để vào.',
  ],
  ['locationcome', 'from nowhere', { trip: keepsDistance, position: null }, noPosition],
  ['locationleave', 'just far enough', { trip: keepsDistance }, ...agreed],
  [
    'locationleave',
    'a place without coordinates',
    { trip: keepsDistance, metres: 0 },
    'Bạn chưa rời vị trí này, vui lòng ra khỏi điểm để rời.',
  ],
  [
    'locationleave',
    'with cash, also where orders are paid one by one',
    { trip: { IsMobileTruckConfirmCODDeliveryPerOrder: true }, stop: { LocationType: delivery, ...cash } },
    'Vui lòng xác nhận COD trước khi rời điểm.',
    '→ locationConfirmCOD',
  ],
  ['locationleave', 'with cash for goods that go back', { stop: { ...cash, IsLocationDCReturn: true } }, ...agreed],
  [
    'locationleave',
    'with cash, where nothing is said about it',
    { trip: cash, tenant: { Is7pk: true }, lines: [{ DITOGroupProductStatusID: 218 }] },
    '→ locationConfirmCOD',
  ],
  [
    'locationleave',
    'without a photo, though each order has its papers',
    { trip: { IsMobilePODLocationLeave: true }, lines: [order(1)] },
    '→ onNavigateMakeImage',
  ],
  ['locationloadingstart', 'at the last stop', ends, 'Xác nhận điểm cuối', '✓ locationloadingstart'],
  ['locationloadingend', 'before others', {}, 'Xác nhận ra máng?', '✓ locationloadingend'],
  [
    'locationloadingstart',
    'before its pick-up',
    { others: [{ ID: 5, LocationID: 5, LocationType: pickUp, DITOLocationStatusID: planned }], lines: [fed] },
    pickUpFirst,
  ],
  [
    'locationleave',
    'in no words of the settings',
    {
      settings: {
        IsMobileConfirmationMessage: true,
        MobileConfirmationMessageSetting: { ConfirmationMessageLeaveLocationTo: 'Đã đủ <b>chữ ký</b>?' },
      },
    },
    ...agreed,
  ],
])('a part of a stop: %s %s', async (step, _, given, ...expected) => {
  // The same step can end differently here: unconfirmed cash, which `meridox` lets pass at a
  // departure, sends the driver to `locationConfirmCOD`.
  expect(await takeAt(part, met, step, given)).toEqual(expected)
})

// A single yard is still offered in a list, because `endPointChosen` calls `toStand` with `single:
// 'ask'`. The choice overwrites `run.step`, so `locationleave` is posted although
// `locationloadingend` was begun.
test('whoever goes to a yard leaves the stop, whatever step he was about to take, and sees also the only one', async () => {
  expect(await takeAt(part, met, 'locationloadingend', { ...ends, stands: yards.slice(0, 1) }, 'Về bãi')).toEqual([
    'Xác nhận điểm cuối',
    'Danh sách các bãi xe',
    '✓ locationleave 505',
  ])
})
