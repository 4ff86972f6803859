/*
 * Takes goods back at a stop by working the opened app as a driver would, then checks what was
 * posted to the tenant's server and what the dialogs show. Each test opens its own app on one stop
 * of the sample trip and changes the trip's record beforehand where the case needs it. The helpers
 * find buttons and dialogs by their Vietnamese texts, so a changed caption breaks them. Refusals
 * have to be closed before the next step, because popups lie on top of each other and a tap goes
 * to the last button of that name.
 */
import { screen, within } from '@testing-library/dom'
import { expect, test, vi } from 'vitest'
import type { DITOMaster } from '@/records/distribution'
import { lineStatus } from '@/records/goods-lines'
import { tapTimer } from '@/services/tap-timer'
import { tripID } from '../../../../../../server/data/trips'
import { postedActions, runningTrip } from '../../../../../../tests/delivery'
import { openApp } from '../../../../../../tests/open-app'

/** The deliveries of the sample trip, by what they allow. */
const stops = { plain: 2, otherOrder: 5, byRequest: 6 }

/**
 * The stop's ID is the trip's ID times 100 plus the stop's number, so `plain` is the trip's ID *
 * 100 + 2. Fields in `trip` are laid over the running trip's record while the app is being
 * prepared.
 */
const openStop = (stop: keyof typeof stops, trip: Partial<DITOMaster> = {}) =>
  openApp('distribution_showStatusLocation', {
    as: 'returns',
    params: { ID: tripID('TRAHANG-1') * 100 + stops[stop] },
    prepare: tenant => void Object.assign(runningTrip(tenant, 'returns').record, trip),
  })

type User = Awaited<ReturnType<typeof openApp>>['user']
async function tap(user: User, name: string | RegExp) {
  // Nobody here is in the hurry that the timer is for.
  tapTimer.isTapped = false
  // A popup can have a button with the same name as the page below it, so the last match is taken.
  // `findAllByRole` also waits until there is one.
  await user.click((await screen.findAllByRole('button', { name })).at(-1)!)
}
const agree = (user: User) => tap(user, 'Đồng ý')
/** No double tap is as slow. */
const aMoment = () => new Promise(resolve => setTimeout(resolve, 450))
const dialog = (name: string) => screen.findByRole('dialog', { name })
/**
 * Waits for the message and closes it, so that the form below can be used again.
 */
const refused = async (user: User, text: string) => {
  await screen.findByText(text)
  await tap(user, 'OK')
}

// The driver agrees four times: with a wrong code, without a yard, with a lost answer, and once
// more. The entries must survive each refusal, as nothing but the refused field is filled in
// again.
test('goods are taken back when the stock’s code is right; after a lost answer they are not stored twice', async () => {
  const { tenant, user } = await openStop('plain')
  await tap(user, 'HÀNG LẤY VỀ')
  await tap(user, 'Thêm hàng lấy về')
  const entry = within(await dialog('Nhập hàng lấy về'))
  const [first, second] = entry.getAllByLabelText('Sản lượng')
  await user.type(second, '15')
  await user.click(entry.getAllByRole('checkbox')[1])
  await user.type(entry.getByPlaceholderText('Kho nhập mã xác nhận'), '1111')
  await agree(user)
  await refused(user, 'Nhập mã xác nhận không đúng')
  await user.clear(entry.getByPlaceholderText('Kho nhập mã xác nhận'))
  await user.type(entry.getByPlaceholderText('Kho nhập mã xác nhận'), '2468')
  await agree(user)
  await refused(user, 'Vui lòng chọn bãi khi tick chọn "Về bãi".')
  // The box was ticked before a yard was chosen. It is cleared, the yard is picked, and a third
  // click leaves it ticked, as `IsReturnLocation: true` shows below.
  await user.click(entry.getAllByRole('checkbox')[1])
  await user.click(entry.getAllByRole('button', { name: /^Bãi/ })[1])
  await user.click(await screen.findByRole('option', { name: /Bãi xe Bến Lức/ }))
  await user.click(entry.getAllByRole('checkbox')[1])
  // The first line stays at 0 and must not be sent: the list that is posted holds just the line
  // with `TmpID` 2.
  expect((first as HTMLInputElement).value).toBe('0')

  // One answer is lost, so the next try gets a normal one.
  tenant.answer('Distribution_Action', { fault: 'lost', times: 1 })
  await agree(user)
  await refused(user, 'Lỗi: "Mất kết nối Internet !!!"')
  await agree(user)
  await screen.findByText('Thêm hàng lấy về thành công !!!')
  expect(within(await dialog('Hàng lấy về')).getAllByRole('row')[1].textContent).toBe('1. Kho Bình Dương 2NMH50015')
  // `toMatchObject` wants arrays of equal length, so a second `addgroupreturn` would fail here.
  expect(postedActions(tenant)).toMatchObject([
    { ActionType: 'gengroupreturn', CATLocationID: expect.any(Number), IsHub: false },
    {
      ActionType: 'addgroupreturn',
      ListGroupReturn: [{ TmpID: 2, Quantity: 15, IsReturnLocation: true, ReturnLocationName: 'Bãi xe Bến Lức' }],
    },
  ])
  // `toMatchObject` ignores fields that it isn't told about, so the absence of this one needs its
  // own check.
  expect(postedActions(tenant)[1]).not.toHaveProperty('OPSLocationID')
})

test('goods of another order are collected, changed and dropped before the dispatcher is asked for them', async () => {
  const { tenant, user } = await openStop('byRequest')
  await tap(user, 'THU HỒI')
  await tap(user, 'Thu hồi khác đơn')
  const list = within(await dialog('Hàng lấy về'))
  // Nothing is collected yet and `collectedAt` is still 0, so the guard against double taps lets
  // this tap through to the check for an empty list.
  await tap(user, 'Gửi đề nghị')
  await refused(user, 'Không có hàng trả về.')

  await tap(user, 'Thêm hàng lấy về')
  const entry = within(await dialog('Nhập hàng lấy về'))
  expect(entry.queryByLabelText('Mã xác nhận')).toBeNull()
  await user.type(entry.getAllByLabelText('Sản lượng')[0], '3')
  await user.type(entry.getAllByLabelText('Sản lượng')[1], '4')
  // Another group changes the line's product. `GST5` has to be on the screen before the form is
  // agreed to, or the old product could be collected.
  await user.click(entry.getAllByRole('button', { name: /^Nhóm hàng/ })[0])
  await user.click(await screen.findByRole('option', { name: 'Gạo' }))
  await entry.findByText('GST5')
  await agree(user)

  // Without the question's "yes" nothing is changed.
  await user.click((await list.findAllByRole('button', { name: 'Chỉnh sửa' }))[0])
  await user.type(await screen.findByLabelText('Sản lượng'), '0')
  await tap(user, 'Hủy bỏ')
  await list.findByText('3')
  await user.click(list.getAllByRole('button', { name: 'Xóa' })[1])
  // The first click opened the question, whose own button is called "Xóa" too and comes after
  // those of the list.
  await user.click((await screen.findAllByRole('button', { name: 'Xóa' })).at(-1)!)
  await vi.waitFor(() => expect(list.queryByText('4')).toBeNull())

  // The popup ignores its send button for 400 ms after lines were collected, and 450 ms is past
  // that.
  await aMoment()
  await tap(user, 'Gửi đề nghị')
  await refused(user, 'Vui lòng chọn lý do trả về.')
  await tap(user, /^Chọn lý do trả về/)
  await user.click(await screen.findByRole('option', { name: 'Lý do khác' }))
  await tap(user, 'Gửi đề nghị')
  await refused(user, 'Vui lòng nhập ghi chú thêm cho lý do trả về.')
  await user.type(list.getByLabelText('Ghi chú thêm *'), 'Vỏ chai')
  await tap(user, 'Gửi đề nghị')
  await screen.findByText('Gửi đề nghị thành công !!!')

  // The lines for the form were made by a `gengroupreturn`, which is posted as well, so the
  // request is picked out by its type.
  const [request] = postedActions(tenant).filter(({ ActionType }) => ActionType === 'actionRequest') as unknown as [
    { ActionRequest: object },
  ]
  const product = {
    ProductCode: 'GST5',
    ProductName: 'Gạo Sóc Trăng 5 kg',
    ProductID: 303,
    GroupOfProductID: 33,
    PackingID: 1,
    PackingName: 'Bao',
  }
  // `toEqual` also fails on additional fields that have a value. The line of 4 is gone, and the
  // one that is left has its quantity of 3 repeated as `QuantityBBGN`.
  expect(request.ActionRequest).toEqual({
    TypeOfRequestID: 90,
    ListOrder: [
      {
        ID: expect.any(Number),
        OrderCode: expect.stringMatching(/^SO/),
        ReasonID: expect.any(Number),
        ReasonNote: 'Vỏ chai',
        ListGroupProduct: [
          {
            ...product,
            Quantity: 3,
            QuantityBBGN: 3,
            IsReturnLocation: false,
            LocationToID: 501,
            LocationToName: 'Kho Bình Dương 2',
          },
        ],
      },
    ],
  })
  // A request that went through makes the popup's flow load the stop again.
  expect(tenant.calls('Distribution_Item').length).toBeGreaterThan(1)
})

test('goods of another order are saved together where nobody has to allow them, and not by a double tap', async () => {
  const { tenant, user } = await openStop('otherOrder')
  await tap(user, 'THU HỒI KHÁC ĐƠN')
  await tap(user, 'Thêm hàng lấy về')
  await user.type((await screen.findAllByLabelText('Sản lượng'))[0], '3')
  await agree(user)
  await user.click(await screen.findByRole('button', { name: 'Lưu' }))
  // The first "Lưu" came within 400 ms of collecting and was ignored: the one action so far is the
  // `gengroupreturn` that made the lines.
  expect(postedActions(tenant)).toHaveLength(1)
  await aMoment()
  await user.click(screen.getByRole('button', { name: 'Lưu' }))
  await screen.findByText('Thêm hàng lấy về thành công !!!')
  expect(postedActions(tenant).at(-1)).toMatchObject({
    ActionType: 'addgroupreturn',
    ListGroupReturn: [{ Quantity: 3, IsNew: true }],
  })
  // Nothing collected is left after the save, so the popup closes.
  expect(screen.queryByRole('dialog')).toBeNull()
})

test('the empties of what was delivered join the list once, also when the answer is lost', async () => {
  const { tenant, user } = await openApp('distribution_showStatusLocation', {
    as: 'returns',
    params: { ID: tripID('TRAHANG-1') * 100 + stops.plain },
    // Lines below the delivered status can block this button, as the table of refusals further
    // down shows, so all are set to delivered.
    prepare: site =>
      runningTrip(site, 'returns').record.ListGroupProduct.forEach(line =>
        Object.assign(line, { DITOGroupProductStatusID: lineStatus.delivered, ProductCode: 'BIA' }),
      ),
  })
  await tap(user, 'HÀNG LẤY VỀ')
  tenant.answer('Distribution_Action', { fault: 'lost', times: 1 })
  await tap(user, 'Thêm hàng lấy về tự động')
  await refused(user, 'Lỗi: "Mất kết nối Internet !!!"')
  await tap(user, 'Thêm hàng lấy về tự động')
  await screen.findByText('Thêm hàng lấy về tự động thành công !!!')
  await within(await dialog('Hàng lấy về')).findAllByText('VO-BIA')
  // Two taps, one stored action: the try whose answer was lost had arrived.
  expect(postedActions(tenant)).toHaveLength(1)
})

// Each row gives the end of the title, changes to the trip, the button and the message. The second
// row needs no change, since the sample trip still has undelivered lines.
test.each<[string, Partial<DITOMaster>, string, string]>([
  [
    'a way to bring them back',
    { MobileTruckOrderReturnType: 0 },
    'Thêm hàng lấy về',
    'Chưa thiết lập phương thức nhập hàng trả về.',
  ],
  [
    'all orders to be delivered',
    {},
    'Thêm hàng lấy về tự động',
    'Có đơn hàng chưa xác nhận giao hàng, không thể thêm hàng lấy về tự động theo hàng thành phẩm.',
  ],
])('goods can’t be taken back without %s', async (_, trip, button, text) => {
  const { tenant, user } = await openStop('plain', trip)
  await tap(user, 'HÀNG LẤY VỀ')
  await tap(user, button)
  await screen.findByText(text)
  // The refusal comes before the server is asked to make lines, so not even a `gengroupreturn` is
  // posted.
  expect(postedActions(tenant)).toEqual([])
})

test('what a distributor hands back is shown at his stop', async () => {
  const { user } = await openStop('plain')
  await tap(user, 'HÀNG TRẢ VỀ TỪ NHÀ PHÂN PHỐI')
  expect((await dialog('Hàng trả về từ nhà phân phối')).textContent).toMatch(
    /Mã đơn hàng: SO\d+Tên hàng hóa: .+Số lượng trả về: 12Số lượng chai thiếu: 3Tấn: [\d.]+Khối: [\d.]+/,
  )
})
