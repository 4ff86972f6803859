/*
 * Plays the driver in the opened app against a test server and checks three things: what the
 * screen shows, what the server was sent and what it has stored. Most tests open a page, set a
 * fault for the next matching call, tap through the form, and then read `actions` or `fuelOf`. The
 * faults matter most here, since a receipt must be neither doubled nor lost when an answer doesn't
 * arrive. Samples are picked by their state through `idOf`, not by a fixed number.
 */
import { screen } from '@testing-library/dom'
import { expect, test, vi } from 'vitest'
import { receiptsOf, type ReceiptState } from '../../../../server/data/receipts'
import { tenants } from '../../../../server/data/tenants'
import { createTenant } from '../../../../server/tenant'
import { waiting } from '../../../../tests/photo-store'
import { closeApp, openApp, type TestTenant } from '../../../../tests/open-app'
import type { FuelReceipt } from '@/records/fuel'
import { top } from '@/services/navigation'
import { settingService } from '@/services/session/setting.service'
import { cookiesService } from '@/services/storage/cookies.service'

// Gives each picture a made-up URL of its own, so two photos never share one by design and no blob
// has to be held.
Object.assign(URL, { createObjectURL: () => `blob:${Math.random()}`, revokeObjectURL: () => {} })

const tapper = (user: { click(element: Element): Promise<void> }) =>
  async function tap(...names: (string | RegExp)[]) {
    // The taps run one after the other, because a button may appear only through the tap before
    // it. Of several buttons with the same name, the last in the document is taken.
    for (const name of names) await user.click((await screen.findAllByRole('button', { name })).at(-1)!)
  }
/**
 * The receipt actions that the server was sent, in order, without their envelope. Comparing the
 * whole list also proves that nothing was sent twice.
 */
const actions = (tenant: TestTenant) =>
  tenant
    .calls('Mobile_Driver_ReceiptMaterial_Action')
    .map(body => (body as { action: { ActionType: string; Item: FuelReceipt & Record<string, unknown> } }).action)
/**
 * Reads the server's own records, not the screen, and changes made to them act as changes by
 * somebody else.
 */
const fuelOf = (tenant: { tenants: ReturnType<typeof createTenant>[] }) =>
  receiptsOf(tenant.tenants[0]).filter(({ kind, driver }) => kind === 'fuel' && driver.userName === 'driver')
/** The number of a sample receipt: it is the same in each run. */
const idOf = (state: ReceiptState) =>
  fuelOf({ tenants: [createTenant(tenants[0])] }).find(receipt => receipt.state === state)!.item.ID
/**
 * ID -1 opens the form for a new receipt.
 */
const openReceipt = (id: number) => openApp('driverFuelRequestDetail', { as: 'driver', params: { id } })
/**
 * `Date` carries days across months: on 5 April, -30 gives day -25 of April, which is 6 March. The
 * hour is local, the result is in UTC.
 */
const dayAt = (days: number, hour: number) => {
  const now = new Date()
  return new Date(now.getFullYear(), now.getMonth(), now.getDate() + days, hour).toISOString()
}

test('two photos on a weak line make one receipt, and none is lost', async () => {
  const { tenant, user } = await openReceipt(-1)
  const tap = tapper(user)
  const before = fuelOf(tenant).length
  // Nothing is entered yet, so this tap has to end in a refusal and not in a receipt.
  await tap('Tạo phiếu')
  await screen.findByText('Cần phải nhập số lượng yêu cầu!!!')
  await tap('OK')
  await user.type(screen.getByPlaceholderText('Nhập số lượng'), '50')
  for (let i = 0; i < 2; i++) await tap('Thêm chứng từ', 'Chụp hình chứng từ')
  await expect.poll(() => screen.getAllByRole('button', { name: 'Xem hình' }).length).toBe(2)

  // With 'lost' the server carries out the action but its answer doesn't arrive; the count below
  // shows the receipt already stored.
  tenant.answer('Mobile_Driver_ReceiptMaterial_Action', { fault: 'lost', times: 1 })
  await tap('Tạo phiếu', 'OK')
  expect(fuelOf(tenant).length).toBe(before + 1)
  // This time the receipt goes through and attaching the photos is refused, which turns the page
  // into the form of a stored receipt.
  tenant.answer('Mobile_Driver_FLMReceipt_ActionFile', { fault: 'refused', times: 1 })
  await tap('Tạo phiếu')
  await screen.findByText('CHỈNH SỬA PHIẾU DẦU')
  await tap('OK', 'Hủy')
  const made = fuelOf(tenant).at(-1)!
  // The page must now point at the stored receipt, or another save would create a second one.
  expect(top.value!.params.id).toBe(String(made.item.ID))
  // Success is not announced while photos are still outstanding.
  expect(screen.queryByText('TẠO PHIẾU THÀNH CÔNG')).toBeNull()
  const quantity = screen.getByPlaceholderText('Nhập số lượng')
  // Typed over before the photos are sent again, to see whether that step picks up or discards an
  // unsaved figure.
  await user.clear(quantity)
  await user.type(quantity, '80')
  await tap('Gửi lại hình ảnh')
  await screen.findByText('TẠO PHIẾU THÀNH CÔNG')
  // One new receipt, both photos attached to it and none left in the queue.
  expect([fuelOf(tenant).length, made.photos!.length, waiting.length]).toEqual([before + 1, 2, 0])
  // Creating was tapped twice, yet only one 'add' went out.
  expect(actions(tenant).map(({ ActionType }) => ActionType)).toEqual(['add'])
  // What is stored, not what has been typed since. That is not lost unasked.
  screen.getByText('50 lít')
  await tap('Đóng', 'TRỞ LẠI')
  expect(quantity).toHaveProperty('value', '80')
  // 80 differs from the stored 50, so there is something to save. Typing 50 again below takes that
  // away.
  expect(screen.getByRole('button', { name: 'Lưu' })).toHaveProperty('disabled', false)
  await user.clear(quantity)
  await user.type(quantity, '50')
  expect(screen.getAllByRole('button', { name: 'Xem hình' })).toHaveLength(2)
  expect(screen.getByRole('button', { name: 'Lưu' })).toHaveProperty('disabled', true)
})

test('photos are said to be missing only once they have failed, and the button that sends them again is in sight', async () => {
  const { tenant, user } = await openReceipt(-1)
  const tap = tapper(user)
  // Records which elements are scrolled into view; the real method is put back at the end.
  const show = vi.spyOn(Element.prototype, 'scrollIntoView')
  await user.type(await screen.findByPlaceholderText('Nhập số lượng'), '50')
  await tap('Thêm chứng từ', 'Chụp hình chứng từ')
  await screen.findByRole('button', { name: 'Xem hình' })
  // The upload breaks off only after 0.3 seconds, which leaves time to look at the page while it
  // is still running.
  tenant.answer('App_UploadFile', { fault: 'cut', seconds: 0.3, times: 1 })
  await tap('Tạo phiếu')
  await screen.findByText('CHỈNH SỬA PHIẾU DẦU')
  // The upload has not failed yet at this point, so the warning would be premature.
  expect(screen.queryByText('Có hình ảnh chưa gửi được.')).toBeNull()
  await tap('OK', 'Hủy')
  const again = await screen.findByRole('button', { name: 'Gửi lại hình ảnh' })
  // `contexts` holds the `this` of each call, that is the element scrolled to. It is enough if
  // that element contains the button.
  expect(show.mock.contexts.some(shown => (shown as Element).contains(again))).toBe(true)
  show.mockRestore()
})

test('a stored receipt is offered the fuels of its vehicle, and what is shown is what is sent', async () => {
  const id = idOf('toCorrect')
  const { tenant, user } = await openReceipt(id)
  const tap = tapper(user)
  // Waiting for a value from the stored receipt makes sure that the form is filled before anything
  // is compared.
  await screen.findByDisplayValue('Thiếu báo giá của gara')
  const { fuel } = fuelOf(tenant).find(({ item }) => item.ID === id)!
  // The whole list of calls is compared, so a second request or one without the vehicle would
  // fail.
  expect(tenant.calls('App_Material_SortByQuota_All_List')).toEqual([{ vehicleID: fuel!.VehicleID }])
  // A function, so that each check looks the button up afresh.
  const save = () => screen.getByRole('button', { name: 'Lưu' })
  expect(save()).toHaveProperty('disabled', true)
  await user.click(screen.getByRole('checkbox', { name: /Đổ đầy bình/ }))
  await expect.poll(() => save().hasAttribute('disabled')).toBe(false)

  // The pattern is anchored only at the start, because the chosen station follows the label in the
  // button's name.
  await tap(/^Cây xăng/)
  await user.click(await screen.findByRole('option', { name: 'Trạm dầu nội bộ Tân Tạo' }))
  // The new station's places must have been asked for before saving, since the old place doesn't
  // belong to it.
  await expect.poll(() => tenant.calls('App_SupplierLocationBySupplierID').at(-1)).toEqual({ supplierID: 701 })
  await tap('Lưu')
  await screen.findByText('Thao tác thành công !!!')
  // Nobody tapped place 7010. It is the one shown for the new station, and it has to be sent as if
  // it had been chosen; the fuel stays as it was.
  expect(actions(tenant)).toMatchObject([
    { ActionType: 'edit', Item: { ID: id, SupplierID: 701, SupplierLocationID: 7010, MaterialID: fuel!.MaterialID } },
  ])
  // What was just saved becomes the new basis for comparison, so nothing is left to save and
  // closing asks no question.
  await expect.poll(() => save().hasAttribute('disabled')).toBe(true)
  await tap('Đóng')
  expect(screen.queryByText('XÁC NHẬN ĐÓNG')).toBeNull()
})

test('another vehicle brings its own fuels, whichever answer comes last', async () => {
  const { tenant, user } = await openReceipt(-1)
  const tap = tapper(user)
  await user.type(await screen.findByPlaceholderText('Nhập số lượng'), '5')
  await tap(/^Số xe/)
  // Delays only the next list of fuels, which the choice of the vehicle below requests.
  tenant.answer('App_Material_SortByQuota_All_List', { fault: 'late', seconds: 0.1, times: 1 })
  await user.click((await screen.findAllByRole('option'))[1])
  // The old vehicle's fuel must be gone at once, not only when the new list arrives.
  await expect.poll(() => screen.getByRole('button', { name: /^Nhiên liệu/ }).textContent).toContain('Chọn')
  // A list that is still loading must not be taken for an empty one.
  expect(screen.queryByText(/^Chưa có cây xăng/)).toBeNull()
  // Once the list is there, its first fuel is chosen without a tap.
  await expect.poll(() => screen.getByRole('button', { name: /^Nhiên liệu/ }).textContent).toContain('Dầu DO 0,001S')
  await tap('Tạo phiếu')
  await expect.poll(() => actions(tenant)).toMatchObject([{ Item: { VehicleID: 679, MaterialID: 2 } }])

  await closeApp()
  await openApp('driverFuelRequestDetail', {
    as: 'driver',
    params: { id: -1 },
    // Set before the page opens, because the vehicles are loaded with it.
    prepare: (_, server) => server.answer('App_Vehicle_List', () => []),
  })
  await screen.findByText('Chưa có cây xăng, nhiên liệu hoặc số xe để tạo phiếu.')
  expect(screen.queryByRole('button', { name: 'Tạo phiếu' })).toBeNull()
})

test('an approved receipt is filled with the code; a lost answer does not fill it twice', async () => {
  const id = idOf('requestApproved')
  const { tenant, user } = await openReceipt(id)
  const tap = tapper(user)
  const quantity = await screen.findByPlaceholderText('Nhập số lượng thực tế')
  // The requested quantity is proposed as the quantity filled.
  expect(quantity).toHaveProperty(
    'value',
    String(fuelOf(tenant).find(({ item }) => item.ID === id)!.fuel!.QuantityRequest),
  )
  await user.type(screen.getByPlaceholderText('Nhập số KM hiện tại'), '100')
  // Only the first part of the code, to provoke the refusal.
  await user.type(screen.getByPlaceholderText('Nhập mã xác nhận'), 'dau')
  await tap('Lưu')
  await screen.findByText('Mã xác nhận không đúng!!!')
  await tap('OK')
  // `type` appends, so the field now holds `dau`, the number and a blank. The blank must not spoil
  // the match.
  await user.type(screen.getByPlaceholderText('Nhập mã xác nhận'), `${id} `)
  // Nobody is asked for the amount: the server works it out.
  tenant.alter<FuelReceipt>('Mobile_Driver_ReceiptMaterial_Item', reply => ({ ...reply, Amount: 990_000 }))
  tenant.answer('Mobile_Driver_ReceiptMaterial_Action', { fault: 'lost', times: 1 })
  await tap('Lưu', 'OK')
  // The lost answer must not cost the driver what he has typed.
  expect(screen.getByPlaceholderText('Nhập số KM hiện tại')).toHaveProperty('value', '100')
  await tap('Lưu')
  await expect.poll(() => top.value!.state).toBe('driverFuelRequest')
  // Two saves, but a single 'complete'. The miles are derived from the kilometres: 100 / 1.609344
  // is about 62.14. The code is sent as typed, with its blank.
  expect(actions(tenant)).toMatchObject([
    { ActionType: 'complete', Item: { KMEnd: 100, MileEnd: 100 / 1.609344, confirmPassword: `dau${id} ` } },
  ])
})

test('each list asks for its days and statuses, and keeps its filters', async () => {
  const { tenant, user } = await openApp('driverFuelRequest', {
    as: 'driver',
    // Filters kept from an earlier visit; the first request below must already use them.
    prepare: () => cookiesService.put('fuelRequestComponent', 'fuelRequestComponent', [true, false, true, true]),
  })
  const tap = tapper(user)
  const asked = (list: 'List' | 'HistoryList') => tenant.calls(`Mobile_Driver_ReceiptMaterial_${list}`).at(-1)
  await expect.poll(() => asked('List')).toMatchObject({ filter: { ListStatusID: [1, 4], ListSupplierID: [] } })
  // Clearing the statuses takes effect without a further button, and an empty list is sent.
  await tap(/BỘ LỌC/, 'Trạng thái phiếu (2)', 'Không chọn')
  await expect.poll(() => asked('List')).toMatchObject({ filter: { ListStatusID: [] } })
  await tap(/BỘ LỌC/, 'Cây xăng (0)')
  // A search without a match must say so, and emptying it must bring the stations back.
  const search = await screen.findByPlaceholderText('Tìm kiếm cây xăng')
  await user.type(search, 'biển')
  await screen.findByText('Không có dữ liệu cây xăng')
  await user.clear(search)
  await user.click(await screen.findByRole('option', { name: 'Cửa hàng xăng dầu Bến Lức' }))
  // Repair shops come in the same list from the server but don't belong among the stations.
  expect(screen.queryByRole('option', { name: 'Gara Hưng Phú' })).toBeNull()
  // Unlike the statuses, the choice of stations is confirmed with a button here before the request
  // is checked.
  await tap('Áp dụng')
  await expect.poll(() => asked('List')).toMatchObject({ filter: { ListSupplierID: [702] } })

  await closeApp()
  const history = await openApp('driverFuelHistory', {
    as: 'driver',
    // Sets the tenant's setting before the history opens, since its first request is the one
    // examined.
    prepare: () => void Object.assign(settingService.data, { IsWembrix: true }),
  })
  // `toEqual` also rejects additional filter keys. The period runs from noon 30 days ago to noon
  // tomorrow.
  await expect
    .poll(() => history.tenant.calls('Mobile_Driver_ReceiptMaterial_HistoryList').at(-1))
    .toEqual({
      filter: { DateFrom: dayAt(-30, 12), DateTo: dayAt(1, 12), ListStatusID: [3, 6, 7], ListSupplierID: [] },
    })
})

test('the salary compares what was asked for; a refused note stays to be put right', async () => {
  const { tenant, user } = await openApp('driverFuelHistory', {
    as: 'driver',
    params: { isInsideSalaryReceiptTabs: true },
  })
  const tap = tapper(user)
  await screen.findAllByText('Số tiền đã duyệt')
  // Inside the salary tabs the history also asks for statuses 1, 4 and 5, and tells the server
  // that it is the driver's fee view.
  expect(tenant.calls('Mobile_Driver_ReceiptMaterial_HistoryList')).toMatchObject([
    { isViewDriverFee: true, filter: { ListStatusID: [7, 6, 3, 1, 4, 5] } },
  ])
  tenant.answer('Mobile_Driver_ReceiptMaterial_Action', { fault: 'refused', times: 1 })
  await tap('Sửa ghi chú')
  const note = await screen.findByPlaceholderText('Nhập ghi chú của tài xế')
  await user.clear(note)
  await user.type(note, 'Đi Cà Mau')
  await tap('Lưu', 'OK')
  // Only text inside a card counts. After the refusal the card must still show the old note, while
  // the field keeps the new one.
  expect(screen.queryAllByText('Đi Cà Mau').filter(found => found.closest('.card'))).toEqual([])
  expect(note).toHaveProperty('value', 'Đi Cà Mau')
  await tap('Lưu')
  // The second attempt is accepted, and exactly one card changes.
  await expect.poll(() => screen.queryAllByText('Đi Cà Mau').filter(found => found.closest('.card')).length).toBe(1)
})

test('where the office hides the filters, old ones are forgotten', async () => {
  const { tenant } = await openApp('driverFuelHistory', {
    as: 'driver',
    prepare(_, server) {
      // A station remembered from the time when the filters were still shown. The driver could no
      // longer see or clear it, so the request must not use it.
      cookiesService.put('fuelHistoryComponent', 'popupdataSupplier', [701])
      server.answer('App_SYSSettingSystem', () => ({ IsMobileHideFilterFuelRequestAndFuelHistory: true }))
    },
  })
  await expect
    .poll(() => tenant.calls('Mobile_Driver_ReceiptMaterial_HistoryList').at(-1))
    .toMatchObject({ filter: { ListSupplierID: [] } })
  expect(screen.queryByRole('button', { name: /BỘ LỌC/ })).toBeNull()
})

test('fuel that a second phone has filled is not taken for the figures of this one', async () => {
  const id = idOf('requestApproved')
  const { tenant, user } = await openReceipt(id)
  const tap = tapper(user)
  await user.type(await screen.findByPlaceholderText('Nhập số KM hiện tại'), '100')
  await user.type(screen.getByPlaceholderText('Nhập mã xác nhận'), `dau${id}`)
  // Unlike 'lost' above, the outcome is set by hand: the lines below write into the server's
  // record what another phone would have filled.
  tenant.answer('Mobile_Driver_ReceiptMaterial_Action', { fault: 'cut', times: 1 })
  await tap('Lưu', 'OK')
  const filled = fuelOf(tenant).find(({ item }) => item.ID === id)!
  // Quantity and kilometres differ from this phone's entry, so finding the receipt done doesn't
  // prove that this phone did it.
  Object.assign(filled, { state: 'done', fuel: { ...filled.fuel, Quantity: 7, KMEnd: 90 } })
  await tap('Lưu')
  await screen.findByText(/^Không rõ nội dung gửi lần trước/)
  await tap('OK', 'Lưu')
  await screen.findByText(/vừa được thay đổi/)
  // The page stays open, no second action goes out, and the other phone's 90 km are not
  // overwritten with 100.
  expect([top.value!.state, actions(tenant).length, filled.fuel!.KMEnd]).toEqual(['driverFuelRequestDetail', 1, 90])
})

test('a note that the server keeps as null is no entry of the driver, and what the office writes there stays', async () => {
  const id = idOf('toCorrect')
  // Writes straight into the server's record, as the office would.
  const noteIn = (DriverNote: string | null, tenant: Parameters<typeof fuelOf>[0]) =>
    void Object.assign(fuelOf(tenant).find(({ item }) => item.ID === id)!.fuel!, { DriverNote })
  const { tenant, user } = await openApp('driverFuelRequestDetail', {
    as: 'driver',
    params: { id },
    // The null has to be in place before the form loads the receipt.
    prepare: site => noteIn(null, { tenants: [site] }),
  })
  const quantity = await screen.findByPlaceholderText('Nhập số lượng')
  // Null and an empty field are the same here: nothing was entered, so there is nothing to save.
  expect(screen.getByRole('button', { name: 'Lưu' })).toHaveProperty('disabled', true)
  // Changes another field, to make saving possible without touching the note.
  await user.type(quantity, '5')
  noteIn('Đổ ở Bến Lức', tenant)
  // This save only brings the newer receipt into the form. The single action checked at the end
  // belongs to the next save.
  await tapper(user)('Lưu', 'OK')
  await screen.findByDisplayValue('Đổ ở Bến Lức')
  await tapper(user)('Lưu')
  // The note goes out as the office wrote it, not as the null that was loaded first.
  await expect.poll(() => actions(tenant)).toMatchObject([{ Item: { DriverNote: 'Đổ ở Bến Lức' } }])
})
