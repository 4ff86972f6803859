import type { FieldEntry } from '@/records/settings'

/** How a form treats one of its fields. */
export interface FieldRule {
  shown: boolean
  /** The field has a star. */
  starred: boolean
  /** The form can't be saved while the field is empty. */
  required: boolean
  /** The server's own entry for the field. */
  entry?: FieldEntry
}

export interface FieldTable<Name extends string | number> {
  /** The property of a server's entry that names the field. */
  name: 'Code' | 'Field' | 'ID'
  /** The rules for fields without an entry. */
  without: Record<Name, FieldRule>
  /** True for an entry that sets nothing. The field is then treated as if it had no entry. */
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
    // With a broken list, all fields follow the rules for fields without an entry.
    return []
  }
}
