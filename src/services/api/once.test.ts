import { expect, test, vi } from 'vitest'
import type { ServerReply } from '@/records/reply'
import { openApp } from '../../../tests/open-app'
import { closeLayers, layers } from '../dialogs/layers'
import { goBack, goState } from '../navigation'
import { apiService } from './api.service'
import { write } from './write'

/** A list of one field on the development server's side of the line. */
async function openNotes() {
  const { tenant } = await openApp('distribution_accept', { as: 'driver' })
  const stored: string[] = []
  tenant.answer('Distribution_Action', ({ body }) => {
    if (body.replaces) stored[stored.indexOf(body.replaces)] = body.note
    else stored.push(body.note)
    return {}
  })
  const { DOD } = apiService.url
  const amend = (made: ServerReply, now: { note: string }) =>
    write(DOD.Distribution_Action, { ...now, replaces: made.OutputString1 })
  const post = (note: string, amends = false) =>
    write<ServerReply>(
      DOD.Distribution_Action,
      { note },
      {
        once: {
          subject: 'note',
          sent: { note },
          find: async (lost: { note: string }) => (stored.includes(lost.note) ? { OutputString1: lost.note } : null),
          ...(amends && { amend }),
        },
      },
    )
  return { tenant, stored, post }
}

test('a post whose answer was lost goes out again only where it did not arrive', async () => {
  const { tenant, stored, post } = await openNotes()
  tenant.answer('writes', { fault: 'lost', times: 1 })
  expect(await post('5')).toBeUndefined()
  expect(await post('5')).toBeTruthy()
  expect(stored).toEqual(['5'])
  // A post that is known to have arrived does not block the same one again.
  expect(await post('5')).toBeTruthy()
  expect(stored).toEqual(['5', '5'])

  tenant.answer('writes', { fault: 'cut', times: 1 })
  expect(await post('6')).toBeUndefined()
  expect(await post('6')).toBeTruthy()
  expect(stored).toEqual(['5', '5', '6'])

  tenant.answer('writes', { fault: 'refused', times: 1 })
  expect(await post('7')).toBeUndefined()
  expect(await post('8', true)).toBeTruthy()
  expect(stored).toEqual(['5', '5', '6', '8'])
})

test('what was corrected after a lost answer is sent as a change', async () => {
  const { tenant, stored, post } = await openNotes()
  tenant.answer('writes', { fault: 'lost', times: 1 })
  await post('5', true)
  tenant.answer('writes', { fault: 'refused', times: 1 })
  expect(await post('6', true)).toBeUndefined()
  expect(await post('6', true)).toBeTruthy()
  expect(stored).toEqual(['6'])
})

test('who has left before the answer came waits for it, and posts no second time', async () => {
  const { tenant, stored, post } = await openNotes()
  tenant.answer('writes', { fault: 'late', seconds: 0.05, times: 1 })
  const first = post('5')
  goState('distribution_new')
  const second = post('5')
  expect(await first).toBeUndefined()
  expect(await second).toBeTruthy()
  expect(stored).toEqual(['5'])
  goBack()
  await vi.waitFor(async () => expect(await post('5')).toBeTruthy())
})

test('a post about several things is looked for by each of them, and one about all by any, but not the reverse', async () => {
  const { tenant, stored } = await openNotes()
  const accepted = vi.fn()
  const say = (note: string, subject: string | string[], covers?: string[]) =>
    write(
      apiService.url.DOD.Distribution_Action,
      { note },
      { accepted, once: { subject, covers, sent: note, find: async () => (stored.includes(note) ? {} : null) } },
    )
  const lose = () => tenant.answer('writes', { fault: 'lost', times: 1 })
  const told = async (post: Promise<unknown>) => {
    await vi.waitFor(() => expect(layers.some(({ body }) => /^Nội dung gửi lần trước/.test(String(body)))).toBe(true))
    closeLayers()
    expect(await post).toBeTruthy()
    // The stored version is not the one that was sent last.
    expect(accepted).toHaveBeenLastCalledWith({}, false)
  }
  lose()
  await say('1 and 2', ['1', '2'])
  closeLayers()
  expect(await say('3', '3')).toBeTruthy()
  await told(say('2 and 4', ['2', '4']))

  lose()
  await say('all', 'all', ['5', '6'])
  closeLayers()
  await told(say('5', '5'))
  lose()
  await say('7', '7')
  closeLayers()
  expect(await say('all of them', 'all of them', ['7'])).toBeTruthy()
  expect(stored).toEqual(['1 and 2', '3', 'all', '7', 'all of them'])
})
