import { grouped } from '@/services/numbers'
import { withEntries } from '@/services/values'
import type { QuantityColumn, QuantityForm } from './enter-quantities'

type Lines<Line extends object> = Pick<QuantityForm<Line>, 'lines' | 'loaded' | 'sent'>

/** How many changes are listed at the most. */
const MOST = 8
const idOf = (line: object) => (line as { ID?: number }).ID

/** The text of a line in a column, as the user sees it. */
function valueOf<Line extends object>({ edit, text }: QuantityColumn<Line>, line: Line): string {
  const value = edit && line[edit]
  return typeof value === 'number' ? grouped(value) : String((edit ? value : text?.(line)) ?? '')
}

/** The first texts of a line that tell it from all others: its order, and the goods if the order has several. */
function namesOf<Line extends object>(columns: QuantityColumn<Line>[], lines: Line[]) {
  const texts = columns.filter(({ edit, text }) => text && !edit)
  const nameOf = (line: Line, length: number) =>
    texts
      .slice(0, length)
      .map(({ text }) => text!(line))
      .filter(Boolean)
      .join(' · ')
  const length = texts.findIndex((_, i) => new Set(lines.map(line => nameOf(line, i + 1))).size === lines.length)
  return (line: Line) => nameOf(line, length < 0 ? texts.length : length + 1)
}

/**
 * Copies the user's entries into lines that have been loaded again. Answers texts that name what others have changed in
 * the columns that he sees, and the first line with such a change.
 */
export function takeOver<Line extends object>(form: QuantityForm<Line>, fresh: Lines<Line>) {
  const changes: string[] = []
  let first: Line | undefined
  const nameOf = namesOf(form.view.columns, fresh.lines)
  const found = new Set<Line>()
  for (const line of fresh.lines) {
    const now = fresh.loaded.get(line)!
    // Some servers number orders, not lines: then the order of the lines tells them apart.
    const copy = form.lines.find(other => idOf(other) === idOf(line) && !found.has(other))
    if (copy) found.add(copy)
    const before = copy && form.loaded.get(copy)!
    const sent = copy && form.sent?.get(copy)
    if (sent) fresh.sent?.set(line, sent)
    const typed = form.view.columns.filter(({ edit }) => edit && before && copy[edit] !== before[edit])
    if (before) Object.assign(line, withEntries(now, copy, before))
    // The figures of one line belong together: where the user has entered one, the others stay as he sees them.
    if (typed.length) for (const { edit } of form.view.columns) if (edit) line[edit] = copy![edit]
    if (typed.length && JSON.stringify(now) !== JSON.stringify(before)) {
      // Other fields follow from the user's entries, which stay as far as the new figures allow.
      for (const { edited } of typed) edited?.(line, now)
      for (const { edit } of typed) line[edit!] = copy![edit!]
      for (const { limit } of typed) limit?.(line, now, { ...line })
    }
    const adjusted = typed.filter(({ edit }) => line[edit!] !== copy![edit!])
    const changed = form.view.columns
      .filter(column => !column.shown || column.shown(now))
      .filter(column => {
        const value = valueOf(column, now)
        const isKnown = [before, copy, sent].some(known => known && value === valueOf(column, known))
        return !before || adjusted.includes(column) || !isKnown
      })
    if (!changed.length) continue
    first ??= line
    const figureOf = (column: QuantityColumn<Line>) =>
      `${column.caption} ${valueOf(column, adjusted.includes(column) ? line : now)}`
    changes.push([nameOf(now), ...(before ? changed : []).map(figureOf)].join(' · '))
  }
  for (const line of form.lines) if (!found.has(line)) changes.push(`${nameOf(line)} · Đã xóa`)
  return { changes: changes.length > MOST ? [...changes.slice(0, MOST), '…'] : changes, first }
}
