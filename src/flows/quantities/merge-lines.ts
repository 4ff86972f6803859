import { sum } from '@/services/values'

/** Lines that show as one. */
export interface Merge<Line> {
  /** Those that agree in all of these do; one that lacks any stays by itself. */
  by: (keyof Line)[]
  /** What adds up in the one that shows; all else is the first line's. */
  sums: (keyof Line)[]
  /** Gives what was entered for all of them back to each, the first one first. */
  part: (shown: Line, lines: Line[]) => Line[]
}

/** What a sum of decimals leaves behind was never typed. */
export const exact = (value: number) => Math.round(value * 1e6) / 1e6

/** Copies to work on, and the way back to all lines, each with what it was before: those that showed, then those behind them. */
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
