import { dialogService } from '@/services/dialogs/dialog.service'
import { chooseStand, type StandChoice } from '../../../trip/stands'
import { endPoint } from '../../../trip/stop/guard-kit'
import { tripSettled } from '../guards'
import type { AtStop, StepRun } from '../../../trip/stop/stop-session'
import { runOf } from '../../../trip/stop/take-step'

const none = { text: 'Vui lòng chọn ít nhất một bãi xe', as: 'question' as const, closes: true }

/**
 * Asks for the yard at the end of the trip. Answers the fields for the post. Undefined: the driver has not chosen one.
 * If he declines, the popups below close too.
 */
export async function chooseYard({ trip }: AtStop, how: StandChoice) {
  const stand = await chooseStand(trip.VehicleID, { none, skip: 'Hủy bỏ', ...how })
  if (stand === 'skip') dialogService.closeAllPopup()
  return stand && stand !== 'skip' ? { StandID: stand.LocationID, TypeOfStandID: 2 } : undefined
}

interface TripEnd {
  text?: string
  /** Absent: the trip can't end at a yard. */
  yard?: StandChoice
}

/**
 * Asks how the trip ends when its last stop is given up. Answers the fields for the post. Undefined: nothing may be
 * posted, since the driver has declined or has to do something else first.
 */
export async function askTripEnd(session: AtStop, { text, yard }: TripEnd): Promise<object | undefined> {
  async function toYard({ fields }: StepRun) {
    const chosen = await chooseYard(session, yard!)
    Object.assign(fields, chosen)
    return chosen ? 'post' : 'stop'
  }
  const run = runOf(session)
  const ask = endPoint({ asked: () => true, beforeEnd: tripSettled, stand: yard && toYard, text, givesUp: true })
  return (await ask(run)) === 'post' ? run.fields : undefined
}
