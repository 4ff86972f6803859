import { expect, test } from 'vitest'
import { checkIsMobileConstraintKM, getMobileLocationStatusName, isMobileLocationTypeAllowUpdate } from '@/trips/rules'
import { rightsOf } from './rights'
import { session } from './session'
import { distance, encryptMiddlePart, hasValue } from './values'

test('only nothing and an empty record have no value', () => {
  expect([null, undefined, {}].map(hasValue)).toEqual([false, false, false])
  expect(['', 0, false, [], new Date(), { a: undefined }].map(hasValue)).toEqual(Array(6).fill(true))
})

test.each([
  ['12345', '12345'],
  ['123456', '1**456'],
  ['0903123456', '09*****456'],
  ['abcdef@mail.test', 'abcd**@mail.test'],
  ['a@b.cde', 'a@b.cde'],
  ['a@mail.example', 'a@m*****xample'],
])('%s is shown as %s', (text, masked) => expect(encryptMiddlePart(text)).toBe(masked))

test('distances are metres on the sphere, and 0 without both points', () => {
  expect(distance({ Lat: 10, Lng: 106 }, { Lat: 10.001, Lng: 106 }).Distance).toBeCloseTo(111.2, 0)
  expect(distance({ Lat: 0, Lng: 106 }, { Lat: 10, Lng: 106 }).Distance).toBe(0)
})

test('rights come from the functions held, and none stay from before', () => {
  expect(rightsOf([])).toMatchObject({ isCommonNotification: true, isMobileDriver: false, mobileCheckTripActionCodes: [] })
  const guard = rightsOf([{ Code: 'MobileDockVehicle', ListAction: ['ViewVehicleGateIn'] }, { Code: 'MobileCheckTrip', ListAction: ['ActCheck'] }])
  expect(guard).toMatchObject({ isMobileDockVehicleManage: true, isViewVehicleGateIn: true, isViewVehicleGateOut: false, mobileCheckTripActionCodes: ['ActCheck'] })
})

test('a trip asks for odometer readings from the drivers that the settings name', () => {
  Object.assign(session.userInfo, { Email: 'a', DriverID: 1, CUSDriverID: 0 })
  const trip = { IsMobileConstraintKM: true }
  expect([undefined, [], [1], [2], [1, 2]].map(drivers => checkIsMobileConstraintKM(trip, { MobileConstraintKM_ListObjectApplyID: drivers }))).toEqual([true, true, true, false, true])
  expect(checkIsMobileConstraintKM(trip, undefined)).toBe(false)
})

test('a trip may name its stops’ states in its own words', () => {
  expect(getMobileLocationStatusName([{ DITOLocationStatusID: -223, StatusName: 'Tới nơi' }], 223, 'Đã đến')).toBe('Tới nơi')
  expect(getMobileLocationStatusName([{ DITOLocationStatusID: -223, StatusName: '' }], 223, 'Đã đến')).toBe('Đã đến')
  expect([isMobileLocationTypeAllowUpdate([1, 2], 0), isMobileLocationTypeAllowUpdate([], 0)]).toEqual([false, true])
})
