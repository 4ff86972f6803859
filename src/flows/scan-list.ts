import { shallowReactive, type Component } from 'vue'
import type { CodeKind } from '@/device/scanner'
import { dialogService } from '@/services/dialogs/dialog.service'
import type { PopupButton } from '@/services/dialogs/layers'
import { distinct, distinctByField, when } from '@/services/values'
import { chooseRows } from './ask'
import ScanListPopup from './scan-list.popup.vue'

/** A row of the list: something with a code on it, such as a seal, a cage or a bag. */
export interface Coded {
  Code: string
}

/**
 * What a code leads to: new rows for the list, or a message that tells why there are none. Undefined: the user has been
 * told already, and the typed text stays.
 */
type Reading<Row> = Row[] | string | undefined
/**
 * Finds the rows for a code. Blanks around it have been removed, unless the list is `exact`. A typed text may be empty,
 * a scanned one never is.
 */
export type ReadCode<Row> = (text: string, rows: Row[]) => Reading<Row> | Promise<Reading<Row>>

export interface ScanList<Row extends Coded> {
  title: string
  /** The heading above the codes. */
  column: string
  /** The rows that are in the list at first. */
  rows: Row[]
  scans?: { caption: string; kind?: CodeKind; read: ReadCode<Row> }[]
  typed?: { placeholder: string; read: ReadCode<Row> }
  /** Blanks around a code belong to it. */
  exact?: boolean
  /** A button for rows that can be ticked instead of scanned. Rows that are in the list already are not offered. */
  pick?: {
    caption: string
    title: string
    placeholder: string
    rows: () => Row[]
    refusal?: (row: Row) => string | undefined
  }

  /** Marks finished rows: with `text` in a column of its own, or with an icon beside the code if `column` is absent. */
  finished?: { is: (row: Row) => boolean; text: string; column?: string }
  /** The facts that a row's button for details shows. If absent or undefined, there is no such button. */
  detail?: (row: Row) => [label: string, value: string | number][] | undefined
  /** A component below the row's code; its one prop is `row`. */
  below?: Component
  /** Whether a row has a button that copies its code into the field. */
  copies?: (row: Row) => boolean
  /** Further buttons of a row. */
  tools?: { text: string; icon: string; run: (row: Row) => unknown }[]
  /**
   * Asks the user whether to remove a row, and tells the server if need be. If the answer is truthy, the row
   * disappears.
   */
  remove?: (row: Row) => unknown

  /** The rows of the first accepted code close the popup, and are its answer. */
  first?: boolean
  /** Called with all rows when the user confirms the list. The popup stays open unless the answer is truthy. */
  confirm?: (rows: Row[]) => unknown
  /** The caption of the button that confirms. */
  agree?: string
  /** The caption of a button that closes the popup. If absent, there is a close mark. */
  close?: string
  /** Further buttons below the list. */
  buttons?: PopupButton[]
  /** Called with the rows if the user closes the list without confirming it. */
  left?: (rows: Row[]) => void
}

/** The record of the open popup. */
export interface OpenScanList<Row extends Coded> extends ScanList<Row> {
  /** The text in the field. */
  text: string
  /** The user has tried to confirm the list while a code was still in the field. */
  isLeftOver: boolean
  take: (read: ReadCode<Row>, text: string) => Promise<void>
  drop: (row: Row) => void
}

/**
 * Gathers codes, which are scanned, typed or ticked. Answers the rows, or undefined if the user just closed the list.
 */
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

  /** The rows that the list does not have yet, each once. */
  function notListed(rows: Row[]) {
    const codes = new Set(list.rows.map(({ Code }) => Code))
    return distinctByField(rows, 'Code').filter(({ Code }) => !codes.has(Code))
  }

  /** A code that could not be added, as the user has been told. It stays in the field for another try. */
  let refused: string | undefined

  async function take(read: ReadCode<Row>, text: string) {
    const code = (list.text = list.exact ? text : text.trim())
    // Unless the next code has been typed meanwhile.
    function empty() {
      if (list.text === code) list.text = ''
    }
    const found = await read(code, list.rows)
    if (!found) refused = code
    if (typeof found === 'string') void dialogService.tell(found).then(isRead => isRead && empty())
    if (typeof found !== 'object') return
    empty()
    if (!first) list.rows = [...list.rows, ...notListed(found)]
    else if (found.length) popup.close(found)
  }

  /**
   * With a code still in the field nothing is confirmed: the user may have forgotten to add it. If it could not be added,
   * he may go on without it.
   */
  async function confirmAll() {
    const goesOn = !list.typed || !list.text.trim() || (list.text === refused && (await goOnWithout(refused)))
    list.isLeftOver = !goesOn
    return goesOn && (await confirm!(list.rows)) ? list.rows : false
  }
  const goOnWithout = (code: string) =>
    dialogService.confirm({ title: 'Thông báo', message: `Mã ${code} chưa được thêm. Bạn vẫn muốn tiếp tục?` })

  async function choose({ title, placeholder, rows, refusal }: NonNullable<typeof pick>) {
    const codeOf = ({ Code }: Row) => Code
    const chosen = await chooseRows({
      title,
      rows: notListed(rows()),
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
