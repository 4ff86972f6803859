import { expect, test } from 'vitest'
import { nothingEarlier } from '@/services/api/once'
import { layers } from '@/services/dialogs/layers'
import { stepOn } from './if-seen'

/** A step on a record whose request was cut, when others have changed the record before the second try. */
test.each([
  ['that still offers it, goes out', 2, { step: 'done' }],
  ['that no longer offers it, does not go out, however often one tries', 3, undefined],
])('a step on a record %s', async (_, status, posted) => {
  let record = { status: 1 }
  const step = stepOn({
    seen: record,
    load: async () => record,
    part: now => now.status,
    offered: now => now.status < 3,
    what: 'phiếu',
    words: now => [now.status],
  })
  const find = step.find(
    now => now.status,
    now => now === 4,
  )
  record = { status }
  expect(await find()).toBe('unclear')
  expect(await step.body({ step: 'done' })(nothingEarlier)).toEqual(posted)
  expect(layers).toHaveLength(posted ? 0 : 1)
})
