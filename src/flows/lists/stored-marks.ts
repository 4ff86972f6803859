import { computed } from 'vue'
import { stored } from '@/services/storage/stored'

/** A row as phones keep it: beside the others of its list, with a mark if it is chosen. */
interface Marked {
  ID: number
  Name: string
  isCheck?: boolean
}

interface Marks {
  /** The name of the list in the stored record. Without it phones store the list itself. */
  list?: string
  /** The name of the chosen ids, where the record holds them as well. */
  ids?: string
  /** The name of the field that says whether anything is chosen. */
  has?: string
  /** The list, with the marks that it has as long as the phone keeps none. */
  rows: Marked[]
}

/** The rows and the choice of a filter that phones keep as a whole list with its marks. */
export function storedMarks(owner: string, key: string, { list, ids, has, rows }: Marks) {
  const record = stored<unknown>(owner, key, {})
  function marked(): Marked[] {
    const kept = list ? (record.value as Record<string, unknown>)[list] : record.value
    return (Array.isArray(kept) ? (kept as Marked[]) : rows).filter(({ isCheck }) => isCheck)
  }
  return {
    rows,
    choice: computed({
      // A row that came later than the phone's list has no mark there.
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
 * The chosen ids of a filter that phones store as a plain list; `first` are chosen until there is one. Any other stored
 * value counts as no choice.
 */
export function storedIDs(owner: string, key: string, first: number[] = []) {
  const ids = stored<number[]>(owner, key, first)
  if (!Array.isArray(ids.value)) ids.value = []
  return ids
}
