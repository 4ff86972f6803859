import type { DecisionField, DifferenceProduct } from '@/records/dock'
import { hasValue } from '@/services/values'

/** A decision about a weight difference, at one of two levels. */
export interface WeightDecision {
  ActionType: 'Approved' | 'UnApproved'
  Level: 1 | 2
}

interface FieldRule {
  shown: boolean
  required: boolean
}

/**
 * The fields that a decision shows and demands. If the settings name any fields, all others are hidden. A hidden field
 * is never demanded.
 */
export function fieldsOf({ ActionType, Level }: WeightDecision, settings?: DecisionField[] | null) {
  const named = Array.isArray(settings) ? settings.filter(({ Field }) => Field) : []
  const prefix = `${ActionType === 'Approved' ? 'Approve' : 'Reject'}Level${Level}`
  function rule(name: string, usual: FieldRule): FieldRule {
    if (!named.length) return usual
    const field = named.findLast(({ Field }) => Field === prefix + name)
    const shown = !!field && field.IsHidden !== true
    return { shown, required: shown && field?.IsRequired === true }
  }
  return {
    reason: rule('Reason', { shown: true, required: true }),
    photos: rule('Image', { shown: true, required: false }),
    products: rule('ProductDifference', { shown: false, required: false }),
  }
}

/** A type of products. The user chooses all products of a type together. */
export interface ProductType {
  TypeOfProductCode: string
  TypeOfProductName?: string
  CUSProductIDs: number[]
}

/** Groups products by type. Types whose code is a number come first, in ascending order. */
export function typesOf(products: (DifferenceProduct | null)[]): ProductType[] {
  const types: Record<string, ProductType> = {}
  for (const { TypeOfProductCode, TypeOfProductName, CUSProductID } of products.map(product => product ?? {})) {
    if (!TypeOfProductCode) continue
    const type = (types[TypeOfProductCode] ??= { TypeOfProductCode, TypeOfProductName, CUSProductIDs: [] })
    if (hasValue(CUSProductID)) type.CUSProductIDs.push(CUSProductID!)
  }
  return Object.values(types)
}
