const unasked = new WeakSet<object>()

/** Marks a load of the app's own code ahead of time. It may fail: the file is asked for again when it is needed. */
export const ahead = <Module>(load: Promise<Module>): Promise<Module> =>
  load.catch((error: object) => {
    unasked.add(error)
    throw error
  })

export const isAhead = (error: object) => unasked.has(error)
