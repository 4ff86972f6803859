import { reactive } from 'vue'
import { dialogService } from '@/services/dialogs/dialog.service'
import { act, hasPosition } from '@/trips/actions'
import { whileSending } from '../order-actions'
import type { AtStop } from '../../../trip/stop/stop-session'
import { runOf } from '../../../trip/stop/take-step'
import SurveyPopup from './survey.popup.vue'

/**
 * Ends a stop at which no order waits any more. With `leaves` the departure is posted, else the driver only leaves the
 * screen. Some stops ask him a few questions first.
 */
export async function endStop(session: AtStop, leaves: boolean) {
  if (session.stop.IsMobileTruckSurveyWhenConfirmCOD && !(await goSurveyLocation(session))) return
  if (leaves) await leaveStop(session)
  else session.leave()
}

/** Posts the departure. It concerns all orders of the stop, so their buttons wait meanwhile. */
export const leaveStop = (session: AtStop, run = runOf(session)) =>
  whileSending(session.lines, session.profile.post(run))

/** Asks the questions of the stop's survey. True: the driver has answered or skipped them. */
async function goSurveyLocation(session: AtStop): Promise<boolean> {
  const { trip, stop } = session
  const ListTripSurvey = trip.ListTripSurvey && reactive(trip.ListTripSurvey.map(question => ({ ...question })))
  async function failed(error: unknown) {
    await dialogService.alertErr(error, true)
    session.leave()
  }
  // Posting the answers twice changes nothing.
  const send = async () =>
    hasPosition(trip) && !!(await act(trip, 'surveyLocation', { ListTripSurvey }, { stop, failed }))
  const buttons = [
    { text: 'Bỏ qua', onTap: () => true },
    { text: 'Hoàn thành', main: true, onTap: send },
  ]
  const popupdata = { name: stop.LocationName, questions: ListTripSurvey ?? [] }
  return !!(await dialogService.popup({
    title: 'Khảo sát',
    body: SurveyPopup,
    popupdata,
    buttons,
    cssClass: 'full-screen',
  }).closed)
}
