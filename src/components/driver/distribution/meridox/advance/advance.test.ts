/*
 * Checks the photo rule for papers with Is7pk set: without QualityImage files get quality 20 and
 * stay whole; otherwise the trip decides. Single and several photos follow the same rule.
 */
import { expect, test } from 'vitest'
import { ruleOf } from '@/flows/photos/photo-owner'
import type { AtStop } from '../../../trip/stop/stop-session'
import { tenantPaperPhoto } from './advance'

test.each([
  [{}, { quality: 20, whole: true }],
  [{ QualityImage: 50 }, { quality: 50 }],
  [{ QualityImage: 1 }, { quality: 100, box: true }],
])('a trip with %o has its papers photographed with %o', (trip, rule) => {
  const choice = tenantPaperPhoto({ trip, settings: {}, tenant: { Is7pk: true } } as AtStop)
  expect([ruleOf(choice, 'camera'), ruleOf(choice, 'several')]).toMatchObject([rule, rule])
})
