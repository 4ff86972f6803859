import { expect, test, vi } from 'vitest'
import { Preferences } from '@capacitor/preferences'
import * as keyStore from '@/device/secure-keys'
import { decrypt, encrypt } from './cipher'
import { cookiesService } from './cookies.service'
import { openVault } from './vault'

const plainCopy = async () => (await Preferences.get({ key: 'DRAVELIN_ENC_KEY_TMP' })).value

function phoneWithKeys(held: Map<string, string>, { reads = true, writes = true } = {}) {
  vi.spyOn(keyStore, 'secureKeys').mockResolvedValue({
    get: async name => (reads ? held.get(name) : Promise.reject(new Error('locked'))),
    set: async (name, value) => (writes ? void held.set(name, value) : Promise.reject(new Error('locked'))),
  })
}

test('reads and writes the salted format of OpenSSL', () => {
  const key = '0f'.repeat(32)
  expect(decrypt('U2FsdGVkX18BAgMEBQYHCJyP24DiYlqECxCxg6HTGZs=', key)).toBe('{"a":1}')
  expect(decrypt(encrypt('Xe 51C-678.90 đã đến kho', key), key)).toBe('Xe 51C-678.90 đã đến kho')
  expect(decrypt('{"a":1}', key)).toBeUndefined()
})

test('values outlast a restart encrypted; plain ones are taken over', async () => {
  await openVault()
  cookiesService.put('loginComponent', 'rememberAccount', { Password: 'demo' })
  await Preferences.set({ key: 'dod.appConfigscode', value: '"0123"' })
  await openVault()
  expect(cookiesService.get('loginComponent', 'rememberAccount')).toEqual({ Password: 'demo' })
  expect((await Preferences.get({ key: 'dod.loginComponentrememberAccount' })).value).not.toContain('demo')
  expect(cookiesService.get('appConfigs', 'code')).toBe('0123')
  expect((await Preferences.get({ key: 'dod.appConfigscode' })).value).toMatch(/^U2FsdGVkX1/)
  expect(Object.keys(cookiesService.getAll()).sort()).toEqual(['appConfigscode', 'loginComponentrememberAccount'])
  cookiesService.remove('appConfigs', 'code')
  expect(cookiesService.get('appConfigs', 'code')).toBeNull()
})

test('the store key moves into the key store, and a locked one is never written over', async () => {
  const held = new Map<string, string>()
  phoneWithKeys(held, { writes: false })
  await openVault()
  cookiesService.put('a', 'b', 1)
  const copy = await plainCopy()
  expect(copy).toMatch(/^[0-9a-f]{64}$/)

  phoneWithKeys(held)
  await openVault()
  expect([held.get('DRAVELIN_ENC_KEY'), await plainCopy(), cookiesService.get('a', 'b')]).toEqual([copy, null, 1])

  phoneWithKeys(held, { reads: false })
  await openVault()
  expect(cookiesService.get('a', 'b')).toBeNull()
  expect(held.get('DRAVELIN_ENC_KEY')).toBe(copy)

  phoneWithKeys(held)
  await openVault()
  expect(cookiesService.get('a', 'b')).toBe(1)
})
