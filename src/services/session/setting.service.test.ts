import { expect, test } from 'vitest'
import { openApp } from '../../../tests/open-app'
import { settingService } from './setting.service'
import { mgr } from './sign-in-client'

test('a tenant has the switches of its own file, and none of the one before', async () => {
  await openApp('KPI', { as: 'driver' })
  const { data } = settingService
  expect(data).toMatchObject({ AppName: 'PLX_Mobile', IsShowMap: true })
  await mgr.auth4.login('central', 'demo')
  await settingService.init()
  expect(data).toMatchObject({ AppName: 'PLX_Mobile', IsMeridox: true })
  expect(data).not.toHaveProperty('IsShowMap')
})
