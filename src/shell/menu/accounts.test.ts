/*
 * Drives the account and site popups through the mounted app and a test server, from the tap in
 * the menu to the session and the remembered sign-in that result. Each test of the screens begins
 * with signInAs, which signs in one or more names and hands back helpers to press, open and fill
 * in. Session events gather in one shared array, which a test empties just before the step whose
 * events it wants to see. Where an answer has to come late or fail, the global fetch is replaced.
 * The last test calls baseUserName directly.
 */
import { screen, waitFor } from '@testing-library/dom'
import { beforeEach, expect, test, vi } from 'vitest'
import { nextTick } from 'vue'
import { apiService } from '@/services/api/api.service'
import { cookiesService } from '@/services/storage/cookies.service'
import { loginService, type RememberAccount } from '@/services/session/login.service'
import { getParams, goState } from '@/services/navigation'
import { keepToken } from '../messages/push-token'
import { session } from '@/services/session/session'
import { onSession } from '@/services/session/session-events'
import { mgr } from '@/services/session/sign-in-client'
import { openVault } from '@/services/storage/vault'
import { refreshState } from '@/services/unsent'
import { mount, startServer } from '../../../tests/open-app'
import { baseUserName } from './accounts'

const home = () => screen.findByText('Lệnh mới', { selector: 'header h1' })
/**
 * The popups write this before the sign-in is tried, so after a refusal it holds the refused name.
 */
const remembered = () => cookiesService.get<RememberAccount>('loginComponent', 'rememberAccount')
/** Home tells the start once more, when it has read the rights again. */
const events: string[] = []
onSession('started', () => events.push('started'))
onSession('ended', () => events.push('ended'))
// Emptied in place, since the two listeners above keep pushing into this very array for the whole
// run.
beforeEach(() => void (events.length = 0))

/** Signs in through the screen, as the list of remembered accounts asks for. */
async function signInAs(...names: string[]) {
  const tenant = startServer()
  tenant.answer('Distribution_MasterList', () => [])
  await openVault()
  const user = mount()
  // With several names, each sign-in follows on the one before: the last name ends up in force,
  // and the earlier ones stay remembered.
  for (const name of names) {
    events.length = 0
    cookiesService.put('loginComponent', 'rememberAccount', { UserName: name, Password: 'demo', Domain: '' })
    goState('login', { isAutoLogin: true })
    // Only the first two events are compared, because home may already have added its second
    // 'started'.
    await waitFor(() => expect(events.slice(0, 2)).toEqual(['ended', 'started']))
    await home()
  }
  const press = async (name: string) => user.click(await screen.findByRole('button', { name }))
  async function openMenu(entry: string) {
    await press('Menu')
    await press(entry)
  }
  /** Fills in the popup for another account. */
  async function enter(name: string) {
    await user.type(screen.getByPlaceholderText('Tài khoản'), name)
    await user.type(screen.getByPlaceholderText('Mật khẩu'), 'demo')
    await press('Đăng nhập')
  }
  // Ends with the tap on the sign-in button, not with its outcome, so each caller waits for what
  // it expects: a session, a refusal or a held request.
  async function add(name: string) {
    await openMenu('Đổi tài khoản')
    await press('Thêm tài khoản')
    await enter(name)
  }
  return { tenant, user, press, openMenu, enter, add }
}

test('a remembered account is taken up without signing in, also where two share a user id', async () => {
  const { tenant, user, press, openMenu } = await signInAs('central', 'driver')
  // Both users have the id 101, so a switch that looked the account up by user id could take the
  // wrong one.
  expect(loginService.accounts().map(({ UserID }) => UserID)).toEqual([101, 101])
  await openMenu('Đổi tài khoản')
  await user.click(await screen.findByText('Tôn Thất Thành'))
  events.length = 0
  // The session starts without it.
  tenant.answer('App_GetAuthorization', () => new Promise(() => {}))
  await press('Cập nhật')
  await waitFor(() => expect(loginService.userInfo.UserName).toBe('central'))
  await waitFor(() => expect(events.slice(0, 2)).toEqual(['ended', 'started']))
  expect(mgr.getTenantID()).toBe('meridox')
  // The server never answers for the rights here, so these can only be the ones remembered with
  // the account.
  expect(session.rights).toContain('ActEdit')
  expect(remembered()?.UserName).toBe('central')
  // Said in the name of the account that was left.
  const [mekong] = tenant.tenants
  // The request is in the log of the server that was left, which proves that it went out before
  // the switch put the other account in force.
  expect(mekong.log.findLast(({ operation }) => operation === 'App_ConnectFCM')?.body).toEqual({ fcm: 'IdleAccount' })
})

test('forgetting the account in use leads on to the next one, forgetting the last to the sign-in', async () => {
  const { press, openMenu } = await signInAs('consent', 'driver')
  async function forget(name: string) {
    await openMenu('Đổi tài khoản')
    await press(`Xóa ${name}`)
    await screen.findByText('Đây là tài khoản đang sử dụng, bạn có chắc chắn muốn xóa?')
    // Emptied once the question is on the screen, so that only events caused by the consent are
    // counted.
    events.length = 0
    await press('Đồng ý')
  }
  await forget('Nguyễn Văn Tâm')
  await waitFor(() => expect(events.slice(0, 2)).toEqual(['ended', 'started']))
  expect(loginService.accounts().map(({ UserName }) => UserName)).toEqual(['consent'])
  await home()
  await forget('Cao Hữu Nghĩa')
  await screen.findByRole('button', { name: 'ĐĂNG NHẬP' })
  // With no account left to take its place, forgetting ends the session, and the signed-in user
  // goes with it.
  expect([loginService.accounts(), mgr.getUser()]).toEqual([[], undefined])
})

test('a refused account leaves the way back to the one before, whose messages reach this phone again', async () => {
  keepToken('phone')
  const { tenant, press, openMenu, enter } = await signInAs('driver')
  await openMenu('Đổi tài khoản')
  await press('Thêm tài khoản')
  // Tapped with empty fields: the popup refuses and stays open, so the name can still be entered
  // below.
  await press('Đăng nhập')
  await screen.findByText('Cần nhập tài khoản!')
  await press('OK')
  // The blanks around the name must be gone in what is remembered, as the check after the refusal
  // shows.
  await enter(' nobody ')
  await screen.findByText('Tài khoản hoặc mật khẩu không đúng.')
  expect(remembered()?.UserName).toBe('nobody')
  await press('Quay lại')
  await home()
  // The order counts: adding an account first detaches the phone from the driver, and going back
  // must then register its token again. The other way round, the driver would get no more
  // messages.
  await waitFor(() =>
    expect(tenant.calls('App_ConnectFCM').slice(-2)).toEqual([{ fcm: 'IdleAccount' }, { fcm: 'phone' }]),
  )
  expect(remembered()?.UserName).toBe('driver')
})

/** Keeps the answers to one address back until they are wanted. */
function hold(path: string) {
  const server = globalThis.fetch
  let answer = () => {}
  const held = new Promise<void>(resolve => (answer = resolve))
  const asked = vi.fn()
  vi.stubGlobal('fetch', async (address: string, init: RequestInit) => {
    if (address.endsWith(path)) {
      // Recorded before the wait, so a test can tell that the request is under way while its
      // answer is still held.
      asked(init.headers)
      await held
    }
    return server(address, init)
  })
  return { asked, answer }
}

test('a new session comes into force with its user, and nothing of the one before goes along', async () => {
  const { add } = await signInAs('driver')
  const before = mgr.getUser()
  // Something that belongs to the driver's session, to show below that it does not pass to the
  // next user.
  apiService.setRunning({ gpscodemobile: 'M51C688', regNo: '51C-688.91' })
  const { asked, answer } = hold('App_GetAuthorization')
  await add('central')
  await waitFor(() =>
    expect(asked).toHaveBeenCalledWith(
      expect.objectContaining({ d: expect.stringContaining('meridox'), ListActionCode: '' }),
    ),
  )
  // The request already carries the new tenant, but until the rights arrive everything else must
  // still be the driver's.
  expect([mgr.getUser(), loginService.userInfo.UserName, apiService.getRunning()]).toEqual([before, 'driver', true])
  answer()
  // Compared by identity: the new session brings a user object of its own.
  await waitFor(() => expect(mgr.getUser()).not.toBe(before))
  expect([mgr.getTenantID(), loginService.userInfo.UserName, apiService.getRunning()]).toEqual([
    'meridox',
    'central',
    false,
  ])
  await home()
})

test.each(['/connect/token', 'App_GetAuthorization'])(
  'whoever goes back before %s is answered stays in the session before',
  async path => {
    const { add } = await signInAs('driver')
    const before = mgr.getUser()
    const { asked, answer } = hold(path)
    await add('container')
    await waitFor(() => expect(asked).toHaveBeenCalled())
    history.back()
    await home()
    answer()
    // Nothing should happen after the late answer, so there is no event to wait for. The pause
    // gives a wrong takeover time to show.
    await new Promise(resolve => setTimeout(resolve, 50))
    expect(mgr.getUser()).toBe(before)
    await home()
  },
)

test('news for the user who is still signed in leaves the form for another account as it is', async () => {
  const { user, add } = await signInAs('driver')
  await add('nobody')
  await screen.findByText('Tài khoản hoặc mật khẩu không đúng.')
  const field = screen.getByPlaceholderText<HTMLInputElement>(/Mật khẩu/)
  await user.type(field, 'x')
  await refreshState()
  await nextTick()
  // A form built anew would have taken this element out of the page and lost the 'x'.
  expect([field.isConnected, field.value]).toEqual([true, 'x'])
})

test('an account is added by signing in', async () => {
  const { add } = await signInAs('driver')
  await add('container')
  // The order is part of the check: the added account stands before the one that was there.
  await waitFor(() => expect(loginService.accounts().map(({ UserName }) => UserName)).toEqual(['container', 'driver']))
})

test('"back" from a password that must be changed first leads to the form, which waits for the user', async () => {
  const { add } = await signInAs('driver')
  await add('newcomer')
  await screen.findByText('Đổi mật khẩu', { selector: 'header h1' })
  history.back()
  await screen.findByRole('button', { name: 'ĐĂNG NHẬP' })
  // Had isAutoLogin stayed, the form would sign in again by itself instead of waiting.
  expect(getParams()).toEqual({})
})

test('another site is signed in to under its own name; one that does not answer changes nothing', async () => {
  const { user, press, openMenu } = await signInAs('driver')
  async function change(site: string) {
    await openMenu('Đổi site')
    await user.click(await screen.findByText(site))
    await press('Cập nhật')
  }
  await change('Kho Miền Trung')
  await waitFor(() =>
    expect(remembered()).toMatchObject({
      UserName: 'Kho Miền Trung driver',
      Domain: expect.stringContaining('meridox'),
    }),
  )
  await home()

  // From here on, sites with '.invalid' in their address act as if offline, while the others still
  // reach the test server.
  const server = globalThis.fetch
  vi.stubGlobal('fetch', (address: string, init: RequestInit) =>
    String(address).includes('.invalid') ? Promise.reject(new TypeError('offline')) : server(address, init),
  )
  await change('Kho Bắc')
  await screen.findByText('Lỗi gọi lấy Authorization!')
  await press('OK')
  // The session stays at the former site although the new name is already remembered, because the
  // popup stores the name before it signs in.
  expect(mgr.getTenantID()).toBe('meridox')
  expect(remembered()).toMatchObject({ UserName: 'Kho Bắc driver', BaseUserName: 'driver' })
  history.back()
  await change('Kho Nam')
  // Neither of the former sites' names may be left between the new site and 'driver'.
  await waitFor(() => expect(remembered()?.UserName).toBe('Kho Nam driver'))
})

test('the name of the user is what follows the name of the site', () => {
  // 'Kho Nam' has 7 characters, so the cut at 8 takes the blank along. 'Kho van tam' does not
  // begin with 'Kho Nam ' and loses only its first word. A single word is kept, or nothing would
  // be left.
  expect(baseUserName('Kho Nam tam', 'Kho Nam')).toBe('tam')
  expect(baseUserName('Kho van tam', 'Kho Nam')).toBe('van tam')
  expect(baseUserName('tam', 'Kho Nam')).toBe('tam')
})
