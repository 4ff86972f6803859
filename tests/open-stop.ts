/*
 * Starts the app as the driver of a sample trip, on the status screen of one of its stops. The
 * caller's changes are written into the server's records after sign-in and before the screen
 * opens, so the screen reads them as stored data.
 */
import { stopStatus, type DITOLocation, type DITOMaster } from '@/records/distribution'
import type { DITOGroupProduct } from '@/records/goods-lines'
import type { SysSetting } from '@/records/settings'
import { sampleTrips } from '../server/data/trips'
import { settings } from '../server/operations/general/general'
import { driversTrips } from './delivery'
import { openApp } from './open-app'

export interface Change {
  trip?: Partial<DITOMaster>
  stop?: Partial<DITOLocation>
  /** What all goods lines have. */
  lines?: Partial<DITOGroupProduct>
  settings?: SysSetting
}

/** Opens a stop of a sample trip that runs, by its place in the trip. Those before it are behind the driver. */
export function openStop(code: string, place: number, change: Change = {}) {
  const { id, driver } = sampleTrips.find(trip => trip.code === code)!
  // The screen's ID joins the trip's id and the one-based place: id 7 and place 2 give 702.
  const ID = id * 100 + place
  return openApp('distribution_showStatusLocation', {
    as: driver,
    params: { ID },
    prepare(tenant) {
      const { record } = driversTrips(tenant, driver).find(({ record }) => record.ID === id)!
      Object.assign(record, change.trip)
      // Place 1 leaves this slice empty; place 3 marks the first two stops as left.
      record.ListLocation.slice(0, place - 1).forEach(stop =>
        Object.assign(stop, { DITOLocationStatusID: stopStatus.left, DateLeave: new Date().toISOString() }),
      )
      Object.assign(record.ListLocation[place - 1], change.stop)
      record.ListGroupProduct.forEach(line => Object.assign(line, change.lines))
      Object.assign(tenant.data(settings), change.settings)
    },
  })
}
