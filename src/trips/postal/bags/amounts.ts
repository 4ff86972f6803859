import type { PostalBag } from '@/records/postal'
import { grouped } from '@/services/numbers'

/** The figures that a QR code carries, as a refusal names them. */
const names = {
  QuantityPackage: 'Số lượng túi',
  Quantity: 'Số lượng bưu gửi',
  KG: 'KL Thực(KG)',
  KGExchange: 'KL Quy đổi(KG)',
}

/** A figure of a QR code. Null: it has none; NaN: it is no number. */
export function amount(value: unknown): number | null {
  if (value === undefined) return null
  const text = String(value ?? '').trim()
  return typeof value === 'number' || /^[-+]?[\d.]*$/.test(text) ? Number(text) : NaN
}

export function amountFault(bag: PostalBag): string | undefined {
  const wrong = (Object.keys(names) as (keyof typeof names)[]).find(field => Number.isNaN(bag[field]))
  return wrong && `${names[wrong]} không hợp lệ.`
}

/** The facts about the bag's content in a form. */
export const contents = ({ Quantity, KG, KGExchange }: PostalBag): [string, string][] => [
  ['Số lượng bưu gửi', grouped(Quantity)],
  ['KL Thực (KG)', grouped(KG)],
  ['KL Quy đổi (KG)', grouped(KGExchange)],
]
