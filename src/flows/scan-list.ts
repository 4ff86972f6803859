import { shallowReactive, type Component } from 'vue'
import type { CodeKind } from '@/device/scanner'
import { dialogService } from '@/services/dialogs/dialog.service'
import type { PopupButton } from '@/services/dialogs/layers'
import { distinct, distinctByField, when } from '@/services/values'
import { chooseRows } from './ask'
import ScanListPopup from './scan-list.popup.vue'

/** Something that is known by the code on it: a seal, a cage, a bag. */
export interface Coded {
  Code: string
}

/**
 * The result for a text: rows for the end of the list, or the reason why there is none. Undefined: the user knows
 * already, and the typed text stays.
 */
type Reading<Row> = Row[] | string | undefined
/**
 * The text comes without blanks around it, unless the list is `exact`. A typed one may be empty, a scanned one is not.
 */
export type ReadCode<Row> = (text: string, rows: Row[]) => Reading<Row> | Promise<Reading<Row>>

export interface ScanList<Row extends Coded> {
  title: string
  /** The heading above the codes. */
  column: string
  /** Those that are there already. */
  rows: Row[]
  scans?: { caption: string; kind?: CodeKind; read: ReadCode<Row> }[]
  typed?: { placeholder: string; read: ReadCode<Row> }
  /** Blanks around a code count. */
  exact?: boolean
  /** Rows that can be ticked instead of being scanned; those that the list has are left out. */
  pick?: {
    caption: string
    title: string
    placeholder: string
    rows: () => Row[]
    refusal?: (row: Row) => string | undefined
  }

  /** Rows that are finished: they stand under a heading of their own, or have a mark beside the code. */
  finished?: { is: (row: Row) => boolean; text: string; column?: string }
  /** The text that a tap on a row shows. Without it a row can't be opened. */
  detail?: (row: Row) => [label: string, value: string | number][] | undefined
  /** A component below the row's code; its one prop is `row`. */
  below?: Component
  /** The code can be taken over into the field. */
  copies?: (row: Row) => boolean
  /** Further buttons of a row. */
  tools?: { text: string; icon: string; run: (row: Row) => unknown }[]
  /** Asks the user, and tells the server where that has the row. The answer decides whether the row disappears. */
  remove?: (row: Row) => unknown

  /** The first code that is taken closes the list, and is its answer. */
  first?: boolean
  /** Takes the whole list. The popup stays open until it answers something. */
  confirm?: (rows: Row[]) => unknown
  /** The caption of its button. */
  agree?: string
  /** The caption of a button that closes; without it there is a close mark. */
  close?: string
  /** Further buttons below the list. */
  buttons?: PopupButton[]
  /** Told the rows as they stood when the list was closed without being confirmed. */
  left?: (rows: Row[]) => void
}

/** A list as it stands open. */
export interface OpenScanList<Row extends Coded> extends ScanList<Row> {
  /** The text in the field. */
  text: string
  /** A code was left there when the list was to be confirmed. */
  isLeftOver: boolean
  take: (read: ReadCode<Row>, text: string) => Promise<void>
  drop: (row: Row) => void
}

/** Gathers codes: scanned, typed or ticked, one after the other. Answers the rows, or undefined when the list was only closed. */
export async function scanList<Row extends Coded>(how: ScanList<Row>): Promise<Row[] | undefined> {
  const { title, pick, first, confirm, agree = 'Xác nhận', close, buttons = [], left } = how
  const list: OpenScanList<Row> = shallowReactive({
    ...how,
    rows: [...how.rows],
    text: '',
    isLeftOver: false,
    take,
    drop: row => (list.rows = list.rows.filter(other => other !== row)),
  })

  /** Those that the list does not have yet, each once. */
  function fresh(rows: Row[]) {
    const codes = new Set(list.rows.map(({ Code }) => Code))
    return distinctByField(rows, 'Code').filter(({ Code }) => !codes.has(Code))
  }

  async function take(read: ReadCode<Row>, text: string) {
    const code = (list.text = list.exact ? text : text.trim())
    // The next code may have been typed meanwhile.
    const empty = () => list.text === code && (list.text = '')
    const found = await read(code, list.rows)
    if (typeof found === 'string') void dialogService.tell(found).then(isRead => isRead && empty())
    if (typeof found !== 'object') return
    empty()
    if (!first) list.rows = [...list.rows, ...fresh(found)]
    else if (found.length) popup.close(found)
  }

  /** A code in the field belongs to the list only once it is added: nobody can tell whether it was meant. */
  async function confirmAll() {
    list.isLeftOver = !!(list.typed && list.text.trim())
    return !list.isLeftOver && (await confirm!(list.rows)) ? list.rows : false
  }

  async function choose({ title, placeholder, rows, refusal }: NonNullable<typeof pick>) {
    const codeOf = ({ Code }: Row) => Code
    const chosen = await chooseRows({
      title,
      rows: fresh(rows()),
      key: codeOf,
      text: codeOf,
      numbered: true,
      search: placeholder,
      agree: 'Thêm',
    })
    const refusals = (chosen ?? []).map(row => refusal?.(row))
    list.rows = [...list.rows, ...(chosen ?? []).filter((_, i) => !refusals[i])]
    if (refusals.some(Boolean)) void dialogService.tell(distinct(refusals.filter(Boolean)).join('\n'))
    return false
  }

  const popup = dialogService.popup({
    title,
    body: ScanListPopup,
    popupdata: list,
    closeMark: !close,
    buttons: [
      ...(pick ? [{ text: pick.caption, onTap: () => choose(pick) }] : []),
      ...buttons,
      ...when(close, { text: close! }),
      ...when(confirm, { text: agree, main: true, onTap: confirmAll }),
    ],
  })
  const answer = (await popup.closed) as Row[] | undefined
  if (!answer) left?.(list.rows)
  return answer
}
