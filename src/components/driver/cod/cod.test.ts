/*
 * Takes a driver through the cash he collects on delivery: filtering orders, packing them,
 * changing one and opening its invoice. The tests act on the screen, then compare the posts the
 * server received with its own records. Many of them change a record behind an open screen, or
 * lose or refuse an answer, to show that nothing is packed or saved twice and that nothing the
 * driver entered is lost.
 */
import { screen, within } from '@testing-library/dom'
import { expect, test, vi } from 'vitest'
import { handoverOf } from '../../../../server/data/cod'
import { sampleAccounts } from '../../../../server/data/accounts'
import type { Tenant } from '../../../../server/tenant'
import { openApp, type OpenOptions } from '../../../../tests/open-app'
import { codStatus, type CODOrder } from '@/records/cod'
import { dates } from '@/services/dates'
import { top } from '@/services/navigation'
import { cookiesService } from '@/services/storage/cookies.service'

const driver = sampleAccounts().find(({ userName }) => userName === 'collects')!
/**
 * Returns the server's own order objects, so a test that assigns to one changes what the app is
 * told next.
 */
const ordersOf = (tenant: Tenant) => handoverOf(tenant, driver).collected.map(({ order }) => order)

async function open(options: Partial<OpenOptions<'manage_order_cod'>> = {}) {
  // Filled in by `prepare`, which has run by the time `openApp` resolves; `orders` depends on
  // that.
  let site!: Tenant
  const { tenant, user } = await openApp('manage_order_cod', {
    as: 'collects',
    ...options,
    // Stands after the spread and so replaces the caller's `prepare`, which is therefore called
    // from here.
    prepare(own, server) {
      site = own
      options.prepare?.(own, server)
    },
  })
  const tap = async (...names: (string | RegExp)[]) => {
    for (const name of names) await user.click((await screen.findAllByRole('button', { name })).at(-1)!)
  }
  // The filter of the latest request for the list. Tests poll it, since a new choice reaches the
  // server only after a while.
  const asked = () => (tenant.calls('Distribution_DriverCOD_ListOrder') as { filter: object }[]).at(-1)!.filter
  return { tenant, user, tap, asked, site, orders: () => ordersOf(site) }
}
/** Ticks the first orders of the list. */
async function tick(user: { click(element: Element): Promise<void> }, count: number) {
  // The boxes below are read without waiting, so the list has to be there first.
  await screen.findByRole('checkbox', { name: 'Tất cả' })
  const boxes = screen.getAllByRole('checkbox', { name: /^SO/ }).slice(0, count)
  for (const box of boxes) await user.click(box)
  // The boxes are labelled with the order codes, which lets tests find the same orders in the
  // server's data.
  return boxes.map(box => box.getAttribute('aria-label')!)
}

test('a driver packs two collected orders, adds a third, removes one and completes the package', async () => {
  const { tenant, user, tap, asked, orders } = await open()
  await tap('Thêm đơn vào gói')
  // Packing narrows the list by itself, before the driver has chosen anything.
  await expect.poll(asked).toMatchObject({ TypeOfData: 1, ListStatusID: [33], ListTypeOfContractPaymentID: [760] })
  // Nothing is ticked yet, so this must lead to a message and not to an empty package.
  await tap('Tiếp tục')
  await screen.findByText('Vui lòng chọn ít nhất 1 đơn để tiếp tục.')
  await tap('OK')
  const codes = await tick(user, 2)
  await tap('Tiếp tục')
  await screen.findByText('Mới tạo')
  // A function, because the package changes under the test. The ID comes from the screen on top,
  // so it may be called only while the package is open.
  const packed = () => orders().filter(({ CODConfirmationID }) => CODConfirmationID === Number(top.value!.params.ID))
  expect(packed().map(({ OrderCode }) => OrderCode)).toEqual(codes)

  await tap('Thêm đơn vào gói')
  const third = (await screen.findAllByRole('checkbox', { name: /^SO/ }))[0]
  // Orders that are already in the package must not be offered again.
  expect(codes).not.toContain(third.getAttribute('aria-label'))
  await user.click(third)
  await tap('Thêm')
  await screen.findByText(`Đơn hàng ${third.getAttribute('aria-label')} đã được thêm vào gói`)
  // Declining the question must post nothing; only the second round, with 'Đồng ý', removes the
  // order.
  await tap(`Xóa ${codes[0]}`, 'Hủy')
  expect(tenant.calls('Distribution_DriverCOD_Package_Delete')).toEqual([])
  await tap(`Xóa ${codes[0]}`, 'Đồng ý')
  // Two packed, one added, one removed: 2 + 1 - 1 = 2.
  await expect.poll(() => packed().length).toBe(2)

  await tap('Xác nhận hoàn tất')
  await screen.findByText('Đã hoàn tất')
  // A completed package is closed to changes, so all three kinds of button disappear.
  expect(screen.queryByRole('button', { name: /^(Xóa|Thêm|Xác nhận)/ })).toBeNull()
  await tap('Quay lại')
  expect((await screen.findByRole('tab', { selected: true })).textContent?.trim()).toBe('GÓI ĐƠN HÀNG')
  expect(cookiesService.get('manageOrderTabComponent', 'prevTabIndex')).toBe(0)
})

test.each(['lost', 'cut'] as const)('orders whose packing is %s make one package', async fault => {
  const { tenant, user, tap, site } = await open()
  const before = handoverOf(site, driver).packages.length
  await tap('Thêm đơn vào gói')
  await tick(user, 2)
  tenant.answer('Distribution_DriverCOD_Package_Save', { fault, times: 1 })
  await tap('Tiếp tục', 'OK')
  // The ticks must outlive the failure, or the second 'Tiếp tục' would have nothing to pack.
  expect(screen.getAllByRole('checkbox', { name: /^SO/, checked: true })).toHaveLength(2)
  await tap('Tiếp tục')
  await screen.findByText('Mới tạo')
  // A lost answer means that the package exists, so the second try recognises it and posts
  // nothing: 1 call. A cut post never arrived and is sent again: 2 calls. Either way there is one
  // package more than before.
  expect(tenant.calls('Distribution_DriverCOD_Package_Save')).toHaveLength(fault === 'cut' ? 2 : 1)
  expect(handoverOf(site, driver).packages).toHaveLength(before + 1)
})

test('after a refusal only what can still be packed is listed, and stays ticked', async () => {
  const { user, tap, orders } = await open()
  await tap('Thêm đơn vào gói')
  const [packed, free] = await tick(user, 2)
  const find = (code: string) => orders().find(({ OrderCode }) => OrderCode === code)!
  // Puts the first ticked order into another package behind the open screen, which makes the
  // server refuse the pair.
  find(packed).CODConfirmationID = 5
  await tap('Tiếp tục')
  await screen.findByText(/đã thuộc gói khác/)
  await tap('OK')
  // The list is read again after the refusal: the packed order drops out, while the free one keeps
  // its tick and can be sent without choosing again.
  await expect.poll(() => screen.queryByRole('checkbox', { name: packed })).toBeNull()
  const ticked = screen.getAllByRole('checkbox', { name: /^SO/, checked: true })
  expect(ticked.map(box => box.getAttribute('aria-label'))).toEqual([free])
  await tap('Tiếp tục')
  await screen.findByText('Mới tạo')
  expect(find(free).CODConfirmationID).toBe(Number(top.value!.params.ID))
})

test('orders are found by what the driver has chosen, and packing has choices of its own', async () => {
  const { user, tap, asked, tenant } = await open()
  const today = dates.getDate(new Date())
  await screen.findAllByText('Đã thu khách hàng')
  // Without any choice the period runs from yesterday to tomorrow. Date type 4 is ATA, the one
  // that `dateTypes` marks with `isCheck`.
  expect(asked()).toMatchObject({
    DateFrom: dates.addDay(today, -1).toISOString(),
    DateTo: dates.addDay(today, 1).toISOString(),
    TypeOfDate: 4,
    TypeOfData: 0,
    ListStatusID: [],
    ListTypeOfContractPaymentID: [],
    ListLocationToID: [],
    TypeSearch: 1,
    Search: '',
  })
  await tap(/BỘ LỌC/, 'Theo trạng thái COD đơn hàng (0)')
  await user.click(await screen.findByRole('option', { name: 'Chưa thu khách hàng' }))
  await tap('Áp dụng')
  await expect.poll(asked).toMatchObject({ ListStatusID: [30] })
  // The choice is also kept in a cookie, as the bare list of IDs.
  expect(cookiesService.get('orderListComponent', 'popupdataCODManagementStatus')).toEqual([30])
  await tap(/BỘ LỌC/, 'Theo loại ngày (1)')
  // Unlike the statuses, a date type takes effect at once, without 'Áp dụng'.
  await user.click(await screen.findByRole('option', { name: 'ETD' }))
  await expect.poll(asked).toMatchObject({ TypeOfDate: 1 })

  // Counted before typing, to show that neither the letters nor a change of the search kind asks
  // the server. Changing the kind also empties the field; only Enter searches.
  const before = tenant.calls('Distribution_DriverCOD_ListOrder').length
  await user.type(screen.getByPlaceholderText('Nhập mã đơn hàng'), 'SO1')
  await user.selectOptions(screen.getByLabelText('Tìm theo'), 'Tên điểm giao')
  expect(screen.getByPlaceholderText<HTMLInputElement>('Nhập tên điểm giao').value).toBe('')
  expect(tenant.calls('Distribution_DriverCOD_ListOrder')).toHaveLength(before)
  await user.type(screen.getByPlaceholderText('Nhập tên điểm giao'), 'Đại lý{Enter}')
  await expect.poll(asked).toMatchObject({ TypeSearch: 3, Search: 'Đại lý', ListStatusID: [30] })

  await tap('Thêm đơn vào gói')
  // Date type and search text carry over into packing, but the status chosen in the list, 30,
  // gives way to packing's own 33. That is why the filter there offers neither status nor payment.
  await expect.poll(asked).toMatchObject({ TypeOfDate: 1, Search: 'Đại lý', ListStatusID: [33] })
  await tap(/BỘ LỌC/)
  await screen.findByRole('button', { name: 'Theo loại ngày (1)' })
  expect(screen.queryByRole('button', { name: /^Theo (trạng thái|phương thức)/ })).toBeNull()
})

// The last column holds what the two fields show as fixed text; `undefined` means that there is no
// such input, as the driver can still choose. A collected order fixes the status only, a packed
// one fixes both.
test.each<[string, Partial<CODOrder>, fixed: (string | undefined)[]]>([
  ['not collected', { StatusID: codStatus.notCollected }, [undefined, undefined]],
  ['collected', { StatusID: codStatus.collected }, ['Đã thu khách hàng', undefined]],
  ['packed', { StatusID: codStatus.notCollected, CODConfirmationID: 5 }, ['Chưa thu khách hàng', 'Tiền mặt']],
])('what may be changed of an order that is %s', async (_, marks, [status, payment]) => {
  const { tenant, user, tap } = await open({ prepare: site => void Object.assign(ordersOf(site)[0], marks) })
  await screen.findAllByText('Đã thu khách hàng')
  await user.click(screen.getAllByRole('button', { name: 'Chỉnh sửa' })[0])
  const dialog = await screen.findByRole('dialog', { name: 'Chi tiết đơn hàng' })
  const fixed = (label: string) =>
    within(dialog).queryByLabelText<HTMLInputElement>(label, { selector: 'input' })?.value
  expect([fixed('Trạng thái COD đơn hàng'), fixed('Phương thức thanh toán')]).toEqual([status, payment])
  await user.type(within(dialog).getByLabelText('Ghi chú thu'), 'Thiếu tiền lẻ')
  // Refuses the first save only. The form must stay open with the note in it, so that the second
  // 'Lưu' can send it.
  tenant.answer('Distribution_DriverCOD_Save', { fault: 'refused', times: 1, text: 'Đã khóa sổ.' })
  await tap('Lưu')
  await screen.findByText('Đã khóa sổ.')
  await tap('OK')
  expect(screen.getByDisplayValue('Thiếu tiền lẻ')).toBeTruthy()
  await tap('Lưu')
  await screen.findByText('Thao tác thành công !!!')
  // The post carries the order's other fields along with the note, so the marks set at the start
  // must come back unchanged.
  expect(tenant.calls('Distribution_DriverCOD_Save').at(-1)).toMatchObject({
    item: { ...marks, ConfirmNote: 'Thiếu tiền lẻ', OrderCode: expect.any(String), CODPlan: expect.any(Number) },
  })
})

test('what accountants change of an order under the open form is told once, and stays', async () => {
  const { tenant, user, tap, orders } = await open()
  await screen.findAllByText('Đã thu khách hàng')
  // Remembers the first card's text, because the order behind it is looked up by its code and not
  // by its place in the data.
  const card = document.querySelector('.card')!.textContent!
  await user.click(screen.getAllByRole('button', { name: 'Chỉnh sửa' })[0])
  await user.type(await screen.findByLabelText('Ghi chú thu'), 'Thiếu tiền lẻ')
  const order = orders().find(({ OrderCode }) => card.includes(OrderCode))!
  // Happens while the form is open and the note already typed, so the form now holds an outdated
  // status.
  Object.assign(order, { StatusID: codStatus.sent, CODConfirmationID: 5 })
  await tap('Lưu')
  await screen.findByText(/^Đơn hàng vừa được thay đổi.*Đã gửi kế toán/s)
  // The first 'Lưu' only tells of the change. The second posts the accountants' status and package
  // together with the driver's note, so neither side's work is overwritten.
  expect(tenant.calls('Distribution_DriverCOD_Save')).toEqual([])
  await tap('OK', 'Lưu')
  await screen.findByText('Thao tác thành công !!!')
  expect(tenant.calls('Distribution_DriverCOD_Save')).toMatchObject([
    { item: { StatusID: codStatus.sent, CODConfirmationID: 5, ConfirmNote: 'Thiếu tiền lẻ' } },
  ])
})

test('an order that accountants complete under the open form stays as it is, however often the driver taps', async () => {
  const { tenant, user, tap, orders } = await open()
  await screen.findAllByText('Đã thu khách hàng')
  const card = document.querySelector('.card')!.textContent!
  await user.click(screen.getAllByRole('button', { name: 'Chỉnh sửa' })[0])
  await user.type(await screen.findByLabelText('Ghi chú thu'), 'Thiếu tiền lẻ')
  orders().find(({ OrderCode }) => card.includes(OrderCode))!.StatusID = codStatus.completed
  // Two rounds, because a warning alone doesn't settle it here: unlike the change above,
  // completion blocks the second save as well.
  for (const _ of ['first', 'second']) {
    await tap('Lưu')
    await screen.findByText(/^Đơn hàng vừa được thay đổi.*Hoàn tất/s)
    await tap('OK')
  }
  expect(tenant.calls('Distribution_DriverCOD_Save')).toEqual([])
})

test('an order that the driver has completed himself is done, though the answer was lost', async () => {
  const { tenant, user, tap } = await open({
    // The status must still be open to choice, and by the table above it is so only for an order
    // not yet collected.
    prepare: site => void Object.assign(ordersOf(site)[0], { StatusID: codStatus.notCollected }),
  })
  await screen.findAllByText('Đã thu khách hàng')
  await user.click(screen.getAllByRole('button', { name: 'Chỉnh sửa' })[0])
  await user.click(await screen.findByRole('radio', { name: 'Hoàn tất' }))
  tenant.answer('Distribution_DriverCOD_Save', { fault: 'lost', times: 1 })
  await tap('Lưu', 'OK', 'Lưu')
  await expect.poll(() => screen.queryByRole('dialog')).toBeNull()
  // The lost save had reached the server. The second 'Lưu' finds the order completed as the driver
  // wanted, and closes the form without another post.
  expect(tenant.calls('Distribution_DriverCOD_Save')).toHaveLength(1)
})

test('an order’s invoice opens outside the app, where there is one; a completed order is not changed', async () => {
  // Keeps a real window from opening and records the address.
  const opened = vi.spyOn(window, 'open').mockReturnValue(null)
  const { tap, tenant } = await open({
    prepare(site, server) {
      const orders = ordersOf(site)
      Object.assign(orders[0], { StatusID: codStatus.completed, ApprovedDate: '2026-03-04T05:06:07' })
      // One entry for each request: first no files, then one. The second tap finds the invoice
      // only if the app asks again.
      const files = [[], [{ FilePath: 'https://files.example/hd.jpg' }]]
      server.answer('Distribution_Driver_GetOrderPOD', () => files.shift())
    },
  })
  await screen.findByText('04/03/2026 05:06:07')
  const [first] = document.querySelectorAll<HTMLElement>('.card')
  expect(within(first).queryByRole('button', { name: 'Chỉnh sửa' })).toBeNull()
  const see = within(first).getByRole('button', { name: 'Xem hóa đơn' })
  see.click()
  await screen.findByText('Không có hóa đơn để xem.')
  await tap('OK')
  see.click()
  await expect.poll(() => opened.mock.calls.map(([address]) => address)).toEqual(['https://files.example/hd.jpg'])
  // An empty answer isn't remembered, so an invoice that arrives later can still be seen.
  expect(tenant.calls('Distribution_Driver_GetOrderPOD')).toHaveLength(2)
})

test('one tenant’s orders go by their invoices, and nobody there sees these', async () => {
  const order = { ID: 1, OrderID: 1, OrderCode: 'SO1', SOCode: '0000123', StatusID: 77 }
  await open({
    as: 'gwendora',
    prepare(site, server) {
      site.settings = { IsORDGetFileExternal: false }
      // Only the first page has an order; the empty ones after it end the list.
      server.answer('Distribution_DriverCOD_ListOrder', ({ body }) => (body.request.page === 1 ? [order] : []))
    },
  })
  // The search kinds use the same words, so the selector limits the match to the caption on the
  // card.
  await screen.findAllByText('Số hóa đơn', { selector: 'dt' })
  expect(screen.getByRole('option', { name: 'Số hóa đơn' })).toBeTruthy()
  expect(screen.queryByRole('button', { name: 'Xem hóa đơn' })).toBeNull()
})
