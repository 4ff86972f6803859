import type { FieldEntry } from '@/records/settings'

/** What a form makes of one of its fields. */
export interface FieldRule {
  shown: boolean
  /** It carries the star. */
  starred: boolean
  /** It can't be saved without it. */
  required: boolean
  /** The server's own entry for the field. */
  entry?: FieldEntry
}

export interface FieldTable<Name extends string | number> {
  /** Under which name its entries have the field. */
  name: 'Code' | 'Field' | 'ID'
  /** The rules for fields without an entry. */
  without: Record<Name, FieldRule>
  /** An entry that says nothing counts as none. */
  isSilent?(entry: FieldEntry): boolean
  /** A hidden field is never demanded. Without this switch it may block the save. */
  freesHidden?: boolean
}

export const hiddenField: FieldRule = { shown: false, starred: false, required: false }
export const optionalField: FieldRule = { shown: true, starred: false, required: false }
export const requiredField: FieldRule = { shown: true, starred: true, required: true }

/** Which fields of a form the server shows, hides and demands. `list` comes as a list, or as the JSON text of one. */
export function fieldRules<Name extends string | number>(
  list: FieldEntry[] | string | null | undefined,
  { name, without, isSilent, freesHidden }: FieldTable<Name>,
): Record<Name, FieldRule> {
  const entries = listOf(list).filter(entry => !isSilent?.(entry))
  const rules = (Object.entries(without) as [string, FieldRule][]).map(([field, usual]) => {
    const entry = entries.find(entry => String(entry[name]) === field)
    if (!entry) return [field, usual]
    const shown = !(entry.IsHide || entry.IsHidden)
    const required = !!entry.IsConstraint && (shown || !freesHidden)
    return [field, { shown, starred: required, required, entry }]
  })
  return Object.fromEntries(rules) as Record<Name, FieldRule>
}

function listOf(list: FieldEntry[] | string | null | undefined): FieldEntry[] {
  if (typeof list !== 'string') return Array.isArray(list) ? list : []
  try {
    return listOf(JSON.parse(list) as FieldEntry[])
  } catch {
    // The fields stand as without it.
    return []
  }
}
