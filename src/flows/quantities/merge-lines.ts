import { sum } from '@/services/values'

/** Lines that show as one. */
export interface Merge<Line> {
  /** Those that agree in all of these do; one that lacks any stays by itself. */
  by: (keyof Line)[]
  /** Fields that are added up in the shown line; all others are those of the first line. */
  sums: (keyof Line)[]
  /** Shares the entries of the shown line out over all of its lines, the first one first. */
  part: (shown: Line, lines: Line[]) => Line[]
}

/** Rounds away the tiny error that a computer's sum of decimals leaves. */
export const exact = (value: number) => Math.round(value * 1e6) / 1e6

/**
 * Copies to work on, and the way back to all lines, each with its former state: first the shown ones, then those merged
 * into them.
 */
export function mergeLines<Line extends object>(lines: Line[], merge?: Merge<Line>) {
  const groups = new Map<unknown, Line[]>()
  for (const line of lines) {
    const marks = merge?.by.map(field => line[field] ?? undefined) ?? [undefined]
    const key = marks.includes(undefined) ? line : JSON.stringify(marks)
    groups.set(key, [...(groups.get(key) ?? []), line])
  }
  const merged = [...groups.values()]
  const shown = merged.map(group => {
    const sums = group.length > 1 ? merge!.sums.map(field => [field, exact(sum(group, field))]) : []
    return { ...group[0], ...Object.fromEntries(sums) } as Line
  })
  const inOrder = (groups: Line[][]) => [
    ...groups.map(([first]) => first),
    ...groups.flatMap(([, ...behind]) => behind),
  ]
  const parted = () =>
    inOrder(shown.map((line, i) => (merged[i].length > 1 ? merge!.part({ ...line }, merged[i]) : [{ ...line }])))
  return { shown, parted, loaded: inOrder(merged) }
}
