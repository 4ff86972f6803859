import { inject, onScopeDispose, shallowReactive } from 'vue'
import type { ErrorReply, ServerReply } from '@/records/reply'
import { dialogService, forgetUnloaded } from '@/services/dialogs/dialog.service'
import { unrefused, whileLoading } from '@/services/api/read'
import { visitKey } from '@/services/navigation'
import { refuse } from '@/services/api/refuse'

export interface PagesOptions<Row, Filter> {
  /** Loads one page, counted from 1, with the filter that the list began with. */
  load: (page: number, pageSize: number, filter: Filter) => Promise<Row[] | null | undefined>
  /** The filter for all pages. It is read when the list begins. */
  filter?: () => Filter
  /** Tells rows apart where the server may send one again. Needed by `remove`. */
  key?: (row: Row) => unknown
  /** Adds to a row what the screen needs. */
  prepare?: (row: Row) => Row
  /** False: the first answer is the whole list. */
  paged?: boolean
  /** When the OK of an error restarts the screen: always, only after a lost connection, or never. */
  reloads?: 'always' | 'lost' | 'never'
  /** Empties the list as soon as another one is asked for, where the old rows would stand under the wrong name. */
  clears?: boolean
  /** Without the overlay. */
  quiet?: boolean
}

export interface Pages<Row> {
  /** Replaced as a whole: a row is changed with `change`. */
  rows: Row[]
  /** An answer is on its way. */
  loading: boolean
  /** The server has no more rows. */
  ended: boolean
  /** The last request failed; more is asked only when the user wants it. */
  failed: boolean
  /** Begins again at the first page; the rows before stay until it is there. It overtakes a request that is under way. */
  restart(): Promise<void>
  loadMore(): Promise<void>
  /** Loads the shown rows again, for `useRenewal`. A failure rejects. */
  renew(): Promise<void>
  /** `hasLeft`: the server's list has the row no more, as it is now. Here it stays in sight. */
  change(row: Row, fields: Partial<Row>, hasLeft?: boolean): void
  /** The row has left the list on the server as well. */
  remove(row: Row): void
}

const pageSize = 10

/** A list that is read page by page; `MoreRows.vue` below it asks for the first page and for the next ones. */
export function usePages<Row extends object, Filter = undefined>(options: PagesOptions<Row, Filter>): Pages<Row> {
  const { load, filter, key, prepare = row => row, paged = true, reloads = 'always', quiet = false, clears } = options
  let page = 1
  let removed = 0
  /** The next answer replaces the rows; otherwise it is added to them. */
  let isAnew = true
  /** A screen that the user comes back to shows as many rows as he had seen. */
  const kept = inject(visitKey, undefined)?.kept ?? {}
  let known = Number(kept.pages) || 1
  onScopeDispose(() => (kept.pages = page - 1))
  /** Read once for all pages of one list. */
  let asked: { filter: Filter } | undefined
  /** Takes the answer under way out of the list's hands. */
  let overtake = () => {}
  onScopeDispose(() => overtake())

  const same = (row: Row) => (other: Row) => other === row || (!!key && key(other) === key(row))

  const list: Pages<Row> = shallowReactive({
    rows: [],
    loading: false,
    ended: false,
    failed: false,

    async restart() {
      page = 1
      removed = 0
      isAnew = true
      asked = undefined
      known = 1
      list.ended = false
      if (clears) list.rows = []
      await ask()
    },

    async loadMore() {
      if (list.loading || list.ended) return
      // Removed rows have made the server's later ones move up, so the page before is asked for again.
      page = Math.max(1, page - Math.ceil(removed / pageSize))
      removed = 0
      await ask()
    },

    async renew() {
      const before = asked
      const shown = Math.max(1, page - 1)
      if (!before || list.loading) return
      const rows = unrefused(await load(1, pageSize * shown, before.filter))
      // The user has gone on meanwhile.
      if (asked !== before || list.loading) return
      page = 1
      removed = 0
      isAnew = true
      known = shown
      add(Array.isArray(rows) ? rows : [])
    },

    change(row, fields, hasLeft) {
      list.rows = list.rows.map(other => (same(row)(other) ? { ...other, ...fields } : other))
      if (hasLeft) removed++
    },

    remove(row) {
      list.rows = list.rows.filter(other => !same(row)(other))
      removed++
    },
  })

  async function ask() {
    asked ??= { filter: filter?.() as Filter }
    forgetUnloaded()
    overtake()
    const overtaken = new Promise<'overtaken'>(resolve => (overtake = () => resolve('overtaken')))
    Object.assign(list, { loading: true, failed: false })
    try {
      const answer = Promise.race([load(page, pageSize * known, asked.filter), overtaken])
      // Later pages come while the user reads on.
      const rows = await (quiet || page > 1 ? answer : whileLoading(answer))
      if (rows === 'overtaken') return
      const refusal = (rows as ServerReply | undefined)?.Error
      list.failed = !!refusal
      if (refusal) void refuse(refusal)
      else add(Array.isArray(rows) ? rows : [])
    } catch (error) {
      list.failed = true
      const reload = reloads === 'lost' ? (error as ErrorReply | undefined)?.Reload : reloads === 'always'
      void dialogService.alertErr(error, !reload)
    }
    list.loading = false
  }

  function add(answer: Row[]) {
    const before = isAnew ? [] : list.rows
    isAnew = false
    page += known
    known = 1
    list.ended = !paged || !answer.length
    const keys = new Set(key && before.map(key))
    const fresh = key ? answer.filter(row => !keys.has(key(row)) && keys.add(key(row))) : answer
    list.rows = [...before, ...fresh.map(prepare)]
  }

  return list
}
