/*
 * Drives the returns of a customer's trip through the rendered page: creating an order, changing
 * partner, and recounting or deleting lines. Each test opens a trip with openOwnTrip and finds its
 * controls by role and Vietnamese label. It then checks what is on the screen, what tenant.calls
 * lists or what the trip's record holds. Failures are set up with tenant.answer just before the
 * step that should meet them, for one call at a time.
 */
import { screen, waitFor, within } from '@testing-library/dom'
import { expect, test, vi } from 'vitest'
import { openOwnTrip } from '../../../../tests/customer-trip'
import { closed } from '../../../../tests/managed-trip'
import type { CustomerGoodsLine } from '@/records/customer-trips'
import type { DITOMaster } from '@/records/distribution'
import { goBack } from '@/services/navigation'

const post = 'Customer_Distribution_GroupReturn_Action'
type User = Awaited<ReturnType<typeof openOwnTrip>>['user']

/** Goes as far as the question for quantities. */
async function choose({ user, tap }: Awaited<ReturnType<typeof openOwnTrip>>, ...goods: RegExp[]) {
  await user.click(await screen.findByRole('tab', { name: /^HÀNG TRẢ VỀ/ }))
  await tap('Tạo đơn', 'Thêm hàng hóa')
  for (const name of goods) await user.click(await screen.findByRole('option', { name }))
  await tap('Tiếp theo')
  // Later lookups are bound to this dialog, so they can't match fields elsewhere on the page.
  return within(await screen.findByRole('dialog', { name: 'Nhập số lượng' }))
}
async function fill(user: User, field: HTMLElement, text: string) {
  // Without clearing, the typed text would be added to what the field already holds, such as a
  // starting 0.
  await user.clear(field)
  await user.type(field, text)
}
const refused = async (text: string) => {
  await screen.findByText(text)
  screen.getByRole('button', { name: 'OK' }).click()
  // Waits until the message is gone. Otherwise a test that expects the same text again, as the one
  // for signed lines does three times, could find the old message.
  await waitFor(() => expect(screen.queryByText(text)).toBeNull())
}

test('crates go back the way the goods came; after a lost answer there is one order, and its driver has it', async () => {
  const opened = await openOwnTrip()
  const { user, tap, tenant, record } = opened
  const counts = await choose(opened, /^Két nhựa 24/, /^Giấy vụn/)
  // The exact name with the star matches one field: the crates demand a count, while the scrap has
  // only a plain count and a starred weight.
  await fill(user, counts.getByRole('textbox', { name: 'Số lượng *' }), '3')
  await tap('Lưu')
  await refused('Vui lòng nhập Tấn > 0 cho hàng hóa: Giấy vụn, bìa cứng')
  await fill(user, counts.getByRole('textbox', { name: 'Tấn *' }), '0.5')
  await tap('Lưu')
  // The first number counts products, not pieces: two products, with 3 crates and 0.5 tons between
  // them.
  await screen.findByText('Hàng hóa trả về: 2 | Số lượng: 3 | Tấn: 0.5 | Khối: 0')

  // Here the order is made although its answer gets lost. The second 'Lưu' must therefore end in
  // success without a second order, which the expected list with a single call checks.
  tenant.answer(post, { fault: 'lost', times: 1 })
  await tap('Lưu')
  await refused('Lỗi: "Mất kết nối Internet !!!"')
  await tap('Lưu')
  await screen.findByText('Đã tạo thành công đơn hàng')
  await closed()
  const [line] = record.ListGroupProduct.filter(({ CustomerID }) => CustomerID === 11)
  // The ends are swapped on purpose: the place to which the goods were brought is where the return
  // starts.
  const [from, to] = [line.CATLocationToID, line.CATLocationFromID]
  const places = { CusPartFromID: from, CatLocationFromID: from, LocationFromID: from }
  expect(tenant.calls(post)).toMatchObject([
    {
      action: {
        ActionType: 'createOrderReturn',
        MasterID: record.ID,
        ListObjGroupProduct: [
          { ...places, CusPartID: to, CatLocationToID: to, LocationToID: to, ProductID: 61, Quantity: 3, Ton: 0 },
          { ProductID: 68, Quantity: 0, Ton: 0.5 },
        ],
      },
    },
  ])
  expect(record.ListGroupProductReturn).toHaveLength(2)
  await screen.findByRole('tab', { name: 'HÀNG TRẢ VỀ 2' })
})

test('what is given up is asked about; the next order is a new one', async () => {
  const opened = await openOwnTrip()
  const { user, tap, tenant, record } = opened
  const counts = await choose(opened, /^Két nhựa 24/)
  await fill(user, counts.getByRole('textbox', { name: 'Số lượng *' }), '3')
  await tap('Lưu')
  // Unlike the lost answer above, this fault leaves no order behind, as the record at the end
  // shows: it holds only the red crates.
  tenant.answer(post, { fault: 'cut', times: 1 })
  await tap('Lưu')
  await refused('Lỗi: "Mất kết nối Internet !!!"')
  // Leaving raises a question first. After 'Quay lại' the draft with its one product is still
  // there; only 'Hủy Bỏ' and 'Xác nhận' give it up.
  goBack()
  await tap('Quay lại')
  await screen.findByText(/^Hàng hóa trả về: 1/)
  await tap('Hủy Bỏ', 'Xác nhận')
  await closed()
  const again = await choose(opened, /^Két nhựa 20/)
  await fill(user, again.getByRole('textbox', { name: 'Số lượng *' }), '4')
  // The first 'Lưu' takes over the quantities, the second sends the order.
  await tap('Lưu', 'Lưu')
  await screen.findByText('Đã tạo thành công đơn hàng')
  expect(record.ListGroupProductReturn?.map(({ ProductName }) => ProductName)).toEqual(['Két nhựa 20 chai đỏ'])
})

test('another partner has other points: while there are none nothing is sent', async () => {
  const opened = await openOwnTrip()
  const { user, tap, tenant } = opened
  const counts = await choose(opened, /^Két nhựa 24/)
  await fill(user, counts.getByRole('textbox', { name: 'Số lượng *' }), '3')
  await tap('Lưu')
  const places = 'Customer_Distribution_ListLocation'
  tenant.answer(places, { fault: 500, times: 1 })
  await tap(/^Đối tác nhận/)
  await user.click(await screen.findByRole('option', { name: /Nhà phân phối Sóc Trăng/ }))
  // The third call is the one for the new partner's points, and it fails. The list was emptied
  // before the call and stays empty without a message, so the next save has no point to send.
  await vi.waitFor(() => expect(tenant.calls(places)).toHaveLength(3))
  await tap('Lưu')
  await refused('Bạn phải chọn tên điểm nhận')
  expect(tenant.calls(post)).toEqual([])
  // Opening the list by hand loads the points again. The fault was for one call only, so this time
  // they arrive.
  await tap(/^Tên điểm nhận/)
  await user.click(await screen.findByRole('option', { name: /Nhà phân phối Sóc Trăng/ }))
  await tap('Lưu')
  await screen.findByText('Đã tạo thành công đơn hàng')
})

test('where a tenant only counts, scrap is weighed all the same', async () => {
  const counts = await choose(await openOwnTrip({ tenant: { IsRusko: true } }), /^Giấy vụn/, /^Bình nước/)
  const names = counts.getAllByRole('textbox').map(field => field.closest('label')!.firstChild!.textContent)
  // The plain fields for weight and volume are gone for both products; only the scrap keeps a
  // weight, because its packing type demands it.
  expect(names).toEqual(['Số lượng', 'Số lượng', 'Tấn *'])
})

/** Two lines that go back; the second has a document, or a signed one. */
const withReturns = (DITOPODStatusID: number) => (trip: DITOMaster) =>
  (trip.ListGroupProductReturn = trip.ListGroupProduct.slice(0, 2).map((line, i) => ({
    ...line,
    ...({
      ID: i + 1,
      OrderCode: `TH${i}`,
      ProductName: `Két ${i}`,
      QuantityReturn: 5,
      DITOPODStatusID,
    } as Partial<CustomerGoodsLine>),
  })))

test('lines are counted again and deleted until they are signed', async () => {
  // Status 1 means that a document exists but is not signed, so both changes are still allowed,
  // and deleting warns about the document.
  const { user, tap, tenant, record } = await openOwnTrip({
    settings: { IsMobileTruckUseEPOD: true },
    change: withReturns(1),
  })
  await user.click(await screen.findByRole('tab', { name: /^HÀNG TRẢ VỀ/ }))
  await tap('Sửa TH0 Két 0', 'Chỉnh sửa sản lượng')
  await fill(user, await screen.findByRole('textbox', { name: 'Sản lượng trả về' }), '2.5')
  tenant.answer(post, { fault: 'refused', text: 'Xe đã rời điểm', times: 1 })
  await tap('Lưu')
  await refused('Xe đã rời điểm')
  // After the refusal the dialog is still open with 2.5 in it, so saving again needs no new input.
  await tap('Lưu')
  await closed()
  expect(record.ListGroupProductReturn![0].QuantityReturn).toBe(2.5)

  await tap('Sửa TH0 Két 0', 'Xóa chi tiết đơn')
  await screen.findByText(/^Đơn đã tạo chứng từ điện tử/)
  tenant.answer(post, { fault: 'cut', times: 1 })
  // 'OK' closes the error of the cut deletion. The line is still listed, so the whole path from
  // the menu to 'Đồng ý' is walked a second time.
  await tap('Đồng ý', 'OK', 'Sửa TH0 Két 0', 'Xóa chi tiết đơn', 'Đồng ý')
  await screen.findByRole('tab', { name: 'HÀNG TRẢ VỀ 1' })
  // Only the last call is compared, since the recount went to the same URL before it.
  expect(tenant.calls(post).at(-1)).toEqual({
    action: { ActionType: 'deleteGroupReturn', MasterID: record.ID, ListID: [1] },
  })
})

test('what is signed stays as it is', async () => {
  // Status 2 is above the one for an unsigned document, so the lines count as signed.
  const { user, tap, tenant } = await openOwnTrip({ settings: { IsMobileTruckUseEPOD: true }, change: withReturns(2) })
  await user.click(await screen.findByRole('tab', { name: /^HÀNG TRẢ VỀ/ }))
  for (const action of ['Xóa chi tiết đơn', 'Chỉnh sửa sản lượng', 'Thêm chi tiết đơn']) {
    await tap('Sửa TH0 Két 0', action)
    await refused('Không được phép chỉnh sửa đơn đã ký điện tử')
  }
  // Adding goods would begin by loading partners. No such call shows that the refusal came before
  // sendBack ran.
  expect(tenant.calls('Customer_Distribution_ListDistributor')).toEqual([])
})
