/** One guard for all buttons that post scans and quantities: within two seconds of a counted tap, another is none. */
export const tapTimer = {
  isTapped: false,
  count() {
    tapTimer.isTapped = true
    setTimeout(() => (tapTimer.isTapped = false), 2000)
  },
  /** Counts the tap and runs `work`, or answers undefined. After a failure the user may try again at once. */
  async run<Done>(work: () => Done | Promise<Done>): Promise<Done | undefined> {
    if (tapTimer.isTapped) return undefined
    tapTimer.count()
    const done = await work()
    if (!done) tapTimer.isTapped = false
    return done
  },
}
