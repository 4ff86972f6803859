import { reactive } from 'vue'
import { dialogService } from '@/services/dialogs/dialog.service'
import { act, hasPosition } from '../actions'
import { whileSending } from '../order-actions'
import type { AtStop } from '../stop/stop-session'
import SurveyPopup from './survey.popup.vue'

/** Nothing waits at the stop any more: it is left, or only the driver leaves its screen. Some stops ask him a few questions first. */
export async function endStop(session: AtStop, leaves: boolean) {
  if (session.stop.IsMobileTruckSurveyWhenConfirmCOD && !(await goSurveyLocation(session))) return
  if (leaves) await leaveStop(session)
  else session.leave()
}

/** The departure speaks for all orders of the stop: meanwhile nothing is said of one of them. */
export const leaveStop = (session: AtStop) =>
  whileSending(session.lines, session.profile.post({ step: 'locationleave', session, fields: {} }))

/** Answers whether the driver goes on, with his answers or without. */
async function goSurveyLocation(session: AtStop): Promise<boolean> {
  const { trip, stop } = session
  const ListTripSurvey = trip.ListTripSurvey && reactive(trip.ListTripSurvey.map(question => ({ ...question })))
  async function failed(error: unknown) {
    await dialogService.alertErr(error, true)
    session.leave()
  }
  // Sent again it answers the same questions.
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
