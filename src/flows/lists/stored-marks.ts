import { computed } from 'vue'
import { session } from '@/services/session/session'
import { stored } from '@/services/storage/stored'

/** A row of a stored list. */
interface Marked {
  ID: number
  Name: string
  /** Whether the row is chosen. */
  isCheck?: boolean
}

interface Marks {
  /** The field of the stored record that holds the list. If absent, the list itself is stored. */
  list?: string
  /** The field that holds the chosen ids, if the record has one. */
  ids?: string
  /** The field that tells whether anything is chosen, if the record has one. */
  has?: string
  /** All rows, with the marks that count as long as the phone has stored none. */
  rows: Marked[]
}

/** The rows and the choice of a filter for which phones store the whole list, with a mark on each chosen row. */
export function storedMarks(owner: string, key: string, { list, ids, has, rows }: Marks) {
  const record = stored<unknown>(owner, key, {})
  function marked(): Marked[] {
    const kept = list ? (record.value as Record<string, unknown>)[list] : record.value
    return (Array.isArray(kept) ? (kept as Marked[]) : rows).filter(({ isCheck }) => isCheck)
  }
  return {
    rows,
    choice: computed({
      // Only ids of the present rows: the stored list may be older.
      get() {
        const marks = new Set(marked().map(({ ID }) => ID))
        return rows.map(({ ID }) => ID).filter(id => marks.has(id))
      },
      set(chosen: number[]) {
        const all = rows.map(row => ({ ...row, isCheck: chosen.includes(row.ID) }))
        record.value = list
          ? { [list]: all, ...(ids && { [ids]: chosen }), ...(has && { [has]: !!chosen.length }) }
          : all
      },
    }),
  }
}

/**
 * The chosen ids of a filter for which phones store just the ids. Until there is a stored list, those in `first` are
 * chosen. If something else is stored, nothing is.
 */
export function storedIDs(owner: string, key: string, first: number[] = []) {
  const ids = stored<number[]>(owner, key, first)
  if (!Array.isArray(ids.value)) ids.value = []
  return ids
}

/**
 * The same for a filter whose rows are a site's own records, such as its customers. What was chosen on another site, or
 * by another user, is forgotten.
 */
export function storedRecords(owner: string, key: string) {
  const ids = storedIDs(owner, key)
  const user = stored(owner, `${key}User`, '')
  const me = `${session.tenant} ${session.email}`
  if (user.value && user.value !== me) ids.value = []
  user.value = me
  return ids
}
