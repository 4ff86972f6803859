/** One guard for all buttons that post scans and quantities: within two seconds of a counted tap, another is none. */
export const tapTimer = {
  isTapped: false,
  count() {
    tapTimer.isTapped = true
    setTimeout(() => (tapTimer.isTapped = false), 2000)
  },
}
