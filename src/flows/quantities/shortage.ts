/** The result of saving. False and undefined (`write` answers it to a refusal) keep the question open. */
export type Saving = Promise<object | boolean | undefined>

interface GivenReason {
  ReasonID: number
  ReasonNote: string
}

/** Lines that fall short want a reason before they are saved: one for all of them. */
export interface Shortage<Line> {
  /** The line has less than another figure of it says, or than was loaded. */
  isShort: (line: Line, loaded: Line) => boolean
  /** The lines that the reason is written to, where those are others. */
  concerns?: (line: Line) => boolean
  /** Asks for it, and hands it to `save` while the question is open. */
  ask: (save: (reason: GivenReason) => Saving) => Saving
}

/** Saves the lines, with a reason where one is wanted. `loaded` holds each as it came. */
export function saveExplained<Line extends object>(
  lines: Line[],
  loaded: Line[],
  save: (lines: Line[]) => Saving,
  shortage?: Shortage<Line>,
): Saving {
  const short = lines.filter((line, i) => shortage?.isShort(line, loaded[i]))
  if (!short.length) return save(lines)
  const { concerns = line => short.includes(line), ask } = shortage!
  return ask(({ ReasonID: ReasonDeliveryID, ReasonNote: ReasonDeliveryNote }) =>
    save(lines.map(line => (concerns(line) ? { ...line, ReasonDeliveryID, ReasonDeliveryNote } : line))),
  )
}
