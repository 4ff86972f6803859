import type { COTOMaster } from '@/records/container'
import { stopStatus, type DITOLocation, type DITOMaster, type listKind } from '@/records/distribution'
import type { DITOGroupProduct } from '@/records/goods-lines'
import type { ServerReply } from '@/records/reply'
import { attempt } from '@/services/api/read'
import { toDate } from '@/services/dates'
import { loadContainerTrip } from './container/trip-record'
import { listTrips, type ListedTrip, type TripsOf } from './list-trips'
import type { AtStop, StopStep } from './stop/stop-session'
import { loadTrip } from './trip-record'

/** Searches for `once` after a lost answer. */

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

/** A stop as the server has it now. It may have gone from its trip. */
export interface StopNow {
  trip: DITOMaster
  stop?: DITOLocation
  lines: DITOGroupProduct[]
}

export function atStop(
  { trip, stop, profile }: AtStop,
  shows: (now: StopNow) => unknown,
  reply?: (now: StopNow) => ServerReply,
) {
  const stopOf = (now: DITOMaster): StopNow => ({ trip: now, lines: [], ...profile.at(now, stop.ID) })
  return inTrip(trip, now => shows(stopOf(now)), reply && (now => reply(stopOf(now))))
}

/** How each step leaves its stop. */
const leaves: Record<StopStep, (status: number) => boolean> = {
  locationcome: status => status > stopStatus.planned,
  locationComeUndo: status => status === stopStatus.planned,
  locationloadingstart: status => status >= stopStatus.loading,
  locationloadingend: status => status >= stopStatus.loaded,
  locationleave: status => status === stopStatus.left,
}
export const stepTaken =
  ({ ID }: { ID: number }, step: StopStep) =>
  ({ ListLocation }: Pick<DITOMaster, 'ListLocation'>) =>
    ListLocation.some(stop => stop.ID === ID && leaves[step](stop.DITOLocationStatusID))

/** Whether the trip stands in one of these lists of the driver's, or with `gone` in none of them any more. */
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

/** The rows that have joined a list since, if all that was sent is among them. */
export function joined<Row extends { ID?: number }>(
  sent: Partial<Row>[],
  { before, now, by }: Since<Row>,
): Row[] | undefined {
  const textOf = (value: unknown) => String(value ?? '').trim()
  const rows = sent.map(item => {
    const isAlike = (row: Row) => by.every(field => textOf(row[field]) === textOf(item[field]))
    const [old, alike] = [before, now].map(list => list.filter(isAlike))
    return alike.length > old.length
      ? (alike.findLast(({ ID }) => !old.some(row => row.ID === ID)) ?? alike.at(-1))
      : undefined
  })
  return rows.every(row => row !== undefined) ? rows : undefined
}
