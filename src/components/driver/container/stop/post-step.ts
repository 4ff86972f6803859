import { standFor, type COTOMaster } from '@/records/container'
import { apiService } from '@/services/api/api.service'
import { dialogService } from '@/services/dialogs/dialog.service'
import { markup } from '@/services/dialogs/layers'
import { reportMissingPosition } from '@/trips/actions'
import { isContainerTripComplete, loadContainerTrip } from '@/trips/container/trip-record'
import { isLeft } from '@/trips/container/stop-words'
import { ifOffered } from '@/trips/if-offered'
import { isFollowed } from '../../trip/running-trip'
import { refusedStep } from '../../trip/stop/take-step'
import { actOnContainer } from '../actions'
import { finishContainerTrip } from '../running-trip'
import type { AtContainerStop, ContainerRun } from './container-kind'
import { containersAt } from './containers'

/** Codes with which the server demands the number of a document, and the tasks in which the driver enters it. */
const invoices = {
  ReceivedInvoiceNumber: 'onInputGroupProductLoad_Click',
  DeliveredInvoiceNumber: 'onInputGroupProductUnLoad_Click',
} as const
const isInvoice = (code = ''): code is keyof typeof invoices => code in invoices

/** The field of the stop that holds the time of each step. */
const times = {
  locationcome: 'DateCome',
  locationgatein: 'GateIn',
  locationloadingstart: 'LoadingStart',
  locationloadingend: 'LoadingEnd',
  locationleave: 'DateLeave',
} as const

/** Sends a step of a container stop to the server, and goes on from there. */
export async function postStep({ step, session, seen, stand, fields }: ContainerRun) {
  const { trip, stop, profile, isNotDelivery } = session
  if (!apiService.getGPS()) reportMissingPosition(trip, `COTOMaster: ${trip.Code}, Location: ${stop.LocationName}`)
  const action = {
    StandID: stand?.LocationID ?? 0,
    TypeOfStandID: standFor.tractor,
    IsNotDelivery: isNotDelivery,
    ...fields,
  }
  const accepted = () => step === 'locationleave' && leaveBehind(seen)
  const refusal = refusedStep(session)
  /** What the step depends on: the office may have closed the stop, or planned other containers for it. */
  function stateIn(now: COTOMaster) {
    const found = now.ListLocation.find(({ ID }) => ID === stop.ID)
    // In any order: the server may list them in another one each time.
    const containers = found && containersAt(now, found).map(({ ID }) => ID)
    return JSON.stringify([
      now.StatusOfCOTOMasterID,
      found?.COTOLocationStatusID,
      found?.[times[step]],
      containers?.sort(),
    ])
  }
  const before = stateIn(seen.trip)
  const body = ifOffered(async () => {
    const now = await loadContainerTrip(trip.ID)
    if (!now || stateIn(now) !== before) {
      // The driver looks at the news first, and decides when to leave.
      session.leavesByItself = undefined
      return false
    }
    // The office may have closed the other stops meanwhile: then this was the last one.
    seen.trip = now
    return action
  }, 'điểm')
  const how = { stop, refusal, codes: Object.keys(invoices), accepted, once: {} }
  const reply = await actOnContainer(trip, step, body, how)
  if (!reply) return
  session.leavesByItself = undefined
  if (isInvoice(reply.ErrorCode)) {
    await dialogService.tell(markup(reply.Error ?? ''))
    return void profile.tasks[invoices[reply.ErrorCode]]?.(session)
  }
  if (step !== 'locationleave') await session.reload()
}

/**
 * The last departure ends the trip, wherever the driver is by now; any other leads back to where the stop was opened
 * from.
 */
export async function leaveBehind(session: AtContainerStop) {
  const { trip, stop } = session
  const isLast = trip.ListLocation.every(other => other.ID === stop.ID || isLeft(other))
  const load = () => loadContainerTrip(trip.ID).catch(() => undefined)
  // No other screen says that the trip is complete: a lost answer is asked for once more.
  const now = isLast ? ((await load()) ?? (await load())) : undefined
  const hasEnded = !!now && isContainerTripComplete(now)
  if (hasEnded && isFollowed(now)) apiService.setComplete()
  if (!session.isInSight()) return
  if (hasEnded) finishContainerTrip(now, session.settings)
  else session.leave()
}
