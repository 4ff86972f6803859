/*
 * Checks what a dispatcher may decide about receipts, and that no decision or change rests on
 * outdated data. The first test compares the captions from `decisionsOn` directly; the others work
 * through the screens and then read the calls that the test server has recorded. Where two people
 * meet, the test changes the stored receipt after the screen has read it and before the
 * confirmation, and expects a notice and no post. The receipts from `receiptsOf` are changed in
 * place, so the next reading finds the new values.
 */
import { screen, within } from '@testing-library/dom'
import { expect, test } from 'vitest'
import { receiptsOf } from '../../../../server/data/receipts'
import { vehicles } from '../../../../server/data/company'
import { tenants } from '../../../../server/data/tenants'
import { createTenant } from '../../../../server/tenant'
import { openApp } from '../../../../tests/open-app'
import { RECEIPT_STATUS, receiptType } from '@/records/receipts'
import { loginService } from '@/services/session/login.service'
import { goState, top } from '@/services/navigation'
import { decisionsOn, type ReceiptView } from './decisions'

const { NEW, APPROVED_REQUEST, APPROVED, UNAPPROVED_REQUEST, COMPLETE, RETURN } = RECEIPT_STATUS
const { repair, returnable, registry, plain } = receiptType

// The second and third rows differ in nothing but the type: a repair that cannot be returned loses
// 'Yêu cầu sửa'. New fuel has the approval of the request as its main button, where the other new
// receipts have the final approval.
test.each<[string, ReceiptView, number, number, string]>([
  ['new', 1, NEW, registry, 'Duyệt yêu cầu, DUYỆT, Yêu cầu sửa, Từ chối, Xóa'],
  ['a repair that can be returned', 2, NEW, returnable, 'Duyệt yêu cầu, DUYỆT, Yêu cầu sửa, Từ chối, Xóa'],
  ['one that cannot', 2, NEW, repair, 'Duyệt yêu cầu, DUYỆT, Từ chối, Xóa'],
  ['approved request', 1, APPROVED_REQUEST, registry, 'DUYỆT, Yêu cầu sửa, Từ chối, Xóa'],
  ['new fuel', 3, NEW, plain, 'DUYỆT YÊU CẦU, Duyệt, Yêu cầu sửa, Từ chối, Xóa'],
  ['fuel that may be filled', 3, APPROVED_REQUEST, plain, 'Duyệt, Yêu cầu sửa, Từ chối, Xóa'],
  ['approved', 3, APPROVED, plain, 'Hủy duyệt'],
  ['refused request', 1, UNAPPROVED_REQUEST, registry, 'DUYỆT YÊU CẦU, Yêu cầu sửa, Xóa'],
  ['returned', 2, RETURN, returnable, 'DUYỆT YÊU CẦU, Từ chối, Xóa'],
  ['filled', 3, COMPLETE, plain, 'Duyệt yêu cầu, DUYỆT, Xóa'],
  ['a status of another day', 1, 1, registry, ''],
])('what may be decided: %s', async (_, view, ReceiptStatusID, ReceiptTypeID, offered) => {
  // No button of this screen is used. It is opened for the signed-in dispatcher, whose rights are
  // withdrawn further down.
  await openApp('KPI', { as: 'dispatcher' })
  const receipt = { ReceiptID: 1, ReceiptCode: 'SC-1', ReceiptStatusID, ReceiptTypeID }
  // Capitals mark the main decision, so one string checks the choice, the order and the emphasis.
  // `reload` and `now` can stay empty because no decision is carried out.
  const captions = (removes: boolean) =>
    decisionsOn(receipt, { view, removes, reload() {}, now: async () => undefined })
      .map(({ caption, main }) => (main ? caption.toUpperCase() : caption))
      .join(', ')
  expect(captions(true)).toBe(offered)
  // Fuel is removed from its card, which is all that it has.
  expect(captions(false)).toBe(view === 3 ? offered : offered.replace(', Xóa', ''))
  // The three rights cover repairs, registrations and fuel. All are withdrawn together, so the
  // check below suits a row of any view.
  Object.assign(loginService.userInfo, {
    isViewRepairReceiptActApproved: false,
    isViewRegisAndInsurReceiptActApproved: false,
    isViewFuelSupplyActApproved: false,
  })
  // The comma or the end after the word lets 'DUYỆT YÊU CẦU' pass: approving a request does not
  // depend on these rights.
  expect(captions(true)).not.toMatch(/DUYỆT(,|$)/)
})

interface Asked {
  PageIndex: number
  Filter: object
}

test('a manager narrows the list, opens a receipt, and finds the list as he left it', async () => {
  const { tenant, user } = await openApp('manager_repair_request_list_data', {
    as: 'dispatcher',
    params: { viewType: 2 },
  })
  // Reads the latest request at each call. The expectations poll it, since a click may be over
  // before the list is asked for.
  const asked = () => (tenant.calls('Mobile_ManagerReceipt_List') as { request: Asked }[]).at(-1)!.request.Filter
  const tap = async (...names: (string | RegExp)[]) => {
    for (const name of names) await user.click((await screen.findAllByRole('button', { name })).at(-1)!)
  }
  // What the first tab asks for before anything is narrowed. Later expectations spread it and
  // replace only what the manager has changed.
  const filter = { ReceiptCode: '', VehicleNo: '', DriverName: '', ReceiptStatusIds: [1] as number[] }
  await screen.findAllByRole('button', { name: /^Mở phiếu/ })
  expect((tenant.calls('Mobile_ManagerReceipt_List') as { request: Asked }[])[0].request).toMatchObject({
    PageIndex: 1,
    PageSize: 10,
    ViewType: 2,
    Filter: filter,
  })

  // Nothing ticked and applied is every status; "Không chọn" leaves it to the tab again.
  await tap(/BỘ LỌC/, 'Trạng thái phiếu (0)', 'Áp dụng')
  await expect.poll(asked).toEqual({ ...filter, ReceiptStatusIds: [] })
  await tap(/BỘ LỌC/, 'Trạng thái phiếu (0)', 'Không chọn')
  await expect.poll(asked).toEqual(filter)

  await user.click(screen.getByRole('tab', { name: 'Đã duyệt' }))
  await expect.poll(asked).toEqual({ ...filter, ReceiptStatusIds: [2, 4] })
  await tap(/BỘ LỌC/, 'Trạng thái phiếu (0)')
  // The filter offers as many statuses as the tab covers: two here, for [2, 4].
  expect(within(await screen.findByRole('dialog')).getAllByRole('option')).toHaveLength(2)
  await tap('Đóng')
  await user.selectOptions(screen.getByLabelText('Tìm theo'), 'Mã phiếu')
  await user.type(screen.getByPlaceholderText('Nhập mã phiếu'), 'SC{Enter}')
  await expect.poll(asked).toEqual({ ...filter, ReceiptCode: 'SC', ReceiptStatusIds: [2, 4] })

  await tap(/^Mở phiếu SC/)
  await screen.findByText(/YÊU CẦU SỬA CHỮA$/)
  expect(top.value).toMatchObject({ state: 'driverFleetRequestRepair', params: { isManager: 'true' } })
  await tap('Quay lại')
  await screen.findAllByRole('button', { name: /^Mở phiếu SC/ })
  // Whether or not the way back loads the list again, the last request must still hold the code
  // and the tab's statuses.
  expect(asked()).toEqual({ ...filter, ReceiptCode: 'SC', ReceiptStatusIds: [2, 4] })
})

test('a refused or lost decision keeps its reason, and is taken once; a removal of fuel leads back to the kinds', async () => {
  const { tenant, user } = await openApp('manager_receipt_request', { as: 'dispatcher' })
  const tap = async (...names: (string | RegExp)[]) => {
    // Takes the first match, so that the decision falls on the first card of the list.
    for (const name of names) await user.click((await screen.findAllByRole('button', { name }))[0])
  }
  await tap('Nhiên liệu', 'Từ chối')
  await user.type(await screen.findByRole('textbox', { name: /^Từ chối yêu cầu phiếu NL-\d+\?/ }), 'Vượt định mức')
  tenant.answer('Mobile_ManagerReceipt_Action', { fault: 'refused', times: 1, text: 'Phiếu đã khóa.' })
  await tap('Xác nhận')
  await screen.findByText('Phiếu đã khóa.')
  await tap('OK')
  expect(screen.getByDisplayValue('Vượt định mức')).toBeTruthy()
  tenant.answer('Mobile_ManagerReceipt_Action', { fault: 'lost', times: 1 })
  // Confirms into the lost answer, closes the notice and confirms again, without typing the reason
  // a second time.
  await tap('Xác nhận', 'OK', 'Xác nhận')
  await screen.findByText('Thao tác thành công!')
  const posts = () => tenant.calls('Mobile_ManagerReceipt_Action') as { request: object }[]
  // He has confirmed three times by now, the refusal included, but a lost answer must not lead to
  // a further post of the same decision.
  expect(posts()).toHaveLength(2)
  expect(posts()[1].request).toMatchObject({ ReceiptTypeID: plain, RejectReason: 'Vượt định mức', Action: 0 })

  await tap('Xóa', 'Xác nhận')
  await expect.poll(() => top.value!.state).toBe('manager_receipt_request')
  // The key itself has to be missing: the reason typed for the refusal must not travel with the
  // removal.
  expect(Object.keys(posts().at(-1)!.request)).not.toContain('RejectReason')
})

test('whoever decides about a receipt, or changes it, is told if it is no longer as he has seen it', async () => {
  const { tenant, user } = await openApp('manager_receipt_request', { as: 'dispatcher' })
  const tap = async (...names: (string | RegExp)[]) => {
    for (const name of names) await user.click((await screen.findAllByRole('button', { name })).at(-1)!)
  }
  const inspection = receiptsOf(tenant.tenants[0]).find(
    ({ kind, state, driver }) => kind === 'TypeOfReceiptRegistry' && state === 'new' && driver.userName === 'driver',
  )!
  goState('driverFleetRequestRegistry', { id: inspection.item.ID, isManager: true })
  await tap('Duyệt yêu cầu')
  // The question is already open with the old amount. Confirming has to compare with the server
  // first, tell him, and put 5,000,000 into the form.
  inspection.item.Amount = 5_000_000
  await tap('Xác nhận')
  await screen.findByText(/vừa được thay đổi/)
  await tap('OK')
  await screen.findByDisplayValue('5,000,000')
  expect(tenant.calls('Mobile_ManagerReceipt_Action')).toEqual([])
  // Now the form shows what is stored, so the same two taps go through and the server's receipt
  // changes its state.
  await tap('Duyệt yêu cầu', 'Xác nhận')
  await expect.poll(() => inspection.state).toBe('requestApproved')
})

test('whoever approves from a list is told of another truck, and that a colleague has refused', async () => {
  const { tenant, user } = await openApp('manager_fuel_request_list_data', {
    as: 'dispatcher',
    params: { viewType: 3 },
  })
  const fuel = receiptsOf(tenant.tenants[0]).find(
    ({ kind, state, driver }) => kind === 'fuel' && state === 'new' && driver.userName === 'driver',
  )!
  /** Confirms the approval after a colleague's change, and answers what he reads then. */
  async function approveAfter(change: () => void) {
    // Every card may have a button of this name, so the search is limited to the card with this
    // receipt's code.
    const card = (await screen.findByText(fuel.item.ReceiptCode!)).closest<HTMLElement>('.card')!
    await user.click(within(card).getByRole('button', { name: 'Duyệt yêu cầu' }))
    // Has to come between the question and its confirmation: earlier, the card might already show
    // the change.
    change()
    await user.click(await screen.findByRole('button', { name: 'Xác nhận' }))
    const told = (await screen.findByText(/vừa được thay đổi/)).textContent
    await user.click(screen.getByRole('button', { name: 'OK' }))
    return told
  }
  const other = vehicles.find(({ id }) => id !== fuel.item.AssetID)!
  // The truck is stored in the receipt and in its fuel details, and both get the new one. The
  // notice has to name its plate.
  expect(await approveAfter(() => (fuel.fuel!.VehicleID = fuel.item.AssetID = other.id))).toContain(other.plate)
  // The card can be approved again because the first attempt ended with the notice and posted
  // nothing.
  expect(await approveAfter(() => (fuel.state = 'requestCancelled'))).toContain('Hủy duyệt yêu cầu')
  expect(tenant.calls('Mobile_ManagerReceipt_Action')).toEqual([])
})

test('an advance is not changed after its approval, though the form was opened before', async () => {
  // The ID is needed to open the app, before its tenant exists. A separate tenant made from the
  // same data supplies it, which works as long as both number their receipts alike.
  const id = receiptsOf(createTenant(tenants[0])).find(
    ({ kind, state, driver }) => kind === 'TypeOfReceiptRegistry' && state === 'new' && driver.userName === 'driver',
  )!.item.ID
  const { tenant, user } = await openApp('driverFleetRequestRegistry', { as: 'driver', params: { id } })
  const filed = receiptsOf(tenant.tenants[0]).find(({ item }) => item.ID === id)!
  const advance = await screen.findByPlaceholderText('Nhập số tiền ứng')
  const confirm = async () => user.click(await screen.findByRole('button', { name: 'XÁC NHẬN' }))
  await user.clear(advance)
  await user.type(advance, '9000000')
  // The office has changed something else: that stays, and he reads it first.
  filed.item.Note = 'Hẹn thứ Hai'
  await confirm()
  await screen.findByText(/vừa được thay đổi/)
  await user.click(screen.getByRole('button', { name: 'OK' }))
  await screen.findByDisplayValue('Hẹn thứ Hai')
  // The office's note has come into the form, while the amount being typed stays at 9,000,000.
  expect(advance).toHaveProperty('value', '9,000,000')
  filed.state = 'requestApproved'
  await confirm()
  await screen.findByText('XEM YÊU CẦU ĐĂNG KIỂM')
  // After the approval the form turns into a view. Nothing was posted, and the stored advance is
  // still 560,000.
  expect([tenant.calls('Mobile_Driver_FleetRequest_Action'), filed.item.Amount]).toEqual([[], 560_000])
})

test('a manager reads which receipts he chooses, whatever the server calls the field for it', async () => {
  await openApp('manager_receipt_request', {
    as: 'dispatcher',
    // All three kinds get the same name, so the captions expected below can only come from the
    // number in `ViewType`.
    prepare: (_, server) =>
      server.answer('Mobile_ManagerReceipt_TypeOfReceipt_Get', () =>
        [1, 2, 3].map(ViewType => ({ ViewType, ViewTypeName: 'Loại' })),
      ),
  })
  for (const name of ['Phiếu đăng kiểm & bảo hiểm', 'Phiếu sửa chữa', 'Phiếu nhiên liệu'])
    await screen.findByRole('button', { name })
})
