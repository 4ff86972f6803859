/*
 * Plays a user at work in the opened app and checks what interrupts him and what he keeps. Typing,
 * popups and changes of screen go through the real interface, while the tenant server's answers
 * are held back where a test needs them late. `holdsUnsent`, `top` and the outcome of each flow
 * then show whether entries, the visit and the waiting code fared as they should.
 */
import { screen, waitFor, within } from '@testing-library/dom'
import { expect, test } from 'vitest'
import { askText } from '@/flows/ask'
import { openApp } from '../../tests/open-app'
import { apiService } from './api/api.service'
import { write } from './api/write'
import { dialogService, forgetUnloaded } from './dialogs/dialog.service'
import { goState, top } from './navigation'
import { holdsUnsent } from './unsent'

test('a screen holds what was typed into it until it is taken away; a search holds nothing', async () => {
  const { user } = await openApp('change_password', { as: 'driver' })
  const field = await screen.findByPlaceholderText('Nhập mật khẩu mới')
  await user.type(field, 'x')
  expect(holdsUnsent()).toBe(true)
  await user.clear(field)
  // The screen's report is evaluated at each call, so emptying the field is enough to release it.
  expect(holdsUnsent()).toBe(false)

  goState('distribution_status')
  await user.type(await screen.findByPlaceholderText('Nhập tên điểm nhận, điểm giao'), 'thanh')
  expect(holdsUnsent()).toBe(false)
})

test('a load that fails while the user is at work takes nothing from him', async () => {
  const { user } = await openApp('change_password', { as: 'driver' })
  const visit = top.value
  const field = await screen.findByPlaceholderText('Nhập mật khẩu mới')
  const fail = async () => {
    void dialogService.alertErr({ ErrorMessage: 'x' })
    await user.click(await screen.findByRole('button', { name: 'OK' }))
    // `hidden` lets the search find the button even while a dialog keeps it from the accessibility
    // tree.
    return screen.findByRole('button', { name: 'Thử lại', hidden: true })
  }
  await user.type(field, 'x')
  await fail()
  await user.clear(field)
  forgetUnloaded()

  void askText({ title: 'Ghi chú' })
  const note = within(await screen.findByRole('dialog')).getByRole('textbox')
  await user.type(note, 'Giao cửa sau')
  const again = await fail()
  expect(note).toHaveProperty('value', 'Giao cửa sau')
  // Compared by identity: the same state under a new visit would not pass.
  expect(top.value).toBe(visit)
  // The retry comes after the popup is closed, when no typed text is left to lose.
  await user.click(screen.getByText('Hủy bỏ'))
  await user.click(again)
  expect(top.value).not.toBe(visit)
})

test('a popup can be closed while its request hangs, and the late answer ends its flow', async () => {
  const { tenant, user } = await openApp('KPI', { as: 'driver' })
  let answer = (_: object) => {}
  tenant.answer('App_SaveLoginHistory', () => new Promise(resolve => (answer = resolve)))
  const flow = askText({ title: 'Ghi chú', save: () => write(apiService.url.DOD.App_SaveLoginHistory, {}) })
  await user.click(await screen.findByText('Đồng ý'))
  // `answer` does nothing until the server has been called and has put the real resolver there, so
  // the test must wait for the call before it answers.
  await waitFor(() => expect(tenant.calls('App_SaveLoginHistory')).toHaveLength(1))
  await user.click(screen.getByText('Hủy bỏ'))
  // Cancelling settles the flow with undefined while the request is still open.
  expect(await flow).toBeUndefined()
  answer({})
  await waitFor(() => expect(document.querySelector('[role=dialog]')).toBeNull())
})

test('whoever goes elsewhere ends the flow of the screen that he left, its questions included', async () => {
  const { tenant } = await openApp('KPI', { as: 'driver' })
  let answer = (_: object) => {}
  const went: unknown[] = []
  tenant.answer('App_SaveLoginHistory', () => new Promise(resolve => (answer = resolve)))
  const posted = write(apiService.url.DOD.App_SaveLoginHistory, {}, { accepted: () => went.push('accepted') }).then(
    reply => went.push(reply),
  )
  await waitFor(() => expect(tenant.calls('App_SaveLoginHistory')).toHaveLength(1))
  goState('change_password')
  answer({})
  await posted
  // The server did accept the change, so `accepted` still runs after the user has left. The
  // undefined reply tells the rest of the flow to stop.
  expect(went).toEqual(['accepted', undefined])

  void askText({ title: 'Ghi chú' }).then(() => went.push('asked'))
  await screen.findByText('Ghi chú')
  goState('KPI')
  await waitFor(() => expect(screen.queryByText('Ghi chú')).toBeNull())
  // Checked after the popup has gone, since leaving must not settle the question's promise, not
  // even with undefined.
  expect(went).not.toContain('asked')
  expect(top.value?.state).toBe('KPI')
})
