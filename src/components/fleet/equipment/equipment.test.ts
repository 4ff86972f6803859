/*
 * Drives the equipment request through the whole app against a test server, by pressing buttons
 * and typing as a driver would. The checks look at the screen, at the calls that the server
 * received and at the receipts it stored, so that a repeated or malformed request shows up even if
 * the screen looks right. The steps within a test build on each other and cannot be reordered.
 */
import { screen } from '@testing-library/dom'
import { expect, test } from 'vitest'
import { receiptsOf } from '../../../../server/data/receipts'
import { tenants } from '../../../../server/data/tenants'
import { createTenant } from '../../../../server/tenant'
import { closeApp, openApp, tapper, type TestTenant } from '../../../../tests/open-app'
import type { EquipmentRequest } from '@/records/fleet-requests'
import { top } from '@/services/navigation'

const sent = (tenant: TestTenant) =>
  tenant.calls('Mobile_Driver_ReceiptExportSuggest_Action') as { ActionType: string; Item: EquipmentRequest }[]

test('two devices are asked for, once, whatever the line does; a new type lets go of the device of the old one', async () => {
  const { tenant, user } = await openApp('driverFleetRequest', { as: 'yelvo' })
  async function tap(...names: (string | RegExp)[]) {
    // Where several buttons share a name, the last in the document is pressed.
    for (const name of names) await user.click((await screen.findAllByRole('button', { name })).at(-1)!)
  }
  async function choose(field: RegExp, name: string) {
    await tap(field)
    await user.click(await screen.findByRole('option', { name }))
  }
  // The field is cleared first, so that a second entry replaces the earlier one: 130000 after
  // 120000 would otherwise be appended to it.
  const type = async (hint: string, text: string) => {
    await user.clear(screen.getByPlaceholderText(hint))
    await user.type(screen.getByPlaceholderText(hint), text)
  }
  // Reads what the server has stored, not what was sent, to tell a request filed twice from one
  // filed once.
  const filed = () => receiptsOf(tenant.tenants.find(({ id }) => id === 'yelvo')!).filter(({ equipment }) => equipment)

  await tap('Tạo yêu cầu')
  await user.click(await screen.findByRole('option', { name: 'Đề nghị cấp thiết bị' }))
  await tap('Lưu', 'XÁC NHẬN')
  await screen.findByText('Vui lòng thêm thiết bị cần xuất.')
  await tap('OK', 'Thêm thiết bị')
  await choose(/^Loại thiết bị/, 'Lốp xe')
  await choose(/^Thiết bị/, 'Lốp 11R22.5')
  await choose(/^Tình trạng/, 'Cần thay')
  await type('Nhập số KM ban đầu', '130000')
  await tap('THÊM MỚI')
  await screen.findByText('Vui lòng nhập số KM hiện tại.')
  await tap('OK')
  await type('Nhập số KM hiện tại', '120000')
  await tap('THÊM MỚI')
  await screen.findByText('Số KM ban đầu không được lớn hơn số KM hiện tại.')
  await tap('OK')
  // Raises the current distance from 120000 to 130000, equal to the initial one, which is the
  // lowest value that the form accepts.
  await type('Nhập số KM hiện tại', '130000')
  await tap('THÊM MỚI', 'CHI TIẾT')

  // Changes the group of the stored line and then cancels. The form works on a copy, so the tyre
  // must still be in group 1 when the request is sent further down.
  await choose(/^Loại thiết bị/, 'Dụng cụ chằng buộc')
  await tap('CHỈNH SỬA')
  await screen.findByText('Vui lòng chọn thiết bị.')
  await tap('OK', 'HUỶ BỎ', 'Thêm thiết bị')
  await choose(/^Loại thiết bị/, 'Dụng cụ chằng buộc')
  await choose(/^Thiết bị/, 'Bạt phủ')
  await choose(/^Tình trạng/, 'Mới')
  // Zero for both distances has to count as an entry, not as a missing value.
  await type('Nhập số KM ban đầu', '0')
  await type('Nhập số KM hiện tại', '0')
  await tap('THÊM MỚI')

  // The answer to the first attempt is lost, so the driver closes the message and confirms again.
  // That must not file a second request.
  tenant.answer('Mobile_Driver_ReceiptExportSuggest_Action', { fault: 'lost', times: 1 })
  await tap('XÁC NHẬN', 'OK', 'XÁC NHẬN')
  await screen.findByText('Thao tác thành công !!!')
  await expect.poll(() => top.value!.state).toBe('driverFleetRequest')
  const [tyre, cover] = [
    { EquipmentTypeName: 'Lốp 11R22.5', GroupOfEquipmentID: 1, EquipmentStatusID: '3', BaseValue: 130_000 },
    { EquipmentTypeName: 'Bạt phủ', GroupOfEquipmentID: 2, EquipmentStatusID: '1', CurrentValue: 0 },
  ]
  // Extra properties are ignored by toMatchObject, but the length of an array is not: exactly one
  // call with two lines passes. No step chose a stock, so StockID 1 comes from the preselected
  // first row.
  expect(sent(tenant)).toMatchObject([{ ActionType: 'add', Item: { StockID: 1, ListDetail: [tyre, cover] } }])
  expect(filed()).toHaveLength(1)

  await user.click((await screen.findAllByRole('button', { name: 'CHI TIẾT' }))[0])
  await screen.findByText('CHỈNH SỬA YÊU CẦU XUẤT THIẾT BỊ')
  // The first button belongs to the tyre, which leaves the cover as the only line in the edit.
  await user.click(screen.getAllByRole('button', { name: 'Xóa thiết bị' })[0])
  await tap('Đồng ý', 'XÁC NHẬN')
  await expect.poll(() => sent(tenant).at(-1)).toMatchObject({ ActionType: 'edit', Item: { ListDetail: [cover] } })
})

test('nothing is offered that could not be sent: on an approved request, and without a stock', async () => {
  // This tenant serves only to look up an ID. The lookup works as long as the app's own server is
  // filled with the same receipts.
  const site = createTenant(tenants.find(({ id }) => id === 'yelvo')!)
  const approved = receiptsOf(site).find(
    ({ kind, state }) => kind === 'TypeOfReceiptTransferSuggest' && state === 'requestApproved',
  )!
  await openApp('driverFleetRequestDelivery', { as: 'yelvo', params: { id: approved.item.ID } })
  await screen.findByText('XEM YÊU CẦU XUẤT THIẾT BỊ')
  await screen.findByText('Dây tăng đơ 5 m')
  // Absence proves something only once the record is on the screen, hence the two waits before
  // this loop.
  for (const name of ['Thêm thiết bị', 'Xóa thiết bị', 'Xóa phiếu', 'XÁC NHẬN'])
    expect(screen.queryByRole('button', { name })).toBeNull()
  expect(screen.getByRole('button', { name: /^Kho phụ tùng/ }).ariaDisabled).toBe('true')

  await closeApp()
  await openApp('driverFleetRequestDelivery', {
    as: 'yelvo',
    params: { id: -1 },
    // Only the list of stocks is emptied, since one list without a choice is enough to block the
    // form.
    prepare: (_, server) => server.answer('Stock_List', () => ({ Data: [] })),
  })
  await screen.findByText('Chưa có số xe / số romooc hoặc kho phụ tùng để tạo phiếu.')
  for (const name of ['Thêm thiết bị', 'XÁC NHẬN']) expect(screen.queryByRole('button', { name })).toBeNull()
})

test('a device that came without its condition is given one, and never the text "null"', async () => {
  const site = createTenant(tenants.find(({ id }) => id === 'yelvo')!)
  const { ID } = receiptsOf(site).find(
    ({ kind, state }) => kind === 'TypeOfReceiptTransferSuggest' && state === 'new',
  )!.item
  const { tenant, user } = await openApp('driverFleetRequestDelivery', {
    as: 'yelvo',
    params: { id: ID },
    // Strips the condition from each line of the reply, which leads formOf to select none.
    prepare: (_, server) =>
      server.alter<EquipmentRequest>('Mobile_Driver_ReceiptExportSuggest_Item', reply => ({
        ...reply,
        ListDetail: reply.ListDetail!.map(line => ({ ...line, EquipmentStatusID: null, EquipmentStatusName: null })),
      })),
  })
  const tap = tapper(user)
  await tap('CHI TIẾT', 'CHỈNH SỬA')
  await screen.findByText('Vui lòng chọn tình trạng của thiết bị.')
  await tap('OK', /^Tình trạng/)
  await user.click(await screen.findByRole('option', { name: 'Mới' }))
  await tap('CHỈNH SỬA', 'XÁC NHẬN')
  // The ID is sent as text, because it is a key of the server's table of conditions.
  await expect.poll(() => sent(tenant)).toMatchObject([{ Item: { ListDetail: [{ EquipmentStatusID: '1' }] } }])
})
