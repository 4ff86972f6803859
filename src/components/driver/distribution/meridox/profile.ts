import { stopKind } from '@/records/distribution'
import { endPoint, missing, positionHeld, toStand } from '@/trips/stop/guard-kit'
import * as guards from '@/trips/stop/guards'
import { postStep } from '@/trips/stop/post-step'
import { stopGoods } from '@/trips/stop/stop-goods'
import { isLastComplete, owesPhotos } from '@/trips/stop/stop-facts'
import type { AtStop, Guard, StopProfile } from '@/trips/stop/stop-session'
import { finishTrip, isComplete } from '@/trips/running-trip'
import { fleetMessageRead } from '@/trips/trip-notices'
import { general } from '../stop/profile'
import { controls, voucherControls } from './controls'
import { hasAllPapers, linesOf } from './orders'
import { tasks } from './tasks'

const isLast = (session: AtStop) => isLastComplete(session, session.trip.IsMobileLoadingTime)
const settledAtLastStop: Guard = run => (!run.session.trip.IsMobileTruckEmpty && isLast(run.session) ? guards.tripSettled(run) : 'next')

const endPointChosen = endPoint({
  asked: session => session.trip.IsMobileTruckEmpty && isLast(session),
  settled: guards.tripSettled,
  // It is left for the yard, whatever the driver was about to do.
  stand: run => toStand({ single: 'ask' })(Object.assign(run, { step: 'locationleave' })),
})

const photographed = missing(() => true, 'confirmDelivery7pkView1', 'Vui lòng chụp hình chứng từ trước khi rời điểm giao.')

/** With the papers of every order the stop is left at once. */
const documented: Guard = run => {
  if (!owesPhotos(run.session)) return 'next'
  return hasAllPapers(run.session) ? 'post' : photographed(run)
}

const every = [guards.allPickUpsDone, positionHeld]
const atTheEnd = [endPointChosen, guards.settledAtStand]

/** The stop screen of the tenant `meridox`: two steps, cash that is advanced at pick-ups, and deliveries that are confirmed order by order. */
export const meridox: StopProfile = {
  ...general,
  controls,
  tasks,
  post: run => postStep(run, { isBare: true }),

  async takeUp(trip, { settings }) {
    if (!(await fleetMessageRead(trip))) return false
    if (isComplete(trip)) finishTrip(trip, settings)
    return !isComplete(trip)
  },
  at(trip, id) {
    const stop = trip.ListLocation.find(({ ID }) => ID === id)
    return { stop, lines: stop ? linesOf(trip, stop) : [] }
  },
  beside: undefined,

  guards: {
    locationcome: [...every, guards.noOtherOpen, guards.nearEnough, guards.standOdometer, ...atTheEnd],
    locationComeUndo: [],
    locationloadingstart: [],
    locationloadingend: [],
    locationleave: [
      ...every,
      guards.farEnough, guards.goodsSettled, guards.codeEntered, guards.legOdometer, settledAtLastStop, guards.allFreightPaid, guards.salesOrdersChecked,
      documented, ...atTheEnd,
    ],
  },
}

/** The voucher for goods that leave a stock shows the lines of a stop, without its steps. */
export const voucher: StopProfile = {
  ...meridox,
  controls: voucherControls,
  // A finished trip is not rated from here.
  takeUp: (trip, ways) => meridox.takeUp(trip, { ...ways, settings: {} }),
  at(trip, id) {
    const { stop } = meridox.at(trip, id)
    return { stop, lines: stop ? stopGoods(trip, stop).filter(line => stop.LocationType === stopKind.delivery || !line.IsCancelDelivery) : [] }
  },
}
