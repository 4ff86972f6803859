import type { Found } from '@/services/api/once'
import { attempt, whileLoading } from '@/services/api/read'
import type { Making } from '@/services/api/write'
import { alreadyTold, dialogService } from '@/services/dialogs/dialog.service'
import { asker } from '@/services/dialogs/layers'
import { lacksOwnChange, renewScreen } from '@/services/unsent'

/**
 * The body of a step that others may have made impossible since the user saw its button. `look` reads the record again
 * just before the post, and answers its fields, or nothing if the step is no longer on offer. Then nothing goes out: the
 * user is told, and the screen shows what is true. `what`: whose status has changed.
 */
export const ifOffered =
  (look: () => Promise<object | false | null | undefined>, what = 'chuyến'): Making =>
  async ({ isAgain }) => {
    // A step that has gone after an answer which was lost, or for which he has not waited, is most likely his own doing, and
    // no news. But a popup would stay open without a word.
    const isOwn = isAgain || (!asker().popup && lacksOwnChange())
    // What he has confirmed goes out, even if he opens another screen meanwhile.
    const found = await attempt(
      look().then(fields => ({ fields })),
      undefined,
      { anywhere: true },
    )
    if (!found) throw alreadyTold
    if (found.fields) return found.fields
    if (!isOwn) void dialogService.tell(`Trạng thái ${what} vừa được thay đổi, vui lòng kiểm tra lại.`)
    void renewScreen()
    return undefined
  }

interface FromNow<Held> {
  /** Reads the record. Undefined: nothing can be posted about it any more. */
  load: () => Promise<Held | undefined>
  /** The user's entries. */
  sent: unknown
  /** A body that needs nothing of the record goes out even if that does not load: then nobody can look for the post. */
  fields: object | ((now: Held) => object | false)
  /** Looks for the post after a lost answer. `before` is the record from which it was made. */
  find: (before: Held) => () => Promise<Found>
  /** See `ifOffered`. */
  what?: string
}

/** A post with entries, made from the newest record, and by the same record it is found again after a lost answer. */
export function fromNow<Held>({ load, sent, fields, find, what }: FromNow<Held>) {
  let before: Held | undefined
  const making: Making =
    typeof fields === 'function'
      ? ifOffered(async () => {
          before = await load()
          return before && (fields as (now: Held) => object | false)(before)
        }, what)
      : async () => {
          before = await whileLoading(load()).catch(() => undefined)
          return fields
        }
  return { fields: making, once: { sent, find: async () => (before ? find(before)() : ('unclear' as const)) } }
}
