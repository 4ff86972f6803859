/** The log that the hidden viewer in the side menu shows. It lives until the app ends. */
export const Common = {
  LogHistory: [] as string[],
  Log(entry: unknown) {
    Common.LogHistory.push(typeof entry === 'string' ? entry : JSON.stringify(entry))
  },
}

export function log(entry: unknown) {
  Common.Log(entry)
  console.log(entry)
}
