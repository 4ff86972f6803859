import { platform } from './platform'

/** Where a vehicle was, and when. */
export interface VehiclePosition {
  /** The vehicle's code at the GPS service. */
  VehicleCode: string
  Lat: number
  Lng: number
  /** Milliseconds since 1970. */
  GpsDate: number
  Note: string
}

/** A position that was taken while the app was in the background, or that could not be sent. */
export interface QueuedPosition extends VehiclePosition {
  /** Higher for each newer position. */
  id: number
}

/** Positions that wait on the phone until they can be sent. They outlast a restart. */
export interface PositionStore {
  /** Rejects if the phone has no room for it. */
  add(position: VehiclePosition): Promise<void>
  /** The oldest first. */
  all(): Promise<QueuedPosition[]>
  /** Removes the positions whose ids lie between these two, both included. */
  remove(first: number, last: number): Promise<void>
}

let opened: Promise<PositionStore> | undefined

/**
 * Android keeps the positions in a database of the phone, other platforms in one of the web view. On an iPhone, the former
 * would lie among the documents that its user can open and change.
 */
export function positionStore(): Promise<PositionStore> {
  opened ??= open().catch(error => {
    // The next call tries again.
    opened = undefined
    throw error
  })
  return opened
}

const open = async () =>
  platform.name() === 'android' ? (await import('./position-database')).openPositions() : openInWebView()

/** The result of a request to the web view's database, which answers by events. */
export const resultOf = <Value>(request: IDBRequest<Value>) =>
  new Promise<Value>((resolve, reject) => {
    request.onsuccess = () => resolve(request.result)
    request.onerror = () => reject(request.error)
  })

/**
 * Resolves once a change is really stored. A request can succeed and still be undone, if there is no room in the end.
 */
export const written = (table: IDBObjectStore) =>
  new Promise<void>((resolve, reject) => {
    table.transaction.oncomplete = () => resolve()
    table.transaction.onabort = () => reject(table.transaction.error)
  })

async function openInWebView(): Promise<PositionStore> {
  const opening = indexedDB.open('tmpPosition', 1)
  opening.onupgradeneeded = () => opening.result.createObjectStore('position', { keyPath: 'id', autoIncrement: true })
  const database = await resultOf(opening)
  const table = (mode: IDBTransactionMode) => database.transaction('position', mode).objectStore('position')
  return {
    add(position) {
      const positions = table('readwrite')
      positions.add(position)
      return written(positions)
    },
    all: () => resultOf<QueuedPosition[]>(table('readonly').getAll()),
    remove(first, last) {
      const positions = table('readwrite')
      positions.delete(IDBKeyRange.bound(first, last))
      return written(positions)
    },
  }
}
