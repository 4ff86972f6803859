/*
 * Drives the real screens of a stop in a test app, as a driver would, and checks what reaches the
 * sample tenant. openStop picks a driver's sample trip, lets the test change its record, opens the
 * stop and returns helpers bound to that app. A test then taps and types by visible captions,
 * waits for a message, and compares the posted actions or the fields on screen. The trip record is
 * shared with the tenant, so a test can also write to it later to play the part of the office.
 * Messages must be awaited before posted actions are read, because saving is asynchronous.
 */
import { screen, waitFor, within } from '@testing-library/dom'
import { expect, test, vi } from 'vitest'
import { takePhoto } from '@/device/camera'
import type { DITOGroupProduct } from '@/records/goods-lines'
import { apiService } from '@/services/api/api.service'
import { closeCover, goState } from '@/services/navigation'
import { settings } from '../../../../../../server/operations/general/general'
import type { Tenant } from '../../../../../../server/tenant'
import { tripID } from '../../../../../../server/data/trips'
import { driversTrips, postedActions } from '../../../../../../tests/delivery'
import { openApp } from '../../../../../../tests/open-app'

// There is no camera in a test, so takePhoto answers at once with a blob of 30,000 characters.
// Being a mock, it also counts its calls, which the test of the export note needs. Vitest moves
// this call above the imports, so the app gets the mock too.
vi.mock('@/device/camera', () => ({
  takePhoto: vi.fn(async () => new Blob(['x'.repeat(30_000)])),
  pickPhotos: vi.fn(),
  onPhotoOfLastRun: vi.fn(),
}))

type Trip = ReturnType<typeof driversTrips>[0]['record']

/** A stop of a sample trip: 1 is the pick-up, deliveries follow. */
async function openStop(driver: string, code: string, stop: number, change?: (trip: Trip, tenant: Tenant) => void) {
  // The change is applied to the tenant's own record, not to a copy, so a test that keeps the
  // reference can alter the trip while the app is running.
  function prepare(tenant: Tenant) {
    // Takes the driver's first trip. The code passed to openStop has to belong to that same trip,
    // because the screen is addressed through the code while the changes go to this record.
    const [{ record }] = driversTrips(tenant, driver)
    apiService.setIDDITOMaster(record.ID)
    change?.(record, tenant)
  }
  // The screen's ID joins trip and stop in one number: stop 2 of a trip with ID 7 would be 702.
  // The stop number therefore has to stay below 100.
  const app = await openApp('distribution_showStatusLocation', {
    as: driver,
    params: { ID: tripID(code) * 100 + stop },
    prepare,
  })
  // Of several buttons with the same name the last in the document is taken, so that a button in a
  // dialog added at the end wins over one on the page beneath.
  const tap = async (name: string | RegExp) => app.user.click((await screen.findAllByRole('button', { name })).at(-1)!)
  const choose = async (name: string) => app.user.click(await screen.findByRole('option', { name }))
  // Several lines show a field with the same caption; place counts them from 0 in the order on
  // screen.
  async function fill(caption: string, place: number, text: string) {
    const field = (await screen.findAllByRole('textbox', { name: caption }))[place]
    // Without clearing, the text would be appended to the quantity that the field already shows.
    await app.user.clear(field)
    await app.user.type(field, text)
  }
  // Reads the tenant's actions anew at each call, so the result grows as the app saves. It does
  // not wait: call it after a message has appeared, or inside waitFor.
  const posted = () =>
    postedActions(app.tenant) as { ActionType: string; ListGroup: DITOGroupProduct[]; ActionRequest: object }[]
  return { ...app, tap, choose, fill, posted }
}

/**
 * Gives the texts as they are displayed, so 11500 litres are compared as '11,500'. It does not
 * wait for fields to appear, and throws when there are none.
 */
const values = (caption: string) =>
  screen.getAllByRole('textbox', { name: caption }).map(field => (field as HTMLInputElement).value)

test('a pick-up merged by product: the first line carries all, and nothing changes before it is saved', async () => {
  // Leaves one line bound for the second location and adds a copy of it under ID 9. The two carry
  // 100 and 25 of the same product, so the merged form has a single field of 125.
  const merge = (trip: Trip) => {
    trip.ListGroupProduct = trip.ListGroupProduct.filter(
      line => line.CATLocationToID === trip.ListLocation[1].LocationID,
    ).slice(0, 1)
    trip.ListGroupProduct.push({ ...trip.ListGroupProduct[0], ID: 9, QuantityPlan: 25, QuantityTranfer: 25 })
    Object.assign(trip.ListGroupProduct[0], { QuantityPlan: 100, QuantityTranfer: 100 })
  }
  const { tap, fill, posted } = await openStop('countsplaces', 'DEM-4', 1, merge)
  await tap('Đại lý Minh Phát')
  await fill('T.Nhận', 0, '7')
  await tap('Hủy bỏ')
  await tap('Đại lý Minh Phát')
  // The 7 typed before cancelling is gone. Had the form worked on the trip's own lines, it would
  // show up here.
  expect(values('T.Nhận')).toEqual(['125'])
  await fill('T.Nhận', 0, '118')
  await tap('Lưu')
  await screen.findByText('Nhập sản lượng thành công')
  expect(posted()).toMatchObject([
    {
      ActionType: 'editgroupstock',
      IsStock: true,
      OPSLocationID: expect.any(Number),
      ListGroup: [
        { QuantityPlan: 125, QuantityTranfer: 118 },
        { ID: 9, QuantityTranfer: 0 },
      ],
    },
  ])
  expect(posted()[0]).not.toHaveProperty('Lat')
})

test('what the office counts meanwhile is neither lost nor hidden, and what it takes off the trip is told', async () => {
  let record!: Trip
  const lines: DITOGroupProduct[] = []
  const { tap, fill } = await openStop('countsplaces', 'DEM-4', 2, trip => {
    record = trip
    // Without merging, each line has a field of its own, and the places used below match the
    // indexes in `lines`.
    trip.IsMobileTruckStockGetByProductDelivery = false
    trip.IsMobileTruckChangeQuantityReturn = true
    const own = trip.ListGroupProduct.filter(line => line.CATLocationToID === trip.ListLocation[1].LocationID)
    // Two copies of the first line ensure that there are at least three lines, one for each kind
    // of conflict below.
    own.push(...[8, 9].map(ID => ({ ...own[0], ID })))
    trip.ListGroupProduct = own
    // Distinct product codes let the message be checked line by line; equal starting quantities of
    // 50 make each later change recognisable.
    own.forEach((line, i) => Object.assign(line, { ProductCode: `HANG-${i}`, QuantityTranfer: 50, QuantityBBGN: 50 }))
    // These are the same objects as in the tenant's record. Writing to them is a change by the
    // office, and reading them shows what has really been saved.
    lines.push(...own)
  })
  const told = () => screen.findByText(/Số liệu vừa được người khác thay đổi/)
  const delivered = () => lines.map(({ QuantityBBGN }) => QuantityBBGN)

  await tap('NHẬP SẢN LƯỢNG GIAO')
  await fill('G.Hàng', 1, '40')
  await fill('G.Hàng', 2, '30')
  Object.assign(lines[0], { QuantityBBGN: 45, QuantityReturn: 5 })
  Object.assign(lines[2], { QuantityBBGN: 20, QuantityReturn: 30 })
  await tap('Lưu')
  expect((await told()).textContent).toMatch(/HANG-0 · G.Hàng 45 · T.Về 5\nHANG-2 · G.Hàng 20 · T.Về 30$/)
  expect(delivered().slice(0, 3)).toEqual([45, 50, 20])
  await tap('OK')
  // After the message the form takes over the office's 45 where the driver had entered nothing,
  // and keeps his 40 and 30. Saving again then overrules the office's 20, which he has been told
  // about.
  expect(values('G.Hàng').slice(0, 3)).toEqual(['45', '40', '30'])
  await tap('Lưu')
  await waitFor(() => expect(delivered().slice(0, 3)).toEqual([45, 40, 30]))

  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull())
  await tap('NHẬP SẢN LƯỢNG GIAO')
  await fill('G.Hàng', 0, '44')
  record.ListGroupProduct = record.ListGroupProduct.filter(line => line !== lines[1])
  await tap('Lưu')
  expect((await told()).textContent).toMatch(/HANG-1 · Đã xóa$/)
  await tap('OK')
  await tap('Lưu')
  await waitFor(() => expect(delivered().slice(0, 3)).toEqual([44, 40, 30]))
})

test('a short delivery: a reason, the dispatcher, and a save that is tried again asks neither twice', async () => {
  const { tenant, user, tap, choose, fill, posted } = await openStop('counts', 'DEM-1', 2)
  await tap('NHẬP SẢN LƯỢNG GIAO')
  // Only 12.5 of the 50 carried are delivered, which makes the line short and calls for a reason.
  await fill('G.Hàng', 0, '12.5')
  await tap('Lưu')
  await choose('Lý do khác')
  await tap('Lưu')
  await screen.findByText('Vui lòng nhập ghi chú thêm.')
  await tap('OK')
  // The note is looked for inside the dialog, because the quantities beneath are textboxes as
  // well.
  await user.type(
    within(screen.getByRole('dialog', { name: 'Lý do giao hàng không đủ' })).getByRole('textbox'),
    'Vỡ hai thùng',
  )
  await tap('Lưu')
  await tap('Gửi đề nghị')
  await screen.findByText('Vui lòng chọn lý do')
  await tap('OK')
  await choose('Khách từ chối nhận')

  // The fault hits the second action, which is the save: the request to the dispatcher before it
  // has already gone through.
  tenant.answer('Distribution_Action', { fault: 'refused', text: 'Chuyến đang khóa', every: 2, times: 1 })
  await tap('Gửi đề nghị')
  await screen.findByText('Chuyến đang khóa')
  await tap('OK')
  await tap('Gửi đề nghị')
  await screen.findByText('Nhập sản lượng giao thành công !!!')
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull())

  // The request is posted once and the save twice. A retry that started from the beginning would
  // send the dispatcher a second request and ask the driver for his reasons again.
  expect(posted().map(({ ActionType }) => ActionType)).toEqual([
    'actionRequestOTPConfirmDelivery',
    'editgroupdelivery',
    'editgroupdelivery',
  ])
  const [request, save] = posted()
  // The request has to name the same lines, in the same order, as the save that follows it.
  expect(request.ActionRequest).toMatchObject({
    TypeOfRequestID: 92,
    ReasonID: expect.any(Number),
    ListGroupProduct: save.ListGroup.map(({ ID }) => ({ ID })),
  })
  // The return follows from the delivery: 50 - 12.5 = 37.5.
  expect(save.ListGroup[0]).toMatchObject({
    QuantityBBGN: 12.5,
    QuantityReturn: 37.5,
    ReasonDeliveryID: expect.any(Number),
    ReasonDeliveryNote: 'Vỡ hai thùng',
  })
  // The second line was delivered in full, so the reason for the first must not spread to it.
  expect(save.ListGroup[1].ReasonDeliveryNote).toBeUndefined()
  expect(save).not.toHaveProperty('OPSLocationID')
})

test('whoever types "11,500" litres as the app writes them is asked, before anything is saved', async () => {
  const litres = { QuantityTranfer: 12_000, QuantityBBGN: 12_000 }
  const { user, tap, posted } = await openStop('counts', 'DEM-1', 2, trip => {
    // With reasons and requests switched off, no other dialog gets in the way. The editable return
    // makes T.Về a textbox, which `values` can read.
    Object.assign(trip, { IsMobileTruckRecordReasonDelivery: false, IsMobileTruckChangeQuantityReturn: true })
    trip.IsMobileOTPConfirmDeliver_AllowCreateActionRquest = false
    trip.ListGroupProduct.forEach(line => Object.assign(line, litres))
  })
  await tap('NHẬP SẢN LƯỢNG GIAO')
  const [field, next] = await screen.findAllByRole('textbox', { name: 'G.Hàng' })
  await user.clear(next)
  await user.type(next, '12,050')
  // Moving to another field is what brings up the question about the one just left.
  await user.click(field)
  // More than was loaded, but not a thousandth of it.
  await tap(/^12.nghìn.050/)
  await user.clear(field)
  await user.type(field, '11,500')
  // On a phone that stays in the field.
  screen.getByRole('button', { name: 'Lưu' }).click()
  // The click above is called on the element itself, so the focus doesn't move first as it would
  // with user.click. The question therefore has to come from saving, too.
  await screen.findByText(/^Bạn muốn nhập 11.5 hay 11.nghìn.500/)
  await tap(/^11.nghìn.500/)
  // The chosen meaning is written to the field, and the return is worked out from it: 12,000 -
  // 11,500 = 500.
  await waitFor(() => expect([values('G.Hàng')[0], values('T.Về')[0]]).toEqual(['11,500', '500']))
  // Answering the question does not carry on with the save; the driver sees the result and has to
  // tap once more.
  expect(posted()).toEqual([])
  await tap('Lưu')
  // The second line got more than was loaded, 12,000 - 12,050 = -50, and its return is held at 0.
  // The empty objects match whatever the other two lines contain, but fix their number at four.
  await waitFor(() =>
    expect(posted()[0]?.ListGroup).toMatchObject([
      { QuantityBBGN: 11_500, QuantityReturn: 500 },
      { QuantityBBGN: 12_050, QuantityReturn: 0 },
      {},
      {},
    ]),
  )
})

/**
 * Each row has the end of the test's name, the quantity typed, what others do meanwhile, and the
 * message expected. The line carries 50, so 50 needs no reason and 40 does.
 */
const leaving: [string, string, (trip: Trip) => unknown, RegExp][] = [
  ['goes out', '50', () => {}, /^Nhập sản lượng giao thành công/],
  [
    'stays, and he is told that its reason is missing',
    '40',
    () => {},
    /^Sản lượng chưa được lưu vì còn thiếu thông tin/,
  ],
  [
    'stays, and he is told what others have changed',
    '50',
    trip => trip.ListGroupProduct.forEach(line => (line.QuantityBBGN = 45)),
    /^Sản lượng chưa được lưu vì số liệu vừa được người khác thay đổi/,
  ],
]
test.each(leaving)(
  'what a driver has saved before he goes back at once %s',
  async (_, quantity, meanwhile, message) => {
    let record!: Trip
    const { tenant, tap, fill, posted } = await openStop('counts', 'DEM-1', 2, trip => (record = trip))
    await tap('NHẬP SẢN LƯỢNG GIAO')
    await fill('G.Hàng', 0, quantity)
    meanwhile(record)
    // The late answer keeps the save busy for 0.3 seconds, so that closing the form straight after
    // the tap falls in the middle of it.
    tenant.answer('Distribution_Item', { fault: 'late', seconds: 0.3, times: 1 })
    await tap('Lưu')
    closeCover()
    await screen.findByText(message)
    // The row's own pattern decides the count: the pattern for success matches this text and
    // expects one action, the other two don't match and expect none.
    expect(posted()).toHaveLength(message.test('Nhập sản lượng giao thành công') ? 1 : 0)
  },
)

test('a merged delivery in full asks for nothing, and each line is delivered in full', async () => {
  const merge = (trip: Trip) => Object.assign(trip, { IsMobileTruckStockGetByProductDelivery: true })
  const { tap, fill, posted } = await openStop('counts', 'DEM-1', 2, merge)
  await tap('NHẬP SẢN LƯỢNG GIAO')
  // The four lines carry 50, 100, 25 and 25. Merged by product they become 50 + 25 = 75 and 100 +
  // 25 = 125.
  expect(values('G.Hàng')).toEqual(['75', '125'])
  await fill('G.Hàng', 0, '75')
  await tap('Lưu')
  await screen.findByText('Nhập sản lượng giao thành công !!!')
  const amounts = posted()[0].ListGroup.map(({ QuantityTranfer, QuantityBBGN, QuantityReturn }) => [
    QuantityTranfer,
    QuantityBBGN,
    QuantityReturn,
  ])
  // The 75 is split again into 50 and 25, what each line carried, and the lines are back in their
  // original order. A line left short here would have asked for a reason.
  expect(amounts).toEqual([
    [50, 50, 0],
    [100, 100, 0],
    [25, 25, 0],
    [25, 25, 0],
  ])
})

test.each([
  [
    'countsreasons',
    'DEM-2',
    1,
    'NHẬP SẢN LƯỢNG NHẬN',
    'Hủy lấy hàng',
    'T.Nhận',
    'Kho thiếu hàng',
    'Vui lòng nhập lý do không lấy hàng trước.',
  ],
  [
    'countsreasons',
    'DEM-2',
    2,
    'NHẬP SẢN LƯỢNG GIAO',
    'Hủy giao hàng',
    'G.Hàng',
    'Khách từ chối nhận',
    'Vui lòng nhập lý do không giao hàng trước.',
  ],
])(
  '%s: nothing becomes 0 before there is a reason for it',
  async (driver, code, stop, open, cancel, caption, reason, missing) => {
    const { tap, choose } = await openStop(driver, code, stop)
    await tap(open)
    await screen.findAllByRole('textbox')
    // Kept for comparison: these figures must survive both the refused and the abandoned dialog.
    const before = values(caption)
    await tap(cancel)
    await tap('Lưu')
    // Saving without a chosen reason is refused, and the dialog stays open, so it can then be
    // closed with no effect on the quantities.
    await screen.findByText(missing)
    await tap('OK')
    await tap('Hủy bỏ')
    expect(values(caption)).toEqual(before)
    await tap(cancel)
    await choose(reason)
    await tap('Lưu')
    // A set with the single text '0' means that no field was passed over, however many lines the
    // stop has.
    await waitFor(() => expect(new Set(values(caption))).toEqual(new Set(['0'])))
  },
)

// The null stands for a quantity that was never entered, which is not the same as 0. Filling in
// the first line doesn't help, as the second is still empty.
test('a quantity that nobody knows has to be filled in, unless nothing was loaded at all', async () => {
  const { tap, fill, posted } = await openStop(
    'counts',
    'DEM-1',
    1,
    trip => (trip.ListGroupProduct[1].QuantityTranfer = null!),
  )
  await tap('NHẬP SẢN LƯỢNG NHẬN')
  await fill('Sản lượng', 0, '3')
  await tap('Lưu')
  await screen.findByText('Số lượng giao hàng không được để trống và không bé hơn 0')
  await tap('OK')
  await tap('Không nhận được hàng')
  await screen.findByText('Bạn có chắc không nhận được bất kỳ hàng nào?')
  await tap('Hủy')
  // Declining the question leaves the form as it was, with the 3 typed earlier.
  expect(values('Sản lượng')[0]).toBe('3')
  await tap('Không nhận được hàng')
  await tap('Đồng ý')
  await screen.findByText('Thao tác thành công!')
  // The refusal of the pick-up is the one action posted. It goes through although the second
  // quantity is still unknown.
  expect(posted()).toMatchObject([{ ActionType: 'locationcantpickup', IsStock: true }])
})

test('an order that has a return order stays closed; one with an open request is not offered', async () => {
  const { user, tap, posted } = await openStop('countsproducts', 'DEM-3', 2, trip => {
    const [line] = trip.ListGroupProduct.filter(
      ({ CATLocationToID }) => CATLocationToID === trip.ListLocation[1].LocationID,
    )
    // Order 1 has two lines, and just one of them is marked as having a return order: that is
    // enough to close the whole order. The return codes of both lines appear in the message. Order
    // 2 is left out because of its open request.
    trip.ListGroupProduct.push(
      { ...line, ID: 1, OrderID: 1, OrderCode: 'SO-TRA', IsCreateOrderReturn: true, OrderCodeReturn: 'TV1' },
      { ...line, ID: 2, OrderID: 1, OrderCode: 'SO-TRA', OrderCodeReturn: 'TV2' },
      { ...line, ID: 3, OrderID: 2, OrderCode: 'SO-CHO', TypeOfActionRequestID: 89 },
    )
  })
  await tap('NHẬP SẢN LƯỢNG GIAO')
  await user.click(await screen.findByText('SO-TRA', { selector: '[role=option] *' }))
  await screen.findByText(
    'Đơn hàng SO-TRA đã có đơn hàng trả về TV1, TV2 trong chuyến này, không được chỉnh sửa sản lượng đơn hàng này!',
  )
  await tap('OK')
  // What remains is the order of the stop's own goods and SO-TRA, which is listed but can't be
  // opened.
  expect(screen.getAllByRole('option')).toHaveLength(2)
  expect(screen.queryByText('SO-CHO')).toBeNull()
  expect(posted()).toEqual([])
})

test('where orders stand for themselves, one order is counted for one customer', async () => {
  const { user, tap, choose, posted } = await openStop('countsplaces', 'DEM-4', 1, (trip, tenant) => {
    trip.IsMobileTruckStockGetByProductDelivery = false
    trip.IsMobileTruckStockGetByDelivery = true
    Object.assign(tenant.data(settings), { IsMobileTruckShowListOrder: true, IsMobileTruckShowOrderGroup: true })
    const [line, ...others] = trip.ListGroupProduct
    // The first of the other lines joins the first line's order but keeps its customer; the rest
    // keep their orders but get the first line's customer. Selecting by order alone or by customer
    // alone would thus pick up wrong lines.
    others.forEach((other, i) =>
      Object.assign(other, {
        OrderID: i ? other.OrderID : line.OrderID,
        CATLocationToID: i ? line.CATLocationToID : other.CATLocationToID,
      }),
    )
  })
  await user.click((await screen.findAllByRole('button', { name: /^Đơn hàng: / }))[0])
  await user.click((await screen.findAllByRole('button', { name: 'Nhập SL nhận' }))[0])
  await choose('Đại lý Minh Phát')
  const all = await screen.findAllByRole('textbox', { name: 'T.Nhận' })
  await tap('Lưu')
  await waitFor(() => expect(posted()).toHaveLength(1))
  const { ListGroup } = posted()[0]
  expect(ListGroup).toHaveLength(all.length)
  // One distinct pair of order and customer among the posted lines proves that both were applied.
  expect(new Set(ListGroup.map(({ OrderID, CATLocationToID }) => `${OrderID} ${CATLocationToID}`)).size).toBe(1)
})

test.each([
  ['a pick-up to come', 1, 222, 'NHẬP SẢN LƯỢNG NHẬN', 'Chỉ được nhập sản lượng khi đến điểm!'],
  [
    'a pick-up that was cancelled',
    1,
    221,
    'NHẬP SẢN LƯỢNG NHẬN',
    'Điểm đã hủy nhận hàng, không thể nhập sản lượng nhận!',
  ],
  ['a delivery to come', 2, 222, 'NHẬP SẢN LƯỢNG GIAO', 'Chỉ được nhập sản lượng khi đến điểm!'],
  ['a delivery that was cancelled', 2, 221, 'NHẬP SẢN LƯỢNG GIAO', 'Điểm đã hủy, không được nhập sản lượng giao!'],
])('%s has no quantities', async (_, stop, status, button, refusal) => {
  const { tap } = await openStop(
    'counts',
    'DEM-1',
    stop,
    trip => (trip.ListLocation[stop - 1].DITOLocationStatusID = status),
  )
  await tap(button)
  await screen.findByText(refusal)
  // The pattern covers the captions of the various layouts, so no form can have opened behind the
  // message.
  expect(screen.queryByRole('textbox', { name: /Hàng|Sản lượng/ })).toBeNull()
})

test('a delivery that was confirmed by code keeps its quantities', async () => {
  // Both values are needed to close the quantities. The form still opens, and the refusal comes on
  // saving.
  const { tap, posted } = await openStop('counts', 'DEM-1', 2, trip =>
    Object.assign(trip.ListLocation[1], { OTPRun: 1, ConfirmStatusID: 1 }),
  )
  await tap('NHẬP SẢN LƯỢNG GIAO')
  await tap('Lưu')
  await screen.findByText('Đã xác nhận giao hàng, không thể điều chỉnh sản lượng.')
  expect(posted()).toEqual([])
})

// Cutting the trip to 30 lines gives a list long enough to be searched and a known number to be
// posted.
test('fuel: a wrong factor is brought into sight past the search, and the factor of the pick-up is taken over', async () => {
  const { user, tap, fill, posted } = await openStop(
    'countsmany',
    'DEM-9',
    2,
    trip => (trip.ListGroupProduct.length = 30),
  )
  await tap('NHẬP SẢN LƯỢNG GIAO')
  await fill('VCF giao:', 0, '1')
  // The search hides the first line, whose factor of 1 is wrong because it must be below 1.
  await user.type(screen.getByRole('searchbox'), 'LOAI 29')
  await waitFor(() => expect(screen.getAllByText('Mã đơn hàng:')).toHaveLength(1))
  await tap('Lưu')
  await screen.findByText('Vui lòng nhập VCF giao lớn hơn 0 và bé hơn 1')
  await tap('OK')
  // The refused line is on screen again at place 0, with the wrong factor still in it, ready to be
  // corrected.
  await waitFor(() => expect(values('VCF giao:')[0]).toBe('1'))
  await fill('VCF giao:', 0, '0.9999')
  await tap('Lưu')
  await screen.findByText('Nhập sản lượng giao thành công !!!')
  const { ListGroup } = posted()[0]
  // Nobody touched the second line: its 0.9938 was taken over from the pick-up when the form was
  // opened.
  expect(ListGroup.map(({ VCFBBGN }) => VCFBBGN).slice(0, 2)).toEqual([0.9999, 0.9938])
  expect(ListGroup).toHaveLength(30)
})

test('fuel is filled in from a photo of its export note, which is not lost on the way', async () => {
  // With a single line, the fields read below have one value each.
  const { tenant, tap, posted } = await openStop('countsfuel', 'DEM-7', 1, trip => (trip.ListGroupProduct.length = 1))
  await tap('Đại lý Minh Phát')
  await screen.findByRole('dialog', { name: 'Nhập sản lượng nhận' })
  await tap('Xem ảnh')
  await screen.findByText('Chưa có hình ảnh phiếu xuất kho cho hàng hóa này.')
  await tap('OK')

  tenant.answer('MobileDriver_OCRAction', { fault: 'lost', times: 1 })
  await tap('Chụp ảnh')
  await tap('Chụp hình')
  await screen.findByText(/Mất kết nối/)
  await tap('OK')
  tenant.answer('MobileDriver_OCRAction', { fault: 'refused', times: 1, text: 'Không đọc được phiếu.' })
  // After the lost connection the dialog offers to confirm instead of to take a photo: the first
  // photo has been kept.
  await tap('Chụp ảnh')
  await tap('Xác nhận')
  await screen.findByText('Không đọc được phiếu.')
  await tap('OK')
  await tap('Chụp ảnh')
  await tap('Xác nhận')
  await screen.findByText('Đã tự điền dữ liệu từ OCR')
  // Three attempts, one lost, one refused and one successful, used the same photo.
  expect(takePhoto).toHaveBeenCalledOnce()
  expect(values('Thực nhận:')).toEqual(['8,300'])
  expect(values('Số chứng từ:')).toEqual(['PXK30000'])

  await tap('Xem ảnh')
  await screen.findByRole('dialog', { name: 'Phiếu xuất kho' })
  await tap('Xóa')
  await tap('Xác nhận')
  await screen.findByText('Đã xóa hình ảnh')
  await waitFor(() => expect(screen.queryByRole('dialog', { name: 'Phiếu xuất kho' })).toBeNull())
  await tap('Lưu')
  // Deleting the photo doesn't take back the figures that were read from it.
  await waitFor(() =>
    expect(posted()).toMatchObject([
      { ListGroup: [{ QuantityTranfer: 8300, QuantityConfigTransfer: 8250, VCFTransfer: 0.9938 }] },
    ]),
  )
  const requests = tenant.calls('MobileDriver_OCRAction').map(body => (body as { request: object }).request)
  // toEqual rather than toMatchObject: a further field with a value in the request would fail the
  // test.
  expect(requests.at(-1)).toEqual({
    ActionTypeID: 11,
    MobileDriverOCR_TripType: 1,
    MasterID: tripID('DEM-7'),
    File: { ID: expect.any(Number) },
  })
})

// Each row names a driver, his trip, and the caption of a quantity field at the pick-up and at the
// delivery. The captions differ because the trips use different layouts.
test.each([
  ['counts', 'DEM-1', 'Sản lượng', 'T.Về'],
  ['countsreasons', 'DEM-2', 'T.Nhận', 'G.Hàng'],
  ['countsplaces', 'DEM-4', 'T.Nhận', 'G.Hàng'],
  ['countscolumns', 'DEM-5', 'T.Nhận', 'G.Hàng'],
  ['countsorders', 'DEM-6', 'T.Nhận', 'G.Hàng'],
  ['countsfuel', 'DEM-7', 'Số lít 15 nhận:', 'Số lít 15 giao:'],
  ['countscards', 'DEM-8', 'SẢN LƯỢNG', 'GIAO HÀNG'],
])(
  'the sample trip of %s is counted at its pick-up and at its deliveries',
  async (driver, code, received, delivered) => {
    const { tap, user } = await openStop(driver, code, 1)
    async function count(button: string, caption: string) {
      await tap(button)
      const popup = within(await screen.findByRole('dialog'))
      // Where lines are grouped by order, the groups start closed, and their fields can't be found
      // until a heading has been clicked.
      const [head] = popup.queryAllByRole('button', { name: /^Đơn hàng: / })
      if (head) await user.click(head)
      await popup.findAllByRole('textbox', { name: caption })
      await tap('Lưu')
      await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull())
    }
    await count(/places|fuel/.test(driver) ? 'Đại lý Minh Phát' : 'NHẬP SẢN LƯỢNG NHẬN', received)
    // Moves on to stop 2 within the same app, so the delivery is counted after the pick-up has
    // been saved.
    goState('distribution_showStatusLocation', { ID: tripID(code) * 100 + 2 })
    await count('NHẬP SẢN LƯỢNG GIAO', delivered)
  },
)
