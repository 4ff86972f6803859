import { markRaw } from 'vue'
import { apiService } from '@/services/api/api.service'
import { dialogService } from '@/services/dialogs/dialog.service'
import { top, useVisit } from '@/services/navigation'
import { session } from '@/services/session/session'
import { changes, renewScreen, useRenewal } from '@/services/unsent'
import type { Reading } from '@/trips/trip-record'
import { useLeadOn } from './lead-on'
import { fleetMessageRead, type FleetTrip } from './trip-notices'

const running = {
  distribution_status: apiService.getIDDITOMaster,
  container_status: apiService.getIDCOTOMaster,
}
/** The boards of the running trip, one for each kind of trips. */
export type Board = keyof typeof running

/**
 * The running trip as its board or one of its stops has read it last, if nothing has been written since. The next screen
 * shows it at once, and reads it again while the driver looks.
 */
export function heldTrip<Trip extends { ID: number }>(board: Board): Trip | undefined {
  const trip = session.tripRows[board]?.[0] as Trip | undefined
  return trip?.ID === running[board]() ? trip : undefined
}

type Way = () => unknown

interface News {
  /** The driver has opened the screen or taken a step: he learns what the office has to tell him. */
  tells: boolean
  /** Leads him to an unread message of the fleet, which comes before the trip. */
  message?: Way
  /** See `useLeadOn`. */
  leadOn: (way?: Way) => boolean
  /** Keeps the trip for the next screen: see `heldTrip`. */
  hold: (board: Board, trip: object) => void
}

interface TripReading<Found> {
  /** The screen shows the trip from the beginning: nobody waits for the first answer. */
  isShown: boolean
  /** `isWanted`: the driver is still on this screen, and no later reading has begun. */
  read: (how: Reading, isWanted: () => boolean) => Promise<Found>
  take: (found: Found, news: News) => unknown
}

/**
 * Reads a driver's trip for the screen that is being set up, at once and with each call of the function that it answers.
 * If he has left the screen in the meantime, he stays where he is.
 */
export function useTripReading<Found extends FleetTrip | null | undefined>({
  isShown,
  read,
  take,
}: TripReading<Found>) {
  const visit = useVisit()
  const leadOn = useLeadOn()
  let readings = 0
  /** He waits for the next answer. */
  let isAwaited = false
  /** The next answer tells him the office's news. */
  let isExpected = true
  /** Waits until the driver has closed what he types in. */
  let message: Way | undefined

  const renew = useRenewal(async () => {
    const mine = ++readings
    const isWanted = () => mine === readings && top.value === visit
    if (!isWanted()) return
    const how = { quiet: !isAwaited }
    let before, found, rows: typeof session.tripRows
    do {
      before = changes
      // A write that begins meanwhile puts others in their place.
      rows = session.tripRows
      found = await read(how, isWanted)
      if (!isWanted()) return
      // What the server has accepted in the meantime may be missing from the answer.
    } while (changes !== before)
    const trip = found
    const tells = isExpected
    isExpected = isAwaited = false
    message =
      (tells || message) && trip?.IsMobileConstraintReadNotifyFromFleet ? () => fleetMessageRead(trip) : undefined
    await take(trip, { tells, message, leadOn, hold: (board, held) => void (rows[board] = markRaw([held])) })
  })

  function reload() {
    isExpected = isAwaited = true
    return renew().catch(error => void dialogService.alertErr(error))
  }
  void (isShown ? renew().catch(renewScreen) : reload())
  return reload
}
