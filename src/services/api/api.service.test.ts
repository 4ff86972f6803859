/*
 * Runs requests through the opened app against a test server and checks both what the caller gets
 * and what the user sees. A test signs in with `openApp`, may set the reply to one operation with
 * `tenant.answer`, then looks at the promise and at the dialogs on the page. A rejection with
 * `alreadyTold` tells the caller that nothing is left to show. The session is shared by the app's
 * modules, so the order of sign-in, request and sign-out within a test decides to whom an answer
 * belongs.
 */
import { screen } from '@testing-library/dom'
import { expect, test, vi } from 'vitest'
import { openApp } from '../../../tests/open-app'
import { Refusal } from '../../../server/tenant'
import { apiService } from './api.service'
import { dialogService, alreadyTold } from '../dialogs/dialog.service'
import { url } from '@/app/endpoints'
import { goState } from '../navigation'
import { session } from '../session/session'
import { endSession } from '../session/session-end'
import { mgr } from '../session/sign-in-client'
import { write } from './write'

// The set drops duplicates, so its size falls below the number of names as soon as two names share
// a path. Adding an endpoint changes both numbers.
test('the endpoint table follows its rule but for the eight exceptions', () => {
  const paths = Object.entries(url.DOD)
  expect([paths.length, new Set(Object.values(url.DOD)).size]).toEqual([383, 383])
  expect(paths.filter(([name, path]) => path !== `api/Mobile/${name}`)).toHaveLength(8)
  expect(url.DOD.Container_Action).toBe('api/Mobile/Container_Action_Change')
})

test('a request carries the session and the body of the moment it was made in', async () => {
  const { tenant } = await openApp('KPI', { as: 'driver' })
  session.rights = ['ActEdit', 'ActDel']
  const data = { ID: 1 }
  // Not awaited: the body must change and the session must end while the request is still under
  // way.
  const asked = apiService.call({ url: url.DOD.App_GetCurrentTime, data })
  data.ID = 2
  await mgr.signoutRedirect()
  await expect(asked).rejects.toBe(alreadyTold)
  // The caller gets no answer after the sign-out, yet the request has reached the server, with ID
  // 1 although the object now holds 2.
  const { body, headers } = tenant.tenants[0].log.findLast(({ operation }) => operation === 'App_GetCurrentTime')!
  expect(body).toEqual({ ID: 1 })
  expect(Object.fromEntries(headers)).toMatchObject({
    'accept-language': 'vi-VN',
    listactioncode: 'ActEdit,ActDel',
    d: expect.stringContaining('/dev/tenants/mekong'),
  })
})

// The outcome is matched as a part of the error, so a record stands for the fields that `Failure`
// copies from the body. Only the outdated app is told to the user by the call itself; the other
// two leave that to the caller.
test.each([
  ['201 is no answer', 201, { a: 1 }, { a: 1 }],
  ['the body of a failure', 500, { ErrorMessage: 'x' }, { ErrorMessage: 'x' }],
  ['an outdated app', 400, { ErrorMessage: 'AppExpire' }, alreadyTold],
])('a call rejects with %s', async (_, status, body, outcome) => {
  const { tenant } = await openApp('KPI', { as: 'driver' })
  tenant.answer('App_GetCurrentTime', () => {
    throw new Refusal(status, body)
  })
  await expect(apiService.call({ url: url.DOD.App_GetCurrentTime })).rejects.toMatchObject(outcome)
  expect(screen.queryAllByText(/Phiên bản sử dụng đã hết hạn/)).toHaveLength(outcome === alreadyTold ? 1 : 0)
})

test('a page that a public Wi-Fi or a firewall answers for the server is no success', async () => {
  const { tenant } = await openApp('KPI', { as: 'driver' })
  // Each page comes with status 200, so the status can't give it away. The last one starts with a
  // line break: blanks before the markup must not hide it.
  for (const page of ['<!DOCTYPE html><title>Wi-Fi</title>', '<script>location = "/blocked"</script>', '\n<?xml ?>']) {
    tenant.answer('App_GetCurrentTime', () => new Response(page))
    await expect(apiService.call({ url: url.DOD.App_GetCurrentTime })).rejects.toMatchObject({ Reload: true })
  }
})

// The reason is shown as JSON, which is why a plain text appears in quotes and a record with its
// braces.
test.each([
  ['Hết hàng', 'Lỗi: "Hết hàng"'],
  [{ Line: 3 }, 'Lỗi: {"Line":3}'],
  ['', 'Lỗi: "Không xác định"'],
])('the reason %o reads %s', async (ErrorMessage, shown) => {
  await openApp('KPI', { as: 'driver' })
  void dialogService.alertErr({ ErrorMessage })
  await screen.findByText(shown)
})

test('a failed load says nothing to whoever has left its screen, a failed write does', async () => {
  const { tenant, user } = await openApp('KPI', { as: 'driver' })
  tenant.answer('App_GetCurrentTime', () => {
    throw new Refusal(500, { ErrorMessage: 'x' })
  })
  // Both requests fail in the same way and both start before the screen changes. They differ only
  // in that `write` reports its own failure, while the load's error goes through `alertErr` here.
  const load = apiService.call({ url: url.DOD.App_GetCurrentTime })
  const written = write(url.DOD.App_GetCurrentTime, {})
  goState('notification')
  await load.catch(error => dialogService.alertErr(error))
  expect(await written).toBeUndefined()
  // Finding by role fails if two buttons match. One OK, and no dialog after it, therefore proves
  // that only the write has spoken.
  await user.click(await screen.findByRole('button', { name: 'OK' }))
  expect(screen.queryByRole('dialog')).toBeNull()
})

test('an expired session is told once and ends once, and a late answer spares the next one', async () => {
  const { tenant, user } = await openApp('KPI', { as: 'driver' })
  // The server forgets its sessions while the app still holds one, so the three requests below are
  // refused together.
  tenant.sessions.clear()
  const answers = await Promise.allSettled([1, 2, 3].map(() => apiService.call({ url: url.DOD.App_GetCurrentTime })))
  expect(answers.map(answer => answer.status === 'rejected' && answer.reason)).toEqual([
    alreadyTold,
    alreadyTold,
    alreadyTold,
  ])
  await user.click(await screen.findByRole('button', { name: 'OK' }))
  await screen.findByRole('button', { name: 'ĐĂNG NHẬP' })
  expect(screen.queryByRole('dialog')).toBeNull()

  await mgr.auth4.login('driver', 'demo')
  let refuse: (refusal: Refusal) => void
  // Holds the answer back until the test refuses it. `refuse` is set only when the request
  // arrives, so it must not be called earlier.
  tenant.answer('App_GetCurrentTime', () => new Promise((_, reject) => (refuse = reject)))
  const slow = apiService.call({ url: url.DOD.App_GetCurrentTime })
  await mgr.auth4.login('container', 'demo')
  // The 401 concerns the driver's session, but the container driver is signed in by now. It must
  // neither open a dialog nor sign him out.
  refuse!(new Refusal(401, {}))
  await expect(slow).rejects.toBe(alreadyTold)
  expect(screen.queryByRole('dialog')).toBeNull()
  expect(mgr.checkUser()).toBe(true)
})

test('a sign-out leaves nothing of the user to the next one', async () => {
  const { tenant } = await openApp('KPI', { as: 'driver' })
  // Fills state of several kinds: trip numbers, a list choice and the running trip. A new field
  // that belongs to the user should be added here and to the checks below.
  apiService.setIDDITOMaster(7)
  apiService.setIDCOTOMaster(8)
  apiService.setListVendor([1], [{ ID: 1 }])
  Object.assign(session.trip, { running: true, gpscodemobile: 'G1' })
  await endSession('menu')
  expect(apiService.getIDDITOMaster()).toBeUndefined()
  expect(tenant.calls('App_ClearAuthorization')).toHaveLength(1)

  await mgr.auth4.login('container', 'demo')
  const { loginService } = await import('../session/login.service')
  loginService.setInfo(await apiService.call({ url: url.DOD.App_GetAuthorization }))
  // Read after the next user's rights have been set, so a value left over from the driver would
  // show up here.
  expect([apiService.getIDCOTOMaster(), apiService.getListVendor(), session.rights]).toEqual([
    undefined,
    { listVendorID: [], listVendor: [] },
    [],
  ])
  expect(apiService.getRunning()).toBe(false)
  expect(loginService.userInfo).toMatchObject({
    UserName: 'container',
    isMobileDriverContainer: true,
    isMobileDriverTruck: false,
  })
})

test('a refused write shows why as cleaned markup, and an accepted one says so', async () => {
  const { tenant, user } = await openApp('KPI', { as: 'driver' })
  // The request itself succeeds; the `Error` field alone makes it a refusal. The bold tag survives
  // the cleaning, the `onerror` handler doesn't.
  tenant.answer('App_ReadNotify', () => ({ Error: '<b>Không được</b><img src=x onerror="window.hacked = true">' }))
  expect(await write(url.DOD.App_ReadNotify, {}, { done: 'Thao tác thành công !!!' })).toBeUndefined()
  expect((await screen.findByText('Không được')).tagName).toBe('B')
  expect([document.querySelector('[onerror]'), screen.queryByText('Thao tác thành công !!!')]).toEqual([null, null])
  await user.click(screen.getByRole('button', { name: 'OK' }))

  // An answer without a body becomes an empty object, so that a caller can tell success from the
  // `undefined` of a failure.
  tenant.answer('App_ReadNotify', () => undefined)
  expect(await write(url.DOD.App_ReadNotify, {}, { done: 'Thao tác thành công !!!' })).toEqual({})
  await screen.findByText('Thao tác thành công !!!')

  // Stands last because no later request in this test could reach the server.
  vi.stubGlobal('fetch', () => Promise.reject(new TypeError('offline')))
  expect(await write(url.DOD.App_ReadNotify, {})).toBeUndefined()
  await screen.findByText('Lỗi: "Mất kết nối Internet !!!"')
})
