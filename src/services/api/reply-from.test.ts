/*
 * Checks which failure `replyFrom` rejects with for a status and body, and when a 401 signs the
 * user out. The table passes plain answers; the second test opens the app, as it needs a session
 * and its dialogs.
 */
import { screen } from '@testing-library/dom'
import { expect, test } from 'vitest'
import { openApp } from '../../../tests/open-app'
import { mgr } from '../session/sign-in-client'
import { replyFrom } from './reply-from'

/**
 * A web server's page in place of a reply: its text must not reach the user.
 */
const page = '<html><h1>nginx</h1></html>'
const lost = { ErrorMessage: 'Mất kết nối Internet !!!', Reload: true }

test.each<[status: number, body: unknown, failure: object]>([
  [0, undefined, lost],
  [404, page, lost],
  [429, page, lost],
  [429, undefined, lost],
  [502, page, lost],
  [503, null, lost],
  [404, { ErrorMessage: 'Chuyến không còn' }, { ErrorMessage: 'Chuyến không còn' }],
  [500, { ErrorString: 'Hết chỗ' }, { ErrorString: 'Hết chỗ', message: 'Hết chỗ' }],
  [500, { ErrorMessage: { Line: 3 } }, { message: '{"Line":3}' }],
  [413, page, { message: 'Unexpected error' }],
  [400, 'Sai dữ liệu', { message: 'Sai dữ liệu' }],
])('%i with %o', async (status, body, failure) => {
  const error = await replyFrom(Promise.resolve({ status, body }), 'session').catch((error: object) => error)
  // Compares just the listed fields, so `Reload` needs the check below. That one goes by identity:
  // rows must use `lost` itself, not an equal object.
  expect(error).toMatchObject(failure)
  expect('Reload' in (error as object)).toBe(failure === lost)
})

test('only a 401 of the tenant’s own server ends the session', async () => {
  await openApp('KPI', { as: 'driver' })
  const refusal = () => Promise.resolve({ status: 401, body: page })
  await expect(replyFrom(refusal(), 'external')).rejects.toMatchObject({ message: 'Unexpected error' })
  expect([screen.queryByRole('dialog'), mgr.checkUser()]).toEqual([null, true])
  // Runs after the external case, because it ends the session which that case expects to find
  // intact.
  void replyFrom(refusal(), 'session').catch(() => {})
  ;(await screen.findByRole('button', { name: 'OK' })).click()
  await screen.findByRole('button', { name: 'ĐĂNG NHẬP' })
})
