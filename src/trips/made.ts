import type { COTOMaster } from '@/records/container'
import { stopStatus, type DITOMaster, type listKind } from '@/records/distribution'
import type { ServerReply } from '@/records/reply'
import { attempt } from '@/services/api/read'
import { toDate } from '@/services/dates'
import { loadContainerTrip } from './container/trip-record'
import { listTrips, type ListedTrip, type TripsOf } from './list-trips'
import { loadTrip } from './trip-record'

/** Searches for `find` of `once`: whether a post whose answer was lost has reached the server. */

/**
 * Whether the server's present record shows that the post has arrived. Null: no. Undefined: the record did not come,
 * and the user knows why. `reply`: the answer with which the flow goes on.
 */
export const madeIn =
  <Held>(
    load: () => Promise<Held | null | undefined>,
    shows: (now: Held) => unknown,
    reply?: (now: Held) => ServerReply,
  ) =>
  async (): Promise<ServerReply | null | undefined> => {
    const now = await attempt(load())
    return now && (shows(now) ? (reply?.(now) ?? {}) : null)
  }

export const inTrip = (
  { ID }: { ID: number },
  shows: (now: DITOMaster) => unknown,
  reply?: (now: DITOMaster) => ServerReply,
) => madeIn(async () => (await loadTrip(ID)) ?? null, shows, reply)
export const inContainerTrip = ({ ID }: { ID: number }, shows: (now: COTOMaster) => unknown) =>
  madeIn(async () => (await loadContainerTrip(ID)) ?? null, shows)

/** Whether a stop's status shows that a step has been taken. */
const isTaken = {
  locationcome: (status: number) => status > stopStatus.planned,
  locationComeUndo: (status: number) => status === stopStatus.planned,
  locationloadingstart: (status: number) => status >= stopStatus.loading,
  locationloadingend: (status: number) => status >= stopStatus.loaded,
  locationleave: (status: number) => status === stopStatus.left,
}
export const stepTaken =
  ({ ID }: { ID: number }, step: keyof typeof isTaken) =>
  ({ ListLocation }: Pick<DITOMaster, 'ListLocation'>) =>
    ListLocation.some(stop => stop.ID === ID && isTaken[step](stop.DITOLocationStatusID))

/** Whether the trip is in one of these lists of the driver's; with `gone`, whether it is in none of them any more. */
export const inLists = (
  list: TripsOf,
  { ID, ETD }: ListedTrip,
  kinds: (keyof typeof listKind)[],
  { gone = false } = {},
) =>
  madeIn(
    () => Promise.all(kinds.map(kind => listTrips(list, kind, toDate(ETD)))),
    lists => lists.flat().some(trip => trip.ID === ID) !== gone,
  )

interface Since<Row> {
  before: Row[]
  now: Row[]
  /** Fields by which rows are compared: the server stores them as they are sent. */
  by: (keyof Row)[]
}

/** The rows that a post has added to a list, one for each row that was sent. Undefined: at least one is missing. */
export function joined<Row extends { ID?: number }>(
  sent: Partial<Row>[],
  { before, now, by }: Since<Row>,
): Row[] | undefined {
  const textOf = (value: unknown) => String(value ?? '').trim()
  const rows = sent.map(item => {
    const isAlike = (row: Row) => by.every(field => textOf(row[field]) === textOf(item[field]))
    const [alikeBefore, alikeNow] = [before, now].map(list => list.filter(isAlike))
    return alikeNow.length > alikeBefore.length
      ? (alikeNow.findLast(({ ID }) => !alikeBefore.some(row => row.ID === ID)) ?? alikeNow.at(-1))
      : undefined
  })
  return rows.every(row => row !== undefined) ? rows : undefined
}
