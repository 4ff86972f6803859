import type { COTOMaster } from '@/records/container'
import { stopStatus, type DITOMaster, type listKind } from '@/records/distribution'
import type { ServerReply } from '@/records/reply'
import type { Found } from '@/services/api/once'
import { toDate } from '@/services/dates'
import { loadContainerTrip } from './container/trip-record'
import { listTrips, type ListedTrip, type TripsOf } from './list-trips'
import { loadTrip } from './trip-record'

/**
 * Searches for `find` of `once`: whether a post whose answer was lost has reached the server. What was true before the
 * post is no proof, nor is any other change: somebody else may have made it.
 */

interface Change<Held, Part> {
  load: () => Promise<Held | null | undefined>
  /** All that the post changes in the record, and nothing else: a status with its figures, the IDs of some rows. */
  part: (record: Held) => Part
  /** The same, as it was when the post went out. */
  before: Part
  /** Whether it has become what this very post makes of it. */
  isMade: (now: Part, before: Part) => unknown
  /** The answer with which the flow goes on. */
  reply?: (now: Held) => ServerReply
}

/**
 * For a post that changes a record. Unchanged: it has not arrived. Changed as it was sent: it has. Changed in any other
 * way: nobody can tell, and the user looks at the record himself.
 */
export const changedIn =
  <Held, Part>({ load, part, before, isMade, reply }: Change<Held, Part>) =>
  async (): Promise<Found<ServerReply>> => {
    const record = await load()
    if (!record) return record as null | undefined
    const now = part(record)
    if (JSON.stringify(now) === JSON.stringify(before)) return null
    return isMade(now, before) ? (reply?.(record) ?? {}) : 'unclear'
  }

type ChangeOf<Trip, Part> = Pick<Change<Trip, Part>, 'part' | 'isMade' | 'reply'>

/** The same for a post about a delivery trip; `trip` is the record from which it is made. */
export const changedInTrip = <Part>(trip: DITOMaster, change: ChangeOf<DITOMaster, Part>) =>
  changedIn({ load: () => loadTrip(trip.ID), before: change.part(trip), ...change })
export const changedInContainerTrip = <Part>(trip: COTOMaster, change: ChangeOf<COTOMaster, Part>) =>
  changedIn({ load: () => loadContainerTrip(trip.ID), before: change.part(trip), ...change })

interface Numbered {
  ID?: number
  id?: number
}
/** Rows without an ID are told apart by all that they hold. */
const idOf = (row: Numbered) => row.ID ?? row.id ?? JSON.stringify(row)

interface Addition<Row extends Numbered, Sent, Reply> {
  load: () => Promise<Row[] | null | undefined>
  /** The rows that were there when the post went out. */
  before: Row[]
  /** One for each row that the post adds. */
  sent: Sent[]
  /** Tells the rows apart, if not their ID. */
  key?: (row: Row) => unknown
  /**
   * Whether a row holds what was sent; or the fields that the server stores as they are sent, and may leave out of its
   * list. Undefined: the rows don't tell.
   */
  by?: (keyof Row & keyof Sent)[] | ((row: Row, sent: Sent) => unknown)
  reply?: (rows: Row[]) => Reply
}

/** A value as a server stores it: texts may lose the blanks at their ends. */
export const textOf = (value: unknown) => String(value ?? '').trim()

/**
 * For a post that adds rows to a list. New rows are those that were not there before, or not as often. It has arrived
 * if there is one for each row that was sent, and not if there is none; otherwise nobody can tell.
 */
export const addedTo =
  <Row extends Numbered, Sent, Reply extends object = ServerReply>({
    load,
    before,
    sent,
    key = idOf,
    by,
    reply,
  }: Addition<Row, Sent, Reply>) =>
  async (): Promise<Found<Reply>> => {
    const rows = await load()
    if (!rows) return rows as null | undefined
    const known = before.map(key)
    const fresh = rows.filter(row => {
      const place = known.indexOf(key(row))
      if (place >= 0) known.splice(place, 1)
      return place < 0
    })
    if (!by) return fresh.length ? 'unclear' : null
    const isAlike =
      typeof by === 'function'
        ? by
        : (row: Row, item: Sent) => by.every(field => !(field in row) || textOf(row[field]) === textOf(item[field]))
    const made = sent.flatMap(item => {
      const place = fresh.findIndex(row => isAlike(row, item))
      return place < 0 ? [] : fresh.splice(place, 1)
    })
    if (made.length === sent.length) return reply?.(made) ?? ({} as Reply)
    return made.length ? 'unclear' : null
  }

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

/**
 * For a post that takes a trip out of these lists of the driver's. The container of a refused trip may be on offer under
 * the same ID.
 */
export const takenFrom = (list: TripsOf, { ID, ETD, TypeOfTripID }: ListedTrip, kinds: (keyof typeof listKind)[]) =>
  changedIn({
    load: () => Promise.all(kinds.map(kind => listTrips(list, kind, toDate(ETD)))),
    part: lists => lists.flat().some(trip => trip.ID === ID && trip.TypeOfTripID === TypeOfTripID),
    before: true,
    isMade: isListed => !isListed,
  })
