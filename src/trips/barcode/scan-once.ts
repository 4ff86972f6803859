/*
 * Builds the `once` part of a scan action: a subject that names the action and its target, the
 * line IDs sent, and a lookup that loads the trip again and tests whether the action shows there.
 * With IDs, each line has to pass the test in `leaves` for the action. Without them, one line from
 * `goodsAt` that has the code and no longer waits is enough.
 */
import type { ActOptions } from '../actions'
import { madeIn } from '../made'
import { goodsAt, isWaiting, scanState, type Scanning, type Side } from './goods'
import type { ScannedLine, ScannedTrip } from './scanned-trips'

/** Shows in a line that the action has arrived. */
const leaves = {
  barcodescan: (line, side) => !!line && !isWaiting(line, side),
  revertgroup: (line, side) => !!line && isWaiting(line, side),
  deletegroup: line => !line,
  // A line that is gone or has no state on this side counts as `scanState.none`, so it passes.
  cancelgroup: (line, side) => (line?.[side.state] ?? scanState.none) === scanState.none,
} satisfies Record<string, (line: ScannedLine | undefined, side: Side) => boolean>

export type ScanAction = keyof typeof leaves

/** Goods are confirmed or taken back once: `lines`, or those of a code that only the server knows. */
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
              leaves[action](
                now.ListGroupProduct.find(line => line.ID === ID),
                side,
              ),
            )
          : goodsAt({ ...at, trip: now }).some(line => hasCode(line) && !isWaiting(line, side)),
      () => ({ ListUpdated: lines }),
    ),
  }
}
