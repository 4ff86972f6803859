/*
 * Plays the driver who settles money at a stop and compares the actions that he posted with those
 * expected. Most tests go through a rendered page: `standAt` opens the stop and returns taps,
 * choices and the posted actions, and `payment` goes on from there to the form of the first order.
 * The tests that use `sessionOf` start a step directly on a hand-made session and read
 * `leavesByItself` and the calls of `reload` from it. Buttons and messages are found by their
 * Vietnamese wording, so a changed caption breaks tests. The awaited texts between the taps matter
 * too, as they hold a test back until the page has caught up.
 */
import { screen, waitFor } from '@testing-library/dom'
import { expect, test, vi } from 'vitest'
import { shallowReactive } from 'vue'
import { tripID } from '../../../../../../server/data/trips/index'
import type { Fault } from '../../../../../../server/line'
import { answersHeard, driversTrips, postedActions } from '../../../../../../tests/delivery'
import { openApp, type TestTenant } from '../../../../../../tests/open-app'
import { part } from '../../meridox/profile'
import { general } from '../profile'
import type { DITOMaster } from '@/records/distribution'
import type { AtStop, StopProfile } from '../../../trip/stop/stop-session'
import { takeStep } from '../../../trip/stop/take-step'
import { locationConfirmCOD } from './cod'

/** A driver stands at the first delivery of his sample trip. */
async function standAt(code: string, as: string, change?: (trip: DITOMaster) => unknown) {
  // Stops and orders are both numbered from the trip's ID times 100. The 2 is the stop,
  // `ListLocation[1]` in the records, while the orders start at 1, as the expected `OrderID`
  // further down shows.
  const opened = await openApp('distribution_showStatusLocation', {
    as,
    params: { ID: tripID(code) * 100 + 2 },
    // `change` works on the record in the tenant's own data before the page asks for it. A test
    // that keeps a reference to a stop from here can alter it later, behind the back of the open
    // page.
    prepare: tenant => change?.(driversTrips(tenant, as)[0].record),
  })
  const { user, tenant } = opened
  return {
    tenant,
    user,
    /** Of several buttons, the first; in a popup, the last. */
    tap: async (name: string, at = 0) => user.click((await screen.findAllByRole('button', { name })).at(at)!),
    choose: async (name: string) => user.click(await screen.findByRole('radio', { name })),
    posted: () => postedActions(tenant),
  }
}
type Stand = Awaited<ReturnType<typeof standAt>>

const amount = () => screen.findByLabelText<HTMLInputElement>('Số tiền đã thu:')
/**
 * The field comes filled with the amount due, so it is cleared first; typing alone would add the
 * digits to those already there.
 */
async function type(user: Stand['user'], text: string) {
  const field = await amount()
  await user.clear(field)
  await user.type(field, text)
}

/**
 * `tap` takes the first of several buttons, so the form belongs to the first order in the list,
 * which owes 1,250,000 in the TIEN-COD trip.
 */
async function payment(code: string, as: string) {
  const at = await standAt(code, as)
  await at.tap('XÁC NHẬN COD')
  await at.tap('Đã thu tiền')
  return at
}

// Each row holds the end of the test's name, the trip, the login, what the driver does in the open
// form, and the part of the post that must come of it. The form is saved by the shared body, so a
// row stops short of its last `Lưu`.
test.each<[string, string, string, (at: Stand) => Promise<void>, object]>([
  [
    'a part of it, in cash',
    'TIEN-COD',
    'cash',
    ({ user }) => type(user, '1000000'),
    { InputInt1: 760, CODItem: { Price: 1_000_000 } },
  ],
  [
    'a transfer to one of the companies',
    'TIEN-COD',
    'cash',
    async ({ tap, choose }) => {
      await choose('Chuyển khoản')
      // The QR code opens over the form. It has to be closed with the last `Đóng`, the one on top,
      // before a company can be chosen underneath.
      await tap('Mã QR')
      await screen.findByText('0071000123456')
      await tap('Đóng', -1)
      await choose('Minh Phát')
    },
    { InputInt1: 762, CustomerBankingID: 11, CODItem: { Price: 1_250_000 } },
  ],
  [
    'neither more nor less than is owed',
    'TIEN-DULVEC',
    'dulvec',
    async () => expect((await amount()).readOnly).toBe(true),
    { CODItem: { Price: 1_250_000, isDulvec: true } },
  ],
  [
    'nothing, which a tenant wants to know',
    'TIEN-YUT',
    'yut',
    ({ choose }) => choose('Không thu tiền'),
    { InputInt1: 761, CODItem: { Price: 0 } },
  ],
  [
    'a transfer that has to be proved',
    'TIEN-LORBACENT',
    'lorbacent',
    async ({ tap, choose, user, posted }) => {
      await choose('Chuyển khoản')
      // The first attempt to save has no picture and must end in a message with nothing posted.
      // Without the check on `posted()` here, a post sent too early would only show up as a second
      // one at the end.
      await tap('Lưu')
      await screen.findByText('Bạn chưa upload hình chuyển khoản!')
      await tap('OK')
      expect(posted()).toEqual([])
      await tap('Chụp ảnh', -1)
      await user.click(await screen.findByText('Chọn hình ảnh chứng từ'))
      await screen.findByText('Upload chứng từ thành công, đang reload hình..')
    },
    { InputInt1: 762, CODItem: { isLorbacent: true } },
  ],
])('an order is paid by %s', async (_, code, as, fill, expected) => {
  const at = await payment(code, as)
  await fill(at)
  await at.tap('Lưu')
  // The status in the list is awaited before the posts are read, as it appears once the answer has
  // been taken in. `dd` narrows the match to the value in the list, in case the same words stand
  // elsewhere.
  await screen.findByText('Xác nhận đã thu tiền', { selector: 'dd' })
  // `toEqual` on a list of one also proves that nothing else was posted. The row's own fields are
  // matched separately and loosely, so each row names just what is particular to it.
  expect(at.posted()).toEqual([
    expect.objectContaining({ ActionType: 'confirmpaymentcod', OrderID: tripID(code) * 100 + 1 }),
  ])
  expect(at.posted()).toMatchObject([expected])
})

// A 0 is not null, so a fallback with `??` alone would keep it and leave the form without a
// choice. The 760 expected is what the cash row above posts as well.
test('an order whose contract names no way to pay, as a number 0, is paid in the first one', async () => {
  const { tap, posted } = await standAt('TIEN-COD', 'cash', ({ ListLocation: [, stop] }) =>
    stop.ListPaymentDirect!.forEach(payment => (payment.TypeOfContractPaymentID = 0)),
  )
  await tap('XÁC NHẬN COD')
  await tap('Đã thu tiền')
  await tap('Lưu')
  await screen.findByText('Xác nhận đã thu tiền', { selector: 'dd' })
  expect(posted()).toMatchObject([{ InputInt1: 760 }])
})

// Guards against a form that adds its extra way to pay to a list shared with other forms. The
// first form offers `Không thu tiền`; if it had been added to a shared list, the form for all
// orders would offer it too.
test('what one form adds to the ways to pay, the next one does not offer', async () => {
  const { tap } = await payment('TIEN-YUT', 'yut')
  await screen.findByRole('radio', { name: 'Không thu tiền' })
  await tap('Hủy bỏ')
  await tap('Xác nhận tất cả')
  // Waiting for a way that the second form does offer proves that it is drawn. Otherwise the
  // absence checked next could just mean that nothing is there yet.
  await screen.findByRole('radio', { name: 'Chuyển khoản' })
  expect(screen.queryByRole('radio', { name: 'Không thu tiền' })).toBeNull()
  expect((await amount()).value).toBe('7,500,000')
})

// The refused departure leads into the list of orders. One order is answered with a note, the rest
// by confirming all, and the earlier "not collected" does not stand in the way of leaving.
test('an order that was not paid says why; once all are confirmed the stop is left by itself', async () => {
  const { tap, user, posted } = await standAt('TIEN-COD', 'cash')
  await tap('RA')
  await screen.findByText('Vui lòng xác nhận COD trước khi rời điểm.')
  await tap('OK')
  await tap('Chưa thu tiền')
  await user.type(await screen.findByLabelText('Ghi chú chưa thu:'), 'Khách hẹn mai')
  await tap('Lưu')
  await waitFor(() => expect(screen.queryByText('Xác nhận COD')).toBeNull())
  await answersHeard()
  // The list closed after the single answer, so it is opened again; the note found in it shows
  // that the answer was kept.
  await tap('XÁC NHẬN COD')
  await screen.findByText('Khách hẹn mai')
  await tap('Xác nhận tất cả')
  await tap('Lưu')
  await screen.findByText('Đã giao')
  // `RA` was tapped once, at the start, and was held up then. The `locationleave` at the end
  // therefore comes from the confirmation of all. Matching a list also checks its length and
  // order.
  expect(posted()).toMatchObject([
    { ActionType: 'confirmpaymentcod', CODItem: { StatusID: 1, Price: 0, Note: 'Khách hẹn mai' } },
    { ActionType: 'confirmpaymentcodall', InputInt1: 760 },
    { ActionType: 'locationleave' },
  ])
})

// An empty `ListPaymentDirect` must not count as something unconfirmed. The usual question about
// leaving, instead of the one about COD, proves that the check before the departure let it pass.
test('where no money is owed, there is nothing to confirm for all, nor before the departure', async () => {
  const { tap } = await standAt('TIEN-COD', 'cash', trip =>
    trip.ListLocation.forEach(stop => (stop.ListPaymentDirect = [])),
  )
  await tap('XÁC NHẬN COD')
  await screen.findByText('Không có dữ liệu')
  expect(screen.queryByRole('button', { name: 'Xác nhận tất cả' })).toBeNull()
  await tap('Đóng', -1)
  await tap('RA')
  await screen.findByText('Xác nhận rời điểm?')
})

test('money confirmed in the evening leaves no stop a second time', async () => {
  const ID = tripID('TIEN-COD')
  const { tenant, user } = await openApp('distribution_ran_detail', {
    as: 'cash',
    params: { ID: ID * 100 + 2, masterId: ID },
    prepare(tenant) {
      const [trip] = driversTrips(tenant, 'cash')
      trip.record.StatusOfDITOMasterID = 99
      // The stops are already finished when the page opens. `leaveByItself` sets `leavesByItself`
      // only if `isOpen` holds for the stop, so confirming the money must not start a departure
      // here.
      for (const stop of trip.record.ListLocation) stop.DITOLocationStatusID = 226
    },
  })
  for (const name of ['XÁC NHẬN COD', 'Xác nhận tất cả', 'Lưu'])
    await user.click(await screen.findByRole('button', { name }))
  await waitFor(() => expect(screen.queryByText('Xác nhận COD')).toBeNull())
  await answersHeard()
  await user.click(screen.getByRole('button', { name: 'XÁC NHẬN COD' }))
  expect(await screen.findAllByText('Xác nhận đã thu tiền')).toHaveLength(3)
  // A single entry is the point: a second departure would add a `locationleave` and make the list
  // too long to match.
  expect(postedActions(tenant)).toMatchObject([{ ActionType: 'confirmpaymentcodall' }])
})

// Here the page lets the departure go ahead after the usual question, and it is the server's
// refusal that leads to the list of orders.
test('a trip that is confirmed order by order is sent back by the server, and lists what is open', async () => {
  const { tap } = await standAt('TIEN-DON', 'eachorder')
  await tap('RA')
  await tap('Đồng ý')
  await tap('OK')
  await tap('Đã thu tiền')
  await tap('Lưu')
  await screen.findByText('Xác nhận đã thu tiền', { selector: 'dd' })
  expect(screen.queryByText('Chưa thu tiền')).toBeNull()
  await tap('Đóng', -1)
  await answersHeard()
  await tap('XÁC NHẬN COD')
  // The sum above the list covers what is still to be collected, so the order confirmed a moment
  // ago is no longer in it and two remain open.
  await screen.findByText('6,250,000 VND')
  expect(screen.getAllByText('Chưa xác nhận')).toHaveLength(2)
})

test.each([
  ['goes on', false, 'Đã giao'],
  ['asks for the photo that is missing', true, 'Chụp hình chứng từ'],
])('one tenant’s departure %s when the last order is confirmed', async (_, IsMobilePODLocationLeave, seen) => {
  const { tap, posted } = await standAt('TIEN-GWENDORA', 'gwendora', trip => {
    trip.IsMobilePODLocationLeave = IsMobilePODLocationLeave
    // Cutting the list to one order makes the next confirmation the last.
    // `checkStatusOfOrderCODDelivery` then finds nothing open and either asks for the photos that
    // are owed or closes the popups and goes on.
    trip.ListLocation[1].ListPaymentDirect!.length = 1
  })
  await tap('XÁC NHẬN COD')
  await tap('Đã thu tiền')
  await tap('Lưu')
  await screen.findByText(seen)
  // The departure must be posted in the first case and held back in the second, where the photo
  // comes first; nobody taps `RA` in either.
  expect(posted().some(({ ActionType }) => ActionType === 'locationleave')).toBe(!IsMobilePODLocationLeave)
})

// Freight has its own question, its own actions and a reason in `ReasonNote`. The test chooses no
// way to pay, yet 760 is expected in the post for the collected order.
test('freight is settled before the departure, by what the goods say about it', async () => {
  const { tap, user, posted } = await standAt(
    'TIEN-CUOC',
    'freight',
    trip => (trip.IsMobileTruckConfirmCODDeliveryAllowChangePaymentMethod = false),
  )
  await tap('RA')
  await screen.findByText('Vui lòng xác nhận thu tiền trước khi rời điểm.')
  await tap('OK')
  await tap('Đã thu tiền')
  await tap('Lưu')
  await screen.findByText('Xác nhận đã thu tiền', { selector: 'dd' })
  await answersHeard()
  await tap('Chưa thu tiền')
  await user.type(await screen.findByRole('textbox', { name: 'Nhập lý do chưa thu tiền' }), 'Công ty trả sau')
  await tap('Lưu')
  await screen.findByText('Công ty trả sau')
  expect(posted()).toMatchObject([
    { ActionType: 'confirmpaymentorder', InputInt1: 760, CODItem: { Price: 1_250_000, StatusID: 2 } },
    { ActionType: 'confirmnopaymentorder', ReasonNote: 'Công ty trả sau', CODItem: { Price: 0, StatusID: 1 } },
  ])
  // `toMatchObject` ignores surplus fields, so the absence of a position has to be checked on its
  // own.
  expect(posted()[0]).not.toHaveProperty('Lat')
})

test.each<[string, Fault, string]>([
  ['refused', { fault: 'refused', text: 'Sai <b>số tiền</b>' }, 'số tiền'],
  ['cut off', { fault: 'cut' }, 'Lỗi: "Mất kết nối Internet !!!"'],
])('a payment that is %s leaves everything as it was', async (_, fault, said) => {
  const { tap, user, tenant } = await payment('TIEN-COD', 'cash')
  await type(user, '999')
  // With `times: 1` just the next answer is spoiled. The second `Lưu` then goes through with the
  // same 999 that the driver typed, which shows that the form survived the failure.
  tenant.answer('Distribution_Action', { ...fault, times: 1 })
  await tap('Lưu')
  await screen.findByText(said)
  await tap('OK')
  expect((await amount()).value).toBe('999')
  expect(screen.getAllByText('Chưa xác nhận')).toHaveLength(3)
  await tap('Lưu')
  await screen.findByText('999 VND')
})

// An empty field and a 0 must be kept apart: the first is stopped before anything is posted, the
// second goes out as `Price: 0`. A plain test for a falsy amount would refuse both.
test('an emptied amount is asked for where something is due, and nothing is a figure too', async () => {
  const { tap, user, posted } = await payment('TIEN-COD', 'cash')
  await user.clear(await amount())
  await tap('Lưu')
  await screen.findByText('Vui lòng nhập số tiền đã thu.')
  await tap('OK')
  expect(posted()).toEqual([])
  await type(user, '0')
  await tap('Lưu')
  await waitFor(() => expect(posted()).toMatchObject([{ CODItem: { Price: 0 } }]))
})

test('who takes all for collected after a lost answer, and then one of them, has booked it once', async () => {
  const { tap, user, tenant, posted } = await standAt('TIEN-COD', 'cash')
  await tap('XÁC NHẬN COD')
  // A lost answer differs from a cut line: the server has booked the money, but the driver sees an
  // error. Sending it again blindly would book it twice.
  tenant.answer('Distribution_Action', { fault: 'lost', times: 1 })
  // After the post the trip could not be loaded again: the page shows the old state for a while.
  tenant.answer('Distribution_Item', { fault: 'cut', every: 2, times: 1 })
  for (const name of ['Xác nhận tất cả', 'Lưu', 'OK']) await tap(name)
  await tap('Hủy bỏ')
  await screen.findByText('Nội dung gửi lần trước đã được lưu. Vui lòng kiểm tra lại.')
  await tap('OK')
  // The page still shows the old state, so the order can be tapped although it is booked.
  // `allSaidOnce` lists the cash of each order under `covers`, which ties this single answer to
  // the earlier one for all.
  await user.click(screen.getAllByRole('button', { name: 'Đã thu tiền' })[0])
  await tap('Lưu')
  await screen.findByText(/^Các đơn hàng cần thu tiền vừa được thay đổi/)
  await tap('OK')
  await waitFor(() => expect(screen.getAllByText('Xác nhận đã thu tiền', { selector: 'dd' })).toHaveLength(3))
  expect(posted()).toHaveLength(1)
})

test('who takes all for collected learns first that the office has taken an order off the trip', async () => {
  let stop!: DITOMaster['ListLocation'][number]
  const { tap, posted } = await standAt('TIEN-COD', 'cash', trip => void (stop = trip.ListLocation[1]))
  await tap('XÁC NHẬN COD')
  await tap('Xác nhận tất cả')
  expect((await amount()).value).toBe('7,500,000')
  // Takes the first order off in the server's data while the form still shows the old sum. The
  // first `Lưu` must send nothing, and the form then goes from 7,500,000 to 6,250,000, less the
  // 1,250,000 of that order.
  stop.ListPaymentDirect = stop.ListPaymentDirect!.slice(1)
  await tap('Lưu')
  await screen.findByText(/vừa được thay đổi/)
  expect(posted()).toEqual([])
  await tap('OK')
  expect((await amount()).value).toBe('6,250,000')
  await tap('Lưu')
  await waitFor(() => expect(posted()[0]).toMatchObject({ ActionType: 'confirmpaymentcodall' }))
})

test('nothing is said of the money of an order that the office has taken off the trip', async () => {
  let stop!: DITOMaster['ListLocation'][number]
  const { tap, posted } = await standAt('TIEN-COD', 'cash', trip => void (stop = trip.ListLocation[1]))
  await tap('XÁC NHẬN COD')
  await tap('Chưa thu tiền')
  stop.ListPaymentDirect = []
  // Saving is tried twice, as the first message must not clear the way for a second tap to post an
  // answer about an order that is gone.
  for (let taps = 0; taps < 2; taps++) {
    await tap('Lưu')
    await screen.findByText(/vừa được thay đổi/)
    await tap('OK')
  }
  expect(posted()).toEqual([])
})

test('a payment goes out once, however often it is tapped, and whether the form is still open or not', async () => {
  const { tap, user, tenant, posted } = await payment('TIEN-COD', 'cash')
  // The delay of 1.5 seconds leaves time for the second click and for closing the form while the
  // action is under way.
  tenant.answer('Distribution_Action', { fault: 'late', seconds: 1.5, times: 1 })
  await user.dblClick(await screen.findByRole('button', { name: 'Lưu' }))
  await tap('Hủy bỏ')
  await screen.findByText('Đang xử lý...')
  // Of the three orders, the one being sent does not offer its button. `whileSending` keeps its ID
  // outside the form, so closing the form does not free it.
  expect(screen.getAllByRole('button', { name: 'Đã thu tiền' })).toHaveLength(2)
  await waitFor(() => expect(screen.getAllByText('1,250,000 VND')).toHaveLength(2))
  expect(posted()).toHaveLength(1)
})

/** At the first delivery of a sample trip, on a page of another kind. */
function sessionOf(tenant: TestTenant, site: string, driver: string, profile: StopProfile, Is7pk = site === '7pk') {
  const [{ record: trip }] = driversTrips(
    tenant.tenants.find(({ id }) => id === site)!,
    driver,
  )
  // Loads nothing; it lets the tests count how often a step asked for the trip again.
  const reload = vi.fn(async () => {})
  // Just the top level is reactive. A change deep inside the stop would go unnoticed, which is why
  // `notePayment` puts a new object in `session.stop`.
  const session = shallowReactive({
    ...profile.unknown(),
    trip,
    ...profile.at(trip, trip.ListLocation[1].ID),
    tenant: { Is7pk },
    settings: {},
    profile,
    reload,
    isInSight: () => true,
  } as unknown as AtStop)
  return { trip, session, reload }
}

test('one tenant’s drivers tick what they have delivered, and answer questions', async () => {
  const { tenant, user } = await openApp('KPI', { as: '7pk' })
  const { trip, session, reload } = sessionOf(tenant, '7pk', '7pk', general)
  const tap = async (name: string) => user.click((await screen.findAllByRole('button', { name })).at(-1)!)

  // Not awaited, since the step goes on while the popups are answered below; waiting for it here
  // would keep the taps from ever happening.
  void locationConfirmCOD(session)
  await tap('Xác nhận đã giao hàng')
  await screen.findByText('Vui lòng chọn ít nhất 1 đơn hàng.')
  await tap('OK')
  await tap('Tất cả')
  // `Tất cả` ticks all three orders and this click takes the first in the list out again. That is
  // order 3, as the posts show: 2 and 1 go first, with 2/3 and 3,750,000 on the summary, and 3
  // follows.
  await user.click(screen.getAllByRole('checkbox')[0])
  await user.click(screen.getAllByRole('radio', { name: 'Không' })[1])
  await tap('Xác nhận đã giao hàng')
  await screen.findByText('3,750,000 VNĐ')
  await screen.findByText('2/3')
  await tap('Xác nhận')
  await waitFor(() => expect(reload).toHaveBeenCalledOnce())
  expect(session.leavesByItself).toBeUndefined()

  void locationConfirmCOD(session)
  await tap('Tất cả')
  expect(screen.getAllByRole('checkbox')).toHaveLength(1)
  await tap('Xác nhận đã giao hàng')
  await tap('Xác nhận')
  await waitFor(() => expect(reload).toHaveBeenCalledTimes(2))
  // After the first round one order was still outstanding and `leavesByItself` stayed undefined;
  // with the last one delivered it names the stop.
  expect(session.leavesByItself).toBe(session.stop.ID)
  const orders = (...numbers: number[]) => numbers.map(number => trip.ID * 100 + number)
  expect(postedActions(tenant)).toMatchObject([
    { ListID: orders(2, 1), ListTripSurvey: [{}, { IsChoose: 'false' }] },
    { ListID: orders(3) },
  ])
})

test('one tenant’s drivers say of each order whether its freight was paid, and go', async () => {
  const ID = tripID('CUOC-MERIDOX')
  const { tenant, user } = await openApp('distribution_meridox_showStatusLocation', {
    as: 'plainfreight',
    params: { ID: ID * 100 + 2 },
  })
  const tap = async (...names: string[]) => {
    for (const name of names) await user.click((await screen.findAllByRole('button', { name }))[0])
  }
  await tap('RỜI ĐIỂM')
  await screen.findByText('Vui lòng xác nhận thu tiền trước khi rời điểm.')
  await tap('OK', 'Đã thu tiền')
  await screen.findByText('Bạn xác nhận đã thu tiền đơn hàng này?')
  await tap('Đồng ý')
  await screen.findByText('Đã thu')
  expect(screen.getAllByText('Chưa có xác nhận')).toHaveLength(2)
  await tap('Chưa thu tiền')
  await user.type(await screen.findByRole('textbox', { name: 'Nhập lý do chưa thu tiền' }), 'Công ty trả sau')
  tenant.answer('Distribution_Action', { fault: 'refused', text: 'Đơn đang khóa', times: 1 })
  // The first `Lưu` is refused, `OK` closes the message, and the second sends the same reason
  // again without retyping. Both attempts count as posted, hence `notPaid` twice in the expected
  // list.
  await tap('Lưu', 'OK', 'Lưu')
  await screen.findByText('Chưa thu')
  await tap('Đóng', 'RỜI ĐIỂM', 'OK', 'Đã thu tiền', 'Đồng ý')
  await waitFor(() => expect(screen.getAllByText('Đã thu')).toHaveLength(2))
  await tap('Đóng', 'RỜI ĐIỂM')
  await screen.findByText('Xác nhận đã giao hàng?')

  const post = { DITOMasterID: ID, Version: expect.any(String), VersionString: expect.any(String) }
  const [first, second, third] = [1, 2, 3].map(order => ({ ...post, OrderID: ID * 100 + order }))
  const notPaid = { ...second, ActionType: 'confirmnopaymentorder', ReasonNote: 'Công ty trả sau' }
  // The exact comparison also proves that no price and no `CODItem` go along: on this page the
  // freight of an order is just paid or not paid.
  expect(postedActions(tenant)).toEqual([
    { ...first, ActionType: 'confirmpaymentorder' },
    notPaid,
    notPaid,
    { ...third, ActionType: 'confirmpaymentorder' },
  ])
})

test('their cash on delivery is an amount and a note, in a list that stays', async () => {
  const { tenant, user } = await openApp('KPI', { as: 'eachorder' })
  const { trip, session, reload } = sessionOf(tenant, 'taydo', 'eachorder', part)
  const tap = async (...names: string[]) => {
    for (const name of names) await user.click((await screen.findAllByRole('button', { name })).at(-1)!)
  }
  // The step is started directly, and the unconfirmed cash must stop it and bring up the list,
  // just as a tap on the page would.
  void takeStep(session, 'locationleave')
  await screen.findByText('Vui lòng xác nhận COD trước khi rời điểm.')
  await tap('OK', 'Chưa thu tiền', 'Lưu')
  await screen.findByText('Xác nhận chưa thu tiền', { selector: 'dd' })
  await tap('Đã thu tiền')
  await screen.findByLabelText('Ghi chú thu:')
  expect(screen.queryByText('Phương thức thanh toán:')).toBeNull()
  await tap('Lưu')
  await screen.findByText('Xác nhận đã thu tiền', { selector: 'dd' })
  expect(session.leavesByItself).toBeUndefined()
  await tap('Xác nhận tất cả')
  await screen.findByText('Bạn có chắc đã thu tiền tất cả?')
  await tap('Đồng ý')
  await waitFor(() => expect(screen.queryByText('Xác nhận COD')).toBeNull())
  // Three confirmations, one for each answer and one for all, mean three reloads; the stop is left
  // by itself after the last.
  expect([session.leavesByItself, reload.mock.calls.length]).toEqual([session.stop.ID, 3])
  const [notPaid, paid, all] = postedActions(tenant)
  expect([notPaid.CODItem, paid.CODItem]).toEqual([
    { Note: '', Price: 0, StatusID: 1 },
    { Note: '', Price: 2_500_000, StatusID: 2 },
  ])
  // Comparing the keys fixes the whole shape of the post, order included. The confirmation of all
  // carries no sum and no `CODItem`.
  expect(Object.keys(all)).toEqual([
    'ActionType',
    'DITOMasterID',
    'OPSLocationID',
    'CATLocationID',
    'Lat',
    'Lng',
    'Version',
    'VersionString',
  ])
  // Makes sure that the trip really has the setting for single orders, although the button for all
  // was offered and used above.
  expect(trip.IsMobileTruckConfirmCODDeliveryPerOrder).toBe(true)
})

test('what they tick as delivered leaves the list, which stays for the rest', async () => {
  const { tenant, user } = await openApp('KPI', { as: '7pk' })
  const { session } = sessionOf(tenant, '7pk', '7pk', part)
  const tap = async (name: string) => user.click((await screen.findAllByRole('button', { name })).at(-1)!)
  void takeStep(session, 'locationleave')
  // `left` is the number of orders that should remain after each round: one of three is ticked
  // first, then all of the rest. The list must stay open at 2 and close at 0.
  for (const left of [2, 0]) {
    if (left) await user.click((await screen.findAllByRole('checkbox'))[0])
    else await tap('Tất cả')
    await tap('Xác nhận đã giao hàng')
    await tap('Xác nhận')
    await waitFor(() => expect(screen.queryAllByRole('checkbox')).toHaveLength(left))
    expect(!!screen.queryByText('Xác nhận COD')).toBe(!!left)
  }
  expect(session.leavesByItself).toBe(session.stop.ID)
})
