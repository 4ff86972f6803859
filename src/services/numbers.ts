const formats = new Map<string, Intl.NumberFormat>()

/**
 * Writes a number with commas between the thousands: 1,250.5. It has at most three decimals, or exactly as many as
 * asked for.
 */
export function grouped(value: number | null | undefined, decimals?: number): string {
  if (value === null || value === undefined) return ''
  const key = String(decimals)
  const format =
    formats.get(key) ??
    new Intl.NumberFormat('en-US', { minimumFractionDigits: decimals ?? 0, maximumFractionDigits: decimals ?? 3 })
  formats.set(key, format)
  // The difference of two equal amounts may come out a little below zero.
  return format.format(value).replace(/^-(?=[0.]+$)/, '')
}

/** Writes an amount with its currency. "₫" goes with whole numbers; the other signs leave the decimals as they are. */
export const money = (
  amount: number | null | undefined,
  currency: '₫' | 'đ' | 'VND' | 'VNĐ' = '₫',
  decimals = currency === '₫' ? 0 : undefined,
) => `${grouped(amount ?? 0, decimals)} ${currency}`
