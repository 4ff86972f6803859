/*
 * Describes the buttons of a container stop as data. For each place on the screen a table lists
 * the buttons with their caption, the rules that show, enable or tick them, and what a tap runs.
 * The rules are small functions of the session, combined with `all` and `not`, so a button's state
 * follows from trip, stop, settings and tenant and is not stored here. Taps on trip steps go
 * through `takeStep`, and most others call a task by name. The order of rows is the order on
 * screen, so moving a row moves its button.
 */
import { stopKind, stopStatus, stopType } from '@/records/container'
import { openReport } from '@/services/files/report'
import { goState } from '@/services/navigation'
import { openExtraCosts } from '@/trips/costs/open-extra-costs'
import { taskOf, type Control, type ControlPlace, type Rule } from '../../trip/stop/controls'
import { hubStatusText } from '../../trip/stop/stop-facts'
import { takeStep } from '../../trip/stop/take-step'
import type { AtContainerStop, Container, ContainerPlace, ContainerStep } from './container-kind'
import type { StopContainer } from './containers'
import {
  allows,
  countsTons,
  demandsKM,
  hasArrived,
  hasTrailer,
  isLastComplete,
  mayLeave,
  mayScan,
  mayUpdatePosition,
  statusOf,
} from './facts'
import { startTrip } from './start'
import { isInspectionStand, isStock, isTractorStand, isTrailerStand } from './stop-kinds'

/**
 * Many rules return a plain field, such as `stop.IsMobileTime` or `trip.KMEnd`, so a result counts
 * by whether it is truthy. `all` and `not` turn it into a real boolean.
 */
type When = Rule<Container>
/**
 * Binds the task helper to the container session once. `task(name, ...args)` then gives a function
 * that still waits for the session, which is why the rows can call it while the table is being
 * built.
 */
const task = taskOf<Container>()
/**
 * Nothing is posted when the table is built: `takeStep` runs only when the returned function gets
 * a session. Several rows share a step name, as `locationcome` serves the arrival in all three
 * layouts.
 */
const step = (name: ContainerStep) => (session: AtContainerStop) => takeStep<Container>(session, name)
/**
 * Rules are tried from left to right and the first falsy one ends the check, so a later rule may
 * rely on what an earlier one has established. With no rules the result is true.
 */
const all =
  (...rules: When[]): When =>
  session =>
    rules.every(rule => rule(session))
/**
 * An unset flag (null or undefined) counts as false here, so `not` of it is true.
 */
const not =
  (rule: When): When =>
  session =>
    !rule(session)

// The number of steps at a stop: two, four if loading is timed, or five if the stop has gates.
const hasFiveSteps: When = ({ stop }) => stop.IsMobileTime
/**
 * Gates take precedence: a stop with `IsMobileTime` gets five steps even if the settings time the
 * loading. The settings alone choose this layout. If the stop itself does not time its loading,
 * `loads` hides the two middle buttons and only arrival and departure remain.
 */
const hasFourSteps: When = ({ stop, settings }) => !stop.IsMobileTime && settings.IsMobileLoadingTime
/**
 * The remaining case. Exactly one of the three layout rules holds for any stop, so a change to one
 * condition has to be matched in the others, or two sets of step buttons would show together, or
 * none.
 */
const hasTwoSteps: When = ({ stop, settings }) => !stop.IsMobileTime && !settings.IsMobileLoadingTime

/**
 * At a tractor stand each layout shrinks to a single button that posts `locationcome`. The loading
 * and departure rows exclude it with `not(isStand)`.
 */
const isStand: When = ({ stop }) => isTractorStand(stop)
/**
 * Used only for the buttons that change or cancel a stand and to hide the usual position button. A
 * trailer stand still gets the normal steps, because those rows test `isStand`.
 */
const isAnyStand: When = ({ stop }) => isTractorStand(stop) || isTrailerStand(stop)
/**
 * An exact match, used mostly to enable a step only while the stop has the status just before it:
 * arrival at `planned`, the end of loading at `loading`.
 */
const is =
  (status: number): When =>
  s =>
    statusOf(s) === status
/**
 * Relies on the status numbers rising in the order of the steps. The comparison is strict:
 * `isPast(stopStatus.arrived)` is false at `arrived` and true from `loading` on, so a finished
 * step stays ticked through all later ones.
 */
const isPast =
  (status: number): When =>
  s =>
    statusOf(s) > status
/**
 * Tests for equality, unlike `hasArrived`, which holds for every status above `planned`.
 */
const hasLeft = is(stopStatus.left)
/** True if loading is timed at this stop. */
const loads: When = all(hasFourSteps, not(isStand), ({ stop }) => stop.IsMobileLoadingTime)

/** The caption of one of the four steps. Two tenants have their own. */
const word =
  (usual: string, own: string) =>
  ({ tenant }: AtContainerStop) =>
    tenant.IsBeltrova || tenant.IsWiraf ? own : usual
/**
 * Wraps a caption so that one arrival row serves both stands and ordinary stops. The stand is
 * checked first, so there the tenant's own wording from `word` has no effect.
 */
const atStand = (usual: (session: AtContainerStop) => string) => (s: AtContainerStop) =>
  isStand(s) ? 'VỀ BÃI' : usual(s)

/**
 * Repair trips carry no goods. `owesGoods` in the guards skips them too, so the quantity buttons
 * and the guards that demand quantities have to agree on this.
 */
const carries: When = ({ trip }) => !trip.IsMasterRepair
/**
 * Ends with the loading: at `loaded` both dock scans disappear, even though the driver has not
 * left yet.
 */
const isAtWork: When = s => statusOf(s) === stopStatus.arrived || statusOf(s) === stopStatus.loading
/**
 * Returns a function because the tenant is known only from the session. `dock('VÀO')` reads "SCAN
 * QR CODE VÀO DOCK", or ends in "KHO" for the one tenant.
 */
const dock =
  (direction: string) =>
  ({ tenant }: AtContainerStop) =>
    `SCAN QR CODE ${direction} ${tenant.IsRWQVixta ? 'KHO' : 'DOCK'}`

/** The questions about port and inspection can be answered until the loading ends. */
const mayAnswer = not(isPast(stopStatus.loading))
/**
 * Where requests are on, "XEM ĐỀ NGHỊ" takes the place of both cost buttons. An inspection stand
 * shows none of the three.
 */
const hasCosts: When = ({ stop, hasRequests }) => !stop.IsInspectionStand && !hasRequests
/**
 * An unset or zero status gives the question, 1 gives "Khác kế hoạch", and any other value "Đúng
 * kế hoạch". The button is disabled once the status is 1, while the other answers can still be
 * changed until the loading ends.
 */
const deliveryStatusText = ({ stop: { DeliveryStatusID } }: AtContainerStop) =>
  DeliveryStatusID
    ? `Cảng giao hàng: ${DeliveryStatusID === 1 ? 'Khác kế hoạch' : 'Đúng kế hoạch'}`
    : 'Xác nhận cảng giao hàng'

/** True if the driver may choose another depot. */
const changesDepot: When = ({ stop, settings: { ListAllowDriverChangeDepotID: kinds } }) =>
  (kinds?.includes(1) && stop.isCheck === stopKind.takeEmpty) ||
  (kinds?.includes(2) && stop.isCheck === stopKind.returnEmpty)

/**
 * Passes on the container beside which the button stands. The cast is unchecked, so these controls
 * belong only in a place whose buttons are run with a `StopContainer` as the row.
 */
const about = (name: 'openOrderDetail' | 'editLocation') => (session: AtContainerStop, row?: unknown) =>
  task(name, row as StopContainer)(session)

/**
 * The buttons by their place, each in the order in which they stand. The first four places are also shown before the
 * start, when there is no stop yet.
 */
// prettier-ignore
const rows: Record<ContainerPlace, Control<Container>[]> = {
  start: [
    { label: 'BẮT ĐẦU', shown: ({ trip }) => !trip.HasRunning, run: session => startTrip(session) },
    { label: 'Có chuyến đang chạy', shown: ({ trip }) => trip.HasRunning, enabled: () => false, run: () => {} },
  ],
  trailer: [
    { label: 'NHẬP SỐ ROMOOC', shown: s => !hasTrailer(s) || s.trip.TenderedRomoocID === 1, run: task('addRomooc') },
  ],
  crew: [
    { label: 'Phụ lái', value: s => s.trip.DriverName2, shown: s => s.trip.IsMobileContAllowDriverToChangeSubDriver, run: task('onChangeDriver', 'sub') },
    { label: 'Bốc xếp', value: s => s.trip.SubDriverName2, shown: s => s.trip.IsMobileContAllowDriverToChangeLoadingDriver, run: task('onChangeDriver', 'loading') },
  ],
  numbers: [
    {
      label: 'THÊM SỐ CONT/SEAL/SỐ TẤN', shown: s => !s.stop && s.settings.IsContConstraintInputContainerNoWhenStartTrip,
      run: task('inputContInformationBeforeStartTrip'),
    },
    {
      // Reads `stop` without a check, so it may be evaluated only after `shown` has held. With
      // neither flag set it gives "THÊM SỐ CONT/SEAL/SỐ TẤN", with both "XEM SỐ CONT/SEAL".
      label: ({ trip, stop }) => `${trip.IsMobileContNotAllowInputContainerInfo ? 'XEM' : 'THÊM'} SỐ CONT/SEAL${stop.IsGroupProduct ? '' : '/SỐ TẤN'}`,
      // The counterpart of the button above, which needs `!s.stop`: this place is also drawn
      // before the start, and the two never show together.
      shown: s => !!s.stop, run: task('inputInfomation', true),
    },
    { label: 'NHẬP SẢN LƯỢNG THỰC', shown: s => s.stop && countsTons(s), run: task('inputQuantityMaster_Click', true) },
  ],

  tripCode: [{ label: 'Mã chuyến', icon: 'qr', shown: hasArrived, run: task('showBarcodeMaster') }],

  steps: [
    // Two steps
    { label: 'VỀ BÃI', shown: all(hasTwoSteps, isStand), done: isPast(stopStatus.arrived), run: step('locationcome') },
    { label: 'VÀO', shown: all(hasTwoSteps, not(isStand)), enabled: is(stopStatus.planned), done: hasArrived, run: step('locationcome') },
    { label: 'RA', shown: all(hasTwoSteps, not(isStand)), enabled: is(stopStatus.arrived), done: hasLeft, run: step('locationleave') },
    // Four steps
    { label: atStand(word('ĐẾN', 'VÀO')), shown: hasFourSteps, enabled: is(stopStatus.planned), done: hasArrived, run: step('locationcome') },
    {
      label: word('VÀO', 'BẮT ĐẦU\nĐÓNG/DỠ HÀNG'), shown: loads, enabled: is(stopStatus.arrived), done: isPast(stopStatus.arrived),
      run: step('locationloadingstart'),
    },
    {
      label: word('RỜI', 'KẾT THÚC\nĐÓNG/DỠ HÀNG'), shown: loads, enabled: is(stopStatus.loading), done: isPast(stopStatus.loading),
      run: step('locationloadingend'),
    },
    { label: word('ĐI', 'RA'), shown: all(hasFourSteps, not(isStand)), enabled: mayLeave, done: hasLeft, run: step('locationleave') },
    // Five steps
    { label: atStand(() => 'VÀO CỔNG'), shown: hasFiveSteps, enabled: is(stopStatus.planned), done: hasArrived, run: step('locationcome') },
    {
      label: 'VÀO KHO', shown: all(hasFiveSteps, not(isStand)), enabled: s => is(stopStatus.arrived)(s) && !s.stop.GateIn, done: s => s.stop.GateIn,
      run: step('locationgatein'),
    },
    {
      label: 'HẠ HÀNG', shown: all(hasFiveSteps, not(isStand)), enabled: s => is(stopStatus.arrived)(s) && s.stop.GateIn, done: isPast(stopStatus.arrived),
      run: step('locationloadingstart'),
    },
    { label: 'ĐÓNG HÀNG', shown: all(hasFiveSteps, not(isStand)), enabled: is(stopStatus.loading), done: isPast(stopStatus.loading), run: step('locationloadingend') },
    { label: 'RA CỔNG', shown: all(hasFiveSteps, not(isStand)), enabled: is(stopStatus.loaded), done: hasLeft, run: step('locationleave') },
  ],
  place: [
    { label: 'Cập nhật vị trí', icon: 'aim', shown: all(hasTwoSteps, not(isAnyStand)), enabled: mayUpdatePosition, run: task('updateLocation') },
    { label: 'Đổi bãi', icon: 'exchange', shown: all(not(hasFiveSteps), isAnyStand), run: task('changeStand') },
    { label: 'Hủy về bãi', takesAway: true, icon: 'revoke', shown: all(not(hasFiveSteps), isAnyStand, not(hasLeft)), run: task('cancelStand') },
    { label: 'Vị trí', icon: 'aim', shown: all(not(hasFiveSteps), isStand), enabled: mayUpdatePosition, run: task('updateLocation') },
  ],

  photos: [
    { label: 'Tải ảnh', icon: 'upgrade', shown: s => !s.trip.IsMobileImageConstraintCamera, run: task('onSelectMultiImage') },
    { label: 'Chụp ảnh', icon: 'photograph', run: task('makeImage_Click', true) },
    { label: 'Xem ảnh', icon: 'photo-o', done: s => s.stop.IsPODUploaded, run: task('show_listImage') },
  ],

  // What else can be done at the stop
  actions: [
    {
      label: 'NHẬP SẢN LƯỢNG NHẬN',
      shown: all(carries, hasArrived, ({ trip, stop }) => isInspectionStand(stop) || (trip.IsLCLConstraintTransfer && stop.TypeOfTOLocationID === stopType.pickUp)),
      run: task('onInputGroupProductLoad_Click'),
    },
    {
      label: 'NHẬP SẢN LƯỢNG GIAO',
      shown: all(carries, hasArrived, ({ trip, stop }) => isInspectionStand(stop) || (trip.IsLCLConstraintBBGN && stop.TypeOfTOLocationID === stopType.delivery)),
      run: task('onInputGroupProductUnLoad_Click'),
    },
    {
      label: 'HÀNG LẤY VỀ', shown: all(hasArrived, ({ trip, stop }) => trip.IsMobileContShowGroupReturn && stop.TypeOfTOLocationID === stopType.delivery),
      run: task('onInputGroupProductReturn_Click'),
    },
    { label: dock('VÀO'), shown: all(isAtWork, ({ stop }) => stop.IsShowScanQRCode), run: task('scanQRDockLoading') },
    { label: 'QUÉT HÀNG HÓA', icon: 'scan', shown: s => !isInspectionStand(s.stop) && mayScan(s, isStock(s.stop)), run: task('scanBarcode') },
    { label: 'QUÉT NHẬN HÀNG HÓA', icon: 'scan', shown: s => isInspectionStand(s.stop) && mayScan(s, true), run: task('scanBarcode', true) },
    { label: 'QUÉT GIAO HÀNG HÓA', icon: 'scan', shown: s => isInspectionStand(s.stop) && mayScan(s, false), run: task('scanBarcode', false) },
    { label: dock('RA'), shown: all(isAtWork, ({ stop }) => stop.IsShowScanQRCodeOUT), run: task('scanQROutDockEnd') },
    {
      label: 'TRẢ VỀ CÙNG ĐƠN', shown: all(hasArrived, s => allows(s, 'ReturnSameOrder'), ({ stop }) => stop.isCheck === stopKind.delivery || stop.IsLocationAddHub),
      run: task('onReturnSameOrder'),
    },
    { label: 'NHẬP SỐ KM KẾT THÚC CHUYẾN', shown: s => demandsKM(s) && (isLastComplete(s) || isStand(s)), done: s => s.trip.KMEnd, run: task('inputKMEnd') },
  ],

  // Beside a container
  container: [
    {
      label: 'Xem đơn hàng', shown: ({ trip, stop }) => trip.IsMobileContShowListOrder && (!stop || stop.isCheck < stopKind.trailer || stop.isCheck > stopKind.returnEmpty),
      run: about('openOrderDetail'),
    },
    { label: 'In chứng từ', shown: ({ trip, stop }) => stop?.isCheck === stopKind.delivery && trip.PrintOrder, run: ({ trip }) => openReport(trip.PrintOrder!, trip.ID) },
    { label: 'ĐỔI THÔNG TIN ĐIỂM', shown: s => s.stop && !hasArrived(s) && changesDepot(s), run: about('editLocation') },
  ],

  driverNote: [{ label: 'Sửa ghi chú', icon: 'edit', run: task('changeDriverNoteLocation') }],

  foot: [
    {
      label: deliveryStatusText, shown: ({ stop }) => stop.IsUpdateDeliveryStatus, enabled: s => mayAnswer(s) && s.stop.DeliveryStatusID !== 1,
      run: task('updateDeliveryStatus', true),
    },
    { label: hubStatusText, shown: s => s.stop.IsInspectionStand && hasArrived(s), enabled: mayAnswer, run: task('updateStandInspection', true) },
    { label: 'XEM PHÍ TRẠM', shown: s => hasCosts(s) && !s.trip.IsMobileContainerDisableStation, run: ({ trip }) => goState('container_station', { ID: trip.ID }) },
    { label: 'NHẬP PHÍ PHÁT SINH', shown: s => hasCosts(s) && !s.trip.IsMobileContainerDisableTrouble, run: ({ trip, stop }) => openExtraCosts('CO', trip.ID, stop.ID) },
    {
      label: 'XEM ĐỀ NGHỊ', shown: ({ stop, hasRequests }) => !stop.IsInspectionStand && hasRequests,
      // The list is opened for this stop, so it gets the stop's ID, whereas the station costs
      // above are opened with the trip's.
      run: ({ stop }) => goState('container_action_request_list_data', { currentLocationID: stop.ID }),
    },
  ],
}

/**
 * No place is hidden as a whole; whether something shows is left to each button's own rule.
 * `Object.fromEntries` loses the exact keys, hence the cast. That no place is forgotten is checked
 * by the type of `rows`, not here.
 */
export const controls = Object.fromEntries(
  Object.entries(rows).map(([place, controls]) => [place, { shown: () => true, controls }]),
) as unknown as Record<ContainerPlace, ControlPlace<Container>>
