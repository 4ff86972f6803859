import type { DITOLocation } from '@/records/distribution'
import type { DITOGroupProduct } from '@/records/goods-lines'
import { whileLoading } from '@/services/api/read'
import type { Making } from '@/services/api/write'
import { asker } from '@/services/dialogs/layers'
import { pause, renewScreen } from '@/services/unsent'
import { distinct } from '@/services/values'
import { ifOffered } from '@/trips/if-offered'
import { tellNews } from '@/trips/if-seen'
import type { AtStop, StopKind } from './stop-session'

/**
 * Makes a loader for a fact about a stop as the server has it now, such as its goods. To be used before a post that
 * would otherwise undo the office's changes, or confirm them unseen. The loader answers undefined if the stop is gone,
 * and rejects if the trip does not load. For a whole delivery trip see `tripNow`.
 */
export const stopNow =
  <Kind extends StopKind, Fact>(session: AtStop<Kind>, factOf: (now: AtStop<Kind>) => Fact) =>
  async (): Promise<Fact | undefined> => {
    const { trip, stop, profile } = session
    const now = await profile.load(trip.ID)
    const found = now && profile.at(now, stop.ID)
    return found?.stop && factOf({ ...session, trip: now, ...found } as AtStop<Kind>)
  }

/**
 * Whether the driver still has to wait for others. They may have done their part since the stop was loaded, so it is read
 * again first, for three seconds at the most. If he leaves the screen meanwhile, the flow ends here.
 */
export async function stillHolds(isHeld: () => unknown): Promise<boolean> {
  if (!isHeld()) return false
  const { hasLeft } = asker()
  await whileLoading(Promise.race([renewScreen(), pause(3000)]))
  return hasLeft() ? new Promise(() => {}) : !!isHeld()
}

/** A stop to be compared: the server may list its goods and payments in another order each time. */
export const inOrder = <At extends { stop?: DITOLocation; lines: DITOGroupProduct[] }>(at: At): At => ({
  ...at,
  stop: at.stop && { ...at.stop, ListPaymentDirect: sorted(at.stop.ListPaymentDirect, 'OrderID') },
  lines: sorted(at.lines, 'ID'),
})
const sorted = <Key extends string, Row extends Record<Key, number>>(rows: Row[] | null | undefined, key: Key) =>
  rows && [...rows].sort((a, b) => a[key] - b[key])

/**
 * The body of a post that the driver makes for what he has seen at a stop. The office may have changed that since: if
 * `part` of the newest record differs, nothing goes out, and he is told. A `part` that answers undefined is gone, and
 * nothing can be posted about it. `what`: whose status has changed.
 *
 * Of another figure he is told once: with the session itself his next tap goes out, since he sees it by then. What
 * others can take away from him stays refused as long as his form is open: for that, pass `{ ...session }` from when he
 * opened it.
 */
export function ifAsSeen(
  seen: AtStop,
  part: (now: AtStop) => unknown,
  fields: object | ((now: AtStop) => object | false),
  what = 'điểm',
): Making {
  const partOf = (at: AtStop) => JSON.stringify(part(inOrder(at)))
  const before = partOf(seen)
  const load = stopNow(seen, now => partOf(now) === before && now)
  return ifOffered(async () => {
    const now = !!before && (await load())
    return now && (typeof fields === 'function' ? (fields as (now: AtStop) => object | false)(now) : fields)
  }, what)
}

/** Ends a post because others have changed some goods: the driver reads which, and may tap again. */
export function tellGoods(lines: DITOGroupProduct[], wordOf: (line: DITOGroupProduct) => string): never {
  const rows = lines.map(line => [line.OrderCode, line.ProductName, wordOf(line)].filter(Boolean).join(' · '))
  return tellNews('hàng hóa', [distinct(rows).join('\n')])
}
