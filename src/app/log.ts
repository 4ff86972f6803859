const maxEntries = 300
const maxLetters = 1000

/** The latest log entries of the present user. A hidden entry of the side menu shows them. */
export const Common = {
  LogHistory: [] as string[],
  Log(entry: unknown) {
    const text = typeof entry === 'string' ? entry : (JSON.stringify(entry) ?? '')
    Common.LogHistory.push(text.slice(0, maxLetters))
    if (Common.LogHistory.length > maxEntries) Common.LogHistory.shift()
  },
  /** Empties the log when another user signs in, who must not read it. */
  Forget: () => void (Common.LogHistory.length = 0),
}

export function log(entry: unknown) {
  Common.Log(entry)
  console.log(entry)
}
