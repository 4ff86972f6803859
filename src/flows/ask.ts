import { reactive, shallowReactive, type Component, type MaybeRef } from 'vue'
import type { NumberRule } from '@/controls/number'
import { marksOf, type PickList } from '@/controls/pick-list'
import PickListPopup from '@/controls/pick-list.popup.vue'
import { dialogService } from '@/services/dialogs/dialog.service'
import type { PopupButton, Text } from '@/services/dialogs/layers'
import AskNumberPopup from './ask-number.popup.vue'
import AskReasonPopup from './ask-reason.popup.vue'
import AskTextPopup from './ask-text.popup.vue'
import type { Reading, ReadingOwner } from './photos/photo-reading'

export { chooseAction } from './choose-action'

/** What all questions to the user have in common. Each function here answers undefined if the user gave no answer. */
interface Question<Answer> {
  title?: Text
  /** The captions of the two buttons. */
  agree?: string
  close?: string
  /** The answer refuses, deletes or cancels something, so its button is red. */
  takesAway?: boolean
  /**
   * Sends the answer to the server while the question stays open. After false or undefined, which `write` answers if
   * the server refuses, it stays open with all that was typed.
   */
  save?: (answer: Answer) => Promise<object | boolean | undefined>
}

/** A question with a form. */
interface FormQuestion<Answer> extends Question<Answer> {
  /** Called before the answer is checked. False closes the question; the function has told the user why. */
  allowed?: () => boolean
  /** See `LayerOptions`. */
  completes?: boolean
}

/** Why an answer can't be accepted. It is shown over the question, which stays open. */
type Refusal = string | undefined

/** Saves the answer, if the question says how. False keeps the question open. */
async function submit<Answer>(answer: Answer, { save }: Question<Answer>): Promise<Answer | false> {
  return !save || (await save(answer)) ? answer : false
}

/** Opens a popup with a form that fills in `popupdata`, and two buttons. */
async function ask<Answer>(
  how: FormQuestion<Answer>,
  body: Component,
  popupdata: object,
  read: () => Answer,
  check: (answer: Answer) => Refusal,
) {
  const { title, agree = 'Đồng ý', close = 'Hủy bỏ', takesAway, completes } = how
  function take() {
    if (how.allowed?.() === false) return undefined
    const answer = read()
    const refusal = check(answer)
    return refusal ? dialogService.deny(refusal) : submit(answer, how)
  }
  const buttons = [{ text: close }, { text: agree, main: true, takesAway, onTap: take }]
  return (await dialogService.popup({ title, body, popupdata, buttons, completes }).closed) as Answer | undefined
}

interface AskText extends FormQuestion<string> {
  /** A line above the field. */
  label?: string
  value?: string
  placeholder?: string
  /** The message if nothing but blanks was typed. If absent, the text may be empty. */
  missing?: string
  check?: (text: string) => Refusal
  maxlength?: number
  /** The height of the field. With 1 only a single line can be typed. */
  rows?: number
  /** Called when the question closes, with the text as it is then, even if the user gave no answer. */
  left?: (text: string) => void
}

export async function askText({
  label,
  value = '',
  placeholder,
  missing,
  check,
  maxlength,
  rows = 5,
  left,
  ...how
}: AskText): Promise<string | undefined> {
  const form = reactive({ text: value, label, placeholder, maxlength, rows })
  const answer = await ask(
    how,
    AskTextPopup,
    form,
    () => form.text,
    text => (missing && !text.trim() ? missing : check?.(text)),
  )
  left?.(form.text)
  return answer
}

export interface AskNumber extends FormQuestion<number>, Partial<NumberRule> {
  label?: MaybeRef<string>
  value?: number
  check?: (value: number) => Refusal
  /** The number can be read from a photo. */
  photo?: { kind: Reading; owner: ReadingOwner }
}

/** Asks for a number. By default it is not negative, may be of any size, and shows commas between the thousands. */
export function askNumber({
  label,
  value = 0,
  check,
  photo,
  decimals,
  grouped = true,
  integer,
  positive = true,
  most = Infinity,
  ...how
}: AskNumber): Promise<number | undefined> {
  const form = reactive({ value, label, photo, rule: { decimals, grouped, integer, positive, most } })
  return ask(
    how,
    AskNumberPopup,
    form,
    () => form.value,
    answer => check?.(answer),
  )
}

/** A row of a catalogue of reasons. */
export interface Reason {
  ID: number
  Name: string
  IsNoteRequired?: boolean
}

interface ReasonAnswer {
  ReasonID: number
  ReasonNote: string
  /** Only with `tick`. */
  ticked?: boolean
}

export interface AskReason extends FormQuestion<ReasonAnswer> {
  /** A text above the reasons. */
  text?: string
  /** Further fields above the reasons. */
  above?: Component
  /** A reactive list, if the reasons arrive while the question is open. */
  reasons: Reason[]
  heading?: string
  value?: Partial<ReasonAnswer>
  /** The message if no reason is chosen. If absent, none is needed, and a second tap takes the choice back. */
  missing?: string
  /** The caption of the field for a note; false for no such field. */
  note?: string | false
  /** The message if the chosen reason demands a note and there is none. If absent, no reason demands one. */
  noteMissing?: string
  /** Blanks around the note are removed. */
  trims?: boolean
  /** The caption of a checkbox below the note. */
  tick?: string
}

export function askReason({
  text,
  above,
  reasons,
  heading = 'Chọn lý do *',
  value,
  missing,
  note = 'Ghi chú thêm',
  noteMissing,
  trims,
  tick,
  ...how
}: AskReason): Promise<ReasonAnswer | undefined> {
  const chosen = reasons.filter(({ ID }) => ID === Number(value?.ReasonID))
  const list: PickList<Reason> = shallowReactive({
    rows: reasons,
    heading,
    lines: ({ Name }) => [Name],
    key: ({ ID }) => ID,
    chosen,
    pick: missing ? 'one' : 'oneOrNone',
  })
  const form = shallowReactive({
    text,
    above,
    list,
    note,
    noteCounts: !!noteMissing,
    ReasonNote: value?.ReasonNote ?? '',
    tick,
    ticked: false,
  })
  const read = () => ({
    ReasonID: list.chosen[0]?.ID ?? -1,
    ReasonNote: trims ? form.ReasonNote.trim() : form.ReasonNote,
    ...(tick && { ticked: form.ticked }),
  })
  return ask(how, AskReasonPopup, form, read, answer => {
    if (!list.chosen.length && missing) return missing
    return list.chosen[0]?.IsNoteRequired && !answer.ReasonNote ? noteMissing : undefined
  })
}

interface RowList<Row> {
  rows: Row[]
  /** The heading above the rows. */
  heading?: string
  /** Tells rows apart; by default their `ID`. */
  key?: (row: Row) => unknown
  swatch?: (row: Row) => string
  /** The placeholder of the search field. Long lists have one by default; false leaves it out. */
  search?: string | false
  /** The text when the search finds nothing. */
  notFound?: string
}

const idOf = (row: object) => ('ID' in row ? row.ID : row)

function searchOf({ rows, search }: { rows: object[]; search?: string | false }): string | undefined {
  if (search === false) return undefined
  return search || (rows.length > 12 ? 'Nhập tìm kiếm' : undefined)
}

export interface ChooseRow<Row> extends Question<Row>, RowList<Row> {
  /** One to three lines of text for each row. */
  lines: (row: Row) => (string | null | undefined)[]
  selected?: Row
  /** The button `agree` can't be tapped before a row is chosen. */
  atLeastOne?: boolean
  /** The message if that button is tapped while no row is chosen. With `closes` the question closes then. */
  none?: string | { text: string; as?: 'alert' | 'question'; closes?: boolean }
  /** The caption of a button that goes on without a row. */
  skip?: string
}

/**
 * Asks for one row of a list. A tap on it is the answer, but with `agree` it only marks the row, and the button
 * answers.
 */
export async function chooseRow<Row extends object>(
  how: ChooseRow<Row> & { skip: string },
): Promise<Row | 'skip' | undefined>
export async function chooseRow<Row extends object>(how: ChooseRow<Row>): Promise<Row | undefined>
export async function chooseRow<Row extends object>(how: ChooseRow<Row>): Promise<Row | 'skip' | undefined> {
  const { title, rows, heading, lines, key = idOf, selected, agree, close, skip, swatch, atLeastOne } = how
  const list: PickList<Row> = shallowReactive({
    rows,
    heading,
    lines,
    key,
    chosen: selected ? [selected] : [],
    pick: 'one',
    swatch,
    search: searchOf(how),
  })
  const take = () => (list.chosen.length ? submit(list.chosen[0], how) : tellNone(how.none))
  if (!agree) list.answer = ([row]) => submit(row, how)
  const buttons: PopupButton[] = []
  if (close || (agree && !skip)) buttons.push({ text: close ?? 'Đóng' })
  const closeMark = !buttons.length
  if (skip) buttons.push({ text: skip, onTap: () => 'skip' })
  if (agree) buttons.push({ text: agree, main: true, disabled: () => !!atLeastOne && !list.chosen.length, onTap: take })
  return (await dialogService.popup({ title, body: PickListPopup, popupdata: list, buttons, closeMark }).closed) as
    Row | 'skip' | undefined
}

function tellNone(none: ChooseRow<object>['none'] = 'Vui lòng chọn trước.'): false | undefined {
  const { text, as = 'alert', closes = false } = typeof none === 'string' ? { text: none } : none
  if (as === 'alert') dialogService.deny(text)
  else void dialogService.confirm({ title: 'Xác nhận', message: text })
  return closes ? undefined : false
}

interface ChooseRows<Row> extends Question<Row[]>, RowList<Row> {
  numbered?: boolean
  /** Whether a row's name is red. */
  red?: (row: Row) => boolean
  /** The row's name; further lines stand below it. */
  text: (row: Row) => string | null | undefined
  chosen?: Row[]
  /** The caption of a button that answers an empty list at once. With `takesAway` this button is the red one. */
  clear?: string
  /** Called when that button is tapped, for callers to which this is not the same as ticking no row. */
  cleared?: () => void
  /** The caption of a button that takes all ticks away. The question stays open. */
  untick?: string
  /** The message if no row is ticked. If absent, no row is an answer too. */
  missing?: string
  /** The button that answers can't be tapped before a row is ticked. */
  atLeastOne?: boolean
  /** Called when the question closes, with the rows ticked by then, even if the user gave no answer. */
  left?: (ticked: Row[]) => void
}

/** Asks for any number of rows. Answers them in the list's order, also those that the search hides. */
export async function chooseRows<Row extends object>(how: ChooseRows<Row>): Promise<Row[] | undefined> {
  const {
    title,
    rows,
    heading,
    text,
    key = idOf,
    chosen = [],
    agree = 'Áp dụng',
    close = 'Đóng',
    clear,
    untick,
    missing,
    atLeastOne,
    swatch,
    red,
    numbered,
    notFound,
  } = how
  const list: PickList<Row> = shallowReactive({
    rows,
    heading,
    lines: row => text(row)?.split('\n') ?? [],
    key,
    chosen,
    pick: 'many',
    swatch,
    red,
    numbered,
    search: searchOf(how),
    notFound,
  })
  function take() {
    const marks = marksOf(list)
    const ticked = rows.filter(marks.has)
    return missing && !ticked.length ? dialogService.deny(missing) : submit(ticked, how)
  }
  function untickAll() {
    list.chosen = []
    return false
  }
  const buttons: PopupButton[] = [{ text: close }]
  if (untick) buttons.push({ text: untick, onTap: untickAll })
  function answerNone() {
    how.cleared?.()
    return submit([], how)
  }
  if (clear) buttons.push({ text: clear, takesAway: how.takesAway, onTap: answerNone })
  buttons.push({ text: agree, main: true, disabled: () => !!atLeastOne && !list.chosen.length, onTap: take })
  const answer = (await dialogService.popup({ title, body: PickListPopup, popupdata: list, buttons }).closed) as
    Row[] | undefined
  how.left?.(rows.filter(marksOf(list).has))
  return answer
}
