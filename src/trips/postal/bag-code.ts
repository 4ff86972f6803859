import type { Coded } from '@/flows/scan-list'

/** Why a code can't join the list of bags. */
export const bagCodeRefusal = (code: string, listed: Coded[], special?: RegExp) =>
  code ? codeFault(code, listed, special) : 'Vui lòng quét hoặc nhập tay mã BD10 trước.'

/** What is wrong with a bag's code. Codes that match `special` may have any length. */
export function codeFault(code: string, listed: Coded[] = [], special?: RegExp): string | undefined {
  if (!/^\d/.test(code)) return 'Mã BD10 không hợp lệ. Mã phải bắt đầu là chữ số.'
  if (listed.some(({ Code }) => Code === code)) return 'Mã BD10 đã được quét.'
  if (special?.test(code) || (code.length >= 18 && code.length <= 27)) return undefined
  return `Mã BD10 không hợp lệ (Mã đang quét dài ${code.length} ký tự). Mã phải dài 18-27 ký tự.`
}

/** The post office that has closed the bag, and the one that receives it. */
export const senderOf = (code: string) => code.slice(0, 6)
export const receiverOf = (code: string) => code.slice(6, 12)
