/** A record is changed by its driver and by the office: here their versions are compared and brought together. */

export type Fields = Record<string, unknown>

const isRecord = (value: unknown): value is Fields =>
  !!value && typeof value === 'object' && !Array.isArray(value) && !(value instanceof Date)
const areLines = (value: unknown): value is Fields[] => Array.isArray(value) && value.every(isRecord)

/** All that a record holds, whatever the order of its fields. A text field makes an empty text of null. */
export const contentOf = (record: unknown) =>
  JSON.stringify(record, (_, value: unknown) =>
    isRecord(value) ? Object.fromEntries(Object.entries(value).sort()) : value === '' ? null : value,
  )

/** Servers trim texts, and may keep a missing amount as 0. */
const textOf = (value: unknown) => (value instanceof Date ? value.toJSON() : String(value || '')).trim()

/**
 * Whether a record has all that was entered, as far as it tells. Its lines have IDs of the server's, and what was left
 * empty the server may have worked out.
 */
export function holds(now: unknown, entered: unknown): boolean {
  if (areLines(entered)) {
    const lines = areLines(now) ? now : []
    return (
      !entered.length || (lines.length === entered.length && entered.every(line => lines.some(own => holds(own, line))))
    )
  }
  if (isRecord(entered))
    return (
      isRecord(now) &&
      Object.entries(entered).every(
        ([field, value]) => !(field in now) || /^(Local)?ID$/.test(field) || holds(now[field], value),
      )
    )
  return !textOf(entered) || textOf(now) === textOf(entered)
}
export const isSame = (one: unknown, other: unknown) => holds(one, other) && holds(other, one)

/** What the user knows of a record: how it was `before`, or as he has `sent` it, as far as that has arrived. */
export const knownOf = (before: object | undefined, sent: object | undefined, now: object) => ({
  ...before,
  ...Object.fromEntries(Object.entries(sent ?? {}).filter(([field, value]) => isSame(value, (now as Fields)[field]))),
})

/**
 * Brings the user's copy up to date with what others have changed since `before`. What he has changed himself stays,
 * line by line; `lineID` names the field that tells the lines apart. If `before` is empty, all that he has stays, and
 * only gets what it lacks.
 */
export function takeOver(copy: object, before: object, now: object, lineID?: string) {
  const [mine, known] = [copy, before] as Fields[]
  for (const [field, value] of Object.entries(now)) {
    const own = mine[field]
    if (areLines(own) && areLines(value)) takeOverLines(own, known[field] as Fields[] | undefined, value, lineID)
    else if (field === 'ID' || contentOf(own) === contentOf(known[field])) mine[field] = value
  }
}

function takeOverLines(copies: Fields[], before: Fields[] | undefined, now: Fields[], lineID = 'ID') {
  const known = before ?? now
  const [wasOf, presentOf] = [pairsOf(copies, known, lineID), pairsOf(known, now, lineID)]
  const fresh = copies.filter(own => !wasOf.has(own))
  const added = without(presentOf, now)
  // A line that he has added himself may have arrived, its answer lost.
  const arrivedOf = pairsOf(fresh, added, lineID)
  const kept = copies.filter(own => {
    const was = wasOf.get(own)
    const line = was ? presentOf.get(was) : arrivedOf.get(own)
    if (line) takeOver(own, (before && was) ?? {}, line, lineID)
    return line || !was
  })
  copies.splice(0, copies.length, ...kept, ...without(arrivedOf, added))
}

/** Finds lines again in another version of their list. Of several with the same name, those most alike belong together. */
function pairsOf<Line extends object>(lines: Line[], others: Line[], lineID: string) {
  const nameOf = (line: object) => String((line as Fields)[lineID])
  const likeness = (line: object, other: object) =>
    Object.entries(line).filter(([field, value]) => contentOf(value) === contentOf((other as Fields)[field])).length
  const pairs = lines.flatMap(line =>
    others
      .filter(other => nameOf(other) === nameOf(line))
      .map(other => ({ line, other, alike: likeness(line, other) })),
  )
  const found = new Map<Line, Line>()
  for (const { line, other } of pairs.sort((one, next) => next.alike - one.alike))
    if (!found.has(line) && without(found, [other]).length) found.set(line, other)
  return found
}
const without = <Line>(found: Map<Line, Line>, lines: Line[]) =>
  lines.filter(line => ![...found.values()].includes(line))

/**
 * Follows a line while a popup changes a copy of it. The page may read its record again meanwhile, with other objects for
 * its lines, of which others may have added or removed some. Answers a function that puts the copy in the line's place,
 * with what others have changed there. Without a copy it takes the line out. Undefined: the line to change is gone.
 */
export function followLine<Line extends object>(line: Line, lines: () => Line[], lineID: keyof Line & string) {
  const before = lines().map(other => ({ ...other }))
  const own = before[lines().indexOf(line)]
  return (copy?: Line): Line[] | undefined => {
    const now = pairsOf(before, lines(), lineID).get(own)
    if (!copy) return lines().filter(other => other !== now)
    if (!now) return undefined
    takeOver(copy, own, now)
    return lines().map(other => (other === now ? copy : other))
  }
}
