/*
 * Checks the incurred repair on two levels: the refusals as plain function calls, and the form
 * through the whole app, opened for a test tenant. The helpers turn taps, picks and amounts into
 * user events, and the tests then compare the texts on the screen with the actions that the tenant
 * has received. Each form test opens its own app, and its steps build on one another, so their
 * order cannot be changed freely.
 */
import { screen } from '@testing-library/dom'
import { expect, test } from 'vitest'
import { receiptsOf } from '../../../../server/data/receipts'
import { tenants } from '../../../../server/data/tenants'
import { createTenant } from '../../../../server/tenant'
import { openApp, type TestTenant } from '../../../../tests/open-app'
import { waiting } from '../../../../tests/photo-store'
import type { IncurredRepair } from '@/records/fleet-requests'
import type { SysSetting } from '@/records/settings'
import { top } from '@/services/navigation'
import { refusalOf, repairFields } from './repair-fields'

// Object URLs become random strings that lead to no image data, and revoking them does nothing.
Object.assign(URL, { createObjectURL: () => `blob:${Math.random()}`, revokeObjectURL: () => {} })

/**
 * The extra properties are spread last and win: demand(3, { IsHide: true }) is both demanded and
 * hidden.
 */
const demand = (ID: number, more = {}) => ({ ID, IsConstraint: true, IsHide: false, ...more })
/**
 * The first setting is an empty string, so repairFields falls back to the second, which holds the
 * list as JSON.
 */
const setup = (...list: object[]): SysSetting => ({
  CustomReceiptRepair_ListMobileSetupFieldsApply: '',
  CustomReceiptRepair_ListMobileSetupFields: JSON.stringify(list),
})
// Each row gives the expected refusal, the settings and, if needed, changes to the state. In the
// second row fields 10 and 3 are both empty, and the message for 3 wins because refusalOf checks
// the content earlier, whatever the order in the settings. Hiding 3 in the next row lets 10
// through.
test.each<[string | undefined, SysSetting, Partial<Parameters<typeof refusalOf>[1]>?]>([
  [undefined, {}],
  ['Vui lòng nhập nội dung sửa chữa', setup(demand(10), demand(3))],
  ['Vui lòng chọn ngày sửa chữa thực tế!', setup(demand(10), demand(3, { IsHide: true }))],
  ['Vui lòng thêm chi phí!', setup(demand(7, { ListSupplierID: [] }))],
  // Costs are for other suppliers.
  [undefined, setup(demand(7, { ListSupplierID: [9] }))],
  ['Vui lòng chụp ảnh cho phiếu sửa chữa phát sinh!', setup(demand(9))],
  ['Vui lòng cập nhật hình ảnh chứng từ!', setup(demand(9)), { isNew: false }],
])('what an incurred repair lacks: %s', (refusal, settings, filled) => {
  // Supplier 5 is not in the list [9] above, so the costs are not demanded of him, whereas the
  // empty list limits nobody.
  const receipt = { ID: -1, StatusID: 1, SupplierID: 5 }
  const state = { receipt, isNew: true, hasReason: true, hasSupplier: true, hasPhotos: false, ...filled }
  expect(refusalOf(repairFields(settings, receipt.SupplierID), state)).toBe(refusal)
})

type User = Awaited<ReturnType<typeof openApp>>['user']
const fingers = (user: User) => ({
  async tap(...names: (string | RegExp)[]) {
    // The last match is taken, because a form and a popup over it can both have a button such as
    // 'Lưu'.
    for (const name of names) await user.click((await screen.findAllByRole('button', { name })).at(-1)!)
  },
  pick: async (name: string) => user.click(await screen.findByRole('option', { name })),
  async amount(text: string) {
    const field = screen.getAllByLabelText(/^Số tiền \*/).at(-1)!
    await user.clear(field)
    // An empty text leaves the field cleared, which the tests use for a missing amount.
    if (text) await user.type(field, text)
  },
})
const sent = (tenant: TestTenant) =>
  tenant
    .calls('Mobile_Driver_FleetRequest_Action')
    .map(body => (body as { action: { ActionType: string; Item: IncurredRepair } }).action)
/**
 * The query variant answers an empty list when no cost is shown, where getAllByRole would throw.
 */
const shownCosts = () => screen.queryAllByRole('button', { name: /^Chi tiết / }).map(({ ariaLabel }) => ariaLabel)

test('several costs are taken from what the supplier offers; a failed photo files nothing twice, and after a save nothing can be lost', async () => {
  const { tenant, user } = await openApp('driverFleetRequest', { as: 'yelvo' })
  const { tap, pick, amount } = fingers(user)
  await tap('Tạo yêu cầu')
  await pick('Phiếu sửa chữa phát sinh')
  // The first tap confirms the kind of request, the second tries to create it while no vehicle is
  // chosen.
  await tap('Lưu', 'Tạo phiếu')
  await screen.findByText('Vui lòng chọn số xe / số romooc.')
  await tap('OK', /^Số xe/)
  await pick('51C-678.90')

  await tap('+ Thêm chi phí', 'Tiếp tục')
  await screen.findByText('Vui lòng chọn ít nhất 1 phí!')
  await tap('OK')
  await pick('Công sửa chữa')
  await pick('Cứu hộ')
  await tap('Tiếp tục')
  await amount('')
  await tap('Lưu')
  await screen.findByText('Vui lòng nhập số tiền cho tất cả chi phí!')
  await tap('OK')
  await amount('400000')
  await tap('Lưu')
  // The amount typed went into the last line, so the total is 400,000 plus the offered price of
  // 280,000 for the first cost.
  await screen.findByText('680,000 ₫')
  // One that is there already is filled in again, in its place.
  await tap('+ Thêm chi phí')
  await pick('Công sửa chữa')
  await tap('Tiếp tục')
  await amount('300000')
  await tap('Lưu')
  // Only the repeated cost has changed: 300,000 + 400,000. Had it been added as a further line,
  // the total would be 980,000.
  await screen.findByText('700,000 ₫')

  await tap('Thêm chứng từ', 'Chụp hình ảnh')
  // It has gone up before anything is filed.
  await expect.poll(() => tenant.calls('App_UploadFile').length).toBe(1)
  // Only the first call that files the photo is refused. The receipt itself is created, which is
  // why the form then shows the heading for editing.
  tenant.answer('Mobile_Driver_FLMReceipt_ActionFile', { fault: 'refused', times: 1 })
  await tap('Tạo phiếu')
  await screen.findByText('CHỈNH SỬA SỬA CHỮA PHÁT SINH')
  await tap('OK', 'Hủy', 'Gửi lại hình ảnh')
  await expect.poll(() => waiting.length).toBe(0)

  await user.type(screen.getByPlaceholderText('Nhập địa điểm sửa chữa'), 'Cai Lậy')
  await tap('Lưu')
  await screen.findByText('Sửa sửa chữa phát sinh thành công !!!')
  const ListCost = [
    { CostID: 900, CostName: 'Công sửa chữa', Amount: 300_000, Note: '' },
    { CostID: 902, CostName: 'Cứu hộ', Amount: 400_000, Note: '' },
  ]
  // The arrays must have equal length, so this also proves that sending the photo again did not
  // create a second receipt.
  expect(sent(tenant)).toMatchObject([
    { ActionType: 'addRepair', Item: { IsCustom: true, SupplierID: 703, InvoiceOfficeID: 1 } },
    { ActionType: 'editRepair', Item: { Note: 'Cai Lậy', ID: expect.any(Number) } },
  ])
  // Both actions carry the full list of costs, although the edit changed only the location.
  expect(sent(tenant).map(({ Item }) => Item.ListCost)).toEqual([ListCost, ListCost])
  await tap('Đóng')
  await expect.poll(() => top.value!.state).toBe('driverFleetRequest')
  await screen.findByText('700,000')
})

const incurred = 'TypeOfReceiptRepairSmall_Custom'
function openSample(prepare?: Parameters<typeof openApp>[1]['prepare']) {
  // This tenant serves only to find the ID. The lookup works as long as the app's own tenant is
  // built with the same IDs.
  const yelvo = createTenant(tenants.find(({ id }) => id === 'yelvo')!)
  const isOne = ({ kind, state }: ReturnType<typeof receiptsOf>[number]) => kind === incurred && state === 'new'
  const id = receiptsOf(yelvo).find(isOne)!.item.ID
  return openApp('driverFleetRequestRepairIncurred', { as: 'yelvo', params: { id }, prepare })
}

test('a tap on a document opens all of them, where they can go but for the last one', async () => {
  const { tenant, user } = await openSample()
  const { tap } = fingers(user)
  const save = () => screen.getByRole('button', { name: 'Lưu' })
  await tap('Xem hình')
  await screen.findByText('Danh sách hình ảnh sửa chữa phát sinh')
  expect(save()).toHaveProperty('disabled', true)
  await tap('Xem hình', 'Đồng ý')
  await screen.findByText('Xóa hình ảnh thành công.')
  await tap('Xem hình')
  await screen.findByText('Vui lòng không xóa hết hình ảnh trong sửa chữa phát sinh')
  await tap('OK', 'Đóng')
  expect(screen.getAllByRole('button', { name: 'Xem hình' })).toHaveLength(1)
  // Nothing was typed here: deleting a photo alone counts as a change and enables saving.
  expect(save()).toHaveProperty('disabled', false)

  await tap('Xóa phiếu', 'Đồng ý')
  await screen.findByText('Xóa sửa chữa phát sinh thành công !!!')
  expect(sent(tenant)).toMatchObject([{ ActionType: 'delete', Item: { ListCost: [{ ID: 0, CostID: 900 }] } }])
})

test('photos that could not be listed are not demanded again', async () => {
  const { tenant, user } = await openSample((_, server) => {
    // Photos are demanded while their list fails to load once. The save must pass all the same,
    // since the form cannot tell that there are none.
    server.answer('App_SYSSettingSystem', () => setup(demand(9)))
    server.answer('Mobile_Driver_FLMReceipt_FileList', { fault: 500, times: 1 })
  })
  const { tap } = fingers(user)
  await tap('OK')
  await user.type(screen.getByPlaceholderText('Nhập địa điểm sửa chữa'), 'Cai Lậy')
  await tap('Lưu')
  await screen.findByText('Sửa sửa chữa phát sinh thành công !!!')
  expect(sent(tenant)).toHaveLength(1)
})

test('of two costs of one kind, the first is filled in and changed by a further one', async () => {
  const { user } = await openSample(site => {
    const [{ item }] = receiptsOf(site).filter(({ kind, state }) => kind === incurred && state === 'new')
    const cost = { CostID: 900, CostName: 'Công sửa chữa' }
    // Changes the tenant's own record, so that the form loads two lines with the same CostID.
    Object.assign(item, {
      ListCost: [
        { ...cost, Amount: 100 },
        { ...cost, Amount: 200 },
      ],
    })
  })
  const { tap, pick } = fingers(user)
  await tap('+ Thêm chi phí')
  await pick('Công sửa chữa')
  await tap('Tiếp tục')
  // The value comes from the first line, not from the second with 200.
  expect(screen.getByLabelText(/^Số tiền \*/)).toHaveProperty('value', '100')
  await tap('Lưu')
  // The sum 100 + 200 shows that the second line was neither overwritten nor dropped.
  await screen.findByText('300 ₫')
})

test('another supplier takes the costs away, the same one leaves them; an emptied amount is no cost', async () => {
  const { user } = await openSample()
  const { tap, pick, amount } = fingers(user)
  await tap('Chi tiết Công sửa chữa')
  await amount('')
  await tap('Lưu')
  await screen.findByText('Bạn chưa nhập số tiền!')
  await tap('OK', /^Chọn phí/)
  // Choosing another kind also sets its offered amount, so the save refused just before now goes
  // through.
  await pick('Vật tư phụ')
  await tap('Lưu')
  await expect.poll(shownCosts).toEqual(['Chi tiết Vật tư phụ'])

  await tap(/^Nhà cung cấp/)
  await pick('Gara Hưng Phú')
  // Picking the same supplier again must neither deselect him nor remove the costs.
  await pick('Gara Hưng Phú')
  expect(shownCosts()).toHaveLength(1)
  expect(screen.getByRole('button', { name: /^Nhà cung cấp/ }).textContent).toContain('Gara Hưng Phú')
  await tap(/^Nhà cung cấp/)
  // A fuel station has no costs for repairs.
  expect(screen.queryByRole('option', { name: /dầu/ })).toBeNull()
  await pick('Vật tư Tây Đô')
  await expect.poll(shownCosts).toEqual([])

  await tap('Đóng')
  await screen.findByText('XÁC NHẬN ĐÓNG')
  // The supplier was changed but not saved, so closing asks first, and going back leaves the form
  // open.
  await tap('TRỞ LẠI')
  expect(top.value!.state).toBe('driverFleetRequestRepairIncurred')
})
