/*
 * Holds the IDs picked for each choice and tells by them whether a cost is shown. `ids` runs
 * parallel to `choices`, so the order of the choices must not change. `open` leads to `choose`,
 * and each change ends in `set`, which replaces all lists and then calls `changed`.
 */
import { reactive } from 'vue'
import { chooseAction, chooseRows } from '@/flows/ask'
import type { ListFilters } from '@/flows/lists/filters'
import type { TroubleItem } from '@/records/costs'

interface Choice {
  caption: string
  title: string
  rows: () => Named[]
  /** The leg or the kind of a cost. */
  idOf: (cost: TroubleItem) => number | null | undefined
  /** Only some tenants offer this choice. */
  isOffered: () => boolean | undefined
}

/** A leg or a kind, as far as it can be chosen. */
type Named = { ID: number; Name: string }

export const byLeg = (rows: () => Named[], isOffered: Choice['isOffered']): Choice => ({
  caption: 'Chặng vận hành',
  title: 'CHẶNG VẬN HÀNH',
  rows,
  idOf: ({ RouteID }) => RouteID,
  isOffered,
})

export const byKind = (rows: () => Named[]): Choice => ({
  caption: 'Loại phí',
  title: 'LOẠI PHÍ',
  rows,
  idOf: ({ GroupOfTroubleID }) => GroupOfTroubleID,
  isOffered: () => true,
})

/** Filters the costs that are shown. The totals still count all of them. */
export function useCostFilters(choices: Choice[], changed: () => unknown) {
  const filters = reactive({
    ids: choices.map((): number[] => []),
    get on() {
      return filters.ids.flat().length
    },
    open,
    clear: () => set(choices.map(() => [])),
    // A cost must pass every choice, and within one choice any picked ID will do. An empty list
    // lets all through. With leg 41 picked, a cost without a leg counts as -1 and is hidden.
    shows: (cost: TroubleItem) =>
      choices.every(({ idOf }, i) => !filters.ids[i].length || filters.ids[i].includes(idOf(cost) ?? -1)),
  })

  function set(ids: number[][]) {
    filters.ids = ids
    changed()
  }

  async function open() {
    const entries = choices
      .map(({ caption, isOffered }, i) => ({ i, isOffered, text: `${caption} (${filters.ids[i].length})` }))
      .filter(({ isOffered }) => isOffered())
    // A single offered choice opens directly. With none, `entry` is undefined and nothing opens.
    const entry = entries.length > 1 ? await chooseAction(entries, { title: 'Lựa chọn', cancel: 'Đóng' }) : entries[0]
    if (entry) await choose(entry.i)
  }

  async function choose(index: number) {
    const { title, rows: find } = choices[index]
    const rows = find()
    const chosen = await chooseRows({
      title,
      rows,
      text: ({ Name }) => Name,
      chosen: rows.filter(({ ID }) => filters.ids[index].includes(ID)),
      search: 'Nhập tìm nhanh',
      clear: 'Bỏ chọn tất cả',
    })
    // Leaving the list without an answer keeps the filter, whereas an empty selection is still an
    // array and clears it.
    if (chosen) set(filters.ids.map((ids, i) => (i === index ? chosen.map(({ ID }) => ID) : ids)))
  }

  return filters satisfies ListFilters
}
