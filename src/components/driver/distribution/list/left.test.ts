/*
 * Checks that a driver who leaves a list before its data has come finds it complete on his return.
 * The number of calls shows whether the app asked again or used the answer under way.
 */
import { screen } from '@testing-library/dom'
import { expect, test } from 'vitest'
import { openApp } from '../../../../../tests/open-app'
import { goBack, goState } from '@/services/navigation'
import { pause } from '@/services/unsent'

test.each([
  // What has failed is asked for again on his return, not what is still on its way.
  ['Distribution_MasterList', 'lost', 'list_ran_di', 'driver', 2],
  ['Container_MasterList', 'lost', 'list_ran_co', 'container', 2],
  ['Distribution_MasterList', 'late', 'list_ran_di', 'driver', 1],
  ['App_SYSSettingSystem', 'lost', 'list_ran_di', 'driver', 1],
] as const)(
  'a driver who goes on before his completed trips have come finds them on his return: %s %s',
  async (operation, fault, state, as, requests) => {
    const { tenant } = await openApp(state, {
      as,
      prepare: (_, server) => server.answer(operation, { fault, seconds: 0.5, times: 1 }),
    })
    await expect.poll(() => tenant.calls(operation).length).toBe(1)
    goState('notification')
    await screen.findByText('THÔNG BÁO')
    // The fault comes after 0.5 seconds, so 700 ms let the request fail before the return. A late
    // answer is deliberately not waited for.
    if (fault === 'lost') await pause(700)
    goBack()
    await screen.findByText(/^Tổng số chuyến/)
    expect(tenant.calls(operation)).toHaveLength(requests)
  },
)
