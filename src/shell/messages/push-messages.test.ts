/*
 * Feeds messages to `receiveMessage` in an app opened by `openApp`, and checks what the user gets:
 * the popups, the screen in front and the requests that reach the tenant server. The first tests
 * tap a message in the phone's list, where `roadOf` picks the screen; the later ones let it arrive
 * while the app is in front, where a matching rule or the general notice decides. Several set
 * `session.trip.running` first, because it selects the rules that hold during a trip. Popups and
 * many moves follow asynchronously, so most results are awaited.
 */
import { screen, waitFor } from '@testing-library/dom'
import type { UserEvent } from '@testing-library/user-event'
import { beforeEach, expect, test, vi } from 'vitest'
import { signal } from '@/device/signal'
import type { PushMessage } from '@/records/push-message'
import { dialogService } from '@/services/dialogs/dialog.service'
import { closeCover, goState, top } from '@/services/navigation'
import { emptySession, session } from '@/services/session/session'
import { openApp } from '../../../tests/open-app'
import { Refusal } from '../../../server/tenant'
import { menu } from '../menu/menu-state'
import { receiveMessage } from './push-messages'

// Vitest hoists this above the imports, so `push-messages` gets the mock as well. The calls are
// cleared before each test; otherwise an earlier signal would break the check that a tap gives
// none.
vi.mock('@/device/signal', () => ({ signal: vi.fn() }))
beforeEach(() => void vi.mocked(signal).mockClear())

/**
 * The data travels as a JSON string, which `receiveMessage` parses. Title and body appear only in
 * the general notice, and the tags in the body show whether it is rendered as markup.
 */
const receive = (data: PushMessage, wasTapped = false) =>
  receiveMessage({ wasTapped, title: 'Tin mới', body: 'Có <b>tin</b>', data: JSON.stringify(data) })
/**
 * The text of title, body and buttons runs together without spaces, which is why the expected
 * strings look like 'Tin mớiCó tinXem thông báo'.
 */
const popups = () => screen.queryAllByRole('dialog').map(({ textContent }) => textContent)
const place = () => [top.value?.state, top.value?.params]

// Each row goes through `roadOf` with the inbox 'phone'. Type 1 with `TypeID` 3 fits neither trip
// entry and ends at the entry that does nothing, so the user stays on KPI. Type 16 has no entry at
// all and falls back to 'main'. The number 57 comes back from the navigation as the string '57'.
test.each<[string, Partial<PushMessage>, string, object?]>([
  ['driver messages', { MessageTypeID: 0 }, 'driverMessage'],
  ['a new delivery trip', { MessageTypeID: 2, TypeID: 1 }, 'distribution_new'],
  ['a new container trip', { MessageTypeID: 1, TypeID: 2 }, 'container_new'],
  ['a trip of neither kind', { MessageTypeID: 1, TypeID: 3 }, 'KPI'],
  ['a fuel request', { MessageTypeID: 40, MasterID: 57 }, 'driverFuelRequestDetail', { id: '57' }],
  ['fuel without a request', { MessageTypeID: 40, MasterID: 0 }, 'driverFuelHistory'],
  ['the running trip', { MessageTypeID: 5 }, 'distribution_status'],
  ['a service', { MessageTypeID: 14 }, 'fwd_orderServiceDocument'],
  ['anything else', { MessageTypeID: 16 }, 'main'],
])('tapped: %s', async (_, message, state, params = {}) => {
  await openApp('KPI', { as: 'everyone' })
  menu.open = true
  receive(message as PushMessage, true)
  expect(place()).toEqual([state, params])
  // Moving to another screen closes the menu; the row that stays on KPI must leave it open.
  await waitFor(() => expect(menu.open).toBe(state === 'KPI'))
  expect(signal).not.toHaveBeenCalled()
})

// With the session emptied, `userInfo.Email` is missing, so `openMessage` keeps the message
// together with the screen of the tap, here KPI. Going home starts the session again, and the
// 'started' handler then follows the kept message because 'main' is in sight.
test.each([
  [5, 'distribution_status'],
  [0, 'driverMessage'],
])(
  'the tap on a message %i that started the app waits for the rights, and its screen opens with those of the role',
  async (MessageTypeID, state) => {
    const { tenant } = await openApp('KPI', { as: 'driver' })
    // As after a start: somebody is signed in, and nothing is known of the user yet.
    emptySession()
    receive({ MessageTypeID }, true)
    expect(place()[0]).toBe('KPI')
    goState('main')
    await waitFor(() => expect(place()[0]).toBe(state))
    expect(session.rights).toContain('ActSign')
    // One request belongs to the opening of the app, the other to the start after the session was
    // emptied.
    expect(tenant.calls('App_GetAuthorization')).toHaveLength(2)
  },
)

/**
 * Gives the columns names, so that `$name` can fill the test title. Without `after`, the user is
 * expected to remain on KPI.
 */
const row = (name: string, message: Partial<PushMessage>, shown: string[], after?: string) => ({
  name,
  message,
  shown,
  after,
})

// Types 3 and 112 lead to another screen after the OK. Types 5, 6 and 8 first load their details
// from the tenant server by the ids in the message. Type 9 does nothing unless its own screen is
// in sight, and type 16 shows a popup only for an amount above 0.
test.each([
  row(
    'a change of the trip',
    { MessageTypeID: 3, TypeID: 3, Content: 'Dừng <i>tạm</i>' },
    ['Thông báoDừng tạmOK'],
    'distribution_status',
  ),
  row('another way to pay', { MessageTypeID: 5, MasterID: 1, DataID: 11 }, [
    expect.stringMatching(/sang Chuyển khoản và không thể.*DH-00011.*1,250,000 đ.*36\.5 Thùng/),
  ]),
  row('paid online', { MessageTypeID: 6, MasterID: 1, DataID: 12 }, [
    expect.stringContaining('Thanh toán trực tuyến thành công.'),
  ]),
  row('a note', { MessageTypeID: 7, Content: 'Giao <b>sau 14:00</b>' }, ['Giao sau 14:00OK']),
  row('a time at the dock', { MessageTypeID: 8, DataID: 21 }, [
    expect.stringMatching(/Số dock: 04.*Yêu cầu đến kho: \d?\d:\d\d, /),
  ]),
  row('a check list that is not in sight', { MessageTypeID: 9 }, []),
  row('collected money', { MessageTypeID: 16, DataNumber: 1_250_000 }, [
    expect.stringContaining('thu hộ là: 1,250,000 đồng.Vui lòng'),
  ]),
  row('no collected money', { MessageTypeID: 16, DataNumber: 0 }, []),
  row(
    'a changed stop',
    { MessageTypeID: 112, ID: 3, Content: 'Thay đổi' },
    ['Thay đổiOK'],
    'distribution_meridox_showStatusLocation',
  ),
])('in front while a trip runs: $name', async ({ message, shown, after }) => {
  const { user } = await openApp('KPI', { as: 'driver' })
  // Without a running trip, types 3 and 5 to 8 would match no rule and become general notices.
  session.trip.running = true
  receive(message as PushMessage)
  await waitFor(() => expect(popups()).toEqual(shown))
  // The signal and the new-notification flag come before the rule's own conditions, so they are
  // expected even in the rows that show no popup.
  expect(signal).toHaveBeenCalled()
  expect(session.newNotification).toBe(true)
  if (shown.length) await user.click(screen.getByRole('button', { name: 'OK' }))
  expect(place()[0]).toBe(after ?? 'KPI')
})

test('the answer to a request takes the other notices away and leads back from the request', async () => {
  const { user } = await openApp('KPI', { as: 'driver' })
  goState('distribution_meridox_sendRequest')
  receive({ MessageTypeID: 111, Content: 'Đã duyệt' })
  receive({ MessageTypeID: 16, DataNumber: 5 })
  // Type 111 closes the notices before it, but type 16 closes none, so both stay open. The first
  // OK belongs to the answer: it closes the remaining notices and goes back from the request
  // screen to KPI.
  await waitFor(() => expect(popups()).toHaveLength(2))
  await user.click(screen.getAllByRole('button', { name: 'OK' })[0])
  await waitFor(() => expect([popups(), place()[0]]).toEqual([[], 'KPI']))

  // Only an "OK" leads on.
  session.trip.running = true
  receive({ MessageTypeID: 3, TypeID: 1, Content: 'Đổi điểm giao' })
  // Closing the cover does not run the button's `onTap`, so the move to 'distribution_status' that
  // an OK would bring for `TypeID` 1 does not happen.
  closeCover()
  await waitFor(() => expect(popups()).toEqual([]))
  expect(place()[0]).toBe('KPI')
})

test('without a running trip the trip messages are general ones, one at a time', async () => {
  const { tenant, user } = await openApp('KPI', { as: 'driver' })
  await waitFor(() => expect(document.body.textContent).toMatch(/lệnh mới:\d/))
  receive({ MessageTypeID: 5 })
  receive({ MessageTypeID: 7, Content: 'x' })
  // Types 5 and 7 both end in `showGeneral`, which drops the second while the first is open. There
  // is no 'Xem sau', because an absent `IsMustRead` is not the same as false.
  await waitFor(() => expect(popups()).toEqual(['Tin mớiCó tinXem thông báo']))
  await user.click(screen.getByRole('button', { name: 'Xem thông báo' }))
  await waitFor(() => expect(place()[0]).toBe('notification'))
  // `App_ReadNotify` is left out, since only a message with `IsMustRead` true and `IsRead` false
  // has to be marked.
  expect([tenant.calls('App_ReadNotify'), tenant.calls('Mobile_Driver_Read')]).toEqual([[], [{}]])

  // Closed by a notice that takes its place, it does not hold back the next.
  receive({ MessageTypeID: 0 })
  // Type 61 closes the general notice. Its `closed` promise then settles without a true result,
  // which resets `isGeneralOpen` but opens no list.
  receive({ MessageTypeID: 61, Content: 'Vào dock' })
  await waitFor(() => expect(popups()).toHaveLength(1))
  // `IsMustRead: false` adds the 'Xem sau' button. A general notice closes no others, so the dock
  // call remains beside it.
  receive({ MessageTypeID: 0, IsMustRead: false })
  await waitFor(() =>
    expect(popups()).toEqual(['Thông báoVào dockXem sauXác nhận', 'Tin mớiCó tinXem sauXem thông báo']),
  )
})

test('a message without data shows its title and text, and leads nowhere', async () => {
  const { user } = await openApp('KPI', { as: 'driver' })
  const message = { title: 'Bảo trì', body: 'Nghỉ từ <b>22:00</b>' }
  receiveMessage({ ...message, wasTapped: false })
  await waitFor(() => expect(popups()).toEqual(['Bảo trìNghỉ từ 22:00OK']))
  await user.click(screen.getByRole('button', { name: 'OK' }))
  // A tapped message without data shows nothing, as the user has already seen its text in the
  // phone's list.
  receiveMessage({ ...message, wasTapped: true })
  await waitFor(() => expect(popups()).toEqual([]))
  expect(place()[0]).toBe('KPI')
})

test('what must be read is marked before the list opens, and a failure opens nothing', async () => {
  const { tenant, user } = await openApp('KPI', { as: 'driver' })
  const unread = { MessageTypeID: 0, MessageID: 504, IsMustRead: true, IsRead: false }
  const read = async () => user.click(await screen.findByRole('button', { name: 'Xem thông báo' }))
  tenant.answer('App_ReadNotify', () => {
    throw new Refusal(500, {})
  })
  receive(unread)
  await read()
  await screen.findByText('Không thể xem được thông báo, vui lòng thử lại.')
  expect(place()[0]).toBe('KPI')
  await user.click(screen.getByRole('button', { name: 'OK' }))

  // Drops the refusing answer set above, so that the second attempt succeeds.
  tenant.instead.clear()
  receive(unread)
  expect(screen.queryByRole('button', { name: 'Xem sau' })).toBeNull()
  await read()
  await waitFor(() => expect(place()[0]).toBe('notification'))
  expect(tenant.calls('App_ReadNotify')).toEqual([{ messageID: 504 }, { messageID: 504 }])
})

test.each([
  ['what he types since', (user: UserEvent, field: HTMLElement) => user.type(field, 'x')],
  ['another screen', async () => goState('KPI')],
])('a message that is marked as read late leads nobody away from %s', async (_, goOn) => {
  const { tenant, user } = await openApp('change_password', { as: 'driver' })
  // `arrive` receives the promise's `resolve`, which lets the test hold back the answer to the
  // read request until the user has gone on.
  let arrive = () => {}
  const late = new Promise<void>(resolve => (arrive = resolve))
  tenant.answer('App_ReadNotify', () => late.then(() => ({})))
  await screen.findByPlaceholderText('Nhập mật khẩu mới')
  receive({ MessageTypeID: 0, MessageID: 504, IsMustRead: true, IsRead: false })
  await user.click(await screen.findByRole('button', { name: 'Xem thông báo' }))
  // The request must be on its way before the user goes on; typing before that would not be noted
  // by the `input` listener.
  await waitFor(() => expect(tenant.calls('App_ReadNotify')).toHaveLength(1))
  // It shows that the tap counts, and keeps him from ticking or photographing anything.
  expect(document.querySelector('.overlay')).not.toBeNull()
  await goOn(user, await screen.findByPlaceholderText('Nhập mật khẩu mới'))
  // Taken after the user has gone on, so it is the visit that the late answer must leave alone.
  // Comparing the object itself would also reveal a fresh visit to the same screen.
  const visit = top.value
  arrive()
  await waitFor(() => expect(document.querySelector('.overlay')).toBeNull())
  expect(top.value).toBe(visit)
})

test('news lies over the work at hand and rebuilds the screen only when nothing is lost', async () => {
  // `shouldAdvanceTime` keeps the fake clock moving, so `findByRole` and `waitFor` still work,
  // while the longer waits are skipped by hand.
  vi.useFakeTimers({ shouldAdvanceTime: true })
  const { user } = await openApp('KPI', { as: 'driver' })
  session.trip.running = true
  const visit = () => top.value!.key
  const first = visit()
  // This popup is no notice, so the closing of older notices leaves it open, and while it is open
  // the screen must not be rebuilt.
  const work = dialogService.popup({ title: 'Lý do', buttons: [{ text: 'Gửi' }] })
  receive({ MessageTypeID: 7, Content: 'Tin' })
  await user.click(await screen.findByRole('button', { name: 'OK' }))
  await vi.advanceTimersByTimeAsync(2000)
  expect([popups(), visit()]).toEqual([['Lý doGửi'], first])
  work.close()
  await vi.advanceTimersByTimeAsync(500)
  // The rebuild that the message asked for was only put off: it follows once the popup is gone,
  // and the new visit has a higher key.
  expect(visit()).toBeGreaterThan(first)

  // Typed on the screen itself: a message that leads elsewhere stays here.
  goState('change_password')
  const second = visit()
  await user.type(await screen.findByPlaceholderText('Nhập mật khẩu mới'), 'x')
  receive({ MessageTypeID: 112, ID: 3, Content: 'Tin' })
  await user.click(await screen.findByRole('button', { name: 'OK' }))
  // `moveOn` finds the typed text through `holdsUnsent`, so the OK does not open the screen of the
  // changed stop.
  expect(visit()).toBe(second)
  receive({ MessageTypeID: 0 })
  const later = await screen.findByRole('button', { name: 'Xem sau' })
  const standsOut = ({ className }: Element) => !className.includes('plain')
  // With unsent entries 'Xem sau' is offered although `IsMustRead` is absent, and it is the main
  // button; the one that leaves the screen is plain.
  expect([later, screen.getByRole('button', { name: 'Xem thông báo' })].map(standsOut)).toEqual([true, false])
})
