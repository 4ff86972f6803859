import type { ReturnLine } from '@/records/return-line'
import type { ServerReply } from '@/records/reply'
import { apiService } from '@/services/api/api.service'
import type { Found } from '@/services/api/once'
import { attempt, unrefused } from '@/services/api/read'
import { fromNow } from '@/trips/if-offered'
import { addedTo, changedIn, textOf } from '@/trips/made'

interface TakenBack {
  /** The trip, and the stop if each has a list of its own. */
  place: string
  /** The operation that lists the lines of a trip. */
  url: string
  masterID: number
  isListed?: (line: ReturnLine) => boolean
}

/** Whether a listed line is the one that was sent. The list may leave some of these fields empty. */
const isSent = (row: ReturnLine, sent: ReturnLine) =>
  (['ProductID', 'Quantity', 'LocationToID'] as const).every(
    field => !row[field] || textOf(row[field]) === textOf(sent[field]),
  )

/** The list of goods that a driver has taken back. Each new one is sent only once. */
export function takenBack(list: { stored: ReturnLine[] }, { place, url, masterID, isListed = () => true }: TakenBack) {
  const load = async () => {
    const rows = await apiService.call<(ReturnLine[] & ServerReply) | null>({ url, data: { masterID } })
    return (unrefused(rows) ?? []).filter(isListed)
  }
  /** True: the list has loaded. */
  async function readAgain() {
    const stored = await attempt(load())
    if (stored) list.stored = stored
    return !!stored
  }

  /**
   * The body and the options for posting `fields`: `lines` that the driver has filled in or, without them, those that
   * the server works out. Only lines that were not there just before can be new.
   */
  function adds(fields: object, lines?: ReturnLine[]) {
    const { fields: body, once } = fromNow({
      load,
      sent: lines ?? 'by itself',
      fields: () => fields,
      find: (before): (() => Promise<Found<ServerReply>>) =>
        lines
          ? addedTo({ load, before, sent: lines, by: isSent })
          : changedIn({ load, part: now => now.length, before: before.length, isMade: (now, then) => now > then }),
    })
    return { body, how: { accepted: readAgain, once: { subject: `goods taken back ${place}`, ...once } } }
  }
  return { readAgain, adds }
}
