/*
 * Plays a driver's chat over a fetch that can be made to fail on either side of the service.
 * open() wraps the fetch and records in posted the bodies that got through, so a test can compare
 * what the user was shown with what really went out. Most tests break one post, tap again, and
 * check that nothing is lost or doubled. Some lay a further stub over the wrapper; it passes on to
 * the one beneath, so faults and recording keep working.
 */
import { screen, waitFor, within } from '@testing-library/dom'
import { expect, test, vi } from 'vitest'
import type { ChatList, ChatMessage } from '@/records/chat'
import { apiService } from '@/services/api/api.service'
import { askChat } from '@/services/chat'
import { goState, reloadState, top } from '@/services/navigation'
import { mgr } from '@/services/session/sign-in-client'
import { openApp } from '../../../../tests/open-app'

/** What becomes of the next post to the chat service: cut before it arrives, or lost after that. */
async function open() {
  const { user } = await openApp('chat_list', { as: 'driver' })
  // Taken after openApp, so that the wrapper passes on to the fetch that is in place once the app
  // runs.
  const usual = fetch
  const posted: unknown[] = []
  let fault: 'cut' | 'lost' | undefined
  vi.stubGlobal('fetch', async (address: string, init: RequestInit) => {
    // Reading passes untouched even while a fault is waiting, so the fault hits the message or
    // conversation itself and not a list that is loaded on the way.
    if (!/chat\/api\/(conversations|apps)/.test(address) || init.method !== 'POST') return usual(address, init)
    const met = fault
    // Cleared before the first await: one fault spoils one post, and the repeat gets through.
    fault = undefined
    // A cut post is thrown before it is recorded, a lost one after it was recorded and served. A
    // TypeError is what fetch itself rejects with when the network fails.
    if (met === 'cut') throw new TypeError('offline')
    posted.push(JSON.parse(String(init.body)))
    const reply = await usual(address, init)
    if (met === 'lost') throw new TypeError('offline')
    return reply
  })
  const tap = async (...names: (string | RegExp)[]) => {
    for (const name of names) await user.click(await screen.findByRole('button', { name }))
  }
  // The fault is set through a function, because returning the variable would hand out a copy of
  // its value.
  return { user, tap, posted, spoil: (next: typeof fault) => (fault = next) }
}

test('a message that did not go stays typed, and one whose answer was lost is not sent twice', async () => {
  const { user, tap, posted, spoil } = await open()
  await tap(/Trần Quốc Bảo/)
  await screen.findByText('Trần Quốc Bảo', { selector: 'h1' })
  await waitFor(() => expect(screen.getAllByRole('listitem')).toHaveLength(23))
  const times = [...document.querySelectorAll('li time')].map(({ textContent }) => textContent)
  // One an hour, the oldest first.
  expect(Number(times[1]!.slice(0, 2))).toBe((Number(times[0]!.slice(0, 2)) + 1) % 24)

  const field = screen.getByRole<HTMLInputElement>('textbox', { name: 'Tin nhắn' })
  await user.type(field, 'Em tới rồi')
  // The first tap is cut and leaves nothing in the chat; the second arrives but its answer is
  // lost. The third tap must therefore find the message there and post nothing, which leaves one
  // entry in posted after three taps.
  for (const fault of ['cut', 'lost'] as const) {
    spoil(fault)
    await tap('Send')
    await screen.findByText(/Mất kết nối/)
    // After either fault the text is still in the field, and the mark of a message on its way is
    // gone.
    expect([field.value, screen.queryByLabelText('Đang gửi')]).toEqual(['Em tới rồi', null])
    await tap('OK')
  }
  await tap('Send')
  await waitFor(() => expect(field.value).toBe(''))
  expect(posted).toEqual([{ text: 'Em tới rồi' }])
  expect(screen.getByText('Em tới rồi').closest('li')!.className).toBe('mine')
})

test.each(['cut', 'lost'] as const)(
  'after a message that was %s the next one goes out, also with the same words',
  async fault => {
    const { user, tap, posted, spoil } = await open()
    await tap(/Trần Quốc Bảo/)
    const field = await screen.findByRole<HTMLInputElement>('textbox', { name: 'Tin nhắn' })
    // Clears the field first, because a failed message stays typed and the new words would be
    // added to it.
    const say = async (text: string) => {
      await user.clear(field)
      await user.type(field, text)
      await tap('Send')
    }
    spoil(fault)
    await say('Ok')
    await screen.findByText(/Mất kết nối/)
    await tap('OK')
    for (const text of ['Em chờ ở cổng 2', 'Ok']) {
      await say(text)
      await waitFor(() => expect(field.value).toBe(''))
    }
    // A lost first message did arrive, so posted has three entries then, and two after a cut. The
    // last message repeats the words of the first and must go out in both cases.
    expect(posted).toEqual([...(fault === 'lost' ? [{ text: 'Ok' }] : []), { text: 'Em chờ ở cổng 2' }, { text: 'Ok' }])
    expect(screen.queryByText(/lần trước/)).toBeNull()
  },
)

test('a chat that does not number its messages gets the same words twice, though the second ones were cut', async () => {
  const { user, tap, posted, spoil } = await open()
  // This is the wrapper from open(), so spoil still works under the new stub.
  const usual = fetch
  vi.stubGlobal('fetch', async (address: string, init: RequestInit) => {
    const reply = await usual(address, init)
    if (!/messages/.test(address)) return reply
    // The same address serves the list and the answer to a post, hence the joined type: with data
    // it is a list whose rows lose their id, without data a single message that loses its own.
    const { data, id: _, ...message } = (await reply.json()) as ChatMessage & ChatList<ChatMessage>
    // The answer to a post may hold more than the list.
    return Response.json(
      data ? { ...message, data: data.map(({ id: _, ...row }) => row) } : { ...message, is_unread: false },
    )
  })
  await tap(/Trần Quốc Bảo/)
  const field = await screen.findByRole<HTMLInputElement>('textbox', { name: 'Tin nhắn' })
  await user.type(field, 'Ok')
  await tap('Send')
  await waitFor(() => expect(field.value).toBe(''))
  await user.type(field, 'Ok')
  spoil('cut')
  // The second message is cut, the dialog closed, and the message sent again. The list already
  // holds one with the same words, which must not be mistaken for it: posted ends with two
  // entries, the cut attempt not among them.
  await tap('Send', 'OK', 'Send')
  await waitFor(() => expect(field.value).toBe(''))
  expect(posted).toEqual([{ text: 'Ok' }, { text: 'Ok' }])
})

test('where the earlier messages did not load, none of them is taken for one that never went out', async () => {
  const { user, tap, posted, spoil } = await open()
  await tap(/Trần Quốc Bảo/)
  // Looks the field up at each call, since the screen is loaded again in the middle of the test.
  const say = async (text: string) => user.type(await screen.findByRole('textbox', { name: 'Tin nhắn' }), text)
  await say('Ok')
  await tap('Send')
  await waitFor(() => expect(posted).toHaveLength(1))
  const usual = fetch
  let isDown = true
  vi.stubGlobal('fetch', async (address: string, init: RequestInit) => {
    // The question mark limits this to addresses that carry a query, so the fault for the post is
    // still set separately with spoil.
    if (isDown && /messages\?/.test(address)) throw new TypeError('offline')
    return usual(address, init)
  })
  reloadState()
  await screen.findByText(/Mất kết nối/)
  await tap('OK')
  await say('Ok')
  spoil('cut')
  await tap('Send')
  await screen.findByText(/Mất kết nối/)
  // The list can be read again from here on. It holds an equal message from before the reload, and
  // as the earlier messages had not loaded, the app cannot tell which of the two it is and says so
  // instead of guessing. One more tap then sends it.
  isDown = false
  await tap('OK', 'Send')
  await screen.findByText(/^Không rõ nội dung gửi lần trước/)
  await tap('OK', 'Send')
  await waitFor(() => expect(posted).toHaveLength(2))
})

test("a colleague's new conversation is not taken for one that never reached the chat", async () => {
  const { user, tap, posted, spoil } = await open()
  const choose = async (name: string) => user.click(await screen.findByRole('checkbox', { name }))
  await tap('New conversation')
  await choose('Nguyễn Thùy Dương')
  spoil('cut')
  await tap('Create')
  await screen.findByText(/Mất kết nối/)
  await tap('OK')
  // All users share one account there.
  await askChat(apiService.url.Weavy.Conversations, { members: [13] })
  // The colleague's conversation is now in the list, new and without messages, just as the user's
  // own would be. The second attempt must still post, so posted holds member 13 and then member
  // 12.
  await tap('Create')
  await waitFor(() => expect(top.value).toMatchObject({ state: 'chat_detail', params: { name: 'Nguyễn Thùy Dương' } }))
  expect(posted).toEqual([{ members: [13] }, { members: [12] }])
})

test('a new conversation opens with those who were chosen', async () => {
  const { user, tap, posted } = await open()
  await tap('New conversation')
  const popup = within(await screen.findByRole('dialog'))
  // "Đ" is a letter of its own.
  await user.type(popup.getByPlaceholderText('Nhập tên'), 'duong')
  // The plain letters typed above find names with accents and capitals, in the middle of a name as
  // well.
  expect(popup.getAllByRole('checkbox').map(box => box.closest('label')!.textContent)).toEqual([
    'Nguyễn Thùy Dương',
    'Kho Bình Dương, ca đêm',
  ])
  await user.click(popup.getByRole('checkbox', { name: 'Nguyễn Thùy Dương' }))
  await tap('Create')
  await waitFor(() => expect(top.value).toMatchObject({ state: 'chat_detail', params: { name: 'Nguyễn Thùy Dương' } }))
  expect(posted).toEqual([{ members: [12] }])
})

test('a token that the chat no longer takes closes the chat, but not over a typed message, and ends no session', async () => {
  const { user, tap } = await open()
  await tap(/Trần Quốc Bảo/)
  const field = await screen.findByRole<HTMLInputElement>('textbox', { name: 'Tin nhắn' })
  await user.type(field, 'Em tới rồi')
  const usual = fetch
  // Refuses whatever goes to the chat and lets the rest of the app reach its server as before.
  vi.stubGlobal('fetch', (address: string, init: RequestInit) =>
    address.includes('/chat/') ? Promise.resolve(new Response('{}', { status: 401 })) : usual(address, init),
  )
  await tap('Send')
  await screen.findByText('Lỗi: "Không xác định"')
  await tap('OK')
  // The chat stays open after the refusal, because leaving it would throw away the typed text.
  expect([top.value?.state, field.value]).toEqual(['chat_detail', 'Em tới rồi'])

  // KPI is opened first so that the chat list has a screen to fall back to when it closes itself.
  goState('KPI')
  goState('chat_list')
  await screen.findByText('Lỗi: "Không xác định"')
  await tap('OK')
  await waitFor(() => expect(top.value?.state).toBe('KPI'))
  // The 401 came from the chat alone, so the user must still be signed in to the app.
  expect([mgr.checkUser(), screen.queryByRole('dialog')]).toEqual([true, null])
})
