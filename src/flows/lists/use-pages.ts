import { inject, onScopeDispose, shallowReactive } from 'vue'
import type { ErrorReply, ServerReply } from '@/records/reply'
import { dialogService, forgetUnloaded } from '@/services/dialogs/dialog.service'
import { unrefused, whileLoading } from '@/services/api/read'
import { visitKey } from '@/services/navigation'
import { refuse } from '@/services/api/refuse'

export interface PagesOptions<Row, Filter> {
  /** Loads one page; the first is 1. `filter` is the one with which the list began. */
  load: (page: number, pageSize: number, filter: Filter) => Promise<Row[] | null | undefined>
  /** The filter for all pages. It is read when the list begins. */
  filter?: () => Filter
  /**
   * Tells rows apart, if the server may send one twice. `remove` needs it, and so does a list that others shorten while
   * the user scrolls.
   */
  key?: (row: Row) => unknown
  /** Prepares a row for the screen. */
  prepare?: (row: Row) => Row
  /** False: the first answer is the whole list. */
  paged?: boolean
  /** Whether the OK of an error restarts the screen: always, only after a lost connection, or never. */
  reloads?: 'always' | 'lost' | 'never'
  /** Empties the list as soon as a new one is asked for. For lists whose old rows would stand under a wrong heading. */
  clears?: boolean
  /** Shows no overlay. */
  quiet?: boolean
}

export interface Pages<Row> {
  /** Don't change a row in this list: use `change`. */
  rows: Row[]
  /** A request is under way. */
  loading: boolean
  /** The server has no more rows. */
  ended: boolean
  /** The last request has failed. The next one waits for the user's tap. */
  failed: boolean
  /**
   * Begins again at the first page. The old rows stay until it has arrived. The answer to an earlier request is
   * ignored.
   */
  restart(): Promise<void>
  loadMore(): Promise<void>
  /** Loads the shown rows again, for `useRenewal`. Rejects if that fails. */
  renew(): Promise<void>
  /**
   * Changes fields of a row. `hasLeft`: with these, the row is no longer in the server's list, but it still shows here.
   */
  change(row: Row, fields: Partial<Row>, hasLeft?: boolean): void
  /** Removes a row that is no longer in the server's list. */
  remove(row: Row): void
}

const pageSize = 10
const firstPage = { pages: 1, rows: 0 }

/** A list that is read page by page. `MoreRows.vue`, below its rows, asks for the first page and the next ones. */
export function usePages<Row extends object, Filter = undefined>(options: PagesOptions<Row, Filter>): Pages<Row> {
  const { load, filter, key, prepare = row => row, paged = true, reloads = 'always', quiet = false, clears } = options
  /** How many pages have been read. */
  let pages = 0
  /** How many rows have left the server's list since the last page was loaded. */
  let removed = 0
  /** Whether the next answer replaces the rows, or is added to them. */
  let isAnew = true
  /** All rows came at once, with room for more: so there were none. */
  let isWhole = false
  // A list that comes whole has no pages to keep, and must not take over those of another tab.
  const kept = (paged && inject(visitKey, undefined)?.kept) || {}
  /** With how much a new list begins: when the user comes back, with as much as he had seen. */
  let start = (kept.seen ?? firstPage) as typeof firstPage
  const seen = () => (isAnew ? start : { pages: Math.max(1, pages), rows: list.rows.length })
  onScopeDispose(() => (kept.seen = seen()))
  /** The filter for all pages of the present list, read with the first. Each new list has a record of its own. */
  let currentList: { filter: Filter } | undefined
  /** Makes the list ignore the answer to the request under way. */
  let overtake = () => {}
  onScopeDispose(() => overtake())
  let underWay = Promise.resolve()
  /** Waits until no request is under way. False: the screen has gone, and nobody needs the answer. */
  async function settled() {
    while (list.loading) {
      const latest = underWay
      await latest
      if (list.loading && latest === underWay) return false
    }
    return true
  }

  const same = (row: Row) => (other: Row) => other === row || (!!key && key(other) === key(row))

  const list: Pages<Row> = shallowReactive({
    rows: [],
    loading: false,
    ended: false,
    failed: false,

    async restart() {
      pages = 0
      removed = 0
      isAnew = true
      currentList = undefined
      start = firstPage
      list.ended = false
      if (clears) list.rows = []
      await (underWay = ask())
    },

    async loadMore() {
      if (list.loading || list.ended) return
      // Later rows have moved up on the server by as many as were removed, so an earlier page is asked for again.
      pages = Math.max(0, pages - Math.ceil((removed * pages) / (list.rows.length || 1)))
      removed = 0
      await (underWay = ask())
    },

    async renew() {
      // A request under way may have been answered before the change that led here.
      if (!(await settled())) return
      const before = currentList
      const { rows: shown } = list
      if (!before) return
      start = seen()
      const rows = unrefused(await readSeen((page, size) => load(page, size, before.filter)))
      // The list has been restarted meanwhile, so it is newer.
      if (currentList !== before) return
      // The user has scrolled on meanwhile, or changed a row: this answer may not have that.
      if (list.loading || list.rows !== shown) return list.renew()
      removed = 0
      isAnew = true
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
    currentList ??= { filter: filter?.() as Filter }
    forgetUnloaded()
    overtake()
    const overtaken = new Promise<'overtaken'>(resolve => (overtake = () => resolve('overtaken')))
    const { filter: asked } = currentList
    const read = (page: number, size: number) => Promise.race([load(page, size, asked), overtaken])
    Object.assign(list, { loading: true, failed: false })
    try {
      const answer = isAnew ? readSeen(read, true) : read(pages + 1, pageSize)
      // Later pages load without the overlay, while the user reads on.
      let rows = await (quiet || !isAnew ? answer : whileLoading(answer))
      const isEnd = !rows || (Array.isArray(rows) && !rows.length)
      if (isEnd && key && pages && !isWhole) rows = await lookAgain(read)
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

  /**
   * Reads all that the user has seen at once. Many servers never send more than a page: then each by itself. `waits`:
   * the user has nothing to read until then, so the end of the last page may come later.
   */
  async function readSeen<Answer>(read: (page: number, size: number) => Promise<Answer>, waits = false) {
    const { pages, rows } = start
    const answer = await read(1, pageSize * pages)
    // If the pages were longer than asked for, nobody knows where the last one begins.
    const enough = waits && key && rows <= pageSize * pages ? Math.min(rows, pageSize * (pages - 1) + 1) : rows
    if (pages === 1 || !Array.isArray(answer) || answer.length >= enough) return answer
    const answers = await Promise.all(Array.from({ length: pages }, (_, i) => read(i + 1, pageSize)))
    return answers.find(page => page && !Array.isArray(page)) ?? answers.flatMap(page => (page ?? []) as Row[])
  }

  /**
   * If others have removed rows while the user scrolled, later ones have moved up to pages that he had already. So the
   * end of the list counts only if all its rows are here.
   */
  async function lookAgain<Answer>(read: (page: number, size: number) => Promise<Answer>) {
    let answer: Answer | Row[]
    start = seen()
    do {
      removed = 0
      answer = await readSeen(read)
      // What the user has removed meanwhile may still be in this answer.
    } while (removed)
    if (!Array.isArray(answer)) return answer
    if (answer.every((row: Row) => list.rows.some(same(row)))) return []
    isAnew = true
    return answer as Row[]
  }

  function add(answer: Row[]) {
    const before = isAnew ? [] : list.rows
    const keys = new Set(key && before.map(key))
    const fresh = key ? answer.filter(row => !keys.has(key(row)) && keys.add(key(row))) : answer
    if (answer.length) {
      pages = isAnew ? start.pages : pages + 1
      isWhole = isAnew ? answer.length < pageSize * pages : isWhole && !fresh.length
      // The list ends here, or the server's limit lies within the last page: `loadMore` asks for that one again.
      if (isAnew && isWhole && key && pages > 1) removed++
    }
    isAnew = false
    list.ended = !paged || !answer.length
    list.rows = [...before, ...fresh.map(prepare)]
  }

  return list
}
