/*
 * Drives the change-password screen in the mounted app against a test server, through forced,
 * refused, lost and late changes. `fill` types the three passwords and presses the button; where
 * the entries pass the form's own checks, the test then confirms with 'Đồng ý', which sends the
 * request. The outcome is read from the texts on the screen, the calls the server has recorded and
 * what is stored of the account. One test calls `passwordRules` directly, without a screen.
 */
import { screen, waitFor } from '@testing-library/dom'
import { expect, test } from 'vitest'
import { askText } from '@/flows/ask'
import { goState, top } from '@/services/navigation'
import { mgr } from '@/services/session/sign-in-client'
import { cookiesService } from '@/services/storage/cookies.service'
import { openVault } from '@/services/storage/vault'
import { general } from '../../../server/operations/general/general'
import { Refusal } from '../../../server/tenant'
import { mount, openApp, startServer } from '../../../tests/open-app'
import { passwordRules } from './password-rules'

type User = ReturnType<typeof mount>

/**
 * The repetition equals the new password unless a test wants a mismatch. Fields are cleared first,
 * so the function can be used again on a filled form.
 */
async function fill(user: User, current: string, fresh: string, again = fresh) {
  for (const [place, value] of [
    ['Nhập mật khẩu hiện tại', current],
    ['Nhập mật khẩu mới', fresh],
    ['Nhập lại mật khẩu mới', again],
  ]) {
    const field = await screen.findByPlaceholderText(place)
    await user.clear(field)
    // An empty value stays cleared, which is how a missing entry is tested.
    if (value) await user.type(field, value)
  }
  await user.click(screen.getByRole('button', { name: 'ĐỔI MẬT KHẨU' }))
}

test('a newcomer sets a new password under the rules of the tenant, and signs in with it', async () => {
  const tenant = startServer()
  // The tenant's rules may come before the user's record.
  tenant.answer('App_GetAuthorization', async request => {
    // Holds the rights back until a rule is on the screen. If the form waited for the rights
    // before showing the rules, this would time out.
    await screen.findByText('Có chữ số')
    return general.App_GetAuthorization!(request)
  })
  await openVault()
  goState('login')
  const user = mount()
  await user.type(await screen.findByPlaceholderText('Tài khoản'), 'newcomer')
  await user.type(screen.getByPlaceholderText('Mật khẩu'), 'demo')
  await user.click(screen.getByRole('button', { name: 'ĐĂNG NHẬP' }))

  // Without a menu, and on an iPhone without a back key.
  await user.click(await screen.findByRole('button', { name: 'Về màn hình đăng nhập' }))
  await user.click(await screen.findByRole('button', { name: 'Đổi mật khẩu' }))

  await fill(user, 'wrong', 'Xe tai 51C')
  await user.click(screen.getByRole('button', { name: 'Đồng ý' }))
  await screen.findByText('Mật khẩu hiện tại không đúng.')
  // 'short1' has a digit but only 6 of the 8 characters, so one rule is marked met and the other
  // missed.
  await fill(user, 'demo', 'short1')
  expect(screen.getByText('Có chữ số').className).toBe('met')
  expect(screen.getByText('Ít nhất 8 ký tự').className).toBe('missed')
  await user.click(screen.getByRole('button', { name: 'Đồng ý' }))
  await screen.findByText('Mật khẩu mới phải có ít nhất 8 ký tự.')
  await fill(user, 'demo', 'Xe tai 51C')
  await user.click(screen.getByRole('button', { name: 'Đồng ý' }))

  await screen.findByRole('button', { name: 'ĐĂNG NHẬP' })
  // The short password was sent too: an unmet rule is shown, but does not hold the request back.
  expect(tenant.calls('App_ChangePassword')).toHaveLength(3)
  expect(mgr.getUser(true)).toBeUndefined()
  await mgr.auth4.login('newcomer', 'Xe tai 51C')
})

test('after a lost answer the user learns that the new password may count already', async () => {
  const { tenant, user } = await openApp('change_password', { as: 'driver' })
  // Only the first answer is lost. The change itself counts, so the second attempt with 'demo' is
  // refused.
  tenant.answer('App_ChangePassword', { fault: 'lost', times: 1 })
  await fill(user, 'demo', 'Xe tai 51C')
  await user.click(screen.getByRole('button', { name: 'Đồng ý' }))
  await screen.findByText(/Mật khẩu có thể đã được đổi/)
  await user.click(screen.getByRole('button', { name: 'ĐỔI MẬT KHẨU' }))
  await user.click(screen.getByRole('button', { name: 'Đồng ý' }))
  expect((await screen.findByText(/Mật khẩu hiện tại không đúng/)).textContent).toContain('bằng mật khẩu mới')
})

test('after the change the phone remembers the user, but not the old password; a structured reason can be read', async () => {
  const { tenant, user } = await openApp('change_password', { as: 'driver' })
  const remembered = { UserName: 'driver', Password: 'demo', Domain: 'https://mekong.example' }
  cookiesService.put('loginComponent', 'rememberAccount', remembered)
  tenant.answer('App_ChangePassword', () => {
    // Removes this very answer, so that the second press meets the regular operation and succeeds.
    tenant.instead.clear()
    throw new Refusal(400, { ErrorMessage: { Length: 8 } })
  })
  await fill(user, 'demo', 'Xe tai 51C')
  await user.click(screen.getByRole('button', { name: 'Đồng ý' }))
  await screen.findByText('{"Length":8}')
  await user.click(screen.getByRole('button', { name: 'ĐỔI MẬT KHẨU' }))
  await user.click(screen.getByRole('button', { name: 'Đồng ý' }))
  await screen.findByText('Đổi mật khẩu thành công. Vui lòng đăng nhập lại.')
  // Name and domain stay for the next sign-in; only the password is emptied.
  expect(cookiesService.get('loginComponent', 'rememberAccount')).toEqual({ ...remembered, Password: '' })
})

test('what is missing is said before anything is asked', async () => {
  const { tenant, user } = await openApp('change_password', { as: 'driver' })
  await screen.findByText('driver@mekong.example')
  // The order of the checks matters where two apply: 'demo', 'demo', 'Demo' repeats the current
  // password and also mismatches, and the first is reported. The last case differs only in its
  // capital, so the comparison is case-sensitive.
  const cases: [fields: [string, string, string], text: string][] = [
    [['', 'Moi-2027', 'Moi-2027'], 'Chưa nhập mật khẩu hiện tại'],
    [['demo', '', ''], 'Chưa nhập mật khẩu mới'],
    [['demo', 'Moi-2027', ''], 'Chưa nhập lại mật khẩu'],
    [['demo', 'demo', 'Demo'], 'Mật khẩu hiện tại và mật khẩu mới không được trùng nhau'],
    [['demo', 'Moi-2027', 'moi-2027'], 'Mật khẩu nhập lại không khớp với mật khẩu mới'],
  ]
  for (const [fields, text] of cases) {
    await fill(user, ...fields)
    await screen.findByText(text)
    await user.click(screen.getByRole('button', { name: 'OK' }))
  }
  expect(tenant.calls('App_ChangePassword')).toEqual([])
})

test('only ASCII letters are letters, and the underscore is no special character', () => {
  // Switches come as numbers or booleans. Digit is 0, uppercase is absent and the length is 0, so
  // two rules remain: lowercase, then special character.
  const rules = passwordRules({
    IsPasswordRequireDigit: 0,
    IsPasswordRequireLowercase: true,
    IsPasswordRequireNonAlphanumeric: 1,
    PasswordRequiredLength: 0,
  })
  const met = (password: string) => rules.map(rule => rule.met(password))
  // The "a" meets the lowercase rule; neither the underscore nor the digit is special. "ă" below
  // gives the reverse.
  expect(met('a_1')).toEqual([true, false])
  expect(met('ă')).toEqual([false, true])
})

test('a new password that is accepted late has the user sign in with it, and what he types meanwhile waits for him', async () => {
  const { tenant, user } = await openApp('change_password', { as: 'driver' })
  let arrive = () => {}
  const late = new Promise<void>(resolve => (arrive = resolve))
  tenant.answer('App_ChangePassword', () => late.then(() => ({})))
  await fill(user, 'demo', 'Xe tai 51C')
  await user.click(screen.getByRole('button', { name: 'Đồng ý' }))
  // The request must be under way before the user leaves, or there would be no late answer.
  await waitFor(() => expect(tenant.calls('App_ChangePassword')).toHaveLength(1))
  goState('KPI')
  void askText({ title: 'Ghi chú' })
  await user.type(await screen.findByRole('textbox'), 'Giao cửa sau')
  arrive()
  await screen.findByText('Đổi mật khẩu thành công. Vui lòng đăng nhập lại.')
  await user.click(screen.getByRole('button', { name: 'OK' }))
  await user.type(await screen.findByPlaceholderText('Tài khoản'), 'driver')
  // The late answer was a bare {} that changed nothing on the server, so 'demo' still signs in.
  await user.type(screen.getByPlaceholderText('Mật khẩu'), 'demo')
  await user.click(screen.getByRole('button', { name: 'ĐĂNG NHẬP' }))
  // The open question comes back after the sign-in with the text typed before it, on the screen
  // where it was asked.
  await waitFor(() => expect(screen.getByRole<HTMLInputElement>('textbox').value).toBe('Giao cửa sau'))
  expect(top.value?.state).toBe('KPI')
})
