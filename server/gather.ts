/** The result of `import.meta.glob` for a folder, with all files loaded. */
type Files = Record<string, Record<string, unknown>>

/** What each file exports under its own name: `stop-notes.ts` exports `stopNotes`. */
export function namedExports<Own>(files: Files): [path: string, own: Own][] {
  return Object.entries(files).map(([path, file]) => {
    const name = path
      .slice(path.lastIndexOf('/') + 1, -'.ts'.length)
      .replace(/-(\w)/g, (_, letter: string) => letter.toUpperCase())
    if (!file[name]) throw new Error(`${path} has to export what it holds as "${name}"`)
    return [path, file[name] as Own]
  })
}

/** Joins the records that the files export into one. Two files with the same key are a mistake. */
export function gather<Value>(files: Files): Partial<Record<string, Value>> {
  const all: Partial<Record<string, Value>> = {}
  for (const [path, own] of namedExports<Record<string, Value>>(files)) {
    for (const [key, value] of Object.entries(own)) {
      if (key in all) throw new Error(`${path} holds ${key}, which another file does too`)
      all[key] = value
    }
  }
  return all
}
