import { reactive, shallowReactive, type Component } from 'vue'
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

/** Questions to the user. Each answers undefined when the user did not. */
interface Question<Answer> {
  title?: Text
  /** The captions of the buttons. */
  agree?: string
  close?: string
  /** The answer refuses, deletes or cancels something. */
  takesAway?: boolean
  /**
   * Takes the answer to the server while the question stays open. False or undefined, which `write` answers to a
   * refusal, keeps it open with all that was typed.
   */
  save?: (answer: Answer) => Promise<object | boolean | undefined>
}

/** What is asked with a form. */
interface FormQuestion<Answer> extends Question<Answer> {
  /** Tested before the answer is looked at; false, which has told the user why, ends the question. */
  allowed?: () => boolean
}

/** A text that refuses the answer; the question stays open below it. */
type Refusal = string | undefined

async function hand<Answer>(answer: Answer, { save }: Question<Answer>): Promise<Answer | false> {
  return !save || (await save(answer)) ? answer : false
}

/** A popup with a body that fills in a record, and two buttons. */
async function ask<Answer>(
  how: FormQuestion<Answer>,
  body: Component,
  popupdata: object,
  read: () => Answer,
  check: (answer: Answer) => Refusal,
) {
  const { title, agree = 'Đồng ý', close = 'Hủy bỏ', takesAway } = how
  function take() {
    if (how.allowed?.() === false) return undefined
    const answer = read()
    const refusal = check(answer)
    return refusal ? dialogService.deny(refusal) : hand(answer, how)
  }
  const buttons = [{ text: close }, { text: agree, main: true, takesAway, onTap: take }]
  return (await dialogService.popup({ title, body, popupdata, buttons }).closed) as Answer | undefined
}

interface AskText extends FormQuestion<string> {
  /** A line above the field. */
  label?: string
  value?: string
  placeholder?: string
  /** Said when nothing but blanks was typed; without it the text may be empty. */
  missing?: string
  check?: (text: string) => Refusal
  maxlength?: number
  /** The height of the field; 1 takes one line only. */
  rows?: number
  /** Told the text as it stood at the end, whether it was answered or not. */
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
  label?: string
  value?: number
  check?: (value: number) => Refusal
  /** The number can be read from a photo. */
  photo?: { kind: Reading; owner: ReadingOwner }
}

/** A number on a large field, grouped and not below zero unless told otherwise. */
export function askNumber({
  label,
  value = 0,
  check,
  photo,
  decimals,
  grouped = true,
  integer,
  positive = true,
  ...how
}: AskNumber): Promise<number | undefined> {
  const form = reactive({ value, label, photo, rule: { decimals, grouped, integer, positive } })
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
  /** Only where there is something to tick. */
  ticked?: boolean
}

export interface AskReason extends FormQuestion<ReasonAnswer> {
  /** A line above the reasons, and further fields of the question. */
  text?: string
  above?: Component
  /** A reactive list may be filled while the question is open. */
  reasons: Reason[]
  heading?: string
  value?: Partial<ReasonAnswer>
  /** Said when no reason is chosen; without it none is needed, and a second tap takes the choice back. */
  missing?: string
  /** The caption of the note; false leaves it out. */
  note?: string | false
  /** Said when the chosen reason demands a note and there is none; without it no reason does. */
  noteMissing?: string
  /** Blanks around the note do not count. */
  trims?: boolean
  /** The caption of a tick below the note. */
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
  /** Tells rows apart; their `ID` where none is given. */
  key?: (row: Row) => unknown
  swatch?: (row: Row) => string
  /** The hint of the search field, which long lists have anyway; false leaves it out. */
  search?: string | false
  /** Said when it finds none. */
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
  /** The button of the choice waits for one. */
  atLeastOne?: boolean
  /** The button's answer while nothing is chosen; it may close the question. */
  none?: string | { text: string; as?: 'alert' | 'question'; closes?: boolean }
  /** The caption of a button that goes on without a row. */
  skip?: string
}

/** One row out of a list: a tap answers at once, or with `agree` ticks the row that the button answers. */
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
  const take = () => (list.chosen.length ? hand(list.chosen[0], how) : sayNone(how.none))
  if (!agree) list.answer = ([row]) => hand(row, how)
  const buttons: PopupButton[] = []
  if (close || (agree && !skip)) buttons.push({ text: close ?? 'Đóng' })
  const closeMark = !buttons.length
  if (skip) buttons.push({ text: skip, onTap: () => 'skip' })
  if (agree) buttons.push({ text: agree, main: true, disabled: () => !!atLeastOne && !list.chosen.length, onTap: take })
  return (await dialogService.popup({ title, body: PickListPopup, popupdata: list, buttons, closeMark }).closed) as
    Row | 'skip' | undefined
}

function sayNone(none: ChooseRow<object>['none'] = 'Vui lòng chọn trước.'): false | undefined {
  const { text, as = 'alert', closes = false } = typeof none === 'string' ? { text: none } : none
  if (as === 'alert') dialogService.deny(text)
  else void dialogService.confirm({ title: 'Xác nhận', message: text })
  return closes ? undefined : false
}

interface ChooseRows<Row> extends Question<Row[]>, RowList<Row> {
  numbered?: boolean
  /** Its name stands in red. */
  red?: (row: Row) => boolean
  /** The row's name; further lines stand below it. */
  text: (row: Row) => string | null | undefined
  chosen?: Row[]
  /** The caption of a button that answers no rows at once; with `takesAway` it is the one that does. */
  clear?: string
  /** Told that this button answers, where no rows and none ticked are not the same. */
  cleared?: () => void
  /** The caption of a button that takes all ticks away and stays. */
  untick?: string
  /** Said when no row is ticked; without it none is an answer too. */
  missing?: string
  /** The button that answers waits for a tick. */
  atLeastOne?: boolean
  /** Told the ticks as they stood at the end, whether they were answered or not. */
  left?: (ticked: Row[]) => void
}

/** Any rows out of a list, answered in the list's order, those that the search hides included. */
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
    return missing && !ticked.length ? dialogService.deny(missing) : hand(ticked, how)
  }
  function takeAway() {
    list.chosen = []
    return false
  }
  const buttons: PopupButton[] = [{ text: close }]
  if (untick) buttons.push({ text: untick, onTap: takeAway })
  function answerNone() {
    how.cleared?.()
    return hand([], how)
  }
  if (clear) buttons.push({ text: clear, takesAway: how.takesAway, onTap: answerNone })
  buttons.push({ text: agree, main: true, disabled: () => !!atLeastOne && !list.chosen.length, onTap: take })
  const answer = (await dialogService.popup({ title, body: PickListPopup, popupdata: list, buttons }).closed) as
    Row[] | undefined
  how.left?.(rows.filter(marksOf(list).has))
  return answer
}
