import { alreadyTold, dialogService } from '@/services/dialogs/dialog.service'
import { renewScreen } from '@/services/unsent'
import { ifOffered } from './if-offered'
import { changedIn } from './made'

type Words = (string | number | null | undefined)[]

/** Ends a post because others have changed its record: the user reads what it says now, and may tap again. */
export function tellNews(what: string, words: Words): never {
  void renewScreen()
  const name = what[0].toUpperCase() + what.slice(1)
  const now = words.filter(Boolean).join(' · ')
  dialogService.deny(`${name} vừa được thay đổi, vui lòng kiểm tra lại${now && `:\n${now}`}`)
  throw alreadyTold
}

/** Whether a value is news to the user: neither `known` to him, nor `sent` by himself. From then on it is none. */
export function isNews<Value>(known: Set<Value>, now: Value, ...sent: Value[]): boolean {
  for (const value of sent) known.add(value)
  return known.size < known.add(now).size
}

interface Seen<Held> {
  /** The record as the user saw it when he began. */
  seen: Held
  load: () => Promise<Held | null | undefined>
  /** All that the user goes by. */
  part: (record: Held) => unknown
  /** Whether the step is on offer for the record as it is by now. */
  offered: (now: Held) => unknown
  /** What the record is, and what a message says of it. */
  what: string
  words: (now: Held) => Words
}

/**
 * For a step whose question may stay open while others change the record: its user is told once of another figure or
 * note, and his next tap goes out. A step that is no longer on offer stays refused.
 */
export function stepOn<Held>({ seen, load, part, offered, what, words }: Seen<Held>) {
  const isSame = (one: Held, other: Held) => JSON.stringify(part(one)) === JSON.stringify(part(other))
  const wasOffered = offered(seen)
  const step = {
    /** The record as the user knows it by now. */
    seen,
    /** Others have changed it since he began. */
    hasChanged: false,
    /** The body of the post. */
    body: (fields: object) =>
      ifOffered(async () => {
        const now = await load()
        const isOffered = now && (offered(now) || !wasOffered)
        if (isOffered && isSame(now, step.seen)) return fields
        step.hasChanged = true
        if (!isOffered) return false
        step.seen = now
        return tellNews(what, words(now))
      }, what),
    /** Looks for the post after a lost answer, by the `part` that it changes. */
    find<Part>(part: (record: Held) => Part, isMade: (now: Part) => unknown) {
      const before = part(step.seen)
      return async () => {
        const now = (await load()) ?? null
        const found = await changedIn({ load: async () => now, part, before, isMade })()
        // He is told to look at the record.
        if (now && found === 'unclear') step.seen = now
        return found
      }
    },
  }
  return step
}
