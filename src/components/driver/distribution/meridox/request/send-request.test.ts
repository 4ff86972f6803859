/*
 * Opens the app at the request pages of the tenant `meridox`, acts as the driver would, and checks
 * what reaches the test server. `open` prepares the server's records, starts the app and returns
 * helpers that wait for texts, buttons and pages. Many tests let the server refuse, lose, cut or
 * delay an answer, to show that the form survives and nothing is posted twice. The last test
 * changes requests directly in the server's data, without the pages.
 */
import { screen, waitFor } from '@testing-library/dom'
import { expect, test } from 'vitest'
import { requestKind, requestStatus, type RequestedOrder } from '@/records/action-request'
import { stopStatus } from '@/records/distribution'
import type { DITOGroupProduct } from '@/records/goods-lines'
import type { ParamsOf } from '@/app/states'
import { goState, top } from '@/services/navigation'
import { packed } from '../../../trip/papers/packed'
import { warehouses } from '../../../../../../server/data/places'
import { answerRequest, requestsOf } from '../../../../../../server/data/requests'
import { tripID } from '../../../../../../server/data/trips'
import { chooseTime } from '../../../../../../tests/choose-time'
import { driversTrips, postedActions } from '../../../../../../tests/delivery'
import { openApp, type TestTenant } from '../../../../../../tests/open-app'

/**
 * The IDs follow the numbering of the server's test data. For a trip ID of 12 the stop would be
 * 1202, the orders 120000 and up, and their codes SO120-1 and up.
 */
const DITOMasterID = tripID('GIAO-1')
const stopID = DITOMasterID * 100 + 2
/** The first one is open, the second waits for the dispatcher, who has decided about the third. */
const orderID = (i: number) => DITOMasterID * 10_000 + i
/**
 * Codes count from 1 and IDs from 0, so `orderID(1)` belongs to the code that ends in -2.
 */
const orderCode = (i: number) => `SO${DITOMasterID * 10}-${i + 1}`
const versions = { Version: expect.any(String) as string, VersionString: expect.any(String) as string }
const stock = { ID: 502, name: 'Kho Tân Tạo' }

type Opened = {
  state: 'distribution_meridox_sendRequest' | 'distribution_meridox_sendReDeliveryRequest'
  params: ParamsOf<'distribution_meridox_sendRequest'>
}

/**
 * `prepare` gets the goods lines of the driver's first trip and the server itself. It runs before
 * the page loads, so faults set there already hit the first requests.
 */
async function open({ state, params }: Opened, prepare?: (lines: DITOGroupProduct[], tenant: TestTenant) => void) {
  const { tenant, user } = await openApp(state, {
    as: 'byorder',
    params: { ID: stopID, ...params },
    prepare: (site, server) => prepare?.(driversTrips(site, 'byorder')[0].record.ListGroupProduct, server),
  })
  return {
    tenant,
    user,
    // Waits for the text, and fails if it doesn't turn up or is found more than once.
    see: (text: string | RegExp) => screen.findByText(text),
    // Taps one button after the other and waits for each, so a chain can run through several
    // dialogs. Of several matches the last in the document is taken.
    async tap(...names: (string | RegExp)[]) {
      for (const name of names) await user.click((await screen.findAllByRole('button', { name })).at(-1)!)
    },
    // `place` picks among fields with the same label, which the form repeats for each order.
    choose: async (field: RegExp, option: string, place = 0) => {
      await user.click((await screen.findAllByRole('button', { name: field }))[place])
      await user.click(await screen.findByRole('option', { name: option }))
    },
    isAt: (name: string) => waitFor(() => expect(top.value?.state).toBe(name)),
    // Counts what was posted, also if the server refused it or its answer was lost.
    posted: () => postedActions(tenant).map(({ ActionType }) => ActionType),
  }
}

const newRequest = (kind: number, orders: RequestedOrder[]): Opened => ({
  state: 'distribution_meridox_sendRequest',
  params: { typeOfRequestID: kind, listChangedOrder: packed(orders) },
})
/**
 * Opens the second order, the one whose request still waits.
 */
const sentRequest: Opened = {
  state: 'distribution_meridox_sendRequest',
  params: { IsViewActiveActionRequest: true, OrderID: orderID(1), typeOfRequestID: 11 },
}
const redelivery: Opened = {
  state: 'distribution_meridox_sendReDeliveryRequest',
  params: { typeOfRequestID: requestKind.redeliverSameDay },
}

/**
 * A changed quantity as the page before would hand it over. The form doesn't edit it, so it has to
 * come out in the post as it went in.
 */
const goods = { ListGroupProduct: [{ ID: orderID(0) * 10, QuantityBBGN: 3 }] }
const { partialDelivery, adjustCOD, partialDeliveryAndCOD, returnDifference, cancelDelivery } = requestKind

test.each<
  [
    kind: number,
    heading: RegExp,
    order: Partial<RequestedOrder>,
    reason: string,
    catalogue: 'App_GroupDeliveryReason_List' | 'App_ReasonCODEdited_List' | 'App_GroupReturnDifference_List',
  ]
>([
  [
    partialDelivery,
    /^Đề nghị giao 1 phần$/,
    { LocationReturnID: stock.ID, ...goods },
    'Hàng hư hỏng, móp méo',
    'App_GroupDeliveryReason_List',
  ],
  [adjustCOD, /^Đề nghị chênh lệch COD$/, { CODBBGN: '900000' }, 'Khách trả thiếu', 'App_ReasonCODEdited_List'],
  [
    partialDeliveryAndCOD,
    /^Đề nghị giao 1 phần\s+và chênh lệch COD$/,
    { CODBBGN: '900000', LocationReturnID: stock.ID, ...goods },
    'Trừ hàng trả lại',
    'App_ReasonCODEdited_List',
  ],
  // Nobody reads where they go, and nowhere is no stock.
  [
    returnDifference,
    /^Trả về chênh lệch$/,
    { LocationReturnID: -1, ...goods },
    'Đếm sai khi nhận',
    'App_GroupReturnDifference_List',
  ],
])(
  'a request of kind %i says why of each order, and goes out with what came along',
  async (kind, heading, order, reason, catalogue) => {
    // The second order is left out because its request still waits. Setting `StatusActionID` to 0
    // clears decisions already taken, so the third one is open for a new request.
    const orders = [0, 2].map(i => ({ OrderCode: orderCode(i), ID: orderID(i), ...order }))
    const at = await open(newRequest(kind, orders), lines => lines.forEach(line => (line.StatusActionID = 0)))
    await at.see(heading)
    await at.choose(/^Lý do/, reason)
    await at.user.type(screen.getAllByLabelText('Tài xế mô tả thêm')[0], 'Ướt')
    // Only the first order has a reason so far. One missing reason holds back the whole request,
    // and the note of the first order must survive the objection.
    await at.tap('GỬI ĐỀ NGHỊ')
    await at.see('Vui lòng chọn lý do.')
    await at.tap('OK')
    await at.choose(/^Lý do/, reason, 1)
    await at.tap('GỬI ĐỀ NGHỊ', 'Đồng ý')
    await at.isAt('distribution_meridox_showStatusLocation')
    const ReasonID = expect.any(Number) as number
    // -1 stands for no stock. The rule for `returnDifference` has `namesStock` without a visible
    // field, so the page itself fills in the first warehouse. From here on `orders` serves as the
    // expected result.
    if (order.LocationReturnID === -1) orders.forEach(order => (order.LocationReturnID = warehouses[0].id))
    // The complete list is compared, so the attempt without a reason must not have posted
    // anything. `toEqual` overlooks undefined fields, but an empty `ReasonNote` at the second
    // order would fail.
    expect(postedActions(at.tenant)).toEqual([
      {
        ActionType: 'actionRequest',
        DITOMasterID,
        OPSLocationID: stopID,
        CATLocationID: expect.any(Number),
        ...versions,
        ActionRequest: {
          TypeOfRequestID: kind,
          ListOrder: [
            { ...orders[0], ReasonID, ReasonNote: 'Ướt' },
            { ...orders[1], ReasonID },
          ],
        },
      },
    ])
    // No other catalogue is asked for, and the stocks only where goods go back to one.
    const asked = (
      [
        'App_GroupDeliveryReason_List',
        'App_ReasonCODEdited_List',
        'App_GroupReturnDifference_List',
        'App_GroupReDeliveryReason_List',
      ] as const
    ).filter(list => at.tenant.calls(list).length)
    expect(asked).toEqual([catalogue])
    // Calls with an `OPSLocationID` are set aside, as they aren't the form's request for its
    // stocks. An order without `LocationReturnID`, as for `adjustCOD`, must cause no such call; -1
    // still causes one.
    const stocks = at.tenant.calls('App_StockReturnList').filter(body => !('OPSLocationID' in (body as object)))
    expect(stocks).toEqual(order.LocationReturnID ? [{ DITOMasterID, ...versions }] : [])
  },
)

test('who cancels deliveries ticks the orders, and says once for all why, and where they go back to', async () => {
  // Nowhere is no stock: the first one takes its place.
  const orders = [0, 1, 2, 9].map(i => ({
    OrderCode: orderCode(i),
    ID: orderID(i),
    LocationReturnID: i === 0 ? -1 : undefined,
  }))
  const at = await open(newRequest(cancelDelivery, orders), lines => lines.forEach(line => (line.StatusActionID = 0)))
  await at.tap('GỬI ĐỀ NGHỊ')
  await at.see('Vui lòng chọn ít nhất 1 đơn hàng để thao tác chức năng này.')
  await at.tap('OK')
  // The second order is listed, but can't be ticked while its earlier request waits.
  expect(screen.getByRole('checkbox', { name: `${orderCode(1)} Đang chờ duyệt` }).getAttribute('aria-disabled')).toBe(
    'true',
  )
  await at.user.click(screen.getByText(orderCode(2)))
  await at.tap('GỬI ĐỀ NGHỊ')
  await at.see('Vui lòng chọn lý do.')
  await at.tap('OK')
  await at.choose(/^Lý do hủy/, 'Khách từ chối nhận')
  // The button's text runs label and value together. The label followed directly by "Chọn" would
  // be the empty field, so this shows that a stock is already preset.
  expect(screen.getByRole('button', { name: /^Chọn Kho trả về/ }).textContent).not.toContain('Chọn Kho trả về *Chọn')
  await at.choose(/^Chọn Kho trả về/, stock.name)
  at.tenant.answer('Distribution_Action', { fault: 'refused', times: 1 })
  await at.tap('GỬI ĐỀ NGHỊ', 'Đồng ý', 'Đóng')
  // This click takes the tick away, which proves that it outlived the refusal. Had it been lost,
  // the click would set it and the objection about missing orders wouldn't come.
  await at.user.click(screen.getByText(orderCode(2)))
  await at.tap('GỬI ĐỀ NGHỊ')
  await at.see('Vui lòng chọn ít nhất 1 đơn hàng để thao tác chức năng này.')
  await at.tap('OK')
  await at.user.click(screen.getByText(orderCode(2)))
  await at.tap('GỬI ĐỀ NGHỊ', 'Đồng ý')
  await at.isAt('distribution_meridox_showStatusLocation')
  // The first post is the refused one and is skipped. Reason and stock were chosen only before it,
  // so the second post also shows that both were kept.
  const [, { ActionRequest }] = postedActions(at.tenant)
  expect(ActionRequest).toEqual({
    TypeOfRequestID: cancelDelivery,
    ListOrder: [
      {
        OrderCode: orderCode(2),
        ID: orderID(2),
        isChecked: true,
        ReasonID: expect.any(Number),
        LocationReturnID: stock.ID,
      },
    ],
  })
})

// One kind has orders to tick and the other doesn't, yet both object. No reason is chosen either,
// so the check for orders comes before the one for reasons.
test.each([cancelDelivery, adjustCOD])('a request of kind %i about no order is none', async kind => {
  const at = await open(newRequest(kind, []))
  await at.tap('GỬI ĐỀ NGHỊ')
  await at.see('Vui lòng chọn ít nhất 1 đơn hàng để thao tác chức năng này.')
})

// The reason is given, so that the missing stock is all that can hold the request back.
test('an order without a stock is not sent back anywhere', async () => {
  const at = await open(newRequest(partialDelivery, [{ OrderCode: orderCode(0), ID: orderID(0), ...goods }]))
  await at.choose(/^Lý do/, 'Giao sai hàng')
  await at.tap('GỬI ĐỀ NGHỊ')
  await at.see('Vui lòng chọn kho trả về.')
  expect(at.posted()).toEqual([])
})

test('a refusal keeps the form; what the server took while its answer was lost is not sent again', async () => {
  const at = await open(newRequest(adjustCOD, [{ OrderCode: orderCode(0), ID: orderID(0), CODBBGN: '5' }]))
  await at.choose(/^Lý do/, 'Khách trả thiếu')
  await at.user.type(screen.getByLabelText('Tài xế mô tả thêm'), 'Thiếu tiền lẻ')
  at.tenant.answer('Distribution_Action', { fault: 'refused', text: 'Chuyến đang <b>khóa</b>.', times: 1 })
  await at.tap('GỬI ĐỀ NGHỊ', 'Đồng ý')
  // The text is matched against a whole element. It is found only if the server's markup is
  // rendered, so that the word stands in an element of its own.
  await at.see('khóa')
  await at.tap('Đóng')
  expect(screen.getByLabelText('Tài xế mô tả thêm')).toHaveProperty('value', 'Thiếu tiền lẻ')
  // The line stays bad: the truth is not known either.
  at.tenant.answer('Distribution_Action', { fault: 'lost', times: 1 })
  await at.tap('GỬI ĐỀ NGHỊ')
  await at.see(/^Bạn có chắc/)
  // The post arrives but its answer is lost, and the reload that could tell is cut as well. The
  // app can't know yet whether the request was taken, so the driver is able to try again.
  at.tenant.answer('Distribution_Item', { fault: 'cut', times: 1 })
  await at.tap('Đồng ý', 'OK', 'GỬI ĐỀ NGHỊ')
  await at.see('Đang chờ duyệt')
  expect(screen.queryByRole('button', { name: 'GỬI ĐỀ NGHỊ' })).toBeNull()
  // The confirmation is still open although the order now shows as waiting. Agreeing must lead to
  // the notice that the earlier content was saved, not to another post.
  await at.tap('Đồng ý')
  await at.see(/^Nội dung gửi lần trước đã được lưu/)
  // One entry is the refused attempt, the other the one whose answer was lost. The third attempt
  // adds none.
  expect(at.posted()).toEqual(['actionRequest', 'actionRequest'])
})

test('a line that fails while the form opens is told of once', async () => {
  const at = await open(
    newRequest(partialDelivery, [{ OrderCode: orderCode(0), ID: orderID(0), LocationReturnID: stock.ID, ...goods }]),
    (_, server) => {
      // Each load fails just once, so a repeated load succeeds. One tap on OK must be enough to
      // bring all of them back, including the stock's name.
      for (const load of ['Distribution_Item', 'App_GroupDeliveryReason_List', 'App_StockReturnList'] as const)
        server.answer(load, { fault: 'cut', times: 1 })
    },
  )
  await at.tap('OK')
  await at.see(stock.name)
  expect(screen.queryByRole('button', { name: 'OK' })).toBeNull()
})

test('a late answer leads nobody away', async () => {
  const at = await open(newRequest(adjustCOD, [{ OrderCode: orderCode(0), ID: orderID(0), CODBBGN: '5' }]))
  await at.choose(/^Lý do/, 'Khách trả thiếu')
  at.tenant.answer('Distribution_Action', { fault: 'late', seconds: 0.5, times: 1 })
  await at.tap('GỬI ĐỀ NGHỊ', 'Đồng ý')
  goState('notification')
  // The answer takes 500 ms, so after 700 ms it has surely arrived. By then the driver is on
  // another page and has to stay there.
  await new Promise(done => setTimeout(done, 700))
  expect([top.value?.state, at.posted()]).toEqual(['notification', ['actionRequest']])
})

test('a request that waits shows what was asked, and can be taken back', async () => {
  const at = await open(sentRequest)
  await at.see('Chờ duyệt giao 1 phần')
  await at.see('Hàng hư hỏng, móp méo')
  await at.see(stock.name)
  expect(at.tenant.calls('Distribution_ActionRequest_Item')).toEqual([
    { DITOMasterID, OPSLocationID: stopID, CATLocationID: expect.any(Number), OrderID: orderID(1), ...versions },
  ])
  // The first withdrawal is refused. The request stays on the screen and can be withdrawn again,
  // which is why two equal posts are expected below.
  at.tenant.answer('Distribution_Action', { fault: 'refused', text: 'Thử lại sau.', times: 1 })
  await at.tap('HUỶ ĐỀ NGHỊ', 'Đồng ý', 'Đóng', 'HUỶ ĐỀ NGHỊ')
  await at.see('Bạn có chắc chắn muốn huỷ đề nghị duyệt này không?')
  await at.tap('Đồng ý')
  await at.see('Đề nghị đã bị hủy')
  await at.isAt('distribution_meridox_showStatusLocation')
  const cancel = {
    ActionType: 'cancelActionRequest',
    DITOMasterID,
    OPSLocationID: stopID,
    CATLocationID: expect.any(Number) as number,
    ID: expect.any(Number) as number,
    ...versions,
  }
  expect(postedActions(at.tenant)).toEqual([cancel, cancel])
})

// An empty record has to be treated like null: without a usable request there is nothing to show
// or to take back.
test.each([
  [
    'a settled one',
    {
      ID: 7,
      StatusID: requestStatus.refused,
      TypeOfRequestID: partialDelivery,
      ListOrderCode: ['SO7'],
      ReasonNote: 'x',
    },
    'Không được duyệt',
  ],
  ['none any more', null, /^Đơn hàng không còn đề nghị nào chờ duyệt/],
  ['an empty record', {}, /^Đơn hàng không còn đề nghị nào chờ duyệt/],
])('where an order has no open request but %s there is only the way back', async (_, answer, text) => {
  const at = await open(sentRequest, (_, tenant) => tenant.answer('Distribution_ActionRequest_Item', () => answer))
  await at.see(text)
  // The footer is compared as a whole, so a button to send or withdraw would fail here as well.
  expect([...document.querySelectorAll('main footer button')].map(button => button.textContent)).toEqual(['Bỏ Qua'])
  expect(screen.queryByText(/^Chờ duyệt|^Đề nghị đã gửi/)).toBeNull()
})

test('goods are taken along until later, in a window that can be kept', async () => {
  const at = await open(redelivery, lines => {
    // One order has been handed over, and another one begins here.
    const done = lines[2]
    // All lines of the order are changed, since a single open one could keep it in the list.
    // Neither this order nor the one that begins at this stop may appear in `ListID` below.
    lines.filter(({ OrderID }) => OrderID === done.OrderID).forEach(line => (line.DITOGroupProductStatusID = 219))
    Object.assign(lines.at(-1)!, { CATLocationFromID: lines[0].CATLocationToID })
  })
  const tries = async (text: string) => {
    await at.tap('HẸN GIAO LẠI SAU')
    await at.see(text)
    await at.tap('OK')
  }
  const hours = async (from: string, to: string) => {
    await chooseTime(at.user, 'Từ', from)
    await chooseTime(at.user, 'Đến', to)
  }
  await at.see(/^Sau khi thực hiện Hẹn giao lại sau/)
  await tries('Vui lòng chọn lý do hẹn giao trước.')
  await at.choose(/^Lý do hẹn giao lại sau trong ngày/, 'Hết giờ nhận hàng')
  // On one date 00:30 lies before 23:30, so a window across midnight is turned down.
  await hours('23:30', '00:30')
  await tries('Không thể thực hiện hẹn giao do quá thời gian quy định. Vui lòng thực hiện các xác nhận khác.')
  // The hours are in order now, but the date is a year back. This reaches the separate check
  // against the present time.
  await at.tap(/^Ngày hẹn giao/, 'Năm trước', '15', 'Đồng ý')
  await hours('08:00', '09:00')
  await tries('Vui lòng chọn khoảng thời gian hẹn giao sau thời điểm hiện tại.')
  // Two years forward make up for the one back, so the date lies in the future on whatever day the
  // test runs.
  await at.tap(/^Ngày hẹn giao/, 'Năm sau', 'Năm sau', '15', 'Đồng ý')
  await at.tap('HẸN GIAO LẠI SAU')
  await at.see('Xác nhận hẹn giao lại?')
  at.tenant.answer('Distribution_Action', { fault: 'lost', times: 1 })
  await at.tap('Đồng ý')
  // The server has it all the same.
  await at.isAt('distribution_status')
  const [posted] = postedActions(at.tenant)
  expect(posted).toEqual({
    ActionType: 'deliveryAfter_Redelivery2',
    DITOMasterID,
    OPSLocationID: stopID,
    ListID: [orderID(0), orderID(1)],
    ReasonID: expect.any(Number),
    ReasonNote: '',
    DateFrom: expect.stringMatching(/:00\.000Z$/),
    DateTo: expect.stringMatching(/:00\.000Z$/),
    InputInt1: -1,
    ...versions,
  })
  // The window from 08:00 to 09:00 lasts one hour, 3,600,000 ms, wherever the test runs. The hours
  // were kept when the date changed.
  expect(Date.parse(posted.DateTo as string) - Date.parse(posted.DateFrom as string)).toBe(3_600_000)
  expect(at.posted()).toHaveLength(1)
})

// Opening the app only sets up the server's data. The decisions are then made on the records, and
// `line` is the same object throughout, so each check sees the latest state.
test('what the dispatcher allows shows on the goods lines of the order', async () => {
  const { tenant } = await open(sentRequest)
  const [trip] = driversTrips(
    tenant.tenants.find(({ id }) => id === 'meridox')!,
    'byorder',
  )
  const [request] = requestsOf(trip)
  const line = trip.record.ListGroupProduct.find(({ OrderID }) => OrderID === orderID(1))!
  answerRequest(trip, request, requestStatus.processing)
  expect(line).toMatchObject({ StatusActionRequestID: 2, TypeOfActionRequestID: partialDelivery })
  answerRequest(trip, request, requestStatus.approved)
  // Approval clears the two request fields and moves the kind to `StatusActionID`. The quantity
  // becomes 10 less than `QuantityTranfer`, while the stop itself stays at arrived.
  expect(line).toMatchObject({
    StatusActionRequestID: 0,
    TypeOfActionRequestID: 0,
    StatusActionID: partialDelivery,
    QuantityBBGN: line.QuantityTranfer! - 10,
  })
  expect(trip.record.ListLocation.find(({ ID }) => ID === stopID)?.DITOLocationStatusID).toBe(stopStatus.arrived)
})
