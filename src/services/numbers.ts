const formats = new Map<string, Intl.NumberFormat>()

/**
 * Thousands apart, as the number fields write them: 1,250.5. At most three decimals, or exactly as many as asked
 * for.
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
