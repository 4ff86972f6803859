/*
 * Checks `fieldRules` with three tables that differ in the property naming a field, in which
 * entries count as silent, and in whether a hidden field can still be demanded. `read` shortens
 * each resulting rule to a word with marks, so a whole form compares as a short list.
 */
import { expect, test } from 'vitest'
import type { FieldEntry } from '@/records/settings'
import { fieldRules, hiddenField, optionalField, requiredField, type FieldTable } from './field-rules'

/** "shown", its star, and "!" for what blocks the save. */
function read<Name extends string | number>(list: FieldEntry[] | string | undefined, table: FieldTable<Name>) {
  const rules = Object.values(fieldRules(list, table)) as (typeof hiddenField)[]
  return rules.map(rule => (rule.shown ? 'shown' : 'hidden') + (rule.starred ? '*' : '') + (rule.required ? '!' : ''))
}

test('each form reads the list of its fields in a way of its own', () => {
  const starred = { shown: true, starred: true, required: false }
  const fuel: FieldTable<string> = { name: 'Code', without: { Location: hiddenField, Fuel: starred } }
  expect(read(undefined, fuel)).toEqual(['hidden', 'shown*'])
  // Without `freesHidden` a constraint outlives hiding, so Fuel is hidden and still blocks the
  // save.
  expect(read([{ Code: 'Location' }, { Code: 'Fuel', IsHide: true, IsConstraint: true }], fuel)).toEqual([
    'shown',
    'hidden*!',
  ])

  const registration: FieldTable<string> = {
    name: 'Field',
    without: { Note: requiredField },
    isSilent: ({ IsHidden, IsConstraint, IsNonConstraint }) => !IsHidden && !IsConstraint && !IsNonConstraint,
  }
  // With all three flags false the entry is silent, and the table's `requiredField` applies. A
  // true `IsNonConstraint` makes it speak, which lifts the demand.
  expect(read([{ Field: 'Note', IsHidden: false, IsConstraint: false, IsNonConstraint: false }], registration)).toEqual(
    ['shown*!'],
  )
  expect(read([{ Field: 'Note', IsNonConstraint: true }], registration)).toEqual(['shown'])

  const repair: FieldTable<number> = {
    name: 'ID',
    without: { 1: hiddenField, 2: optionalField },
    isSilent: ({ IsHide, IsConstraint }) => (IsHide ?? IsConstraint ?? null) === null,
    freesHidden: true,
  }
  const list = [
    { ID: 1, IsHide: null, IsConstraint: null },
    { ID: 2, IsHide: true, IsConstraint: true },
  ]
  // Entry 1 is silent and falls back to `hiddenField`; entry 2 is hidden, and `freesHidden` drops
  // its constraint.
  for (const form of [list, JSON.stringify(list)]) expect(read(form, repair)).toEqual(['hidden', 'hidden'])
  // '[{' fails to parse, while '{}' and '5' parse but are no lists; all end as an empty list.
  for (const broken of ['', '[{', '{}', '5']) expect(read(broken, repair)).toEqual(['hidden', 'shown'])
})
