import type { ActOptions } from '@/trips/actions'
import { madeIn } from '@/trips/made'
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

/**
 * Keeps a scan from being posted twice. `lines` are the goods that it confirms or takes back; empty for a code that
 * only the server knows.
 */
export function scanOnce(at: Scanning, action: ScanAction, lines: number[], code: string): ActOptions['once'] {
  const { kind, trip, side } = at
  const hasCode = ({ barcode }: { barcode: string }) => barcode.toLowerCase() === code.toLowerCase()
  return {
    subject: lines.length ? lines.map(ID => `${action} of line ${ID}`) : `${action} of ${code} on ${trip.ID}`,
    sent: lines,
    find: madeIn(
      async (): Promise<ScannedTrip | null> => (await kind.load(trip.ID)) ?? null,
      now =>
        lines.length
          ? lines.every(ID =>
              hasArrived[action](
                now.ListGroupProduct.find(line => line.ID === ID),
                side,
              ),
            )
          : goodsAt({ ...at, trip: now }).some(line => hasCode(line) && !isWaiting(line, side)),
      () => ({ ListUpdated: lines }),
    ),
  }
}
