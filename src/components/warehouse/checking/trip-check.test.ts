/*
 * Plays the checker's work on a trip through the whole app against a test server: checking orders,
 * cancelling, handing over, and the papers. `open` cuts the trip down to a few orders, `hands`
 * acts for the user, and `posted` and `tripIn` show what was sent and what the server holds.
 * Several tests change the server's record or its answers between two taps, so the order of those
 * steps is part of what they test.
 */
import { screen, waitFor, within } from '@testing-library/dom'
import type { UserEvent } from '@testing-library/user-event'
import { expect, test } from 'vitest'
import type { HeldLine } from '../../../../server/data/stock-trips'
import { tripID } from '../../../../server/data/trips'
import { tripCheck } from '../../../../server/operations/warehouse/trip-check'
import type { Tenant } from '../../../../server/tenant'
import { answersHeard, driversTrips } from '../../../../tests/delivery'
import { openApp, type TestTenant } from '../../../../tests/open-app'
import { stopStatus } from '@/records/distribution'
import type { StockLine } from '@/records/warehouse'
import { goBack, goState, top } from '@/services/navigation'
import { session } from '@/services/session/session'

const masterID = tripID('KHO-40')
/**
 * Follows the numbering of `OrderID`: for a `masterID` of 7, order 2 is SO72 and order 39 is
 * SO109.
 */
const code = (order: number) => `SO${masterID * 10 + order}`

interface Action {
  ActionType: string
  ListOrderID: number[]
  MasterItem: { ListOPSGroup: (StockLine & { isScan?: boolean })[] }
}
/**
 * Keeps the order of sending, so `at(-1)` is the latest attempt and `slice(1)` skips a first one
 * that was refused.
 */
const posted = (tenant: TestTenant, type: string) =>
  tenant
    .calls('StockCheckMaster_Action')
    .map(call => (call as { action: Action }).action)
    .filter(({ ActionType }) => ActionType === type)

/**
 * Gives the server's own record, not a copy: a test can change the trip through it and later read
 * what the app has caused. An unknown trip makes the test fail right here.
 */
const tripIn = (tenant: Tenant, id = masterID, driver = 'loading') =>
  driversTrips(tenant, driver).find(({ record }) => record.ID === id)!.record

function hands(user: UserEvent) {
  const tap = async (...names: (string | RegExp)[]) => {
    // A popup may repeat a caption of the page beneath it, so the last match is taken. The names
    // are tapped in turn, and each is waited for, which lets one call walk through several popups.
    for (const name of names) await user.click((await screen.findAllByRole('button', { name })).at(-1)!)
  }
  const enter = async (typed: string) =>
    user.type(await screen.findByPlaceholderText('Nhập mã đơn hàng'), `${typed}{Enter}`)
  return {
    tap,
    enter,
    async check(...codes: string[]) {
      await tap('Kiểm tra đơn hàng')
      for (const code of codes) await enter(code)
      await tap('Đồng ý')
    },
  }
}

/** The trip with its first orders alone; `change` gets their lines. */
async function open(orders: number, change: (lines: StockLine[]) => void = () => {}) {
  const at = await openApp('stock_check_master', {
    as: 'warehouse',
    params: { masterID },
    prepare(tenant) {
      const trip = tripIn(tenant)
      // With `orders` at 2, the lines of `code(0)` and `code(1)` stay. An order can have several
      // lines, so this limits orders and not lines.
      trip.ListGroupProduct = trip.ListGroupProduct.filter(({ OrderID }) => OrderID < masterID * 10 + orders)
      // Its truck is there: nothing speaks against the hand-over.
      trip.ListLocation[0].DITOLocationStatusID = stopStatus.arrived
      // Runs after the cut, so `change` sees just the lines that stay.
      change(trip.ListGroupProduct)
    },
  })
  // Waits for the counter, such as `/3`, so that tests don't act before the trip is shown.
  await screen.findByText(`/${orders}`, { exact: false, selector: 'b' })
  return { ...at, ...hands(at.user) }
}

// The hand-over is tried twice. First the checker chooses to leave out the cancelled order, which
// takes its check away: 39/40. He checks it again and goes on, the server objects that the truck
// hasn't arrived, and a reason becomes mandatory. After the reason the hand-over starts afresh, so
// the question about cancelled orders comes once more.
test('forty orders are checked by their codes; one is cancelled meanwhile, and they leave with a reason and a signature', async () => {
  const { user, tenant } = await openApp('stock_list_check_master', { as: 'warehouse' })
  const { tap, check } = hands(user)
  await user.type(await screen.findByPlaceholderText('Nhập mã chuyến'), 'KHO-40{Enter}')
  await screen.findByText('0/40')
  expect(session.rights).toContain('ActVerifyDispatch')

  await check(...Array.from({ length: 40 }, (_, i) => code(i)))
  await screen.findByText('40/40')
  await tap('Bàn giao')
  await screen.findByText(/^Có 1 đơn có yêu cầu hủy/)
  await tap('Bỏ đơn khỏi chuyến')
  await screen.findByText('39/40')
  const cancelled = screen.getByText(/Khách hẹn lại tuần sau/).closest('section')!
  // The code is read from the page, because the test doesn't fix which order was cancelled.
  await check(within(cancelled).getAllByText(/^SO/)[0].textContent!)

  await tap('Bàn giao', 'Tiếp tục bàn giao')
  await screen.findByText(/^Xe chưa đến/)
  await tap('Vẫn bàn giao', 'Xác nhận')
  await screen.findByText('Vui lòng chọn lý do.')
  await tap('OK')
  await user.click(await screen.findByText('Thùng rách, ướt'))
  await user.type(screen.getByRole('textbox'), 'Đã thay thùng')
  await tap('Xác nhận', 'Tiếp tục bàn giao')
  await screen.findByText('Xác nhận bàn giao thành công!')
  expect(top.value?.state).toBe('stock_list_check_master')

  // The first `confirmMasterSO` met the objection and went out without a reason, so the last one
  // is examined.
  const sent = posted(tenant, 'confirmMasterSO').at(-1)!
  const lines = sent.MasterItem.ListOPSGroup
  expect(sent).toMatchObject({ MasterID: masterID, ReasonID: expect.any(Number), ReasonNote: 'Đã thay thùng' })
  // Compares length and order too: each entry has to belong to the line at the same place.
  expect(sent.ListOrderID).toEqual(lines.map(({ OrderID }) => OrderID))
  expect(lines.every(line => line.isScan)).toBe(true)

  goState('stock_check_master', { masterID })
  await tap('Ký điện tử')
  await user.click(await screen.findByRole('checkbox', { name: 'Chọn tất cả' }))
  await tap('Xác nhận', 'Đồng ý')
  await screen.findByText('Ký điện tử thành công!')
  expect(tenant.calls('DistributionEPODDI_Action')).toMatchObject([
    { request: { MasterID: masterID, Action: 1, EventOfEsign: 0 } },
  ])
})

test('a code counts as it stands, once, and for an order that is still to be checked', async () => {
  // Status 1 means handed over here, so the third order counts without a scan and the trip opens
  // at 1/3.
  const { tap, enter } = await open(3, lines =>
    lines.filter(({ OrderCode }) => OrderCode === code(2)).forEach(line => (line.ConfirmStatusID = 1)),
  )
  await screen.findByText('1/3')
  await tap('Kiểm tra đơn hàng', 'Đồng ý')
  await screen.findByText('Chưa có đơn hàng!')
  await tap('OK')
  await enter(code(0))
  const unknown = (typed: string) =>
    `Không tìm thấy đơn hàng ${typed} trong chuyến, vui lòng kiểm tra lại trạng thái đơn hàng`
  // The last two rows show that case and a trailing space both matter. The space is in the refusal
  // as well, but the text query collapses double spaces, so the expected text is written without
  // it.
  for (const [typed, refusal] of [
    ['', 'Chưa nhập mã đơn hàng!'],
    [code(0), `Đơn hàng ${code(0)} đã tồn tại!`],
    [code(2), `Đơn hàng ${code(2)} đã được bàn giao!`],
    [code(1).toLowerCase(), unknown(code(1).toLowerCase())],
    [`${code(1)} `, unknown(code(1))],
  ]) {
    await enter(typed)
    await screen.findByText(refusal)
    await tap('OK')
  }
  // The refusals have left the list alone: `code(0)` is added to the order handed over before,
  // which makes 2/3.
  await tap('Đồng ý')
  await screen.findByText('2/3')
})

test('an order that stays here leaves the trip, and what was checked can go; what the server refuses changes nothing', async () => {
  const { tenant, tap, check } = await open(3)
  await check(code(0), code(1))
  // With this answer in place the cancellation fails, and the counter has to stay at 2/3, with the
  // order still in the trip.
  tenant.answer('StockCheckMaster_Action', () => ({ ErrorMessage: 'Đơn đã xuất.' }))
  await tap(`Hủy đơn ${code(2)}`, 'Đồng ý')
  await screen.findByText('Đơn đã xuất.')
  await tap('Đóng')
  await screen.findByText('2/3')
  // Removes the prepared answer, so the same cancellation now reaches the real operation. The
  // total drops with each order: 2/2, then 1/1, although `code(1)` was already checked.
  tenant.instead.clear()
  await tap(`Hủy đơn ${code(2)}`, 'Đồng ý')
  await screen.findByText('2/2')
  await tap(`Hủy đơn ${code(1)}`, 'Đồng ý')
  await screen.findByText('1/1')
  await tap('Bàn giao', 'Đồng ý')
  await waitFor(() => expect(top.value?.state).toBe('stock_list_check_master'))
  const [{ ListOrderID }] = posted(tenant, 'confirmMasterSO')
  // Sets leave out order and repetition, as an order with several lines may be named more than
  // once.
  expect(new Set(ListOrderID)).toEqual(new Set([masterID * 10]))
  // His driver finds just that, and finds it released.
  const { ListGroupProduct } = tripIn(tenant.tenants.find(({ id }) => id === 'mekong')!)
  expect(ListGroupProduct.map(line => [line.OrderCode, line.ConfirmStatusID])).toEqual([[code(0), 1]])
})

// Once `code(0)` is gone, the first case has no lines at all and the second just one with status
// 1. Nothing is left to check in either, yet the hand-over must be possible and go out once.
test.each([
  ['its only order', 1],
  ['all orders but one that was handed over before', 2],
])('a trip is handed over after %s was taken off', async (_, orders) => {
  const { tenant, tap } = await open(orders, lines =>
    lines.filter(({ OrderCode }) => OrderCode !== code(0)).forEach(line => (line.ConfirmStatusID = 1)),
  )
  await tap(`Hủy đơn ${code(0)}`, 'Đồng ý', 'Bàn giao', 'Đồng ý')
  await screen.findByText('Xác nhận bàn giao thành công!')
  expect(posted(tenant, 'confirmMasterSO')).toHaveLength(1)
})

test.each([
  ['cancelPickup', `Hủy đơn ${code(0)}`],
  ['confirmMasterSO', 'Bàn giao'],
])('what the checker has agreed to goes out although he leaves at once: %s', async (type, step) => {
  const { tenant, tap, check } = await open(1)
  await check(code(0))
  await tap(step)
  await screen.findByRole('button', { name: 'Đồng ý' })
  // Set after the question has appeared, so that the delay falls on a request that follows the
  // consent and not on the look for cancelled orders before it.
  tenant.answer('StockCheckMaster_Action', { fault: 'late', seconds: 0.3, times: 1 })
  await tap('Đồng ý')
  // Proves that he leaves before the request has gone out; otherwise the test would show nothing
  // about leaving.
  expect(posted(tenant, type)).toEqual([])
  goState('KPI')
  await waitFor(() => expect(posted(tenant, type)).toHaveLength(1))
})

test('a line that fails takes no check away, and the hand-over arrives once', async () => {
  const { tenant, tap, check } = await open(2)
  // Breaks the first request of the scan, so the list doesn't open and the checker has to start
  // again.
  tenant.answer('StockCheckMaster_Action', { fault: 'cut', times: 1 })
  await tap('Kiểm tra đơn hàng', 'OK')
  await check(code(0), code(1))
  await tap('Bàn giao')
  await screen.findByText(/^Xác nhận bàn giao xong/)
  // The answer to the hand-over gets lost, though the server has carried it out. The page must
  // find that out and show the goods as handed over instead of sending them a second time.
  tenant.answer('writes', { fault: 'lost', times: 1 })
  await tap('Đồng ý')
  await screen.findByText(/Mất kết nối/)
  await tap('OK')
  await screen.findAllByText('Đã bàn giao')
  expect(posted(tenant, 'confirmMasterSO')).toHaveLength(1)
  expect(screen.queryByRole('button', { name: 'Bàn giao' })).toBeNull()
})

test('orders that came or went meanwhile are told before the hand-over, and the new ones have to be checked', async () => {
  const { tenant, tap, check } = await open(2)
  await check(code(0), code(1))
  // The change is made while the question is open: the lines seen by the checker were taken when
  // he tapped, and the comparison follows his consent.
  const trip = tripIn(tenant.tenants.find(({ id }) => id === 'mekong')!)
  await tap('Bàn giao')
  await screen.findByText(/^Xác nhận bàn giao xong/)
  const kept = trip.ListGroupProduct.filter(({ OrderCode }) => OrderCode === code(0))
  // A copy with another ID counts as a new line, since lines are compared by ID and
  // `QuantityPlan`.
  const added = { ...kept[0], ID: 1, OrderID: masterID * 10 + 2, OrderCode: code(2) }
  trip.ListGroupProduct = [...kept, added]
  await tap('Đồng ý')
  const notice = await screen.findByText(/^Đơn hàng của chuyến vừa được thay đổi/)
  // New orders are named first, then those that have gone, with their remark.
  expect(notice.textContent!.split('\n').slice(1)).toEqual([code(2), `${code(1)} · Đã xóa`])
  expect(posted(tenant, 'confirmMasterSO')).toEqual([])
  await tap('OK')
  // `code(0)` hasn't changed and keeps its mark; `code(2)` is new and has none.
  await screen.findByText('1/2')
  await check(code(2))
  await tap('Bàn giao', 'Đồng ý')
  await screen.findByText('Xác nhận bàn giao thành công!')
  const [{ ListOrderID }] = posted(tenant, 'confirmMasterSO')
  expect(new Set(ListOrderID)).toEqual(new Set([masterID * 10, masterID * 10 + 2]))
})

test('the papers of the trip load it again, and the checks stay', async () => {
  const { user, tenant, tap, check } = await open(3)
  await check(code(0))
  await tap('Xuất hàng')
  await user.click(await screen.findByRole('checkbox', { name: 'Chọn tất cả' }))
  await tap('Xác nhận', 'Đồng ý')
  await screen.findByText(/ 0 dòng chờ xác nhận/)
  await screen.findByText('1/3')
  await tap('Xác minh', 'Đồng ý')
  await screen.findByText(/ 0 dòng chờ xác nhận,\s+0 chờ xác minh/)
  await screen.findByText('1/3')
  const count = tripIn(tenant.tenants.find(({ id }) => id === 'mekong')!).ListGroupProduct.length
  // Confirming is Action 2 and verifying Action 3, so the index plus 2 gives the expected action.
  // Both have to carry all lines of the trip.
  for (const [i, request] of tenant.calls('DistributionEPODDI_Action').entries())
    expect(request).toMatchObject({ request: { Action: i + 2, OPSGroups: { length: count } } })
})

test('goods that a colleague has released meanwhile are named, and the others can leave', async () => {
  const { user, tenant, tap } = await open(2)
  const lines: HeldLine[] = tripIn(tenant.tenants.find(({ id }) => id === 'mekong')!).ListGroupProduct
  await tap('Xuất hàng')
  await user.click(await screen.findByRole('checkbox', { name: 'Chọn tất cả' }))
  // Released after the popup was filled, so the checker still sees the line as open and ticks it.
  lines[0].DeliveryConfirmedStatusID = 1
  await tap('Xác nhận', 'Đồng ý')
  await screen.findByText(`${code(0)} · ${lines[0].ProductName}`, { exact: false })
  expect(tenant.calls('DistributionEPODDI_Action')).toEqual([])
  await tap('OK')
  // The box at index 0 ticks all lines, so index 1 belongs to the first line, the one already
  // released.
  await user.click(screen.getAllByRole('checkbox')[1])
  await tap('Xác nhận', 'Đồng ý')
  await screen.findByText(/ 0 dòng chờ xác nhận/)
  // Three lines for two orders. `lines` is the server's record, so this also shows that the
  // remaining two were released.
  expect(lines.map(({ DeliveryConfirmedStatusID }) => DeliveryConfirmedStatusID)).toEqual([1, 1, 1])
})

test('a trip that has gone leads back to the list, but nobody who has left', async () => {
  const { tenant, tap } = await open(2)
  const gone = { ErrorCode: 'NotFoundMaster', ErrorMessage: 'Chuyến đã rời kho.' }
  let answer = () => {}
  // Holds the reply back until the test calls `answer`, which allows him to leave the page in
  // between.
  tenant.answer('StockCheckMaster_Action', () => new Promise(resolve => (answer = () => resolve(gone))))
  await tap('Kiểm tra đơn hàng')
  goState('KPI')
  answer()
  // Without this wait the next check could pass just because the reply hadn't been handled yet.
  await answersHeard()
  expect(top.value?.state).toBe('KPI')
  tenant.answer('StockCheckMaster_Action', () => gone)
  goBack()
  // Back on the trip, the same refusal reaches a checker who is there, and he is led to the list.
  await waitFor(() => expect(top.value?.state).toBe('stock_list_check_master'))
})

test('nobody who has left reads that the truck is still to come to its dock', async () => {
  const { tenant, tap } = await open(2)
  let answer = () => {}
  const early = { ErrorCode: 'DockNotCome', ErrorMessage: 'Xe chưa vào dock.' }
  // Held back as in the test before, but with a refusal that `checkOrders` would show in its own
  // popup.
  tenant.answer('StockCheckMaster_Action', () => new Promise(resolve => (answer = () => resolve(early))))
  await tap('Kiểm tra đơn hàng')
  goState('KPI')
  answer()
  await answersHeard()
  expect(screen.queryByText(early.ErrorMessage)).toBeNull()
})

test('where the driver confirms first, his goods are released as one, by product', async () => {
  const id = tripID('TIEN-PICK')
  let confirm = () => {}
  const { user, tenant } = await openApp('stock_check_master', {
    as: 'releases',
    params: { masterID: id },
    prepare(tenant) {
      const { ListGroupProduct: lines } = tripIn(tenant, id, 'picks')
      // With the same product and unit the lines form one group. The cancelled last line stays
      // apart, so the page shows 40 * 2 = 80 for the other two.
      const same = { ProductCode: 'SDX180', ProductName: 'Sữa', Unit: 'Thùng', QuantityPlan: 40, ConfirmStatusID: 2 }
      lines.forEach(line => Object.assign(line, same))
      lines.at(-1)!.IsCancelDelivery = true
      // One line short of the driver's confirmation is enough to keep the hand-over button away.
      // `confirm` later completes it in the server's record.
      lines[0].ConfirmStatusID = 1
      confirm = () => (lines[0].ConfirmStatusID = 2)
    },
  })
  await screen.findByText(`${40 * 2} Thùng`)
  expect(screen.queryByRole('button', { name: 'Kiểm tra đơn hàng' })).toBeNull()
  const { tap } = hands(user)
  // He stands at the ramp until the driver has confirmed the last line.
  expect(screen.queryByRole('button', { name: 'Bàn giao' })).toBeNull()
  confirm()
  await tap('Kiểm tra lại')

  const late = { ErrorCode: 'ShippedStatusError', ErrorMessage: 'Xe chưa đến.', ListID: [1] }
  // Just the hand-over is refused; other actions go on to the real operation, so the page keeps
  // working.
  tenant.answer('StockCheckMaster_Action', request =>
    request.body.action.ActionType === 'confirmMasterSO' ? late : tripCheck.StockCheckMaster_Action!(request),
  )
  await tap('Bàn giao')
  await screen.findByText('Xe chưa đến.')
  tenant.instead.clear()
  // Nobody asks for a reason here.
  await tap('Vẫn bàn giao', 'Xác nhận')
  await screen.findByText('Xác nhận xuất hàng thành công!')
  // The look for orders cancelled by customer service is skipped when the driver confirms first.
  expect(posted(tenant, 'recheckConfirmMasterSO')).toEqual([])
  // The first attempt was the refused one. In the second, 80 is the sum of two lines and 40 the
  // cancelled line by itself.
  expect(posted(tenant, 'confirmMasterSO').slice(1)).toMatchObject([
    { MasterItem: { groupedProducts: [{ QuantityPlan: 80, isScan: true }, { QuantityPlan: 40 }] } },
  ])
  await waitFor(() => expect(screen.queryByRole('button', { name: 'Bàn giao' })).toBeNull())
})

test('where the driver confirms first, an order that is cancelled says so, with its note', async () => {
  const id = tripID('TIEN-PICK')
  await openApp('stock_check_master', {
    as: 'releases',
    params: { masterID: id },
    prepare(tenant) {
      const { ListGroupProduct: lines } = tripIn(tenant, id, 'picks')
      lines.forEach(line => Object.assign(line, { ProductCode: 'SDX180', Unit: 'Thùng', ConfirmStatusID: 2 }))
      Object.assign(lines[0], { ConfirmStatusID: -1, ReasonCancelNote: 'Khách hẹn lại' })
      // Another product code puts this line in a group of its own. It has no note, so the bare
      // text must appear exactly once beside the one with a note.
      Object.assign(lines[1], { ProductCode: 'GAO', ConfirmStatusID: -1 })
    },
  })
  await screen.findByText('Có yêu cầu hủy: Khách hẹn lại')
  await screen.findByText('Có yêu cầu hủy')
  // He has confirmed the others.
  screen.getByText('Tài xế đã xác nhận')
  expect(screen.queryByText('Chờ tài xế xác nhận')).toBeNull()
})

test('a firm wants day and place of all goods but packages, and no more leaves than planned', async () => {
  let driver = ''
  const { user, tenant } = await openApp('stock_list_check_master', {
    as: 'tivernald',
    prepare(tenant) {
      for (const { record } of driversTrips(tenant, 'tivernald')) {
        driver = record.DriverName1!
        record.ListGroupProduct = record.ListGroupProduct.slice(0, 2).map((line, i) => {
          // `i && 5` gives 0 for the first line and 5 for the second, which makes the second a
          // package. The names contain tags to show that they appear as plain text.
          const known = { ProductName: `<i>${i}</i>`, Quantity: 10, QuantityExport: 10, TypeOfProductID: i && 5 }
          return { ...line, ...known }
        })
      }
    },
  })
  const { tap } = hands(user)
  const say = async (text: string) => {
    await tap('Xác nhận')
    // The popup for quantities stays open beneath the message, so the last dialog is the one to
    // read.
    const said = (await screen.findAllByRole('dialog')).at(-1)!
    await waitFor(() => expect(said.textContent).toContain(text))
    return said
  }
  await user.click((await screen.findAllByRole('button', { name: RegExp(driver) }))[0])
  await tap('Xuất hàng')
  await say('Bạn chưa chọn hàng hóa')
  await tap('OK')
  await user.click(screen.getByRole('checkbox', { name: 'Chọn tất cả' }))
  const [first, second] = screen.getAllByLabelText('Số lượng xuất')
  await user.clear(second)
  // Already 11 of 10, but the missing day and place of the first line are reported before it.
  await user.type(second, '11')
  await say('Bạn chưa nhập ngày sản xuất')
  await tap('OK')
  await user.click(screen.getAllByRole('button', { name: /^Ngày sản xuất/ })[0])
  await tap('Đồng ý')
  await say('Bạn chưa nhập vị trí hàng')
  await tap('OK')
  await user.type(screen.getAllByLabelText('Vị trí hàng')[0], 'A1')
  await say('Hàng hóa <i>1</i> có số lượng xuất lớn hơn kế hoạch')
  await tap('OK')
  await user.clear(second)
  await user.type(second, '10')
  await user.clear(first)
  await user.type(first, '4')
  // Just the short line is listed; the package leaves with its full 10 and isn't mentioned.
  await say('Hàng hóa <i>0</i> được xuất 4/10 thùng.Xác nhận xuất hàng?')
  await tap('Đồng ý')
  await screen.findByText(/Xuất hàng: 0 dòng/)
  expect(tenant.calls('DistributionEPODDI_Action')).toMatchObject([
    { request: { Action: 2, OPSGroups: [{ ProductLocation: 'A1', QuantityExport: 4 }, { QuantityExport: 10 }] } },
  ])
})
