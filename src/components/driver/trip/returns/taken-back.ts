import type { ReturnLine } from '@/records/return-line'
import type { ActOptions } from '@/trips/actions'
import { joined, madeIn } from '@/trips/made'

interface TakenBack {
  /** The trip, and the stop if each has a list of its own. */
  place: string
  /** Undefined: the list did not load, and the driver has been told. */
  load: () => Promise<ReturnLine[] | undefined>
}

/** The list of goods that a driver has taken back. Each new one is sent only once. */
export function takenBack(list: { stored: ReturnLine[] }, { place, load }: TakenBack) {
  const subjects = { filledIn: `goods taken back ${place}`, byItself: `goods taken back by themselves ${place}` }
  /** Lines that were accepted since the list was loaded. */
  let unread: ReturnLine[] = []

  async function read() {
    const stored = await load()
    if (stored) {
      list.stored = stored
      unread = []
    }
    return stored
  }

  /** True: the list has loaded. */
  const readAgain = async () => !!(await read())

  /**
   * The options for posting lines that the driver has filled in; without `lines`, for those that the server works out.
   */
  function adds(lines?: ReturnLine[]): Pick<ActOptions, 'accepted' | 'once'> {
    const before = [...list.stored, ...unread]
    const hasJoined = (now: ReturnLine[]) =>
      lines ? joined(lines, { before, now, by: ['ProductID', 'Quantity', 'LocationToID'] }) : now.length > before.length
    return {
      accepted() {
        unread = [...unread, ...(lines ?? [])]
        void readAgain()
      },
      once: { subject: subjects[lines ? 'filledIn' : 'byItself'], find: madeIn(read, hasJoined) },
    }
  }

  return {
    readAgain,
    adds,
  }
}
