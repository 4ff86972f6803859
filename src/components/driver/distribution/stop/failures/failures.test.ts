/*
 * Plays through the ways in which a driver gives up goods at a stop, in the whole app and against
 * a simulated server. Each test opens the app at a stop of a sample trip, if need be with a
 * changed record, and then taps, chooses and types by the labels that the driver reads. What
 * counts is the actions that the server has been sent, the screen that the driver ends on and the
 * popups that are still open. Later tests make the server refuse, answer late or lose its answer,
 * to see that entries survive and that nothing is sent twice.
 */
import { screen, waitFor, within } from '@testing-library/dom'
import { expect, test } from 'vitest'
import { stopStatus, type DITOLocation, type DITOMaster } from '@/records/distribution'
import { getParams, top } from '@/services/navigation'
import { renewScreen } from '@/services/unsent'
import { tripID } from '../../../../../../server/data/trips'
import type { Fault } from '../../../../../../server/line'
import { answersHeard, driversTrips, postedActions } from '../../../../../../tests/delivery'
import { openApp } from '../../../../../../tests/open-app'

/** The driver's sample trip, and the stop of it that he looks at. */
const drivers = {
  failures: ['HONG-GIAO', 2],
  byRequest: ['HONG-GIAO', 3],
  laststop: ['HONG-CUOI', 2],
  repickup: ['HONG-NHAN', 1],
} as const

/**
 * `change` gets the first of the driver's trips and can alter it for the test.
 */
async function standAt(who: keyof typeof drivers, change?: (trip: DITOMaster) => unknown) {
  const [code, place] = drivers[who]
  // `byRequest` is no user of its own: it is the same driver and trip as `failures`, one stop
  // further on.
  const as = who === 'byRequest' ? 'failures' : who
  // The ID of a stop is made from its trip and its place: trip 7, place 2 gives 702. `here` counts
  // in the same way.
  const { tenant, user } = await openApp('distribution_showStatusLocation', {
    as,
    params: { ID: tripID(code) * 100 + place },
    prepare: tenant => change?.(driversTrips(tenant, as)[0].record),
  })
  return {
    tenant,
    user,
    /** Of several buttons, that of the uppermost popup. */
    tap: async (name: string | RegExp) => user.click((await screen.findAllByRole('button', { name })).at(-1)!),
    // Fails if several options match, so the name has to fit just one.
    choose: async (name: string | RegExp) => user.click(await screen.findByRole('option', { name })),
    // Typing adds to what the field already holds.
    note: async (text: string) => user.type(await screen.findByRole('textbox', { name: /^Ghi chú thêm/ }), text),
    posted: () => postedActions(tenant),
    // Waits for the message and closes it, so that the test can go on with what lies beneath.
    refused: async (text: string) => {
      await screen.findByText(text)
      await user.click(screen.getAllByRole('button', { name: 'OK' }).at(-1)!)
    },
  }
}
type Stand = Awaited<ReturnType<typeof standAt>>

/**
 * Polls, because the change of screen comes only after the server's answer.
 */
const isAt = (state: string) => waitFor(() => expect(top.value?.state).toBe(state))
const onBoard = () => isAt('distribution_status')
const isOver = () => isAt('distribution_accept')
const popups = () => screen.queryAllByRole('dialog')

const here = (who: keyof typeof drivers) => ({
  DITOMasterID: tripID(drivers[who][0]),
  OPSLocationID: tripID(drivers[who][0]) * 100 + drivers[who][1],
})

/**
 * Stops after saving the reason: the question that follows depends on the trip, and is left to the
 * test.
 */
async function cancelDelivery({ tap, choose }: Stand) {
  await tap('HỦY GIAO HÀNG')
  await choose('Cửa hàng đóng cửa')
  await tap('Lưu')
}
/**
 * `agree` is the label of the form's main button, which differs where the dispatcher has to allow
 * the appointment.
 */
async function toOtherTrip({ tap, choose }: Stand, agree = 'Xác nhận hẹn giao') {
  await tap('HẸN GIAO')
  await tap('Hẹn giao sau (khác chuyến)')
  await choose('Khách vắng mặt')
  await tap(agree)
}

test('a cancelled delivery gives its reason, and leads back to the trip', async () => {
  const at = await standAt('failures')
  await at.tap('HỦY GIAO HÀNG')
  await at.tap('Lưu')
  await at.refused('Vui lòng nhập lý do hủy giao hàng trước.')
  await at.choose('Lý do khác')
  // Blanks alone are no note, since the form trims. The next note is added to them, and "  Khách
  // đi vắng " is posted as "Khách đi vắng".
  await at.note('  ')
  await at.tap('Lưu')
  await at.refused('Vui lòng nhập ghi chú thêm.')
  await at.note('Khách đi vắng ')
  await at.tap('Lưu')
  await screen.findByText('Xác nhận HỦY GIAO HÀNG điểm giao này?')
  await at.tap('Đồng ý')
  await onBoard()
  const [action] = at.posted()
  expect(action).toMatchObject({
    ActionType: 'locationcancel',
    ...here('failures'),
    ReasonID: expect.any(Number),
    ReasonNote: 'Khách đi vắng',
  })
  expect(action).not.toHaveProperty('OPSLocationDate')
  // This trip offers no choice of a stock, so the field stays undefined and is not in the post.
  expect(action).not.toHaveProperty('StockReturnID')
})

test('what the office did at the stop meanwhile shows behind the form, and takes nothing typed from the driver', async () => {
  let stop: DITOLocation
  const at = await standAt(
    'failures',
    trip => (stop = trip.ListLocation.find(({ ID }) => ID === here('failures').OPSLocationID)!),
  )
  await at.tap('HỦY GIAO HÀNG')
  await at.choose('Lý do khác')
  await at.note('Khách đi vắng')
  // Changes the server's record while the form is open. The driver's copy from the opening is now
  // out of date, which the save has to notice before it posts.
  stop!.DITOLocationStatusID = stopStatus.left
  await at.tap('Lưu')
  await at.tap('Đồng ý')
  await screen.findByText(/^Trạng thái điểm vừa được thay đổi/)
  await at.tap('OK')
  await screen.findByText('Đã rời điểm')
  // Needs no `expect`: the query itself throws if the note is gone.
  screen.getByDisplayValue('Khách đi vắng')
})

test('where the goods go back to a stock it can be another one, and the last stop asks no more than any', async () => {
  // With this setting `agreedEnd` puts the plain question even at the last stop, because the goods
  // still have to go back to a stock.
  const at = await standAt('laststop', trip => (trip.IsMobileCancelDeliveryChooseStockReturn = true))
  await at.tap('HỦY GIAO HÀNG')
  await at.tap(/^Chọn kho trả về \*/)
  await at.choose(/^Tên điểm: Kho Cát Lái/)
  await screen.findByText('Kho Cát Lái')
  await at.choose('Cửa hàng đóng cửa')
  await at.tap('Lưu')
  await screen.findByText('Xác nhận HỦY GIAO HÀNG điểm giao này?')
  await at.tap('Đồng ý')
  // No other stop is open, so the trip is over, and the driver does not get back to its board.
  await isOver()
  expect(at.posted()).toMatchObject([{ StockReturnID: expect.any(Number) }])
  expect(at.tenant.calls('App_Stock_List')).toMatchObject([
    { masterID: tripID('HONG-CUOI'), locationID: expect.any(Number) },
  ])
})

test.each<[string, (trip: DITOMaster) => unknown, string]>([
  [
    'confirmed by a code',
    ({ ListLocation: [, stop] }) => Object.assign(stop, { OTPRun: 1, ConfirmStatusID: 1 }),
    'Đã xác nhận giao hàng, không thể hủy giao hàng.',
  ],
  [
    'whose goods are still to be fetched',
    ({ ListLocation: [pickUp] }) => Object.assign(pickUp, { DITOLocationStatusID: 222, DateLeave: null }),
    'Vui lòng thao tác vào và ra điểm lấy hàng của điểm giao này.',
  ],
])('a delivery %s is not cancelled', async (_, change, why) => {
  const at = await standAt('failures', change)
  await at.tap('HỦY GIAO HÀNG')
  await at.refused(why)
  // Both checks come before the form for the reason, so once the message is closed nothing is left
  // open.
  expect(popups()).toEqual([])
  expect(at.posted()).toEqual([])
})

test('who has taken money for an order is asked whether he means it', async () => {
  const at = await standAt('failures', trip => {
    // The question needs both the setting of the trip and a payment that has been collected; one
    // alone lets the driver pass.
    trip.IsMobileTruckConfirmCODDeliveryPerOrder = true
    trip.ListLocation[1].ListPaymentDirect = [{ OrderID: 1, StatusOfOrderDirectPaymentID: 2 }]
  })
  await at.tap('HỦY GIAO HÀNG')
  await screen.findByText('Đơn hàng đã xác nhận COD, bạn chắc chắn muốn tiếp tục Hủy giao?')
  await at.tap('Hủy bỏ')
  expect(popups()).toEqual([])
  await at.tap('HẸN GIAO')
  await at.tap('Hẹn giao sau (khác chuyến)')
  await screen.findByText('Đơn hàng đã xác nhận COD, bạn chắc chắn muốn tiếp tục Hẹn giao?')
  await at.tap('Hủy bỏ')
  // Here the choice between the kinds of appointment was open already, and declining leads back to
  // it.
  expect(popups()).toHaveLength(1)
  await at.tap('Hẹn giao sau (khác chuyến)')
  await at.tap('Tiếp tục')
  await screen.findByText('Nhập thông tin hẹn giao sau (khác chuyến)')
})

const yard = { StandID: expect.any(Number), TypeOfStandID: 2 }
const vendors = { IsVendorTrip: true, IsMobileTruckEmptyVendor: true }
/**
 * Not the `once` that guards the posts: it writes the given fields over the trip's record.
 */
const once = (trip: Partial<DITOMaster>) => (record: DITOMaster) => void Object.assign(record, trip)

test.each<[string, Partial<DITOMaster>, (at: Stand) => Promise<void>, string, object]>([
  [
    'a cancelled delivery ends the trip',
    {},
    cancelDelivery,
    'Xác nhận HỦY GIAO HÀNG điểm cuối',
    { ActionType: 'locationcancel' },
  ],
  [
    'of a trip without a yard, too',
    { IsMobileTruckEmpty: false },
    cancelDelivery,
    'Xác nhận HỦY GIAO HÀNG kết thúc chuyến?',
    { ActionType: 'locationcancel' },
  ],
  [
    'of a vendor’s trip a delivery by another one ends it',
    vendors,
    toOtherTrip,
    'Xác nhận điểm cuối',
    { ActionType: 'deliveryAfter_Failed' },
  ],
])('at the last stop %s', async (_, trip, giveUp, question, posted) => {
  // The setting for kilometres puts one more condition on the end of the trip, so that the first
  // attempt fails after the reason has been saved.
  const at = await standAt('laststop', once({ ...trip, IsMobileConstraintKM: true }))
  await giveUp(at)
  await screen.findByText(question)
  // Only the question with "kết thúc" comes without the way to a yard, since that trip has
  // `IsMobileTruckEmpty` off.
  expect(screen.queryAllByRole('button', { name: 'Về bãi' })).toHaveLength(question.includes('kết thúc') ? 0 : 1)
  // The end of the trip has conditions of its own. The entries stay until they are met.
  await at.tap('Hoàn thành chuyến')
  await at.refused('Vui lòng nhập số KM kết thúc trước khi kết thúc chuyến.')
  await at.user.type(await screen.findByRole('textbox', { name: /KM/ }), '900')
  await at.tap('Đồng ý')
  // The kilometres go out as an action of their own. The end of the stop is therefore the second
  // post, at index 1.
  await waitFor(() => expect(at.posted()).toHaveLength(1))
  // The form is still open with its entries, and a second tap on its button is enough.
  await at.tap(giveUp === cancelDelivery ? 'Lưu' : 'Xác nhận hẹn giao')
  await at.tap('Hoàn thành chuyến')
  await isOver()
  expect(at.posted()[1]).toMatchObject({ ...posted, ReasonID: expect.any(Number) })
  // Who finishes the trip at once names no yard.
  expect(at.posted()[1]).not.toHaveProperty('StandID')
})

test('from the last stop the vehicle may go back to a yard, which it is asked for, and the reason goes along', async () => {
  const at = await standAt('laststop')
  await cancelDelivery(at)
  await at.tap('Về bãi')
  // Agrees without having chosen a yard. Declining the question that follows closes the yards as
  // well, so the next "Lưu" is that of the reason.
  await at.tap('Đồng ý')
  await screen.findByText('Vui lòng chọn bãi xe trước.')
  await at.tap('Hủy')
  await at.tap('Lưu')
  await at.tap('Về bãi')
  await at.choose(/^Bãi xe: Bãi xe Bến Lức/)
  await at.tap('Đồng ý')
  // The way to the yard still lies ahead, so the driver returns to the board and the trip is not
  // over.
  await onBoard()
  expect(at.posted()).toMatchObject([{ ActionType: 'locationcancel', ReasonID: expect.any(Number), ...yard }])
})

test('a vendor’s only yard is taken without a question; who declines at the last one gives up all of it', async () => {
  const at = await standAt('laststop', once({ ...vendors, IsMobileTruckEmptyVendorAlwaysReturnToStand: true }))
  await toOtherTrip(at)
  await screen.findByText('Danh sách các bãi xe')
  // Unlike a refusal, declining the yard here closes the form too, and the reason has to be given
  // again.
  await at.tap('Hủy bỏ')
  expect(popups()).toEqual([])
  // A list with a single yard: the driver is not asked, and its ID 505 has to turn up in the post.
  at.tenant.answer('App_Stand_List', () => [{ LocationID: 505, Name: 'Bãi xe An Sương', SortOrder: 1 }])
  await toOtherTrip(at)
  await onBoard()
  expect(at.posted()).toMatchObject([{ ActionType: 'deliveryAfter_Failed', StandID: 505, TypeOfStandID: 2 }])
})

test('the dispatcher is asked for another trip, order by order', async () => {
  const at = await standAt('byRequest')
  await toOtherTrip(at, 'Gửi đề nghị')
  await onBoard()
  // The reason stands twice in the post, for the stop and for each order. An empty note goes along
  // as an empty string, whereas `onNavigateCancelDelivery` leaves it out.
  const reason = { ReasonID: expect.any(Number), ReasonNote: '' }
  expect(at.posted()).toMatchObject([
    {
      ActionType: 'actionRequest',
      ...here('byRequest'),
      CATLocationID: expect.any(Number),
      ...reason,
      ActionRequest: { TypeOfRequestID: 34, ListOrder: [{ ID: expect.any(Number), ...reason }] },
    },
  ])
})

test('while something else is asked, nothing is, and nobody takes it for done', async () => {
  const at = await standAt('byRequest')
  await at.tap('HẸN GIAO')
  await at.tap('Hẹn giao sau (khác chuyến)')
  await at.choose('Khách vắng mặt')
  // It was asked from elsewhere, and the list of requests comes only now.
  at.tenant.answer('Distribution_ActionRequest_List', () => [{ ID: 1, TypeOfRequestID: 33, StatusID: 10 }])
  await renewScreen()
  // The new list of requests must have arrived before the tap, or the form would not yet know of
  // the open one.
  await answersHeard()
  // The open request is of kind 33 and this one would be of kind 34: a stop has only one open
  // request at a time, whatever its kind.
  await at.tap('Gửi đề nghị')
  await at.refused('Điểm này có đề nghị đang chờ xử lý.')
  expect(popups()).not.toEqual([])
  expect(at.posted()).toEqual([])
})

test('a stop may forbid another trip', async () => {
  const at = await standAt('failures', ({ ListLocation: [, stop] }) => (stop.IsDisableActionDeliveryFail = true))
  await at.tap('HẸN GIAO')
  await at.tap('Hẹn giao sau (khác chuyến)')
  await at.refused(
    'Điểm giao này không cho phép hẹn giao sau khác chuyến. Vui lòng liên hệ điều phối để được thực hiện.',
  )
  // The choice between the kinds of appointment stays open, so the driver can take another one.
  expect(popups()).toHaveLength(1)
})

test('orders that are not taken are named, with or without a reason', async () => {
  const at = await standAt('failures', trip => (trip.IsMobileActionConstraintGPSRunning = true))
  await at.tap('GIAO HÀNG KHÔNG THÀNH CÔNG')
  await at.tap('Chọn')
  await at.refused('Vui lòng chọn ít nhất 1 đơn hàng để tiếp tục.')
  await at.choose(/-3$/)
  await at.tap('Chọn')
  // No reason is chosen, only a note is typed. The form accepts that, and the missing position is
  // what stops the post.
  await at.note('Thiếu hóa đơn')
  await at.tap('Lưu')
  await at.refused('Vui lòng bật GPS điện thoại để thao tác chức năng này.')
  expect(at.posted()).toEqual([])
})

test('an order that is refused keeps what was said of it, also for the next try', async () => {
  const at = await standAt('failures')
  const refuseOrder = async () => {
    await at.tap('GIAO HÀNG KHÔNG THÀNH CÔNG')
    await at.choose(/-3$/)
    await at.tap('Chọn')
  }
  await refuseOrder()
  await at.note('Thiếu hóa đơn')
  // The answer arrives normally but carries an error code, which `codeRefuses` makes count as a
  // refusal.
  at.tenant.answer('Distribution_Action', () => ({ ErrorCode: 'Locked' }))
  await at.tap('Lưu')
  await at.tap('OK')
  // Two popups lie on top of each other, the reason and below it the orders, and each has its own
  // "Hủy bỏ".
  for (const _ of ['reason', 'orders']) await at.tap('Hủy bỏ')
  expect(popups()).toEqual([])
  at.tenant.answer('Distribution_Action', () => ({}))
  await refuseOrder()
  // `giveReason` stores the entries before it posts, so they outlive both the refusal and the
  // closed forms.
  expect(await screen.findByDisplayValue('Thiếu hóa đơn')).toBeTruthy()
  await at.tap('Lưu')
  await screen.findByText('Thao tác thành công !!!')
  await onBoard()
  const last = at.posted().at(-1)!
  expect(last).toMatchObject({
    ActionType: 'deliveryFailed',
    ListID: [expect.any(Number)],
    ReasonNote: 'Thiếu hóa đơn',
  })
  // Without a chosen reason the ID is not above 0, and the field is left out.
  expect(last).not.toHaveProperty('ReasonID')
})

test('a pick-up is given up for some delivery points, or for all', async () => {
  const at = await standAt('repickup')
  await at.tap('HỦY NHẬN HÀNG')
  await at.tap('ĐỒNG Ý')
  await at.refused('Vui lòng chọn điểm giao không lấy hàng giao được!')
  await at.choose(/Đại lý Hồng Phúc/)
  await at.tap('ĐỒNG Ý')
  await at.tap('Lưu')
  await at.refused('Vui lòng nhập lý do hủy lấy hàng trước.')
  await at.choose('Lý do khác')
  await at.tap('Lưu')
  await screen.findByText('Xác nhận HỦY GIAO HÀNG cho các điểm giao hàng này?')
  await at.tap('Đồng ý')
  await waitFor(() => expect(popups()).toEqual([]))

  await at.tap('HỦY NHẬN HÀNG')
  // The point that was just given up is gone from the list, which shows that the stop has been
  // reloaded.
  expect(await screen.findAllByRole('option')).toHaveLength(2)
  await at.choose(/Tạp hóa Út Mười/)
  // This button means all goods, whatever is marked: the point chosen just before does not get
  // into `ListID`.
  await at.tap('HỦY GIAO TOÀN BỘ')
  await at.choose('Kho thiếu hàng')
  await at.tap('Lưu')
  await screen.findByText('Xác nhận HỦY NHẬN HÀNG tại điểm nhận hàng này?')
  await at.tap('Đồng ý')
  await isOver()
  expect(at.posted()).toMatchObject([
    { ActionType: 'locationcancelgetbylocationto', ...here('repickup'), ListID: [expect.any(Number)] },
    { ListID: [] },
  ])
})

test('what the server gave up while its answer was lost is not given up again', async () => {
  const at = await standAt('repickup')
  // The server carries the action out, and only its answer gets lost.
  at.tenant.answer('Distribution_Action', { fault: 'lost', times: 1 })
  await at.tap('HỦY NHẬN HÀNG')
  await at.choose(/Đại lý Hồng Phúc/)
  await at.tap('ĐỒNG Ý')
  await at.choose('Kho thiếu hàng')
  await at.tap('Lưu')
  await at.tap('Đồng ý')
  await at.refused('Lỗi: "Mất kết nối Internet !!!"')
  await at.tap('Lưu')
  await at.tap('Đồng ý')
  await waitFor(() => expect(popups()).toEqual([]))
  // The second try finds the chosen goods lines already cancelled, takes that for the missing
  // answer and posts nothing.
  expect(at.posted()).toHaveLength(1)
})

test('before the arrival a pick-up is given up as a whole', async () => {
  const at = await standAt('repickup', ({ ListLocation: [pickUp] }) => (pickUp.DITOLocationStatusID = 222))
  await at.tap('NHẬN HÀNG SAU')
  await at.refused('Cần tới điểm mới thực hiện được thao tác này!!!')
  await at.tap('HỦY NHẬN HÀNG')
  await screen.findByText('Lý do không nhận được hàng')
  // Only the reason is open: the list of delivery points has been skipped.
  expect(popups()).toHaveLength(1)
})

test('goods that are fetched later lead back to the trip, unless the server refuses', async () => {
  const at = await standAt('repickup')
  at.tenant.answer('Distribution_Action', { fault: 'refused', times: 1, text: 'Kho <b>đóng cửa</b>' })
  await at.tap('NHẬN HÀNG SAU')
  await screen.findByText('Bạn có chắc muốn nhận hàng sau?')
  await at.tap('Đồng ý')
  // The selector matches only if the tag in the server's text has become an element.
  await screen.findByText('đóng cửa', { selector: 'b' })
  await at.tap('Đóng')
  // After a refusal the driver is still at the stop and can try again.
  expect(top.value?.state).toBe('distribution_showStatusLocation')
  await at.tap('NHẬN HÀNG SAU')
  await at.tap('Đồng ý')
  await onBoard()
  expect(at.posted()).toMatchObject([
    {},
    { ActionType: 'locationrepickup', ...here('repickup'), OPSLocationDate: expect.any(String) },
  ])
})

test.each<[string, Fault, string, string]>([
  ['refused', { fault: 'refused', text: 'Đã khóa' }, 'Đã khóa', 'Đóng'],
  ['cut off', { fault: 'cut' }, 'Lỗi: "Mất kết nối Internet !!!"', 'OK'],
])('a delivery whose end is %s keeps what was said, and goes out with the next tap', async (_, fault, said, close) => {
  let stop!: DITOLocation
  const at = await standAt('failures', trip => {
    stop = trip.ListLocation[1]
    // The form is opened before the arrival, so the stop's status changes while it is open. An
    // arrival must not count as a change by others that holds the post back.
    stop.DITOLocationStatusID = stopStatus.planned
  })
  await at.tap('HẸN GIAO')
  await at.tap('Hẹn giao sau (khác chuyến)')
  await at.choose('Khách vắng mặt')
  await at.note('Gọi ba lần')
  // The phone notices by itself that he has arrived.
  stop.DITOLocationStatusID = stopStatus.arrived
  at.tenant.answer('Distribution_Action', { ...fault, times: 1 })
  await at.tap('Xác nhận hẹn giao')
  await screen.findByText(said)
  await at.tap(close)
  // Looks only inside the uppermost popup, so that nothing on the screen behind it can satisfy the
  // checks.
  const form = within(popups().at(-1)!)
  expect(form.getByDisplayValue('Gọi ba lần')).toBeTruthy()
  expect(form.getByRole('option', { selected: true }).textContent).toBe('Khách vắng mặt')
  await at.tap('Xác nhận hẹn giao')
  await onBoard()
})

test.each(['failures', 'byRequest'] as const)(
  'what the server took while its answer was lost is not sent again: %s',
  async who => {
    const at = await standAt(who)
    const agree = who === 'failures' ? 'Xác nhận hẹn giao' : 'Gửi đề nghị'
    at.tenant.answer('Distribution_Action', { fault: 'lost', times: 1 })
    await toOtherTrip(at, agree)
    await at.refused('Lỗi: "Mất kết nối Internet !!!"')
    // Waits until the screen behind the form has learnt that the stop is closed. `hidden` is
    // needed because the open popup hides that screen from queries by role.
    await waitFor(() => expect(screen.queryByRole('button', { name: 'HẸN GIAO', hidden: true })).toBeNull())
    await at.tap(agree)
    await onBoard()
    // The second tap finds the stop ended in the intended way, and leads on as if the first answer
    // had come.
    expect(at.posted()).toHaveLength(1)
  },
)

test('the end of a stop is told once, also by who has closed the form meanwhile', async () => {
  const at = await standAt('failures')
  at.tenant.answer('Distribution_Action', { fault: 'late', seconds: 1, times: 1 })
  await toOtherTrip(at)
  // Closes the form while its post is still under way, and then makes the same appointment in a
  // new one. Both tries have to end in a single post.
  await at.tap('Hủy bỏ')
  await at.tap('Hẹn giao sau (khác chuyến)')
  await at.choose('Khách vắng mặt')
  await at.tap('Xác nhận hẹn giao')
  await onBoard()
  expect(at.posted()).toHaveLength(1)
})

test('who has gone elsewhere meanwhile stays there', async () => {
  const at = await standAt('laststop')
  at.tenant.answer('Distribution_Action', { fault: 'late', seconds: 0.5, times: 1 })
  await cancelDelivery(at)
  await at.tap('Hoàn thành chuyến')
  // Closes the reason while the answer is still out; the next tap leaves the stop's screen.
  await at.tap('Hủy bỏ')
  await at.tap('XEM PHÍ TRẠM')
  await waitFor(() => expect(at.tenant.calls('Distribution_Item').length).toBeGreaterThan(1))
  // The ID is still that of the trip, as on the screen he went to. The stop's own screen has the
  // trip's ID times 100 plus 2, so the late answer has not moved him.
  expect(getParams()).toMatchObject({ ID: String(tripID('HONG-CUOI')) })
})
