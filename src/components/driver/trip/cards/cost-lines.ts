import { grouped } from '@/services/numbers'
import type { CardLine } from '@/trips/cards/trip-card'

/** What the office has approved of an amount, and what still waits. */
export const costLines = (total = 0, approved = 0): CardLine[] => [
  { text: `Đã duyệt: ${grouped(approved, 0)}` },
  { text: `Chưa duyệt: ${grouped(total - approved, 0)}`, warning: total > approved },
]
