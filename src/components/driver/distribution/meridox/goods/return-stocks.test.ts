/*
 * Loads the list twice more after a good first answer, once refused and once answered with null,
 * on the same session object. The session is a bare object with just the fields that the loader
 * needs, so the test sees what is sent and what lands in returnStocks.
 */
import { screen } from '@testing-library/dom'
import { expect, test } from 'vitest'
import type { DITOLocation, DITOMaster } from '@/records/distribution'
import type { AtStop } from '../../../trip/stop/stop-session'
import { openApp } from '../../../../../../tests/open-app'
import { loadApp_StockReturnList } from './return-stocks'

test('the stop knows where goods can go back to, nowhere included, and keeps that when the list fails', async () => {
  const { tenant, user } = await openApp('distribution_status', { as: 'advance' })
  const session = {
    trip: { ID: 7 } as DITOMaster,
    stop: { ID: 71, LocationID: 5 } as DITOLocation,
    returnStocks: [],
  } as unknown as AtStop
  await loadApp_StockReturnList(session)
  expect(session.returnStocks[0]).toEqual({ ID: -1, Name: 'Không có hàng trả về' })
  expect(tenant.calls('App_StockReturnList')).toEqual([
    {
      DITOMasterID: 7,
      OPSLocationID: 71,
      CATLocationID: 5,
      Version: expect.any(String),
      VersionString: expect.any(String),
    },
  ])

  // The same array has to stay after a refusal, hence toBe below. A null answer counts as a
  // successful one and empties the list.
  const known = session.returnStocks
  tenant.answer('App_StockReturnList', { fault: 'refused', text: 'Đang bảo trì', times: 1 })
  const failed = loadApp_StockReturnList(session)
  await user.click(await screen.findByRole('button', { name: 'OK' }))
  await failed
  expect(session.returnStocks).toBe(known)
  tenant.answer('App_StockReturnList', () => null)
  await loadApp_StockReturnList(session)
  expect(session.returnStocks).toEqual([])
})
