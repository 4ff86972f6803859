import { apiService } from '@/services/api/api.service'
import { dialogService } from '@/services/dialogs/dialog.service'
import { markup } from '@/services/dialogs/layers'
import { act, reportMissingPosition } from '../actions'
import { inTrip, stepTaken } from '../made'
import { finishTrip, letGoOf } from '../running-trip'
import { isComplete, loadTrip } from '../trip-record'
import { warnOfTiming } from './postal-timing'
import { isLastLocationIncomplete } from './stop-facts'
import { isFinished } from './stop-status'
import { refusedStep } from './take-step'
import type { AtStop, StepRun } from './stop-session'

/** The server wants the cash confirmed order by order. */
const codPerOrder = 'ErrorConfirmCODDeliveryPerOrder'

/**
 * Sends a step of a delivery stop to the server, and goes on from there. Answers whether the step has been taken. `isBare`: it
 * says only where and when.
 */
export async function postStep(
  { step, session, stand, fields, isQuick }: StepRun,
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
  const accepted = () => step === 'locationleave' && noteDeparture(session)
  const refusal = refusedStep(session, 'ok')
  const once = { sent: { StandID: stand?.LocationID, ...fields }, find: inTrip(trip, stepTaken(stop, step)) }
  const reply = await act(trip, step, action, { stop, refusal, codes: [codPerOrder], accepted, once })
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

function noteDeparture(session: AtStop) {
  if (session.stop.IsMobileTruckConstraintReturnOrderComfirm) apiService.setConfirmCode()
  return leaveBehind(session)
}

/** The last stop that is over ends the trip, wherever the driver is by now; any other leads back to where it was opened from. */
export async function leaveBehind(session: AtStop) {
  const { trip, variant } = session
  const now = await loadTrip(trip.ID).catch(() => undefined) // the screen that opens asks again, and tells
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
