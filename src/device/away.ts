let tasks = 0

/**
 * Runs a task for which the app itself sends the user elsewhere: to the camera, the gallery, the settings. His return
 * from there must not restart the screen.
 */
export async function away<Result>(task: () => Promise<Result>): Promise<Result> {
  tasks++
  try {
    return await task()
  } finally {
    // The system may tell of the return a moment after the result.
    setTimeout(() => tasks--, 1000)
  }
}

export const isAway = () => tasks > 0
