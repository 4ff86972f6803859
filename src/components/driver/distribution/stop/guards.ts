/*
 * Holds the checks that run before a step of a stop is posted. A guard looks at the session and
 * answers 'next' to pass on to the following check, 'post' to go ahead at once, or 'stop'. Many
 * are built by the guard kit from a condition, the task that settles it and a text. Where the same
 * check exists in a looser and a stricter form, a small factory here makes both. Conditions that
 * others can change meanwhile, such as the warehouse or the post office, are looked at afresh
 * before the driver is held back.
 */
import {
  cageStatus,
  redelivery,
  stopKind,
  stopStatus,
  type DITOLocation,
  type DITOMaster,
} from '@/records/distribution'
import type { DITOGroupProduct } from '@/records/goods-lines'
import { bagStatus } from '@/records/postal'
import { handOver } from '@/records/warehouse'
import { apiService } from '@/services/api/api.service'
import { dialogService } from '@/services/dialogs/dialog.service'
import { markup, type Text } from '@/services/dialogs/layers'
import { act } from '@/trips/actions'
import { checkIsMobileConstraintKM } from '@/trips/rules'
import { tripNow } from '@/trips/trip-record'
import { goesTo } from '@/trips/stop/stop-goods'
import { isOpen } from '@/trips/stop/stop-status'
import type { Rule } from '../../trip/stop/controls'
import { atDistance, endPoint, missing, pickUpsFirst, refuseStep, toStand, unsettled } from '../../trip/stop/guard-kit'
import {
  confirmsCOD,
  isDelivery,
  isLastComplete,
  isLastLocationIncomplete,
  isPickUp,
  isReturnStand,
  owesPhotos,
  unscannedLines,
  unsettledLines,
} from '../../trip/stop/stop-facts'
import { stillHolds } from '../../trip/stop/stop-now'
import type { AtStop, Guard, Verdict } from '../../trip/stop/stop-session'
import { shouldShowStandSelection, tripEnd } from './end-of-trip'

/**
 * The rules between a tap on a step of a delivery stop and its post. Stop screens list their guards, in their own
 * order.
 */

const title = 'Thông báo'

/** Whether a pick-up of these goods has not been left yet. `feeds` says which pick-ups count. */
function isOpenPickUp(
  { trip, stop }: AtStop,
  lines: DITOGroupProduct[],
  feeds: (pickUp: DITOLocation) => boolean,
): boolean {
  // Only a delivery depends on earlier pick-ups; other kinds of stops never wait here.
  if (stop.LocationType !== stopKind.delivery) return false
  const places = lines.map(line => line.CATLocationFromID)
  // The leave date decides, not the progress of loading: a pick-up that is loaded but not left
  // still blocks. A cancelled one does not.
  const isWaiting = ({ DITOLocationStatusID, DateLeave }: DITOLocation) =>
    DITOLocationStatusID !== stopStatus.cancelled && !DateLeave
  return trip.ListLocation.some(
    other =>
      other.LocationType === stopKind.pickUp && places.includes(other.LocationID) && feeds(other) && isWaiting(other),
  )
}

export const pickUpsDone = pickUpsFirst(session => {
  const { trip, stop, tenant } = session
  // A delivery with SortOrder 3 waits for a pick-up at 2, but not for one at 4. The double
  // negation makes a missing IsReturn equal to false, so outward and return legs are kept apart
  // even where the field is absent.
  const feeds = ({ SortOrder, IsReturn }: DITOLocation) => SortOrder < stop.SortOrder && !!IsReturn === !!stop.IsReturn
  return !tenant.IsOraxel && isOpenPickUp(session, trip.ListGroupProduct.filter(goesTo(stop)), feeds)
})

/** The stricter rule: all pick-ups of the trip count, for all goods that go to this place. */
export const allPickUpsDone = pickUpsFirst(session => {
  const { trip, stop } = session
  return isOpenPickUp(
    session,
    trip.ListGroupProduct.filter(line => line.CATLocationToID === stop.LocationID),
    () => true,
  )
})

/**
 * The current stop is not left out of the search, so this fits only steps that are taken while
 * that stop is not open itself.
 */
export const noOtherOpen: Guard = ({ session }) =>
  session.trip.ListLocation.some(isOpen) ? refuseStep('Vui lòng hoàn tất điểm đã tới trước đó.') : 'next'

/**
 * A Radius above 0 on the stop is the limit in metres. Otherwise the trip's kilometres are
 * converted: GPSTruckKMCome 0.5 allows 500 m. With neither, the limit is 0 m. Pick-ups and
 * deliveries have a flag each, and a single stop can be exempted.
 */
export const nearEnough = atDistance({
  checked: ({ trip, stop }) =>
    !stop.IsSkipGPSComeConstraint &&
    ((stop.LocationType === stopKind.pickUp && trip.IsMobileTruckConstraintGPSMobileOnComingStock) ||
      (stop.LocationType === stopKind.delivery && trip.IsMobileTruckConstraintGPSMobileOnComingDelivery)),
  fits: (metres, { trip, stop }) =>
    metres <= ((stop.Radius ?? 0) > 0 ? stop.Radius! : (trip.GPSTruckKMCome ?? 0) * 1000),
  text: 'Không thể thao tác vào điểm vì GPS điện thoại không nằm trong bán kính vào điểm.',
})

/**
 * The reverse of `nearEnough`: GPSTruckKMOut 0.2 asks for at least 200 m, and without a value any
 * distance will do. The stop's own Radius and its exemption play no part here.
 */
export const farEnough = atDistance({
  checked: ({ trip, stop }) =>
    (stop.LocationType === stopKind.pickUp && trip.IsMobileTruckConstraintGPSMobileOnLeavingStock) ||
    (stop.LocationType === stopKind.delivery && trip.IsMobileTruckConstraintGPSMobileOnLeavingDelivery),
  fits: (metres, { trip }) => metres >= (trip.GPSTruckKMOut ?? 0) * 1000,
  text: 'Không thể thao tác ra điểm vì GPS điện thoại không nằm ngoài bán kính ra điểm.',
})

/**
 * Two flags must be set: the general one for barcodes and the one for this kind of stop, which
 * IsStock selects.
 */
function hasUnscannedLines(session: AtStop): boolean {
  const { trip, stop } = session
  const isAsked = stop.IsStock
    ? trip.IsMobileTruckScanBarcodeBeforeLeaveLocationStock
    : trip.IsMobileTruckScanBarcodeBeforeLeaveLocationDelivery
  return !!trip.IsMobileTruckUsingBarcode && !!isAsked && unscannedLines(session).length > 0
}

export const goodsScanned = missing(hasUnscannedLines, 'quickGoods')
/**
 * Needs only the general barcode flag. The condition is a count, and a count of 0 lets the step
 * pass.
 */
export const goodsSettled = missing(
  session => session.trip.IsMobileTruckUsingBarcode && unsettledLines(session).length,
  'quickGoods',
)

/**
 * Applies only to stops that have both the flag and a ConfirmCode. It is settled once `apiService`
 * holds a code under the stop's ID.
 */
export const codeEntered = missing(
  ({ stop }) =>
    stop.IsMobileTruckConstraintReturnOrderComfirm && stop.ConfirmCode && !apiService.getConfirmCode(stop.ID),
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
const rentalShift = missing(
  ({ trip }) => trip.IsRental,
  'onReCordWorkingTime',
  'Vui lòng ghi nhận ca làm việc trước khi kết thúc chuyến.',
)

/** Conditions for the end of a trip. */
export const tripSettled: Guard = async run => {
  // The odometer comes first, and the shift is asked for only when it answers 'next'. Any other
  // verdict is handed back as it is, so the driver never faces both tasks at once.
  const verdict = await endOdometer(run)
  return verdict === 'next' ? rentalShift(run) : verdict
}

/**
 * A trip that ends at its last stop is settled there, once `isLastComplete` holds. One that
 * returns to a stand is settled by the guard below. Elsewhere both let the step pass.
 */
export const settledAtLastStop: Guard = run =>
  tripEnd(run.session.trip) === 'lastStop' && isLastComplete(run.session) ? tripSettled(run) : 'next'
export const settledAtStand: Guard = run => (isReturnStand(run.session) ? tripSettled(run) : 'next')

/** Where money is confirmed order by order, the departure does not ask for it. */
const isPaidAtOnce: Rule = ({ trip }) => !trip.IsMobileTruckConfirmCODDeliveryPerOrder

/**
 * Asks only if the stop has the flag and at least one payment; an empty list passes. `isAsked`
 * adds the condition in which the two variants differ.
 */
const freight = (isAsked: Rule) =>
  missing(
    session =>
      session.stop.IsMobileTruckConstraintDirectPayment && session.stop.ListPaymentDirect?.length && isAsked(session),
    'locationConfirmDirectPayment',
    'Vui lòng xác nhận thu tiền trước khi rời điểm.',
  )
export const freightPaid = freight(isPaidAtOnce)
export const allFreightPaid = freight(() => true)

export const salesOrdersChecked = missing(
  session => isPickUp(session) && session.stop.IsMobileTruckConstraintDriverCheckSO,
  'driverCheckSO',
  'Vui lòng nhập mã xác nhận trước khi rời điểm.',
)

const cash = (isAsked: Rule) =>
  missing(
    session => {
      // Goods that go back to stock, hubs and DC returns are exempt from the cash check.
      // `leavesByItself` is compared with the stop's ID, so that exemption covers this one stop
      // and not the rest of the trip.
      const { stop, leavesByItself } = session
      const asked =
        isDelivery(session) &&
        stop.RedeliveryStatusID !== redelivery.toStock &&
        confirmsCOD(session) &&
        !stop.IsLocationHub &&
        !stop.IsLocationDCReturn
      return asked && isAsked(session) && leavesByItself !== stop.ID
    },
    'locationConfirmCOD',
    ({ tenant }) => (tenant.Is7pk ? undefined : 'Vui lòng xác nhận COD trước khi rời điểm.'),
  )
/**
 * The two differ on trips with IsMobileTruckConfirmCODDeliveryPerOrder: there this one passes,
 * while `allCODConfirmed` still asks.
 */
export const codConfirmed = cash(isPaidAtOnce)
export const allCODConfirmed = cash(() => true)

export const photographed = missing(owesPhotos, 'onNavigateMakeImage')

/**
 * One cage below the handed-over status is enough to hold the stop. A cage without a status counts
 * as 0, and a stop without cages passes.
 */
export const rollCagesHandedOver = unsettled(
  session =>
    isDelivery(session) && session.stop.ListRollCage?.some(({ StatusID = 0 }) => StatusID < cageStatus.handedOver),
  'showPopupListRollCage',
  'Chưa bàn giao đủ Roll cage không được phép rời điểm.',
)

/**
 * Asks at an inspection stand as long as it has no HubStatusID, provided that the trip wants
 * inspections.
 */
export const inspected = missing(
  ({ trip, stop }) => trip.IsMobileInspectionCheck && stop.IsInspectionStand && !stop.HubStatusID,
  'updateStandInspection',
)

/**
 * Waits while the status is above 0 and not beyond `handOver.byDriver`. A missing status counts as
 * 0, so a pick-up for which no hand-over was started does not wait.
 */
const awaitsRelease: Rule = session =>
  isPickUp(session) &&
  session.trip.IsMobileTruckConstraintDriverConfirmPick &&
  (session.stop.DriverConfirmPickStatusID ?? 0) > 0 &&
  session.stop.DriverConfirmPickStatusID! <= handOver.byDriver
const released = unsettled(
  awaitsRelease,
  'showPopupConfirmPickProduct',
  'Kho chưa thực hiện xác nhận xuất hàng, không thể rời điểm.',
)
/**
 * The condition is passed as a function so that it can be evaluated again: the warehouse may have
 * confirmed since the screen was loaded. The refusal runs only if it still holds.
 */
export const picksReleased: Guard = async run =>
  (await stillHolds(() => awaitsRelease(run.session))) ? released(run) : 'next'

const takeStand = toStand()

/**
 * Covers trips for which `tripEnd` answers 'asks'. `tripSettled` is passed along, so ending the
 * trip here meets the same conditions as ending it at the last stop or at a stand.
 */
export const endPointChosen = endPoint({
  asked: ({ trip }) => tripEnd(trip) === 'asks' && isLastLocationIncomplete(trip.ListLocation),
  beforeEnd: tripSettled,
  stand: takeStand,
})

export const standChosen: Guard = run => (shouldShowStandSelection(run.session, run.step) ? takeStand(run) : 'next')

/** Postal trips: the kinds of bags for this place that nobody has scanned. */
function unscannedBags(trip: DITOMaster, stop: DITOLocation): string[] {
  // Only bags for this place that are still on board count. Three without a PackageType and one
  // with it give two entries, one for each kind, not four.
  const bags = (trip.ListBD10 ?? []).filter(
    bag => bag.LocationToCode === stop.LocationCode && bag.StatusID === bagStatus.onBoard,
  )
  return [
    ...(bags.some(bag => !bag.PackageType) ? ['BD10'] : []),
    ...(bags.some(bag => bag.PackageType) ? ['BD6/BD13'] : []),
  ]
}

export const bagsScanned: Guard = async ({ session }) => {
  // Bags are carried by this tenant's trips only, and checked only where they are delivered.
  if (!session.tenant.IsOraxel || !isDelivery(session)) return 'next'
  const { trip, stop } = session
  // The trip in memory is tried first, so the newer one is fetched only if something seems to be
  // missing.
  if (trip.IsMobileWarningScanMissing && unscannedBags(trip, stop).length) {
    // The staff of the post office scans too: what was missing may be there by now.
    const now = await tripNow(trip)
    // Without a current record nothing can be said about the bags, so the step does not go on.
    if (!now) return 'stop'
    const kinds = unscannedBags(now, stop).join(', ')
    const message = `Scan thiếu mã [${kinds}] , Vui lòng kiểm tra và tiếp tục scan nếu cần.`
    // If nothing is missing any more, the text is empty and the server's own check follows. If the
    // driver chooses to leave anyway, that check is skipped.
    if (kinds) return leavesAllTheSame(message, 'Tiếp tục quét', 'Ra điểm')
  }
  if (!trip.IsMobileWarningScanMissingBD10LeaveLocationDelivery) return 'next'
  const reply = await act(trip, 'checkScanBD10', {}, { stop })
  if (!reply) return 'stop'
  // A text from the server is shown as its warning. Without one the driver still confirms the
  // departure. Agreeing gives 'post' and not 'next', so guards listed after this one no longer
  // run.
  if (reply.OutputString1) return leavesAllTheSame(markup(reply.OutputString1), 'Quay lại', 'Rời điểm')
  return (await dialogService.confirm({ title, message: 'Xác nhận rời điểm?' })) ? 'post' : 'stop'
}

const leavesAllTheSame = async (message: Text, cancelText: string, okText: string): Promise<Verdict> =>
  (await dialogService.confirm({ title, message, cancelText, okText })) ? 'post' : 'stop'

/** Some stops want a scan instead of a confirmation. The step is posted as soon as the scan is accepted. */
const scanned =
  (isAsked: Rule, task: 'openPopupScanSeal' | 'scanQRCodeCome'): Guard =>
  async ({ session, step }) => {
    // A profile without this task has no scan to offer and passes, even if the stop asks for one.
    const scan = session.profile.tasks[task]
    if (!scan || !isAsked(session)) return 'next'
    return (await scan(session, step)) ? 'post' : 'stop'
  }

export const sealMatched = scanned(({ stop }) => stop.IsConstraintSealCome, 'openPopupScanSeal')
export const qrMatched = scanned(({ stop }) => stop.IsQRCodeComeConstraint, 'scanQRCodeCome')
/**
 * Shares its task with `sealMatched` but looks at the flag for leaving. The scan is handed the
 * step, which differs between arrival and departure.
 */
export const nextSealRecorded = scanned(({ stop }) => stop.IsConstraintSealLeave, 'openPopupScanSeal')
