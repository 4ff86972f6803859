let trips = 0

/** The app itself sends the user out: to the camera, the gallery, the settings. The return is none that starts anything afresh. */
export async function away<Result>(task: () => Promise<Result>): Promise<Result> {
  trips++
  try {
    return await task()
  } finally {
    // The system tells of the return a moment before or after the result.
    setTimeout(() => trips--, 1000)
  }
}

export const isAway = () => trips > 0
