import type { ServerDate } from '@/records/reply'

export interface ReceiptStatus {
  /** Shown in the card's heading, unless the facts below name the status. */
  name?: string
  /**
   * The heading's background, under a text in `ink` (white by default), and the colour of the status as a text on
   * white.
   */
  colour: string
  ink?: string
}

/** A caption with its value: a text, an amount, a date, yes or no, or a coloured text. */
export type ReceiptFact = [
  caption: string,
  value: string | number | null | undefined | { day?: ServerDate; text?: string; colour?: string; holds?: boolean },
]
