import { reactive, type Ref } from 'vue'
import type { ServerReply } from '@/records/reply'
import { dialogService } from '@/services/dialogs/dialog.service'
import { underOverlay } from '@/services/dialogs/loading.service'
import { top } from '@/services/navigation'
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
  /** Said when none were fetched. */
  empty?: string
  /** What requests carry; the row's `ID` when it is missing. */
  id?: (row: Row) => number
  text: (row: Row) => string
  swatch?: (row: Row) => string
  choice: Choice
  /** A tap on a row applies it. */
  one?: boolean
  /** The hint of the search field, which fetched rows have anyway. */
  search?: string
  close?: string
  /** The caption of a button that takes the ticks away and stays, where "Không chọn" applies an empty choice. */
  untick?: string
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

const chosenOf = (choice: Choice) => (typeof choice === 'string' ? session.lists[choice].ids : choice.value)

function setChoice<Row extends object>({ choice }: Filter<Row>, ids: number[], rows: Row[]) {
  if (typeof choice === 'string') session.lists[choice] = { ids, rows }
  else choice.value = ids
}

export function useFilters<Rows extends object[]>(
  ...filters: { [Place in keyof Rows]: Filter<Rows[Place]> }
): ListFilters {
  const all = filters as Filter<object>[]
  return reactive({
    get on() {
      return all.reduce((count, { choice }) => count + chosenOf(choice).length, 0)
    },
    open: () => openFilters(all),
    clear() {
      for (const filter of all) {
        setChoice(filter, [], [])
        if (filter.ticks) filter.ticks.value = []
      }
      // A list that several filters narrow loads once.
      for (const apply of new Set(all.map(filter => filter.apply))) apply()
    },
  })
}

/** The sheet with a list's filters. Each entry opens its picker. */
export async function openFilters<Rows extends object[]>(filters: [...{ [Place in keyof Rows]: Filter<Rows[Place]> }]) {
  const entries = (filters as Filter<object>[]).map(filter => ({
    text: `${filter.entry} (${chosenOf(filter.choice).length})`,
    filter,
  }))
  const chosen = await chooseAction(entries)
  if (chosen) await openPicker(chosen.filter)
}

/** The rows of one filter, with the applied ones ticked. Closing it changes nothing. */
async function openPicker<Row extends object>(filter: Filter<Row>) {
  const screen = top.value
  const rows = typeof filter.rows === 'function' ? await fetchRows(filter.rows, filter.empty) : filter.rows
  // The list may have been left while they were on their way.
  const chosen = rows && top.value === screen && (await choose(filter, rows))
  if (!chosen) return
  setChoice(filter, chosen.map(idOf(filter)), rows)
  filter.apply()
}

const idOf = <Row extends object>({ id }: Filter<Row>) => id ?? ((row: Row) => (row as { ID: number }).ID)

async function choose<Row extends object>(filter: Filter<Row>, rows: Row[]): Promise<Row[] | undefined> {
  const { title, text, swatch, close, choice, untick, ticks } = filter
  const key = idOf(filter)
  const search = filter.search ?? (typeof filter.rows === 'function' && 'Nhập tìm kiếm')
  const ids = new Set(ticks?.value ?? chosenOf(choice))
  const chosen = rows.filter(row => ids.has(key(row)))
  if (filter.one) {
    const row = await chooseRow({
      title,
      rows,
      key,
      lines: row => [text(row)],
      swatch,
      search,
      selected: chosen[0],
      close: close ?? 'Đóng',
    })
    return row && [row]
  }
  return chooseRows({
    title,
    rows,
    key,
    text,
    swatch,
    search,
    chosen,
    close,
    untick,
    clear: untick ? undefined : 'Không chọn',
    left: ticked => ticks && (ticks.value = ticked.map(key)),
  })
}

async function fetchRows<Row>(
  fetch: () => Promise<Row[] | null | undefined>,
  empty = 'Không có dữ liệu',
): Promise<Row[] | undefined> {
  try {
    const rows = await underOverlay(fetch())
    if (!rows) throw undefined
    if (rows.length) return rows
    const refusal = (rows as ServerReply).Error
    await (refusal ? refuse(refusal) : dialogService.tell(empty))
  } catch (error) {
    await dialogService.alertErr(error)
  }
  return undefined
}
