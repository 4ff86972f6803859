/*
 * Describes the buttons on the page of a stop as data: `places` says whether a region stands at
 * all, and `rows` lists its buttons in order with their own conditions. Both are joined in
 * `controls`. The rules are functions of the session and keep nothing themselves, so a change of
 * status, rights or view shows as soon as they are evaluated again; only `tracksPost` and
 * `loginService` are read from outside the session. Pressing a button calls its `run` with the
 * session, which starts a task, a step of the stop or a change of page.
 */
import { cageStatus, redelivery, stopKind, stopStatus, stopType } from '@/records/distribution'
import type { DITOGroupProduct } from '@/records/goods-lines'
import { handOver } from '@/records/warehouse'
import { loginService } from '@/services/session/login.service'
import { goState } from '@/services/navigation'
import { grouped } from '@/services/numbers'
import { checkIsMobileConstraintKM, getMobileLocationButtonName, registersOnly } from '@/trips/rules'
import { isOpen } from '@/trips/stop/stop-status'
import { startTrip } from '../../trip/start-trip'
import {
  allows,
  hubStatusText,
  isDelivery,
  isLastComplete,
  isPickUp,
  isReturnStand,
  mayCancelOrder,
  mayRedeliver,
  mayUndoArrival,
  mayUpdatePosition,
  needsCheckSO,
  showsContacts,
  statusOf,
} from '../../trip/stop/stop-facts'
import type { AtStop, Delivery, StopStep } from '../../trip/stop/stop-session'
import { taskOf, type Control, type ControlPlace, type Rule } from '../../trip/stop/controls'
import type { DeliveryPlace } from '../../trip/stop/delivery-tasks'
import { backToView1, hasOpenCard, mayEndSome } from '../../trip/orders/order-work'
import { tracksPost } from '../../trip/running-trip'
import { openStopCosts } from './open-stop-costs'
import { isNotConfirm, paymentsAt } from './money/payments'
import { isSending } from './order-actions'
import { locationComeAction, locationLeaveAction, locationProcess } from './arrival'
import {
  handlesGoods,
  has7pkFoot,
  hasActions,
  hasArrived,
  hasMainActions,
  hasRunningFoot,
  hasStopBar,
  is7pkDelivery,
  isAtWork,
  isBeforeLoading,
  isBeforeStart,
  isPlanned,
  isRunning,
  takesStockByDelivery,
} from './conditions'

/** The places for buttons on the page, with the condition for each place as a whole. */
// prettier-ignore
const places = {
  // This is the first of two gates: the button itself also waits for `hasArrived`, so before the
  // arrival the place exists but is empty.
  tripCode: s => !s.tenant.Is7pk && !registersOnly(s),
  crew: isBeforeStart,
  start: isBeforeStart,
  // The tenant `7pk` has views of its own for goods only: a yard is reached and left as with all others.
  steps: s => hasStopBar(s) || (has7pkFoot(s) && !handlesGoods(s)),
  place: hasStopBar,
  // Pick-ups only. A delivery of this tenant is reached and closed with the buttons of `foot7pk`.
  steps7pk: s => s.tenant.Is7pk && isPickUp(s),
  // The switch of the trip, the tenant `7pk` and postal tracking rule photos out for everyone.
  // After that the tenant with `IsQuillbert` is judged by the type of the place alone, so it keeps
  // its photos even where `registersOnly` holds.
  photos: s =>
    !s.trip.IsMobileTruckDisablePODImage && !s.tenant.Is7pk && !tracksPost() &&
    (s.tenant.IsQuillbert ? s.stop.TypeOfTOLocationID !== stopType.withoutPhotos : !registersOnly(s)),
  // Pick-ups and yards of the tenant `7pk` keep these details; only its deliveries lose them.
  details: s => !is7pkDelivery(s),
  // Calls make sense only where a receiver waits, hence neither at a return to stock nor at a hub,
  // and only while the trip is running.
  calls7pk: s => is7pkDelivery(s) && isRunning(s) && !s.stop.IsLocationStockReturn && !s.stop.IsLocationHub,
  goods: () => true,
  actions: hasMainActions,
  docks: hasActions,
  // The same setting hides `NHẬP SẢN LƯỢNG NHẬN` among the actions, so received quantities are
  // entered either beside the order or for the whole stop, not in both places.
  orderLine: s => s.settings.IsMobileTruckShowOrderGroup,
  endOdometer: hasRunningFoot,
  driverNote: hasRunningFoot,
  driverEstimate: hasRunningFoot,
  receiver: hasRunningFoot,
  foot: hasRunningFoot,
  // `foot7pk` and `back7pk` exclude each other through `showsStop`. At a pick-up `showsStop` is
  // true whatever the view, so the foot stays.
  foot7pk: s => has7pkFoot(s) && showsStop(s),
  // With an open card neither this place nor `foot7pk` stands, so the driver cannot leave the view
  // through this button before the card is closed.
  back7pk: s => has7pkFoot(s) && !showsStop(s) && !hasOpenCard(s),
} satisfies Record<DeliveryPlace, Rule>

/**
 * `task(name, ...)` only prepares a function that takes the session; nothing happens until the
 * button is pressed. Further arguments, such as `'sub'` or `true`, are fixed here in the table.
 */
const task = taskOf<Delivery>()

/**
 * Makes a caption that the trip can override for this action; `usual` is the fallback. If the trip
 * names only `locationcome` as `Check in`, the row reads `Check in` and `RA`.
 */
export const named =
  (action: StopStep, usual: string) =>
  ({ trip }: AtStop) =>
    getMobileLocationButtonName(trip.ListMobileLocationActionConfig, action, usual)

// A stop has two steps, or four if loading is timed. One tenant has its own captions for the four.
const hasTwoSteps: Rule = ({ stop }) => !stop.IsMobileLoadingTime
/**
 * Tells only that loading is timed. A yard passes as well but gets fewer buttons, because the two
 * loading steps ask for `hasLoadingSteps`.
 */
const hasFourSteps: Rule = ({ stop }) => stop.IsMobileLoadingTime
/**
 * `isStand` is declared further down, which works because this function is called only after the
 * module has loaded.
 */
const hasLoadingSteps: Rule = s => hasFourSteps(s) && !isStand(s)
/**
 * For the tenant with `IsWiraf` the fixed words win and the names from the trip are not looked up.
 * This concerns only the row of four steps; the row of two uses `named` directly.
 */
const ownOr = (words: string, action: StopStep, usual: string) => (s: AtStop) =>
  s.tenant.IsWiraf ? words : named(action, usual)(s)

/**
 * Covers every yard. The first yard and the one to return to are told apart by
 * `stopType.startStand` and `isReturnStand`.
 */
const isStand = ({ stop }: AtStop) => stop.LocationType === stopKind.stand
/**
 * Equality with one status, for buttons that belong to a single moment. Use `isPast` where a
 * button or a tick has to last through the later statuses.
 */
export const is =
  (status: number): Rule =>
  s =>
    statusOf(s) === status
/**
 * Strictly later, so it relies on the statuses rising in the order of the work.
 * `isPast(stopStatus.arrived)` is false on arrival and true while goods are loaded, which is how
 * the tick of a step appears when the next status is reached and then stays.
 */
const isPast =
  (status: number): Rule =>
  s =>
    statusOf(s) > status
const hasLeft = is(stopStatus.left)
/**
 * With timed loading `DisableInOut` holds back arrival and departure only for this tenant. The row
 * of two steps and `RỜI BÃI` read the flag directly and so obey it for every tenant.
 */
const isKept: Rule = ({ stop, tenant }) => tenant.IsWiraf && stop.DisableInOut

/**
 * The switch of the trip alone. It says nothing about the kind of stop or its status, so each
 * button adds what it needs.
 */
const changesQuantities: Rule = ({ trip }) => trip.IsMobileTruckAllowChangeQuantity
/**
 * Compares both rights exactly, so that at most one of the three buttons for returns appears:
 * `true, false` for the same order, `false, true` for another order, `true, true` for the joint
 * one. Testing only for the presence of a right would show several at once. With neither right
 * none of them stands.
 */
const takesBack = (s: AtStop, same: boolean, other: boolean) =>
  changesQuantities(s) &&
  isAtWork(s) &&
  allows(s, 'ReturnSameOrder') === same &&
  allows(s, 'ReturnOtherOrder') === other
/**
 * The stop can list actions to hide by number; without a list nothing is hidden. `HÀNG LẤY VỀ`
 * asks for 1 and `HỦY GIAO HÀNG` for 2, so these numbers must stay with their buttons.
 */
const isHidden = ({ stop }: AtStop, action: number) => !!stop.ListActionReturnToHideID?.includes(action)

/**
 * Read from the trip, whereas `scansBD6` reads the flag of the same name from the settings. The
 * two are independent: with only the trip's flag set, the BD10 buttons stand without those for
 * BD6/BD13.
 */
const scansBD10: Rule = s => s.trip.IsMobileTruckAllowScanBD10 && handlesGoods(s)
const scansBD6: Rule = s => s.settings.IsMobileTruckAllowScanBD10 && handlesGoods(s)
/**
 * Narrower than `scansBD10`: it also needs the tenant, and it holds at pick-ups only.
 */
const isPostal: Rule = s => s.tenant.IsOraxel && s.trip.IsMobileTruckAllowScanBD10 && isPickUp(s)
/**
 * Returns a function because the last word depends on the tenant, which is known only once there
 * is a session.
 */
const dock =
  (direction: string) =>
  ({ tenant }: AtStop) =>
    `SCAN QR CODE ${direction} ${tenant.IsRWQVixta ? 'KHO' : 'DOCK'}`
/** Until the driver leaves: the departure waits for the cages, also where unloading is timed and has ended. */
const hasRollCages: Rule = s => s.stop.ListRollCage?.length && isOpen(s.stop)
/**
 * One cage handed over is enough: of two cages with one confirmed, the list already bears the
 * caption `ĐÃ GIAO`. At a pick-up this is false, so the plain caption stays there.
 */
const rollCagesConfirmed = (s: AtStop) =>
  isDelivery(s) && !!s.stop.ListRollCage?.some(({ StatusID }) => StatusID === cageStatus.handedOver)

/** Goods can be scanned between arrival and departure, if the trip or one of its lines demands it. */
function canShowBarcodeButton({ trip, stop, lines }: AtStop): boolean {
  if (!isOpen(stop)) return false
  // Away from stock the switch for deliveries decides alone, and the lines are not looked at.
  if (!stop.IsStock) return !!trip.IsMobileTruckUsingBarcodeToDelivery
  // An empty list of lines does not hide the scan. Otherwise one line whose status is not 0 is
  // enough, and a line without a status counts as such; only when all lines have 0 does the button
  // go.
  return !!trip.IsMobileTruckUsingBarcode && (!lines.length || lines.some(line => line.ConstraintBarCodeStatusID !== 0))
}

/** The payment of every order has been confirmed, whatever the result. */
const isAllPaid: Rule = s => paymentsAt(s).length && !paymentsAt(s).some(isNotConfirm)

/**
 * Used twice: among the actions together with `isLastComplete`, and in `endOdometer` for the yard
 * to return to, because `hasActions` leaves a yard without that row.
 */
const demandsKM: Rule = ({ trip, settings }) => checkIsMobileConstraintKM(trip, settings)
/**
 * Shared by station fees and extra costs, so an open request at the stop or an inspection removes
 * both together.
 */
const hasCosts: Rule = ({ stop }) => !stop.IsInspectionStand && !stop.IsHasActiveActionRequest

/**
 * Splits the pick-ups of the tenant `7pk`: if it holds, the foot offers the check of the goods on
 * arrival; if not, the driver can confirm them directly.
 */
export const checksSO: Rule = ({ stop }) => stop.IsMobileTruckConstraintDriverCheckSO
/**
 * A missing run or dock counts as 0, so a stop without any schedule satisfies `isScheduled(0)`. If
 * `dock` is left out, the dock does not matter. With a run of 1 and no dock status,
 * `isScheduled(1, 0)` holds and `isScheduled(1, 1)` does not.
 */
const isScheduled =
  (run: number, dock?: number): Rule =>
  ({ stop }) =>
    (stop.ScheduleRun ?? 0) === run && (dock === undefined || (stop.DockStatusID ?? 0) === dock)
/**
 * Governs both postponing and cancelling, so the two buttons appear under the same conditions,
 * except that cancelling also needs the permission of the trip. From the start of loading on,
 * neither is offered.
 */
const mayPostpone7pk: Rule = s =>
  isDelivery(s) &&
  isBeforeLoading(s) &&
  s.stop.RedeliveryStatusID !== redelivery.toStock &&
  !s.stop.IsLocationHub &&
  !s.stop.IsLocationDCReturn

/** The page shows the stop itself, not a part of its orders that are being closed. */
const showsStop = (s: AtStop) => !is7pkDelivery(s) || s.work.view === 'orders'
/**
 * Used for `enabled`, not `shown`: the button stays in its place but is disabled when no order can
 * be ended or while `isSending` holds for the lines.
 */
const mayEndOrders: Rule = s => mayEndSome(s) && !isSending(s.lines)

/**
 * Rules may return any value, such as a length or a missing flag; `every` only asks whether it is
 * truthy and stops at the first that is not. It is called while the tables are built, so it has to
 * be declared above them, as do `is`, `not` and `dock`.
 */
export const all =
  (...rules: Rule[]): Rule =>
  session =>
    rules.every(rule => rule(session))
/**
 * Turns a missing flag into true, so `not(checksSO)` also holds for a stop that says nothing about
 * the check.
 */
export const not =
  (rule: Rule): Rule =>
  session =>
    !rule(session)

/** The buttons by their place, each in the order in which they stand. */
// prettier-ignore
const rows: Record<DeliveryPlace, Control<Delivery>[]> = {
  tripCode: [{ label: 'Mã chuyến', icon: 'qr', shown: hasArrived, run: task('showBarcodeMaster') }],

  // Before the start
  crew: [
    { label: 'Phụ lái', value: s => s.trip.DriverName2, shown: s => s.trip.IsMobileTruckAllowDriverToChangeSubDriver, run: task('onChangeDriver', 'sub') },
    { label: 'Bốc xếp', value: s => s.trip.SubDriverName2, shown: s => s.trip.IsMobileTruckAllowDriverToChangeLoadingDriver, run: task('onChangeDriver', 'loading') },
    { label: 'Số xe', value: s => s.trip.VehicleRegNo, shown: s => s.settings.IsMobileDriverChangeVehicle, run: task('onChangeVehicle') },
  ],
  start: [
    { label: 'BẮT ĐẦU', shown: s => !s.trip.HasRunning, run: s => startTrip(s.trip, 'detail', s.leave) },
    { label: 'Có chuyến đang chạy', shown: s => s.trip.HasRunning, enabled: () => false, run: () => {} },
  ],
  steps: [
    // Two steps
    { label: 'VỀ BÃI', shown: all(hasTwoSteps, isReturnStand), done: hasArrived, run: locationProcess('locationcome') },
    {
      label: named('locationcome', 'VÀO'), shown: all(hasTwoSteps, not(isReturnStand)),
      // One button with two jobs. While the stop is planned it records the arrival, unless
      // `DisableInOut` is set; afterwards it can only take the arrival back, so it depends on
      // `mayUndoArrival`. That is why it can be ticked and enabled at once.
      enabled: s => (isPlanned(s) ? !s.stop.DisableInOut : mayUndoArrival(s)), done: hasArrived, run: locationComeAction,
    },
    {
      label: named('locationleave', 'RA'), shown: all(hasTwoSteps, not(isReturnStand)),
      // Only the status `arrived` itself will do: before it there is nothing to leave, and after
      // it the departure must not be recorded again.
      enabled: s => statusOf(s) === stopStatus.arrived && !s.stop.DisableInOut, done: hasLeft, run: locationLeaveAction,
    },
    // Four steps
    {
      // The yard to return to is checked first, so neither the words of a tenant nor those of the
      // trip replace its caption.
      label: s => (isReturnStand(s) ? 'VỀ BÃI' : ownOr('VÀO', 'locationcome', 'ĐẾN')(s)), shown: hasFourSteps,
      // A planned return to the yard is open even if `isKept` holds; any other arrival is held
      // back by it. After the arrival the rule is the same as with two steps.
      enabled: s => (isPlanned(s) ? isReturnStand(s) || !isKept(s) : mayUndoArrival(s)), done: hasArrived, run: locationComeAction,
    },
    {
      label: ownOr('BẮT ĐẦU\nĐÓNG/DỠ HÀNG', 'locationloadingstart', 'VÀO'), shown: hasLoadingSteps, enabled: is(stopStatus.arrived),
      done: isPast(stopStatus.arrived), run: locationProcess('locationloadingstart'),
    },
    {
      label: ownOr('KẾT THÚC\nĐÓNG/DỠ HÀNG', 'locationloadingend', 'RỜI'), shown: hasLoadingSteps, enabled: is(stopStatus.loading),
      done: isPast(stopStatus.loading), run: locationProcess('locationloadingend'),
    },
    {
      label: ownOr('RA', 'locationleave', 'ĐI'), shown: hasLoadingSteps, enabled: s => statusOf(s) === stopStatus.loaded && !isKept(s), done: hasLeft,
      run: locationLeaveAction,
    },
    {
      label: 'RỜI BÃI', shown: s => hasFourSteps(s) && s.stop.TypeOfTOLocationID === stopType.startStand,
      // Takes the place of the last three steps at the first yard. It waits for `arrived`, not for
      // `loaded`, because `hasLoadingSteps` excludes yards and the driver could never get that far
      // there.
      enabled: s => statusOf(s) === stopStatus.arrived && !s.stop.DisableInOut, done: hasLeft, run: locationLeaveAction,
    },
  ],
  place: [
    { label: 'Đổi bãi', icon: 'exchange', shown: s => isStand(s) && s.stop.SortOrder > 1 && isPlanned(s), run: task('changeHub') },
    { label: 'Cập nhật vị trí', icon: 'aim', shown: hasTwoSteps, enabled: mayUpdatePosition, run: task('updateLocation') },
  ],

  // Pick-ups of the tenant `7pk`
  steps7pk: [
    { label: 'Xác nhận vào điểm', shown: all(isScheduled(0), isPlanned), run: locationProcess('locationcome') },
    { label: 'Xác nhận đã nhận hàng', shown: all(isScheduled(0), is(stopStatus.arrived), not(checksSO)), run: locationProcess('locationleave') },
    { label: 'Xác nhận vào điểm', shown: all(isScheduled(1, 0), isPlanned), run: task('scanQRLocation', 'locationcome') },
    { label: 'Xác nhận vào dock', shown: all(isScheduled(1, 0), is(stopStatus.arrived)), run: task('scanQRDockCome') },
    {
      label: 'Xác nhận rời kho', shown: all(isScheduled(1, 1), is(stopStatus.arrived), not(needsCheckSO)),
      run: task('scanQRLocation', 'locationleave'),
    },
  ],
  photos: [
    { label: 'Tải ảnh', icon: 'upgrade', shown: s => !s.trip.IsMobileImageConstraintCamera, run: task('onSelectMultiImageClick') },
    { label: 'Chụp ảnh', icon: 'photograph', run: task('onNavigateMakeImage', true) },
    { label: 'Xem ảnh', icon: 'photo-o', done: s => s.stop.IsPODUploaded, run: task('onNavigateShowImage') },
    { label: 'Chụp QR', icon: 'scan', shown: s => isDelivery(s) && s.trip.IsMobileTruckAllowInputQrCode, run: task('onNavigateMakeQrCodeImage') },
    {
      label: 'Ảnh QR', icon: 'qr', shown: s => isDelivery(s) && s.trip.IsMobileTruckAllowInputQrCode, done: s => s.hasQrCodeImages,
      run: task('onNavigateShowQrCodeImage'),
    },
  ],
  details: [
    {
      label: 'Số KM', value: ({ stop }) => (stop.KMLeave ? grouped(stop.KMLeave) : 'Chưa nhập số KM'),
      // The value falls back to a prompt if `KMLeave` is missing or 0, so a reading of 0 looks
      // like one that has not been entered.
      shown: s => s.trip.IsMobileTruckConstraintKMLeave, run: task('inputKmLeave'),
    },
    {
      label: s => s.stop.PaymentCollectNote ?? '', value: s => grouped(s.stop.PaymentCollected ?? 0),
      // The note is the caption of this row, so without one the row is hidden; the empty string in
      // `label` never reaches the page. A missing amount is shown as 0.
      shown: s => s.trip.IsMobilePaymentCollect && s.stop.PaymentCollectNote, run: task('paymentCollectLocation'),
    },
  ],
  calls7pk: [
    { label: 'Gọi người nhận', icon: 'phone-o', run: task('listCellPhone') },
    { label: 'Gọi Salesman', icon: 'phone-o', shown: showsContacts, run: task('listCellPhoneSalesman') },
  ],
  goods: [
    {
      label: 'In barcode hàng hóa', icon: 'description-o', shown: s => s.trip.IsMobilePrintBarcode && s.stop.IsStock,
      run: task('actionPrintBarcode'),
    },
    { label: 'QUÉT HÀNG HÓA', icon: 'scan', shown: canShowBarcodeButton, run: s => goState('distribution_barcode', { ID: s.stop.ID, masterID: s.trip.ID, isContainer: false }) },
  ],

  // What else can be done at the stop
  actions: [
    {
      label: 'THÔNG BÁO V/C ĐẾN KH', shown: s => s.trip.IsMobileEstimateTimeToCome && isPlanned(s) && isDelivery(s),
      run: task('locationEstimateToCome'),
    },
    { label: 'HỦY NHẬN HÀNG', takesAway: true, shown: s => allows(s, 'CancelPickup') && isBeforeLoading(s), run: task('locationCancelGetByLocationTo') },
    { label: 'NHẬP SỐ KM KẾT THÚC CHUYẾN', shown: all(demandsKM, isLastComplete), done: s => s.trip.KMEnd, run: task('inputKMEnd') },
    { label: 'HÌNH ẢNH ĐIỂM', shown: s => isDelivery(s) && s.trip.IsMobileShowLocationDefaultImage, run: task('viewLocationDefaultImage') },
    {
      label: 'NHẬP SẢN LƯỢNG NHẬN',
      // Pick-ups whose quantities are counted by delivery are left out, and so are pages with
      // grouped orders, where `orderLine` runs the same task for one order.
      shown: s =>
        changesQuantities(s) && isPickUp(s) && !takesStockByDelivery(s) && !s.trip.IsMobileTruckHideInputQuantityTransfer &&
        !s.settings.IsMobileTruckShowOrderGroup,
      done: s => s.stop.IsQuantityChanged, run: task('onNavigateInputQuantityReceive'),
    },
    {
      label: 'NHẬP SẢN LƯỢNG GIAO',
      // The rights for returns replace this button: `InputQuantityReturn` or `ReturnSameOrder` is
      // enough to hide it, since each of them has an entry of its own below.
      shown: s =>
        changesQuantities(s) && isDelivery(s) && !allows(s, 'InputQuantityReturn', 'ReturnSameOrder') &&
        !s.stop.IsMobileTruckHideInputQuantityReceived,
      done: s => s.stop.IsQuantityChanged, run: task('onNavigateInputQuantityDelivery'),
    },
    {
      label: 'HÀNG LẤY VỀ',
      // The comparison by size leaves out pick-ups, which come before deliveries in `stopKind`.
      // With `ReturnOtherOrder` the same task is reached through `THU HỒI KHÁC ĐƠN` instead, or,
      // if both rights are given, returns go through `THU HỒI`.
      shown: s =>
        changesQuantities(s) && s.stop.LocationType >= stopKind.delivery && !isHidden(s, 1) && !s.trip.IsMobileTruckDisableGroupReturn &&
        !allows(s, 'ReturnOtherOrder'),
      run: task('productReturn'),
    },
    {
      label: 'NHẬP SẢN LƯỢNG HÀNG TRẢ VỀ', shown: s => changesQuantities(s) && allows(s, 'InputQuantityReturn') && isAtWork(s),
      run: task('onNavigateInputQuantityReturn'),
    },
    { label: 'NHẬP SẢN LƯỢNG TRẢ VỀ', shown: s => takesBack(s, true, false), run: task('onReturnSameOrder') },
    { label: 'THU HỒI KHÁC ĐƠN', shown: s => takesBack(s, false, true), run: task('productReturn', true) },
    {
      label: 'THU HỒI', shown: s => takesBack(s, true, true),
      run: task('onNavigateInputOrderReturn'),
    },
    { label: 'XÁC NHẬN COD', shown: s => s.trip.IsMobileTruckConfirmCODDelivery && isDelivery(s), done: isAllPaid, run: task('locationConfirmCOD') },
    { label: 'GIAO HÀNG KHÔNG THÀNH CÔNG', takesAway: true, shown: mayCancelOrder, run: task('onProcessCancelDelivery') },
    {
      label: 'HẸN GIAO',
      // An open request hides the button altogether, so a second redelivery cannot be asked for
      // from here while the first is pending.
      shown: s => mayRedeliver(s) && isBeforeLoading(s) && !s.requests.open, run: task('locationRedeliver'),
    },
    {
      label: 'HỦY GIAO HÀNG', takesAway: true, shown: s => !isHidden(s, 2) && allows(s, 'CancelDelivery') && isBeforeLoading(s),
      run: task('onNavigateCancelDelivery'),
    },
    {
      label: 'NHẬP MÃ XÁC NHẬN GIAO HÀNG',
      // Goes away once the code is confirmed. `isPlanned` is needed beside `isOpen` so that the
      // code can be entered before the arrival as well.
      shown: s => s.stop.OTPRun === 1 && s.stop.ConfirmStatusID !== 1 && isDelivery(s) && (isPlanned(s) || isOpen(s.stop)),
      // A pending request disables the button but leaves it visible, unlike `HẸN GIAO`, which
      // disappears.
      enabled: s => !s.stop.HasActiveActionRequestConfirmOTP, run: task('confirmOTPDelivery'),
    },
    {
      label: 'NHẬN HÀNG SAU', shown: s => isPickUp(s) && s.trip.IsMobileTruckAllowRepickup, enabled: not(isPast(stopStatus.arrived)),
      run: task('locationRepickup'),
    },
    { label: 'THÊM ĐIỂM GIAO CỤ THỂ', shown: s => isDelivery(s) && s.stop.IsAllowAddLocation && isPlanned(s), run: task('loadListLocationTo') },
    { label: 'HỦY ĐIỂM GIAO CỤ THỂ', takesAway: true, shown: s => isDelivery(s) && s.stop.IsAllowAddLocation && isPlanned(s), run: task('cancelAddLocationTo') },
    {
      label: 'NHẬP MÃ XÁC NHẬN', shown: s => s.stop.IsMobileTruckConstraintReturnOrderComfirm, enabled: not(isPast(stopStatus.arrived)),
      run: task('locationConfirmCode'),
    },
    { label: 'SCAN BD6/BD13', shown: all(scansBD6, isBeforeLoading), run: task('scanBD6_BD13') },
    { label: 'SCAN BD6/BD13 BỔ SUNG', shown: all(scansBD6, isPast(stopStatus.arrived)), run: task('scanBD6_BD13') },
    { label: 'DANH SÁCH BD6/BD13', shown: all(scansBD6, isPast(stopStatus.arrived)), run: task('listBD6_BD13') },
    { label: 'SCAN BD10', shown: all(scansBD10, isBeforeLoading), run: task('scanBD10') },
    { label: 'SCAN BD10 BỔ SUNG', shown: all(scansBD10, isPast(stopStatus.arrived)), run: task('scanBD10') },
    { label: 'DANH SÁCH BD10', shown: all(scansBD10, isPast(stopStatus.arrived)), run: task('listBD10') },
    { label: 'BỎ QUA', takesAway: true, shown: all(scansBD10, isBeforeLoading), run: task('cancelLocation') },
    { label: 'THAO TÁC LẠI ĐIỂM', shown: all(scansBD10, is(stopStatus.cancelled)), run: task('undoCancelLocation') },
    { label: 'NHẬP SẢN LƯỢNG BỔ SUNG', shown: all(isPostal, isBeforeLoading), run: task('createBD10') },
    {
      label: 'SẢN LƯỢNG ĐA PHƯƠNG THỨC', shown: s => isPostal(s) && (s.trip.TypeOfTransportModeID ?? 0) > 1, run: task('showPopupListBD10MultiMode'),
    },
    { label: dock('VÀO'), shown: s => s.stop.IsShowScanQRCode && isAtWork(s), run: task('scanQRDockLoading') },
    { label: dock('RA'), shown: s => s.stop.IsShowScanQRCodeOUT && isAtWork(s), run: task('scanQROutDockEnd') },
    { label: 'DANH SÁCH ROLL CAGE', shown: all(hasRollCages, not(rollCagesConfirmed)), run: task('showPopupListRollCage', false) },
    { label: 'DANH SÁCH ROLL CAGE ĐÃ GIAO', shown: all(hasRollCages, rollCagesConfirmed), run: task('showPopupListRollCage', false) },
    { label: 'DANH SÁCH ROLL CAGE TRẢ VỀ', shown: s => s.stop.IsAllowRollCageReturn && isAtWork(s), run: task('showPopupListRollCage', true) },
    {
      label: 'XÁC NHẬN PICK HÀNG',
      // A missing status counts as 0 and hides the button, so it appears only once the stop has a
      // status above that.
      shown: s => s.trip.IsMobileTruckConstraintDriverConfirmPick && isPickUp(s) && (s.stop.DriverConfirmPickStatusID ?? 0) > 0,
      // The tick needs a status beyond `handOver.byDriver`; with exactly that status the button is
      // still shown without one.
      done: s => (s.stop.DriverConfirmPickStatusID ?? 0) > handOver.byDriver,
      run: task('showPopupConfirmPickProduct'),
    },
    {
      label: 'XÁC NHẬN GIAO HÀNG', shown: s => s.trip.IsMobileTruckAllowDriverToConfirmCODByLineItem && isDelivery(s) && isAtWork(s),
      run: task('showPopupConfirmDelivery'),
    },
    {
      label: 'KÝ ĐIỆN TỬ', shown: s => s.trip.IsMobileTruckUseEPOD && hasArrived(s) && (!s.tenant.IsKalvorin || isDelivery(s)),
      run: task('showPopupConfirmEPOD'),
    },
    {
      label: 'GỘP ĐƠN', shown: s => s.stop.IsAllowToMergeSameDeliveryLocation && statusOf(s) < stopStatus.loaded,
      run: task('showPopupMergeLocation'),
    },
  ],
  docks: [
    {
      label: 'ĐĂNG KÝ TÀI',
      // The places in `docks` ask only for `hasActions`, so this button can also stand for the
      // tenant `7pk` and where `registersOnly` holds. The user must be an in-house driver and the
      // stop a stock place with docks.
      shown: s => s.settings.IsMobileAllowsDriverViewRegisterLocation && loginService.userInfo.isViewInHouseDriver && s.stop.IsStockHasSettingDock,
      run: task('onRegisterDock'),
    },
    {
      label: 'XEM THÔNG TIN ĐĂNG TÀI',
      shown: s => s.settings.IsMobileAllowsDriverViewRegisterInfor && loginService.userInfo.isMobileDriverDock && isAtWork(s),
      // No stop is passed on: the list opens without reference to the one on the page.
      run: () => goState('distribution_dock_register_list'),
    },
    { label: 'HÀNG TRẢ VỀ TỪ NHÀ PHÂN PHỐI', shown: s => s.trip.IsMobileShowReturnOrder && isDelivery(s), run: task('onShowReturnOrder') },
  ],

  // Beside a goods line
  orderLine: [
    {
      label: 'Nhập SL nhận', shown: s => isPickUp(s) && changesQuantities(s),
      // The order of the line is handed on, so only its quantities are meant; the button among the
      // actions runs the same task without an order. The line is optional for `run`, hence the
      // `?.`. As the task depends on the line, it is prepared and called in one go.
      run: (s, line) => task('onNavigateInputQuantityReceive', (line as DITOGroupProduct | undefined)?.OrderID)(s),
    },
  ],

  // Notes and contacts
  endOdometer: [{ label: 'NHẬP SỐ KM KẾT THÚC CHUYẾN', shown: all(isReturnStand, demandsKM), done: s => s.trip.KMEnd, run: task('inputKMEnd') }],
  driverNote: [{ label: 'Sửa ghi chú', icon: 'edit', shown: not(isStand), run: task('noteDriverLocation') }],
  driverEstimate: [{ label: 'Chọn ngày dự kiến', icon: 'clock-o', enabled: isPlanned, run: task('saveDateComeEstimateDriver') }],
  receiver: [
    {
      label: 'GỌI ĐIỆN', icon: 'phone-o',
      // The contact data of customers hides the button unless contacts of the order are used too:
      // with the first flag alone it is gone, with both or neither it stands. The setting for
      // contacts by order group hides it in any case.
      shown: s =>
        (!s.trip.IsMobileUsingCustomerContactInformation || s.trip.IsMobileUsingContactOrder) && !s.settings.IsMobileTruckShowOrderGroupContact,
      run: task('listCellPhone'),
    },
  ],
  foot: [
    {
      label: 'XEM PHÍ TRẠM', shown: s => hasCosts(s) && !s.trip.IsMobileTruckDisableStation,
      // Station fees belong to the trip, so its ID is passed; the list of requests below gets the
      // ID of the stop.
      run: s => goState('distribution_station', { ID: s.trip.ID }),
    },
    {
      label: 'NHẬP PHÍ PHÁT SINH', shown: s => hasCosts(s) && !s.trip.IsMobileTruckDisableTrouble,
      run: openStopCosts,
    },
    {
      label: 'XEM ĐỀ NGHỊ', shown: s => !s.stop.IsInspectionStand && s.requests.any,
      // Looks at `requests.any`, not at `open`, so requests that are already settled can still be
      // read.
      run: s => goState('distribution_action_request_list_data', { currentLocationID: s.stop.ID }),
    },
    {
      label: hubStatusText, shown: s => s.stop.IsInspectionStand && hasArrived(s), enabled: not(isPast(stopStatus.loading)),
      run: task('updateStandInspection', true),
    },
  ],
  foot7pk: [
    { label: 'Kiểm tra nhận hàng', shown: all(isPickUp, is(stopStatus.arrived), checksSO), run: task('driverCheckSO') },
    { label: 'Xác nhận nhận hàng', shown: all(isPickUp, is(stopStatus.arrived), not(checksSO), isScheduled(0)), run: task('confirmDriverCheckSO') },
    { label: 'Xác nhận nhận hàng', shown: all(isPickUp, needsCheckSO, isScheduled(1, 1)), run: task('confirmDriverCheckSO') },
    { label: 'Vào điểm', shown: all(isDelivery, isPlanned), run: locationProcess('locationcome') },
    { label: 'Xác nhận giao hàng', shown: all(isDelivery, is(stopStatus.arrived), not(checksSO)), enabled: s => !s.lines.length || mayEndOrders(s), run: task('confirmDelivery7pkView1') },
    { label: 'Giao hàng sau', shown: mayPostpone7pk, enabled: mayEndOrders, run: task('locationRedelivery7pkView1') },
    {
      label: 'Hủy giao', takesAway: true, shown: s => mayPostpone7pk(s) && s.trip.IsMobileCancelDelivery, enabled: mayEndOrders, run: task('locationCancelDelivery7pkView1'),
    },
  ],
  back7pk: [{ label: 'Quay lại', run: backToView1 }],
}

/**
 * Joins the condition and the row of each place. The types of `places` and `rows` both demand
 * every `DeliveryPlace`, so a new place that lacks one of them does not compile, and the lookup by
 * key finds a row each time. The casts are needed because `Object.keys` and `Object.fromEntries`
 * lose the names of the keys.
 */
export const controls = Object.fromEntries(
  (Object.keys(places) as DeliveryPlace[]).map(place => [place, { shown: places[place], controls: rows[place] }]),
) as Record<DeliveryPlace, ControlPlace>
