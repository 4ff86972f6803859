/*
 * Checks what becomes of a driver's posts when a request or its answer fails on the way. The forms
 * in `posts` go to a shared set of tests, while the endings, the shifts and the steps of a stop
 * are played through here. These tests open a stop, let the tenant answer the next
 * Distribution_Action with a fault, act again as a driver would, and count the posted actions.
 * After "lost" the first post has taken effect and no second one may follow; after "cut" it has
 * not, and the repeat goes out as a second post.
 */
import { screen, waitFor } from '@testing-library/dom'
import { expect, test } from 'vitest'
import { requestKind } from '@/records/action-request'
import { stopStatus } from '@/records/distribution'
import { mgr } from '@/services/session/sign-in-client'
import { partnerPlaces } from '../../../../../server/data/listed-rows'
import { requestsOf } from '../../../../../server/data/requests'
import { driversTrips, postedActions } from '../../../../../tests/delivery'
import { testLostPosts, type Hand, type LostPost } from '../../../../../tests/lost-posts'
import { openApp, type TestTenant } from '../../../../../tests/open-app'
import { openStop } from '../../../../../tests/open-stop'

/**
 * The test app holds several tenants; the one that the driver is signed in to has the records to
 * look at.
 */
const siteOf = ({ tenants }: TestTenant) => tenants.find(({ id }) => id === mgr.getTenantID())!
const recordOf = (tenant: TestTenant, driver: string) => driversTrips(siteOf(tenant), driver)[0].record
const amount = () => screen.findByLabelText('Số tiền đã thu:')

/** What was said of the orders' money. The lists offer the last order first. */
const said = (driver: string, field: 'Price' | 'Note') => (tenant: TestTenant) =>
  (recordOf(tenant, driver).ListLocation[1].ListPaymentDirect ?? [])
    .flatMap(({ DataCOD }) => (DataCOD ? [DataCOD[field]] : []))
    .reverse()

/**
 * `stored` reads the records of the test server, not the screen, so a value counts when it has
 * really arrived. The functions here run when a test calls them, which is why they may use
 * `handOf` from further down.
 */
const posts: Record<string, LostPost> = {
  'the cash of an order': {
    // The list of orders is opened here and not in `begin`, so giving up has one popup to close.
    // The next entry opens the list in `begin` and therefore closes it too, with "Đóng".
    async open() {
      const opened = await openStop('TIEN-COD', 2)
      await opened.user.click(await screen.findByRole('button', { name: 'XÁC NHẬN COD' }))
      return opened
    },
    begin: ['Đã thu tiền'],
    fill: async ({ type }, value) => type(await amount(), value),
    send: ['Lưu'],
    giveUp: ['Hủy bỏ'],
    stored: said('cash', 'Price'),
  },
  'why an order was not paid': {
    open: () => openStop('TIEN-COD', 2),
    begin: ['XÁC NHẬN COD', 'Chưa thu tiền'],
    fill: async ({ type }, value) => type(await screen.findByLabelText('Ghi chú chưa thu:'), value),
    send: ['Lưu'],
    giveUp: ['Hủy bỏ', 'Đóng'],
    stored: said('cash', 'Note'),
  },
  'why the freight of an order was not paid': {
    // The question about the freight comes up on leaving the stop, so "RA" is confirmed before the
    // form can begin.
    async open() {
      const opened = await openStop('TIEN-CUOC', 2)
      await handOf(opened).tap('RA', 'OK')
      return opened
    },
    begin: ['Chưa thu tiền'],
    fill: async ({ type }, value) => type(await screen.findByRole('textbox', { name: /^Nhập lý do/ }), value),
    send: ['Lưu'],
    giveUp: ['Hủy bỏ'],
    stored: said('freight', 'Note'),
  },
  'an order with what it costs': {
    open: () => openStop('TIEN-DONG', 2),
    begin: ['XÁC NHẬN GIAO HÀNG', 'X.nhận giao hàng'],
    fill: async ({ type }, value) => type(await amount(), value),
    send: ['Lưu'],
    giveUp: ['Hủy bỏ', 'Hủy bỏ'],
    stored: said('eachline', 'Price'),
  },
  'a new point of a distributor': {
    async open() {
      const opened = await openStop('DIEM-1', 4)
      await opened.user.click(await screen.findByRole('button', { name: 'THÊM ĐIỂM GIAO CỤ THỂ' }))
      await opened.user.type(await screen.findByPlaceholderText('Tìm theo địa chỉ'), '12 Lý Tự Trọng')
      return opened
    },
    begin: ['Thêm mới', 'Đồng ý'],
    // The province is chosen before the district, and both after the name.
    async fill({ choose, type }, value) {
      await type(await screen.findByPlaceholderText('Nhập tên điểm'), value)
      await choose(/^Chọn tỉnh thành/, 'Long An')
      await choose(/^Chọn quận huyện/, 'Bến Lức')
    },
    // Province and district are still chosen from the first attempt, so a correction types the
    // name alone.
    correct: ({ type }, value) => type(screen.getByPlaceholderText('Nhập tên điểm'), value),
    send: ['Đồng ý'],
    giveUp: ['Hủy bỏ'],
    // Names of a single digit are the ones typed by the tests; the partner's other places are left
    // out. A value of two digits would not be found here.
    stored: tenant =>
      partnerPlaces(siteOf(tenant)).flatMap(({ LocationName = '' }) => (/^\d$/.test(LocationName) ? LocationName : [])),
  },
  'a corrected quantity of a completed trip': {
    open: () => openApp('list_ran_di', { as: 'corrects' }),
    begin: ['Xem thêm', 'Chỉnh sửa thông tin'],
    // The fields of an order show once its row is tapped. `correct` finds them open already: a
    // second tap on the row is not wanted there.
    async fill({ user, type }, value) {
      await user.click((await screen.findAllByRole('option', { name: /^SO/ }))[0])
      await type((await screen.findAllByLabelText('Thực giao:'))[0], value)
    },
    correct: ({ type }, value) => type(screen.getAllByLabelText('Thực giao:')[0], value),
    send: ['Lưu'],
    giveUp: ['Hủy bỏ'],
    // There is one quantity to overwrite, not a list that grows, so the result is a single value
    // in an array.
    stored: tenant => [recordOf(tenant, 'corrects').ListGroupProduct[0].QuantityBBGN],
    replaces: true,
    amends: true,
  },
}

// `handOf` is a const that is set below this call, so `open` must not run before the whole module
// has been evaluated.
testLostPosts(posts)

/** Opens a delivery whose missing goods the dispatcher is asked about. */
const openCounts = () =>
  openStop('DEM-1', 2, {
    trip: { IsMobileTruckRecordReasonDelivery: false },
    stop: { DITOLocationStatusID: stopStatus.arrived },
  })
/**
 * Taps the buttons one after another and waits for each to appear. The last one of a name is
 * taken, because a popup on top may repeat a name from beneath it, as "Hủy bỏ" does.
 */
const handOf = ({ user }: Awaited<ReturnType<typeof openStop>>): Pick<Hand, 'tap'> => ({
  async tap(...names) {
    for (const name of names) await user.click((await screen.findAllByRole('button', { name })).at(-1)!)
  },
})

// The first round sends 43 without a fault. In the second, the request for 37 is cut, its error is
// closed with "OK", and the same button sends it again. The result [43, 37] shows that the second
// request is neither taken for a repeat of the first nor stored twice.
test('the dispatcher hears of the second short delivery too, though its request was cut', async () => {
  const opened = await openCounts()
  const { tenant, user } = opened
  const { tap } = handOf(opened)
  const counted = () =>
    requestsOf(driversTrips(siteOf(tenant), 'counts')[0])
      .filter(({ TypeOfRequestID }) => TypeOfRequestID === requestKind.confirmShortDelivery)
      .map(({ ListGroupProduct }) => ListGroupProduct?.[0].QuantityBBGN)
  for (const quantity of ['43', '37']) {
    await tap('NHẬP SẢN LƯỢNG GIAO')
    const [field] = await screen.findAllByRole('textbox', { name: 'G.Hàng' })
    await user.clear(field)
    await user.type(field, quantity)
    await tap('Lưu')
    await user.click(await screen.findByRole('option', { name: 'Khách từ chối nhận' }))
    if (quantity === '37') {
      tenant.answer('Distribution_Action', { fault: 'cut', times: 1 })
      await tap('Gửi đề nghị', 'OK')
    }
    await tap('Gửi đề nghị')
    // The next round starts from the stop's own screen, so the popups have to be gone first.
    await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull())
  }
  expect(counted()).toEqual([43, 37])
})

// Here the request reaches the server but its answer is lost, and the driver gives up. He is told
// that the request was sent while the quantities were not saved. When he enters them again, they
// are saved with `editgroupdelivery`, and no second request is made.
test('a short delivery whose request has arrived late still wants its quantities, and no second request', async () => {
  const opened = await openCounts()
  const { tenant, user } = opened
  const { tap } = handOf(opened)
  await tap('NHẬP SẢN LƯỢNG GIAO')
  const [field] = await screen.findAllByRole('textbox', { name: 'G.Hàng' })
  await user.clear(field)
  await user.type(field, '43')
  await tap('Lưu')
  await user.click(await screen.findByRole('option', { name: 'Khách từ chối nhận' }))
  tenant.answer('Distribution_Action', { fault: 'lost', times: 1 })
  await tap('Gửi đề nghị', 'OK', 'Hủy bỏ')
  await screen.findByText(/^Đề nghị đã được gửi, nhưng sản lượng giao chưa được lưu/)
  await tap('OK', 'Hủy bỏ')
  // Up to here nothing but the request itself was posted.
  expect(postedActions(tenant)).toHaveLength(1)

  await tap('NHẬP SẢN LƯỢNG GIAO')
  const [again] = await screen.findAllByRole('textbox', { name: 'G.Hàng' })
  await user.clear(again)
  await user.type(again, '43')
  await tap('Lưu')
  await screen.findByText('Nhập sản lượng giao thành công !!!')
  expect(postedActions(tenant).map(({ ActionType }) => ActionType)).toEqual([
    'actionRequestOTPConfirmDelivery',
    'editgroupdelivery',
  ])
})

interface Ending {
  at: [code: string, place: number]
  /** Buttons by their names, rows of lists by a part of theirs. */
  begin: (string | RegExp)[]
  /** The row that the driver chooses when he thinks better of it. */
  other: RegExp
  /**
   * Tapped in this order for the first sending and again for the second.
   */
  send: string[]
  /** A last question, until the stop is over. */
  asks?: string
  /**
   * The ActionType whose posts are counted; other actions of the stop don't disturb the count.
   */
  action: string
}
/** What can be said only once of a stop. */
const endings: Record<string, Ending> = {
  'a delivery by another trip': {
    at: ['HONG-GIAO', 2],
    begin: ['HẸN GIAO', 'Hẹn giao sau (khác chuyến)', /Khách vắng mặt/],
    other: /Sai địa chỉ/,
    send: ['Xác nhận hẹn giao'],
    action: 'deliveryAfter_Failed',
  },
  'a request for another trip': {
    at: ['HONG-GIAO', 3],
    begin: ['HẸN GIAO', 'Hẹn giao sau (khác chuyến)', /Khách vắng mặt/],
    other: /Sai địa chỉ/,
    send: ['Gửi đề nghị'],
    action: 'actionRequest',
  },
  'a cancelled delivery': {
    at: ['HONG-GIAO', 2],
    begin: ['HỦY GIAO HÀNG', /Cửa hàng đóng cửa/],
    other: /Khách từ chối nhận/,
    send: ['Lưu'],
    asks: 'Đồng ý',
    action: 'locationcancel',
  },
  'an order that is not taken': {
    at: ['HONG-GIAO', 2],
    begin: ['GIAO HÀNG KHÔNG THÀNH CÔNG', /-2$/, 'Chọn', /Khách hẹn ngày khác/],
    other: /Hết giờ nhận hàng/,
    send: ['Lưu'],
    action: 'deliveryFailed',
  },
  'goods that are not picked up': {
    at: ['HONG-NHAN', 1],
    begin: ['HỦY NHẬN HÀNG', /Đại lý Hồng Phúc/, 'ĐỒNG Ý', /Kho thiếu hàng/],
    other: /Xe không đủ chỗ/,
    send: ['Lưu', 'Đồng ý'],
    action: 'locationcancelgetbylocationto',
  },
  'further points of a delivery': {
    at: ['DIEM-1', 4],
    begin: ['THÊM ĐIỂM GIAO CỤ THỂ', /Hồng Phúc/],
    other: /Thanh Hà/,
    send: ['ĐỒNG Ý'],
    action: 'addLocationTo',
  },
}

// Six endings in three ways make 18 tests. The last number is how many posts are expected: one
// when the first had arrived, two when it was cut and the corrected one had to follow.
test.each(
  Object.keys(endings).flatMap(name =>
    (
      [
        ['repeated', 'lost', 1],
        ['corrected', 'lost', 1],
        ['corrected', 'cut', 2],
      ] as const
    ).map(way => [name, ...way] as const),
  ),
)('%s, %s after it was %s, has gone out %i times', async (name, way, fault, times) => {
  const { at, begin, other, send, asks, action } = endings[name]
  const opened = await openStop(...at)
  const { tenant, user } = opened
  const { tap } = handOf(opened)
  const choose = async (row: RegExp) => user.click(await screen.findByRole('option', { name: row }))
  // A string in `begin` is a button, a pattern is a row of a list.
  for (const next of begin) await (typeof next === 'string' ? tap(next) : choose(next))
  tenant.answer('Distribution_Action', { fault, times: 1 })
  // The closing "OK" puts away the error of the failed sending; the form beneath it stays open.
  await tap(...send, ...(asks ? [asks] : []), 'OK')
  if (way === 'corrected') await choose(other)
  // The last question comes again only if the stop is not over yet. For the cancelled delivery,
  // "Lưu" alone is tapped after "lost", but "Lưu" and "Đồng ý" after "cut".
  await tap(...send, ...(asks && fault === 'cut' ? [asks] : []))
  // The correction came too late, as the first content is already stored. The driver is told so
  // instead of being left to think that his new choice counts.
  if (way === 'corrected' && fault === 'lost') {
    await screen.findByText(/^Nội dung gửi lần trước đã được lưu/)
    await tap('OK')
  }
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull())
  expect(postedActions(tenant).filter(({ ActionType }) => ActionType === action)).toHaveLength(times)
})

// Unlike a plain repeat of the endings above, this one brings the message about the earlier
// sending although nothing was changed.
test('the shifts of a rented truck are recorded once', async () => {
  const opened = await openStop('DIEM-4', 2)
  const { tenant, user } = opened
  const { tap } = handOf(opened)
  await tap('RA', 'OK', /Chọn ca làm việc/)
  await user.click(await screen.findByRole('option', { name: /Ca đêm/ }))
  await user.type(screen.getByLabelText('Tổng số chuyến'), '3')
  tenant.answer('Distribution_Action', { fault: 'lost', times: 1 })
  // The first "Đồng ý" loses its answer, "OK" closes the error, and the second "Đồng ý" must not
  // post again.
  await tap('Đồng ý', 'OK', 'Đồng ý')
  await screen.findByText(/^Nội dung gửi lần trước đã được lưu/)
  await tap('OK')
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull())
  expect(postedActions(tenant)).toHaveLength(1)
})

/**
 * A row holds the button, the status it starts from, the action it posts and the button that shows
 * that the step is done.
 */
const steps = [
  ['VÀO', stopStatus.planned, 'locationcome', 'RA'],
  ['RA', stopStatus.arrived, 'locationleave', 'Công cụ của chuyến'],
] as const
const openStep = (DITOLocationStatusID: number) =>
  openStop('HONG-GIAO', 2, { stop: { DITOLocationStatusID, IsPODUploaded: true } })

// Two steps with two faults make four tests.
test.each(steps.flatMap(step => (['lost', 'cut'] as const).map(fault => [...step, fault] as const)))(
  'the step "%s" from %i is taken once (%s, then "%s"), though it was %s',
  async (button, status, action, next, fault) => {
    const opened = await openStep(status)
    const { tap } = handOf(opened)
    opened.tenant.answer('Distribution_Action', { fault, times: 1 })
    await tap(button, 'Đồng ý', 'OK')
    // After "lost" the screen moves on without another tap, since the step was taken. After "cut"
    // the driver has to take it again, and both posts are counted.
    if (fault === 'cut') await tap(button, 'Đồng ý')
    await screen.findByRole('button', { name: next })
    expect(postedActions(opened.tenant).map(({ ActionType }) => ActionType)).toEqual(
      fault === 'lost' ? [action] : [action, action],
    )
  },
)

// The status has to be looked up again when the driver agrees, not just when he taps the step: it
// changes while the question is open.
test.each(steps)(
  'the step "%s" from %i is not taken at a stop that the office has just cancelled',
  async (button, status) => {
    const opened = await openStep(status)
    const { tap } = handOf(opened)
    await tap(button)
    await screen.findByRole('button', { name: 'Đồng ý' })
    // Changes the record on the test server directly, so the open screen doesn't know of it.
    recordOf(opened.tenant, 'failures').ListLocation[1].DITOLocationStatusID = stopStatus.cancelled
    await tap('Đồng ý')
    await screen.findByText(/^Trạng thái điểm vừa được thay đổi/)
    // Not even a refused post may go out.
    expect(postedActions(opened.tenant)).toEqual([])
  },
)
