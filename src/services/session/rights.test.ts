/*
 * Checks the record of rights for a user without functions and for one who holds two.
 */
import { expect, test } from 'vitest'
import { rightsOf } from './rights'

test('rights come from the functions held, and none stay from before', () => {
  expect(rightsOf([])).toMatchObject({
    isCommonNotification: true,
    isMobileDriver: false,
    mobileCheckTripActionCodes: [],
  })
  const guard = rightsOf([
    { Code: 'MobileDockVehicle', ListAction: ['ViewVehicleGateIn'] },
    { Code: 'MobileCheckTrip', ListAction: ['ActCheck'] },
  ])
  // The gate-out flag is present as false, because its code is missing from the `ListAction` of
  // the function held.
  expect(guard).toMatchObject({
    isMobileDockVehicleManage: true,
    isViewVehicleGateIn: true,
    isViewVehicleGateOut: false,
    mobileCheckTripActionCodes: ['ActCheck'],
  })
})
