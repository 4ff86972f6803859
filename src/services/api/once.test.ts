/*
 * Checks how `write` with its `once` option treats a post whose answer is lost, late or refused
 * when the user tries again, leaves or closes the form. `openNotes` plays the server and the popup
 * form for the note tests; the others set up their own answer. A test plants a fault for the next
 * write, repeats the post, and then compares what reached the server (`stored`, `tenant.calls`)
 * with what the user was told (`layers`). A message holds up its flow until it is closed, so such
 * a test keeps the promise, closes the message with `reads`, and awaits the promise last. The
 * tests at the end concern overlay, refusals and codes of `write` without `once`.
 */
import { expect, test, vi } from 'vitest'
import type { ServerReply } from '@/records/reply'
import { ifOffered } from '@/trips/if-offered'
import { openApp } from '../../../tests/open-app'
import { dialogService } from '../dialogs/dialog.service'
import { closeLayers, layers, leave, tapButton, type OpenLayer } from '../dialogs/layers'
import { loadingService } from '../dialogs/loading.service'
import { goBack, goState } from '../navigation'
import { keepScreen } from '../unsent'
import { apiService } from './api.service'
import { Failure } from './failure'
import { forgetPosts, type Once } from './once'
import { unless, write, type WriteOptions } from './write'

const { DOD } = apiService.url
/**
 * The usual texts for "stored" and for "unclear" both contain these words, so this finds either of
 * them and leaves out other open layers.
 */
const told = () => layers.map(({ body }) => String(body)).filter(text => /lần trước/.test(text))
/** The user reads a message, and goes on. */
async function reads(text: RegExp) {
  // The message may come from a search in the background, hence the waiting. The list must hold
  // exactly one text, so a message told twice fails here too.
  await vi.waitFor(() => expect(told()).toEqual([expect.stringMatching(text)]))
  // `filter` makes a new array, so layers may drop out of `layers` while this loop closes them.
  layers.filter(({ informs }) => informs).forEach(layer => layer.close(true))
}
const isStored = /^Nội dung gửi lần trước/
const isUnclear = /^Không rõ nội dung/

/** A list of notes on the development server's side of the line, and a form in which the user writes them. */
async function openNotes() {
  const { tenant } = await openApp('distribution_accept', { as: 'driver' })
  const stored: string[] = []
  tenant.answer('Distribution_Action', ({ body }) => {
    // `replaces` has to name a note that is stored. With ['5'] and a change from '5' to '6' the
    // list becomes ['6'], not ['5', '6'].
    if (body.replaces) stored[stored.indexOf(body.replaces)] = body.note
    else stored.push(body.note)
    return {}
  })
  // Goes out without `once`, as a change may be sent twice. The record is named by
  // `OutputString1`, which `find` fills with the note itself.
  const amend = (made: ServerReply, now: { note: string }) =>
    write(DOD.Distribution_Action, { ...now, replaces: made.OutputString1 })
  // Looks into the server's list directly, so a search adds nothing to `tenant.calls`. Null means
  // that the post has not arrived and may go out.
  const find = async (lost: { note: string }) => (stored.includes(lost.note) ? { OutputString1: lost.note } : null)
  const post = (sent: { note: string }, more: Partial<Once<ServerReply>> = {}) =>
    write<ServerReply>(DOD.Distribution_Action, { ...sent }, { once: { subject: 'note', sent, find, ...more } })
  /** Opens the form; `send` taps its button and answers whether it has closed. */
  function open(more?: Partial<Once<ServerReply>>) {
    // One object for the whole life of the form, changed by each `send`. A second try can be
    // compared with the first because `remember` keeps a copy of `sent`.
    const entry = { note: '' }
    // An undefined reply becomes false, and the popup stays open for another try.
    const button = { text: 'Lưu', main: true, onTap: async () => !!(await post(entry, more)) }
    dialogService.popup({ title: 'Ghi chú', buttons: [button] })
    const form = layers.at(-1) as OpenLayer
    const send = async (note: string) => {
      entry.note = note
      await tapButton(form, button)
      return !!form.isClosed
    }
    return { send, close: () => form.close() }
  }
  // After 'lost' the note is stored but its answer is missing; after 'cut' the note has not been
  // stored. `times: 1` lets the write after it through.
  const spoil = (fault: 'lost' | 'cut' | 'refused') => tenant.answer('writes', { fault, times: 1 })
  return { tenant, stored, post, open, amend, spoil }
}

test('what a form sends again after a lost answer is a second try, and goes out only if the first has not arrived', async () => {
  const { stored, open, spoil } = await openNotes()
  const form = open()
  spoil('cut')
  expect(await form.send('5')).toBe(false)
  // The search answers null, so '5' is posted again and is stored once.
  expect(await form.send('5')).toBe(true)
  const next = open()
  spoil('lost')
  expect(await next.send('6')).toBe(false)
  // The search finds '6' with the same entries: its record counts as the reply, and nothing is
  // posted.
  expect(await next.send('6')).toBe(true)
  expect(stored).toEqual(['5', '6'])
  expect(told()).toEqual([])
  // The same words once more are a new note.
  expect(await open().send('6')).toBe(true)
  expect(stored).toEqual(['5', '6', '6'])
})

test('a correction after a lost answer is sent as a change; where that is not possible, the user learns what stands', async () => {
  const { stored, open, amend, spoil } = await openNotes()
  const form = open({ amend } as object)
  spoil('lost')
  await form.send('5')
  // This fault hits the change, not a new post: the search has found '5', and `amend` is the next
  // write.
  spoil('refused')
  expect(await form.send('6')).toBe(false)
  // The earlier post is still remembered, with the record found before. As `amend` has been
  // called, the entries no longer count as the same, and the change is sent again.
  expect(await form.send('6')).toBe(true)
  expect(stored).toEqual(['6'])
  const other = open()
  spoil('lost')
  await other.send('7')
  const second = other.send('8')
  await reads(isStored)
  // Without `amend` the form closes on the stored '7', and '8' is not sent.
  expect(await second).toBe(true)
  expect(stored).toEqual(['6', '7'])
})

test('once the form has closed the next entry is a new one, and the user knows what became of the first', async () => {
  const { stored, open, spoil } = await openNotes()
  for (const fault of ['lost', 'cut'] as const) {
    const form = open()
    spoil(fault)
    await form.send(`${fault} 1`)
    // Closing the form starts the search in the background. It finds 'lost 1' and tells the user;
    // for 'cut 1' it finds nothing and ends without a message.
    closeLayers()
    if (fault === 'lost') await reads(isStored)
    expect(await open().send(`${fault} 2`)).toBe(true)
  }
  expect(stored).toEqual(['lost 1', 'lost 2', 'cut 2'])
})

test('another form waits for the search after an earlier post, and keeps its entries', async () => {
  const { tenant, stored, open, spoil } = await openNotes()
  const below = open()
  spoil('lost')
  await below.send('5')
  const above = open()
  const first = above.send('6')
  await reads(isStored)
  // The earlier post belongs to the form below, so '6' is no second try of it. The tap ends with
  // the message, and the post is forgotten, which lets the next tap through.
  expect(await first).toBe(false)
  expect(await above.send('6')).toBe(true)
  expect(stored).toEqual(['5', '6'])
  expect(tenant.calls('Distribution_Action')).toHaveLength(2)
})

test('if nobody can tell whether a post has arrived, the user is told, and his next tap posts', async () => {
  const { stored, open, spoil } = await openNotes()
  // Replaces the usual `find`, as `more` is spread last.
  const form = open({ find: async () => 'unclear' })
  spoil('cut')
  await form.send('5')
  const second = form.send('5')
  await reads(isUnclear)
  // 'unclear' ends the doubt as well as this tap: the post is forgotten, so the next tap goes out
  // without a search.
  expect(await second).toBe(false)
  expect(await form.send('5')).toBe(true)
  expect(stored).toEqual(['5'])
})

test('a step goes out a second time only once the records have been read again, if they do not show it', async () => {
  const { tenant, spoil } = await openNotes()
  const posted = () => tenant.calls('Distribution_Action').length
  // Stands for what the screen's records show. `unless` asks it on a second try.
  let isDone = false
  const step = () =>
    write(
      DOD.Distribution_Action,
      unless(() => isDone, { step: 1 }),
      { once: { subject: 'step' } },
    )
  // Nothing tells that the records have been read since: each second tap reads them.
  const question = dialogService.popup({ title: 'Còn mở' })
  spoil('cut')
  expect(await step()).toBeUndefined()
  expect(await step()).toBeTruthy()
  // Requests that were cut count as calls too: the first try and the second make two.
  expect(posted()).toBe(2)
  spoil('lost')
  await step()
  isDone = true
  expect(await step()).toBeUndefined()
  expect(posted()).toBe(3)
  question.close()
  // `isDone` is still true, but the tap before has ended the doubt. This is a first try again, and
  // goes out.
  expect(await step()).toBeTruthy()
  expect(posted()).toBe(4)
})

test('a step is not taken for another one about the same record, whose answer came too late', async () => {
  const { tenant, stored } = await openNotes()
  // Waits for dynamic imports that are still loading, so that they do not run into the timed
  // answer below.
  await vi.dynamicImportSettled()
  const step = (note: string) => write(DOD.Distribution_Action, () => ({ note }), { once: { subject: 'truck' } })
  const button = { text: 'Vào', onTap: () => step('in') }
  dialogService.popup({ buttons: [button] })
  const question = layers.at(-1) as OpenLayer
  // The delay leaves time to leave the question and take the other step before the answer arrives.
  tenant.answer('writes', { fault: 'late', seconds: 0.05, times: 1 })
  const first = tapButton(question, button)
  leave(question)
  // Had the late answer to 'in' been taken for this step, the reply would be truthy as well; the
  // list at the end tells the difference.
  expect(await step('out')).toBeTruthy()
  await first
  expect(stored).toEqual(['in', 'out'])
})

test('a step whose record is still being read goes out, once, though its screen is left and it is taken again', async () => {
  const { stored } = await openNotes()
  // Hides the helper of the same name in this test. It collects the functions that let each
  // reading finish.
  const reads: (() => void)[] = []
  const look = async () => {
    // Taken before the wait: a second look that began too early would still see an empty list and
    // offer the step again.
    const isOffered = !stored.length
    await new Promise<void>(resolve => reads.push(resolve))
    return isOffered && { note: 'in' }
  }
  const step = () => write(DOD.Distribution_Action, ifOffered(look), { once: { subject: 'truck' } })
  const first = step()
  goState('distribution_new')
  goBack()
  const second = step()
  reads[0]()
  await first
  // The second step reads its record after the first has ended, and so finds 'in' already stored.
  await vi.waitFor(() => expect(reads).toHaveLength(2))
  reads[1]()
  expect(await second).toBeUndefined()
  expect(stored).toEqual(['in'])
})

test('a step whose record did not load can be taken again, though the message about it is still open', async () => {
  const { stored } = await openNotes()
  const step = (look: () => Promise<object>) =>
    write(DOD.Distribution_Action, ifOffered(look), { once: { subject: 'truck' } })
  // Not awaited, as the test goes on while the message about the failure stands.
  void step(() => Promise.reject(new Failure()))
  await vi.waitFor(() => expect(layers.some(({ informs }) => informs)).toBe(true))
  goState('distribution_new')
  expect(await step(async () => ({ note: 'in' }))).toBeTruthy()
  expect(stored).toEqual(['in'])
})

test('a second try whose record does not load leaves its question open, and the next one is still a second try', async () => {
  const { tenant, spoil } = await openNotes()
  // The step calls `look` through this variable, so a new value changes what the next tap reads.
  let look: () => Promise<object | false> = async () => ({ note: 'in' })
  const step = () =>
    write(
      DOD.Distribution_Action,
      ifOffered(() => look()),
      { once: { subject: 'truck' } },
    )
  const button = { text: 'Vào', onTap: async () => !!(await step()) }
  dialogService.popup({ buttons: [button] })
  const question = layers.at(-1) as OpenLayer
  spoil('lost')
  await tapButton(question, button)
  look = () => Promise.reject(new Failure())
  await tapButton(question, button)
  expect(question.isClosed).toBeFalsy()
  // The record no longer offers the step. On a second try this closes the question, without a text
  // about the state and without another post.
  look = async () => false
  await tapButton(question, button)
  expect(question.isClosed).toBe(true)
  expect(layers.filter(({ body }) => /^Trạng thái/.test(String(body)))).toEqual([])
  expect(tenant.calls('Distribution_Action')).toHaveLength(1)
})

test('a screen that can only be built anew takes no step by its old records', async () => {
  const { tenant } = await openApp('ops_vendor_scan_create_trip', { as: 'vendor' })
  tenant.answer('Distribution_Action', () => ({}))
  // The old records keep saying that the step is not done. Going by them would post again; here
  // the second tap ends the flow instead.
  const isDone = () => false
  const step = () => write(DOD.Distribution_Action, unless(isDone, {}), { once: { subject: 'truck' } })
  tenant.answer('writes', { fault: 'lost', times: 1 })
  await step()
  expect(await step()).toBeUndefined()
  expect(tenant.calls('Distribution_Action')).toHaveLength(1)
})

test('who has left before the answer came waits for it, and posts no second time', async () => {
  const { tenant, stored, post } = await openNotes()
  tenant.answer('writes', { fault: 'late', seconds: 0.05, times: 1 })
  const first = post({ note: '5' })
  goState('distribution_new')
  const second = post({ note: '5' })
  expect(await first).toBeUndefined()
  // Has to come before `second` is awaited, which settles once the message is closed.
  await reads(isStored)
  expect(await second).toBeUndefined()
  expect(stored).toEqual(['5'])
  goBack()
  // The message has ended the doubt, so the same words are a new note.
  expect(await post({ note: '5' })).toBeTruthy()
})

test('entries on the screen itself are its form, until it is left', async () => {
  const { stored, post, spoil } = await openNotes()
  // While the screen is kept, `formOf` takes the visit as the form if no popup is open. Thus the
  // second '5' is a second try, answered by the search.
  const letGo = keepScreen()
  spoil('lost')
  await post({ note: '5' })
  expect(await post({ note: '5' })).toBeTruthy()
  spoil('lost')
  await post({ note: '6' })
  // The visit is no longer drawn, which counts as closing the form: the search for '6' starts, and
  // the user is told.
  goState('distribution_new')
  letGo()
  await reads(isStored)
  expect(stored).toEqual(['5', '6'])
})

test('a post about several subjects leaves out those that an earlier one has settled', async () => {
  const { tenant, spoil } = await openNotes()
  // Keeps duplicates, so an id that is sent twice shows up in the comparisons.
  const withdrawn: string[] = []
  tenant.answer('Distribution_Action', ({ body }) => {
    withdrawn.push(...body.ids)
    return {}
  })
  // `find` belongs to the post that was lost, and looks for the ids of that post. For ['1', '2']
  // after a lost ['1'], `settled` is ['1'] and the body holds ['2'].
  const withdraw = (ids: string[]) =>
    write(DOD.Distribution_Action, ({ settled }) => ({ ids: ids.filter(id => !settled.includes(id)) }), {
      once: { subject: ids, sent: null, find: async () => (ids.every(id => withdrawn.includes(id)) ? {} : null) },
    })
  const question = dialogService.popup({ title: 'Còn mở' })
  spoil('lost')
  await withdraw(['1'])
  expect(await withdraw(['1', '2'])).toBeTruthy()
  expect(withdrawn).toEqual(['1', '2'])
  spoil('lost')
  await withdraw(['3', '4'])
  // One earlier post settles both ids, so nothing is left to send and its record is the reply.
  expect(await withdraw(['3', '4'])).toBeTruthy()
  expect(withdrawn).toEqual(['1', '2', '3', '4'])
  question.close()
  forgetPosts()
})

test('whoever goes elsewhere while his step is made does not wait for it there', async () => {
  const { tenant } = await openApp('KPI', { as: 'driver' })
  // The answer does not come at all, so an overlay that waited for it would still be there at the
  // end.
  tenant.answer('Distribution_Action', () => new Promise(() => {}))
  let make = () => {}
  // The executor runs at once, so `make` is the real resolver before the write begins.
  const made = new Promise<void>(resolve => (make = resolve))
  void write(DOD.Distribution_Action, () => made.then(() => ({})))
  goState('notification')
  await vi.waitFor(() => expect(loadingService.isLoading()).toBe(false))
  make()
  await vi.waitFor(() => expect(tenant.calls('Distribution_Action')).toHaveLength(1))
  expect(loadingService.isLoading()).toBe(false)
})

// The number is the count of messages left open. `reads` decides over `refusal`: with both set,
// the user is told nothing.
test.each<[string, WriteOptions, number]>([
  ['reads the refusal about which its caller would have asked him', { refusal: 'caller' }, 1],
  ['does not read what a mere check has answered', { reads: true }, 0],
  ['does not read it where its caller would have told him either', { refusal: 'caller', reads: true }, 0],
])('whoever has left before the answer %s', async (_, how, messages) => {
  const { tenant } = await openApp('KPI', { as: 'driver' })
  tenant.answer('Distribution_Action', () => ({ Error: 'Thiếu số KM' }))
  const post = write(DOD.Distribution_Action, {}, how)
  goState('notification')
  expect(await post).toBeUndefined()
  // The loading overlay is a layer too, and is no message.
  expect(layers.filter(({ kind }) => kind !== 'overlay')).toHaveLength(messages)
})

test('a refusal that only has a code, for which its caller knows the way on, is not taken for accepted', async () => {
  const { tenant } = await openApp('KPI', { as: 'driver' })
  // There is no `Error` text, so the code alone has to keep `accepted` from running, although the
  // reply is handed back.
  tenant.answer('Distribution_Action', () => ({ ErrorCode: 'KMStart' }))
  const accepted = vi.fn()
  expect(await write(DOD.Distribution_Action, {}, { codes: ['KMStart'], accepted })).toBeTruthy()
  expect(accepted).not.toHaveBeenCalled()
})
