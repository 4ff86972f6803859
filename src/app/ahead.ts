const errorsAhead = new WeakSet<object>()

/**
 * Marks a load of the app's own code ahead of time. Its failure is no news to the user: the file is loaded again when
 * it is needed.
 */
export const ahead = <Module>(load: Promise<Module>): Promise<Module> =>
  load.catch((error: object) => {
    errorsAhead.add(error)
    throw error
  })

/** Whether the error comes from such a load. */
export const isAhead = (error: object) => errorsAhead.has(error)
