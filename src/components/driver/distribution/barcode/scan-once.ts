import { unless, type Making } from '@/services/api/write'
import type { ActStepOptions } from '@/trips/actions'
import { changedIn } from '@/trips/made'
import { goodsAt, isWaiting, scanState, type Scanning, type Side } from './goods'
import type { ScannedLine, ScannedTrip } from './scanned-trips'

/** Whether a goods line shows that an action has reached the server. */
const hasArrived = {
  barcodescan: (line, side) => !!line && !isWaiting(line, side),
  revertgroup: (line, side) => !!line && isWaiting(line, side),
  deletegroup: line => !line,
  cancelgroup: (line, side) => (line?.[side.state] ?? scanState.none) === scanState.none,
} satisfies Record<string, (line: ScannedLine | undefined, side: Side) => boolean>

export type ScanAction = keyof typeof hasArrived

interface Scan {
  action: ScanAction
  /** The goods that are confirmed or taken back; empty for a code that only the server knows. */
  lines: number[]
  code: string
  fields: object
}

/** The body and the options of a scan, which must not be posted twice. `at` answers the trip as the screen shows it. */
export function scanOnce(
  at: () => Scanning,
  { action, lines, code, fields }: Scan,
): { body: object | Making; once: ActStepOptions['once'] } {
  const { kind, trip, side } = at()
  const isDone = (ID: number) =>
    hasArrived[action](
      at().trip.ListGroupProduct.find(line => line.ID === ID),
      side,
    )
  if (lines.length)
    return {
      body: unless(() => lines.every(isDone), fields),
      once: { subject: lines.map(ID => `line ${ID} scanned`) },
    }
  // The server adds an order to the trip, or confirms one more parcel with the same code.
  const confirmed = (now: ScannedTrip) =>
    goodsAt({ ...at(), trip: now })
      .filter(line => line.barcode.toLowerCase() === code.toLowerCase() && !isWaiting(line, side))
      .map(({ ID }) => ID)
  return {
    body: fields,
    once: {
      subject: `${action} of ${code} on ${trip.ID}`,
      sent: code,
      find: changedIn({
        load: async (): Promise<ScannedTrip | undefined> => kind.load(trip.ID),
        part: confirmed,
        before: confirmed(trip),
        isMade: (now, before) => now.length > before.length,
      }),
    },
  }
}
