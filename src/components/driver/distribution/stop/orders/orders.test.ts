/*
 * Plays a driver at one delivery stop: it taps and reads the screens of the running app, then
 * compares what was posted with what the server should get. standAt opens the stop and hands out
 * the helpers, and deliverFirst is the shared way to a first delivery. A fault is set with
 * tenant.answer before the tap that posts, because it applies to a coming call. Where the server's
 * records change during a test, renewScreen lets the app learn of it; without that call the app
 * still holds the old state when the driver taps.
 */
import { screen, waitFor } from '@testing-library/dom'
import { beforeEach, expect, test, vi } from 'vitest'
import { pickPhotos } from '@/device/camera'
import { goState, top } from '@/services/navigation'
import { renewScreen } from '@/services/unsent'
import { tripID } from '../../../../../../server/data/trips'
import { postedActions, runningTrip } from '../../../../../../tests/delivery'
import { openApp } from '../../../../../../tests/open-app'
import { openStop, type Change } from '../../../../../../tests/open-stop'

// Resetting drops the calls and results of the test before, so each test starts with a camera that
// yields one photo. The void matters: the mock is itself a function, and Vitest would run a
// function returned from beforeEach as a cleanup.
beforeEach(
  () =>
    void vi
      .mocked(pickPhotos)
      .mockReset()
      .mockResolvedValue([new File(['paper'], 'paper.jpg')]),
)

/** At the first delivery of a sample trip: an order in cash, a free one, and one with empties. */
async function standAt(code: string, change?: Change) {
  // The 2 is the place within the trip. It has to agree with the default of ids below, or the
  // expected stop numbers would not match.
  const { tenant, user } = await openStop(code, 2, change)
  /** Of several buttons the last one: that of the uppermost popup. */
  const tap = async (...names: string[]) => {
    // Each name is looked up only after the click before it, so a list of names can follow a chain
    // of popups in which one tap brings up the next button.
    for (const name of names) await user.click((await screen.findAllByRole('button', { name })).at(-1)!)
  }
  // Several orders show the same button. This takes the uppermost in the document, where tap would
  // take that of the last order.
  const firstOrder = async (name: string) => user.click((await screen.findAllByRole('button', { name }))[0])
  await screen.findByText('Giao hàng tại')
  return {
    tenant,
    user,
    tap,
    firstOrder,
    see: (text: string | RegExp) => screen.findByText(text),
    // Waits until the photo can be viewed. Without a photo, the papers of an order that has none
    // would ask for one again instead of going on to its end.
    async photograph() {
      await tap('Chụp chứng từ', 'Chọn hình ảnh chứng từ')
      await screen.findByRole('button', { name: 'Xem hình' })
    },
    // Expects a single list of reasons on the screen, so it has to be called before a second card
    // is opened.
    reason: async (name: string) => user.selectOptions(await screen.findByRole('combobox'), name),
    // The field is not waited for: it must already be shown, and the text is added to what it
    // holds.
    note: async (text: string) => user.type(screen.getByLabelText(/^Ghi chú/), text),
    posted: () => postedActions(tenant).map(({ ActionType }) => ActionType),
    last: () => postedActions(tenant).at(-1),
  }
}
type Stand = Awaited<ReturnType<typeof standAt>>

/**
 * Derives the stop from the trip: a trip with ID 7 has its place 2 at 7 * 100 + 2 = 702.
 */
const ids = (code: string, place = 2) => ({ DITOMasterID: tripID(code), OPSLocationID: tripID(code) * 100 + place })
/**
 * Counts the orders from 0: in a trip with ID 7 the second order is 7 * 10,000 + 1 = 70,001.
 */
const orderOf = (code: string, i: number) => tripID(code) * 10_000 + i
const isAt = (state: string) => waitFor(() => expect(top.value?.state).toBe(state))

/**
 * Returns right after the last tap, without waiting for the outcome, so a test can look for a
 * success, a refusal or a pending state. It needs an order without uploaded papers, since it takes
 * the first photo on the way.
 */
async function deliverFirst(at: Stand) {
  await at.tap('Xác nhận giao hàng')
  await at.see('Tổng đơn đã thực hiện')
  await at.firstOrder('Xác nhận thu tiền, giao hàng')
  await at.photograph()
  await at.tap('Hoàn thành giao hàng', 'Đồng ý')
}

test('an order is delivered with its papers; one that is refused stays as it was, and a code leads back to the stop', async () => {
  const at = await standAt('DON-1')
  at.tenant.answer('Distribution_Action', { fault: 'refused', text: 'Chưa đủ <b>chữ ký</b>.', times: 1 })
  await deliverFirst(at)
  // The text is matched against an element's own content, so this finds the words only if the
  // server's markup was rendered as an element and not printed as text.
  await at.see('chữ ký')
  await at.tap('OK')
  // An ordinary refusal takes away only its own message. The papers stay open, and the driver can
  // try again with the same photo.
  expect(screen.getByText('Chứng từ')).toBeTruthy()

  // Unlike the refusal above, this answer carries an error code. It closes the papers too, which
  // the empty list of dialogs below confirms.
  at.tenant.answer('Distribution_Action', () => ({ Error: 'Đơn đã đổi.', ErrorCode: 'Changed' }))
  await at.tap('Hoàn thành giao hàng', 'Đồng ý')
  await at.see('Đơn đã đổi.')
  await at.tap('OK')
  await at.see('Giao hàng tại')
  expect(screen.queryAllByRole('dialog')).toEqual([])
  // Compares the whole action, so a field that is added later with a value makes this fail.
  expect(at.last()).toEqual({
    ActionType: 'confirmCOD7pk',
    ...ids('DON-1'),
    CATLocationID: expect.any(Number),
    ListID: [orderOf('DON-1', 0)],
    InputInt1: -1,
    Lat: null,
    Lng: null,
    Version: expect.any(String),
    VersionString: expect.any(String),
  })
})

test('what the server took while its answer was lost is not sent again', async () => {
  const at = await standAt('DON-1')
  // A lost answer means that the server has carried out the action but the app sees a failure.
  at.tenant.answer('Distribution_Action', { fault: 'lost', times: 1 })
  await deliverFirst(at)
  await at.tap('OK')
  // Two of the three orders still wait, which shows that the app has fetched the stop anew. Only
  // then can the second tap find the order closed and report success without posting.
  await waitFor(() => expect(screen.getAllByText('Đợi giao')).toHaveLength(2))
  await at.tap('Hoàn thành giao hàng', 'Đồng ý')
  await at.see(/đã được xác nhận giao hàng thành công/)
  expect(at.posted()).toEqual(['confirmCOD7pk'])
})

test('who goes back from papers is asked about their order only while it is open', async () => {
  const at = await standAt('DON-1')
  await at.tap('Xác nhận giao hàng')
  await at.firstOrder('Xác nhận thu tiền, giao hàng')
  await at.photograph()
  await at.tap('Quay lại')
  await at.see(/Bạn chưa hoàn thành xác nhận giao hàng/)
  await at.tap('Ở lại')
  at.tenant.answer('Distribution_Action', { fault: 'lost', times: 1 })
  await at.tap('Hoàn thành giao hàng', 'Đồng ý', 'OK')
  // Going back asks its question while the order waits in the app's own list. The list must
  // therefore be renewed first, or the question would come up a second time.
  await waitFor(() => expect(screen.getAllByText('Đợi giao')).toHaveLength(2))
  await at.tap('Quay lại')
  await at.see(/^Nội dung gửi lần trước đã được lưu/)
  await at.tap('OK')
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull())
})

test('an order that was put off while the answer was lost leads to the stop where the others wait', async () => {
  // With papers uploaded earlier, the flow does not begin with the camera and accepts an empty
  // list of photos.
  const at = await standAt('DON-1', { lines: { HasUpload: true } })
  await at.tap('Giao hàng sau')
  await at.firstOrder('Hẹn giao lại')
  await at.user.click(screen.getByRole('radio', { name: 'Hẹn giao khác ngày' }))
  // The times are worked out after the server's clock has been read. Sending before they appear
  // would test a card that is not ready.
  await waitFor(() => expect(screen.getByText('22:00')).toBeTruthy())
  await at.reason('Khách hẹn ngày khác')
  // The button that opened the card and the one that sends it have the same name, so the same
  // helper serves for both.
  await at.firstOrder('Hẹn giao lại')
  at.tenant.answer('Distribution_Action', { fault: 'lost', times: 1 })
  await at.tap('Xác nhận hẹn hàng', 'Đồng ý', 'OK')
  // The second call shows that the stop is being fetched again after the lost answer; the next tap
  // relies on that.
  await waitFor(() => expect(at.tenant.calls('Distribution_Item').length).toBeGreaterThan(1))
  await at.tap('Xác nhận hẹn hàng', 'Đồng ý')
  await at.see(/đã được xác nhận hẹn giao thành công/)
  await at.tap('OK')
  // The remaining orders go on at another stop, so the screen must have changed to a different ID.
  await waitFor(() => expect(top.value?.params.ID).not.toBe(String(ids('DON-1').OPSLocationID)))
  await waitFor(() => expect(screen.getAllByRole('button', { name: 'Hẹn giao lại' })).toHaveLength(2))
  expect(at.posted()).toHaveLength(1)
})

test('an order that a colleague has delivered meanwhile is not cancelled', async () => {
  const at = await standAt('DON-1', { lines: { HasUpload: true } })
  await at.tap('Hủy giao')
  await at.firstOrder('Hủy giao')
  await at.reason('Khách từ chối nhận')
  await at.tap('Hủy giao đơn này')
  const { record } = runningTrip(
    at.tenant.tenants.find(({ id }) => id === '7pk')!,
    'smallorders',
  )
  // The status changes while the papers are already open, and the app learns of it through
  // renewScreen. The final tap must then be stopped by the order's new state, shown as "Đã giao".
  Object.assign(record.ListGroupProduct[0], { DITOGroupProductStatusID: 219 })
  await renewScreen()
  await at.tap('Xác nhận hủy', 'Đồng ý')
  await at.see(/^Hàng hóa vừa được thay đổi.* · Đã giao$/s)
  expect(at.posted()).toEqual([])
})

test('an order is told of once, also by who has closed its papers meanwhile, and leads nobody away', async () => {
  const at = await standAt('DON-1')
  at.tenant.answer('Distribution_Action', { fault: 'late', seconds: 1, times: 1 })
  await deliverFirst(at)
  history.back()
  await waitFor(() => expect(screen.queryByText('Chứng từ')).toBeNull())
  // The order stays locked while its post is under way, even though its papers have been closed,
  // so it can't be sent twice.
  expect(screen.getAllByRole('button', { name: 'Xác nhận thu tiền, giao hàng' })[0]).toHaveProperty('disabled', true)
  goState('notification')
  await waitFor(() => expect(at.posted()).toHaveLength(1))
  // Waits longer than the delay of one second, so the late answer has arrived before the screen is
  // checked.
  await new Promise(done => setTimeout(done, 1100))
  expect(top.value?.state).toBe('notification')
  expect(screen.queryAllByRole('dialog')).toEqual([])
})

test('papers that arrive when their stop has been left open nowhere else', async () => {
  const at = await standAt('DON-1', { lines: { HasUpload: true } })
  await at.tap('Xác nhận giao hàng')
  await at.see('Tổng đơn đã thực hiện')
  // The papers are loaded before their popup opens. The delay leaves time to go to another screen
  // in between.
  at.tenant.answer('Distribution_PODFileByOrderList', { fault: 'late', seconds: 0.2, times: 1 })
  await at.firstOrder('Xác nhận thu tiền, giao hàng')
  goState('notification')
  await new Promise(done => setTimeout(done, 400))
  // Proves that the papers were asked for; otherwise the absence of a popup would say nothing.
  expect(at.tenant.calls('Distribution_PODFileByOrderList')).toHaveLength(1)
  expect(screen.queryAllByRole('dialog')).toEqual([])
})

test.each([217, 218, 219])(
  'an order that goes back to the stock is closed once, with its lines at %i',
  async DITOGroupProductStatusID => {
    const at = await standAt('DON-1', { lines: { DITOGroupProductStatusID, TypeOfDITOGroupProductReturnID: 1 } })
    at.tenant.answer('Distribution_Action', { fault: 'lost', times: 1 })
    await deliverFirst(at)
    await at.tap('OK', 'Hoàn thành giao hàng', 'Đồng ý')
    // Either message may end the second attempt. What counts is that the action was posted once.
    await at.see(/đã được xác nhận giao hàng thành công|^Không rõ nội dung gửi lần trước/)
    expect(at.posted()).toEqual(['confirmCOD7pk'])
  },
)

test('an order whose lines were delivered before it went back to the stock is closed', async () => {
  const at = await standAt('DON-1', { lines: { DITOGroupProductStatusID: 219, TypeOfDITOGroupProductReturnID: 1 } })
  await deliverFirst(at)
  await at.see(/đã được xác nhận giao hàng thành công/)
})

test('the same order is not delivered once the office has cancelled it, however often the driver taps', async () => {
  const at = await standAt('DON-1', { lines: { DITOGroupProductStatusID: 219, TypeOfDITOGroupProductReturnID: 1 } })
  await at.tap('Xác nhận giao hàng')
  await at.see('Tổng đơn đã thực hiện')
  await at.firstOrder('Xác nhận thu tiền, giao hàng')
  await at.photograph()
  const site = at.tenant.tenants.find(({ id }) => id === '7pk')!
  // Changed without renewing the screen, so the driver's tap meets a state that the app has not
  // shown yet.
  runningTrip(site, 'smallorders').record.ListGroupProduct[0].IsCancelDelivery = true
  // The second round matters: having read the warning once must not let a cancelled order through.
  for (const _ of ['first', 'second']) {
    await at.tap('Hoàn thành giao hàng', 'Đồng ý')
    await at.see(/^Hàng hóa vừa được thay đổi.* · Đã hủy$/s)
    await at.tap('OK')
  }
  expect(at.posted()).toEqual([])
})

test('the rest of such an order is closed, once the driver has read what the office has taken out', async () => {
  const at = await standAt('DON-1', { lines: { DITOGroupProductStatusID: 219, TypeOfDITOGroupProductReturnID: 1 } })
  const { record } = runningTrip(
    at.tenant.tenants.find(({ id }) => id === '7pk')!,
    'smallorders',
  )
  // Puts a copy in front under its own ID, so the order has two lines. The shift further down
  // removes this very copy and leaves the original line to be delivered.
  record.ListGroupProduct.unshift({ ...record.ListGroupProduct[0], ID: 1 })
  await renewScreen()
  await at.tap('Xác nhận giao hàng')
  await at.see('Tổng đơn đã thực hiện')
  await at.firstOrder('Xác nhận thu tiền, giao hàng')
  await at.photograph()
  record.ListGroupProduct.shift()
  await at.tap('Hoàn thành giao hàng', 'Đồng ý')
  await at.see(/^Hàng hóa vừa được thay đổi.* · Không còn trong chuyến$/s)
  // The change has been read and a line is still left, so the same taps now go through, unlike
  // with the cancelled order above.
  await at.tap('OK', 'Hoàn thành giao hàng', 'Đồng ý')
  await at.see(/đã được xác nhận giao hàng thành công/)
})

test('empties are collected before the papers', async () => {
  const at = await standAt('DON-1')
  await at.tap('Xác nhận giao hàng')
  await at.see('Tổng đơn đã thực hiện')
  // Takes the last of the equal buttons, which belongs to the third order, the one with empties.
  await at.tap('Xác nhận thu tiền, giao hàng')
  await at.see('Bia lon Cửu Long, két 20 chai')
  await at.tap('Đã thu đủ vỏ')
  await at.see(/vui lòng lòng tải lên/)
  expect(at.last()).toMatchObject({
    ActionType: 'confirmCollectShell',
    ActionNote: 'Xác nhận thu vỏ',
    OrderID: orderOf('DON-1', 2),
  })
  // Once the empties are collected, opening the order again leads straight to the papers.
  await at.tap('Quay lại', 'Xác nhận thu tiền, giao hàng')
  await at.see(/vui lòng lòng tải lên/)
})

// Each row holds one argument that is itself a list, hence the nesting. The empty list is the
// plain run; the other gives the taps that follow a lost answer.
test.each([[[]], [['OK', 'Đã thu đủ vỏ']]])(
  'the empties of an order are collected though it has other goods, which the server leaves alone; then %j',
  async again => {
    const at = await standAt('DON-1')
    const site = at.tenant.tenants.find(({ id }) => id === '7pk')!
    const lines = runningTrip(site, 'smallorders').record.ListGroupProduct
    const empties = lines.find(({ IsPackageReturn }) => IsPackageReturn)!
    const water = { ...empties, ID: 1, IsPackageReturn: false }
    // Writes to this status vanish and reads give undefined, which imitates goods that the server
    // does not mark as collected. The empty setter is needed, as an assignment to a property with
    // only a getter throws in a module.
    lines.push(Object.defineProperty(water, 'StatusPackageReturnID', { get: () => undefined, set() {} }))
    empties.StatusPackageReturnID = 2
    await renewScreen()
    await at.tap('Xác nhận giao hàng', 'Xác nhận thu tiền, giao hàng')
    // Set only after the order has been opened, so that the fault hits the post of the empties.
    if (again.length) at.tenant.answer('Distribution_Action', { fault: 'lost', times: 1 })
    await at.tap('Đã thu đủ vỏ', ...again)
    await at.see(/vui lòng lòng tải lên/)
    expect(at.posted()).toEqual(['confirmCollectShell'])
  },
)

test('empties whose answer was lost are collected once, and the next tap leads on to the papers', async () => {
  const at = await standAt('DON-1')
  await at.tap('Xác nhận giao hàng', 'Xác nhận thu tiền, giao hàng')
  at.tenant.answer('Distribution_Action', { fault: 'lost', times: 1 })
  // The second tap on the same button finds the empties already collected: it posts nothing and
  // moves on.
  await at.tap('Đã thu đủ vỏ', 'OK', 'Đã thu đủ vỏ')
  await screen.findByRole('button', { name: 'Chụp chứng từ' })
  expect(at.posted()).toEqual(['confirmCollectShell'])
})

test('an order that is paid elsewhere waits for that, or is paid in another way', async () => {
  const at = await standAt('DON-KHAOSAT')
  await at.tap('Xác nhận giao hàng')
  expect(await screen.findByRole('button', { name: 'Đang đợi thanh toán' })).toHaveProperty('disabled', true)
  // Saving without another choice is refused in the app. The list of posted actions below holds
  // only the later, real change.
  await at.tap('Đổi hình thức thanh toán', 'Lưu')
  await at.see('Vui lòng chọn hình thức thanh toán khác ban đầu.')
  await at.tap('OK')
  await at.user.click(screen.getByRole('option', { name: 'Tiền mặt' }))
  await at.tap('Lưu')
  await waitFor(() => expect(screen.queryByRole('button', { name: 'Đang đợi thanh toán' })).toBeNull())
  expect(at.posted()).toEqual(['changePaymentMethod'])
  expect(at.last()).toMatchObject({ OrderID: orderOf('DON-KHAOSAT', 3), InputInt1: 1 })
})

// The columns are the title, the button tapped, whether the connection fails, and the actions
// posted. In the last row the survey fails and no leave is posted, yet the driver still gets back
// to the trip.
test.each<[string, string, boolean, string[]]>([
  ['answers', 'Hoàn thành', false, ['surveyLocation', 'locationleave']],
  ['answers nothing', 'Bỏ qua', false, ['locationleave']],
  ['loses the line', 'Hoàn thành', true, ['surveyLocation']],
])('who leaves a stop without open orders is asked about it, and %s', async (_, button, isCut, posted) => {
  const at = await standAt('DON-KHAOSAT', { lines: { DITOGroupProductStatusID: 219 } })
  await at.tap('Xác nhận giao hàng')
  await at.see(/^Bạn đã hoàn thành xác nhận cho điểm giao/)
  // Answers the first question only. The skip button must drop even this answer, and a sent survey
  // must carry the second question without a choice.
  await at.user.click(screen.getAllByRole('radio', { name: 'Có' })[0])
  if (isCut) at.tenant.answer('Distribution_Action', { fault: 'cut', times: 1 })
  await at.tap(button)
  if (isCut) await at.tap('OK')
  await isAt('distribution_status')
  expect(at.posted()).toEqual(posted)
  const [survey] = postedActions(at.tenant)
  if (button === 'Hoàn thành')
    expect(survey.ListTripSurvey).toEqual([
      { SurveyQuestion: expect.any(String), IsChoose: 'true' },
      { SurveyQuestion: expect.any(String) },
    ])
})

test('who puts an order off says how, why and when', async () => {
  // One earlier delay with three allowed stays under the limit, so the card is not refused for
  // being put off too often.
  const at = await standAt('DON-1', { lines: { RescheduleCount: 1 }, settings: { MobileMaximumRedelivery: 3 } })
  await at.tap('Giao hàng sau')
  await at.firstOrder('Hẹn giao lại')
  // The card names one gap at a time: first the way, then the reason, then the note. The calls
  // below fill them in that order, and another order would bring up a different message.
  const refused = async (text: string) => {
    await at.firstOrder('Hẹn giao lại')
    await at.see(text)
    await at.tap('OK')
  }
  await refused('Vui lòng chọn phương thức hẹn giao lại.')
  await at.user.click(screen.getByRole('radio', { name: 'Hẹn giao khác ngày' }))
  await waitFor(() => expect(screen.getByText('22:00')).toBeTruthy())
  await refused('Vui lòng chọn lý do hẹn giao trước.')
  await at.reason('Lý do khác')
  await refused('Vui lòng nhập ghi chú hẹn giao.')
  await at.note('Chiều mai')
  await at.firstOrder('Hẹn giao lại')
  await at.see('"Chiều mai"')
  await at.photograph()
  await at.tap('Xác nhận hẹn hàng', 'Đồng ý')
  await at.see(/Vui lòng thông báo đến điều phối để phê duyệt trả hàng về kho hay giữ lại xe/)
  expect(at.last()).toMatchObject({
    ActionType: 'deliveryAfter_ReturnOrder2',
    ...ids('DON-1'),
    ListID: [orderOf('DON-1', 0)],
    ReasonID: expect.stringMatching(/^\d+$/),
    ReasonNote: 'Chiều mai',
    InputBool: true,
    DateFrom: expect.stringMatching(/Z$/),
    DateTo: expect.stringMatching(/Z$/),
  })
  // Needs its own check, because a partial match does not notice extra fields.
  expect(at.last()).not.toHaveProperty('CATLocationID')
  await at.tap('OK')
  // The others go on at a stop of their own, and in the same view.
  await waitFor(() => expect(top.value?.params.ID).not.toBe(String(ids('DON-1').OPSLocationID)))
  await waitFor(() => expect(screen.getAllByRole('button', { name: 'Hẹn giao lại' })).toHaveLength(2))
})

test('the last order that is cancelled takes its goods back to where they came from, and leads back to the trip', async () => {
  const at = await standAt('DON-1', { lines: { HasUpload: true } })
  const { record } = runningTrip(
    at.tenant.tenants.find(({ id }) => id === '7pk')!,
    'smallorders',
  )
  // Leaves only the second order open and gives it an origin of its own. The 777 expected in the
  // post can then come only from that order's line.
  record.ListGroupProduct.forEach((line, i) =>
    Object.assign(line, i === 1 ? { LocationFromID: 777 } : { DITOGroupProductStatusID: 219 }),
  )
  await at.tap('Hủy giao', 'Quay lại', 'Hủy giao')
  await at.see(/khi khách hàng không đồng ý nhận đơn hàng/)
  await at.tap('Hủy giao')
  await at.reason('Khách từ chối nhận')
  await at.tap('Hủy giao đơn này', 'Xác nhận hủy', 'Đồng ý')
  await at.see(/đã được xác nhận hủy giao thành công/)
  await at.tap('OK')
  await isAt('distribution_status')
  expect(at.posted()).toEqual(['locationCancelDelivery'])
  expect(at.last()).toMatchObject({
    StockReturnID: 777,
    ListID: [orderOf('DON-1', 1)],
    CATLocationID: expect.any(Number),
  })
})

test('a stop of a completed trip sums up how its orders ended', async () => {
  const masterId = tripID('DON-1')
  // Two of the three orders are delivered and none is cancelled, which gives the sums 3, 2 and 0
  // below.
  await openApp('distribution_ran_detail', {
    as: 'smallorders',
    params: { ID: ids('DON-1').OPSLocationID, masterId },
    prepare: tenant =>
      runningTrip(tenant, 'smallorders')
        .record.ListGroupProduct.slice(0, 2)
        .forEach(line => Object.assign(line, { DITOGroupProductStatusID: 219, StatusActionRequestID: 10 })),
  })
  const value = async (caption: string) => (await screen.findByText(caption)).nextElementSibling!.textContent!.trim()
  expect([await value('Tổng đơn'), await value('Giao thành công'), await value('Hủy giao')]).toEqual(['3', '2', '0'])
  expect(screen.queryAllByRole('button', { name: /Xem đề nghị|Giao hàng sau|Gọi người nhận/ })).toEqual([])
})

test('what the dispatcher has to allow is asked for, read by a tap on its order, and withdrawn', async () => {
  const at = await standAt('DON-DUYET')
  await at.tap('Hủy giao')
  await at.see('Chú ý:')
  await at.firstOrder('Hủy giao')
  await at.reason('Lý do khác')
  await at.note('Sai địa chỉ')
  // Another order is opened beside it, and stays open.
  await at.tap('Hủy giao')
  await at.firstOrder('Gửi đề nghị')
  at.tenant.answer('Distribution_Action', { fault: 'refused', text: 'Chưa được.', times: 1 })
  await at.tap('Đồng ý')
  await at.see('Chưa được.')
  await at.tap('Đóng')
  // The card is discarded only when the server accepts, so after a refusal the note is still there
  // to be sent again.
  expect(screen.getByDisplayValue('Sai địa chỉ')).toBeTruthy()
  await at.firstOrder('Gửi đề nghị')
  await at.tap('Đồng ý')
  await at.see('Giao hàng tại')
  expect(at.last()).toMatchObject({
    ActionType: 'actionRequest',
    ActionRequest: {
      TypeOfRequestID: 11,
      ListOrder: [{ ID: orderOf('DON-DUYET', 0), LocationReturnID: expect.any(Number), ReasonNote: 'Sai địa chỉ' }],
    },
  })
  // The question where the goods should go does not apply to this request, so the field must be
  // absent and not merely false.
  expect(at.last()).not.toHaveProperty('InputBool')

  await at.user.click(await screen.findByText('Đang chờ duyệt'))
  await screen.findByRole('button', { name: 'Hủy đề nghị' })
  // A card with an open request shows what was sent but can't be edited; its main button now
  // withdraws the request.
  expect(screen.getByDisplayValue('Sai địa chỉ')).toHaveProperty('readOnly', true)
  await at.firstOrder('Hủy đề nghị')
  await at.tap('Đồng ý')
  await at.see('Giao hàng tại')
  await waitFor(() => expect(screen.queryByText('Đang chờ duyệt')).toBeNull())
  expect(at.last()).toEqual({
    ActionType: 'cancelActionRequest',
    ...ids('DON-DUYET'),
    CATLocationID: expect.any(Number),
    ID: expect.any(Number),
    Version: expect.any(String),
    VersionString: expect.any(String),
  })
})

test('the dispatcher is asked about an order once, though the answer was lost; the request shows as what it is from any view', async () => {
  const at = await standAt('DON-DUYET')
  await at.tap('Hủy giao')
  await at.see('Chú ý:')
  await at.firstOrder('Hủy giao')
  await at.reason('Khách từ chối nhận')
  at.tenant.answer('Distribution_Action', { fault: 'lost', times: 1 })
  await at.tap('Gửi đề nghị', 'Đồng ý', 'OK')
  await at.see('Đang chờ duyệt')
  // The request got through although its answer was lost. Once the app knows this, it no longer
  // offers to send it.
  await waitFor(() => expect(screen.queryByRole('button', { name: 'Gửi đề nghị' })).toBeNull())
  await at.tap('Quay lại', 'Giao hàng sau')
  // Tapped in the view for putting off, yet the card that opens is the one for cancelling, since
  // the kind of the open request decides and not the view.
  await at.firstOrder('Hẹn giao lại')
  await at.see('Lý do hủy')
  await at.see('Khách từ chối nhận')
  expect(at.posted()).toEqual(['actionRequest'])
})

test('a stop from which the office has taken all orders can be left', async () => {
  // Without goods there is no order to confirm, so the tap leaves the stop at once, and leaving is
  // the only action posted.
  const at = await standAt('DON-1', { trip: { ListGroupProduct: [] } })
  await at.tap('Xác nhận giao hàng')
  await isAt('distribution_status')
  expect(at.posted()).toEqual(['locationleave'])
})
