/*
 * Checks which addresses are opened, and in what order, on each platform, and which users get the
 * button for the newer app. The platform, the page's visibility and the opener are replaced, so no
 * address is really opened.
 */
import { screen } from '@testing-library/dom'
import { expect, test, vi } from 'vitest'
import { openApp } from '../../tests/open-app'
import { outside } from '@/app/addresses'
import * as links from '@/device/links'
import { platform, type Platform } from '@/device/platform'
import { openNewAppWithFallback } from './new-app'

const deepLink = 'plxe://screens/app/home'

test.each<[Platform, boolean, string[]]>([
  ['android', false, [deepLink, outside.newAppStoreAndroid]],
  ['android', true, [deepLink]],
  ['ios', true, [deepLink, outside.newAppStoreIOS]],
  ['web', false, [deepLink, outside.newAppStoreIOS]],
])('on %s, with the newer app in front: %s', (name, hidden, addresses) => {
  vi.useFakeTimers()
  vi.spyOn(platform, 'name').mockReturnValue(name)
  vi.spyOn(document, 'hidden', 'get').mockReturnValue(hidden)
  const open = vi.spyOn(links, 'openExternalUrl').mockImplementation(() => {})
  openNewAppWithFallback()
  // Passes both delays, 800 ms on iOS and 1000 ms elsewhere, so a store page that is due has been
  // asked for by now.
  vi.advanceTimersByTime(2000)
  expect(open.mock.calls.flat()).toEqual(addresses)
})

test.each([
  ['planner', true],
  ['dispatcher', false],
])('the home screen offers the newer app to %s: %s', async (as, offered) => {
  await openApp('main', { as })
  await screen.findByRole('button', { name: /giám sát tải/i })
  expect(!!screen.queryByRole('button', { name: '✨ Thử ngay' })).toBe(offered)
})
