/*
 * Checks the encryption of stored values across simulated restarts. Each call of `openVault`
 * stands for an app start: it loads the storage and settles the key anew, while the phone's
 * storage and the `held` map carry over. A replaced key store can refuse reads or writes, which
 * leads the key through its plain copy and back.
 */
import { expect, test, vi } from 'vitest'
import { Preferences } from '@capacitor/preferences'
import * as keyStore from '@/device/secure-keys'
import { decrypt, encrypt } from './cipher'
import { cookiesService } from './cookies.service'
import { openVault } from './vault'
import { loginService } from '../session/login.service'
import { mgr } from '../session/sign-in-client'
import { startServer } from '../../../tests/open-app'

const plainCopy = async () => (await Preferences.get({ key: 'DRAVELIN_ENC_KEY_TMP' })).value

/**
 * Call it before `openVault`, which asks for the key store at each start. Passing the same map
 * again keeps the keys of earlier starts.
 */
function phoneWithKeys(held: Map<string, string>, { reads = true, writes = true } = {}) {
  vi.spyOn(keyStore, 'secureKeys').mockResolvedValue({
    // A refused read rejects instead of answering undefined: undefined would mean that no key
    // exists yet, and `settleKey` would then write one.
    get: async name => (reads ? held.get(name) : Promise.reject(new Error('locked'))),
    set: async (name, value) => (writes ? void held.set(name, value) : Promise.reject(new Error('locked'))),
  })
}

test('reads and writes the salted format of OpenSSL', () => {
  const key = '0f'.repeat(32)
  // The fixed text pins the format itself. The round trip below would still pass if both
  // directions changed together, and its random salt rules out comparing the encrypted text.
  expect(decrypt('U2FsdGVkX18BAgMEBQYHCJyP24DiYlqECxCxg6HTGZs=', key)).toBe('{"a":1}')
  expect(decrypt(encrypt('Xe 51C-678.90 đã đến kho', key), key)).toBe('Xe 51C-678.90 đã đến kho')
  expect(decrypt('{"a":1}', key)).toBeUndefined()
})

test('values outlast a restart encrypted; plain ones are taken over', async () => {
  await openVault()
  cookiesService.put('loginComponent', 'rememberAccount', { Password: 'demo' })
  // Written past the vault, so it lies there as plain JSON, as from before encryption.
  await Preferences.set({ key: 'dod.appConfigscode', value: '"0123"' })
  await openVault()
  expect(cookiesService.get('loginComponent', 'rememberAccount')).toEqual({ Password: 'demo' })
  expect((await Preferences.get({ key: 'dod.loginComponentrememberAccount' })).value).not.toContain('demo')
  expect(cookiesService.get('appConfigs', 'code')).toBe('0123')
  // The read above has set off this encryption: `get` answers a plain value at once and puts it
  // back sealed.
  expect((await Preferences.get({ key: 'dod.appConfigscode' })).value).toMatch(/^U2FsdGVkX1/)
  expect(Object.keys(cookiesService.getAll()).sort()).toEqual(['appConfigscode', 'loginComponentrememberAccount'])
  cookiesService.remove('appConfigs', 'code')
  expect(cookiesService.get('appConfigs', 'code')).toBeNull()
})

test('the store key moves into the key store, and a locked one is never written over', async () => {
  const held = new Map<string, string>()
  // The key store is readable but empty and refuses the new key, so the plain copy has to stay.
  phoneWithKeys(held, { writes: false })
  await openVault()
  cookiesService.put('a', 'b', 1)
  const copy = await plainCopy()
  expect(copy).toMatch(/^[0-9a-f]{64}$/)

  phoneWithKeys(held)
  await openVault()
  // The same key has moved, so the value stays readable, and the copy is gone.
  expect([held.get('DRAVELIN_ENC_KEY'), await plainCopy(), cookiesService.get('a', 'b')]).toEqual([copy, null, 1])

  phoneWithKeys(held, { reads: false })
  await openVault()
  // With the copy gone and the key store locked, this start made a new key, which can't open the
  // old value.
  expect(cookiesService.get('a', 'b')).toBeNull()
  expect(held.get('DRAVELIN_ENC_KEY')).toBe(copy)
  cookiesService.put('c', 'd', 2)

  phoneWithKeys(held)
  await openVault()
  // The first value already opens with the held key and is left alone. The second opens only with
  // the copy, so `takeOver` encrypts it anew before the copy is removed.
  expect([cookiesService.get('a', 'b'), cookiesService.get('c', 'd'), await plainCopy()]).toEqual([1, 2, null])
  await openVault()
  expect(cookiesService.get('c', 'd')).toBe(2)
})

test('accounts remembered in a run without the store key join those from before', async () => {
  const held = new Map<string, string>()
  const remember = async (...names: string[]) => {
    for (const name of names) {
      await mgr.auth4.login(name, 'demo')
      loginService.setInfo({ UserID: 1, Email: name, FirstName: '', LastName: '', ListFunction: [] })
      loginService.setAccountInfo()
    }
  }
  startServer()
  phoneWithKeys(held)
  await openVault()
  await remember('driver', 'container')
  phoneWithKeys(held, { reads: false })
  await openVault()
  expect(loginService.accounts()).toEqual([])
  await remember('guard', 'driver')
  phoneWithKeys(held)
  await openVault()
  // The later run's accounts come first, and `driver`, remembered in both runs, appears once.
  expect(loginService.accounts().map(({ Email }) => Email)).toEqual(['driver', 'guard', 'container'])
  loginService.removeAccount({ Email: 'container' })
  await openVault()
  expect(loginService.accounts().map(({ Email }) => Email)).toEqual(['driver', 'guard'])
})

test('without room for the store key, values hold until the app ends', async () => {
  // Refused writes are logged here, which this test expects.
  vi.spyOn(console, 'error').mockImplementation(() => {})
  vi.spyOn(Storage.prototype, 'setItem').mockImplementation(() => {
    throw new DOMException('full', 'QuotaExceededError')
  })
  await openVault()
  cookiesService.put('a', 'b', 1)
  expect(cookiesService.get('a', 'b')).toBe(1)
})
