/*
 * Works the goods dialogs of a container stop as a driver does, by pressing named buttons and
 * typing, and compares the requests that go out with what was entered. A test opens its trip
 * through `open`, changes the trip, the stop or the tenant settings as it needs, and reads the
 * requests back through `posts()`. `tenant.answer` makes one answer refused or lost, which shows
 * whether a second try sends the same thing twice. `checkedTons` is the exception: its rules are
 * tested directly, without a page.
 */
import { screen, waitFor, within } from '@testing-library/dom'
import { expect, test } from 'vitest'
import { stopStatus, stopType, type COTOGroupProduct, type COTOMaster } from '@/records/container'
import { settingService, type TenantSettings } from '@/services/session/setting.service'
import { containerPosts, openContainerStop, type Change } from '../../../../../tests/container'
import { checkedTons, type GroupTons } from './real-quantity'

/** The delivery of the sample trip, where the driver has arrived. */
async function open({ trip, stop }: Change = {}, tenantSettings: TenantSettings = {}) {
  // `stop` is spread after the arrived status, so a test may replace that status too.
  const opened = await openContainerStop(5, { trip, stop: { COTOLocationStatusID: stopStatus.arrived, ...stop } })
  Object.assign(settingService.data, tenantSettings)
  const { tenant, user } = opened
  // Each button is awaited before it is clicked, so one list may name buttons that only appear
  // after the previous click. A string must match the whole accessible name; a pattern serves for
  // buttons whose name holds more than the known words.
  const tap = async (...names: (string | RegExp)[]) => {
    for (const name of names) await user.click(await screen.findByRole('button', { name }))
  }
  // Typing adds to what a field holds, so without the clearing '7.5' typed over 10 would give
  // '107.5'.
  const type = async (field: HTMLElement, text: string) => {
    await user.clear(field)
    await user.type(field, text)
  }
  // The stop is on screen once its departure button is there. Tests that query without waiting
  // rely on this.
  await screen.findByRole('button', { name: 'RA' })
  return { tenant, user, tap, type, posts: () => containerPosts(tenant) }
}
/**
 * Queries are bound to the named dialog, so equal texts or fields on the page behind it can't
 * match.
 */
const popup = async (name: string) => within(await screen.findByRole('dialog', { name }))

/** Two lines of one container and one of another, all delivered here. */
const line = (ID: number, OPSContainerID: number, OrderID: number, more: Partial<COTOGroupProduct> = {}) =>
  ({
    ID,
    OPSContainerID,
    OrderID,
    OrderCode: `SO${OrderID}`,
    GroupProductCode: 'GAO',
    ProductName: 'Gạo',
    LocationFromID: 501,
    LocationToID: 603,
    QuantityTranfer: 12,
    QuantityBBGN: 10,
    QuantityReturn: 0,
    ...more,
  }) as COTOGroupProduct
/**
 * The second container has no number on purpose: the return dialog then has to fall back on its
 * position, 'Cont 2'.
 */
const carrying = (ListGroupProduct: COTOGroupProduct[], more: Partial<COTOMaster> = {}): Partial<COTOMaster> => ({
  ListContainer: [
    { ID: 1, ContainerNo: 'TCLU1' },
    { ID: 2, ContainerNo: '' },
  ],
  ListGroupProduct,
  ...more,
})
const versions = { Version: expect.any(String), VersionString: expect.any(String) }
/**
 * Most requests here carry only this one of the two. `toEqual` would fail on an unexpected
 * `Version`, so only the request to the dispatcher is compared with both.
 */
const { VersionString } = versions

// Counted line by line

test('what was delivered is entered before the departure; a refusal and "Đóng" leave the trip as it was', async () => {
  const { tenant, tap, type, posts } = await open({
    trip: carrying([line(1, 1, 11), line(2, 2, 12, { LocationToID: 9 })], {
      IsShowDeliveredInvoiceNumber: true,
      IsLCLConstraintBBGN: true,
    }),
    stop: { IsGroupProductUnLoad: true },
  })
  await tap('RA')
  await screen.findByText('Cần nhập sản lượng giao trước khi rời kho')
  await tap('OK')
  const fields = () => screen.getAllByRole('textbox')
  await screen.findByText('Số chứng từ giao hàng')
  await type(fields()[0], '7.5')
  await type(fields()[1], 'CT-7')
  // Only the next action is refused. The 'OK' below closes the message about it, and the form must
  // still hold both entries.
  tenant.answer('Container_Action', { fault: 'refused', times: 1 })
  await tap('Lưu', 'OK')
  expect(fields().map(field => (field as HTMLInputElement).value)).toEqual(['7.5', 'CT-7'])
  // Opening the form again shows the 10 of the trip record, so neither the typing nor the refused
  // request has changed the record.
  await tap('Đóng', 'NHẬP SẢN LƯỢNG GIAO')
  expect((fields()[0] as HTMLInputElement).value).toBe('10')
  await type(fields()[0], '8')
  await tap('Lưu')
  await screen.findByText('Thao tác thành công !!!')
  const sent = { ...line(1, 1, 11), QuantityBBGN: 8 }
  // The refused request is `posts()[0]`, so the accepted one has index 1. It carries the whole
  // line with 8 in place of 10.
  expect(posts()[1]).toEqual({
    ActionType: 'editgroupproduct',
    COTOMasterID: 9100,
    ListGroupProduct: [sent],
    VersionString,
  })
  // The same button now reaches the question about leaving, because the quantity has been entered.
  await tap('RA')
  await screen.findByText('Xác nhận rời điểm?')
})

test('an inspection stand counts both ways, with what some tenants want to see', async () => {
  // With 603 as origin as well as the default destination, the same line is both received and
  // delivered at this stop.
  const here = { LocationFromID: 603, IsOverTransfer: true, Bill: 'HG1' }
  const { tap } = await open(
    { trip: carrying([line(1, 1, 11, here)]), stop: { TypeOfTOLocationID: stopType.inspection } },
    { IsWembrix: true, IsTruckCustomInput: true },
  )
  await tap('NHẬP SẢN LƯỢNG NHẬN')
  expect((await popup('Nhập sản lượng nhận')).queryByText('Chênh lệch')).toBeNull()
  await tap('Đóng', 'NHẬP SẢN LƯỢNG GIAO')
  const delivered = await popup('Nhập sản lượng giao')
  // The difference is delivered minus transferred: 10 - 12 = -2. The receiving form above must not
  // show that caption at all.
  for (const text of ['HG1', 'Chênh lệch', '-2']) delivered.getByText(text)
})

// Weighed

const weighed = (more: Partial<COTOMaster> = {}): Change => ({
  trip: carrying([line(1, 1, 11, { Ton: 5 })], { IsTruckNotTonBBGN: true, ...more }),
  stop: { IsGroupProduct: true },
})

test('tons are counted by the server before they are saved, and the departure goes on', async () => {
  const { tenant, tap, type, posts } = await open(weighed())
  await tap('RA')
  const form = await popup('Nhập sản lượng thực')
  // The first text box of the form is the number of trips; the ticket numbers are found by their
  // label instead.
  const [trips] = form.getAllByRole('textbox')
  const save = () => form.getByRole<HTMLButtonElement>('button', { name: 'Đã giao hàng' })
  await type(trips, '2.5')
  await tap('Đồng ý')
  await screen.findByText('Vui lòng nhập vào tổng số chuyến hợp lệ.')
  await tap('OK')
  // 2.5 is no whole number, so `recount` stops before it asks the server: no call was made, and
  // the delivery can't be saved as long as `isCounted` is false.
  expect([save().disabled, tenant.calls('Container_MasterGroupChange')]).toEqual([true, []])
  await type(trips, '2')
  await tap('Đồng ý')
  await form.findByText('10.000')
  // The count has filled in the tons but no ticket number. With a single group of goods each row
  // needs both, so this is refused.
  await tap('Đã giao hàng')
  await screen.findByText('Vui lòng nhập đầy đủ thông tin trước khi lưu !!!')
  await type(form.getByLabelText('Số phiếu'), '15,16')
  await tap('Đã giao hàng')
  await screen.findByText('Xác nhận rời điểm?')
  const rows = [{ GroupProductID: 31, GroupProductCode: 'GAO', Note: '15,16', TonTransfer: 10 }]
  // The first refusal was decided in the form, so a single request has gone out. Its rows are the
  // ones that the server counted, with the typed ticket numbers added.
  expect(posts()).toEqual([
    {
      ActionType: 'updatemastergroup',
      COTOMasterID: 9100,
      OPSLocationID: 910005,
      OPSLocationDate: expect.any(String),
      ListGroupProduct: rows,
      Quantity: 2,
      VersionString,
    },
  ])
  // The form was opened by the departure, so saving it went straight on to `locationleave`, which
  // waits for this confirmation.
  await tap('Đồng ý')
  await waitFor(() => expect(posts()[1]).toMatchObject({ ActionType: 'locationleave', IsNotDelivery: false }))
})

test('nothing delivered needs no count, and every later step says so; a refusal is shown and keeps all', async () => {
  // This setting makes `countsOf` choose the list and the action that cover several stops, hence
  // `Container_MasterGroupStockList` and 'updatemastergroupmultiple' below.
  const { tenant, tap, type, posts } = await open(weighed({ IsMobileContTotalJoinMultipleStock: true }))
  await tap('NHẬP SẢN LƯỢNG THỰC')
  const form = await popup('Nhập sản lượng thực')
  expect(tenant.calls('Container_MasterGroupStockList')).toEqual([
    { action: { COTOMasterID: 9100, OPSLocationID: 910005 } },
  ])
  // This button isn't held back by a missing count, but `checkedTons` still wants a ticket number.
  // On such a trip the message ends in a full stop instead of ' !!!'.
  await tap('Không giao được hàng')
  await screen.findByText('Vui lòng nhập đầy đủ thông tin trước khi lưu.')
  await type(form.getByLabelText('Số phiếu'), '7')
  tenant.answer('Container_Action', { fault: 'refused', times: 1 })
  // The first press is refused, 'OK' closes the message, and the second press saves without
  // anything being typed again.
  await tap('Không giao được hàng', 'OK', 'Không giao được hàng')
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull())
  await tap('RA', 'Đồng ý')
  // Both tries are listed, the refused one first. The departure then says that nothing was
  // delivered, since the accepted save has marked the session so.
  await waitFor(() =>
    expect(posts().map(({ ActionType, IsNotDelivery }) => [ActionType, IsNotDelivery])).toEqual([
      ['updatemastergroupmultiple', undefined],
      ['updatemastergroupmultiple', undefined],
      ['locationleave', true],
    ]),
  )
})

test('whoever took "Không giao được hàng" by mistake, and saves the delivery, leaves with a delivery', async () => {
  const { tap, type, posts } = await open(weighed())
  await tap('RA')
  const form = await popup('Nhập sản lượng thực')
  await type(form.getByLabelText('Số phiếu'), '7')
  await tap('Không giao được hàng')
  await screen.findByText('Xác nhận rời điểm?')
  // The question about leaving is turned down, then the form is opened again, counted and saved as
  // delivered. Saving resets both marks before it sets its own, so the earlier answer can't
  // survive beside the new one.
  await tap('Hủy', 'NHẬP SẢN LƯỢNG THỰC', 'Đồng ý', 'Đã giao hàng')
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull())
  await tap('RA', 'Đồng ý')
  await waitFor(() => expect(posts().at(-1)).toMatchObject({ ActionType: 'locationleave', IsNotDelivery: false }))
})

const group = (GroupProductID: number, TonTransfer?: number, Note?: string): GroupTons => ({
  GroupProductID,
  TonTransfer,
  Note,
})
// Each case has a name, the rows and a part of the expected refusal; `undefined` means that the
// rows are accepted. The refusals follow the order in which `checkedTons` applies its rules, so a
// row set must pass the earlier rules to reach a later one. Two rows with the same
// `GroupProductID` are still one group, and then an empty row isn't allowed.
test.each<[string, GroupTons[], string | undefined]>([
  ['no rows', [], 'đầy đủ thông tin'],
  ['one group in two rows, of which one is empty', [group(1, 2, '5'), group(1)], 'đầy đủ thông tin'],
  ['several groups without tons', [group(1, 0, '5'), group(2)], 'đầy đủ thông tin'],
  ['tons without a ticket', [group(1, 2), group(2, 1, '5')], 'nhập số phiếu'],
  ['a ticket with a letter', [group(1, 2, '5a'), group(2)], 'Số phiếu chỉ'],
  ['a ticket without tons', [group(1, 0, '5'), group(2, 2, '6')], 'nhập số tấn'],
  ['one of several groups', [group(1, 2.5, '15,16'), group(2)], undefined],
])('%s', (_, rows, refusal) => {
  // Without `checksTickets` the ticket '5a' would pass.
  const [said, saved] = checkedTons(rows, { end: '.', checksTickets: true })
  if (refusal) return expect(said).toContain(refusal)
  // With several groups an empty row is kept and filled with 0 and an empty note. Tons may be a
  // fraction, as 2.5 here, while the number of trips may not.
  expect(saved).toEqual([rows[0], { GroupProductID: 2, TonTransfer: 0, Note: '' }])
})

// Given back on the same order

const mayReturn = (...more: string[]) => ({ ActionConfigs: ['ReturnSameOrder', ...more] })
/**
 * The return dialog refuses to save without a reason, so each test that saves a return picks one
 * this way.
 */
const reason = async (tap: (...names: (string | RegExp)[]) => Promise<void>) => {
  await tap(/Chọn lý do trả về/)
  ;(await screen.findByRole('option', { name: 'Giao sai hàng' })).click()
}

test('one container goes back as a whole, of the other a part; the dispatcher is asked once, also when his answer is lost', async () => {
  const lines = [
    line(1, 1, 11, { QuantityReturn: 2 }),
    line(2, 1, 12),
    line(3, 1, 11),
    line(4, 2, 13),
    line(5, 2, 13, { QuantityTranfer: 8 }),
  ]
  const { tenant, user, tap, type, posts } = await open({
    trip: carrying(lines),
    stop: mayReturn('ReturnSameOrder_RequireRequest'),
  })
  await tap('TRẢ VỀ CÙNG ĐƠN')
  await screen.findByText('Số container: Cont 2')
  await user.click(screen.getAllByRole('checkbox')[0])
  await tap('Gửi đề nghị')
  await screen.findByText('Vui lòng chọn lý do trả về')
  await tap('OK')
  const [part, underloaded] = (await popup('Nhập sản lượng trả về')).getAllByRole('textbox')
  // The limit is the smaller of handed over and transferred: min(10, 12) = 10 for the first field
  // and min(10, 8) = 8 for the second. One more than that is refused, and the field returns to its
  // stored 0.
  for (const [field, tooMany] of [
    [part, '11'],
    [underloaded, '9'],
  ] as const) {
    await type(field, tooMany)
    await tap('Gửi đề nghị')
    await screen.findByText('Không cho phép nhập số lớn hơn sản lượng giao.')
    await tap('OK')
    expect((field as HTMLInputElement).value).toBe('0')
  }
  await type(part, '4')
  await reason(tap)
  // The request arrives but its answer doesn't. The second press must notice that the goods are in
  // a request by now and report success without sending again.
  tenant.answer('Container_Action', { fault: 'lost', times: 1 })
  await tap('Gửi đề nghị', 'OK', 'Gửi đề nghị')
  await screen.findByText('Thao tác thành công !!!')
  const back = (ID: number, QuantityReturn: number) => ({ ID, QuantityReturn })
  const ListContainer = [
    {
      OPSContainerID: 1,
      IsReturnAll: true,
      ListOrder: [
        { OrderID: 11, ListGroupProduct: [back(1, 12), back(3, 10)] },
        { OrderID: 12, ListGroupProduct: [back(2, 10)] },
      ],
    },
    { OPSContainerID: 2, IsReturnAll: false, ListOrder: [{ OrderID: 13, ListGroupProduct: [back(4, 4)] }] },
  ]
  expect(posts()).toEqual([
    {
      ActionType: 'actionRequest',
      COTOMasterID: 9100,
      OPSLocationID: 910005,
      Lat: null,
      Lng: null,
      ...versions,
      ActionRequest: { TypeOfRequestID: 89, ReasonID: expect.any(Number), ReasonNote: '', ListContainer },
    },
  ])
})

test('what was typed goes out, also where it went back before; one that goes back to nothing is no return', async () => {
  const { tap, type, posts } = await open({
    trip: carrying([line(1, 1, 11, { QuantityReturn: 2 }), line(2, 2, 12)]),
    stop: mayReturn(),
  })
  await tap('TRẢ VỀ CÙNG ĐƠN')
  const fields = (await popup('Nhập sản lượng trả về')).getAllByRole('textbox')
  await reason(tap)
  await type(fields[0], '0')
  await type(fields[1], '3')
  await tap('Lưu')
  await screen.findByText('Không có hàng trả về.')
  await tap('OK')
  // 2 is the stored quantity. It must still go out, since the driver has entered it himself, so
  // both containers are expected below.
  await type(fields[0], '2')
  await tap('Lưu')
  await screen.findByText('Thao tác thành công !!!')
  const ListContainer = [1, 2].map(OPSContainerID => expect.objectContaining({ OPSContainerID }))
  expect(posts()).toMatchObject([{ ActionType: 'updateQuantityReturnSameOrder', ActionRequest: { ListContainer } }])
})

test('a whole container is all of it, also where a search shows one line', async () => {
  // Thirteen lines are enough to bring up the search box, and 'Gạo 13' fits just one of them.
  const lines = Array.from({ length: 13 }, (_, i) => line(i + 1, 1, 11, { ProductName: `Gạo ${i + 1}` }))
  const { user, tap, posts } = await open({ trip: carrying(lines), stop: mayReturn() })
  await tap('TRẢ VỀ CÙNG ĐƠN')
  await user.type(await screen.findByRole('searchbox'), 'Gạo 13')
  // The list has to be narrowed down before the box is ticked; otherwise the test would tick a
  // container with all its lines in view.
  await waitFor(() => expect(screen.getAllByText('Mã đơn hàng:')).toHaveLength(1))
  await user.click(screen.getByRole('checkbox'))
  await reason(tap)
  await tap('Lưu')
  await waitFor(() => expect(posts()).toHaveLength(1))
  const [
    {
      ListOrder: [{ ListGroupProduct }],
    },
  ] = (posts()[0].ActionRequest as { ListContainer: { ListOrder: { ListGroupProduct: object[] }[] }[] }).ListContainer
  expect(ListGroupProduct).toHaveLength(13)
})

test('where nothing was delivered, or all is asked for already, nothing opens', async () => {
  const { tap } = await open({
    trip: carrying([line(1, 1, 11, { QuantityBBGN: 0 }), line(2, 2, 12, { StatusActionRequestID: 10 })]),
    stop: mayReturn(),
  })
  await tap('TRẢ VỀ CÙNG ĐƠN')
  await screen.findByText('Không có hàng hóa cần trả về.')
})

// Taken back

test('goods taken back go out once, also where the list names only their place and quantity', async () => {
  const { tenant, tap, type, posts } = await open({ trip: { IsMobileContShowGroupReturn: true } })
  // The stored rows lose their product and their place ID, so the lost request can only be
  // recognised by what is left in them.
  tenant.alter<object[]>('Container_GroupReturn_List', rows =>
    rows.map(row => ({ ...row, ProductID: null, LocationToID: 0 })),
  )
  await tap('HÀNG LẤY VỀ', /Thêm hàng lấy về/)
  await type((await popup('Nhập hàng lấy về')).getAllByRole('textbox')[0], '3')
  tenant.answer('Container_Action', { fault: 'lost', times: 1 })
  await tap('Đồng ý', 'OK', 'Đồng ý')
  await screen.findByRole('cell', { name: /^1\. / })
  // The second press has found the goods in the list: there is one 'addgroupreturn' for two
  // presses.
  expect(posts().map(({ ActionType }) => ActionType)).toEqual(['gengroupreturn', 'addgroupreturn'])
})

test('goods are taken back with the stock’s code, and once, also when the answer is lost', async () => {
  const { tenant, user, tap, type, posts } = await open({
    trip: { IsMobileContShowGroupReturn: true },
    stop: { ConfirmCode: '2468' },
  })
  await tap('HÀNG LẤY VỀ', /Thêm hàng lấy về/)
  const form = await popup('Nhập hàng lấy về')
  const [quantity] = form.getAllByRole('textbox')
  await type(quantity, '3')
  // The second place is chosen for the first line. Its name must appear in the request and in the
  // list at the end.
  await user.click(form.getAllByRole('button', { name: /Điểm trả về/ })[0])
  ;(await screen.findAllByRole('option'))[1].click()
  await tap('Đồng ý')
  await screen.findByText('Nhập mã xác nhận không đúng')
  await tap('OK')
  await user.type(form.getByPlaceholderText('Kho nhập mã xác nhận'), '2468')
  // The second checkbox sends the goods to a yard and then demands that one is chosen. It is
  // unticked again below, so that the save can go on without a yard.
  const yard = form.getAllByRole('checkbox')[1]
  await user.click(yard)
  await tap('Đồng ý')
  await screen.findByText('Vui lòng chọn bãi khi chọn "Về bãi"')
  await tap('OK')
  await user.click(yard)
  tenant.answer('Container_Action', { fault: 'lost', times: 1 })
  await tap('Đồng ý', 'OK', 'Đồng ý')
  await screen.findByRole('cell', { name: '1. Kho Tân Tạo' })
  // Preparing the lines is a request of its own and comes first. The refused code, the missing
  // yard and the press after the lost answer add nothing to the two requests.
  expect(posts()).toEqual([
    {
      ActionType: 'gengroupreturn',
      COTOMasterID: 9100,
      CATLocationID: 603,
      OPSLocationDate: expect.any(String),
      VersionString,
    },
    {
      ActionType: 'addgroupreturn',
      COTOMasterID: 9100,
      CATLocationID: 603,
      ListGroupReturn: [expect.objectContaining({ TmpID: 1, Quantity: 3, LocationToName: 'Kho Tân Tạo' })],
      VersionString,
    },
  ])
})

// In the first case the driver closes the error and then gives up. In the second the answer takes
// half a second, so he gives up while it is pending and meets the error afterwards. Both times the
// list must show the stored goods.
test.each([
  ['after', 0, ['Đồng ý', 'OK', 'Hủy Bỏ']],
  ['before', 0.5, ['Đồng ý', 'Hủy Bỏ', 'OK']],
])('whoever gives up %s an answer is lost sees what the server has taken', async (_, seconds, taps) => {
  const { tenant, tap, type } = await open({ trip: { IsMobileContShowGroupReturn: true } })
  await tap('HÀNG LẤY VỀ', /Thêm hàng lấy về/)
  await type((await popup('Nhập hàng lấy về')).getAllByRole('textbox')[0], '3')
  tenant.answer('Container_Action', { fault: 'lost', seconds, times: 1 })
  await tap(...taps)
  await screen.findByRole('cell', { name: /^1\. / })
})

test('a quantity that is corrected after a lost answer is not taken back beside the first one', async () => {
  const { tenant, tap, type, posts } = await open({ trip: { IsMobileContShowGroupReturn: true } })
  await tap('HÀNG LẤY VỀ', /Thêm hàng lấy về/)
  const [quantity] = (await popup('Nhập hàng lấy về')).getAllByRole('textbox')
  await type(quantity, '3')
  tenant.answer('Container_Action', { fault: 'lost', times: 1 })
  await tap('Đồng ý', 'OK')
  // 3 has been stored without the driver knowing, and he now wants 4. Sending that as new goods
  // would take back 7 in all, so the next press reports the earlier entry instead.
  await type(quantity, '4')
  await tap('Đồng ý')
  await screen.findByText(/^Nội dung gửi lần trước đã được lưu/)
  await tap('OK')
  // The list shows the 3 that was stored, not the 4 that was typed last.
  await screen.findByRole('cell', { name: '3' })
  expect(posts().filter(({ ActionType }) => ActionType === 'addgroupreturn')).toHaveLength(1)
})
