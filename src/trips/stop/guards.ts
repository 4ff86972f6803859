/*
 * Each guard looks at one try of a step and lets it pass ('next'), ends it ('stop') or sends it
 * off at once ('post'). `missing`, `unsettled` and `scanned` build guards from a rule and a task,
 * and let the step pass when the session's profile has no such task. Since 'post' skips whatever a
 * screen lists later, the guards that can answer it belong behind those that must not be missed. A
 * chosen stand travels on in `run.stand`, which `postStep` reads.
 */
import { stopKind, stopStatus, type DITOLocation } from '@/records/distribution'
import { apiService } from '@/services/api/api.service'
import { dialogService } from '@/services/dialogs/dialog.service'
import { markup, type Text } from '@/services/dialogs/layers'
import { act, hasPosition, heldPosition, warningNotGPS } from '../actions'
import { checkIsMobileConstraintKM } from '../rules'
import { chooseStand } from '../stands'
import { goesTo } from './stop-goods'
import { isOpen } from './stop-status'
import { shouldShowStandSelection, tripEnd } from './end-of-trip'
import { confirmsCOD, isDelivery, isLastComplete, isLastLocationIncomplete, isPickUp, isReturnStand } from './stop-facts'
import type { Guard, StepRun, StopTask, Verdict } from './stop-session'
import type { AtStop } from './stop-session'

/**
 * What stands between a tap on a step and its post, one rule each. Stop screens list the guards that they have, in
 * their own order.
 */

type Rule = (session: AtStop) => unknown

const title = 'Thông báo'

async function refuse(message: Text): Promise<Verdict> {
  await dialogService.tell(message)
  return 'stop'
}

/** Hands over to the task that is missing; the driver takes the step again when it is done. */
function missing(isMissing: Rule, task: Exclude<StopTask, 'openPopupScanSeal'>, message?: string | ((session: AtStop) => string | undefined)): Guard {
  return async ({ session }) => {
    const open = session.profile.tasks[task]
    // A screen without the task could not settle the matter, so the step is not held up there,
    // whatever the rule says.
    if (!open || !isMissing(session)) return 'next'
    const text = typeof message === 'function' ? message(session) : message
    if (text) await dialogService.tell(text)
    else dialogService.closeAllPopup()
    // Not awaited: this try of the step is over, and finishing the task does not resume it.
    void open(session)
    return 'stop'
  }
}

/** A delivery comes after the pick-ups that feed it. */
function feedingPickUpIsOpen({ trip, stop, tenant }: AtStop): boolean {
  if (tenant.IsOraxel) return false
  const places = trip.ListGroupProduct.filter(goesTo(stop)).map(line => line.CATLocationFromID)
  // A pick-up counts as waiting until it has a leave date, so one where the driver has arrived but
  // not left still blocks the delivery. A cancelled one does not.
  const isWaiting = ({ DITOLocationStatusID, DateLeave }: DITOLocation) => DITOLocationStatusID !== stopStatus.cancelled && !DateLeave
  // For a delivery with SortOrder 3, a pick-up at 2 can feed it and one at 4 can't. Outward and
  // return stops are kept apart, and the double negation makes a missing IsReturn equal to false.
  const feeds = ({ LocationType, LocationID, SortOrder, IsReturn }: DITOLocation) =>
    LocationType === stopKind.pickUp && places.includes(LocationID) && SortOrder < stop.SortOrder && !!IsReturn === !!stop.IsReturn
  return trip.ListLocation.some(other => feeds(other) && isWaiting(other))
}

export const pickUpsDone: Guard = async ({ session }) => {
  if (!isDelivery(session) || !feedingPickUpIsOpen(session)) return 'next'
  await refuse('Vui lòng thao tác vào và ra điểm lấy hàng của điểm giao này.')
  // Comes after the awaited message, so the driver has read why before the screen goes.
  session.leave()
  return 'stop'
}

export const positionHeld: Guard = ({ session }) => (hasPosition(session.trip) ? 'next' : 'stop')

/**
 * The search takes in the stop itself, so this suits a step taken while the stop is not open yet,
 * such as an arrival.
 */
export const noOtherOpen: Guard = ({ session }) =>
  session.trip.ListLocation.some(isOpen) ? refuse('Vui lòng hoàn tất điểm đã tới trước đó.') : 'next'

/** Metres between phone and stop; none, and the driver is told, without a position. */
function distanceTo({ Lat, Lng }: DITOLocation): number | undefined {
  const metres = apiService.checkDistance(Lat, Lng)
  // -1 stands for no distance. Passed on as a number it would satisfy `metres <= limit` in
  // `nearEnough` and let the arrival through.
  if (metres !== -1) return metres
  warningNotGPS()
}

/** Says how far the phone is from the stop, and where. */
function refuseAt(metres: number, text: string): Promise<Verdict> {
  const { Lat, Lng } = heldPosition()
  return refuse(`${text}\nKhoảng cách: ${metres.toFixed(2)} m\nTọa độ: ${Lat} - ${Lng}`)
}

export const nearEnough: Guard = ({ session }) => {
  const { trip, stop } = session
  const checked = isPickUp(session)
    ? trip.IsMobileTruckConstraintGPSMobileOnComingStock
    : isDelivery(session) && trip.IsMobileTruckConstraintGPSMobileOnComingDelivery
  // Stops that are neither pick-up nor delivery are not measured. A stop's own exemption counts
  // for arrivals; `farEnough` does not read it.
  if (!checked || stop.IsSkipGPSComeConstraint) return 'next'
  const metres = distanceTo(stop)
  if (metres === undefined) return 'stop'
  // The stop's radius is in metres and wins when above zero. Otherwise the trip's kilometres are
  // converted: a GPSTruckKMCome of 0.5 allows 500 m. With neither set the limit is 0.
  const limit = (stop.Radius ?? 0) > 0 ? stop.Radius! : (trip.GPSTruckKMCome ?? 0) * 1000
  return metres <= limit ? 'next' : refuseAt(metres, 'Không thể thao tác vào điểm vì GPS điện thoại không nằm trong bán kính vào điểm.')
}

export const farEnough: Guard = ({ session }) => {
  const { trip, stop } = session
  const checked = isPickUp(session)
    ? trip.IsMobileTruckConstraintGPSMobileOnLeavingStock
    : isDelivery(session) && trip.IsMobileTruckConstraintGPSMobileOnLeavingDelivery
  if (!checked) return 'next'
  const metres = distanceTo(stop)
  if (metres === undefined) return 'stop'
  // The stop's radius plays no part in leaving. A GPSTruckKMOut of 0.2 asks for at least 200 m;
  // unset, the limit is 0 and every measured distance will do, though a missing position still
  // stops the step.
  const limit = (trip.GPSTruckKMOut ?? 0) * 1000
  return metres >= limit ? 'next' : refuseAt(metres, 'Không thể thao tác ra điểm vì GPS điện thoại không nằm ngoài bán kính ra điểm.')
}

/** Goods that a barcode has not yet confirmed, at a stock place or at a delivery. */
function hasUnscannedLines({ trip, stop, lines }: AtStop): boolean {
  if (!trip.IsMobileTruckUsingBarcode) return false
  // IsStock, not the kind of stop, decides which switch and which of a line's two barcode statuses
  // count.
  return stop.IsStock
    ? !!trip.IsMobileTruckScanBarcodeBeforeLeaveLocationStock && lines.some(line => line.ConstraintBarCodeStatusID === 1)
    : !!trip.IsMobileTruckScanBarcodeBeforeLeaveLocationDelivery && lines.some(line => line.ConstraintBarCodeDeliveryStatusID === 1)
}

export const goodsScanned = missing(hasUnscannedLines, 'quickGoods')

/**
 * The code that was typed in is looked up in the API service by the stop's ID, not on the stop. A
 * stop without a ConfirmCode has nothing to compare and passes.
 */
export const codeEntered = missing(
  ({ stop }) => stop.IsMobileTruckConstraintReturnOrderComfirm && stop.ConfirmCode && !apiService.getConfirmCode(stop.ID),
  'locationConfirmCode',
  'Vui lòng nhập mã xác nhận trước khi rời điểm.',
)

/**
 * A reading of 0 counts as not entered, just like a missing one.
 */
export const legOdometer = missing(
  ({ trip, stop }) => trip.IsMobileTruckConstraintKMLeave && !((stop.KMLeave ?? 0) > 0),
  'inputKmLeave',
  'Vui lòng nhập số KM tại mỗi chặng trước khi rời điểm.',
)

/** Only the stand that the trip returns to asks for the reading on arrival. */
export const standOdometer: Guard = run => (isReturnStand(run.session) ? legOdometer(run) : 'next')

const endOdometer = missing(
  ({ trip, settings }) => checkIsMobileConstraintKM(trip, settings) && !((trip.KMEnd ?? 0) > 0),
  'inputKMEnd',
  'Vui lòng nhập số KM kết thúc trước khi kết thúc chuyến.',
)
const rentalShift = missing(({ trip }) => trip.IsRental, 'onReCordWorkingTime', 'Vui lòng ghi nhận ca làm việc trước khi kết thúc chuyến.')

/** What has to be settled before a trip can end. */
const tripSettled: Guard = async run => {
  const verdict = await endOdometer(run)
  // The shift is looked at once the odometer has passed, so one tap never opens both tasks.
  return verdict === 'next' ? rentalShift(run) : verdict
}

/**
 * Trips whose end is 'asks' are settled in `endPointChosen` instead, because only the driver's
 * answer tells whether they end here.
 */
export const settledAtLastStop: Guard = run =>
  tripEnd(run.session.trip) === 'lastStop' && isLastComplete(run.session) ? tripSettled(run) : 'next'
export const settledAtStand: Guard = run => (isReturnStand(run.session) ? tripSettled(run) : 'next')

export const freightPaid = missing(
  ({ trip, stop }) => stop.IsMobileTruckConstraintDirectPayment && !trip.IsMobileTruckConfirmCODDeliveryPerOrder,
  'locationConfirmDirectPayment',
  'Vui lòng xác nhận thu tiền trước khi rời điểm.',
)

export const salesOrdersChecked = missing(
  session => isPickUp(session) && session.stop.IsMobileTruckConstraintDriverCheckSO,
  'driverCheckSO',
  'Vui lòng nhập mã xác nhận trước khi rời điểm.',
)

export const codConfirmed = missing(
  session => {
    const { trip, stop, leavesByItself } = session
    const asked = isDelivery(session) && stop.RedeliveryStatusID !== -1 && confirmsCOD(session) && !stop.IsLocationHub && !stop.IsLocationDCReturn
    // Cash confirmed per order is left to the server: `postStep` opens the COD task when it
    // answers with that error. `leavesByItself` holds the ID of a stop that may go without the
    // question, and `postStep` clears it once a reply has come.
    return asked && !trip.IsMobileTruckConfirmCODDeliveryPerOrder && leavesByItself !== stop.ID
  },
  'locationConfirmCOD',
  ({ tenant }) => (tenant.Is7pk ? undefined : 'Vui lòng xác nhận COD trước khi rời điểm.'),
)

/**
 * Has no message, so `missing` closes the open popups and goes straight to the task.
 */
export const photographed = missing(
  session => isDelivery(session) && session.trip.IsMobilePODLocationLeave && !session.stop.IsPODUploaded,
  'onNavigateMakeImage',
)

/** What a button of the stop is for, and not a guard's to open: the driver only learns that it comes first. */
const unsettled = (isMissing: Rule, task: StopTask, message: string): Guard => ({ session }) => {
  // The task is not called. Its presence only shows that this screen has the means to settle the
  // matter.
  if (!session.profile.tasks[task] || !isMissing(session)) return 'next'
  dialogService.closeAllPopup()
  return refuse(message)
}

/**
 * A cage without a status counts as 0 and blocks: 21 holds the driver back, 22 lets him go. A stop
 * without a list of cages passes.
 */
export const rollCagesHandedOver = unsettled(
  session => isDelivery(session) && session.stop.ListRollCage?.some(({ StatusID = 0 }) => StatusID < 22),
  'showPopupListRollCage',
  'Chưa bàn giao đủ Roll cage không được phép rời điểm.',
)

export const inspected = missing(
  ({ trip, stop }) => trip.IsMobileInspectionCheck && stop.IsInspectionStand && !stop.HubStatusID,
  'updateStandInspection',
)

/**
 * A missing status becomes 0, which is not in the list, so it passes.
 */
export const picksReleased = unsettled(
  session => isPickUp(session) && session.trip.IsMobileTruckConstraintDriverConfirmPick && [1, 2].includes(session.stop.DriverConfirmPickStatusID ?? 0),
  'showPopupConfirmPickProduct',
  'Kho chưa thực hiện xác nhận xuất hàng, không thể rời điểm.',
)

/** At the last stop of some trips the driver says whether they end there or at a stand. */
export const endPointChosen: Guard = async run => {
  const { trip } = run.session
  if (tripEnd(trip) !== 'asks' || !isLastLocationIncomplete(trip.ListLocation)) return 'next'
  const choice = await dialogService.popup({
    title,
    body: 'Xác nhận điểm cuối',
    closeMark: true,
    buttons: [
      { text: 'Về bãi', onTap: () => 'stand' },
      { text: 'Hoàn thành chuyến', main: true, onTap: () => 'complete' },
    ],
  }).closed
  // The trip goes on to the stand, so odometer and shift are not asked for here; `settledAtStand`
  // does that there.
  if (choice === 'stand') return takeStand(run)
  // Closing the popup by its mark gives neither answer and ends the try.
  if (choice !== 'complete') return 'stop'
  // The driver has just confirmed the end, so a settled trip is posted without further questions.
  // Any other verdict means that a task has been opened.
  return (await tripSettled(run)) === 'next' ? 'post' : 'stop'
}

export const standChosen: Guard = run => (shouldShowStandSelection(run.session, run.step) ? takeStand(run) : 'next')

async function takeStand(run: StepRun): Promise<Verdict> {
  const none = { text: 'Vui lòng chọn ít nhất một bãi xe', as: 'question' as const, closes: true }
  // `postStep` sends this stand's LocationID as StandID, and 0 when there is none, so a try
  // without a choice has to stop here.
  run.stand = await chooseStand(run.session.trip.VehicleID, { single: 'take', close: 'Đóng', none })
  return run.stand ? 'post' : 'stop'
}

/** Postal trips: bags for this place that nobody has scanned, by their kinds. */
function unscannedBags({ trip, stop }: AtStop): string[] {
  const bags = (trip.ListBD10 ?? []).filter(bag => bag.LocationToCode === stop.LocationCode && bag.StatusID === 1)
  // Each name appears once at most: three bags without a PackageType and one with it give ['BD10',
  // 'BD6/BD13'].
  return [...(bags.some(bag => !bag.PackageType) ? ['BD10'] : []), ...(bags.some(bag => bag.PackageType) ? ['BD6/BD13'] : [])]
}

export const bagsScanned: Guard = async ({ session }) => {
  if (!session.tenant.IsOraxel || !isDelivery(session)) return 'next'
  // The trip's own list is checked first. If it shows gaps, the driver's answer decides and the
  // server is not asked.
  const kinds = session.trip.IsMobileWarningScanMissing ? unscannedBags(session) : []
  if (kinds.length) {
    const message = `Scan thiếu mã [${kinds.join(', ')}] , Vui lòng kiểm tra và tiếp tục scan nếu cần.`
    return leavesAllTheSame(message, 'Tiếp tục quét', 'Ra điểm')
  }
  if (!session.trip.IsMobileWarningScanMissingBD10LeaveLocationDelivery) return 'next'
  const reply = await act(session.trip, 'checkScanBD10', {}, { stop: session.stop })
  // Without a reply nobody knows whether bags are missing, so the step does not go out.
  if (!reply) return 'stop'
  if (reply.OutputString1) return leavesAllTheSame(markup(reply.OutputString1), 'Quay lại', 'Rời điểm')
  // Asked even when the server finds nothing missing, so once the server has been asked this guard
  // ends in 'post' or 'stop', never in 'next'.
  return (await dialogService.confirm({ title, message: 'Xác nhận rời điểm?' })) ? 'post' : 'stop'
}

const leavesAllTheSame = async (message: Text, cancelText: string, okText: string): Promise<Verdict> =>
  (await dialogService.confirm({ title, message, cancelText, okText })) ? 'post' : 'stop'

/** A scan in the place of the question: the step goes out as soon as it is accepted. */
const scanned = (isAsked: Rule, task: 'openPopupScanSeal' | 'scanQRCodeCome'): Guard => async ({ session, step }) => {
  const scan = session.profile.tasks[task]
  if (!scan || !isAsked(session)) return 'next'
  return (await scan(session, step)) ? 'post' : 'stop'
}

export const sealMatched = scanned(({ stop }) => stop.IsConstraintSealCome, 'openPopupScanSeal')
export const qrMatched = scanned(({ stop }) => stop.IsQRCodeComeConstraint, 'scanQRCodeCome')
/**
 * Shares its task with `sealMatched`; the step handed over by `scanned` lets that task tell a
 * departure from an arrival.
 */
export const nextSealRecorded = scanned(({ stop }) => stop.IsConstraintSealLeave, 'openPopupScanSeal')
