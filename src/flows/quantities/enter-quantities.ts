import { shallowReactive, type Component } from 'vue'
import type { NumberRule } from '@/controls/number'
import { dialogService } from '@/services/dialogs/dialog.service'
import type { Text } from '@/services/dialogs/layers'
import EnterQuantitiesPopup from './enter-quantities.popup.vue'
import { mergeLines, type Merge } from './merge-lines'
import { saveExplained, type Saving, type Shortage } from './shortage'

/** A column: its text, or its field, for every line. */
export interface QuantityColumn<Line> {
  caption: string
  /** The text, where there is no field. */
  text?: (line: Line) => string | undefined
  /** The field that is filled in there. */
  edit?: keyof Line
  /** A text, a day, or a number of its own kind; most have their thousands apart and three decimals. */
  as?: 'text' | 'day' | NumberRule
  /** Adjusts other fields with each key. Typing the same value again counts too. `loaded` is the line as it came. */
  edited?: (line: Line, loaded: Line) => void
  /**
   * Brings the line back within its limits once the field has been left. A text tells the user why. `entered` is the line as
   * it stood before anything was typed there.
   */
  limit?: (line: Line, loaded: Line, entered: Line) => string | undefined | void
  /** Nothing can be filled in for now: its text stands there. */
  locked?: (line: Line) => unknown
  /** Only these lines have it. */
  shown?: (line: Line) => unknown
}

/** A button that belongs to one line. */
export interface LineTool {
  text: string
  icon?: string
  /** Something is still to be done there. */
  missing?: boolean
  /** Without it the button only says how the line stands. */
  run?: () => unknown
}

/** One layout. */
export interface QuantityView<Line> {
  /** The first one has the whole width: it says which line it is. */
  columns: QuantityColumn<Line>[]
  /** Lines are chosen by a tick, which this field of theirs holds. */
  tick?: keyof Line
  /** Captions stand beside their values, not above them: a line takes less room. */
  rows?: boolean
  /** A heading for all lines: the order, the place. */
  heading?: string
  /** A search field, with the texts that it searches. */
  search?: { hint: string; text: (line: Line) => string | undefined }
  /** Lines that open and close together, under a head of one or more lines. */
  groups?: {
    key: (line: Line) => unknown
    head: (line: Line) => string[]
    open: boolean
    /** As the view's own, for the lines of one group. */
    above?: Component
  }
  /** They may look at, and change, the others of the lines too. */
  tools?: (line: Line, lines: Line[]) => LineTool[]
  /** Stands above the lines and may change them, all at once: its one prop is `lines`. */
  above?: Component
  /** Stays in sight below the lines. */
  below?: Component
}

/** A button beside the main one. It may change the lines, of which each that shows is given. */
export interface QuantityAction<Line> {
  text: string
  run: (lines: Line[]) => Saving
}

interface EnterQuantities<Line> {
  title: string
  view: QuantityView<Line>
  merge?: Merge<Line>
  /** The answer to "Lưu" where nothing may be changed any more. */
  closed?: string
  /** Why a line can't be saved as it stands, among the others. */
  check?: (line: Line, lines: Line[]) => Text | undefined
  /** The title of the message from `check`. */
  checkTitle?: string
  /** They refuse or cancel something. */
  actions?: QuantityAction<Line>[]
  agree?: string
  close?: string
  shortage?: Shortage<Line>
  /** Takes all lines to the server, those that were merged included. */
  save: (lines: Line[]) => Saving
}

/** What the popup shows. */
export interface QuantityForm<Line extends object = object> {
  view: QuantityView<Line>
  lines: Line[]
  /** The lines as they came. */
  loaded: Map<Line, Line>
  /** The line, or the field of it, that was refused or corrected last: it is brought into sight, and marked while that stands. */
  refused?: { line: Line; field?: keyof Line; stands: () => unknown }
  /** A limit has corrected the typed figure of a field. */
  corrected: (line: Line, field: keyof Line) => void
}

/**
 * Quantities of many goods lines in one popup. It works on copies: the lines stay as they are until the server has
 * accepted. Answers whether it has.
 */
export async function enterQuantities<Line extends object>(
  lines: Line[],
  how: EnterQuantities<Line>,
): Promise<boolean> {
  const { title, view, merge, closed, check, actions = [], agree = 'Lưu', close = 'Hủy bỏ' } = how
  const { shown, parted, loaded } = mergeLines(lines, merge)
  const copies = shown.map(line => shallowReactive(line) as Line)
  const form: QuantityForm<Line> = shallowReactive({
    view,
    lines: copies,
    loaded: new Map(copies.map(line => [line, { ...line }])),
    refused: undefined,
    corrected,
  })

  /**
   * The tap on "Lưu" may be the one that leaves the field: then the user has not seen the corrected figure yet, and
   * nothing is saved.
   */
  let isUnseen = false
  function corrected(line: Line, field: keyof Line) {
    const value = line[field]
    form.refused = { line, field, stands: () => line[field] === value }
    isUnseen = true
    for (const next of ['pointerdown', 'keydown'])
      addEventListener(next, () => (isUnseen = false), { capture: true, once: true })
  }

  async function save() {
    // Not every phone leaves a field for a button.
    if (document.activeElement instanceof HTMLInputElement) document.activeElement.blur()
    if (isUnseen) return false
    if (closed) return dialogService.deny(closed)
    const refusalOf = (line: Line) => check?.(line, form.lines)
    const line = form.lines.find(refusalOf)
    form.refused = line && { line, stands: () => refusalOf(line) }
    if (line) return dialogService.deny(refusalOf(line)!, how.checkTitle)
    return !!(await saveExplained(parted(), loaded, how.save, how.shortage))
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
