/** A record is changed by its driver and by the office: here their versions are compared and brought together. */

export type Fields = Record<string, unknown>

const isRecord = (value: unknown): value is Fields =>
  !!value && typeof value === 'object' && !Array.isArray(value) && !(value instanceof Date)
const areLines = (value: unknown): value is Fields[] => Array.isArray(value) && value.every(isRecord)

/** All that a record holds, whatever the order of its fields. */
export const contentOf = (record: unknown) =>
  JSON.stringify(record, (_, value: unknown) =>
    isRecord(value) ? Object.fromEntries(Object.entries(value).sort()) : value,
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
    if (areLines(own) && areLines(value)) {
      // Of two lines with the same name he may have removed the first: as long as nobody else changes them, his list stands.
      if (contentOf(known[field]) !== contentOf(value))
        takeOverLines(own, known[field] as Fields[] | undefined, value, lineID)
    } else if (field === 'ID' || contentOf(own) === contentOf(known[field])) mine[field] = value
  }
}

function takeOverLines(copies: Fields[], before: Fields[] | undefined, now: Fields[], lineID = 'ID') {
  const [mine, known, theirs] = [copies, before ?? now, now].map(lines => numbered(lines, lineID))
  for (const [key, line] of theirs) {
    const own = mine.get(key)
    if (own) takeOver(own, (before && known.get(key)) ?? {}, line, lineID)
    // Either he has removed it, or others have added it.
    else if (!known.has(key)) mine.set(key, line)
  }
  const isGone = (key: string) => known.has(key) && !theirs.has(key)
  copies.splice(0, copies.length, ...[...mine].flatMap(([key, line]) => (isGone(key) ? [] : [line])))
}

/** The lines by what tells them apart. Equal ones are counted. */
function numbered<Line extends object>(lines: Line[], lineID: string) {
  const found = new Map<string, Line>()
  for (const line of lines) {
    const name = String((line as Fields)[lineID])
    let count = 0
    while (found.has(`${name} ${count}`)) count++
    found.set(`${name} ${count}`, line)
  }
  return found
}

/**
 * Follows a line while a popup changes a copy of it. The page may read its record again meanwhile, with other objects for
 * its lines, of which others may have added or removed some. Answers a function that puts the copy in the line's place,
 * with what others have changed there. Without a copy it takes the line out. Undefined: the line to change is gone.
 */
export function followLine<Line extends object>(line: Line, lines: () => Line[], lineID: keyof Line & string) {
  const before = { ...line }
  const key = [...numbered(lines(), lineID)].find(([, other]) => other === line)?.[0] ?? ''
  const present = () =>
    lines().find(other => other === line) ??
    lines().find(other => contentOf(other) === contentOf(before)) ??
    numbered(lines(), lineID).get(key)
  return (copy?: Line): Line[] | undefined => {
    const now = present()
    if (!copy) return lines().filter(other => other !== now)
    if (!now) return undefined
    takeOver(copy, before, now)
    return lines().map(other => (other === now ? copy : other))
  }
}
