const unasked = new WeakSet<object>()

/** Marks a load of the app's own code that nobody waits for: where it fails, whoever needs the file asks for it again. */
export const ahead = <Module>(load: Promise<Module>): Promise<Module> =>
  load.catch((error: object) => {
    unasked.add(error)
    throw error
  })

export const isAhead = (error: object) => unasked.has(error)
