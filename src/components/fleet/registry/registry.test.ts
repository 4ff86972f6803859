/*
 * Checks the inspection request at two levels. A table calls `registryRules` and `refusalOf`
 * directly, and three tests work the page by hand against a simulated server. In those, `fingers`
 * turns the opened app's user into taps and entries, `actions` reads what was posted, and
 * `linesOf` reads what the server has stored, so that a lost answer or a hidden field shows up as
 * a difference between the two. Faults have to be set with `tenant.answer` before the tap that
 * should meet them.
 */
import { screen } from '@testing-library/dom'
import { expect, test } from 'vitest'
import { receiptsOf } from '../../../../server/data/receipts'
import { tenants } from '../../../../server/data/tenants'
import { createTenant, type Tenant } from '../../../../server/tenant'
import { openApp, type TestTenant } from '../../../../tests/open-app'
import { waiting } from '../../../../tests/photo-store'
import type { RegistryReceipt } from '@/records/fleet-requests'
import type { SysSetting } from '@/records/settings'
import { top } from '@/services/navigation'
import { refusalOf, registryRules } from './registry-rules'

// Replaces both functions for the whole module: each photo gets an address of its own, and giving
// one back does nothing.
Object.assign(URL, { createObjectURL: () => `blob:${Math.random()}`, revokeObjectURL: () => {} })

type User = Awaited<ReturnType<typeof openApp>>['user']
/**
 * Names are tapped strictly in turn, each once a button with that name is there. Of several the
 * last in the document is taken, so the order of the names matters when a popup has a button named
 * like one of the page.
 */
const fingers = (user: User) => {
  async function tap(...names: (string | RegExp)[]) {
    for (const name of names) await user.click((await screen.findAllByRole('button', { name })).at(-1)!)
  }
  return {
    tap,
    // An empty text only clears the field, which is how a test takes an amount out.
    type: async (field: HTMLElement, text: string) => {
      await user.clear(field)
      if (text) await user.type(field, text)
    },
    choose: async (field: string | RegExp, name: string) => {
      await tap(field)
      await user.click(await screen.findByRole('option', { name }))
    },
    /** A day in the middle of the same month next year: the 29th may be missing then, and the 31st be another year in UTC. */
    nextYear: (field: RegExp) => tap(field, 'Năm sau', '15', 'Đồng ý'),
  }
}
/**
 * A function, since the field is there only while a popup is open. It doesn't wait: without such a
 * field it throws.
 */
const amount = () => screen.getAllByLabelText(/^Số tiền \*/).at(-1)!
const actions = (tenant: TestTenant) =>
  tenant
    .calls('Mobile_Driver_FleetRequest_Action')
    .map(body => (body as { action: { ActionType: string; Item: RegistryReceipt } }).action)
/** The sample that only its costs and papers are still to follow. It has the same number in each run. */
const approvedIn = (tenant: Tenant) =>
  receiptsOf(tenant).find(({ kind, state }) => kind === 'TypeOfReceiptRegistry' && state === 'requestApproved')!
/**
 * Builds a tenant of its own just to read the number, which is needed as a parameter before the
 * app is opened.
 */
const approvedAt = (site: string) => approvedIn(createTenant(tenants.find(({ id }) => id === site)!)).item.ID
/**
 * Reads the stored lines anew at each call, so it can be polled. It knows the tenant `yelvo` only.
 */
const linesOf = (tenant: TestTenant, id: number) => {
  const site = tenant.tenants.find(({ id }) => id === 'yelvo')!
  return (receiptsOf(site).find(({ item }) => item.ID === id)!.item as RegistryReceipt).ListCost!
}

/**
 * An ID above 0 makes `registryRules` take the request for a stored one; the rows without it are
 * new, with -1.
 */
const old = { ID: 7, DateReceipt: '2027-03-10T09:00:00' }
/**
 * Together with `fee` this satisfies the required fields, so that each row below can break a
 * single rule.
 */
const filled = { Amount: 1, Note: 'Gấp', TypeOfPaymentReceiptID: 1064 }
/**
 * The amount 0 counts as entered: only null and undefined are missing.
 */
const fee = { CostID: 83, CostName: 'Phí đăng kiểm', Amount: 0, EffectiveDate: '2027-03-10', ExpiredDate: '2028-03-10' }
const only = (Field: string, flags: object) => ({
  ListSettingInfoFieldWhenCreateRegistrationRequest: [{ Field, ...flags }],
})
/**
 * The due day is the day of `old`. Days are compared without their time, so 10 March passes
 * although the request was written at 09:00.
 */
const paid = { StatusID: 2, EffectiveTo: '2027-03-10' }
// The columns are the expected refusal, the fields that differ from a complete new request, the
// settings, and what the server has stored differently. An undefined refusal means that the
// request can be saved.
test.each<[string | undefined, Partial<RegistryReceipt>, SysSetting?, Partial<RegistryReceipt>?]>([
  ['Vui lòng nhập số tiền ứng', { Amount: null }],
  ['Vui lòng nhập số tiền ứng lớn hơn 0', { Amount: 0 }],
  ['Vui lòng nhập phí đăng kiểm', { ListCost: [{ ...fee, Amount: null }] }],
  ['Vui lòng chọn ngày hết hạn', { ListCost: [{ ...fee, ExpiredDate: null }] }],
  [undefined, { ListCost: [] }, { IsMobileNewReceiptRegistryAllowInputCost: true }],
  ['Vui lòng nhập ghi chú cụ thể', { Note: ' ' }, only('Note', { IsHidden: true, IsConstraint: true })],
  [undefined, { Note: ' ' }, only('Note', { IsNonConstraint: true })],
  ['Vui lòng chọn hình thức thanh toán.', { TypeOfPaymentReceiptID: 7 }],
  // Nobody can choose it any more.
  [undefined, { ...old, StatusID: 2, TypeOfPaymentReceiptID: 7, EffectiveTo: '2027-03-10T01:00:00' }],
  [
    'Vui lòng chọn Ngày đến hạn lớn hơn hoặc bằng Ngày lập phiếu',
    { ...old, StatusID: 2, EffectiveTo: '2027-03-09T23:00:00' },
  ],
  // An amount that the server has can't be taken out, but one that was never entered holds up nothing.
  ['Vui lòng nhập phí đăng kiểm', { ...old, ListCost: [{ ...fee, Amount: null }] }],
  [undefined, { ...old, ListCost: [{ ...fee, Amount: null }] }, only('Amount', { IsNonConstraint: true })],
  [undefined, { ...old, ListCost: [{ ...fee, Amount: null }] }, {}, { ListCost: [{ ...fee, Amount: null }] }],
  ['Vui lòng nhập số tiền thực chi', { ...old, ...paid, Price: null }, {}, { Price: 610_000 }],
  [undefined, { ...old, ...paid, Price: null }, {}, { Price: null }],
])('what a registration lacks: %s', (refusal, fields, settings = {}, stored = {}) => {
  // The row's fields come last and so replace the defaults, a whole `ListCost` included.
  const receipt = { ID: -1, StatusID: 1, ...filled, ListCost: [fee], ...fields }
  // With this tenant flag an approved request also has a due day and a spent amount, unless the
  // settings let costs be entered at the end.
  const rules = registryRules(receipt, settings, { IsDrimbu: true })
  // The stored fee has the amount 0 unless the row says otherwise. Neither fee has a `LocalID`, so
  // `refusalOf` pairs them as undefined with undefined, and null against 0 is an amount taken out.
  // Null against a stored null is not.
  expect(refusalOf(receipt, rules, { ...receipt, ListCost: [fee], ...stored })).toBe(refusal)
})

test('two fees go with a new registration, one refused first; a photo that fails costs neither the form nor a second one', async () => {
  const { tenant, user } = await openApp('driverFleetRequest', { as: 'yelvo' })
  const { tap, type, choose, nextYear } = fingers(user)
  await tap('Tạo yêu cầu')
  await user.click(await screen.findByRole('option', { name: 'Yêu cầu đăng kiểm' }))
  await tap('Lưu')
  await type(await screen.findByPlaceholderText('Nhập số tiền ứng'), '1500000')
  await type(screen.getByPlaceholderText('Nhập ghi chú'), 'Hết hạn')

  await tap('+ Thêm chi phí')
  await choose(/^Chọn phí/, 'Phí đăng kiểm')
  // A new cost begins with the price 0, which would be accepted, so the field must be emptied to
  // get this refusal.
  await type(amount(), '')
  await tap('Lưu')
  await screen.findByText('Bạn chưa nhập số tiền!')
  await tap('OK')
  await type(amount(), '350000')
  // The effective date is today from the start, so the end date is the next thing missing.
  await tap('Lưu')
  await screen.findByText('Bạn chưa chọn ngày hết hạn!')
  await tap('OK')
  await nextYear(/^Ngày hết hạn/)
  // The first line is kept, and a second popup opens. The same fee is then refused by its
  // `CostID`, before the price and the dates are looked at.
  await tap('Lưu', '+ Thêm chi phí')
  await choose(/^Chọn phí/, 'Phí đăng kiểm')
  await tap('Lưu')
  await screen.findByText('Phí đăng kiểm đã có trong danh sách!')
  await tap('OK')
  // This one covers no time.
  await choose(/^Chọn phí/, 'Phí khác')
  await type(amount(), '20000')
  // Needs no end date: for fee 82 `needsExpiry` answers false.
  await tap('Lưu')
  // The sum of both lines, 350,000 and 20,000.
  await screen.findByText('370,000 ₫')

  // Only the photo is refused, once. The request itself is stored, so the page has to go on as the
  // form of a stored one.
  tenant.answer('Mobile_Driver_FLMReceipt_ActionFile', { fault: 'refused', times: 1 })
  await tap('XÁC NHẬN', 'Chụp hình ảnh')
  await screen.findByText('CHỈNH SỬA YÊU CẦU ĐĂNG KIỂM')
  await tap('OK', 'Hủy', 'Gửi lại hình ảnh')
  await expect.poll(() => waiting.length).toBe(0)
  // Lines that the server has not numbered yet go out with the ID -1. `LocalID` is random, so only
  // its type can be checked.
  const lines = [
    { CostID: 83, Price: 350_000, ID: -1, LocalID: expect.any(String) },
    { CostID: 82, Price: 20_000, ID: -1 },
  ]
  // The array must match in length, too: a second `addRegistry` after the failed photo would fail
  // here.
  expect(actions(tenant)).toMatchObject([
    { ActionType: 'addRegistry', Item: { Amount: 1_500_000, ListCost: lines, itemTypeOfPayment: { ID: 1064 } } },
  ])
  await type(screen.getByPlaceholderText('Nhập ghi chú'), 'Hết hạn tuần sau')
  await tap('XÁC NHẬN')
  await screen.findByText('Sửa yêu cầu đăng kiểm thành công !!!')
  const { Item } = actions(tenant).at(-1)!
  // The edit must carry the line IDs that the server has given, not the -1 of the first post.
  expect(Item.ListCost!.map(({ ID }) => ID)).toEqual(linesOf(tenant, Item.ID).map(({ ID }) => ID))
})

test('what an approved registration has cost is saved line by line: a lost answer adds none twice, and nothing hidden is lost', async () => {
  const id = approvedAt('yelvo')
  const { tenant, user } = await openApp('driverFleetRequestRegistry', { as: 'yelvo', params: { id } })
  const { tap, type, choose, nextYear } = fingers(user)
  await screen.findByText('XEM YÊU CẦU ĐĂNG KIỂM')

  await tap('+ Thêm chi phí')
  await choose(/^Chọn phí/, 'Phí đường bộ')
  await type(amount(), '900000')
  await nextYear(/^Ngày hết hạn/)
  tenant.answer('Mobile_Driver_FleetRequest_Action', { fault: 'lost', times: 1 })
  // The first tap stores the line but its answer is lost, and the message is closed. The second
  // tap must find the line on the server, which is why a single action is expected below.
  await tap('Lưu', 'OK', 'Lưu')
  await screen.findByText('Sửa yêu cầu đăng kiểm thành công !!!')
  expect(actions(tenant).map(({ ActionType }) => ActionType)).toEqual(['saveRegistryWithCost'])
  expect(linesOf(tenant, id).map(({ CostID }) => CostID)).toEqual([83, 81])

  // A copy, so that the comparison doesn't depend on an object that the server may change in
  // place.
  const before = { ...linesOf(tenant, id)[0] }
  await tap('Chi tiết Phí đăng kiểm')
  await type(amount(), '560000')
  await tap('Lưu')
  // Every field of the old line has to survive, also those that the popup doesn't show. `LocalID`
  // is left open because `openCost` makes one for a line without it.
  await expect
    .poll(() => linesOf(tenant, id)[0])
    .toMatchObject({ ...before, Price: 560_000, LocalID: expect.any(String) })

  // The popup refuses to remove fee 83 before it asks for confirmation, so there is no question to
  // answer here.
  await tap('Chi tiết Phí đăng kiểm', 'Xóa')
  await screen.findByText('Không thể xóa Phí đăng kiểm.')
  await tap('OK', 'Đóng', 'Chi tiết Phí đường bộ', 'Xóa')
  tenant.answer('Mobile_Driver_FleetRequest_Action', { fault: 'cut', times: 1 })
  // After the failure the popup is still open, so `Xóa` can be tapped again without opening the
  // line anew.
  await tap('Đồng ý', 'OK', 'Xóa', 'Đồng ý')
  await expect.poll(() => linesOf(tenant, id).length).toBe(1)
  expect(screen.queryByText('Chi tiết chi phí')).toBeNull()
})

test('the papers of an approved registration wake its last step; a vehicle and a way of paying that are not on offer stay', async () => {
  const id = approvedAt('drimbu')
  let AssetID: number | undefined
  const { tenant, user } = await openApp('driverFleetRequestRegistry', {
    as: 'drimbu',
    params: { id },
    // Sets up a request whose payment method 1070 is not among `payments` and whose vehicle is
    // missing from the empty list. Without photos the papers are still to come.
    prepare(site, server) {
      const receipt = approvedIn(site)
      Object.assign(receipt.item, { TypeOfPaymentReceiptID: 1070 })
      AssetID = receipt.item.AssetID
      server.answer('App_VehicleRomooc_List', () => [])
      receipt.photos = []
    },
  })
  const { tap, type, nextYear } = fingers(user)
  await screen.findByRole('button', { name: /^Số xe.*51C-/ })
  // Nothing can be saved yet; the due day and the photo below enable the button.
  expect(await screen.findByRole('button', { name: 'LƯU' })).toHaveProperty('disabled', true)
  await nextYear(/^Ngày đến hạn/)
  await tap('Thêm hình', 'Chụp hình ảnh')
  await expect.poll(() => screen.getByRole('button', { name: 'LƯU' })).toHaveProperty('disabled', false)
  await type(screen.getByPlaceholderText('Nhập số tiền thực chi'), '610000')
  await tap('LƯU')
  await screen.findByText('Sửa yêu cầu đăng kiểm thành công !!!')
  // Only the year is checked, since the month is that of the day on which the test runs.
  const EffectiveTo = expect.stringContaining(String(new Date().getFullYear() + 1))
  // The vehicle and the payment method must go back as they were, though the form could offer
  // neither.
  expect(actions(tenant)).toMatchObject([
    { ActionType: 'editRegistry', Item: { Price: 610_000, AssetID, TypeOfPaymentReceiptID: 1070, EffectiveTo } },
  ])
  expect(top.value!.params.id).toBe(String(id))
})
