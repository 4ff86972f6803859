import type { ServerReply } from '@/records/reply'
import { stopStatus } from '@/records/distribution'
import { lineStatus, type DITOGroupProduct } from '@/records/goods-lines'
import type { Making } from '@/services/api/write'
import type { ActOptions } from '@/trips/actions'
import { isFinished } from '@/trips/stop/stop-status'
import type { Ending } from '../../../trip/orders/order-work'
import { changedAtStop, type StopNow } from '../../../trip/stop/made-at-stop'
import { hasNewGoods, ifAsSeen } from '../../../trip/stop/stop-now'
import type { AtStop } from '../../../trip/stop/stop-session'

interface End {
  /** The goods that are not delivered any more, or just have been. */
  linesOf: (at: AtStop) => DITOGroupProduct[]
  ending: Ending
  subject: string[]
  /** The fields of the post. */
  fields: object
  reply?: (now: StopNow) => ServerReply
}

/** How a goods line has ended since. One that is delivered later the same day waits at another stop. */
function endOf(line: DITOGroupProduct, { trip, stop }: StopNow): Ending | 'open' | 'gone' {
  const now = trip.ListGroupProduct.find(({ ID }) => ID === line.ID)
  if (!now) return 'gone'
  if (now.IsCancelDelivery) return now.CancelTypeID === 1 ? 'putOff' : 'cancel'
  if (now.OPSLocationID && now.OPSLocationID !== stop?.ID && now.OPSLocationID !== line.OPSLocationID) return 'putOff'
  return now.DITOGroupProductStatusID === lineStatus.delivered ? 'deliver' : 'open'
}

/**
 * The body and the options of a post that ends goods at a stop. It only goes out if they still are as the driver has
 * `seen` them when he opened the form; after a lost answer their lines tell whether they have ended in this very way.
 */
export function endedOnce(
  seen: AtStop,
  { linesOf, ending, subject, fields, reply }: End,
): { body: Making; once: ActOptions['once'] } {
  const lines = linesOf(seen)
  const ends = (now: StopNow) => lines.map(line => endOf(line, now))
  const before = ends(seen)
  // Some goods of the stop may have ended earlier.
  const open = lines.filter((_, i) => before[i] === 'open')
  return {
    body: ifAsSeen(
      seen,
      now => [now.trip.StatusOfDITOMasterID, ending !== 'deliver' && isFinished(now.stop), ends(now)],
      now => {
        // Of goods that the office has added he is told once. It may also have closed the other stops.
        const isMore = hasNewGoods(seen, linesOf(now))
        Object.assign(seen, now)
        return !isMore && fields
      },
    ),
    once: {
      subject,
      sent: { ending, ...fields },
      // What goes back to the stock may have been delivered before: then its lines don't tell.
      find:
        ending === 'deliver' && !open.length
          ? () => Promise.resolve('unclear' as const)
          : changedAtStop(seen, {
              part: now => ({ status: now.stop?.DITOLocationStatusID, ends: open.map(line => endOf(line, now)) }),
              isMade: ({ status, ends }) =>
                ends.length
                  ? ends.every(end => end === ending)
                  : status === stopStatus.cancelled && ending !== 'deliver',
              reply,
            }),
    },
  }
}
