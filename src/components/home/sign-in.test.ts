/*
 * Tests signing in, codes, the forced new password, the home page and how a session survives
 * failures, all through the mounted app and a test server. `openSignIn` starts at the form with
 * nobody signed in; `openApp` starts at a given state as a given account, and its `prepare` can
 * change the server's answers beforehand. A test overrides an operation with `answer` and returns
 * to the regular ones with `instead.clear()`. A lost connection is played by replacing `fetch`, so
 * whoever needs the server again must put the old `fetch` back.
 */
import { screen, waitFor } from '@testing-library/dom'
import { expect, test, vi } from 'vitest'
import { general } from '../../../server/operations/general/general'
import { Refusal } from '../../../server/tenant'
import { platform } from '@/device/platform'
import { cookiesService } from '@/services/storage/cookies.service'
import { goState, top } from '@/services/navigation'
import { emptySession, session } from '@/services/session/session'
import { endSession } from '@/services/session/session-end'
import { onSession } from '@/services/session/session-events'
import { mgr } from '@/services/session/sign-in-client'
import { openVault } from '@/services/storage/vault'
import { mount, openApp, startServer } from '../../../tests/open-app'

/** The delivery driver's first screen. */
const newTrips = () => screen.findByText('Lệnh mới', { selector: 'header h1' })

/**
 * The state is set before mounting, so the form is the first screen to appear.
 */
async function openSignIn() {
  const tenant = startServer()
  await openVault()
  goState('login')
  const user = mount()
  // Types without clearing, so text already in a field would stay in front of the new one.
  async function signIn(name: string, password = 'demo') {
    await user.type(await screen.findByPlaceholderText('Tài khoản'), name)
    await user.type(screen.getByPlaceholderText('Mật khẩu'), password)
    await user.click(screen.getByRole('button', { name: 'ĐĂNG NHẬP' }))
  }
  return { tenant, user, signIn }
}

test('a driver signs in with the only role and finds its first screen', async () => {
  const { tenant, signIn } = await openSignIn()
  // The spaces around the name are trimmed: the account is found, and 'driver' is what gets
  // remembered below.
  await signIn(' driver ')
  await newTrips()
  expect(session.rights).toContain('ActEdit')
  expect(cookiesService.get('loginComponent', 'rememberAccount')).toMatchObject({
    UserName: 'driver',
    Password: 'demo',
  })
  // The sign-in does not wait for its history entry, so the call may arrive after the first
  // screen.
  await waitFor(() =>
    expect(tenant.calls('App_SaveLoginHistory')).toMatchObject([
      { DevicePlatform: 'Mobile', LoginTime: expect.any(Number) },
    ]),
  )
})

test('the form says what is missing or wrong, and keeps what was typed', async () => {
  const { tenant, user, signIn } = await openSignIn()
  const submit = () => user.click(screen.getByRole('button', { name: 'ĐĂNG NHẬP' }))
  await screen.findByPlaceholderText('Tài khoản')
  await submit()
  await screen.findByText('Cần nhập tài khoản')
  await signIn('driver', 'wrong')
  await screen.findByText('Tài khoản hoặc mật khẩu không đúng.')
  expect(screen.getByPlaceholderText('Tài khoản')).toHaveProperty('value', 'driver')

  // An empty answer means that the account has no rights. It differs from a failed request, which
  // gives another text.
  tenant.answer('App_GetAuthorization', () => undefined)
  await user.clear(screen.getByPlaceholderText('Mật khẩu'))
  await user.type(screen.getByPlaceholderText('Mật khẩu'), 'demo{Enter}')
  await screen.findByText('Tài khoản driver không có quyền!')

  // No answer comes from the service, so there is no description to show and the form falls back
  // to its general text.
  vi.stubGlobal('fetch', () => Promise.reject(new TypeError('offline')))
  await submit()
  await screen.findByText('Lỗi gọi login!')
})

test('a remembered password signs in and shows itself to nobody, not even after an edit', async () => {
  const { user } = await openSignIn()
  vi.spyOn(platform, 'native').mockReturnValue(true)
  cookiesService.put('loginComponent', 'rememberAccount', { UserName: 'driver', Password: 'demo', Domain: '' })
  goState('login')
  // The dots are in the placeholder, not in the value, so revealing the field shows an empty text.
  const field = await screen.findByPlaceholderText<HTMLInputElement>(/Mật khẩu •/)
  await user.click(screen.getByRole('checkbox'))
  expect([field.type, field.value]).toEqual(['text', ''])
  await user.type(field, 'x')
  expect(field.value).toBe('x')
  // Once edited, the field no longer stands for the remembered password: emptied again, it counts
  // as missing. Opening the form anew below brings the remembered one back.
  await user.clear(field)
  await user.click(screen.getByRole('button', { name: 'ĐĂNG NHẬP' }))
  await screen.findByText('Cần nhập mật khẩu')

  goState('login')
  await screen.findByPlaceholderText(/Mật khẩu •/)
  await user.click(screen.getByRole('button', { name: 'ĐĂNG NHẬP' }))
  await newTrips()
})

test('a remembered password serves only the name that it belongs to, and stays in the phone meanwhile', async () => {
  const { tenant, user } = await openSignIn()
  vi.spyOn(platform, 'native').mockReturnValue(true)
  const remembered = { UserName: 'driver', Password: 'demo', Domain: '' }
  cookiesService.put('loginComponent', 'rememberAccount', remembered)
  goState('login')
  await screen.findByPlaceholderText(/Mật khẩu •/)
  const name = screen.getByPlaceholderText('Tài khoản')
  // The name is filled in already, so this makes it 'driver2', to which the remembered password
  // does not belong.
  await user.type(name, '2')
  await user.click(screen.getByRole('button', { name: 'ĐĂNG NHẬP' }))
  await screen.findByText('Cần nhập mật khẩu')
  // Nothing was forgotten and no session was opened, so taking the "2" away again is enough to
  // sign in.
  expect([cookiesService.get('loginComponent', 'rememberAccount'), tenant.sessions.size]).toEqual([remembered, 0])
  await user.type(name, '{Backspace}')
  await user.click(screen.getByRole('button', { name: 'ĐĂNG NHẬP' }))
  await newTrips()
})

test('in a browser whoever comes after a sign-out finds the name, but no password', async () => {
  const { user, signIn } = await openSignIn()
  await signIn('driver')
  await newTrips()
  // The sign-in had stored the password; signing out must empty it and keep the name.
  await endSession('menu')
  await user.click(await screen.findByRole('button', { name: 'ĐĂNG NHẬP' }))
  await screen.findByText('Cần nhập mật khẩu')
  expect(screen.getByPlaceholderText('Tài khoản')).toHaveProperty('value', 'driver')
  expect(cookiesService.get('loginComponent', 'rememberAccount')).toMatchObject({ UserName: 'driver', Password: '' })
})

test('whoever signs out in another tab of the browser is signed out in this one', async () => {
  await openApp('KPI', { as: 'driver' })
  mgr.changeRedirectUri(() => void endSession('noRights'))
  const key = Object.keys(localStorage).find(name => name.endsWith('session'))!
  // Browsers send this event only to the other tabs, so it is dispatched by hand. A null
  // `newValue` says that the entry was removed there, while the storage here still holds it.
  dispatchEvent(new StorageEvent('storage', { key, newValue: null }))
  await screen.findByRole('button', { name: 'ĐĂNG NHẬP' })
  expect(mgr.getUser()).toBeUndefined()
  // This tab may have slept meanwhile: what is stored now is the session of whoever has signed in since.
  expect(localStorage).toHaveProperty([key])
})

test('a code is asked for by the chosen channel, again when it was wrong', async () => {
  const { user, signIn } = await openSignIn()
  await signIn('twofactor')
  await user.click(await screen.findByText('Email'))
  await screen.findByText('twofac***@mekong.example')
  const confirm = () => user.click(screen.getByRole('button', { name: 'Xác nhận' }))

  // Without a code the dialog stays open under the message, which is why its field is found at
  // once below. After the wrong code a new dialog opens, and the field has to be awaited.
  await confirm()
  await screen.findByText('Vui lòng nhập mã xác minh trước.')
  await user.click(screen.getByRole('button', { name: 'OK' }))
  await user.type(screen.getByPlaceholderText('Nhập mã xác minh'), '000000')
  await confirm()
  await screen.findByText('Mã xác minh không đúng, vui lòng nhập lại.')
  await user.click(screen.getByRole('button', { name: 'OK' }))
  await user.type(await screen.findByPlaceholderText('Nhập mã xác minh'), '123456')
  await confirm()
  await newTrips()
})

test('a newcomer is led to a new password, and that session opens nothing else', async () => {
  const { signIn } = await openSignIn()
  await signIn('newcomer')
  await screen.findByText('Đổi mật khẩu', { selector: 'header h1' })
  // The temporary session is not returned by a plain `getUser()`, so the rest of the app treats
  // the newcomer as signed out.
  expect(mgr.getUser()).toBeUndefined()
  goState('main')
  await screen.findByRole('button', { name: 'ĐĂNG NHẬP' })
  // The temporary session is still there, however, and the form offers the way back to the new
  // password.
  expect(await screen.findByRole('button', { name: 'Đổi mật khẩu' })).toBeTruthy()
})

test('seven taps on the sign switch to the test service, eight do not', async () => {
  // The fake clock keeps running with real time; otherwise the waiting `find` queries would hang.
  vi.useFakeTimers({ shouldAdvanceTime: true })
  const { user } = await openSignIn()
  const sign = (await screen.findByRole('heading', { name: 'DOD' })).previousElementSibling!
  const tap = async (times: number) => {
    for (let i = 0; i < times; i++) await user.click(sign)
    // The pause ends a row of taps, so that the next call counts from one again.
    await vi.advanceTimersByTimeAsync(5000)
  }
  await tap(8)
  expect(cookiesService.get('appConfigs', 'isAppTest')).toBeNull()
  await tap(7)
  await screen.findByText('Đang kích hoạt môi trường test!')
  expect(mgr.getOptions().authority).toContain('sign-in-test')
  // Switches back, since the choice is stored and would outlast this test.
  await tap(7)
})

test('home offers a tile for each role, and a menu by rights', async () => {
  const { user } = await openApp('main', { as: 'dispatcher' })
  await user.click(await screen.findByRole('button', { name: 'GIÁM SÁT CONTAINER' }))
  await screen.findByText('Giám sát Container')
  await user.click(screen.getByRole('button', { name: 'Menu' }))
  await screen.findByText('Kiểm tra GPS')
  // The dispatcher lacks the right for this entry, though others see it.
  expect(screen.queryByText('KPI')).toBeNull()
})

test('whoever has no role finds his work on the start page', async () => {
  const { user } = await openApp('main', { as: 'warehouse' })
  const entries = await screen.findAllByRole('listitem')
  // Compares the whole list in its order, so an entry too many fails as well.
  expect(entries.map(({ textContent }) => textContent)).toEqual([
    'Thông báo',
    'Danh sách chuyến rỗng',
    'Kiểm tra hàng chuyến',
  ])
  await user.click(screen.getByRole('button', { name: 'Kiểm tra hàng chuyến' }))
  await waitFor(() => expect(top.value?.state).toBe('stock_list_check_master'))
})

test('a user without any function still finds the way out', async () => {
  const { user } = await openApp('main', {
    as: 'guard',
    // The reply is valid and names the account, but its list of functions is null. The menu must
    // cope with that, or the user could not sign out.
    prepare: (_, server) =>
      server.answer('App_GetAuthorization', ({ account: { email } }) => ({ Email: email, ListFunction: null })),
  })
  await screen.findByText(/^Phiên bản hiện tại/)
  await user.click(screen.getByRole('button', { name: 'Menu' }))
  await screen.findByText('Đăng xuất')
})

test('without a connection home keeps the session; a refusal ends it', async () => {
  const { tenant, user } = await openApp('main', {
    as: 'driver',
    // An empty answer is a refusal, not a failure of the line, so the session is gone afterwards.
    prepare: (_, server) => server.answer('App_GetAuthorization', () => undefined),
  })
  await screen.findByText('Lỗi: "Không xác định"')
  expect(mgr.getUser()).toBeUndefined()
  await user.click(screen.getByRole('button', { name: 'OK' }))
  tenant.instead.clear()

  await mgr.auth4.login('driver', 'demo')
  // Kept to restore the connection later; the session from the line above has to outlast the gap.
  const server = globalThis.fetch
  vi.stubGlobal('fetch', () => Promise.reject(new TypeError('offline')))
  goState('main')
  await screen.findByText('Lỗi: "Mất kết nối Internet !!!"')
  vi.stubGlobal('fetch', server)
  await user.click(screen.getByRole('button', { name: 'OK' }))
  await newTrips()
})

test('whoever opens home without a connection gets back to his trip', async () => {
  const { user } = await openApp('main', { as: 'driver' })
  await newTrips()
  vi.stubGlobal('fetch', () => Promise.reject(new TypeError('offline')))
  goState('main')
  await user.click(await screen.findByRole('button', { name: 'OK' }))
  // The tile comes from the rights read before the connection was lost.
  await user.click(await screen.findByRole('button', { name: 'TÀI XẾ PHÂN PHỐI' }))
  await newTrips()
})

test('the rights come into force where the user has gone meanwhile, also after an answer that was lost', async () => {
  let arrive = () => {}
  const late = new Promise<void>(resolve => (arrive = resolve))
  const { tenant, user } = await openApp('main', {
    as: 'driver',
    prepare(_, server) {
      // Home must start without rights from an earlier reading, so that they can only come from
      // the answers below.
      emptySession()
      server.answer('App_GetAuthorization', async () => {
        await late
        // Only the delayed request fails; the next one gets the regular answer.
        server.instead.clear()
        throw new Refusal(503, '<h1>503 Service Unavailable</h1>')
      })
    },
  })
  const started = vi.fn()
  onSession('started', started)
  await user.click(await screen.findByRole('button', { name: 'Menu' }))
  await user.click(await screen.findByText('Đổi mật khẩu'))
  const field = await screen.findByPlaceholderText<HTMLInputElement>('Nhập mật khẩu mới')
  await user.type(field, 'Xe tải')
  // Forgets earlier starts, so that the one counted below is due to the rights that arrive late.
  started.mockClear()
  arrive()
  await waitFor(() => expect(started).toHaveBeenCalledOnce())
  expect([session.userInfo.isMobileDriver, session.rights.includes('ActSign')]).toEqual([true, true])
  // The same input element is still in the page with its text, so the late rights neither moved
  // the user nor rebuilt his form.
  expect([top.value?.state, field.isConnected, field.value]).toEqual(['change_password', true, 'Xe tải'])
  expect(screen.queryByRole('dialog')).toBeNull()
  expect(tenant.calls('App_GetAuthorization')).toHaveLength(3)
})

test('a session starts with the sign-in, and home asks for the rights until they come, wherever the user is', async () => {
  const { tenant, signIn } = await openSignIn()
  let fail = () => {}
  const late = new Promise<void>(resolve => (fail = resolve))
  const asked = () => tenant.calls('App_GetAuthorization').length
  tenant.answer('App_GetAuthorization', async request => {
    // The first request belongs to the sign-in and is answered. The second is home's; it hangs
    // until `fail` and then gets a 503. The third succeeds, which makes three requests and two
    // starts.
    if (asked() === 2) await late.then(() => Promise.reject(new Refusal(503, '')))
    return general.App_GetAuthorization!(request)
  })
  const started = vi.fn()
  onSession('started', started)
  await signIn('everyone')
  await waitFor(() => expect([top.value?.state, asked()]).toEqual(['main', 2]))
  expect(started).toHaveBeenCalledOnce()
  goState('list_ran')
  fail()
  await waitFor(() => expect([asked(), started.mock.calls.length]).toEqual([3, 2]))
  expect(top.value?.state).toBe('list_ran')
})

test('whoever leaves home before it has read the rights again works with those of his role', async () => {
  const { tenant, signIn } = await openSignIn()
  // Only the sign-in's request is answered; home's stays open for good. The rights checked at the
  // end are therefore those from the sign-in.
  tenant.answer('App_GetAuthorization', request =>
    tenant.calls('App_GetAuthorization').length > 1 ? new Promise(() => {}) : general.App_GetAuthorization!(request),
  )
  await signIn('driver')
  await waitFor(() => expect(top.value?.state).toBe('main'))
  goState('list_ran')
  expect(session.rights).toContain('ActEdit')
})

test('a server that restarts signs nobody out, and the page of its gateway is not shown', async () => {
  const restart = () => {
    throw new Refusal(502, '<h1>502 Bad Gateway</h1>')
  }
  const { tenant, user } = await openApp('main', {
    as: 'driver',
    prepare: (_, server) => server.answer('App_GetAuthorization', restart),
  })
  await screen.findByText('Lỗi: "Mất kết nối Internet !!!"')
  // A 502 is taken for a lost connection, not for a refusal, so the session stays.
  expect(mgr.getUser()).toBeDefined()
  tenant.instead.clear()
  await user.click(screen.getByRole('button', { name: 'OK' }))
  await newTrips()

  // The same failure once more, this time during the sign-in itself.
  await endSession('menu')
  tenant.answer('App_GetAuthorization', restart)
  await user.type(await screen.findByPlaceholderText('Mật khẩu'), 'demo')
  await user.type(screen.getByPlaceholderText('Tài khoản'), 'driver')
  await user.click(screen.getByRole('button', { name: 'ĐĂNG NHẬP' }))
  await screen.findByText('Lỗi: "Mất kết nối Internet !!!"')
  expect(document.body.textContent).not.toContain('Gateway')
})

test('whoever thinks better of the code is not asked for it when the answer comes late', async () => {
  const { user, signIn } = await openSignIn()
  await signIn('twofactor')
  const email = await screen.findByText('Email')
  const server = globalThis.fetch
  let arrive = () => {}
  const late = new Promise<void>(resolve => (arrive = resolve))
  // Holds requests back until `arrive` and records their promises, so the test can tell when the
  // late answer is in.
  const asked = vi.fn((...request: Parameters<typeof fetch>) => late.then(() => server(...request)))
  vi.stubGlobal('fetch', asked)
  await user.click(email)
  expect(asked).toHaveBeenCalledOnce()
  await user.click(screen.getByRole('button', { name: 'Hủy' }))
  const account = screen.getByPlaceholderText<HTMLInputElement>('Tài khoản')
  await user.clear(account)
  await user.type(account, 'driver')
  arrive()
  await asked.mock.results[0].value
  // Nothing is supposed to happen, so there is no change to wait for; the short delay gives a
  // wrongly opened dialog time to appear.
  await new Promise(resolve => setTimeout(resolve, 50))
  expect([account.value, screen.queryByRole('dialog')]).toEqual(['driver', null])
})
