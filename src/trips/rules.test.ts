/*
 * Pins down how the rules treat settings that are absent, empty or filled, with the driver written
 * into the shared session because the odometer rule reads him there.
 */
import { expect, test } from 'vitest'
import { session } from '@/services/session/session'
import { checkIsMobileConstraintKM, getMobileLocationStatusName, isMobileLocationTypeAllowUpdate } from './rules'

test('a trip asks for odometer readings from the drivers that the settings name', () => {
  Object.assign(session.userInfo, { Email: 'a', DriverID: 1, CUSDriverID: 0 })
  const trip = { IsMobileConstraintKM: true }
  const asked = (drivers?: number[]) =>
    checkIsMobileConstraintKM(trip, { MobileConstraintKM_ListObjectApplyID: drivers })
  // With DriverID 1 and CUSDriverID 0 he matches 1 but not 2, so only [2] spares him; undefined
  // and [] narrow nothing.
  expect([undefined, [], [1], [2], [1, 2]].map(asked)).toEqual([true, true, true, false, true])
  expect(checkIsMobileConstraintKM(trip, undefined)).toBe(false)
})

test('a trip may name its stops’ states in its own words', () => {
  expect(getMobileLocationStatusName([{ DITOLocationStatusID: -223, StatusName: 'Tới nơi' }], 223, 'Đã đến')).toBe(
    'Tới nơi',
  )
  expect(getMobileLocationStatusName([{ DITOLocationStatusID: -223, StatusName: '' }], 223, 'Đã đến')).toBe('Đã đến')
  expect([isMobileLocationTypeAllowUpdate([1, 2], 0), isMobileLocationTypeAllowUpdate([], 0)]).toEqual([false, true])
})
