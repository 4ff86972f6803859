import type { StopWord } from '../stop/stop-status'
import type { CardLine } from './trip-card'

/** A stop as the board of a running trip shows it. */
export interface StopRow {
  mark: 'cancelled' | 'planned' | 'open' | 'left'
  icon: string
  /** What the driver does at the stop. `strong` once that is done or cancelled. */
  kind?: { text: string; strong: boolean; warning?: boolean }
  name: string
  address: CardLine
  status: StopWord
  lines: StopLine[]
}

export interface StopLine extends CardLine {
  /** When the stop is due, or was. It stands below the name, with a large hour at the next stop. */
  isTime?: true
  /** The line tells of something that has been done, such as uploaded papers. */
  done?: boolean
}

/** What can be done with a stop without opening it. */
export interface StopTool {
  text: string
  icon: string
  /** For a tool that records a result: set while this is the recorded one. */
  result?: 'good' | 'bad'
  disabled?: boolean
  run: () => unknown
}
