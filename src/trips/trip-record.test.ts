/*
 * Opens the app as a driver, loads a trip that isn't running, and compares the session's trip
 * fields before and after.
 */
import { screen } from '@testing-library/dom'
import { expect, test } from 'vitest'
import type { DITOMaster } from '@/records/distribution'
import { session } from '@/services/session/session'
import { driversTrips } from '../../tests/delivery'
import { openApp } from '../../tests/open-app'
import { loadTrip } from './trip-record'

test('a trip that is only looked at changes nothing of the one that the phone runs', async () => {
  let other!: DITOMaster
  await openApp('distribution_status', {
    as: 'driver',
    prepare: site => void (other = driversTrips(site).find(({ state }) => state !== 'running')!.record),
  })
  // Waits for the screen first, so that values set while it opens don't count as changes by the
  // load.
  await screen.findByText('Cửa hàng Thanh Hà')
  const running = () => [
    session.deliveryTripID,
    session.deliveryTripCode,
    session.trip.gpscodemobile,
    session.trip.item,
  ]
  const before = running()
  // Without this match, a load that found nothing would pass too.
  expect(await loadTrip(other.ID)).toMatchObject({ ID: other.ID, Code: other.Code })
  expect(running()).toEqual(before)
})
