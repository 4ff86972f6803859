const entries = 300
const letters = 1000

/** The log that the hidden viewer in the side menu shows: the latest that happened to one user. */
export const Common = {
  LogHistory: [] as string[],
  Log(entry: unknown) {
    const text = typeof entry === 'string' ? entry : (JSON.stringify(entry) ?? '')
    Common.LogHistory.push(text.slice(0, letters))
    if (Common.LogHistory.length > entries) Common.LogHistory.shift()
  },
  /** The next user must not read it. */
  Forget: () => void (Common.LogHistory.length = 0),
}

export function log(entry: unknown) {
  Common.Log(entry)
  console.log(entry)
}
