import type { CardLine } from '@/trips/cards/trip-card'
import type { StopWord } from '@/trips/stop/stop-status'

/** A text with its caption. */
export interface Line extends CardLine {
  caption?: string
}

/** Which trip this is, and who drives it. */
export interface TripTitle {
  title: string
  lines: Line[]
}

/** Whom the driver calls at the stop. */
export interface StopContact {
  name?: string
  /** Absent: nobody knows a number. */
  call?: { text: string; run: () => unknown }
}

/** Where the driver is, how the stop stands, and what he has to know there. */
export interface StopHead {
  what: string
  name: string
  code?: string
  address?: string
  status?: StopWord
  time: Line[]
  /** The time is near, or over. */
  warns?: boolean
  facts: Line[]
}
