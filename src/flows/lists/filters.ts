import { reactive, type Ref } from 'vue'
import type { ServerReply } from '@/records/reply'
import { Failure } from '@/services/api/failure'
import { attempt } from '@/services/api/read'
import { dialogService } from '@/services/dialogs/dialog.service'
import { session, type HeldList } from '@/services/session/session'
import { refuse } from '@/services/api/refuse'
import { chooseRow, chooseRows } from '../ask'
import { chooseAction } from '../choose-action'

/**
 * Where the applied ids are kept: in a ref, which with `stored(owner, key, [])` outlasts a restart, or in the session,
 * for a choice that screens share.
 */
type Choice = Ref<number[]> | HeldList

export interface Filter<Row> {
  /** The caption on the sheet of filters. The number of applied rows is added to it. */
  entry: string
  title: string
  /** The rows, or a function that fetches them each time that the filter is opened. */
  rows: Row[] | (() => Promise<Row[] | null | undefined>)
  /** The text when no rows were fetched, or the search finds none. */
  empty?: string
  /** The id of a row for requests; by default its `ID`. */
  id?: (row: Row) => number
  text: (row: Row) => string
  swatch?: (row: Row) => string
  choice: Choice
  /** Only one row can be chosen, and a tap applies it. "orNone": a tap on the applied row takes the filter off. */
  one?: boolean | 'orNone'
  /** A row is always chosen: the filter is not counted, and stays when the filters are taken off. */
  always?: boolean
  /** False: the filter is not on the sheet, since it is chosen elsewhere, but it narrows this list too. */
  offered?: boolean
  /** The placeholder of the search field. Fetched rows have one by default. */
  search?: string
  close?: string
  /** Closing the filter leads back to the sheet. */
  returns?: boolean
  /**
   * The caption of the button that applies the ticked rows. With it, the button `none` only shows if it has a caption.
   */
  agree?: string
  /** That button can't be tapped before a row is ticked. */
  atLeastOne?: boolean
  /** The caption of the button that applies an empty choice. */
  none?: string
  /** The caption of a button that takes all ticks away, without closing. It replaces the button `none`. */
  untick?: string
  /** Takes the filter off, if for the server an empty choice means something else. */
  unset?: () => void
  /** Keeps the ticks as they were last, even if they were not applied. The filter opens with these. */
  ticks?: Ref<number[]>
  /** Called after a choice has been applied, to load the list again. */
  apply: () => unknown
}

/** The filters of a list, for its `FilterButton` and `MoreRows`. */
export interface ListFilters {
  /** How many choices are on. */
  on: number
  open(): unknown
  /** Takes all of them off. */
  clear(): unknown
}

/** The chosen ids, for a request. */
export const chosenOf = (choice: Choice) => (typeof choice === 'string' ? session.lists[choice].ids : choice.value)

function setChoice<Row extends object>({ choice }: Filter<Row>, ids: number[], rows: Row[]) {
  if (typeof choice === 'string') session.lists[choice] = { ids, rows }
  else choice.value = ids
}

const unsetChoice = <Row extends object>(filter: Filter<Row>) =>
  filter.unset ? filter.unset() : setChoice(filter, [], [])

export function useFilters<Rows extends object[]>(
  ...filters: { [Place in keyof Rows]: Filter<Rows[Place]> }
): ListFilters {
  const all = filters as Filter<object>[]
  const narrowing = all.filter(({ always }) => !always)
  return reactive({
    get on() {
      return narrowing.reduce((count, { choice }) => count + chosenOf(choice).length, 0)
    },
    open: () => openFilters(all),
    clear() {
      for (const filter of narrowing) {
        unsetChoice(filter)
        if (filter.ticks) filter.ticks.value = []
      }
      // A list that several filters narrow loads once.
      for (const apply of new Set(narrowing.map(filter => filter.apply))) apply()
    },
  })
}

/** Opens the sheet with a list's filters. Each entry opens one filter. */
export async function openFilters<Rows extends object[]>(filters: [...{ [Place in keyof Rows]: Filter<Rows[Place]> }]) {
  const entries = (filters as Filter<object>[])
    .filter(({ offered = true }) => offered)
    .map(filter => ({ text: `${filter.entry} (${chosenOf(filter.choice).length})`, filter }))
  const chosen = await chooseAction(entries)
  if (!chosen) return
  const applied = await openPicker(chosen.filter)
  if (!applied && chosen.filter.returns) await openFilters(filters)
}

/** Opens one filter, with the applied rows ticked. Answers whether the user has applied a choice. */
export async function openPicker<Row extends object>(filter: Filter<Row>): Promise<boolean> {
  const rows = typeof filter.rows === 'function' ? await fetchRows(filter.rows, filter.empty) : filter.rows
  let isCleared = false
  const chosen = rows && (await choose(filter, rows, () => (isCleared = true)))
  if (!chosen) return false
  if (isCleared) unsetChoice(filter)
  else setChoice(filter, chosen.map(idOf(filter)), rows)
  filter.apply()
  return true
}

const idOf = <Row extends object>({ id }: Filter<Row>) => id ?? ((row: Row) => (row as { ID: number }).ID)

async function choose<Row extends object>(
  filter: Filter<Row>,
  rows: Row[],
  cleared: () => void,
): Promise<Row[] | undefined> {
  const { title, text, swatch, close, agree, choice, none = 'Không chọn', untick, ticks } = filter
  const key = idOf(filter)
  const search = filter.search ?? (typeof filter.rows === 'function' && 'Nhập tìm kiếm')
  // A number and its text are the same id.
  const ids = new Set((ticks?.value ?? chosenOf(choice)).map(String))
  const chosen = rows.filter(row => ids.has(String(key(row))))
  if (filter.one) {
    const row = await chooseRow({
      title,
      rows,
      key,
      lines: row => [text(row)],
      swatch,
      search,
      selected: chosen[0],
      agree,
      close: close ?? 'Đóng',
    })
    return row && (filter.one === 'orNone' && row === chosen[0] ? [] : [row])
  }
  return chooseRows({
    title,
    rows,
    key,
    text,
    swatch,
    search,
    notFound: filter.empty,
    chosen,
    close,
    agree,
    untick,
    clear: untick || (agree && !filter.none) ? undefined : none,
    cleared,
    atLeastOne: filter.atLeastOne,
    left(ticked) {
      if (ticks) ticks.value = ticked.map(key)
    },
  })
}

async function fetchRows<Row>(
  fetch: () => Promise<Row[] | null | undefined>,
  empty = 'Không có dữ liệu',
): Promise<Row[] | undefined> {
  const rows = await attempt(
    fetch().then(rows => rows ?? Promise.reject(new Failure())),
    dialogService.alertErr,
  )
  if (!rows || rows.length) return rows
  const refusal = (rows as ServerReply).Error
  await (refusal ? refuse(refusal) : dialogService.tell(empty))
  return undefined
}
