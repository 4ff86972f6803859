import { stopKind } from '@/records/distribution'
import { atDistance, endPoint, missing, positionHeld, toStand } from '@/trips/stop/guard-kit'
import * as guards from '@/trips/stop/guards'
import { postStep } from '@/trips/stop/post-step'
import { stopGoods } from '@/trips/stop/stop-goods'
import { isLastComplete, owesPhotos } from '@/trips/stop/stop-facts'
import type { AtStop, Guard, StopProfile } from '@/trips/stop/stop-session'
import { finishTrip } from '@/trips/running-trip'
import { isComplete } from '@/trips/trip-record'
import { general } from '../stop/profile'
import { controls, voucherControls } from './controls'
import { hasAllPapers, linesOf } from './orders'
import { loadApp_StockReturnList } from './goods/return-stocks'
import { partTasks, tasks } from './tasks'

const isLast = (session: AtStop) => isLastComplete(session, session.trip.IsMobileLoadingTime)
const settledAtLastStop: Guard = run =>
  !run.session.trip.IsMobileTruckEmpty && isLast(run.session) ? guards.tripSettled(run) : 'next'

const endPointChosen = endPoint({
  asked: session => session.trip.IsMobileTruckEmpty && isLast(session),
  beforeEnd: guards.tripSettled,
  // The vehicle leaves the stop for the yard, also when the driver was about to take another step.
  stand: run => toStand({ single: 'ask' })(Object.assign(run, { step: 'locationleave' })),
})

const photographed = missing(
  () => true,
  'confirmDelivery7pkView1',
  'Vui lòng chụp hình chứng từ trước khi rời điểm giao.',
)

/** With the papers of every order the stop is left at once. */
const documented: Guard = run => {
  if (!owesPhotos(run.session)) return 'next'
  return hasAllPapers(run.session) ? 'post' : photographed(run)
}

const every = [guards.allPickUpsDone, positionHeld]
const atTheEnd = [endPointChosen, guards.settledAtStand]

/** Guards for the distance to the stop, and the one that comes last at a departure. */
const steps = (
  near: Guard,
  far: Guard,
  ...settled: Guard[]
): Pick<StopProfile['guards'], 'locationcome' | 'locationleave'> => ({
  locationcome: [...every, guards.noOtherOpen, near, guards.standOdometer, ...atTheEnd],
  locationleave: [
    ...every,
    far,
    guards.goodsSettled,
    guards.codeEntered,
    guards.legOdometer,
    settledAtLastStop,
    guards.allFreightPaid,
    guards.salesOrdersChecked,
    ...settled,
    ...atTheEnd,
  ],
})

/** The stop screen of the tenant `meridox`: two steps, cash that is advanced at pick-ups, and deliveries that are confirmed order by order. */
export const meridox: StopProfile = {
  ...general,
  controls,
  tasks,
  post: run => postStep(run, { isBare: true }),

  takeUp(trip, { settings }) {
    if (isComplete(trip)) finishTrip(trip, settings)
    return !isComplete(trip)
  },
  announce: undefined,
  at(trip, id) {
    const stop = trip.ListLocation.find(({ ID }) => ID === id)
    return { stop, lines: stop ? linesOf(trip, stop) : [] }
  },
  beside: loadApp_StockReturnList,
  ways: { money: 'plain', costs: 'ofTrip' },

  guards: {
    locationComeUndo: [],
    locationloadingstart: [],
    locationloadingend: [],
    ...steps(guards.nearEnough, guards.farEnough, documented),
  },
}

/** One switch for all kinds of stops, and one distance for all places. */
const distance = { checked: ({ trip }: AtStop) => trip.IsMobileTruckConstraintDistance, short: true }
const near = atDistance({
  ...distance,
  fits: (metres, { trip }) => metres <= (trip.GPSTruckKMCome ?? 0) * 1000,
  text: 'Bạn chưa tới vị trí này, vui lòng tới đúng điểm để vào.',
})
const far = atDistance({
  ...distance,
  fits: (metres, { trip }) => metres >= (trip.GPSTruckKMOut ?? 0) * 1000,
  text: 'Bạn chưa rời vị trí này, vui lòng ra khỏi điểm để rời.',
})
const whileLoading = [...every, ...atTheEnd]

/** The pages that show one part of a stop, its voucher or one of its orders: plainer rules, and the cash and the papers of the stop as a whole. */
export const part: StopProfile = {
  ...meridox,
  tasks: partTasks,
  beside: undefined,
  guards: {
    locationComeUndo: [],
    locationloadingstart: whileLoading,
    locationloadingend: whileLoading,
    ...steps(near, far, guards.allCODConfirmed, guards.photographed),
  },
  // In no words of the settings.
  question: (session, step) => meridox.question({ ...session, settings: {} }, step),
}

/** The voucher for goods that leave a stock shows the lines of a stop, without its steps. */
export const voucher: StopProfile = {
  ...part,
  controls: voucherControls,
  // A finished trip is not rated from here.
  takeUp: (trip, ways) => meridox.takeUp(trip, { ...ways, settings: {} }),
  at(trip, id) {
    const { stop } = meridox.at(trip, id)
    return {
      stop,
      lines: stop
        ? stopGoods(trip, stop).filter(line => stop.LocationType === stopKind.delivery || !line.IsCancelDelivery)
        : [],
    }
  },
}
