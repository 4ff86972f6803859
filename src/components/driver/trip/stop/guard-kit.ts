import { apiService } from '@/services/api/api.service'
import { dialogService } from '@/services/dialogs/dialog.service'
import type { Text } from '@/services/dialogs/layers'
import { hasPosition, heldPosition, warningNotGPS } from '@/trips/actions'
import { chooseStand, type StandChoice } from '../stands'
import type { Rule } from './controls'
import type { AtStop, Delivery, Guard, StepRun, StopKind, Verdict } from './stop-session'

/** The parts of the guards for all stop screens: each kind of screen passes its own switches, limits and texts. */

export async function refuseStep(message: Text): Promise<Verdict> {
  await dialogService.tell(message)
  return 'stop'
}

type PlainTask = (session: never) => unknown

/** A guard that opens a task if something is missing. When that is done, the driver takes the step again. */
export function missing<Kind extends StopKind = Delivery>(
  isMissing: Rule<Kind>,
  task: keyof Kind['tasks'],
  message?: string | ((session: AtStop<Kind>) => string | undefined),
): Guard<Kind> {
  return async ({ session }) => {
    const open = (session.profile as AtStop<Kind>['profile']).tasks[task] as PlainTask | undefined
    if (!open || !isMissing(session)) return 'next'
    const text = typeof message === 'function' ? message(session) : message
    if (text) await dialogService.tell(text)
    else dialogService.closeAllPopup()
    void open(session as never)
    return 'stop'
  }
}

/** A guard for a task with a button of its own: it only tells the driver to do that first. */
export const unsettled =
  <Kind extends StopKind = Delivery>(isMissing: Rule<Kind>, task: keyof Kind['tasks'], message: string): Guard<Kind> =>
  ({ session }) => {
    if (!(session.profile as AtStop<Kind>['profile']).tasks[task] || !isMissing(session)) return 'next'
    dialogService.closeAllPopup()
    return refuseStep(message)
  }

/** A guard that lets a delivery wait for the pick-ups of its goods. */
export const pickUpsFirst =
  <Kind extends StopKind = Delivery>(isWaitingForOne: Rule<Kind>): Guard<Kind> =>
  async ({ session }) => {
    if (!isWaitingForOne(session)) return 'next'
    await refuseStep('Vui lòng thao tác vào và ra điểm lấy hàng của điểm giao này.')
    session.leave()
    return 'stop'
  }

type Located = StopKind & { stop: { Lat?: number | null; Lng?: number | null } }
type Positioned = StopKind & { trip: Parameters<typeof hasPosition>[0] }

export const positionHeld = <Kind extends Positioned>({ session }: StepRun<Kind>): Verdict =>
  hasPosition(session.trip) ? 'next' : 'stop'

interface DistanceRule<Kind extends StopKind> {
  checked: Rule<Kind>
  /** Whether the step may be taken so many metres from the stop. */
  fits: (metres: number, session: AtStop<Kind>) => boolean
  text: string
  /** Leaves out how far away the phone is, and where. */
  short?: boolean
  /** The message if the phone has no position. */
  unknown?: string
}

/** A guard that lets a step pass only within some distance of the stop, or only beyond it. */
export const atDistance =
  <Kind extends Located = Delivery>({ checked, fits, text, short, unknown }: DistanceRule<Kind>): Guard<Kind> =>
  ({ session }) => {
    if (!checked(session)) return 'next'
    const metres = apiService.checkDistance(session.stop.Lat ?? undefined, session.stop.Lng ?? undefined)
    if (metres === -1) {
      if (unknown) return refuseStep(unknown)
      warningNotGPS()
      return 'stop'
    }
    if (fits(metres, session)) return 'next'
    const { Lat, Lng } = heldPosition()
    return refuseStep(short ? text : `${text}\nKhoảng cách: ${metres.toFixed(2)} m\nTọa độ: ${Lat} - ${Lng}`)
  }

/** Asks for one of the vehicle's yards, to which the step then leads. */
export const toStand =
  (how: StandChoice = {}) =>
  async (run: StepRun): Promise<Verdict> => {
    const none = { text: 'Vui lòng chọn ít nhất một bãi xe', as: 'question' as const, closes: true }
    run.stand = await chooseStand(run.session.trip.VehicleID, { single: 'take', close: 'Đóng', none, ...how })
    return run.stand ? 'post' : 'stop'
  }

interface EndPoint {
  asked: Rule
  /** The conditions for ending the trip here. */
  beforeEnd: Guard
  /** Asks for a yard. Absent: the trip can't end at one. */
  stand?: (run: StepRun) => Promise<Verdict>
  text?: string
  /** If the driver declines, the popups below close too. */
  givesUp?: boolean
}

/** A guard that asks, at the last stop of some trips, whether they end there or at a yard. */
export const endPoint =
  ({ asked, beforeEnd, stand, text = 'Xác nhận điểm cuối', givesUp }: EndPoint): Guard =>
  async run => {
    if (!asked(run.session)) return 'next'
    const choice = await dialogService.popup({
      title: 'Thông báo',
      body: text,
      closeMark: !givesUp,
      buttons: [
        ...(givesUp ? [{ text: 'Hủy bỏ', onTap: dialogService.closeAllPopup }] : []),
        ...(stand ? [{ text: 'Về bãi', main: givesUp, onTap: () => 'stand' }] : []),
        { text: 'Hoàn thành chuyến', main: true, takesAway: givesUp, onTap: () => 'complete' },
      ],
    }).closed
    if (choice === 'stand') return stand!(run)
    if (choice !== 'complete') return 'stop'
    return (await beforeEnd(run)) === 'next' ? 'post' : 'stop'
  }
