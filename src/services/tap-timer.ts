/** Shared by all buttons that post scans and quantities: for two seconds after a tap, further taps do nothing. */
export const tapTimer = {
  isTapped: false,
  count() {
    tapTimer.isTapped = true
    setTimeout(() => (tapTimer.isTapped = false), 2000)
  },
  /** Runs `work`, unless a tap came just before. If `work` answers nothing, the user may try again at once. */
  async run<Done>(work: () => Done | Promise<Done>): Promise<Done | undefined> {
    if (tapTimer.isTapped) return undefined
    tapTimer.count()
    const done = await work()
    if (!done) tapTimer.isTapped = false
    return done
  },
}
