/*
 * Drives the opened app through its own navigation and through the browser's history, and checks
 * that the visit in sight, the address and the role in force agree. The app changes its visits at
 * once when it opens a screen or goes back, but the browser reports its steps later, so the tests
 * wait for the state or the address before the next move. Several cases depend on popups or menus,
 * which "back" has to close before it leaves a screen.
 */
import { screen, waitFor } from '@testing-library/dom'
import { expect, test } from 'vitest'
import { states } from '@/app/states'
import { openApp } from '../../tests/open-app'
import { dialogService } from './dialogs/dialog.service'
import { loadingService, underOverlay } from './dialogs/loading.service'
import { apiService } from './api/api.service'
import { drawn, getParams, goBack, goInRole, goState, reloadState, top } from './navigation'
import { session } from './session/session'
import { mgr } from './session/sign-in-client'

// Two states with one address would count once and give 148. The number has to be changed along
// with the table.
test('the table holds 149 states with addresses of their own', () => {
  expect(new Set(Object.values(states).map(({ address }) => address)).size).toBe(149)
})

test('a state opens with parameters left out, and reads what was given as text', async () => {
  await openApp('container_master_order_file_list', {
    as: 'driver',
    params: { masterID: 5, viewTitle: 'Đơn 1/2', romoocID: null },
  })
  // The number has become text and null is dropped. In the address each gap is a "~", and the
  // slash in the title is encoded so that it doesn't start a new part.
  expect(getParams()).toEqual({ masterID: '5', viewTitle: 'Đơn 1/2' })
  expect(location.hash).toBe(`#/container-master-order-file-list/5/~/${encodeURIComponent('Đơn 1/2')}/~/~/~/`)
})

test('opening the state in sight starts it afresh; "back" skips it and finds a cached list as it was left', async () => {
  await openApp('list_ran_di', { as: 'driver' })
  const list = top.value
  goState('KPI')
  const before = top.value
  reloadState()
  expect(top.value?.key).not.toBe(before?.key)
  expect(drawn.value).toEqual([list, top.value])
  // The reload replaced its own step, so a single "back" reaches the list, and finds the same
  // visit object, not a new one.
  history.back()
  await waitFor(() => expect(top.value).toBe(list))
})

test('"back" closes what lies on the screen before it leaves it', async () => {
  await openApp('KPI', { as: 'driver' })
  goState('notification')
  const answer = dialogService.confirm({ type: 'delete' })
  await screen.findByText('Bạn muốn xóa dữ liệu ?')
  // The browser has already moved to the earlier step. Once the question is closed, the app adds a
  // step for the present screen again.
  history.back()
  expect(await answer).toBe(false)
  expect(top.value?.state).toBe('notification')
})

test('after a question on the first screen "forward" still leads on', async () => {
  await openApp('KPI', { as: 'driver' })
  const answer = dialogService.confirm({ type: 'delete' })
  ;(await screen.findByText('Hủy')).click()
  expect(await answer).toBe(false)
  goState('notification')
  history.back()
  await waitFor(() => expect(top.value?.state).toBe('KPI'))
  // KPI may still be the guarded first screen here. The step ahead has a higher position, which
  // keeps "forward" from being taken for a "back" that closes a popup.
  history.forward()
  await waitFor(() => expect(top.value?.state).toBe('notification'))
})

test('what opens while the browser still goes back lies on the screen that it goes to, and "back" closes it', async () => {
  await openApp('KPI', { as: 'driver' })
  goState('notification')
  goBack()
  // The app already shows KPI, but the browser has not arrived. The extra step that lets "back"
  // close this popup is written only after the arrival.
  const rating = dialogService.popup({ title: 'Đánh giá' })
  await waitFor(() => expect(location.hash).toBe('#/KPI'))
  history.back()
  await rating.closed
  expect(top.value?.state).toBe('KPI')

  goState('notification')
  goBack()
  // Entered among the visits at once, but written into the history only when the browser has
  // landed on KPI. Hence the wait for the address.
  goState('schedule')
  await waitFor(() => expect(location.hash).toBe('#/schedule'))
  history.back()
  await waitFor(() => expect(top.value?.state).toBe('KPI'))
})

test('of all addresses that a user enters only one opens a screen, and only once he has signed in', async () => {
  await openApp('KPI', { as: 'guard' })
  // Waits for the address as well as the state, because a refused address must be rewritten to
  // that of the screen in sight.
  const enter = async (address: string, shown: string) => {
    location.hash = address
    await waitFor(() =>
      expect([top.value?.state, location.hash]).toEqual([shown, `#${states[top.value!.state].address}`]),
    )
  }
  await enter('/dock-vehicle-gate-out', 'KPI')
  // The address has to match exactly, so the added "?x" is enough to refuse it.
  await enter('/dock-vehicle-manage?x', 'KPI')
  await enter('/dock-vehicle-manage', 'dock-vehicle-manage')
  history.back()
  await waitFor(() => expect(top.value?.state).toBe('KPI'))
  await mgr.signoutRedirect()
  await enter('/dock-vehicle-manage', 'KPI')
})

test('"back" leads into no screen of a session that is over', async () => {
  await openApp('notification', { as: 'driver' })
  goState('KPI')
  await mgr.signoutRedirect()
  history.back()
  await screen.findByRole('button', { name: 'ĐĂNG NHẬP' })
})

test('each screen works in its own role again when it is back in sight; home goes on with the last one', async () => {
  const { tenant } = await openApp('main', { as: 'everyone' })
  // Sends a request and reads the rights from its header, so that what the server receives is
  // checked, not just the session's record.
  const inForce = async () => {
    await apiService.call({ url: apiService.url.DOD.App_GetCurrentTime })
    return [tenant.tenants[0].log.at(-1)!.headers.get('ListActionCode'), session.customer]
  }
  const back = async (state: string) => {
    history.back()
    await waitFor(() => expect(top.value?.state).toBe(state))
  }
  goInRole('dashboard_customer_order')
  const customer = await inForce()
  expect(customer).toEqual([expect.stringContaining('ViewTripAttachment'), true])
  // Changes the rights alone; being a customer is taken over from the present role. The next call
  // does the reverse and keeps these rights.
  goState('manage-package-debit', {}, { role: { rights: ['ViewPackageDebit'] } })
  goState('driverFuel', {}, { role: { customer: false } })
  expect(await inForce()).toEqual(['ViewPackageDebit', false])
  await back('manage-package-debit')
  expect(await inForce()).toEqual(['ViewPackageDebit', true])
  await back('dashboard_customer_order')
  expect(await inForce()).toEqual(customer)
  // The visit was removed on the way back, so its role now comes from the browser's history step.
  history.forward()
  await waitFor(() => expect(top.value?.state).toBe('manage-package-debit'))
  expect(await inForce()).toEqual(['ViewPackageDebit', true])
  await back('dashboard_customer_order')
  await back('main')
  // Home puts no role in force, so that of the customer's screen remains.
  expect(await inForce()).toEqual(customer)
})

test('"back" closes the side menu on the first screen, and does not leave the app', async () => {
  const { user } = await openApp('KPI', { as: 'driver' })
  const before = top.value
  await user.click(await screen.findByRole('button', { name: 'Menu' }))
  await screen.findByRole('navigation', { name: 'Menu' })
  history.back()
  await waitFor(() => expect(screen.queryByRole('navigation', { name: 'Menu' })).toBeNull())
  expect([top.value, location.hash]).toEqual([before, '#/KPI'])
})

test('a menu that opens before the only role is known stays open over its screen, and "back" closes it', async () => {
  const { user } = await openApp('main', {
    as: 'driver',
    // The late reply leaves time to open the menu while home is still in sight.
    prepare: (_, server) => server.answer('App_GetAuthorization', { fault: 'late', seconds: 0.3, times: 1 }),
  })
  await user.click(screen.getByRole('button', { name: 'Menu' }))
  await screen.findByRole('navigation', { name: 'Menu' })
  expect(top.value?.state).toBe('main')
  await waitFor(() => expect(top.value?.state).toBe('distribution_new'))
  // The open menu may hide the screen from assistive technology, and such a heading is found only
  // with this option.
  await screen.findByRole('heading', { name: 'Lệnh mới', hidden: true })
  screen.getByRole('navigation', { name: 'Menu' })
  history.back()
  await waitFor(() => expect(screen.queryByRole('navigation', { name: 'Menu' })).toBeNull())
  expect(top.value?.state).toBe('distribution_new')
})

test('a screen that waits can be left, and does not hold up the next one', async () => {
  await openApp('notification', { as: 'driver' })
  goState('KPI')
  // This work never ends, so only leaving the screen can take the overlay away.
  void underOverlay(new Promise(() => {}))
  history.back()
  await waitFor(() => expect([top.value?.state, loadingService.isLoading()]).toEqual(['notification', false]))
})

// The parameters count as well as the state: isInsideSalaryReceiptTabs, for one, gives
// driverFuelHistory a back button in place of the menu.
test.each([
  ['dock-manage-home', { isFromMainMenu: true }, ['Menu']],
  ['dock-manage-home', {}, ['Quay lại', 'Menu']],
  ['driverFuelHistory', { isInsideSalaryReceiptTabs: true }, ['Quay lại']],
  ['driverFuelHistory', {}, ['Menu']],
  ['distribution_reorder_location', {}, []],
  ['container_detail', {}, ['Quay lại']],
] as const)('%s with %o has %o in its bar', async (state, params, buttons) => {
  await openApp(state, { as: 'everyone', params })
  // The first head is the bar, the next one a list's.
  expect(
    [...document.querySelector('header')!.querySelectorAll('button')].map(button => button.getAttribute('aria-label')),
  ).toEqual(buttons)
})
