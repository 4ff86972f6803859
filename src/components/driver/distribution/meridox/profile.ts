import { stopKind } from '@/records/distribution'
import { stopGoods } from '@/trips/stop/stop-goods'
import { isComplete } from '@/trips/trip-record'
import { atDistance, endPoint, missing, positionHeld, toStand } from '../../trip/stop/guard-kit'
import * as guards from '../stop/guards'
import { postStep } from '../stop/post-step'
import { isLastComplete, owesPhotos } from '../../trip/stop/stop-facts'
import type { AtStop, Guard, StopProfile } from '../../trip/stop/stop-session'
import { finishTrip, leaveFinishedTrip } from '../../trip/running-trip'
import { general, isBackInPlan } from '../stop/profile'
import { controls, voucherControls } from './controls'
import { hasAllPapers, linesOf } from './orders'
import { mayLeave } from './goods/order-edits'
import { loadApp_StockReturnList } from './goods/return-stocks'
import { partTasks, tasks } from './tasks'

const isLast = (session: AtStop) => isLastComplete(session, session.trip.IsMobileLoadingTime)
const settledAtLastStop: Guard = run =>
  !run.session.trip.IsMobileTruckEmpty && isLast(run.session) ? guards.tripSettled(run) : 'next'

const endPointChosen = endPoint({
  asked: session => session.trip.IsMobileTruckEmpty && isLast(session),
  beforeEnd: guards.tripSettled,
  // Whatever step the driver was about to take, the choice of a yard means that he leaves the stop.
  stand: run => toStand({ single: 'ask' })(Object.assign(run, { step: 'locationleave' })),
})

const photographed = missing(
  () => true,
  'confirmDelivery7pkView1',
  'Vui lòng chụp hình chứng từ trước khi rời điểm giao.',
)

/**
 * Demands the papers of every order. If they are complete, the stop is left at once, without further guards. But first
 * the driver is asked about typed figures that this would lose.
 */
const documented: Guard = async run => {
  const owes = owesPhotos(run.session)
  if (owes && !hasAllPapers(run.session)) return photographed(run)
  if (!(await mayLeave(run.session))) return 'stop'
  return owes ? 'post' : 'next'
}

const every = [guards.allPickUpsDone, positionHeld]
const atTheEnd = [endPointChosen, guards.settledAtStand]

/** The guards of both steps. `near` and `far` check the distance to the stop, `settled` come last at a departure. */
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

/**
 * The stop screen of the tenant `meridox`. It has two steps, cash is advanced at pick-ups, and deliveries are confirmed
 * order by order.
 */
export const meridox: StopProfile = {
  ...general,
  controls,
  tasks,
  post: run => postStep(run, { isBare: true }),

  takeUp(trip, { variant, settings }) {
    if (isComplete(trip)) return () => finishTrip(trip, settings)
    return isBackInPlan(trip, variant) ? leaveFinishedTrip : undefined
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

/** The check of the distance has one setting for all kinds of stops. */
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

/**
 * The profile of pages that show only a part of a stop: its voucher, or one of its orders. They have simpler guards,
 * which check the cash and the papers of the whole stop.
 */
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
  // The question has its standard text, not one from the settings.
  question: (session, step) => meridox.question({ ...session, settings: {} }, step),
}

/** The page of a voucher for goods from a stock. It shows the lines of the stop, but not its steps. */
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
