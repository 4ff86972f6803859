import { shallowReactive, type Component } from 'vue'
import type { NumberRule } from '@/controls/number'
import { dialogService } from '@/services/dialogs/dialog.service'
import EnterQuantitiesPopup from './enter-quantities.popup.vue'
import { mergeLines, type Merge } from './merge-lines'

/** What stands at one place of every line. */
export interface QuantityColumn<Line> {
  caption: string
  /** What it says, where nothing can be filled in. */
  text?: (line: Line) => string | undefined
  /** The field that is filled in there. */
  edit?: keyof Line
  /** A text, or a number of its own kind; most have their thousands apart and three decimals. */
  as?: 'text' | NumberRule
  /** Corrects the line after each change, or what follows from it. */
  edited?: (line: Line) => void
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
  /** The captions stand once, above all lines, and not in each of them. */
  rows?: boolean
  /** What all lines have in common: the order, the place. */
  heading?: string
  /** A search field, and what it looks through. */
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
  /** False or undefined leaves the popup open. */
  run: (lines: Line[]) => Promise<object | boolean | undefined>
}

interface EnterQuantities<Line> {
  title: string
  view: QuantityView<Line>
  merge?: Merge<Line>
  /** Said to whoever saves, where nothing may be changed any more. */
  closed?: string
  /** Why a line can't be saved as it stands. */
  check?: (line: Line) => string | undefined
  /** They refuse or cancel something. */
  actions?: QuantityAction<Line>[]
  agree?: string
  close?: string
  /** Takes all lines to the server, those that were merged included. False or undefined, which `write` answers to a refusal, keeps the popup open. */
  save: (lines: Line[]) => Promise<object | boolean | undefined>
}

/** What the popup shows. */
export interface QuantityForm<Line extends object = object> {
  view: QuantityView<Line>
  lines: Line[]
  /** The line that was refused last, to be brought into sight. */
  refused?: { line: Line }
  check?: (line: Line) => string | undefined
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
  const { shown, parted } = mergeLines(lines, merge)
  const form: QuantityForm<Line> = shallowReactive({
    view,
    lines: shown.map(line => shallowReactive(line) as Line),
    refused: undefined,
    check,
  })

  async function save() {
    if (closed) return dialogService.deny(closed)
    const line = form.lines.find(line => check?.(line))
    form.refused = line && { line }
    if (line) return dialogService.deny(check!(line)!)
    return !!(await how.save(parted()))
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
