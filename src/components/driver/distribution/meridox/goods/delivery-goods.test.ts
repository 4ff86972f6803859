/*
 * Drives the goods page of a delivery stop the way a driver does, in a test app whose answers the
 * tests control. The opening helper changes the goods lines and the stop, opens the page, and
 * returns tools to type, tap and read back what was posted. The records it hands out belong to the
 * server, so a test that alters them can play the dispatcher, and the page learns of it when it
 * asks again. A typed figure becomes an entry once its field is left; from there it goes into a
 * save or a request, or is given up when the order is closed or the stop is left.
 */
import { screen, waitFor, within } from '@testing-library/dom'
import { expect, test } from 'vitest'
import { stopStatus, type DITOLocation } from '@/records/distribution'
import type { DITOGroupProduct } from '@/records/goods-lines'
import { goBack, reloadState, top } from '@/services/navigation'
import { holdsEntries, holdsUnsent } from '@/services/unsent'
import { unpacked } from '../../../trip/papers/packed'
import { tripID } from '../../../../../../server/data/trips'
import { driversTrips, postedActions } from '../../../../../../tests/delivery'
import { openApp } from '../../../../../../tests/open-app'

const ID = tripID('GIAO-1') * 100 + 2
/**
 * Takes a zero-based position, while the code itself counts from 1. If the trip's number were 7,
 * the first order would be SO70-1 and the stop above 702.
 */
const code = (i: number) => `SO${tripID('GIAO-1') * 10}-${i + 1}`
/**
 * Neither an outcome nor a pending request. A test that passes its own lines replaces this default
 * as a whole, so it has to spread these two zeros in again where it needs them.
 */
const open: Partial<DITOGroupProduct> = { StatusActionID: 0, StatusActionRequestID: 0 }

/** The goods of the stop: each order has 50 packets and 100 boxes, all at 12,000. */
async function openGoods({
  lines = open,
  stop,
}: { lines?: Partial<DITOGroupProduct>; stop?: Partial<DITOLocation> } = {}) {
  // Filled by the callback below while the app is being set up, so the helpers returned at the end
  // refer to the server's records and not to this empty array.
  let all: DITOGroupProduct[] = []
  const { tenant, user } = await openApp('distribution_meridox_showStatusLocation', {
    as: 'byorder',
    params: { ID },
    prepare(site) {
      const [{ record }] = driversTrips(site, 'byorder')
      all = record.ListGroupProduct
      all.forEach(line => Object.assign(line, lines))
      Object.assign(record.ListLocation[1], stop)
    },
  })
  // Gives null for a button that isn't on the page, so a test can tell a missing button from a
  // disabled one.
  const button = (name: string) => screen.queryByRole<HTMLButtonElement>('button', { name })
  // The index picks among the matching fields from top to bottom. As an order has one line of
  // boxes, index 2 of the boxes is the third order.
  const field = (name: RegExp, order = 0) => screen.getAllByLabelText<HTMLInputElement>(name)[order]
  const openTab = async (name: RegExp) => user.click(await screen.findByRole('tab', { name }))
  const posts = (type: string) => postedActions(tenant).filter(({ ActionType }) => ActionType === type)
  await openTab(/Hàng hoá/)
  await screen.findAllByLabelText(/Thực giao/)
  return {
    tenant,
    user,
    /** The lines of all orders, as the server has them. */
    all,
    button,
    field,
    openTab,
    posts,
    // Leaves the cursor in the field, so the figure doesn't count yet. Digits are typed without
    // separators: 1,000,000 goes in as 1000000, and the field shows the commas.
    async type(name: RegExp, figure: number, order = 0) {
      await user.clear(field(name, order))
      await user.type(field(name, order), String(figure))
    },
    // Enter goes to whichever field was typed in last. An earlier field has already been left when
    // the cursor moved on to the next.
    async leave() {
      await user.keyboard('{Enter}')
    },
    // Waits for each button before pressing it, so one call can walk through a chain of dialogs. A
    // plain string has to match exactly, capitals included: 'LƯU' is the button on the page, 'Lưu'
    // the answer in the dialog about a figure far from the plan.
    async tap(...names: (string | RegExp)[]) {
      for (const name of names) await user.click(await screen.findByRole('button', { name }))
    },
    saves: () => posts('updateGroup'),
    /** Opens the papers of the first order. */
    async openPapers() {
      await openTab(/Upload/)
      await user.click((await screen.findAllByRole('button', { name: 'Upload File' }))[0])
    },
    /** The dispatcher is asked about the first order (1), or has refused (0). Meanwhile other orders can be changed. */
    async decide(StatusActionRequestID: number) {
      // Changes the server's records and not the page, which is why a reload follows. The wait
      // then holds the test until the boxes of the first order are locked or open again.
      for (const line of all) if (line.OrderID === all[0].OrderID) Object.assign(line, { StatusActionRequestID })
      reloadState()
      await waitFor(() => expect(field(boxes).disabled).toBe(StatusActionRequestID > 0))
    },
  }
}

const boxes = /Thực giao: Sữa/
const packets = /Thực giao: Bột/
const cash = /Thu COD/

test('a figure counts when its field is left; what a refusal, a lost answer or a reload meets is still there', async () => {
  const at = await openGoods()
  await at.type(boxes, 110)
  // While a figure is being typed there is nothing to save yet and no request can be sent, but the
  // entry already counts as unsent.
  expect([at.button('LƯU'), at.button('Hủy giao')!.disabled, holdsUnsent()]).toEqual([null, true, true])
  await at.leave()
  // 50 packets and 110 boxes are 160 pieces at 12,000, which makes 1,920,000. The cash follows the
  // quantities because no other amount was typed.
  await waitFor(() => expect(at.field(cash).value).toBe('1,920,000'))
  expect(at.button('Hủy giao')!.disabled).toBe(false)

  at.tenant.answer('Distribution_Action', { fault: 'refused', text: 'Đã khóa sổ.', times: 1 })
  await at.tap('LƯU')
  await screen.findByText('Đã khóa sổ.')
  await at.tap('Đóng')
  // Here the save reaches the server and its answer is lost. The page finds 110 when it loads
  // again, and so drops the entry instead of offering to save it once more.
  at.tenant.answer('Distribution_Action', { fault: 'lost', times: 1 })
  await at.tap('LƯU', 'OK')
  // The figure that the server shows now is saved.
  await waitFor(() => expect([at.button('LƯU'), holdsUnsent()]).toEqual([null, false]))
  expect(at.field(boxes).value).toBe('110')

  await at.type(boxes, 105)
  await at.leave()
  // Keeps the element itself. After the reload a button of the same name is drawn anew, and only a
  // different element proves that the page was rebuilt with the entry still in it.
  const before = at.button('LƯU')
  reloadState()
  await waitFor(() => expect(at.button('LƯU')).not.toBe(before))
  await at.tap('LƯU')
  await screen.findByText('Lưu sản lượng thành công !!!')
  await waitFor(() => expect(at.button('LƯU')).toBeNull())
  expect([at.field(boxes).value, at.field(cash).value, holdsUnsent()]).toEqual(['105', '1,860,000', false])
  // The refused save, the one whose answer was lost and the last one: attempts are counted, not
  // successes.
  expect(at.saves()).toHaveLength(3)
  expect(at.saves()[2]).toEqual({
    ActionType: 'updateGroup',
    DITOMasterID: tripID('GIAO-1'),
    OPSLocationID: ID,
    CATLocationID: expect.any(Number),
    Version: expect.any(String),
    VersionString: expect.any(String),
    ListGroup: [
      expect.objectContaining({ QuantityBBGN: 50, OrderCode: code(0) }),
      expect.objectContaining({ QuantityBBGN: 105, CODUnitPrice: 12_000 }),
    ],
  })
})

test('a weight that may be in thousands counts once it is clear', async () => {
  // Both lines of an order get these figures, so the expected cash is for 12,000 and 12,050
  // together: 24,050 times 12,000 is 288,600,000.
  const at = await openGoods({ lines: { ...open, TypeOfPackageID: 42, QuantityTranfer: 12_000, QuantityBBGN: 12_000 } })
  await at.user.clear(at.field(boxes))
  // Typed as text, because the comma matters here: it may separate thousands or decimals. The page
  // offers the readings as buttons, and the test takes the one in thousands.
  await at.user.type(at.field(boxes), '12,050')
  await at.leave()
  await at.tap(/^12.nghìn.050/)
  await waitFor(() => expect([at.field(boxes).value, at.field(cash).value]).toEqual(['12,050', '288,600,000']))
})

test('what the dispatcher has counted of an order’s other goods is read before the order is saved', async () => {
  const at = await openGoods()
  await at.type(boxes, 110)
  await at.leave()
  // Changed behind the page's back, which still shows 50 packets. Before saving, the lines that
  // the driver hasn't typed in are compared with the server's; without that, the old 50 would
  // overwrite the 60.
  at.all[0].QuantityBBGN = 60
  await at.tap('LƯU')
  await screen.findByText(/^Trạng thái đơn hàng vừa được thay đổi/)
  await at.tap('OK')
  await waitFor(() => expect(at.field(packets).value).toBe('60'))
  await at.tap('LƯU')
  // The list has to match in length too, so the first attempt posted no save. The typed 110 has
  // survived the refresh that brought the 60.
  await waitFor(() => expect(at.saves()).toMatchObject([{ ListGroup: [{ QuantityBBGN: 60 }, { QuantityBBGN: 110 }] }]))
})

test('all lines of an order are saved, also those that the search hides; a figure far from the plan is asked about', async () => {
  const at = await openGoods()
  await at.user.selectOptions(screen.getByLabelText('Tìm theo'), 'Tìm hàng hoá')
  await at.user.type(screen.getByPlaceholderText('Nhập mã hàng hoá'), 'SDX')
  expect(screen.queryAllByLabelText(packets)).toEqual([])
  // Exactly three times the planned 100, which is where the question about a figure far from the
  // plan begins.
  await at.type(boxes, 300)
  await at.leave()
  await at.tap('LƯU')
  await screen.findByText(/chênh lệch nhiều so với kế hoạch/)
  await at.tap('Hủy')
  expect(at.saves()).toEqual([])
  await at.tap('LƯU', 'Lưu')
  await waitFor(() => expect(at.saves()).toMatchObject([{ ListGroup: [{ QuantityBBGN: 50 }, { QuantityBBGN: 300 }] }]))
})

test('a discarded change takes its stock along, and leaves the cash', async () => {
  const at = await openGoods()
  await at.type(boxes, 90)
  await at.type(cash, 1_000_000)
  await at.leave()
  await at.tap(/Chọn Kho trả về/)
  await at.user.click(await screen.findByRole('option', { name: 'Không có hàng trả về' }))
  // Clears the typed quantities and the chosen stock. The 1,000,000 stays, and now differs from
  // the 1,800,000 due for 150 pieces.
  await at.tap('HUỶ THAY ĐỔI')
  await waitFor(() => expect(at.field(boxes).value).toBe('100'))
  expect([at.field(cash).value, at.button('HUỶ THAY ĐỔI'), at.button('Giao 1 phần')!.disabled]).toEqual([
    '1,000,000',
    null,
    true,
  ])
  // Cash as expected is nothing to ask about.
  await at.type(cash, 1_800_000)
  await at.leave()
  expect([at.button('Chênh lệch COD')!.disabled, holdsUnsent()]).toEqual([true, false])
  // Short again, to see which stock the page proposes. Had the discarded choice survived, it would
  // say that nothing is returned instead of naming a stock.
  await at.type(boxes, 90)
  await at.leave()
  await screen.findByText('Kho Tân Tạo')
})

test('typed quantities have to be saved before a request about cash, which closes the order to changes', async () => {
  const at = await openGoods()
  await at.type(boxes, 110)
  await at.type(cash, 1_000_000)
  await at.leave()
  await at.tap('LƯU')
  await waitFor(() => expect(at.button('LƯU')).toBeNull())
  expect([at.field(cash).value, at.button('Chênh lệch COD')!.disabled]).toEqual(['1,000,000', false])

  await at.type(boxes, 105)
  await at.leave()
  // The cash still differs, but a quantity that isn't saved blocks the request, since that request
  // carries no quantities.
  expect(at.button('Chênh lệch COD')!.disabled).toBe(true)
})

test('stocks that have not come with the stop come when they are wanted', async () => {
  const at = await openGoods()
  // The list of stocks fails once, during the reload, and the driver closes the message. Opening
  // the choice later has to fetch the list again, or there would be no option to pick.
  at.tenant.answer('App_StockReturnList', { fault: 'cut', times: 1 })
  reloadState()
  await at.tap('OK')
  await at.type(boxes, 90)
  await at.leave()
  await at.tap(/Chọn Kho trả về/)
  await at.user.click(await screen.findByRole('option', { name: 'Không có hàng trả về' }))
  // 90 of 100 boxes can be saved without asking the dispatcher once nothing is returned.
  await screen.findByRole('button', { name: 'LƯU' })
})

test('who is at one order can’t begin with another', async () => {
  const at = await openGoods({ lines: { ...open, TypeOfPackageID: 42 } })
  await at.type(boxes, 90.5)
  // Moving to the second order leaves the first field, so 90.5 counts and its order is in hand.
  // The 5 typed after the message must not reach the second order, which keeps its 100.
  await at.user.click(at.field(boxes, 1))
  await screen.findByText(
    `Bạn đang thao tác với đơn hàng [${code(0)}], không thể đồng thời thao tác với đơn hàng khác.`,
  )
  await at.tap('OK')
  await at.user.keyboard('5')
  expect([at.field(boxes).value, at.field(boxes, 1).value]).toEqual(['90.5', '100'])
  expect(at.button('Giao 1 phần')!.disabled).toBe(false)
})

/**
 * The line of boxes. The packets are as planned, and a request lists just the lines whose
 * delivered quantity differs from the loaded one.
 */
const other = { ID: expect.any(Number) as number, QuantityBBGN: 90 }
// Button, figures to type, kind of request, and the orders it takes along. Cancelling without any
// entry covers the three orders of the stop; the other kinds take the one that was edited.
test.each<[string, [RegExp, number][], kind: string, orders: object[]]>([
  ['Hủy giao', [], '11', [0, 1, 2].map(i => ({ OrderCode: code(i), LocationReturnID: 502 }))],
  ['Giao 1 phần', [[boxes, 90]], '22', [{ OrderCode: code(0), LocationReturnID: 502, ListGroupProduct: [other] }]],
  ['Chênh lệch COD', [[cash, 5]], '55', [{ OrderCode: code(0), CODBBGN: '5' }]],
  [
    'Giao 1 phần và chênh lệch COD',
    [
      [boxes, 90],
      [cash, 5],
    ],
    '66',
    [{ OrderCode: code(0), CODBBGN: '5', LocationReturnID: 502, ListGroupProduct: [other] }],
  ],
])(
  '"%s" takes its orders along, and whoever comes back finds what he has typed',
  async (name, typed, typeOfRequestID, orders) => {
    const at = await openGoods()
    for (const [field, figure] of typed) await at.type(field, figure)
    await at.leave()
    await at.tap(name)
    await waitFor(() => expect(top.value?.state).toBe('distribution_meridox_sendRequest'))
    // What remains has to be exactly the stop and the kind, both as strings, though the page
    // passes the stop as a number.
    const { listChangedOrder, listChangedGroupProduct, ...more } = top.value!.params
    expect(more).toEqual({ ID: String(ID), typeOfRequestID })
    expect(unpacked(listChangedOrder)).toEqual(orders.map(order => ({ ID: expect.any(Number), ...order })))
    expect(unpacked(listChangedGroupProduct)).toEqual([])
    goBack()
    await screen.findAllByLabelText(boxes)
    // Figures below 1,000 are used, so the shown text has no separators and equals the plain
    // number.
    for (const [field, figure] of typed) expect(at.field(field).value).toBe(String(figure))
  },
)

test('where all goods go to one stock, the dispatcher is asked about the difference', async () => {
  const at = await openGoods({
    lines: { ...open, ActionConfigs: ['ReturnDifference'] },
    stop: { IsStockToReturn: true },
  })
  // The request for the difference stands in place of the one for a partial delivery. No stock is
  // asked for either, as the stop already settles where goods go.
  expect(at.button('Giao 1 phần')).toBeNull()
  expect(at.button('Trả về chênh lệch')!.disabled).toBe(true)
  await at.type(boxes, 90)
  await at.leave()
  expect(screen.queryByText('Chọn Kho trả về')).toBeNull()
  await at.tap('Trả về chênh lệch')
  await waitFor(() => expect(top.value?.params).toMatchObject({ typeOfRequestID: '88' }))
})

// The last value tells whether cancelling is disabled as well. Locked fields alone don't prevent
// it; a pending request does. The second case therefore leaves out the default lines.
test.each([
  ['before the arrival', { stop: { DITOLocationStatusID: stopStatus.planned } }, false],
  ['while the dispatcher is asked', { lines: { StatusActionRequestID: 1 } }, true],
  ['where nobody may change it', { lines: { ...open, IsDisabledEdit: true } }, false],
])('nothing is typed %s', async (_, given, isFixed) => {
  const at = await openGoods(given)
  // The query throws if it finds no field, so this can't pass on an empty list.
  expect(screen.getAllByLabelText<HTMLInputElement>(/Thực giao|Thu COD/).every(field => field.disabled)).toBe(true)
  expect(at.button('Hủy giao')!.disabled).toBe(isFixed)
})

test('the papers name the cash that the driver has typed', async () => {
  const at = await openGoods({ lines: { ...open, HasUpload: false } })
  await at.type(cash, 1_234_000)
  // The cash field was not left with Enter. Opening the tab takes the cursor away, and the typed
  // amount counts from then on.
  await at.openPapers()
  expect(within(await screen.findByRole('dialog')).getByText(/1,234,000/)).toBeTruthy()
})

test.each([
  [boxes, 70],
  [cash, 1_234_000],
])('an order is not closed over a typed figure unless the driver gives that up: %s', async (name, figure) => {
  const at = await openGoods({ lines: { ...open, HasUpload: true } })
  const closed = () => at.posts('deliveryConfirm').length
  await at.type(name, figure)
  await at.leave()
  await at.openPapers()
  await at.tap('Hoàn thành giao hàng', 'Đồng ý')
  await screen.findByText(/chưa được ghi nhận/)
  await at.tap('Hủy')
  expect(closed()).toBe(0)
  await at.tap('Hoàn thành giao hàng', 'Đồng ý')
  // Two questions in a row are answered with 'Đồng ý'. Waiting for this text makes sure that the
  // next press answers the one about the figures.
  await screen.findByText(/chưa được ghi nhận/)
  await at.tap('Đồng ý')
  await screen.findByText(/giao hàng thành công/)
  expect([closed(), holdsEntries()]).toEqual([1, false])
  await at.tap('OK')
})

test('the stop is not left over a typed figure unless the driver gives that up', async () => {
  const at = await openGoods({ lines: { ...open, HasUpload: true } })
  const left = () => at.posts('locationleave').length
  await at.type(boxes, 70)
  await at.leave()
  await at.openTab(/Thông Tin/)
  await at.tap('RỜI ĐIỂM')
  await screen.findByText(/chưa được ghi nhận/)
  await at.tap('Hủy')
  expect([left(), at.field(boxes).value]).toEqual([0, '70'])
  // Refusing has brought the driver back to the goods, where his 70 is still shown, so the other
  // tab has to be opened again.
  await at.openTab(/Thông Tin/)
  await at.tap('RỜI ĐIỂM', 'Đồng ý')
  await waitFor(() => expect(left()).toBe(1))
})

test('a stock that was chosen before the order is closed can still be asked for', async () => {
  // The papers of the other orders are missing, so the truck stays.
  const at = await openGoods({ lines: { ...open, HasUpload: false } })
  at.all[0].HasUpload = true
  async function choose(stock: string) {
    await at.tap(/Chọn Kho trả về/)
    await at.user.click(await screen.findByRole('option', { name: stock }))
  }
  await at.type(boxes, 90)
  await at.leave()
  await choose('Không có hàng trả về')
  await at.tap('LƯU')
  await waitFor(() => expect(at.button('LƯU')).toBeNull())
  // The shortage is already saved, so this choice alone makes goods come back. No typed figure is
  // open, and closing the order asks nothing about figures.
  await choose('Kho Tân Tạo')
  await at.openPapers()
  await at.tap('Hoàn thành giao hàng', 'Đồng ý', 'OK')
  await at.openTab(/Hàng hoá/)
  expect(at.button('Giao 1 phần')!.disabled).toBe(false)
})

test('figures that the dispatcher refuses after the order was closed are still there', async () => {
  // The papers of the other orders are missing, so the truck stays.
  const at = await openGoods({ lines: { ...open, HasUpload: false } })
  at.all[0].HasUpload = true
  await at.type(boxes, 90)
  await at.leave()
  // With a request pending, the typed 90 is set aside and closing the order doesn't ask about it.
  // Once the request is gone, the figure counts again.
  await at.decide(1)
  await at.openPapers()
  await at.tap('Hoàn thành giao hàng', 'Đồng ý', 'OK')
  await at.openTab(/Hàng hoá/)
  await at.decide(0)
  expect([at.field(boxes).value, at.button('Giao 1 phần')!.disabled]).toEqual(['90', false])
})

test('whoever learns late that an order was closed keeps what he has typed since', async () => {
  const at = await openGoods({ lines: { ...open, HasUpload: true } })
  await at.openPapers()
  at.tenant.answer('Distribution_Action', { fault: 'lost', seconds: 0.2, times: 1 })
  await at.tap('Hoàn thành giao hàng', 'Đồng ý')
  await waitFor(() => expect(postedActions(at.tenant)).toHaveLength(1))
  // Set after the closing has been posted. With these calls cut, the page can't find out yet that
  // the order was closed, and the driver has time to type 70.
  at.tenant.answer('Distribution_Item', { fault: 'cut', times: 2 })
  await at.tap('OK')
  await at.user.click(screen.getAllByRole('button', { name: 'Quay lại' }).at(-1)!)
  await at.openTab(/Hàng hoá/)
  await at.type(boxes, 70)
  await at.leave()
  await screen.findByText(/^Nội dung gửi lần trước đã được lưu/)
  expect(at.field(boxes).value).toBe('70')
})

test('whoever leaves over typed figures reads of which orders', async () => {
  const at = await openGoods({ lines: { ...open, HasUpload: true } })
  await at.type(boxes, 90)
  await at.leave()
  // The pending request takes the first order out of the driver's hand, so he may type in the
  // third. When it ends, both have open figures, and the question has to name both but not the
  // second order.
  await at.decide(1)
  await at.type(boxes, 60, 2)
  await at.leave()
  await at.decide(0)
  await at.openTab(/Thông Tin/)
  await at.tap('RỜI ĐIỂM')
  await screen.findByText(new RegExp(`${code(0)}, ${code(2)} chưa được ghi nhận`))
})
