/*
 * Checks what becomes of work under way when a session ends: popups, unsent input and late answers
 * wait for the same user, and another user sees none of them. Several tests start from a driver
 * whose note met an expired session and who now faces the login screen; the others end the session
 * themselves. After the next sign-in they compare the screen on top, the alerts shown and the
 * calls that the tenant received.
 */
import { screen, waitFor } from '@testing-library/dom'
import type { UserEvent } from '@testing-library/user-event'
import { expect, test, vi } from 'vitest'
import { askText } from '@/flows/ask'
import { ifOffered } from '@/trips/if-offered'
import { answersHeard } from '../../tests/delivery'
import { openApp } from '../../tests/open-app'
import { apiService } from './api/api.service'
import { write } from './api/write'
import { layers } from './dialogs/layers'
import { goState, top } from './navigation'
import { emptySession, session } from './session/session'
import { endSession } from './session/session-end'
import { mgr } from './session/sign-in-client'
import { keepScreen, pause } from './unsent'

async function signInAs(user: UserEvent, name: string) {
  // Waiting for the first field is enough, as the others are on the same form. Both are cleared
  // because typing adds to text already there.
  const account = await screen.findByPlaceholderText('Tài khoản')
  await user.clear(account)
  await user.type(account, name)
  await user.clear(screen.getByPlaceholderText('Mật khẩu'))
  await user.type(screen.getByPlaceholderText('Mật khẩu'), 'demo')
  await user.click(screen.getByRole('button', { name: 'ĐĂNG NHẬP' }))
}

/** A note is being written when the session runs out. */
async function expireUnderNote() {
  const { tenant, user } = await openApp('notification', { as: 'driver' })
  goState('notification', {}, { role: { rights: ['ViewAll'] } })
  const saved: unknown[] = []
  // Not awaited, because the promise settles only when the note has been saved, which happens
  // after the next sign-in. Until then `saved` stays empty.
  void askText({ title: 'Ghi chú', save: note => write(apiService.url.DOD.App_SaveLoginHistory, { note }) }).then(
    note => saved.push(note),
  )
  await user.type(await screen.findByRole('textbox'), 'Giao cửa sau')
  // Refuses one call only, so that sending the same note again after the sign-in succeeds.
  tenant.answer('App_SaveLoginHistory', { fault: 401, times: 1 })
  await user.click(screen.getByText('Đồng ý'))
  await screen.findByText(/Phiên đăng nhập đã hết hạn/)
  await user.click(screen.getByRole('button', { name: 'OK' }))
  await screen.findByRole('button', { name: 'ĐĂNG NHẬP' })
  // The popup must be gone from the login screen: parkWork takes it out of `layers` and holds it
  // until takeUpWork puts it back.
  expect(screen.queryByText('Ghi chú')).toBeNull()
  const signIn = (name: string) => signInAs(user, name)
  return { tenant, user, signIn, saved }
}

test('what was typed when the session ran out is there after the same user’s sign-in, and can be sent', async () => {
  const { tenant, user, signIn, saved } = await expireUnderNote()
  await signIn('driver')
  await waitFor(() => expect(screen.getByRole<HTMLInputElement>('textbox').value).toBe('Giao cửa sau'))
  expect(top.value?.state).toBe('notification')
  await user.click(screen.getByText('Đồng ý'))
  await waitFor(() => expect(saved).toEqual(['Giao cửa sau']))
  expect(tenant.calls('App_SaveLoginHistory')).toContainEqual({ note: 'Giao cửa sau' })
})

test('an iPhone, which allows a hundred steps in half a minute, brings the work back after a long day too', async () => {
  const { user } = await openApp('notification', { as: 'driver' })
  // Goes 120 steps, more than the hundred allowed below. The last, with i = 119, is odd and so
  // ends on 'notification', the screen expected after the sign-in.
  for (let i = 0; i < 120; i++) goState(i % 2 ? 'notification' : 'KPI')
  // No popup is open here, so parkWork would return without keeping anything unless holdsUnsent()
  // answers true.
  keepScreen()
  await endSession('expired')
  let steps = 0
  // Replaced only now, so that the count starts with the sign-in. Bringing back the 120 steps one
  // by one would throw at the 101st.
  vi.spyOn(history, 'pushState').mockImplementation(() => {
    if (++steps > 100) throw new DOMException('Attempt to use history.pushState() too often', 'SecurityError')
  })
  await signInAs(user, 'driver')
  await waitFor(() => expect(top.value?.state).toBe('notification'))
})

test('what waited goes on with the rights of its role, also after a new password', async () => {
  const { signIn } = await expireUnderNote()
  // Clears the session before the sign-in, so the rights checked at the end can't simply be left
  // over. The tenant is handed on because parked work is matched by tenant and email together.
  emptySession(session.tenant)
  await signIn('driver')
  await waitFor(() => expect(screen.getByRole<HTMLInputElement>('textbox').value).toBe('Giao cửa sau'))
  expect(session.rights).toEqual(['ViewAll'])
})

test('what a screen sends again is still its second try if the session ran out in between', async () => {
  const { tenant, user } = await openApp('notification', { as: 'driver' })
  keepScreen()
  // Stands for the look-up that tells whether an earlier try arrived. It answers an object, which
  // counts as found.
  const find = vi.fn(async () => ({}))
  const save = () =>
    write(apiService.url.DOD.Distribution_Action, { note: '5' }, { once: { subject: 'note', sent: '5', find } })
  tenant.answer('Distribution_Action', () => ({}))
  tenant.answer('writes', { fault: 'lost', times: 1 })
  await save()
  await endSession('expired')
  await signInAs(user, 'driver')
  await waitFor(() => expect(top.value?.state).toBe('notification'))
  // The first save has no earlier try to look for, and the sign-in alone must not start a look-up
  // either.
  expect(find).not.toHaveBeenCalled()
  // The second save has to remember, across the two sessions, that the first one got no answer.
  // Two saves then leave a single call at the tenant.
  expect(await save()).toBeTruthy()
  expect(tenant.calls('Distribution_Action')).toHaveLength(1)
})

test('another user finds nothing of it', async () => {
  const { signIn } = await expireUnderNote()
  await signIn('dispatcher')
  // Waits until the login screen has gone, since the note is missing there for every user and the
  // check would prove nothing.
  await waitFor(() => expect(top.value?.state).not.toBe('login'))
  expect(screen.queryByText('Ghi chú')).toBeNull()
})

test.each([
  ['driver', ['Thiếu số KM', 'Nhập số KM'], 'distribution_new'],
  ['dispatcher', [], 'main'],
])('an answer after the sign-out waits for its user: %s reads %j', async (name, messages, home) => {
  const { tenant, user } = await openApp('notification', { as: 'driver' })
  const { DOD } = apiService.url
  const answers: (() => void)[] = []
  // Makes a handler whose answer stays open until the test calls the matching entry of `answers`.
  // That lets the answers arrive after the sign-out.
  const held = (answer: object) => () => new Promise(resolve => answers.push(() => resolve(answer)))
  tenant.answer('Distribution_Action', held({ Error: 'Thiếu số KM' }))
  tenant.answer('Container_Action', held({ Error: 'Nhập số KM' }))
  tenant.answer('App_GetCurrentTime', held({}))
  tenant.answer('App_UploadFile', held({ FilePath: 'https://files.example/img.jpg' }))
  // The photo would be given to its record by whoever is signed in.
  const goOn = vi.fn()
  void apiService.file({ url: DOD.App_UploadFile, file: new Blob(['a photo']) }).then(goOn)
  void write(DOD.Distribution_Action, {}, { refusal: 'question' })
  void write(DOD.Container_Action, {}, { refusal: 'caller' })
  // A step that has not gone out yet goes out for nobody.
  void write(
    DOD.KPI_Action,
    ifOffered(() => apiService.call({ url: DOD.App_GetCurrentTime })),
  )
  // The four are the photo, the two writes and the time. KPI_Action is not among them, because it
  // still waits for the time.
  await waitFor(() => expect(answers).toHaveLength(4))
  await endSession('menu')
  for (const answer of answers) answer()
  const told = () =>
    layers.filter(({ kind }) => kind === 'alert').map(({ body }) => (body as { markup: string }).markup)
  // Gives a message shown too early the time to appear. A waitFor on the empty list would pass at
  // once.
  await pause(50)
  expect(told()).toEqual([])
  await signInAs(user, name)
  // Home leads a driver on to his list.
  await waitFor(() => expect(top.value?.state).toBe(home))
  await answersHeard()
  expect(told()).toEqual(messages)
  expect(goOn).toHaveBeenCalledTimes(name === 'driver' ? 1 : 0)
  // Holds for the driver too: his messages and his photo come back to him, but a step not yet sent
  // is dropped.
  expect(tenant.calls('KPI_Action')).toEqual([])
})

test('a step of a user who has no address to be known by does not stay under way for ever', async () => {
  const { tenant } = await openApp('KPI', { as: 'driver' })
  // Does nothing until the tenant's handler runs and puts the real resolver here, so the test
  // waits for the call before it answers.
  let answer = () => {}
  tenant.answer('Distribution_Action', () => new Promise<void>(resolve => (answer = resolve)))
  mgr.getUser()!.Email = ''
  const step = write(apiService.url.DOD.Distribution_Action, {})
  await waitFor(() => expect(tenant.calls('Distribution_Action')).toHaveLength(1))
  await endSession('menu')
  answer()
  // If the step stayed pending, this line would never finish and the test would run into its time
  // limit.
  expect(await step).toBeUndefined()
})

test('a screen that was only loading when the session ran out is built anew', async () => {
  const { tenant, user } = await openApp('KPI', {
    as: 'driver',
    // Never answers, so the screen is still loading when the session runs out.
    prepare: (_, server) => server.answer('KPI_Action', () => new Promise(() => {})),
  })
  await waitFor(() => expect(document.querySelector('.overlay')).toBeTruthy())
  const before = top.value
  tenant.answer('App_GetCurrentTime', { fault: 401, times: 1 })
  // This call meets the 401 that ends the session. Its rejection is swallowed, since an unhandled
  // one would fail the run.
  void apiService.call({ url: apiService.url.DOD.App_GetCurrentTime }).catch(() => {})
  await user.click(await screen.findByRole('button', { name: 'OK' }))
  tenant.answer('KPI_Action', () => ({ TotalAccept: 1234 }))
  await signInAs(user, 'driver')
  await waitFor(() => expect(top.value?.state).toBe('KPI'))
  // The state has the same name as before, so only comparing the objects shows that the screen was
  // built anew.
  expect(top.value).not.toBe(before)
  await screen.findByText('1,234')
})
