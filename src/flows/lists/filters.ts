import { reactive, type Ref } from 'vue'
import type { ServerReply } from '@/records/reply'
import { attempt } from '@/services/api/read'
import { dialogService } from '@/services/dialogs/dialog.service'
import { session, type HeldList } from '@/services/session/session'
import { refuse } from '@/services/api/refuse'
import { chooseRow, chooseRows } from '../ask'
import { chooseAction } from '../choose-action'

/** Where applied ids live: a ref, which `stored(owner, key, [])` keeps over a restart, or a list that screens hand on. */
type Choice = Ref<number[]> | HeldList

export interface Filter<Row> {
  /** The caption on the sheet, followed by the size of the applied choice. */
  entry: string
  title: string
  /** Fixed, or fetched at each opening. */
  rows: Row[] | (() => Promise<Row[] | null | undefined>)
  /** Said when none were fetched, or found. */
  empty?: string
  /** The field of a row that requests send; its `ID` when this is missing. */
  id?: (row: Row) => number
  text: (row: Row) => string
  swatch?: (row: Row) => string
  choice: Choice
  /** A tap on a row applies it. "orNone": a tap on the applied one takes it off again. */
  one?: boolean | 'orNone'
  /** There is always one: it hides nothing, and stays when the filters are taken off. */
  always?: boolean
  /** False: it narrows this list too, but is chosen elsewhere. */
  offered?: boolean
  /** The hint of the search field, which fetched rows have anyway. */
  search?: string
  close?: string
  /** Closing it leads back to the sheet. */
  returns?: boolean
  /** The caption of the button that applies the ticks; no other then applies none, unless it has a caption too. */
  agree?: string
  /** That button waits for a tick. */
  atLeastOne?: boolean
  /** The caption of the button that applies an empty choice. */
  none?: string
  /** The caption of a button that takes the ticks away and stays, in the place of that one. */
  untick?: string
  /** Takes the choice off, where an empty one says something else. */
  unset?: () => void
  /** Shows the ticks as they were left last, applied or not, instead of the applied choice. */
  ticks?: Ref<number[]>
  /** Told that a choice has been applied. */
  apply: () => unknown
}

/** A list's filters, as its head and the text of an empty list need them. */
export interface ListFilters {
  /** How many choices are on. */
  on: number
  open(): unknown
  /** Takes all of them off. */
  clear(): unknown
}

/** What a request says of a choice. */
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

/** The sheet with a list's filters. Each entry opens its picker. */
export async function openFilters<Rows extends object[]>(filters: [...{ [Place in keyof Rows]: Filter<Rows[Place]> }]) {
  const entries = (filters as Filter<object>[])
    .filter(({ offered = true }) => offered)
    .map(filter => ({ text: `${filter.entry} (${chosenOf(filter.choice).length})`, filter }))
  const chosen = await chooseAction(entries)
  if (!chosen) return
  const applied = await openPicker(chosen.filter)
  if (!applied && chosen.filter.returns) await openFilters(filters)
}

/** The rows of one filter, with the applied ones ticked. Closing it changes nothing. Answers whether a choice was applied. */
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
    left: ticked => ticks && (ticks.value = ticked.map(key)),
  })
}

async function fetchRows<Row>(
  fetch: () => Promise<Row[] | null | undefined>,
  empty = 'Không có dữ liệu',
): Promise<Row[] | undefined> {
  const rows = await attempt(
    fetch().then(rows => rows ?? Promise.reject()),
    dialogService.alertErr,
  )
  if (!rows || rows.length) return rows
  const refusal = (rows as ServerReply).Error
  await (refusal ? refuse(refusal) : dialogService.tell(empty))
  return undefined
}
