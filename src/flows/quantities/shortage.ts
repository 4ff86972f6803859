/** The result of saving. False and undefined, which `write` answers if the server refuses, keep the popup open. */
export type Saving = Promise<object | boolean | undefined>

interface GivenReason {
  ReasonID: number
  ReasonNote: string
}

/** For lines with too small a quantity: they are saved with a reason, which is the same for all of them. */
export interface Shortage<Line> {
  /** Whether a line has less than it should. `loaded` is the line before any change. */
  isShort: (line: Line, loaded: Line) => boolean
  /** Whether a line gets the reason; by default those that are short do. */
  concerns?: (line: Line) => boolean
  /** Asks for the reason, and calls `save` with it while the question is still open. */
  ask: (save: (reason: GivenReason) => Saving) => Saving
}

/** Saves the lines, with a reason if any is short. `loaded` are the same lines before any change. */
export async function saveExplained<Line extends object>(
  lines: Line[],
  loaded: Line[],
  save: (lines: Line[]) => Saving,
  mayAsk: () => boolean,
  shortage?: Shortage<Line>,
): Saving {
  const short = lines.filter((line, i) => shortage?.isShort(line, loaded[i]))
  if (!short.length) return save(lines)
  if (!mayAsk()) return false
  const { concerns = line => short.includes(line), ask } = shortage!
  return ask(({ ReasonID: ReasonDeliveryID, ReasonNote: ReasonDeliveryNote }) =>
    save(lines.map(line => (concerns(line) ? { ...line, ReasonDeliveryID, ReasonDeliveryNote } : line))),
  )
}
