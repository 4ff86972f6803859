/*
 * Drives the fleet request screens as a driver or a dispatcher would, and checks both what the
 * screen shows and what reached the test server. Requests are read from `tenant.calls`, stored
 * receipts from `receiptsOf`. Faults are set with `tenant.answer` before the tap that meets them,
 * or in `prepare` when the screen meets them while it opens. Sample receipts keep their numbers
 * from run to run, so a test can open one by an ID taken from a separate copy of the tenant.
 */
import { screen, within } from '@testing-library/dom'
import { expect, test, vi } from 'vitest'
import { receiptsOf, type ReceiptKind, type ReceiptState } from '../../../../server/data/receipts'
import { tenants } from '../../../../server/data/tenants'
import { createTenant } from '../../../../server/tenant'
import { waiting } from '../../../../tests/photo-store'
import { closeApp, openApp, type TestTenant } from '../../../../tests/open-app'
import { pickPhotos } from '@/device/camera'
import { top } from '@/services/navigation'
import { settingService } from '@/services/session/setting.service'

Object.assign(URL, { createObjectURL: () => `blob:${Math.random()}`, revokeObjectURL: () => {} })

/**
 * Taps buttons one after another, waiting for each to appear. Of several with the same name it
 * takes the last in the document. A string must match the whole name, a pattern only a part of it.
 */
const tapper = (user: { click(element: Element): Promise<void> }) =>
  async function tap(...names: (string | RegExp)[]) {
    for (const name of names) await user.click((await screen.findAllByRole('button', { name })).at(-1)!)
  }
const actions = (tenant: TestTenant) =>
  tenant
    .calls('Mobile_Driver_FleetRequest_Action')
    .map(body => (body as { action: { ActionType: string; Item: Record<string, unknown> } }).action)
/** The number of a sample receipt: it is the same in each run. */
const idOf = (kind: ReceiptKind, state: ReceiptState) =>
  receiptsOf(createTenant(tenants[0])).find(receipt => receipt.kind === kind && receipt.state === state)!.item.ID
const noon = (days: number) => {
  const now = new Date()
  // The Date constructor carries days over the end of a month: on 30 April, `noon(2)` asks for 32
  // April and gets 2 May, at noon local time.
  return new Date(now.getFullYear(), now.getMonth(), now.getDate() + days, 12).toISOString()
}

test('the list asks for days at noon and keeps its filters; the salary reads it for days of repair', async () => {
  const { tenant, user } = await openApp('driverFleetRequest', { as: 'driver' })
  const tap = tapper(user)
  // A function, not a value, so that `expect.poll` looks at the latest call each time.
  const asked = () => tenant.calls('Mobile_Driver_FleetRequest_List').at(-1)
  await screen.findAllByText('Yêu cầu bảo hiểm')
  const filter = { DateFrom: noon(-5), DateTo: noon(2), ListStatusID: [] as number[], TypeOfDate: 1 }
  expect(asked()).toEqual({ filter })
  expect(screen.queryByText('Đề nghị cấp thiết bị')).toBeNull()

  await tap(/BỘ LỌC/, 'Trạng thái phiếu (0)')
  for (const name of ['Hủy duyệt yêu cầu', 'Mới tạo']) await user.click(await screen.findByRole('option', { name }))
  await tap('Áp dụng')
  await expect.poll(asked).toEqual({ filter: { ...filter, ListStatusID: [1, 3] } })
  await tap(/BỘ LỌC/, 'Loại ngày (1)')
  await user.click(await screen.findByRole('option', { name: 'Ngày yêu cầu' }))
  // The kind of date takes effect without 'Áp dụng', and the statuses chosen before it must still
  // be in the filter.
  await expect.poll(asked).toEqual({ filter: { ...filter, ListStatusID: [1, 3], TypeOfDate: 2 } })
  // A cancelled one can't be opened.
  await expect.poll(() => screen.queryAllByText('Hủy duyệt yêu cầu').length).toBe(4)
  expect(screen.getAllByRole('button', { name: 'CHI TIẾT' })).toHaveLength(4)
})

test('inside the salary nothing is begun or opened, and what falls short of the request stands in red', async () => {
  const params = { isInsideSalaryReceiptTabs: true }
  const { tenant, user } = await openApp('driverFleetRequest', { as: 'driver', params })
  await screen.findAllByText('Yêu cầu bảo hiểm')
  // `toMatchObject` also compares the length of an array, so this proves that the list was asked
  // for exactly once.
  expect(tenant.calls('Mobile_Driver_FleetRequest_List')).toMatchObject([
    { isViewDriverFee: true, filter: { TypeOfDate: 3 } },
  ])
  for (const name of ['CHI TIẾT', 'Tạo yêu cầu']) expect(screen.queryByRole('button', { name })).toBeNull()
  const card = (status: string) =>
    [...document.querySelectorAll<HTMLElement>('.card')].find(
      ({ textContent }) => textContent!.includes('Yêu cầu bảo hiểm') && textContent!.includes(status),
    )!
  await expect.poll(() => card('Đủ chứng từ')).toBeTruthy()
  // The value stands in the element after its caption, and counts as red if something inside it
  // has an inline colour.
  const isRed = (status: string) =>
    !!within(card(status)).getByText('Số tiền yêu cầu').nextElementSibling!.querySelector('[style*=color]')
  // `textContent` joins neighbouring texts without a space. 'Đã duyệtLý do' therefore finds the
  // card whose status 'Đã duyệt' is followed by the caption 'Lý do', and not the one with 'Đã
  // duyệt yêu cầu'.
  expect(['Mới tạo', 'Đã duyệt yêu cầu', 'Đã duyệtLý do'].map(isRed)).toEqual([true, false, true])
  await user.click(within(card('Đủ chứng từ')).getByRole('button', { name: 'Hình ảnh' }))
  // Inside the salary the photos can still be deleted, but none can be added.
  expect(await screen.findAllByRole('button', { name: 'Xóa ảnh' })).toHaveLength(2)
  expect(screen.queryByRole('button', { name: 'Thêm chứng từ' })).toBeNull()
})

test('a new repair begins with a photo; lost answers cost neither, and file nothing twice', async () => {
  const { tenant, user } = await openApp('driverFleetRequestRepair', { as: 'driver', params: { id: -1 } })
  const tap = tapper(user)
  // The note marks the request of this test among the samples. It stops matching once the note is
  // edited below, so `item` and `photos` are taken out before that.
  const mine = () => receiptsOf(tenant.tenants[0]).filter(({ item }) => item.Note === 'Vỡ ở bãi')
  await tap('XÁC NHẬN')
  await screen.findByText('Vui lòng nhập nội dung sửa chữa')
  await tap('OK')
  await user.type(screen.getByPlaceholderText('Nhập nội dung sửa chữa'), 'Thay gương')
  await user.type(screen.getByPlaceholderText('Nhập ghi chú'), 'Vỡ ở bãi')
  // The server files the request, but its answer never arrives. The form can't know that it
  // succeeded, and its photo has to wait.
  tenant.answer('Mobile_Driver_FleetRequest_Action', { fault: 'lost', times: 1 })
  await tap('XÁC NHẬN', 'Chụp hình ảnh', 'OK')
  expect([mine().length, waiting.length]).toEqual([1, 1])

  // The second attempt fails at the photo instead. By then the form has found the request filed
  // before, so it turns into an edit form and its ID changes from -1 to the real one.
  tenant.answer('Mobile_Driver_FLMReceipt_ActionFile', { fault: 'refused', times: 1 })
  await tap('XÁC NHẬN')
  await screen.findByText('CHỈNH SỬA YÊU CẦU SỬA CHỮA')
  const [{ item, photos }] = mine()
  expect(top.value!.params.id).toBe(String(item.ID))
  // The refusal was set for one time only, so sending the photo again succeeds.
  await tap('OK', 'Hủy', 'Gửi lại hình ảnh')
  await expect.poll(() => [photos!.length, waiting.length]).toEqual([1, 0])
  expect(screen.queryByText('Hình ảnh chưa gửi')).toBeNull()

  await user.type(screen.getByPlaceholderText('Nhập ghi chú'), ' số 2')
  await tap('XÁC NHẬN')
  await screen.findByText('Sửa yêu cầu sửa chữa thành công !!!')
  // 'XÁC NHẬN' was tapped four times, but only two actions went out: the first tap was stopped by
  // the empty field, and the third found the request already filed.
  expect(actions(tenant).map(({ ActionType, Item }) => [ActionType, Item.ID, Item.Note])).toEqual([
    ['addRepair', -1, 'Vỡ ở bãi'],
    ['editRepair', item.ID, 'Vỡ ở bãi số 2'],
  ])
})

// Each run delays a different call, so the driver leaves once while a list is being read and once
// while the request is being filed.
test.each(['Mobile_Driver_FleetRequest_List', 'Mobile_Driver_FleetRequest_Action'] as const)(
  'whoever leaves while his request is filed finds it in the list, with its photo (%s)',
  async operation => {
    const { tenant, user } = await openApp('driverFleetRequest', { as: 'driver' })
    const tap = tapper(user)
    await tap('Tạo yêu cầu')
    await tap('Lưu')
    await screen.findByText('Vui lòng chọn loại yêu cầu.')
    await tap('OK')
    await user.click(await screen.findByRole('option', { name: 'Yêu cầu bảo hiểm' }))
    await tap('Lưu')
    await user.type(await screen.findByPlaceholderText('Nhập số tiền ứng'), '1500000')
    // The list has been read before, so calls are counted from here. Waiting for one more makes
    // sure that the driver leaves while the delayed call is under way.
    const before = tenant.calls(operation).length
    tenant.answer(operation, { fault: 'late', times: 1, seconds: 0.3 })
    await tap('XÁC NHẬN', 'Chụp hình ảnh')
    await expect.poll(() => tenant.calls(operation).length).toBe(before + 1)
    await tap('Quay lại')
    await screen.findByText('1,500,000')
    const made = receiptsOf(tenant.tenants[0]).at(-1)!
    // The form is closed by now, yet its photo must still reach the receipt.
    await expect.poll(() => made.photos?.length).toBe(1)
    expect(top.value!.state).toBe('driverFleetRequest')
  },
)

test('the office adds several photos to a receipt, one by one', async () => {
  const { tenant, user } = await openApp('manager_repair_request_list_data', {
    as: 'dispatcher',
    params: { viewType: 2 },
  })
  vi.mocked(pickPhotos).mockResolvedValue([new File(['1'], '1.jpg'), new File(['2'], '2.jpg')])
  await tapper(user)('Thêm hình', 'Chọn nhiều hình ảnh chứng từ', 'Xác nhận')
  await screen.findByText('Thao tác thành công !!!')
  const change = { ActionType: 'add', ReceiptID: expect.any(Number), item: { FilePath: expect.any(String) } }
  // Two photos picked together make two calls with one file each; a single call with both would
  // fail on the length.
  expect(tenant.calls('Mobile_Driver_FLMReceipt_ActionFile')).toMatchObject([change, change])
})

test('an approved request is read only; the server refuses what is approved as a whole, and nothing typed is lost', async () => {
  const open = (state: ReceiptState) =>
    openApp('driverFleetRequestInsurance', {
      as: 'driver',
      params: { id: idOf('TypeOfReceiptInsurance', state) },
      // Older versions have let it through.
      prepare: site =>
        receiptsOf(site).forEach(({ kind, item }) => kind === 'TypeOfReceiptInsurance' && (item.Amount = -1)),
    })
  // A request approved by itself opens read only. One that is approved as a whole still opens for
  // editing below, and there it is the server that refuses.
  await open('requestApproved')
  await screen.findByText('XEM YÊU CẦU BẢO HIỂM')
  expect(screen.getByPlaceholderText('Nhập số tiền ứng')).toHaveProperty('readOnly', true)
  expect(screen.queryByRole('button', { name: 'XÁC NHẬN' })).toBeNull()

  await closeApp()
  const { user } = await open('approved')
  const tap = tapper(user)
  await screen.findByText('CHỈNH SỬA YÊU CẦU BẢO HIỂM')
  const amount = screen.getByPlaceholderText('Nhập số tiền ứng')
  await tap('XÁC NHẬN')
  // The -1 set in `prepare` is stopped by the form itself; only the valid 5 gets as far as the
  // server's refusal.
  await screen.findByText('Vui lòng nhập số tiền ứng không nhỏ hơn 0')
  await tap('OK')
  await user.clear(amount)
  await user.type(amount, '5')
  await tap('XÁC NHẬN')
  await screen.findByText('Phiếu đã được duyệt hoặc đã hủy, không thể thay đổi.')
  await tap('OK', 'Xóa phiếu', 'Đồng ý')
  await screen.findByText('Phiếu đã được duyệt hoặc đã hủy, không thể thay đổi.')
  // Neither the refused save nor the refused deletion may reset the field.
  expect(amount).toHaveProperty('value', '5')
})

test('one tenant has an amount in the place of the note; a vehicle there must be, and a request', async () => {
  const { tenant, user } = await openApp('driverFleetRequestRepair', {
    as: 'driver',
    params: { id: idOf('TypeOfReceiptRepairSmall', 'new') },
    prepare: () => void Object.assign(settingService.data, { IsDrimbu: true }),
  })
  const tap = tapper(user)
  await user.clear(await screen.findByPlaceholderText('Nhập ghi chú'))
  await user.clear(screen.getByPlaceholderText('Nhập số tiền dự kiến'))
  await user.type(screen.getByPlaceholderText('Nhập số tiền dự kiến'), '90000')
  await tap('XÁC NHẬN')
  await screen.findByText('Sửa yêu cầu sửa chữa thành công !!!')
  // With this setting an empty note is accepted, and the expected amount goes out as a number in
  // `Note5`.
  expect(actions(tenant)).toMatchObject([{ ActionType: 'editRepair', Item: { Note: '', Note5: 90_000 } }])

  await closeApp()
  await openApp('driverFleetRequestRepair', {
    as: 'driver',
    params: { id: -1 },
    // Without a vehicle the form can't be saved at all, so the button is missing, not merely
    // refused.
    prepare: (_, server) => server.answer('App_VehicleRomooc_List', () => []),
  })
  await screen.findByText('Chưa có số xe / số romooc để tạo phiếu.')
  expect(screen.queryByRole('button', { name: 'XÁC NHẬN' })).toBeNull()

  await closeApp()
  await openApp('driverFleetRequestRepair', {
    as: 'driver',
    params: { id: 1 },
    // `askForRecord` turns an empty answer into an error of its own, whose text is awaited here.
    prepare: (_, server) => server.answer('Mobile_Driver_FleetRequest_Item', () => null),
  })
  await screen.findByText(/Phiếu không còn tồn tại/)
})

test('a request can be begun once the line is back, though its kinds did not come with the list', async () => {
  const { tenant, user } = await openApp('driverFleetRequest', {
    as: 'driver',
    // The first two calls for the kinds are cut off. The third answers, so the kinds appear after
    // 'Tạo yêu cầu' although 'Thử lại' is never tapped.
    prepare: (_, server) => server.answer('App_FleetRequestType_List', { fault: 'cut', times: 2 }),
  })
  const tap = tapper(user)
  await tap('OK')
  await screen.findByRole('button', { name: 'Thử lại' })
  await tap('Tạo yêu cầu')
  await screen.findByRole('option', { name: 'Yêu cầu đăng kiểm' })
  expect(tenant.calls('App_FleetRequestType_List')).toHaveLength(3)
})
