/*
 * Runs the steps of a stop against the general profile and compares a log of what the driver
 * meets: texts, opened tasks (→) and posted steps (✓). Two tables list the guards of arrival and
 * departure in their order, and each row is tried alone and then with the rows after it. A third
 * table covers single cases such as excuses, yards, postal bags and wordings. The mocked tasks and
 * the runner write to one shared log, which has to be emptied before each run.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { stopKind, stopStatus, type DITOMaster } from '@/records/distribution'
import { session as user } from '@/services/session/session'
import { general } from './profile'
import type { StopStep } from '../../trip/stop/stop-session'
import { merged, takeAt, yards, type Given } from '../../../../../tests/take-at'

/** What a driver meets on the way of a step, in its order: texts, tasks that open, and what is posted. */
const { met, flows } = vi.hoisted(() => ({ met: [] as string[], flows: { built: true } }))
// Whatever task name is asked for, the proxy answers with a function that logs the name and
// resolves to true, because push returns the new length. With flows.built off it answers
// undefined, as if the profile had no such task.
vi.mock('./tasks', () => ({
  tasks: new Proxy(
    {},
    { get: (_, name: string) => (flows.built ? () => Promise.resolve(met.push(`→ ${name}`) > 0) : undefined) },
  ),
}))

const { pickUp, delivery, stand } = stopKind
const { cancelled, planned, loaded, left } = stopStatus
/**
 * The only other stop has been left already, which makes the tested stop the last one of the trip.
 */
const last = { others: [{ DITOLocationStatusID: left }] }
const take = (step: StopStep, given: Given) => takeAt(general, met, step, given)

// The log is emptied in place, because the mocked tasks hold on to this very array. A new array
// would leave them writing to the old one.
beforeEach(() => {
  met.length = 0
  flows.built = true
  user.userInfo.Email = 'tam@mekong.example'
})

/**
 * After the name and the given state, the rest of the row is the expected log, entry by entry.
 */
type Row = [what: string, given: Given, ...met: string[]]

/**
 * A goods line runs from place 5 to place 1 while the pick-up at 5 is only planned, so the
 * delivery has to wait. The later cases lift this by cancelling the pick-up or by making the trip
 * a postal one.
 */
const feeding = {
  others: [{ ID: 5, LocationID: 5, SortOrder: 1, LocationType: pickUp, DITOLocationStatusID: planned }],
  lines: [{ CATLocationFromID: 5, CATLocationToID: 1 }],
}
/**
 * Expected both without a position and with one whose latitude is -1, so a held position can still
 * count as none.
 */
const noPosition = 'Vui lòng bật GPS điện thoại để thao tác chức năng này.'
const isReturn = { LocationType: stand, TypeOfTOLocationID: 666 }
/**
 * With both switches on, the driver gets the list of yards at the last stop. With
 * IsMobileTruckEmpty alone, the question is only whether this is the final point.
 */
const alwaysBack = { IsMobileTruckEmpty: true, IsMobileTruckEmptyAlwaysReturnToStand: true }
/**
 * The last reading is due at three moments: on arrival at the yard, on leaving the last stop when
 * IsMobileTruckEmpty is off, and after the driver has confirmed the final point.
 */
const wantsKMEnd = { IsMobileConstraintKM: true }
const cash = { IsMobileTruckConfirmCODDelivery: true, ListPaymentDirect: [{ OrderID: 1 }] }
/**
 * A refusal that leads somewhere takes two entries, the text and then the task that opens. The
 * rows spread such pairs into their expected log.
 */
const missesKMEnd = ['Vui lòng nhập số KM kết thúc trước khi kết thúc chuyến.', '→ inputKMEnd']
const missesShift = ['Vui lòng ghi nhận ca làm việc trước khi kết thúc chuyến.', '→ onReCordWorkingTime']
const missesLeg = ['Vui lòng nhập số KM tại mỗi chặng trước khi rời điểm.', '→ inputKmLeave']
/**
 * The tested position is 200 m from the stop. A Radius of 199 therefore refuses the arrival,
 * although GPSTruckKMCome would allow 1 km, and a GPSTruckKMOut of 0.201 refuses the departure,
 * since 200 m is still inside 201 m.
 */
const measured = '\nKhoảng cách: 200.00 m\nTọa độ: 10.5 - 106.5'

// prettier-ignore
const arrival: Row[] = [
  ['a pick-up to be done first', feeding, 'Vui lòng thao tác vào và ra điểm lấy hàng của điểm giao này.'],
  ['no position', { trip: { IsMobileActionConstraintGPSRunning: true }, position: null }, noPosition],
  ['another stop that is open', { others: [{ DITOLocationStatusID: loaded }] }, 'Vui lòng hoàn tất điểm đã tới trước đó.'],
  [
    'a place too far away', { trip: { IsMobileTruckConstraintGPSMobileOnComingDelivery: true, GPSTruckKMCome: 1 }, stop: { LocationType: delivery, Radius: 199 } },
    `Không thể thao tác vào điểm vì GPS điện thoại không nằm trong bán kính vào điểm.${measured}`,
  ],
  ['the yard without a reading', { trip: { IsMobileTruckConstraintKMLeave: true }, stop: isReturn }, ...missesLeg],
  [
    'the last stop, and the yard to be chosen', { trip: { ...alwaysBack, MobileTruckEmpty_TimeToShowPopupSelectStandID: 2 }, stop: { LocationType: delivery, TypeOfTOLocationID: 0 }, ...last },
    'Danh sách các bãi xe', '✓ locationcome 506',
  ],
  ['the yard, before the last reading', { trip: wantsKMEnd, stop: isReturn }, ...missesKMEnd],
  ['the yard of a rented truck', { trip: { IsRental: true }, stop: isReturn }, ...missesShift],
  ['a seal', { stop: { IsConstraintSealCome: true } }, '→ openPopupScanSeal', '✓ locationcome'],
  ['a code of the place', { stop: { IsQRCodeComeConstraint: true } }, '→ scanQRCodeCome', '✓ locationcome'],
  ['nothing', {}, 'Xác nhận đến điểm?', '✓ locationcome'],
]

// prettier-ignore
const departure: Row[] = [
  ['a pick-up to be done first', feeding, 'Vui lòng thao tác vào và ra điểm lấy hàng của điểm giao này.'],
  ['no position', { trip: { IsMobileActionConstraintGPSRunning: true }, position: { Lat: -1, Lng: 106 } }, noPosition],
  [
    'a place still near', { trip: { IsMobileTruckConstraintGPSMobileOnLeavingDelivery: true, GPSTruckKMOut: 0.201 } },
    `Không thể thao tác ra điểm vì GPS điện thoại không nằm ngoài bán kính ra điểm.${measured}`,
  ],
  [
    'goods that nobody has scanned',
    { trip: { IsMobileTruckUsingBarcode: true, IsMobileTruckScanBarcodeBeforeLeaveLocationDelivery: true }, lines: [{ ConstraintBarCodeDeliveryStatusID: 1 }] }, '→ quickGoods',
  ],
  [
    'the code of goods taken back', { stop: { IsMobileTruckConstraintReturnOrderComfirm: true, ConfirmCode: '77' } },
    'Vui lòng nhập mã xác nhận trước khi rời điểm.', '→ locationConfirmCode',
  ],
  ['no reading', { trip: { IsMobileTruckConstraintKMLeave: true } }, ...missesLeg],
  ['the last stop, without the last reading', { trip: { ...wantsKMEnd, IsMobileTruckEmpty: false }, ...last }, ...missesKMEnd],
  ['the last stop of a rented truck', { trip: { IsRental: true, IsMobileTruckEmpty: false }, ...last }, ...missesShift],
  [
    'freight to be paid', { stop: { IsMobileTruckConstraintDirectPayment: true, ListPaymentDirect: [{ OrderID: 1 }] } }, 'Vui lòng xác nhận thu tiền trước khi rời điểm.',
    '→ locationConfirmDirectPayment',
  ],
  ['cash to be confirmed', { stop: cash }, 'Vui lòng xác nhận COD trước khi rời điểm.', '→ locationConfirmCOD'],
  ['no photos', { trip: { IsMobilePODLocationLeave: true } }, '→ onNavigateMakeImage'],
  ['roll cages', { stop: { ListRollCage: [{ Code: 'A', StatusID: 22 }, { Code: 'B', StatusID: 21 }] } }, 'Chưa bàn giao đủ Roll cage không được phép rời điểm.'],
  ['an inspection without a result', { trip: { IsMobileInspectionCheck: true }, stop: { IsInspectionStand: true } }, '→ updateStandInspection'],
  ['the last stop, where the driver chooses', { trip: { IsMobileTruckEmpty: true }, ...last }, 'Xác nhận điểm cuối', '✓ locationleave'],
  ['the seal of the next leg', { stop: { IsConstraintSealLeave: true } }, '→ openPopupScanSeal', '✓ locationleave'],
  ['nothing', {}, 'Xác nhận rời điểm?', '✓ locationleave'],
]

// Tries each guard alone, and then together with all that come after it: their order decides what the driver is sent to
// first.
const inOrder = (step: StopStep, rows: Row[]) =>
  rows.map(
    ([what, given, ...expected], i) =>
      [
        step,
        what,
        given,
        rows
          .slice(i + 1)
          .map(row => row[1])
          .reverse(),
        expected,
      ] as const,
  )

// A guard that is moved behind a later one in the profile fails here: with all later reasons
// present too, the driver must still meet this row's text or task first. A new guard needs its row
// at the matching place in the table.
test.each([...inOrder('locationcome', arrival), ...inOrder('locationleave', departure)])(
  '%s meets %s',
  async (step, _, given, later, expected) => {
    expect(await take(step, given)).toEqual(expected)
    // Both runs belong to one test, so beforeEach doesn't empty the log between them.
    met.length = 0
    // Only the first entry is compared, because what follows it depends on the later rows that
    // were merged in.
    expect((await take(step, merged([...later, given])))[0]).toBe(expected[0])
  },
)

const salesOrders = { IsMobileTruckConstraintDriverCheckSO: true }
const bag = { Code: 'T1', LocationToCode: 'A', StatusID: 1 }
/**
 * Two bags count for stop A, one with the package type BD6 and one without a type, and the
 * expected warning names both kinds. The third bag goes to B and the fourth has another status, so
 * neither is missed here.
 */
const bags = [{ ...bag, PackageType: 'BD6' }, bag, { ...bag, LocationToCode: 'B' }, { ...bag, StatusID: 2 }]
/**
 * The further fields are spread last and replace whole entries: a trip or a stop given there would
 * drop the bags or the code A instead of being merged with them.
 */
const postal = (trip: Partial<DITOMaster>, more: Given = {}): Given => ({
  trip: { ListBD10: bags, ...trip },
  stop: { LocationCode: 'A' },
  tenant: { IsOraxel: true },
  ...more,
})
/**
 * Lets the server check the bags before the driver is asked. When the phone's own list already
 * shows missing bags, the expected log has the warning but no checkScanBD10.
 */
const checksBags = { IsMobileWarningScanMissingBD10LeaveLocationDelivery: true }
/**
 * GPSTruckKMCome is in kilometres, so 0.2 is exactly the 200 m of the tested position. With a
 * Radius of 0 this limit applies and the arrival passes, which shows that the limit itself still
 * counts as near. A Radius of 9 would refuse, but for the excuse on the stop.
 */
const far = { IsMobileTruckConstraintGPSMobileOnComingStock: true, GPSTruckKMCome: 0.2 }

// Each row names its step, then the case, the state and the expected log. A number after a posted
// step is the yard that goes with it: a single yard is taken without a list, as 505, while the
// full list leads to 506. With no yard at all the list still opens and nothing is posted. An undo
// at the yard of a rented truck doesn't ask for the shift, because the guards of the end don't
// belong to that step.
test.each<[StopStep, ...Row]>([
  [
    'locationComeUndo',
    'at the yard of a rented truck',
    { stop: isReturn, trip: { IsRental: true } },
    'Bạn có chắc muốn hoàn tác vào điểm?',
    '✓ locationComeUndo',
  ],
  ['locationloadingstart', 'as it is', {}, 'Xác nhận vào máng?', '✓ locationloadingstart'],
  ['locationloadingend', 'as it is', {}, 'Xác nhận ra máng?', '✓ locationloadingend'],

  [
    'locationcome',
    'after a pick-up that was cancelled',
    { ...feeding, others: [{ ...feeding.others[0], DITOLocationStatusID: cancelled }] },
    'Xác nhận đến điểm?',
    '✓ locationcome',
  ],
  [
    'locationcome',
    'of a postal trip, in any order',
    { ...feeding, tenant: { IsOraxel: true } },
    'Xác nhận đến điểm?',
    '✓ locationcome',
  ],
  [
    'locationcome',
    'just near enough',
    { trip: far, stop: { LocationType: pickUp, Radius: 0 } },
    'Xác nhận đến điểm?',
    '✓ locationcome',
  ],
  [
    'locationcome',
    'too far away, and excused',
    { trip: far, stop: { LocationType: pickUp, Radius: 9, IsSkipGPSComeConstraint: true } },
    'Xác nhận đến điểm?',
    '✓ locationcome',
  ],
  ['locationcome', 'from nowhere', { trip: far, stop: { LocationType: pickUp }, position: null }, noPosition],
  [
    'locationcome',
    'with a code that asks for nothing',
    { reply: { ErrorCode: 'Late' } },
    'Xác nhận đến điểm?',
    '✓ locationcome',
  ],
  ['locationcome', 'back at the yard', { stop: isReturn }, 'Xác nhận về bãi?', '✓ locationcome'],

  [
    'locationleave',
    'with sales orders to be checked',
    { stop: { LocationType: pickUp, ...salesOrders } },
    'Vui lòng nhập mã xác nhận trước khi rời điểm.',
    '→ driverCheckSO',
  ],
  [
    'locationleave',
    'with picks that are not released',
    {
      trip: { IsMobileTruckConstraintDriverConfirmPick: true },
      stop: { LocationType: pickUp, DriverConfirmPickStatusID: 2 },
    },
    'Kho chưa thực hiện xác nhận xuất hàng, không thể rời điểm.',
  ],
  [
    'locationleave',
    'with cash, where nothing is said about it',
    {
      trip: { IsMobileTruckConfirmCODDelivery: true },
      tenant: { Is7pk: true },
      lines: [{ DITOGroupProductStatusID: 218 }],
    },
    '→ locationConfirmCOD',
  ],
  ['locationleave', 'by itself, the cash being confirmed', { stop: cash, leavesByItself: true }, '✓ locationleave'],
  [
    'locationleave',
    'from the last stop but for the reading',
    { trip: { IsMobileTruckEmpty: true, ...wantsKMEnd }, ...last },
    'Xác nhận điểm cuối',
    ...missesKMEnd,
  ],
  [
    'locationleave',
    'from the last stop to a yard',
    { trip: alwaysBack, ...last },
    'Danh sách các bãi xe',
    '✓ locationleave 506',
  ],
  [
    'locationleave',
    'from the last stop to the only yard',
    { trip: alwaysBack, ...last, stands: yards.slice(0, 1) },
    '✓ locationleave 505',
  ],
  [
    'locationleave',
    'from the last stop, without a yard to go to',
    { trip: alwaysBack, ...last, stands: [] },
    'Danh sách các bãi xe',
    'Vui lòng chọn ít nhất một bãi xe',
  ],
  [
    'locationleave',
    'from the last stop, the yard being chosen before',
    { trip: { ...alwaysBack, MobileTruckEmpty_TimeToShowPopupSelectStandID: 2 }, ...last },
    'Xác nhận rời điểm?',
    '✓ locationleave',
  ],
  [
    'locationleave',
    'from the last stop of a vendor’s trip, by its own switches',
    { trip: { ...alwaysBack, IsVendorTrip: true }, ...last },
    'Xác nhận rời điểm?',
    '✓ locationleave',
  ],
  [
    'locationleave',
    'with bags that nobody has scanned',
    postal({ IsMobileWarningScanMissing: true, ...checksBags }),
    'Scan thiếu mã [BD10, BD6/BD13] , Vui lòng kiểm tra và tiếp tục scan nếu cần.',
    '✓ locationleave',
  ],
  [
    'locationleave',
    'with bags that the post office has scanned meanwhile',
    postal({ IsMobileWarningScanMissing: true }, { since: { ListBD10: [] } }),
    'Xác nhận rời điểm?',
    '✓ locationleave',
  ],
  [
    'locationleave',
    'with bags that the server misses',
    postal(checksBags, { reply: { OutputString1: 'Còn <b>2</b> túi' } }),
    '✓ checkScanBD10',
    'Còn <b>2</b> túi',
    '✓ locationleave',
  ],
  ['locationleave', 'with all bags', postal(checksBags), '✓ checkScanBD10', 'Xác nhận rời điểm?', '✓ locationleave'],
  [
    'locationleave',
    'in the words of the settings',
    {
      tenant: { Is7pk: true },
      settings: {
        IsMobileConfirmationMessage: true,
        MobileConfirmationMessageSetting: { ConfirmationMessageLeaveLocationTo: 'Đã đủ <b>chữ ký</b>?' },
      },
    },
    'Đã đủ <b>chữ ký</b>?',
    '✓ locationleave',
  ],
])('%s %s', async (step, _, given, ...expected) => {
  // The whole log is compared, so a superfluous question or task fails a case just as a missing
  // one does.
  expect(await take(step, given)).toEqual(expected)
})

// All the reasons that lead to a task are present at once, yet the step must go through to its
// plain question when the profile has none of these tasks.
test('a guard whose task is still to come lets pass', async () => {
  flows.built = false
  // Rows that only refuse with a text are left out, since they would stop the step with or without
  // tasks. That also drops the row in which the driver confirms the final point, so the usual
  // question is the one to expect.
  const handOvers = departure.filter(([, , ...expected]) => expected.some(entry => entry.startsWith('→')))
  expect(await take('locationleave', merged(handOvers.map(row => row[1])))).toEqual([
    'Xác nhận rời điểm?',
    '✓ locationleave',
  ])
})
