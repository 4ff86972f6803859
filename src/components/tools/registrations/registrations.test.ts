/*
 * Lets a dispatcher filter, search and decide the registrations of vehicles and drivers. open()
 * starts the screen and returns helpers that tap, look into the open tab and read the last filter
 * that was sent for either kind. The later tests deal with the moment between a decision and its
 * effect: a refusal, a colleague who was faster, a lost answer, a row that cannot be found. They
 * compare the cards on the page with the actions that reached the server.
 */
import { screen, waitFor, within } from '@testing-library/dom'
import { expect, test } from 'vitest'
import { apiService } from '@/services/api/api.service'
import { loadingService } from '@/services/dialogs/loading.service'
import { mgr } from '@/services/session/sign-in-client'
import { registrations } from '../../../../server/operations/office/registrations'
import { openApp } from '../../../../tests/open-app'

interface Asked {
  filter: { ListStatusID: number[]; ListVendorID: number[]; SearchText: string; DateTo: string }
}

async function open(params: { TabIndex?: number } = {}) {
  const { tenant, user } = await openApp('manage_vehicle_driver', { as: 'dispatcher', params })
  const tap = async (...names: (string | RegExp)[]) => {
    // Many cards carry the same buttons, so the first match is taken: a tap on a decision hits the
    // top card. A name given as a string must match in full, so DUYỆT does not hit DUYỆT TẠM.
    for (const name of names) await user.click((await screen.findAllByRole('button', { name }))[0])
  }
  await screen.findByRole('tabpanel')
  // Looked up at each use, because the panel changes with the tab.
  const panel = () => within(screen.getByRole('tabpanel'))
  // The filter of the latest request, or undefined if that kind was not asked for yet.
  const asked = (kind: 'Vehicle' | 'Driver') =>
    (tenant.calls(`CheckGPS_Manage${kind}_PageLoadingFull`) as Asked[]).at(-1)?.filter
  return { tenant, user, tap, panel, asked }
}

test('what waits is shown first; a filter chosen for vehicles narrows the drivers as well, and stays', async () => {
  const before = Date.now()
  const { user, tap, panel, asked } = await open()
  await panel().findAllByText('CHỜ DUYỆT')
  expect(panel().queryByText(/^(DUYỆT TẠM|ĐÃ DUYỆT)$/, { selector: 'header' })).toBeNull()
  // The period must reach at least to the moment the test began, or the newest registrations would
  // be left out.
  expect(Date.parse(asked('Vehicle')!.DateTo)).toBeGreaterThanOrEqual(before)
  // The vehicles' tab is open, yet the drivers have been asked for as well, with the same status 0
  // for those that wait.
  expect(asked('Driver')).toMatchObject({ ListStatusID: [0], ListVendorID: [], SearchText: '' })

  // The number in brackets counts the chosen statuses: one at first, none after the filter was
  // cleared.
  await tap(/BỘ LỌC/, 'Theo trạng thái (1)', 'Bỏ lọc')
  await waitFor(() => expect(asked('Driver')).toMatchObject({ ListStatusID: [] }))
  await panel().findAllByText('ĐÃ DUYỆT')
  await tap(/BỘ LỌC/, 'Theo trạng thái (0)')
  await user.click(await screen.findByRole('option', { name: 'Duyệt tạm' }))
  await tap('Áp dụng')
  await waitFor(() => expect(asked('Vehicle')).toMatchObject({ ListStatusID: [1] }))
  // The next list begins with the same days.
  expect(apiService.getTimeFilter().startTime).toBeInstanceOf(Date)

  await user.click(screen.getByRole('tab', { name: 'TÀI XẾ' }))
  await user.type(panel().getByPlaceholderText('Nhập tên tài xế'), 'Bé{Enter}')
  await waitFor(() => expect(asked('Driver')).toMatchObject({ ListStatusID: [1], SearchText: 'Bé' }))
  // The statuses are shared between the tabs, but the text typed for drivers must not reach the
  // vehicles.
  expect(asked('Vehicle')).toMatchObject({ SearchText: '' })
})

test('a decision changes its card at once, and the card stays; a refused one changes nothing', async () => {
  const { tenant, tap, panel } = await open({ TabIndex: 1 })
  await panel().findByText('Trần Văn Tư')
  // Finds the card afresh each time, starting from the name, so that the checks see its present
  // state after a decision.
  const card = () => within(panel().getByText('Trần Văn Tư').closest('section')!)
  const captions = () =>
    card()
      .getAllByRole('button')
      .map(({ textContent }) => textContent)
  expect(captions()).toEqual(['Xem hình', 'DUYỆT TẠM', 'DUYỆT'])

  tenant.answer('CheckGPS_ManageDriver_Action', { fault: 'refused', times: 1, text: 'Bằng lái đã hết hạn.' })
  await tap('DUYỆT')
  await screen.findByText('Xác nhận duyệt tài xế [Trần Văn Tư] ?')
  await tap('Đồng ý')
  await screen.findByText('Bằng lái đã hết hạn.')
  await tap('OK')
  // The refused approval leaves the buttons of a waiting registration.
  expect(captions()).toEqual(['Xem hình', 'DUYỆT TẠM', 'DUYỆT'])

  await tap('DUYỆT TẠM', 'Đồng ý')
  // The list was loaded with waiting registrations alone, yet the card stays under its new heading
  // instead of vanishing from under the user's finger.
  await card().findByText('DUYỆT TẠM', { selector: 'header' })
  expect(captions()).toEqual(['Xem hình', 'HỦY DUYỆT', 'DUYỆT'])
  expect(tenant.calls('CheckGPS_ManageDriver_Action').at(-1)).toEqual({
    action: { ActionType: 'approveTemp', ID: 4000 },
  })
  await tap('DUYỆT')
  await screen.findByText('Xác nhận duyệt tài xế [Trần Văn Tư] ?')
  await tap('Đồng ý')
  // Once approved, the registration can merely have its approval withdrawn.
  await waitFor(() => expect(captions()).toEqual(['Xem hình', 'HỦY DUYỆT']))
})

test('what a colleague has decided meanwhile stays, and shows', async () => {
  const { tenant, user, tap, panel } = await open({ TabIndex: 1 })
  const card = within((await panel().findByText('Trần Văn Tư')).closest('section')!)
  await user.click(card.getByRole('button', { name: 'DUYỆT TẠM' }))
  // Runs the server's operation directly and not through the app, so the colleague's decision is
  // missing from the recorded calls. It falls between the user's tap and his answer to the
  // question.
  await registrations.CheckGPS_ManageDriver_Action!({
    tenant: tenant.tenants.find(({ id }) => id === mgr.getTenantID())!,
    body: { action: { ActionType: 'approve', ID: 4000 } },
  } as never)
  await tap('Đồng ý')
  // The s flag lets the dot match line breaks, as the message may run over several lines.
  await screen.findByText(/^Hồ sơ vừa được thay đổi.*Trần Văn Tư · Đã duyệt$/s)
  // The list is loaded again with its filter for waiting registrations, which the approved one no
  // longer passes.
  await waitFor(() => expect(panel().queryByText('Trần Văn Tư')).toBeNull())
  // The user's own decision was held back and did not overwrite the colleague's.
  expect(tenant.calls('CheckGPS_ManageDriver_Action')).toEqual([])
})

test('a decision whose answer was lost is no news to whoever has made it, and goes out once', async () => {
  const { tenant, tap, panel } = await open({ TabIndex: 1 })
  await panel().findByText('Trần Văn Tư')
  tenant.answer('CheckGPS_ManageDriver_Action', { fault: 'lost', times: 1 })
  // He taps again before the list can show what became of it.
  let answer = () => {}
  const held = new Promise<void>(resolve => (answer = resolve))
  // Once an action has been recorded, lists are held until answer() is called. The second round of
  // taps thus meets a card that still looks undecided.
  tenant.answer('CheckGPS_ManageDriver_PageLoadingFull', async request => {
    if (tenant.calls('CheckGPS_ManageDriver_Action').length) await held
    return registrations.CheckGPS_ManageDriver_PageLoadingFull!(request)
  })
  await tap('DUYỆT', 'Đồng ý', 'OK', 'DUYỆT', 'Đồng ý')
  answer()
  await waitFor(() => expect(panel().queryByText('Trần Văn Tư')).toBeNull())
  // Waits until all work has ended, since a message or a second post could otherwise come after
  // the checks below.
  await waitFor(() => expect(loadingService.isLoading()).toBe(false))
  expect(screen.queryByText(/vừa được thay đổi/)).toBeNull()
  // The first post did its work although its answer was lost, so the second tap must recognise the
  // result and send nothing.
  expect(tenant.calls('CheckGPS_ManageDriver_Action')).toHaveLength(1)
})

test('a registration is looked up by its name, and one that is not found there is decided by the server', async () => {
  const { tenant, tap, panel, asked } = await open({ TabIndex: 1 })
  await panel().findByText('Trần Văn Tư')
  // From here on the lookup before the decision finds nothing, which must not stop the decision
  // from being posted.
  tenant.answer('CheckGPS_ManageDriver_PageLoadingFull', () => [])
  await tap('DUYỆT', 'Đồng ý')
  await waitFor(() => expect(tenant.calls('CheckGPS_ManageDriver_Action')).toHaveLength(1))
  // The lookup goes by name and without a status, so that it would also find a registration whose
  // status has changed meanwhile.
  expect(asked('Driver')).toMatchObject({ SearchText: 'Trần Văn Tư', ListStatusID: [] })
})
