import type { ServerReply } from '@/records/reply'
import { apiService } from '@/services/api/api.service'
import { dialogService } from '@/services/dialogs/dialog.service'
import { markup } from '@/services/dialogs/layers'
import { loading } from '@/services/dialogs/toast'
import { act } from '../actions'
import { warnOfTiming } from './postal-timing'
import { finishTrip, isComplete, loadTrip } from '../running-trip'
import { isFinished } from './stop-status'
import { isLastLocationIncomplete } from './stop-facts'
import type { StepRun, StopStep } from './stop-session'
import type { AtStop } from './stop-session'

const title = 'Thông báo'
/** The server wants the cash confirmed order by order. */
const codPerOrder = 'ErrorConfirmCODDeliveryPerOrder'

/** One step at a stop: its guards in order, the question, the post, and what follows. */
export async function takeStep(session: AtStop, step: StopStep) {
  const { profile } = session
  const run: StepRun = { step, session }
  for (const guard of profile.guards[step]) {
    const verdict = await guard(run)
    if (verdict === 'stop') return
    if (verdict === 'post') return postStep(run)
  }
  const leavesByItself = step === 'locationleave' && session.leavesByItself === session.stop.ID
  const question = { title: step === 'locationComeUndo' ? 'Xác nhận' : title, message: profile.question(session, step) }
  if (leavesByItself || (await dialogService.confirm(question))) await postStep(run)
}

async function postStep({ step, session, stand }: StepRun) {
  const { trip, stop } = session
  if (!apiService.getGPS()) reportMissingPosition(session)
  session.leavesByItself = undefined
  const fields = {
    IsConfirmStockProductRequired: stop.IsConfirmStockProductRequired,
    StandID: stand?.LocationID ?? 0,
    TypeOfStandID: 2,
    ...(step === 'locationcome' && { DataLogCheckBug: snapshot(session) }),
  }
  const reply = await act(trip, step, fields, { stop, refusal: 'ok', codes: [codPerOrder] })
  if (!reply) return
  if (reply.ErrorCode === codPerOrder) return confirmCODFirst(session, reply)
  if (session.tenant.IsOraxel) warnOfTiming(trip.ListLocation, stop, step)
  if (step === 'locationleave') await leaveStop(session)
  else await session.reload()
}

async function confirmCODFirst(session: AtStop, { Error = '' }: ServerReply) {
  await dialogService.tell(markup(Error))
  void session.profile.tasks.locationConfirmCOD?.(session)
}

/** The departure from the last stop ends the trip; any other leads back to where the stop was opened from. */
async function leaveStop(session: AtStop) {
  const { trip, stop } = session
  if (stop.IsMobileTruckConstraintReturnOrderComfirm) apiService.setConfirmCode()
  const now = await loadTrip(trip.ID).catch(() => undefined) // the screen that opens asks again, and tells
  if (now && isComplete(now)) finishTrip(now, session)
  else session.leave()
}

/** The step goes on without a position; the GPS service and the driver learn of it. */
function reportMissingPosition({ trip, stop }: AtStop) {
  apiService.SendGPSPingFailed(trip.VehicleGPSCodeMobile ?? '', `DITOMaster: ${trip.Code}, Location: ${stop.LocationName}`)
  loading.show({ template: 'Kiểm tra lại mạng hoặc GPS, hệ thống sẽ không cập nhật được vị trí hiện tại của bạn !!!', timehide: 2500 })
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
