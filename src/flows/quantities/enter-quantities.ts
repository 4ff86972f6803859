import { shallowReactive, type Component } from 'vue'
import type { NumberRule } from '@/controls/number'
import { dialogService } from '@/services/dialogs/dialog.service'
import { asker, type Text } from '@/services/dialogs/layers'
import { attempt } from '@/services/api/read'
import { renewScreen } from '@/services/unsent'
import EnterQuantitiesPopup from './enter-quantities.popup.vue'
import { mergeLines, type Merge } from './merge-lines'
import { takeOver } from './others-changes'
import { saveExplained, type Saving, type Shortage } from './shortage'

/** A column: each line has a text in it, or a field. */
export interface QuantityColumn<Line> {
  caption: string
  /** The text of a line that has no field here. */
  text?: (line: Line) => string | undefined
  /** The property of the line that the field changes. */
  edit?: keyof Line
  /** The kind of field. By default it is for a number with commas between the thousands and up to three decimals. */
  as?: 'text' | 'day' | NumberRule
  /** Called with each key, to adjust other properties. `loaded` is the line before any change. */
  edited?: (line: Line, loaded: Line) => void
  /**
   * Called when the user leaves the field, to bring the line back within its limits. Answers a text that tells him why.
   * `entered` is the line as it was when he entered the field.
   */
  limit?: (line: Line, loaded: Line, entered: Line) => string | undefined | void
  /** Whether a line shows its text in place of the field, because nothing can be filled in now. */
  locked?: (line: Line) => unknown
  /** Whether a line has this column; by default all have. */
  shown?: (line: Line) => unknown
}

/** A button that belongs to one line. */
export interface LineTool {
  text: string
  icon?: string
  /** Something is still to be done, so the button is red. */
  missing?: boolean
  /** If absent, the button can't be tapped, and only shows the state of the line. */
  run?: () => unknown
}

/** The layout of the lines. */
export interface QuantityView<Line> {
  /** The first column names the line, and has the whole width. */
  columns: QuantityColumn<Line>[]
  /** Lines can be ticked. This property of a line holds its tick. */
  tick?: keyof Line
  /** Captions stand beside their values, not above them, so that a line takes less room. */
  rows?: boolean
  /** A heading for all lines, such as the order or the place. */
  heading?: string
  /** A search field, and the text of a line in which it searches. */
  search?: { hint: string; text: (line: Line) => string | undefined }
  /** Lines with the same key stand under a head, which opens and closes them. */
  groups?: {
    key: (line: Line) => unknown
    head: (line: Line) => string[]
    open: boolean
    /** The same as the view's `above`, for the lines of one group. */
    above?: Component
  }
  /** The buttons of a line. `lines` are all lines, which the buttons may change too. */
  tools?: (line: Line, lines: Line[]) => LineTool[]
  /** A component above the lines, which may change them. Its one prop is `lines`. */
  above?: Component
  /** A component below the lines, which stays in sight. */
  below?: Component
}

/** A further button of the popup. `run` gets the lines that show, and may change them. */
export interface QuantityAction<Line> {
  text: string
  run: (lines: Line[]) => Saving
}

interface EnterQuantities<Line> {
  title: string
  view: QuantityView<Line>
  merge?: Merge<Line>
  /** The message after a tap on "Lưu", if nothing may be changed any more. */
  closed?: string
  /** Why a line can't be saved as it is; undefined if it can. `lines` are all lines. */
  check?: (line: Line, lines: Line[]) => Text | undefined
  /** The title of the message from `check`. */
  checkTitle?: string
  /** Buttons that refuse or cancel something. */
  actions?: QuantityAction<Line>[]
  agree?: string
  close?: string
  shortage?: Shortage<Line>
  /**
   * Loads the lines again just before they are saved, for an operation that overwrites all of them: others may have
   * changed some while the popup was open. The user sees such changes before he saves.
   */
  now?: () => Promise<Line[] | undefined>
  /**
   * Sends all lines to the server, also those that were merged into others. The user may have gone by then: where something
   * is still to be asked, answer `mayAsk()` first.
   */
  save: (lines: Line[], mayAsk: () => boolean) => Saving
}

/** What the popup shows. */
export interface QuantityForm<Line extends object = object> {
  view: QuantityView<Line>
  lines: Line[]
  /** For each line, what it was before any change. */
  loaded: Map<Line, Line>
  /** For each line, what was sent in the last try. The server may have stored it, though its answer was lost. */
  sent?: Map<Line, Line>
  /**
   * The line, or the field of a line, that was refused or corrected last. It is scrolled into sight, and marked as long
   * as `stands` answers true.
   */
  refused?: { line: Line; field?: keyof Line; stands: () => unknown }
  /** Call it when a limit has corrected the figure that was typed in a field. */
  corrected: (line: Line, field: keyof Line) => void
}

const notSaved = 'Sản lượng chưa được lưu'

/** Copies for the user to work on, and for each of them the line before any change. */
function copiesOf<Line extends object>(shown: Line[]) {
  const lines = shown.map(line => shallowReactive(line) as Line)
  return { lines, loaded: new Map(lines.map(line => [line, { ...line }])), sent: undefined }
}

/** Lines as they are now, in the order in which the user knows them: the server may list them in another one each time. */
function inOrderOf<Line extends object>(known: Line[], now: Line[]): Line[] {
  const idOf = (line: Line & { ID?: unknown }) => line.ID
  const places = new Map(known.map((line, i) => [idOf(line), i]))
  const placeOf = (line: Line) => places.get(idOf(line)) ?? known.length
  return [...now].sort((a, b) => placeOf(a) - placeOf(b))
}

/**
 * Lets the user fill in the quantities of goods lines. The popup works on copies: `lines` stay unchanged. Answers
 * whether the server has accepted the entries.
 */
export async function enterQuantities<Line extends object>(
  lines: Line[],
  how: EnterQuantities<Line>,
): Promise<boolean> {
  const { title, view, merge, closed, check, actions = [], agree = 'Lưu', close = 'Hủy bỏ' } = how
  let merged = mergeLines(lines, merge)
  const form: QuantityForm<Line> = shallowReactive({ view, ...copiesOf(merged.shown), refused: undefined, corrected })

  /**
   * Whether a figure has been corrected just now. The tap on "Lưu" may be what made the user leave the field. He has
   * not seen the correction then, so nothing is saved.
   */
  let isUnseen = false
  function corrected(line: Line, field: keyof Line) {
    const value = line[field]
    form.refused = { line, field, stands: () => line[field] === value }
    isUnseen = true
    for (const next of ['pointerdown', 'keydown'])
      addEventListener(next, () => (isUnseen = false), { capture: true, once: true })
  }

  /** Answers whether the lines can be saved as the user sees them. If others have changed some, he is told. */
  async function isUpToDate(hasLeft: () => boolean): Promise<boolean> {
    if (!how.now) return true
    const now = await attempt(
      how.now().then(lines => lines ?? []),
      undefined,
      { anywhere: true },
    )
    if (!now) return false
    const next = mergeLines(inOrderOf(merged.loaded, now), merge)
    const fresh = copiesOf(next.shown)
    const { changes, first } = takeOver(form, fresh, merge?.by)
    // If the server has no lines any more, the user still sees what he has entered.
    if (now.length) {
      merged = next
      Object.assign(form, fresh)
    }
    if (!changes.length) return true
    // The screen below the popup is out of date as well.
    void renewScreen()
    form.refused = first && { line: first, stands: () => true }
    const why = hasLeft()
      ? `${notSaved} vì số liệu vừa được người khác thay đổi:`
      : 'Số liệu vừa được người khác thay đổi, vui lòng kiểm tra lại trước khi lưu:'
    return dialogService.deny([why, ...changes].join('\n'))
  }

  async function save() {
    if (isUnseen) return false
    if (closed) return dialogService.deny(closed)
    const refusalOf = (line: Line) => check?.(line, form.lines)
    const line = form.lines.find(refusalOf)
    form.refused = line && { line, stands: () => refusalOf(line) }
    if (line) return dialogService.deny(refusalOf(line)!, how.checkTitle)
    // What he has confirmed goes out, even if he closes the popup or leaves the screen meanwhile.
    const { hasLeft } = asker()
    const mayAsk = () => !hasLeft() || dialogService.deny(`${notSaved} vì còn thiếu thông tin. Vui lòng nhập lại.`)
    if (!(await isUpToDate(hasLeft))) return false
    form.sent = new Map(form.lines.map(line => [line, { ...line }]))
    const save = (lines: Line[]) => how.save(lines, mayAsk)
    const saved = await saveExplained(merged.parted(), merged.loaded, save, mayAsk, how.shortage)
    if (saved && hasLeft()) void renewScreen()
    return !!saved
  }
  const buttons = [
    { text: close },
    ...actions.map(({ text, run }) => ({ text, takesAway: true, onTap: async () => !!(await run(form.lines)) })),
    { text: agree, main: true, onTap: save },
  ]
  return !!(await dialogService.popup({
    title,
    body: EnterQuantitiesPopup,
    popupdata: form,
    buttons,
    cssClass: 'full-screen',
  }).closed)
}
