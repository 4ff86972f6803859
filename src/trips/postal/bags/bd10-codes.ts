import type { ReadCode } from '@/flows/scan-list'
import type { PostalBag } from '@/records/postal'
import { bagCodeRefusal, codeFault, receiverOf, senderOf } from '../bag-code'
import { amount, amountFault } from './amounts'
import { misfit, type Fit, type Office } from './fit'

/** A list of bags, with what its code alone tells. */
export const bagList = (Code: string): PostalBag => ({
  Code,
  LocationFromCode: senderOf(Code),
  LocationToCode: receiverOf(Code),
})

/** Reads the codes of BD10 lists at one post office. */
export function bd10Codes(office: Office, fit: Fit & ('BD10' | 'staff')) {
  /** Drivers also carry lists with special codes of the office. */
  const special = fit === 'BD10' ? /SLBS|DPT/ : undefined
  const refusal = (bag: PostalBag) => codeFault(bag.Code, [], special) ?? amountFault(bag) ?? misfit(bag, fit, office)

  const plain: ReadCode<PostalBag> = (code, listed) => {
    const bag = bagList(code)
    return bagCodeRefusal(code, listed, special) ?? misfit(bag, fit, office) ?? [bag]
  }
  /** If one list in a QR code is wrong, none of them is taken. */
  const square: ReadCode<PostalBag> = text => {
    const bags = inSquare(text)
    return bags ? (bags.map(refusal).find(Boolean) ?? bags) : `[${text}]\nQR code không hợp lệ.`
  }
  return { plain, square, refusal }
}

const filled = (Code: string, [bags, items, weight, converted]: unknown[]): PostalBag => ({
  ...bagList(Code),
  QuantityPackage: amount(bags),
  Quantity: amount(items),
  KG: amount(weight),
  KGExchange: amount(converted),
})

/**
 * The lists in a QR code. Its text is either one list (code, bags, items, two weights, … BD10) or a JSON record, of one
 * list or of several. `TT`, such as "2/5", then says which QR code of a series this is.
 */
function inSquare(text: string): PostalBag[] | undefined {
  const [code, ...fields] = text.split(',')
  if (fields.at(-1) === 'BD10') return [filled(code, fields)]
  const { BD10, TT } = recordIn(text)
  const rows: unknown = TT ? BD10 : [BD10]
  if (!Array.isArray(rows) || !rows.every(isRow) || (TT && typeof TT !== 'string')) return undefined
  const [PackageSortOrder, PackageTotal] = TT ? (TT as string).split('/').map(Number) : []
  return rows.map(({ C, ST, SBG, KLTT, KLQD }) => ({
    ...filled(C, [ST, SBG, KLTT, KLQD]),
    PackageSortOrder,
    PackageTotal,
  }))
}

interface Row extends Record<'ST' | 'SBG' | 'KLTT' | 'KLQD', unknown> {
  C: string
}
const isRow = (row: unknown): row is Row => typeof (row as Row | null | undefined)?.C === 'string'

function recordIn(text: string): { BD10?: unknown; TT?: unknown } {
  try {
    return (JSON.parse(text) as object | null) ?? {}
  } catch {
    return {}
  }
}
