import type { StopWord } from '../stop/stop-status'
import type { CardLine } from './trip-card'

/** A stop as the board of a running trip shows it. */
export interface StopRow {
  mark: 'cancelled' | 'planned' | 'open' | 'left'
  icon: string
  /** What is done there; strong where it is done. */
  kind?: { text: string; strong: boolean; warning?: boolean }
  name: string
  address: CardLine
  status: StopWord
  lines: StopLine[]
}

export interface StopLine extends CardLine {
  /** When the stop is due, or was. It stands below the name, with a large hour at the next stop. */
  isTime?: true
  /** What has been seen to. */
  done?: boolean
}

/** What can be done with a stop without opening it. */
export interface StopTool {
  text: string
  icon: string
  /** Where it puts something down: how that stands now, if it is this. */
  result?: 'good' | 'bad'
  disabled?: boolean
  run: () => unknown
}
