/** False for null, undefined and a record without fields; true for anything else, also for 0, false and "". */
export function hasValue(value: unknown): boolean {
  if (value === null || value === undefined) return false
  const record = typeof value === 'object' && Object.getPrototypeOf(value) === Object.prototype
  return !record || Object.keys(value).length > 0
}

export const hasValueString = (text: unknown) => text !== null && text !== undefined && text !== ''

export const distinct = <Value>(list: Value[]) => [...new Set(list)]

export function distinctByField<Row>(list: Row[], field: keyof Row): Row[] {
  const seen = new Set<unknown>()
  return list.filter(row => !seen.has(row[field]) && seen.add(row[field]))
}

/** Groups the rows by their keys. The groups are in the order of their first rows. */
export function groupBy<Row>(rows: Row[], key: (row: Row) => unknown): Row[][] {
  const groups = new Map<unknown, Row[]>()
  for (const row of rows) {
    const group = groups.get(key(row))
    if (group) group.push(row)
    else groups.set(key(row), [row])
  }
  return [...groups.values()]
}

/**
 * Merges a record that others have changed with the user's copy: the fields that he has changed since it was `loaded`
 * are his, the others are as they are `now`.
 */
export const withEntries = <Row extends object>(now: Row, copy: Row, loaded: Row): Row => ({
  ...now,
  ...Object.fromEntries(Object.entries(copy).filter(([field, value]) => value !== loaded[field as keyof Row])),
})

export const sum = <Row>(rows: Row[], field: keyof Row) =>
  rows.reduce((total, row) => total + (Number(row[field]) || 0), 0)

/** Rounds away the tiny error of a computer's sum of decimals. */
export const exact = (value: number) => Math.round(value * 1e6) / 1e6

export interface Point {
  Lat?: number | null
  Lng?: number | null
}

/** The distance in metres; 0 if a coordinate is missing or not positive. */
export function distance(from?: Point | null, to?: Point | null): { Distance: number } {
  const values = [from?.Lat, from?.Lng, to?.Lat, to?.Lng]
  if (!values.every(value => value && value > 0)) return { Distance: 0 }
  const [lat1, lng1, lat2, lng2] = values.map(degrees => (degrees! * Math.PI) / 180)
  const a = Math.sin((lat2 - lat1) / 2) ** 2 + Math.sin((lng2 - lng1) / 2) ** 2 * Math.cos(lat1) * Math.cos(lat2)
  return { Distance: 6371 * 2 * Math.atan2(Math.sqrt(a), Math.sqrt(1 - a)) * 1000 }
}

/** Hides the middle of an e-mail address or a phone number behind asterisks. */
export function encryptMiddlePart(text: string): string {
  const start = Math.floor(text.length / 4)
  const at = text.indexOf('@')
  let end = text.length - (at >= 0 ? 6 : 3)
  if (at > start && at < end) end = at
  return text.length <= 5 || end <= start ? text : text.slice(0, start) + '*'.repeat(end - start) + text.slice(end)
}

/** The entries if the condition holds, else none: to spread into a list. */
export const when = <Entry>(shown: unknown, ...entries: Entry[]): Entry[] => (shown ? entries : [])
