/*
 * Fetches the signed file straight from the development server and serves it through a stubbed
 * global `fetch`, so that the real signature check decides whether an options object changes.
 */
import { expect, test, vi } from 'vitest'
import { createServer } from '../../../server/index'
import { applyRemoteConfiguration } from './remote-configuration'

/** The signed file as the portal serves it, changed on its way. */
async function answer(change: (file: { options: string; signature: string }) => object) {
  const reply = await createServer().fetch(new Request(new URL('/dev/configuration', location.origin)))
  const file = change(await reply.json())
  vi.stubGlobal('fetch', async () => Response.json(file))
}

test('known options of a signed configuration are applied, no others', async () => {
  await answer(file => file)
  const options = { expired_time: 1 }
  await applyRemoteConfiguration(options)
  expect(options).toEqual({ expired_time: 4320 })

  // The served file sets `expired_time`, but this object has no such key, so nothing may be added
  // to it.
  const unknown = { tenant: '' }
  await applyRemoteConfiguration(unknown)
  expect(unknown).toEqual({ tenant: '' })
})

test('without a valid signature, and without an answer, the options of the build stay', async () => {
  const options = { expired_time: 1 }
  // The signature stays while the text changes, so the verification fails and 9 never reaches the
  // options.
  await answer(({ signature }) => ({ signature, options: '{"expired_time":9}' }))
  await applyRemoteConfiguration(options)
  vi.stubGlobal('fetch', () => Promise.reject(new TypeError('offline')))
  await applyRemoteConfiguration(options)
  vi.useFakeTimers()
  vi.stubGlobal('fetch', () => new Promise(() => {}))
  // Not awaited yet: this `fetch` never settles, and the timeout of one second fires only when the
  // next line advances the fake clock.
  const waited = applyRemoteConfiguration(options)
  await vi.advanceTimersByTimeAsync(1000)
  await waited
  expect(options).toEqual({ expired_time: 1 })
})
