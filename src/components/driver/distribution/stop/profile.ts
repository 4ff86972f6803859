/*
 * Supplies the rules by which the stop screen loads a trip, decides whether the page still fits
 * it, and lets a step through. A step passes its guards in the order of its list, then comes the
 * question to the driver, and then the post. The profile keeps no state of its own: trip, stop,
 * tenant and settings arrive as arguments, and which trip is running is asked of the trip modules.
 */
import { markup, type Text } from '@/services/dialogs/layers'
import { stopStatus, tripStatus, type DITOMaster } from '@/records/distribution'
import { backTo, goBack, goState } from '@/services/navigation'
import { apiService } from '@/services/api/api.service'
import { isComplete, loadTrip } from '@/trips/trip-record'
import { finishTrip, leaveFinishedTrip, runningTripID, takeUpTrip, tracksPost } from '../../trip/running-trip'
import { askBeside, nothingBeside } from '../../trip/stop/beside-stop'
import { positionHeld } from '../../trip/stop/guard-kit'
import { isDelivery, isPickUp, isReturnStand, linesAt } from '../../trip/stop/stop-facts'
import type { AtStop, StopProfile, StopStep, StopVariant } from '../../trip/stop/stop-session'
import { showMustConfirm } from '../../trip/trip-notices'
import * as guards from './guards'
import { postStep } from './post-step'
import { controls } from './controls'
import { tasks } from './tasks'

/**
 * These come first for each step, the undo included, so a pick-up still to be done is named before
 * a missing position.
 */
const every = [guards.pickUpsDone, positionHeld]
/**
 * The yard has to be chosen before the settling at it is checked. The undo leaves both out, so
 * going back never asks for a reading or a shift.
 */
const atTheEnd = [guards.standChosen, guards.settledAtStand]

/**
 * The record covers each StopStep, so a new step doesn't compile until it has a question.
 */
const questions: Record<StopStep, string> = {
  locationcome: 'Xác nhận đến điểm?',
  locationComeUndo: 'Bạn có chắc muốn hoàn tác vào điểm?',
  locationloadingstart: 'Xác nhận vào máng?',
  locationloadingend: 'Xác nhận ra máng?',
  locationleave: 'Xác nhận rời điểm?',
}

/** The office has taken the trip back to the plan while the driver was at one of its stops. */
export const isBackInPlan = ({ StatusOfDITOMasterID }: DITOMaster, variant: StopVariant) =>
  variant === 'distribution_running_detail' && StatusOfDITOMasterID === tripStatus.planned

/** The stop screen of all tenants but `meridox`. The order decides which task the driver is sent to first. */
export const general: StopProfile = {
  address: { trip: 'masterId', stop: 'ID' },
  board: 'distribution_status',
  controls,
  tasks,
  leaving: 'locationleave',
  post: postStep,

  // Without an id the running trip is loaded. If there is none either, the result is undefined and
  // nothing is requested.
  async load(id, how) {
    const found = id ?? (await runningTripID())
    return found ? loadTrip(found, how) : undefined
  },

  // The result is a function that leads away from this page, or undefined when the driver stays.
  // The order matters: a complete trip is finished before its status is compared with the page,
  // and a trip is taken up only when none of the exits applied.
  takeUp(trip, { variant, settings }) {
    if (variant !== 'distribution_ran_detail' && isComplete(trip)) return () => finishTrip(trip, settings)
    if (isBackInPlan(trip, variant) && !tracksPost()) return leaveFinishedTrip
    // The trip runs although the driver is on the page before its start: the answer to the start was lost.
    if (variant === 'distribution_accept_detail' && trip.StatusOfDITOMasterID === tripStatus.running)
      return () => goState('distribution_status', {}, { replace: true })
    // Completed trips, and trips that this phone doesn't run, are only shown. The same holds for staff who track the
    // post, because they are not in the vehicle.
    if (!isComplete(trip) && trip.ID === apiService.getIDDITOMaster() && !tracksPost()) takeUpTrip(trip)
    return undefined
  },
  announce: showMustConfirm,

  unknown: () => ({ lines: [], ...nothingBeside() }),
  // An id that is not in the trip gives no stop and no goods lines, rather than an error.
  at(trip, id) {
    const stop = trip.ListLocation.find(({ ID }) => ID === id)
    return { stop, lines: stop ? linesAt(trip, stop) : [] }
  },
  // Only a stop that was left is behind the driver. A cancelled one has another status and doesn't
  // count.
  isBehind: ({ DITOLocationStatusID }) => DITOLocationStatusID === stopStatus.left,
  beside: askBeside,
  leave: () => (tracksPost() ? goBack() : backTo('distribution_status')),

  guards: {
    locationcome: [
      ...every,
      guards.noOtherOpen,
      guards.nearEnough,
      guards.standOdometer,
      ...atTheEnd,
      guards.sealMatched,
      guards.qrMatched,
    ],
    locationComeUndo: every,
    locationloadingstart: [...every, ...atTheEnd],
    locationloadingend: [...every, ...atTheEnd],
    locationleave: [
      ...every,
      guards.farEnough,
      guards.goodsScanned,
      guards.codeEntered,
      guards.legOdometer,
      guards.settledAtLastStop,
      guards.freightPaid,
      guards.salesOrdersChecked,
      guards.codConfirmed,
      guards.photographed,
      guards.rollCagesHandedOver,
      guards.inspected,
      guards.picksReleased,
      guards.endPointChosen,
      ...atTheEnd,
      guards.bagsScanned,
      guards.nextSealRecorded,
    ],
  },

  question: (session, step) => ({
    title: step === 'locationComeUndo' ? 'Xác nhận' : 'Thông báo',
    message: questionOf(session, step),
  }),
}

/**
 * Picks the wording from the most specific case to the general one. For leaving a pick-up or a
 * delivery, the text from the settings wins over the wording of Is7pk, and the table of questions
 * is the last resort.
 */
function questionOf(session: AtStop, step: StopStep): Text {
  const { tenant, settings } = session
  // Stands before the yard check, so this tenant gets the same question at a yard as at other
  // stops.
  if (step === 'locationcome' && tenant.Is7pk) return 'Xác nhận vào điểm?'
  if (step === 'locationcome' && isReturnStand(session)) return 'Xác nhận về bãi?'
  if (step !== 'locationleave' || !(isPickUp(session) || isDelivery(session))) return questions[step]
  // With the switch off there are no messages at all, even if texts are still stored in the
  // settings.
  const messages = settings.IsMobileConfirmationMessage ? settings.MobileConfirmationMessageSetting : undefined
  const text = isPickUp(session)
    ? messages?.ConfirmationMessageLeaveLocationFrom
    : messages?.ConfirmationMessageLeaveLocationTo
  // An empty text falls through to the built-in questions. A filled one is shown as markup, so
  // tags such as <b> take effect.
  if (text) return markup(text)
  if (!tenant.Is7pk) return questions[step]
  return isPickUp(session) ? 'Xác nhận đã nhận hàng?' : 'Xác nhận đã giao hàng?'
}
