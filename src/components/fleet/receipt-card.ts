import type { ServerDate } from '@/records/reply'

export interface ReceiptStatus {
  /** Stands in the head of the card, where its facts don't tell. */
  name?: string
  /** As a ground for `ink`, which is white when it is left out, and as a text on white. */
  colour: string
  ink?: string
}

/** A caption with its value: a text, an amount, a moment, yes or no, or a text in a colour of its own. */
export type ReceiptFact = [
  caption: string,
  value: string | number | null | undefined | { day?: ServerDate; text?: string; colour?: string; holds?: boolean },
]
