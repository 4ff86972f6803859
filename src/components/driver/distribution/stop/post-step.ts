import type { DITOGroupProduct } from '@/records/goods-lines'
import { apiService } from '@/services/api/api.service'
import { dialogService } from '@/services/dialogs/dialog.service'
import { markup } from '@/services/dialogs/layers'
import { act, reportMissingPosition } from '@/trips/actions'
import { stepTaken } from '@/trips/made'
import { isComplete, loadTrip } from '@/trips/trip-record'
import { isFinished } from '@/trips/stop/stop-status'
import { finishTrip, letGoOf } from '../../trip/running-trip'
import { isLastLocationIncomplete } from '../../trip/stop/stop-facts'
import { ifAsSeen, tellGoods } from '../../trip/stop/stop-now'
import { refusedStep } from '../../trip/stop/take-step'
import type { AtStop, StepRun, StopStep } from '../../trip/stop/stop-session'
import { warnOfTiming } from './postal-timing'

/** The server's code for a departure before the cash has been confirmed order by order. */
const codPerOrder = 'ErrorConfirmCODDeliveryPerOrder'

/**
 * Sends a step of a delivery stop to the server, and goes on from there. True: the step has been taken. With `isBare` the
 * post says nothing of the goods' confirmation, nor how the phone sees the trip.
 */
export async function postStep(
  { step, session, seen, stand, fields, isQuick }: StepRun,
  { isBare = false } = {},
): Promise<boolean> {
  const { trip, stop } = session
  if (!isQuick && !apiService.getGPS())
    reportMissingPosition(trip, `DITOMaster: ${trip.Code}, Location: ${stop.LocationName}`)
  const action = {
    ...(!isQuick && !isBare && { IsConfirmStockProductRequired: stop.IsConfirmStockProductRequired }),
    ...(!isQuick && { StandID: stand?.LocationID ?? 0, TypeOfStandID: 2 }),
    ...(step === 'locationcome' && !isBare && { DataLogCheckBug: snapshot(session) }),
    ...fields,
  }
  const body = ifAsSeen(seen, stateFor(step), now => {
    const { trip, stop, lines } = now
    const added = newGoods(seen, lines)
    if (added.length) {
      // He is told once, even if the page is read again only after his next tap. Then he decides when to leave.
      Object.assign(session, { trip, stop, lines, leavesByItself: undefined })
      tellGoods(added, () => 'Mới thêm')
    }
    // The office may have closed the other stops meanwhile: then this was the last one.
    return Object.assign(seen, now) && action
  })
  const accepted = () => step === 'locationleave' && noteDeparture(seen)
  const refusal = refusedStep(session, 'ok')
  const how = { stop, refusal, codes: [codPerOrder], accepted, once: {} }
  const reply = await act(trip, step, body, how)
  if (!reply) return false
  session.leavesByItself = undefined
  if (reply.ErrorCode === codPerOrder) {
    await dialogService.tell(markup(reply.Error || 'Vui lòng xác nhận COD trước khi rời điểm.'))
    void session.profile.tasks.locationConfirmCOD?.(session)
    return false
  }
  if (session.tenant.IsOraxel) warnOfTiming(trip.ListLocation, stop, step)
  if (step !== 'locationleave') await session.reload()
  return true
}

/** What a step depends on: the office may have cancelled the stop. */
const stateFor =
  (step: StopStep) =>
  ({ trip, stop }: AtStop) => [trip.StatusOfDITOMasterID, isFinished(stop), stepTaken(stop, step)(trip)]

/** Goods that the office has added, and that the driver has not seen yet. What he takes back himself is no news. */
function newGoods(seen: AtStop, lines: DITOGroupProduct[]): DITOGroupProduct[] {
  const known = new Set(seen.lines.map(({ ID }) => ID))
  return lines.filter(({ ID, IsGroupReturn }) => !known.has(ID) && !IsGroupReturn)
}

function noteDeparture(session: AtStop) {
  if (session.stop.IsMobileTruckConstraintReturnOrderComfirm) apiService.setConfirmCode()
  return leaveBehind(session)
}

/**
 * After the last stop the trip ends, wherever the driver is by now. After any other he goes back to where he opened it,
 * and that screen loads the trip.
 */
export async function leaveBehind(session: AtStop) {
  const { trip, stop, variant } = session
  const isLast = trip.ListLocation.every(other => other.ID === stop.ID || isFinished(other))
  const load = () => loadTrip(trip.ID).catch(() => undefined)
  // No other screen says that the trip is complete: a lost answer is asked for once more.
  const now = isLast ? ((await load()) ?? (await load())) : undefined
  const hasEnded = !!now && isComplete(now)
  if (hasEnded) letGoOf(now)
  if (!session.isInSight()) return
  if (hasEnded && variant === 'distribution_running_detail') finishTrip(now, session.settings)
  else session.leave()
}

/** How the phone saw the trip when the driver arrived. */
function snapshot({ trip }: AtStop) {
  return {
    TotalLocation: trip.ListLocation.length,
    TotalLocationComplete: trip.ListLocation.filter(isFinished).length,
    IsLast: isLastLocationIncomplete(trip.ListLocation),
    IsMobileTruckEmpty: trip.IsMobileTruckEmpty,
    IsMobileTruckEmptyVendor: trip.IsMobileTruckEmptyVendor,
    IsVendorTrip: trip.IsVendorTrip,
    IsMobileTruckEmptyAlwaysReturnToStand: trip.IsMobileTruckEmptyAlwaysReturnToStand,
    IsMobileTruckEmptyVendorAlwaysReturnToStand: trip.IsMobileTruckEmptyVendorAlwaysReturnToStand,
    MobileTruckEmpty_TimeToShowPopupSelectStandID: trip.MobileTruckEmpty_TimeToShowPopupSelectStandID,
    MobileTruckEmptyVendor_TimeToShowPopupSelectStandID: trip.MobileTruckEmptyVendor_TimeToShowPopupSelectStandID,
  }
}
