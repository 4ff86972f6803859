/*
 * Runs whole steps of a container stop through `takeStep`, with the real `container` profile and a
 * server answered by spies, and checks what the driver meets on the way. `take` builds trip, stop
 * and session from defaults plus the given differences, takes one step, and hands back the log.
 * Dialog texts, opened tasks, missing-position reports and posted steps all write into that one
 * array in the order they happen, so a table row is a list of strings. Bodies of posted steps are
 * kept apart, for the tests of their fields. Both arrays are shared by all tests and are emptied
 * at the start of every `take`.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import {
  stopKind,
  stopStatus,
  stopType,
  type COTOContainer,
  type COTOGroupProduct,
  type COTOLocation,
  type COTOMaster,
} from '@/records/container'
import type { ServerReply } from '@/records/reply'
import type { SysSetting } from '@/records/settings'
import { apiService } from '@/services/api/api.service'
import { session as user } from '@/services/session/session'
import type { TenantSettings } from '@/services/session/setting.service'
import type { AtContainerStop, ContainerStep, ContainerTrip } from './container-kind'
import { takeStep } from '../../trip/stop/take-step'
import { sayYes } from '../../../../../tests/say-yes'
import { container } from './profile'

/** What a driver meets on the way of a step, in its order: texts, tasks that open, and what is posted. */
const { met, flows } = vi.hoisted(() => ({ met: [] as string[], flows: { built: true } }))
// The factory is hoisted above the imports, so `./profile` already receives this proxy; that is
// why `met` and `flows` come from `vi.hoisted`. Every name yields a task that logs itself and
// resolves to true, so a guard that opens another task than expected shows up by name.
// `flows.built` is read at each access, not once, which lets a single test make all tasks absent.
vi.mock('./tasks', () => ({
  tasks: new Proxy(
    {},
    { get: (_, name: string) => (flows.built ? () => Promise.resolve(met.push(`→ ${name}`) > 0) : undefined) },
  ),
}))

/**
 * The differences from the defaults in `take`. A row states only what its case needs; everything
 * else stays an ordinary stop that no guard holds up.
 */
interface Given {
  trip?: Partial<COTOMaster>
  stop?: Partial<COTOLocation>
  /** The other stops of the trip. */
  others?: Partial<COTOLocation>[]
  box?: Partial<COTOContainer>
  lines?: Partial<COTOGroupProduct>[]
  settings?: SysSetting
  tenant?: TenantSettings
  /** To the stop. */
  metres?: number
  /**
   * Null means that the phone has no position. Left out, the phone stands at 10.5, 106.5.
   */
  position?: null
  reply?: ServerReply
  leavesByItself?: boolean
  isNotDelivery?: boolean
  /** The button to tap, if the question has it; else its main one. */
  button?: string
}

const { planned, arrived, loaded, left } = stopStatus
/**
 * Full bodies of the posted steps, while `met` gets only a short mark for each.
 */
const posted: Record<string, unknown>[] = []

/**
 * Lays several cases over each other, the later ones winning. The named records are joined field
 * by field, so two cases can each set another field of the stop. Everything else, such as
 * `others`, `lines` or `button`, is replaced as a whole by the last part that has it.
 */
function merged(parts: Given[]): Given {
  // `Object.assign` skips parts without this record, and the result is an object even if no part
  // has it. So `settings` can be read in the session without a check.
  const all = (name: 'trip' | 'stop' | 'settings' | 'box') => Object.assign({}, ...parts.map(part => part[name]))
  return {
    ...Object.assign({}, ...parts),
    trip: all('trip'),
    stop: all('stop'),
    settings: all('settings'),
    box: all('box'),
  }
}

/** Takes a step, and says yes to every question. */
async function take(step: ContainerStep, ...given: Given[]) {
  // The one other stop is still planned by default, so the stop at hand is not the last one unless
  // a case says so. What remains in `marks` goes into the session unchanged, except
  // `leavesByItself`.
  const {
    trip,
    stop,
    others = [{ COTOLocationStatusID: planned }],
    box,
    lines = [],
    settings,
    tenant = {},
    metres = 200,
    position,
    reply = {},
    button,
    ...marks
  } = merged(given)
  // Emptied in place, because the mocks hold on to these very arrays; new arrays would stay empty
  // for the tests.
  met.length = posted.length = 0
  vi.spyOn(apiService, 'getGPS').mockReturnValue(
    position === null ? undefined : { Lat: 10.5, Lng: 106.5, GPSDate: new Date() },
  )
  // Without a position the distance is -1, which must not pass for a very near place.
  vi.spyOn(apiService, 'checkDistance').mockReturnValue(position === null ? -1 : metres)
  // `postStep` reports a missing position before it posts, so this entry stands after the question
  // and before the ✓.
  vi.spyOn(apiService, 'SendGPSPingFailed').mockImplementation((code, note) => void met.push(`${code}: ${note}`))
  vi.spyOn(apiService, 'call').mockImplementation(async ({ url, data }) => {
    const { DOD } = apiService.url
    // Spreading a copy also works for a call without data, where reading a field directly would
    // throw.
    const asked = { ...(data as { vehicleID?: number; romoocID?: number }) }
    // The trailer's request carries `romoocID` 4 and gets yard 505 + 4 = 509; the tractor's has
    // only `vehicleID` and gets 505. The number in the log thus tells which list was asked. Yard 1
    // lies at the stop itself, and `chooseYard` has to leave it out.
    if (url === DOD.App_Stand_List || url === DOD.App_StandMooc_List)
      return [{ LocationID: 505 + (asked.romoocID ?? 0) }, { LocationID: 1 }] as never
    // The trip read anew is the same object, so `postStep` finds its state unchanged and goes on
    // to post. `record` is declared further down, which works because the spy is first called from
    // `takeStep`.
    if (url === DOD.Container_Item) return record as never
    const { action } = data as { action?: Record<string, unknown> }
    // Calls without an action are no steps. They get an empty answer and leave no trace in the
    // log.
    if (!action) return undefined as never
    posted.push(action)
    // `postStep` sends `StandID` 0 when no yard was chosen, and then the mark is the bare step.
    // With a yard it reads, for instance, "✓ locationleave 2: 505": kind of stand, then yard.
    met.push(`✓ ${action.ActionType}${action.StandID ? ` ${action.TypeOfStandID}: ${action.StandID}` : ''}`)
    return reply as never
  })
  // An arrival starts from a planned stop, every other step from one already arrived at. The
  // fields of the case come last and may override even this status.
  const here = {
    ID: 1,
    LocationID: 1,
    LocationName: 'Cảng',
    isCheck: stopKind.delivery,
    COTOLocationStatusID: step === 'locationcome' ? planned : arrived,
    ...stop,
  } as COTOLocation
  const record = {
    ID: 7,
    Code: 'CO7',
    VehicleID: 3,
    VehicleGPSCodeMobile: 'M51',
    RomoocID: 4,
    StatusOfCOTOMasterID: 111,
    ListLocation: [here, ...others],
    ListGroupProduct: lines,
    ListContainer: [{ ID: 31, ContainerNo: 'TCLU1', LocationToID: 1, ...box }],
    ...trip,
  } as ContainerTrip
  // The order matters: the profile's empty values first, then the stop and its containers found in
  // the trip, then the marks of the case, so that `isNotDelivery` can replace the default false.
  const session = {
    profile: container,
    settings,
    tenant,
    trip: record,
    ...container.unknown(),
    ...container.at(record, 1),
    ...marks,
    leavesByItself: marks.leavesByItself && 1,
    // `postStep` reloads after each accepted step but the departure; here that must add nothing to
    // the log.
    reload: async () => {},
    // The screen counts as still open, so `leaveBehind` does not stop short after a departure.
    isInSight: () => true,
    leave: () => {},
  } as unknown as AtContainerStop
  await sayYes(takeStep(session, step), text => met.push(text), button)
  // A copy, since the next `take` empties the shared array and would wipe out a result still being
  // compared.
  return [...met]
}

beforeEach(() => {
  // One test turns the tasks off in the shared object; without this reset the setting would carry
  // over.
  flows.built = true
  user.userInfo.Email = 'tam@mekong.example'
})

/**
 * The first entry only names the case in the test title. All strings after `given` are the
 * complete log expected.
 */
type Row = [what: string, given: Given, ...met: string[]]

/**
 * The default 200 metres fail both ways: 0.2 km is more than the 0.1 allowed for an arrival and
 * less than the 0.3 demanded for a departure. With either limit at 0.2 the step passes, as two
 * later rows show.
 */
const keepsDistance = { IsMobileContConstraintDistance: true, GPSContainerKMCome: 0.1, GPSContainerKMOut: 0.3 }
const noPosition = 'Vui lòng bật GPS để thực hiện thao tác này!!!'
/**
 * With every other stop left, the one at hand ends the trip.
 */
const last: Given = { others: [{ COTOLocationStatusID: left }] }
/**
 * Coming home to the yard already counts as the end: the arrival rows expect the reading, the
 * number and the photo to be demanded here, not at the departure.
 */
const yard: Given = { stop: { isCheck: stopKind.stand, TypeOfTOLocationID: stopType.tractorStand } }
const wantsKMEnd = { IsMobileConstraintKM: true }
const missesKMEnd = ['Vui lòng nhập số KM kết thúc trước khi kết thúc chuyến.', '→ inputKMEnd']
const wantsPhoto = { IsMobileContConstraintTakePictureKMEndTrip: true }
const missesPhoto = ['Vui lòng chụp hình KM kết thúc', '→ takePictureKMEndTrip']
/**
 * A single blank, to show that a number made of spaces counts as missing.
 */
const unnumbered: Given = { settings: { IsMobileContConstraintContainerNoEndTrip: true }, box: { ContainerNo: ' ' } }
const missesNumber = ['Vui lòng nhập số cont trước khi hoàn thành chuyến.', '→ inputInfomation']
const unscanned: Given = {
  trip: { IsMobileContUsingBarcode: true, IsMobileContScanBarcodeBeforeLeaveLocationDelivery: true },
  lines: [{ LocationToID: 1, ConstraintBarCodeDeliveryStatusID: 1 }],
}

// prettier-ignore
const arrival: Row[] = [
  ['no position', { trip: keepsDistance, position: null }, noPosition],
  ['a place too far away', { trip: keepsDistance }, 'Bạn chưa tới vị trí này, vui lòng tới đúng điểm để vào!!!'],
  ['another stop that is open', { others: [{ COTOLocationStatusID: loaded }] }, 'Vui lòng hoàn tất điểm đã tới trước đó.'],
  ['a code of the place', { stop: { IsQRCodeComeConstraint: true } }, '→ scanQRCodeCome', '✓ locationcome'],
  ['a trailer to be left', { stop: { IsBreakRomooc: true } }, 'Đồng ý cắt romooc?', '✓ locationcome'],
  ['the yard without a reading', merged([yard, { trip: wantsKMEnd }]), ...missesKMEnd],
  ['the yard without a number', merged([yard, unnumbered]), ...missesNumber],
  ['the yard without a photo', merged([yard, { trip: wantsPhoto }]), ...missesPhoto],
  ['nothing', {}, 'Xác nhận đến điểm?', '✓ locationcome'],
]

// prettier-ignore
const departure: Row[] = [
  ['no position', { trip: keepsDistance, position: null }, noPosition],
  ['a place still near', { trip: keepsDistance }, 'Bạn chưa rời vị trí này, vui lòng ra khỏi điểm để rời!!!'],
  ['no documents', { trip: { IsMobilePODLocationLeave: true } }, '→ makeImage_Click'],
  ['tons that nobody has entered', { trip: { IsTruckNotTonBBGN: true }, stop: { IsGroupProduct: true }, lines: [{ LocationToID: 1, TonBBGN: 0 }] }, '→ inputQuantityMaster_Click'],
  ['quantities to be received', { stop: { IsGroupProductLoad: true } }, 'Cần nhập sản lượng nhận trước khi rời kho', '→ onInputGroupProductLoad_Click'],
  ['quantities to be delivered', { stop: { IsGroupProductUnLoad: true } }, 'Cần nhập sản lượng giao trước khi rời kho', '→ onInputGroupProductUnLoad_Click'],
  ['goods that nobody has scanned', unscanned, '→ showBarcodeConstraintPopup'],
  ['a container for export without its number', { stop: { IsMobileContConstraintContainerNoLeaveDepotExport: true } }, 'Chưa nhập số cont'],
  ['the last stop, without the last reading', { trip: { ...wantsKMEnd, IsMobileContEmpty: false }, ...last }, ...missesKMEnd],
  ['the last stop, without a photo of it', { trip: { ...wantsPhoto, IsMobileContEmpty: false }, ...last }, ...missesPhoto],
  ['an inspection without a result', { trip: { IsMobileInspectionCheck: true }, stop: { IsInspectionStand: true } }, '→ updateStandInspection'],
  ['a port to be confirmed', { trip: { IsMobileContDeliveryConfirm: true }, stop: { IsUpdateDeliveryStatus: true } }, '→ updateDeliveryStatus'],
  [
    'too few photos of the container',
    { trip: { IsMobileContAllowLocationEmptyPODFile: true, MobileContAllowLocationEmptyPODFile_NumOfFiles: 2 }, stop: { TypeOfTOLocationID: 673, NumOfPODUploaded: 1 } },
    'Vui lòng chụp đầy đủ hình ảnh container trước khi rời điểm.', '→ camera_Click',
  ],
  ['the last stop, without a number', { ...unnumbered, trip: { IsMobileContEmpty: false }, ...last }, ...missesNumber],
  ['the last stop of an empty run', { trip: { IsMobileContEmpty: true }, ...last }, 'Xác nhận điểm cuối', '✓ locationleave'],
  ['nothing', {}, 'Xác nhận rời điểm?', '✓ locationleave'],
]

// Tries each guard alone, and then together with all that come after it: their order decides what the driver is sent to
// first.
const inOrder = (step: ContainerStep, rows: Row[]) =>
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

test.each([...inOrder('locationcome', arrival), ...inOrder('locationleave', departure)])(
  '%s meets %s',
  async (step, _, given, later, expected) => {
    // Alone, the guard must produce the whole log, including that nothing is posted after a
    // refusal.
    expect(await take(step, given)).toEqual(expected)
    // The later cases come in reverse, so the nearest one wins over those behind it, and the
    // guard's own case wins over all. For example, `IsMobileContEmpty` is false in the row without
    // a number and true in the empty run after it; reversed, false prevails. Only the first entry
    // is compared, since the added cases may change what follows.
    expect((await take(step, ...later, given))[0]).toBe(expected[0])
  },
)

/**
 * The last stop of an empty run brings up the question about the end point, whose buttons can turn
 * the step into a departure to a yard.
 */
const emptyRun: Given = { trip: { IsMobileContEmpty: true }, ...last }
/**
 * With this mark on the container, the rows expect separate buttons for the trailer, the tractor,
 * or both together.
 */
const releases: Given = { ...emptyRun, box: { IsRomoocRelease: true } }
const repair = { IsMasterRepair: true }
/**
 * Containers get IDs from 31 upwards, so `putDown('A', 'B')` must be posted with `OpsContBreakIds`
 * 31 and 32.
 */
const putDown = (...numbers: string[]): Given => ({
  settings: { IsContainerAllowHewContByCont: true },
  stop: {
    IsHewDown: true,
    ListContainerBreakHew: numbers.map((ContainerNo, i) => ({ OPSContainerID: 31 + i, ContainerNo })),
  },
})
/**
 * Makes `questionOf` take the second wording of each pair, which also goes before a tenant's own
 * words.
 */
const gates = { IsMobileTime: true }
/**
 * Title of the list for the tractor, used as well when tractor and trailer go to one yard; only
 * the trailer alone has another list.
 */
const stands = 'Danh sách các bãi xe'

test.each<[ContainerStep, ...Row]>([
  [
    'locationcome',
    'just near enough',
    { trip: { ...keepsDistance, GPSContainerKMCome: 0.2 } },
    'Xác nhận đến điểm?',
    '✓ locationcome',
  ],
  [
    'locationcome',
    'a second time, while another stop is open',
    { stop: { DateCome: '2026-01-02' }, others: [{ COTOLocationStatusID: loaded }] },
    'Xác nhận đến điểm?',
    '✓ locationcome',
  ],
  [
    'locationcome',
    'from nowhere',
    { position: null },
    'Xác nhận đến điểm?',
    'M51: COTOMaster: CO7, Location: Cảng',
    '✓ locationcome',
  ],
  ['locationcome', 'at the yard', yard, 'Xác nhận về bãi?', '✓ locationcome'],
  ['locationcome', 'at a gate', { stop: gates }, 'Xác nhận vào cổng?', '✓ locationcome'],
  [
    'locationcome',
    'by a code, whatever stays here',
    { stop: { IsQRCodeComeConstraint: true, IsBreakRomooc: true } },
    '→ scanQRCodeCome',
    '✓ locationcome',
  ],
  [
    'locationcome',
    'with a trailer that is kept',
    { stop: { IsBreakRomooc: true }, trip: wantsKMEnd, button: 'Không đồng ý' },
    'Đồng ý cắt romooc?',
    '✓ locationcome',
  ],
  [
    'locationcome',
    'with a trailer that may not be kept',
    { stop: { IsBreakRomooc: true }, trip: { IsMobileContNotAllowToRejectBreakMooc: true }, button: 'Không đồng ý' },
    'Đồng ý cắt romooc?',
    '✓ locationcome',
  ],
  [
    'locationcome',
    'with a trailer and no reading',
    { stop: { IsBreakRomooc: true }, trip: wantsKMEnd },
    'Đồng ý cắt romooc?',
    ...missesKMEnd,
  ],
  [
    'locationcome',
    'with a trailer and no number',
    { ...unnumbered, stop: { IsBreakRomooc: true } },
    'Đồng ý cắt romooc?',
    ...missesNumber,
  ],
  ['locationcome', 'with one container', putDown('TCLU1'), 'Đồng ý hạ Cont 1 - TCLU1?', '✓ locationcome'],
  ['locationcome', 'with a container without a number', putDown(''), 'Đồng ý hạ Cont 1?', '✓ locationcome'],
  ['locationcome', 'with three containers', putDown('A', 'B', 'C'), 'Đồng ý hạ cả 3 cont?', '✓ locationcome'],
  [
    'locationcome',
    'with what is put down together',
    { stop: { IsHewDown: true } },
    'Đồng ý hạ cont?',
    '✓ locationcome',
  ],
  [
    'locationcome',
    'at a tenant’s own point',
    { tenant: { IsWembrix: true }, stop: { IsBreakRomooc: true, TypeOfTOLocationID: 736 }, trip: wantsKMEnd },
    'Cắt mooc thôi nào anh đẹp trai ơi !!',
    '✓ locationcome',
  ],

  ['locationgatein', 'as it is', { stop: gates }, 'Xác nhận vào kho?', '✓ locationgatein'],
  ['locationloadingstart', 'as it is', {}, 'Xác nhận vào điểm?', '✓ locationloadingstart'],
  [
    'locationloadingstart',
    'in a tenant’s words',
    { tenant: { IsBeltrova: true } },
    'Xác nhận bắt đầu dỡ hàng?',
    '✓ locationloadingstart',
  ],
  [
    'locationloadingstart',
    'at a gate, in nobody’s words',
    { tenant: { IsBeltrova: true }, stop: gates },
    'Xác nhận hạ hàng?',
    '✓ locationloadingstart',
  ],
  ['locationloadingend', 'at the last stop of an empty run', emptyRun, 'Xác nhận điểm cuối', '✓ locationloadingend'],

  [
    'locationleave',
    'just far enough',
    { trip: { ...keepsDistance, GPSContainerKMOut: 0.2 } },
    'Xác nhận rời điểm?',
    '✓ locationleave',
  ],
  [
    'locationleave',
    'with documents that nobody wants',
    { trip: { IsMobilePODLocationLeave: true }, stop: { IsSkipPOD: true } },
    'Xác nhận rời điểm?',
    '✓ locationleave',
  ],
  [
    'locationleave',
    'on a repair trip',
    { ...unscanned, trip: { ...unscanned.trip, ...repair }, stop: { IsGroupProductLoad: true } },
    'Xác nhận rời điểm?',
    '✓ locationleave',
  ],
  [
    'locationleave',
    'with goods that were not taken',
    {
      isNotDelivery: true,
      trip: { IsTruckNotTonBBGN: true },
      stop: { IsGroupProduct: true },
      lines: [{ LocationToID: 1, TonBBGN: 0 }],
    },
    'Xác nhận rời điểm?',
    '✓ locationleave',
  ],
  [
    'locationleave',
    'an inspection stand with goods to be delivered',
    { ...unscanned, stop: { TypeOfTOLocationID: stopType.inspection, IsStock: true } },
    '→ showBarcodeConstraintPopup',
  ],
  ['locationleave', 'by itself', { leavesByItself: true }, '✓ locationleave'],
  [
    'locationleave',
    'in the words of the settings',
    {
      settings: {
        IsMobileConfirmationMessage: true,
        MobileConfirmationMessageSetting: { ConfirmationMessageLeaveLocationTo: 'Đã đủ <b>chữ ký</b>?' },
      },
    },
    'Đã đủ <b>chữ ký</b>?',
    '✓ locationleave',
  ],
  [
    'locationleave',
    'without a document’s number',
    { reply: { Error: 'Thiếu số phiếu', ErrorCode: 'DeliveredInvoiceNumber' } },
    'Xác nhận rời điểm?',
    '✓ locationleave',
    'Thiếu số phiếu',
    '→ onInputGroupProductUnLoad_Click',
  ],
  [
    'locationleave',
    'the last stop with a number that nobody asks for',
    { ...unnumbered, ...last, box: { IsContFloor: true, ContainerNo: '' } },
    'Xác nhận rời điểm?',
    '✓ locationleave',
  ],
  [
    'locationleave',
    'the last stop, through its gate, without the last reading',
    merged([last, { trip: wantsKMEnd, stop: { ...gates, COTOLocationStatusID: loaded } }]),
    ...missesKMEnd,
  ],
  [
    'locationleave',
    'the last stop of an empty run, through its gate',
    merged([emptyRun, { stop: { ...gates, COTOLocationStatusID: loaded } }]),
    'Xác nhận điểm cuối',
    '✓ locationleave',
  ],
  [
    'locationleave',
    'the last stop, where nobody times the loading, without the last reading',
    merged([last, { trip: wantsKMEnd, stop: { IsMobileLoadingTime: true } }]),
    ...missesKMEnd,
  ],
  [
    'locationleave',
    'the last stop but for the reading',
    merged([emptyRun, { trip: wantsKMEnd }]),
    'Xác nhận điểm cuối',
    ...missesKMEnd,
  ],
  [
    'locationleave',
    'the last stop but for its photo',
    merged([emptyRun, { trip: wantsPhoto }]),
    'Xác nhận điểm cuối',
    ...missesPhoto,
  ],
  [
    'locationleave',
    'the last stop of a repair trip',
    merged([emptyRun, unnumbered, { trip: repair }]),
    'Xác nhận điểm cuối',
    ...missesNumber,
  ],
  [
    'locationleave',
    'the last stop of a repair trip with its trailer',
    merged([releases, unnumbered, { trip: repair }]),
    'Xác nhận điểm cuối',
    '✓ locationleave',
  ],
  [
    'locationleave',
    'the last stop to a yard',
    { ...emptyRun, button: 'Về bãi xe' },
    'Xác nhận điểm cuối',
    stands,
    '✓ locationleave 2: 505',
  ],
  [
    'locationleave',
    'the last stop to a yard, without a number',
    merged([emptyRun, unnumbered, { button: 'Về bãi xe' }]),
    'Xác nhận điểm cuối',
    ...missesNumber,
  ],
  [
    'locationleave',
    'for the trailer’s yard',
    { ...releases, button: 'Mooc về bãi' },
    'Xác nhận điểm cuối',
    'Danh sách các bãi romooc',
    '✓ locationleave 1: 509',
  ],
  [
    'locationleave',
    'for the tractor’s yard',
    { ...releases, button: 'Đầu về bãi' },
    'Xác nhận điểm cuối',
    stands,
    '✓ locationleave 2: 505',
  ],
  [
    'locationleave',
    'for one yard',
    { ...releases, button: 'Đầu và mooc về bãi' },
    'Xác nhận điểm cuối',
    stands,
    '✓ locationleave 3: 505',
  ],
])('%s %s', async (step, _, given, ...expected) => {
  // The whole log is compared, so a surplus question fails just like a missing post.
  expect(await take(step, given)).toEqual(expected)
})

/**
 * Body of an arrival where nothing is left behind: no yard, hence 0, and the tractor as the
 * default kind of stand. `IsNotDelivery` is not included, because the rows that put something down
 * expect it to be absent.
 */
const plain = {
  ActionType: 'locationcome',
  COTOMasterID: 7,
  OPSLocationID: 1,
  Lat: 10.5,
  Lng: 106.5,
  StandID: 0,
  TypeOfStandID: 2,
}

test.each<[string, Given, object]>([
  ['plainly', {}, { ...plain, IsNotDelivery: false }],
  [
    'without a position',
    { position: null, isNotDelivery: true },
    { ...plain, Lat: null, Lng: null, IsNotDelivery: true },
  ],
  ['without a trailer', { stop: { IsBreakRomooc: true } }, { ...plain, IsHewDown: false, IsBreakRomooc: true }],
  [
    'without a trailer that is kept',
    { stop: { IsBreakRomooc: true }, button: 'Không đồng ý' },
    { ...plain, IsNotDelivery: false },
  ],
  [
    'without two containers',
    putDown('A', 'B'),
    { ...plain, IsHewDown: true, IsBreakRomooc: false, OpsContBreakIds: [31, 32] },
  ],
  [
    'at a tenant’s own point',
    { tenant: { IsWembrix: true }, stop: { IsBreakRomooc: true, TypeOfTOLocationID: 736 } },
    { ...plain, IsHewDown: false, IsBreakRomoocNext: true },
  ],
])('an arrival is posted %s', async (_, given, expected) => {
  await take('locationcome', given)
  // The round trip through JSON shows what would travel: undefined fields vanish and dates become
  // text. Time and version differ between runs and builds, so they are taken out and checked only
  // for being there.
  const { OPSLocationDate, VersionString, ...action } = JSON.parse(JSON.stringify(posted[0]))
  expect([action, !!OPSLocationDate, !!VersionString]).toEqual([expected, true, true])
})

test('a guard whose task is still to come lets pass', async () => {
  flows.built = false
  // Picks the rows whose guard hands the driver over to a task, plus the one that only says the
  // container number is missing. Rows about the photo of the last reading stay out, as this test
  // does not expect them to pass.
  const handOvers = departure.filter(
    ([, , ...expected]) => expected.some(entry => /^→|Chưa nhập/.test(entry)) && !expected.includes(missesPhoto[0]),
  )
  // All these demands are merged into one departure, and still only the usual question and the
  // post remain. The last row merged sets `IsMobileContEmpty` to false, so no question about the
  // end point comes up although the stop is the last.
  expect(await take('locationleave', ...handOvers.map(row => row[1]))).toEqual([
    'Xác nhận rời điểm?',
    '✓ locationleave',
  ])
})
