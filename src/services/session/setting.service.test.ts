/*
 * Checks that a change of tenant updates the shared settings record in place, and that the
 * tenants' JSON files hold no key unknown to the app.
 */
import { expect, test } from 'vitest'
import { openApp } from '../../../tests/open-app'
import { settingService, switches } from './setting.service'
import { mgr } from './sign-in-client'

test('a tenant has the switches of its own file, and none of the one before', async () => {
  await openApp('KPI', { as: 'driver' })
  const { data } = settingService
  expect(data).toMatchObject({ AppName: 'PLX_Mobile', IsShowMap: true })
  await mgr.auth4.login('central', 'demo')
  await settingService.init()
  expect(data).toMatchObject({ AppName: 'PLX_Mobile', IsMeridox: true })
  // `takeUp` deletes the keys that the new settings lack. Merely assigning them would leave the
  // former tenant's true here.
  expect(data).not.toHaveProperty('IsShowMap')
})

test('the tenants’ files name only switches that the app knows', () => {
  const files = import.meta.glob<object>('/src/settings/tenants/*.json', { import: 'default', eager: true })
  const texts = ['AppName', 'PostHogApiKey', 'PostHogHost']
  // `switches` holds only the boolean keys, so a new text setting has to be added to the texts
  // above.
  const known = new Set<string>([...switches, ...texts])
  const unknown = Object.values(files).flatMap(file => Object.keys(file).filter(key => !known.has(key)))
  expect(unknown).toEqual([])
})
