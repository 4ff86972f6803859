/*
 * Plays a driver's visit to one stop through the opened app: the tests tap buttons by their
 * labels, then check which actions were posted and where the driver ends up. `standAt` changes the
 * trip's record, opens the stop's page and hands back that same record, so a test can go on
 * changing it while the page is open. Replies are set with `tenant.answer` before the tap that
 * needs them, because a refusal, a lost answer or a delay applies to later calls. Where the posted
 * actions are compared as a whole list, one post too many fails as surely as one too few.
 */
import { screen, waitFor, within } from '@testing-library/dom'
import { beforeEach, expect, test, vi } from 'vitest'
import { pickPhotos } from '@/device/camera'
import { stopKind, stopStatus, type DITOLocation, type DITOMaster } from '@/records/distribution'
import { advanceStatus } from '@/records/money'
import { goState, top } from '@/services/navigation'
import { tripID } from '../../../../../server/data/trips'
import { driversTrips, postedActions } from '../../../../../tests/delivery'
import { openApp } from '../../../../../tests/open-app'

// `void` matters here: Vitest runs a function returned from `beforeEach` as a cleanup, and the
// mock that this chain yields is itself a function. The reset drops what an earlier test has set
// or counted.
beforeEach(
  () =>
    void vi
      .mocked(pickPhotos)
      .mockReset()
      .mockResolvedValue([new File(['paper'], 'paper.jpg')]),
)

const arrived = { DITOLocationStatusID: stopStatus.arrived }

/**
 * Opens the page of one stop. `place` counts from 1, so place 2 is `ListLocation[1]` and its ID is
 * the trip's ID times 100, plus 2. The user follows from the trip code, and `code` has to name the
 * first trip of that user, because that is the record changed below.
 */
async function standAt(
  code: string,
  place: number,
  { trip = {}, stop = {} }: { trip?: Partial<DITOMaster>; stop?: Partial<DITOLocation> } = {},
) {
  const ID = tripID(code) * 100 + place
  const as = code === 'UNG-1' ? 'advance' : 'byorder'
  let record!: DITOMaster
  const { tenant, user } = await openApp('distribution_meridox_showStatusLocation', {
    as,
    params: { ID },
    prepare(tenant) {
      // Writes into the stored record instead of a copy. A key given as `undefined` is copied too,
      // and so clears the value that the trip had.
      record = driversTrips(tenant, as)[0].record
      Object.assign(record, trip)
      Object.assign(record.ListLocation[place - 1], stop)
    },
  })
  return {
    tenant,
    user,
    record,
    stop: record.ListLocation[place - 1],
    see: (text: string | RegExp) => screen.findByText(text),
    async tap(...names: (string | RegExp)[]) {
      // The names are tapped in turn, each one awaited, so a list can run through dialogs that
      // open one after the other. Several buttons may bear the same name; the last in the document
      // is taken.
      for (const name of names) await user.click((await screen.findAllByRole('button', { name })).at(-1)!)
    },
    // Lists attempts, not successes: an action that the server has refused, or whose answer was
    // lost, is in it as well.
    posted: () => postedActions(tenant).map(({ ActionType }) => ActionType),
  }
}

test('an advance is declared with its photos; a refusal and a lost answer take nothing away, and nothing is posted twice', async () => {
  const at = await standAt('UNG-1', 1, { stop: arrived })
  await at.see('3,360,000')
  // The sum is typed as plain digits, shown as "2,500,000" once the driver is back on the form,
  // and posted as the number 2500000.
  await at.user.type(screen.getByLabelText('TIỀN THỰC NỘP'), '2500000')
  await at.tap('Xác Nhận Nộp COD')
  await at.user.click(await at.see('Chọn nhiều hình ảnh chứng từ'))
  await at.tap('Xác nhận')
  // Several are seen as one is.
  await screen.findByRole('button', { name: 'Xem hình' })
  await at.tap('Hoàn thành')
  await at.see('phương thức nộp')
  await at.tap('Đóng')
  expect(screen.getByRole('button', { name: 'Xem hình' })).toBeTruthy()
  // Passes if there is no such button, and also if it stands outside a header. What it rules out
  // is a way back in the page's header.
  expect(screen.queryByRole('button', { name: 'Quay lại', hidden: false })?.closest('header')).toBeFalsy()

  await at.tap('Quay lại')
  expect(screen.getByLabelText('TIỀN THỰC NỘP')).toHaveProperty('value', '2,500,000')
  await at.user.click(screen.getByRole('radio', { name: 'Tiền mặt' }))
  // A lost answer means that the server has taken the action but the phone doesn't hear of it. The
  // page still has to reach "ĐÃ GHI NHẬN NỘP COD".
  at.tenant.answer('Distribution_Action', { fault: 'lost', times: 1 })
  await at.tap('Xác Nhận Nộp COD', 'Hoàn thành', 'OK')
  await at.see('ĐÃ GHI NHẬN NỘP COD')
  // Two posts for two taps on "Hoàn thành": the refused one without a way of payment, and the one
  // whose answer was lost. Sending the latter again would make three.
  expect(at.posted()).toEqual(['codAdvance', 'codAdvance'])
  expect(postedActions(at.tenant).at(-1)).toMatchObject({
    OPSLocationID: at.stop.ID,
    ActionCODAdvance: { AdvanceTypeID: 11, CODDriver: 2_500_000 },
  })
  // A declared advance doesn't open the departure yet. The tests that leave this stop set another
  // advance status first.
  expect(screen.queryByRole('button', { name: 'RỜI ĐIỂM' })).toBeNull()
  // He has seen that it has arrived, and is not told again.
  goState('notification')
  // An absence can't be awaited, so a wrong notice gets 100 ms to show up before the check.
  await new Promise(done => setTimeout(done, 100))
  expect(screen.queryByText(/^Nội dung gửi lần trước/)).toBeNull()
})

test('one kind of vehicle may bring nothing, and needs no photo for that', async () => {
  const at = await standAt('UNG-1', 1, { stop: arrived, trip: { TypeOfVehicleID: 956 } })
  await at.tap('Xác Nhận Nộp COD', 'Đồng ý')
  await at.see('THÔNG BÁO ĐÃ NỘP COD')
  // Nothing was typed and no photo picked, yet a declaration still goes out, with a sum of 0.
  expect(postedActions(at.tenant)).toMatchObject([{ ActionCODAdvance: { AdvanceTypeID: 11, CODDriver: 0 } }])
})

test('a pick-up is left by itself once its totals are confirmed, and stays open after a refusal', async () => {
  const at = await standAt('UNG-1', 1, { stop: { ...arrived, CODAdvanceStatusID: advanceStatus.approved } })
  at.tenant.answer('Distribution_Action', { fault: 'refused', text: 'Kho chưa giao đủ.', times: 1 })
  await at.tap('RỜI ĐIỂM')
  await at.see(/Tổng số đơn hàng COD/)
  await at.tap('Xác nhận')
  await at.see('Kho chưa giao đủ.')
  await at.tap('OK')
  expect(at.posted()).toEqual(['confirmCheckSO'])
  // The refusal has used up its single turn, so the second confirmation passes, and the departure
  // follows without a further tap.
  await at.tap('RỜI ĐIỂM', 'Xác nhận')
  await at.see('Thông Tin Vận Chuyển')
  expect(at.posted()).toEqual(['confirmCheckSO', 'confirmCheckSO', 'locationleave'])
  // Compares the whole action, so an extra field with a value fails here. The position is present
  // as null rather than left out.
  expect(postedActions(at.tenant)[2]).toEqual({
    ActionType: 'locationleave',
    DITOMasterID: at.record.ID,
    OPSLocationID: at.stop.ID,
    OPSLocationDate: expect.any(String),
    Lat: null,
    Lng: null,
    StandID: 0,
    TypeOfStandID: 2,
    Version: expect.any(String),
    VersionString: expect.any(String),
  })
})

// The kind of vehicle changes the outcome for a declared advance: without a kind the driver may
// not come, with kind 6 he may. The same kind doesn't help once the advance is approved.
test.each([
  [advanceStatus.due, undefined, true],
  [advanceStatus.declared, undefined, false],
  [advanceStatus.declared, 6, true],
  [advanceStatus.approved, 6, false],
])(
  'before the arrival, with an advance that stands at %i and a vehicle of kind %s',
  async (CODAdvanceStatusID, TypeOfVehicleID, mayCome) => {
    const at = await standAt('UNG-1', 1, { stop: { CODAdvanceStatusID }, trip: { TypeOfVehicleID } })
    // The list has to be there first. On a page that is still loading the button is missing too,
    // and the rows that expect `false` would pass for the wrong reason.
    await at.see('Danh Sách Đơn Hàng')
    expect(!!screen.queryByRole('button', { name: 'VÀO ĐIỂM' })).toBe(mayCome)
  },
)

/** Photographs the papers of the order at this place, and confirms it. */
async function deliver(at: Awaited<ReturnType<typeof standAt>>, place: number) {
  // Unlike in `standAt`, `place` counts from 0 here, among the upload buttons in view. An order
  // that is done keeps its button, so the numbers of the others don't shift.
  await at.user.click((await screen.findAllByRole('button', { name: 'Upload File' }))[place])
  await at.tap('Chụp chứng từ')
  await at.user.click(await at.see('Chọn hình ảnh chứng từ'))
  await screen.findByRole('button', { name: 'Xem hình' })
  await at.tap('Hoàn thành giao hàng', 'Đồng ý')
}

test('deliveries are confirmed order by order; any reason refuses one, and the last papers leave the stop', async () => {
  const at = await standAt('GIAO-1', 2)
  await at.tap('RỜI ĐIỂM', 'OK')
  at.tenant.answer('Distribution_Action', { fault: 'refused', text: 'Thiếu <b>chữ ký</b>.', times: 1 })
  await deliver(at, 0)
  // An exact match on "chữ ký" alone finds an element with just these words, so the tag in the
  // server's text has to be rendered as an element and not shown as letters.
  await at.see('chữ ký')
  // No photo is taken again: the papers from before the refusal still count.
  await at.tap('OK', 'Hoàn thành giao hàng', 'Đồng ý')
  await at.see(/đã được xác nhận giao hàng thành công/)
  await at.tap('OK')
  expect(top.value?.state).toBe('distribution_meridox_showStatusLocation')
  for (const place of [1, 2]) {
    await deliver(at, place)
    await at.see(/đã được xác nhận giao hàng thành công/)
    await at.tap('OK')
  }
  await at.see('Thông Tin Vận Chuyển')
  // Four confirmations for three orders, since the first was refused once. The departure comes by
  // itself after the third order.
  expect(at.posted()).toEqual([...Array<string>(4).fill('deliveryConfirm'), 'locationleave'])
  expect(at.tenant.calls('Distribution_ActionPODFile')[0]).toMatchObject({
    ActionType: 'add',
    OPSLocationID: at.stop.ID,
    ListOrderID: [tripID('GIAO-1') * 10_000],
  })
})

test('an order that has been cancelled is not said to be delivered', async () => {
  const at = await standAt('GIAO-1', 2)
  const [line] = at.record.ListGroupProduct.filter(({ CATLocationToID }) => CATLocationToID === at.stop.LocationID)
  // `HasUpload` lets the order be confirmed without a photo, so the test gets to the server's
  // refusal directly.
  Object.assign(line, { HasUpload: true, IsCancelDelivery: true, CancelTypeID: 2 })
  await at.tap('RỜI ĐIỂM', 'OK')
  at.tenant.answer('Distribution_Action', { fault: 'refused', text: 'Đơn đã hủy.', times: 1 })
  await at.user.click((await screen.findAllByRole('button', { name: 'Upload File' }))[0])
  await at.tap('Hoàn thành giao hàng', 'Đồng ý')
  await at.see('Đơn đã hủy.')
  expect(at.posted()).toEqual(['deliveryConfirm'])
})

test('a departure that is refused after the last order stays in sight', async () => {
  const at = await standAt('GIAO-1', 2)
  at.record.ListGroupProduct.forEach(line => (line.HasUpload = true))
  await at.user.click(await screen.findByRole('tab', { name: /Upload/ }))
  await at.user.click((await screen.findAllByRole('button', { name: 'Upload File' }))[0])
  // Refuses every second call: the confirmation passes, the departure that follows by itself is
  // refused, and the departure tapped by hand passes again.
  at.tenant.answer('Distribution_Action', { fault: 'refused', text: 'Cổng đang đóng.', every: 2 })
  await at.tap('Hoàn thành giao hàng', 'Đồng ý', 'OK')
  await at.see('Cổng đang đóng.')
  await at.tap('OK', 'RỜI ĐIỂM')
  expect(at.posted()).toEqual(['deliveryConfirm', 'locationleave', 'locationleave'])
})

test('goods that nobody has scanned are taken on board at once, and the stop is left', async () => {
  const at = await standAt('UNG-1', 1, {
    stop: { ...arrived, CODAdvanceStatusID: advanceStatus.approved, IsStock: true },
    trip: { IsMobileTruckUsingBarcode: true, IsMobilePODLeaveLocationStock: false },
  })
  at.record.ListGroupProduct.forEach(line =>
    Object.assign(line, { DITOGroupProductStatusID: 217, ConstraintBarCodeStatusID: 1 }),
  )
  await at.tap('RỜI ĐIỂM', 'Xác nhận')
  await at.see('Còn hàng hóa chưa được nhận, vui lòng kiểm tra lại.')
  expect(
    within(screen.getByRole('dialog'))
      .getAllByRole('button')
      .map(({ textContent }) => textContent.trim()),
  ).toEqual(['Đóng', 'Nhận nhanh', 'Trả điều phối'])
  await at.tap('Nhận nhanh', 'Đồng ý')
  await at.see('Thông Tin Vận Chuyển')
  // The order counts: totals first, then the goods, and the stop is left only when both are
  // through.
  expect(at.posted()).toEqual(['confirmCheckSO', 'barcodescan', 'locationleave'])
  expect(postedActions(at.tenant)[1]).not.toHaveProperty('Lat')
})

test('a cancelled order is neither waited for nor taken on board', async () => {
  const at = await standAt('UNG-1', 1, {
    stop: {
      ...arrived,
      CODAdvanceStatusID: advanceStatus.none,
      IsStock: true,
      IsMobileTruckConstraintDriverCheckSO: true,
    },
    trip: { IsMobileTruckUsingBarcode: true },
  })
  const [cancelled, ...others] = at.record.ListGroupProduct
  Object.assign(cancelled, { IsCancelDelivery: true, ConfirmStatusID: 0 })
  // Plays the server's part for all posts from here on. Clearing the flag on the shared record
  // tells the page that the check is done; an empty reply stands for success.
  at.tenant.answer('Distribution_Action', async () => {
    at.stop.IsMobileTruckConstraintDriverCheckSO = false
    return {}
  })
  await at.tap('Kiểm tra nhận hàng', 'Xác nhận nhận hàng')
  // The three orders are counted without the cancelled one.
  await at.see('Bạn có chắc đã nhận đủ 3 đơn cho 2 điểm giao?')
  await at.tap('Đồng ý', 'Xác nhận', 'Nhận nhanh', 'Đồng ý')
  await waitFor(() => expect(at.posted()).toEqual(['confirmCheckSO', 'barcodescan', 'locationleave']))
  expect(postedActions(at.tenant)[1].ListID).toEqual(others.map(({ ID }) => ID))
})

test('a late answer leads nobody away', async () => {
  const at = await standAt('GIAO-1', 2, { trip: { IsMobilePODLocationLeave: false } })
  at.tenant.answer('Distribution_Action', { fault: 'late', seconds: 1, times: 1 })
  await at.tap('RỜI ĐIỂM', 'Đồng ý')
  goState('notification')
  await waitFor(() => expect(at.posted()).toEqual(['locationleave']))
  // Waits longer than the one second by which the answer is late, so that it has come in while the
  // driver is on another page.
  await new Promise(done => setTimeout(done, 1200))
  expect(top.value?.state).toBe('notification')
})

test('a late delivery is reached once its reason is stored, also if the server sends the keys as a text', async () => {
  const at = await standAt('GIAO-1', 3, {
    trip: { IsTruckMonitorReasonDeliveryByDateComeAndLatestETA: true },
    stop: { ActionConfigs: 'ReasonDeliveryLate' as never, OrderETARequest: '2026-01-01T00:00:00Z' },
  })
  // Puts the second stop behind the driver, so that the third is the next one to reach.
  at.record.ListLocation[1].DITOLocationStatusID = stopStatus.left
  at.tenant.answer('Distribution_Action', async () => ({}))
  await at.tap('VÀO ĐIỂM')
  await at.user.click(await at.see('Kẹt xe'))
  await at.tap('Lưu')
  await at.see('Xác nhận vào điểm?')
  // The test ends at the question, before it is answered, so the reason is stored but no arrival
  // is posted yet.
  expect(at.posted()).toEqual(['addReasonDeliveryLate'])
})

test('the goods tab tells what became of requests, and finds orders by their products', async () => {
  const at = await standAt('GIAO-1', 2)
  await at.user.click(await screen.findByRole('tab', { name: /Hàng hoá/ }))
  await at.see('Đang chờ duyệt')
  expect(await screen.findAllByText('Chênh lệch COD')).toHaveLength(2)
  // The search starts with order codes, so the kind has to be changed before the field for
  // products appears.
  await at.user.selectOptions(screen.getByLabelText('Tìm theo'), 'Tìm hàng hoá')
  await at.user.type(screen.getByPlaceholderText('Nhập mã hàng hoá'), 'không có')
  await at.see('Không tìm thấy')
})

test('a trip that goes back to a yard ends there', async () => {
  const at = await standAt('GIAO-1', 3, {
    stop: { LocationType: stopKind.stand, TypeOfTOLocationID: 666 },
    trip: { ListGroupProduct: [] },
  })
  at.record.ListLocation[1].DITOLocationStatusID = stopStatus.left
  await at.tap('VỀ BÃI', 'Đồng ý')
  await waitFor(() => expect(top.value?.state).toBe('distribution_accept'))
  // Arriving is enough to end the trip at this kind of place. The hub in the next test needs a
  // departure as well.
  expect(at.posted()).toEqual(['locationcome'])
})

test('a yard where goods are set down is reached and left like any stop', async () => {
  const at = await standAt('GIAO-1', 3, { stop: { LocationType: stopKind.hub }, trip: { ListGroupProduct: [] } })
  at.record.ListLocation[1].DITOLocationStatusID = stopStatus.left
  await at.tap('VÀO ĐIỂM', 'Đồng ý', 'RỜI ĐIỂM', 'Đồng ý')
  await waitFor(() => expect(top.value?.state).toBe('distribution_accept'))
  expect(at.posted()).toEqual(['locationcome', 'locationleave'])
})
