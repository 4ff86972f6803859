import { versions } from '@/app/build'
import { stopKind, stopStatus, tripStatus, type ContainerMasterRow } from '@/records/container'
import { listKind } from '@/records/distribution'
import { apiService } from '@/services/api/api.service'
import { unrefused, whileLoading } from '@/services/api/read'
import { markup, type Text } from '@/services/dialogs/layers'
import { backTo, goState } from '@/services/navigation'
import { isContainerTripComplete, loadContainerTrip } from '@/trips/container/trip-record'
import { tripWindow } from '@/trips/trip-window'
import { finishContainerTrip, leaveNoContainerTrip, runningContainerID, takeUpContainerTrip } from '../running-trip'
import { isFollowed } from '../../trip/running-trip'
import type { StopProfile } from '../../trip/stop/stop-session'
import { breakAgreed } from './break-trailer'
import type { AtContainerStop, Container, ContainerStep } from './container-kind'
import { containersAt, numbered } from './containers'
import { endPointChosen } from './end-point'
import * as guards from './guards'
import { postStep } from './post-step'
import { isTractorStand } from './stop-kinds'
import { controls } from './controls'
import { hasBegun } from './start'
import { tasks } from './tasks'

const { DOD } = apiService.url

/** The guards of every step: first the numbers at the last stop, then the choice of the yard at the end. */
const atTheEnd = [guards.numberedAtLastStop, endPointChosen]

/** The stop screen of container trips. The order decides which task the driver is sent to first. */
export const container: StopProfile<Container> = {
  address: { trip: 'masterID', stop: 'opsLocationID' },
  board: 'container_status',
  controls,
  tasks,
  leaving: 'locationleave',
  post: postStep,

  async load(id, how) {
    const found = id ?? (await runningContainerID())
    if (!found) return undefined
    // The page before the start names its trip. Whoever reads a stop again wants the trip alone.
    const mayStart = !!id && !!how
    const others = mayStart && (how.quiet ? hasRunningTrip() : whileLoading(hasRunningTrip()))
    const [trip, HasRunning] = await Promise.all([loadContainerTrip(found, how), others])
    return trip && { ...trip, HasRunning, hasBegun: mayStart && (await hasBegun(trip)) }
  },

  takeUp(trip, { variant, settings }) {
    if (isContainerTripComplete(trip)) return () => finishContainerTrip(trip, settings)
    // The office has taken the trip back to the plan.
    if (variant === 'container_status_location' && trip.StatusOfCOTOMasterID === tripStatus.planned)
      return leaveNoContainerTrip
    // The trip runs although the driver is on the page before its start: the answer to the start was lost.
    if (variant === 'containerdetail' && trip.hasBegun)
      return () => {
        takeUpContainerTrip(trip)
        goState('container_status', {}, { replace: true })
      }
    // Arrivals are noticed by the present state of the stops.
    if (isFollowed(trip)) apiService.setRunningItem(trip)
    return undefined
  },

  unknown: () => ({ containers: [], hasRequests: false, isDelivery: false, isNotDelivery: false }),
  at(trip, id) {
    const stop = trip.ListLocation.find(({ ID }) => ID === id)
    return { stop, containers: stop ? containersAt(trip, stop) : numbered(trip.ListContainer, trip.ListGroupProduct) }
  },
  isBehind: ({ COTOLocationStatusID }) => COTOLocationStatusID === stopStatus.left,
  beside: session => void askForRequests(session),
  leave: () => backTo('container_status'),

  guards: {
    locationcome: [
      guards.nearEnough,
      guards.noOtherOpen,
      guards.qrMatched,
      ...atTheEnd,
      breakAgreed,
      guards.settledAtStand,
    ],
    locationgatein: [...atTheEnd, guards.settledAtStand],
    locationloadingstart: [...atTheEnd, guards.settledAtStand],
    locationloadingend: [...atTheEnd, guards.settledAtStand],
    locationleave: [
      guards.farEnough,
      guards.photographed,
      guards.tonsEntered,
      guards.received,
      guards.delivered,
      guards.goodsScanned,
      guards.exportNumbered,
      guards.readAtLastStop,
      guards.inspected,
      guards.portConfirmed,
      guards.containersPhotographed,
      ...atTheEnd,
      guards.settledAtStand,
    ],
  },

  question: (session, step) => ({ title: 'Thông báo', message: questionOf(session, step) }),
}

/** Whether the driver already has a running trip. */
async function hasRunningTrip(): Promise<boolean> {
  const trips = unrefused(
    await apiService.call<ContainerMasterRow[] | undefined>({
      url: DOD.Container_MasterList,
      data: { ...tripWindow(), TypeID: listKind.accepted },
    }),
  )
  return !!trips?.some(({ IsRunning, IsMasterRunning }) => IsRunning || IsMasterRunning)
}

/** Finds out whether the stop has requests for approval. After a failure the page shows none. */
async function askForRequests(session: AtContainerStop) {
  const { trip, stop } = session
  const request = { COTOMasterID: trip.ID, OPSLocationID: stop.ID, ...versions }
  const requests = await apiService
    .call({ url: DOD.Container_ActionRequest_List, data: { request } })
    .catch(() => undefined)
  if (session.stop === stop) session.hasRequests = Array.isArray(requests) && requests.length > 0
}

/** The question before each step, at a usual stop and at a stop with gates. */
const questions: Record<ContainerStep, [usual: string, gates: string]> = {
  locationcome: ['Xác nhận đến điểm?', 'Xác nhận vào cổng?'],
  locationgatein: ['Xác nhận vào kho?', 'Xác nhận vào kho?'],
  locationloadingstart: ['Xác nhận vào điểm?', 'Xác nhận hạ hàng?'],
  locationloadingend: ['Xác nhận rời điểm?', 'Xác nhận đóng hàng?'],
  locationleave: ['Xác nhận rời điểm?', 'Xác nhận ra cổng?'],
}
const ofBeltrova: Partial<Record<ContainerStep, string>> = {
  locationloadingstart: 'Xác nhận bắt đầu dỡ hàng?',
  locationloadingend: 'Xác nhận kết thúc dỡ hàng?',
}

function questionOf({ stop, tenant, settings }: AtContainerStop, step: ContainerStep): Text {
  if (step === 'locationcome' && isTractorStand(stop)) return 'Xác nhận về bãi?'
  const messages =
    step === 'locationleave' && settings.IsMobileConfirmationMessage
      ? settings.MobileConfirmationMessageSetting
      : undefined
  const text = {
    [stopKind.pickUp]: messages?.ConfirmationMessageLeaveLocationFrom,
    [stopKind.delivery]: messages?.ConfirmationMessageLeaveLocationTo,
  }[stop.isCheck]
  if (text) return markup(text)
  const [usual, gates] = questions[step]
  return stop.IsMobileTime ? gates : (tenant.IsBeltrova && ofBeltrova[step]) || usual
}
