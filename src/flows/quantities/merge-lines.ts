import { exact, groupBy, sum } from '@/services/values'

/** How several lines are shown as one. */
export interface Merge<Line> {
  /** Lines with the same values in all these fields are merged. A line that lacks one of them stays by itself. */
  by: (keyof Line)[]
  /** Fields that are added up in the shown line; all others are those of the first line. */
  sums: (keyof Line)[]
  /** Divides the entries of the shown line among the merged lines. The first one comes first. */
  part: (shown: Line, lines: Line[]) => Line[]
}

/**
 * `shown` are copies of the lines, merged, for the user to change. `parted` answers all lines with his entries, and
 * `loaded` are the same lines before any change. In both, the lines that show come first, then those merged into them.
 */
export function mergeLines<Line extends object>(lines: Line[], merge?: Merge<Line>) {
  const merged = groupBy(lines, line => {
    const values = merge?.by.map(field => line[field] ?? undefined) ?? [undefined]
    return values.includes(undefined) ? line : JSON.stringify(values)
  })
  const shown = merged.map(group => {
    const sums = group.length > 1 ? merge!.sums.map(field => [field, exact(sum(group, field))]) : []
    return { ...group[0], ...Object.fromEntries(sums) } as Line
  })
  const inOrder = (groups: Line[][]) => [
    ...groups.map(([first]) => first),
    ...groups.flatMap(([, ...others]) => others),
  ]
  const parted = () =>
    inOrder(shown.map((line, i) => (merged[i].length > 1 ? merge!.part({ ...line }, merged[i]) : [{ ...line }])))
  return { shown, parted, loaded: inOrder(merged) }
}
