import { platform } from './platform'

/** Where a vehicle was. */
export interface VehiclePosition {
  /** The vehicle's code at the GPS service. */
  VehicleCode: string
  Lat: number
  Lng: number
  /** Milliseconds since 1970. */
  GpsDate: number
  Note: string
}

/** One that was taken while the app was in the background, or while the line was dead. */
export interface QueuedPosition extends VehiclePosition {
  /** Grows with each one. */
  id: number
}

/** Positions that wait on the phone until they can be sent. They outlast a restart. */
export interface PositionStore {
  /** Rejects when the phone has no room for it. */
  add(position: VehiclePosition): Promise<void>
  /** The oldest first. */
  all(): Promise<QueuedPosition[]>
  /** Removes the positions from the first to the last of these. */
  remove(first: number, last: number): Promise<void>
}

let opened: Promise<PositionStore> | undefined

/** A database of the phone, on Android; elsewhere one of the web view. One that did not open is tried again. */
export function positionStore(): Promise<PositionStore> {
  opened ??= open().catch(error => {
    opened = undefined
    throw error
  })
  return opened
}

const open = async () =>
  platform.name() === 'android' ? (await import('./position-database')).openPositions() : openInWebView()

/** The web view's own database answers by events. */
export const resultOf = <Value>(request: IDBRequest<Value>) =>
  new Promise<Value>((resolve, reject) => {
    request.onsuccess = () => resolve(request.result)
    request.onerror = () => reject(request.error)
  })

/** A request that went well is undone when the web view finds no room for it at the end. */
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
