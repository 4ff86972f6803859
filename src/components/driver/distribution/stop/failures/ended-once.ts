import type { ServerReply } from '@/records/reply'
import { stopStatus } from '@/records/distribution'
import { lineStatus, type DITOGroupProduct } from '@/records/goods-lines'
import type { Making } from '@/services/api/write'
import { distinctByField } from '@/services/values'
import type { ActOptions } from '@/trips/actions'
import { isFinished } from '@/trips/stop/stop-status'
import type { Ending } from '../../../trip/orders/order-work'
import { changedAtStop, type StopNow } from '../../../trip/stop/made-at-stop'
import { ifAsSeen, tellGoods } from '../../../trip/stop/stop-now'
import type { AtStop } from '../../../trip/stop/stop-session'

interface End {
  /** The goods that are not delivered any more, or just have been. */
  linesOf: (at: AtStop) => DITOGroupProduct[]
  /** The driver has chosen their orders, or the places that they go to, one by one. */
  chosen?: 'OrderID' | 'CATLocationToID'
  ending: Ending
  subject: string[]
  /** The fields of the post. */
  fields: object
  reply?: (now: StopNow) => ServerReply
}

/** What the driver reads of goods that others have changed. */
const words = {
  open: 'Mới thêm',
  deliver: 'Đã giao',
  cancel: 'Đã hủy',
  putOff: 'Đã hẹn giao',
  gone: 'Không còn trong chuyến',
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
  { linesOf, chosen, ending, subject, fields, reply }: End,
): { body: Making; once: ActOptions['once'] } {
  const lines = linesOf(seen)
  // Some goods of the stop may have ended earlier.
  const open = lines.filter(line => endOf(line, seen) === 'open')
  // What goes back to the stock may have been delivered before.
  const waiting = open.length ? 'open' : 'deliver'
  return {
    body: ifAsSeen(
      seen,
      now => [now.trip.StatusOfDITOMasterID, ending !== 'deliver' && isFinished(now.stop)],
      now => {
        const news = distinctByField([...lines, ...linesOf(now)], 'ID').filter(
          line => !line.IsGroupReturn && endOf(line, now) !== endOf(line, seen),
        )
        // He is told once, and may then end the rest. What he has chosen stays refused if nothing is left of it.
        const left = linesOf(now).filter(line => endOf(line, now) === waiting)
        const isOffered = !chosen || lines.every(line => left.some(other => other[chosen] === line[chosen]))
        if (isOffered || !news.length) Object.assign(seen, now)
        return news.length ? tellGoods(news, line => words[endOf(line, now)]) : fields
      },
    ),
    once: {
      subject,
      sent: { ending, ...fields },
      // The lines of goods that were delivered before don't tell.
      find:
        ending === 'deliver' && !open.length
          ? () => Promise.resolve('unclear' as const)
          : changedAtStop(seen, {
              // The driver may have arrived since: that tells nothing.
              part: now => ({
                isCancelled: now.stop?.DITOLocationStatusID === stopStatus.cancelled,
                ends: open.map(line => endOf(line, now)),
              }),
              isMade: ({ isCancelled, ends }) => (ends.length ? ends.every(end => end === ending) : isCancelled),
              reply,
            }),
    },
  }
}
