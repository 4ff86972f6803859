/*
 * Follows failed loads from the window's event to the popup: silent for a load ahead of time, one
 * popup for several failures, and a new one after closing.
 */
import { expect, test, vi } from 'vitest'
import { ahead } from '@/app/ahead'
import { layers, tapButton } from './layers'
import { watchMissingFiles } from './missing-file'

/** As a build's loader does it: it tells of the failure, and passes it on. */
async function load() {
  const payload = new TypeError('Failed to fetch dynamically imported module')
  window.dispatchEvent(Object.assign(new Event('vite:preloadError'), { payload }))
  throw payload
}
/**
 * Outlasts the zero timeout after which the listener decides whether to tell.
 */
const settled = () => new Promise(resolve => setTimeout(resolve, 5))

test('whoever waits for a part of the app that does not come is told once, and can load it again when there is a line', async () => {
  watchMissingFiles()
  await ahead(load()).catch(() => {})
  await settled()
  expect(layers).toEqual([])

  await Promise.allSettled([load(), load()])
  await settled()
  expect(layers).toMatchObject([{ body: expect.stringContaining('Không tải được') }])

  // The failed request makes the reload button answer false, which keeps the popup open.
  vi.stubGlobal('fetch', () => Promise.reject(new TypeError('offline')))
  await tapButton(layers[0], layers[0].buttons![1])
  expect(layers).toHaveLength(1)
  vi.unstubAllGlobals()
  // This button has no `onTap`, so it just closes the popup; that lets the next failure be told.
  await tapButton(layers[0], layers[0].buttons![0])
  await settled()
  await load().catch(() => {})
  await settled()
  expect(layers).toHaveLength(1)
  layers[0].close()
})
