/*
 * Guards the table of differences against tasks that are already offered, and follows the costs
 * tab of a stop in the running app.
 */
import { screen, waitFor } from '@testing-library/dom'
import { expect, test } from 'vitest'
import { getParams, top } from '@/services/navigation'
import { tripID } from '../../../../../server/data/trips'
import { openApp } from '../../../../../tests/open-app'
import { differences } from './differences'
import { tasks } from './tasks'

test('what this tenant does otherwise is built before its drivers are offered it', () => {
  // A failure lists the names found in both tables.
  expect(Object.keys(differences).filter(task => task in tasks)).toEqual([])
})

test('the extra costs that a stop leads to are the trip’s: the driver names the stop', async () => {
  const ID = tripID('GIAO-1')
  const { user } = await openApp('distribution_meridox_showStatusLocation', {
    as: 'byorder',
    params: { ID: ID * 100 + 2 },
  })
  await user.click(await screen.findByRole('tab', { name: /Chi phí/ }))
  await waitFor(() => expect(top.value?.state).toBe('distribution_trouble_old'))
  // The page was opened with the stop's number, trip 12 giving 1202, yet the costs must receive
  // the plain 12, as text.
  expect(getParams()).toEqual({ ID: String(ID) })
})
