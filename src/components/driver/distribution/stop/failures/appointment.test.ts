/*
 * Plays out how orders that cannot be handed over are put off, either to a later hour of the same
 * trip or to another day by way of the stock. A shared opener sets the clock, lets a test alter
 * the trip, opens the stop and picks the way; the test then fills in the form, reads the refusals
 * and compares what is posted. The clock and the trip have to be set before the app opens, because
 * the form takes its first hours and its orders from them. The tests at the end call the rules
 * directly, without a screen.
 */
import { screen, waitFor, within } from '@testing-library/dom'
import { expect, test, vi } from 'vitest'
import type { DITOLocation, DITOMaster } from '@/records/distribution'
import type { DITOGroupProduct } from '@/records/goods-lines'
import { getParams, goBack, top } from '@/services/navigation'
import { tapTimer } from '@/services/tap-timer'
import { tripID } from '../../../../../../server/data/trips'
import { chooseTime } from '../../../../../../tests/choose-time'
import { driversTrips, postedActions } from '../../../../../../tests/delivery'
import { openApp } from '../../../../../../tests/open-app'
import type { AtStop } from '../../../trip/stop/stop-session'
import { limitReached, onSameTrip } from './redeliver'

const sameDay = 'Hẹn giao trong ngày (cùng chuyến)'
const throughStock = 'Hẹn giao khác ngày, trả về kho'

interface Given {
  as?: string
  code?: string
  /** Of the trip; at the first delivery there are three orders. */
  place?: number
  /** When the driver does it. */
  now?: string
  /**
   * Runs on the tenant's own record before the app opens. A test may also keep the record and
   * alter it later, under the open form.
   */
  change?: (trip: DITOMaster) => unknown
}

async function open(
  way: string,
  { as = 'failures', code = 'HONG-GIAO', place = 2, now = '14:30:20', change }: Given = {},
) {
  // The timer is shared by the whole module, so a tap left over from the test before could hold up
  // the first one here.
  tapTimer.isTapped = false
  // Without a zone the text is read as local time, like the hours that the driver enters and those
  // that at() builds.
  vi.setSystemTime(new Date(`2026-05-04T${now}`))
  // Stop IDs in the sample data follow from the trip: place 2 of a trip with ID 7 would be stop
  // 702.
  const { tenant, user } = await openApp('distribution_showStatusLocation', {
    as,
    params: { ID: tripID(code) * 100 + place },
    // The change goes to the driver's first trip, whatever code says, so that trip has to be the
    // one that is opened.
    prepare: tenant => change?.(driversTrips(tenant, as)[0].record),
  })
  const tap = async (name: string | RegExp) => user.click((await screen.findAllByRole('button', { name })).at(-1)!)
  await tap('HẸN GIAO')
  await tap(way)
  return {
    tenant,
    tap,
    tick: async (name: RegExp) => user.click(await screen.findByRole('option', { name })),
    async reason(name: string) {
      await tap(/^Chọn lý do hẹn giao/)
      await user.click(await screen.findByRole('option', { name }))
    },
    async hours(from: string, to: string) {
      await chooseTime(user, 'Từ', from)
      await chooseTime(user, 'đến', to)
    },
    // The message is closed and the form keeps its contents, so a test can mend one field at a
    // time and submit again.
    async refused(text: string) {
      await tap('Xác nhận hẹn giao')
      await screen.findByText(text)
      await tap('OK')
    },
    note: async (text: string) => user.type(await screen.findByRole('textbox', { name: /^Ghi chú thêm/ }), text),
    posted: () => postedActions(tenant),
  }
}

/**
 * Needs exactly one listbox on the screen; getByRole throws if there are more.
 */
const orders = () => within(screen.getByRole('listbox')).getAllByRole('option')
const isAt = (state: string) => waitFor(() => expect(top.value?.state).toBe(state))
/**
 * Takes day and time, so '04T14:30' stands for 14:30 local time on 4 May 2026, in the ISO form
 * that is posted.
 */
const at = (time: string) => new Date(`2026-05-${time}`).toISOString()

test('one of three orders is delivered later on the same trip, and the driver goes on where the server says', async () => {
  const form = await open(sameDay)
  await form.refused('Vui lòng chọn ít nhất 1 đơn hàng.')
  await form.tick(/-2/)
  await form.refused('Vui lòng chọn lý do hẹn giao trước.')
  await form.reason('Lý do khác')
  await form.refused('Vui lòng nhập ghi chú thêm.')
  await form.note('Hết chỗ để hàng')
  await form.refused('Đơn hàng bạn chọn đã quá số lần hẹn giao, vui lòng thao tác Hủy giao hàng.')
  // A second tap on the same order takes it out again. It had been put off too often, so the first
  // one is chosen in its place.
  await form.tick(/-2/)
  await form.tick(/-1/)
  // One minute before the clock, which stands at 14:30:20, and therefore refused.
  await form.hours('14:29', '16:00')
  await form.refused('Vui lòng chọn khoảng thời gian hẹn giao sau thời điểm hiện tại.')
  // Start and end at the same minute leave no span of time, which is refused as well.
  await form.hours('16:00', '16:00')
  await form.refused('Vui lòng chọn khoảng thời gian hẹn giao hợp lệ.')
  // Accepted although 20 seconds of that minute have passed: seconds do not count against the
  // driver.
  await form.hours('14:30', '16:00')
  await form.tap('Xác nhận hẹn giao')
  await screen.findByText('Bạn có chắc muốn hẹn giao 1/3 đơn hàng tại điểm giao này?')
  await screen.findByText('04/05/2026 14:30 - 16:00')
  // Kept because the page moves on to another stop after the action, while the action itself must
  // name this one.
  const before = getParams().ID
  await form.tap('Xác nhận')
  await waitFor(() => expect(getParams().ID).not.toBe(before))
  await screen.findByText('Đã đến điểm')
  const [action] = form.posted()
  expect(action).toMatchObject({
    ActionType: 'deliveryAfter_Redelivery2',
    OPSLocationID: Number(before),
    ListID: [expect.any(Number)],
    ReasonNote: 'Hết chỗ để hàng',
    DateFrom: at('04T14:30'),
    DateTo: at('04T16:00'),
  })
  expect(action).not.toHaveProperty('OPSLocationDate')
})

test('an order that the office cancels under the open form is not put off, however often the driver taps', async () => {
  let trip!: DITOMaster
  // Keeps hold of the tenant's record, so that the test can play the office while the form is
  // open.
  const form = await open(sameDay, { change: record => (trip = record) })
  await form.tick(/-1/)
  await form.tick(/-3/)
  await form.reason('Khách hẹn ngày khác')
  const [cancelled, , last] = trip.ListGroupProduct
  // Changed on the server's side alone. The page still shows the order as open and finds out when
  // the driver confirms.
  cancelled.IsCancelDelivery = true
  await form.tap('Xác nhận hẹn giao')
  for (let taps = 0; taps < 2; taps++) {
    await form.tap('Xác nhận')
    await screen.findByText(/^Hàng hóa vừa được thay đổi.* · Đã hủy$/s)
    await form.tap('OK')
    // Lets the next tap count at once, so that it is the check of the goods that stops it and not
    // the timer.
    tapTimer.isTapped = false
  }
  expect(form.posted()).toEqual([])
  // Back in the form, the cancelled order is gone from the list and two remain.
  await form.tap('Hủy')
  await waitFor(() => expect(orders()).toHaveLength(2))
  await form.tap('Xác nhận hẹn giao')
  await form.tap('Xác nhận')
  // The tick on the third order has survived: it is posted without being chosen again.
  await waitFor(() => expect(form.posted()).toMatchObject([{ ListID: [last.OrderID] }]))
})

test('a lost answer leads to the stop of the orders that still wait, too', async () => {
  const form = await open(sameDay)
  await form.tick(/-1/)
  await form.reason('Khách hẹn ngày khác')
  const before = getParams().ID
  form.tenant.answer('Distribution_Action', { fault: 'lost', times: 1 })
  await form.tap('Xác nhận hẹn giao')
  await form.tap('Xác nhận')
  await form.tap('OK')
  // At once: a tap that failed holds up no other.
  await form.tap('Xác nhận')
  await waitFor(() => expect(getParams().ID).not.toBe(before))
  await screen.findByText('Đã đến điểm')
  // Two taps, one action: the second tap led on to the next stop without posting the orders again.
  expect(form.posted()).toHaveLength(1)
})

test('goods that go back to the stock come again within the days that the office gives', async () => {
  const form = await open(throughStock, { now: '09:00', change: trip => (trip.NumDayRedeliveryToStock = 0) })
  await screen.findByText(/Bạn cần mang trả hàng về kho trước 23h59 ngày hôm nay/)
  await form.tap('Tất cả')
  // The last one may not go back again.
  expect(orders().map(box => box.getAttribute('aria-selected'))).toEqual(['true', 'true', 'false'])
  await form.reason('Khách hẹn ngày khác')
  await form.refused('Đơn hàng bạn chọn đã hẹn giao quá 1 ngày.')
  // Now is 09:00 on 4 May. With 0 days given, one day still applies, so an end at 09:00 on 5 May
  // is just within it, while the hours that the form started with were refused.
  await form.hours('08:00', '09:00')
  await form.tap('Xác nhận hẹn giao')
  await form.tap('Xác nhận')
  await waitFor(() =>
    expect(form.posted()).toMatchObject([
      {
        ActionType: 'deliveryAfter_ReturnOrder2',
        ListID: [1, 2].map(() => expect.any(Number)),
        DateTo: at('05T09:00'),
      },
    ]),
  )
  // The note goes along with the reason that demands one. Here it was left out, and so is the
  // field.
  expect(form.posted()[0]).not.toHaveProperty('ReasonNote')
})

// The hours are those that the form starts with at 14:30, as the test enters none: one hour from
// now on the same trip, or 10:00 to 11:00 the next day by way of the stock.
test.each([
  [sameDay, 35, '04T14:30', '04T15:30'],
  [throughStock, 33, '05T10:00', '05T11:00'],
])('"%s" may need the dispatcher', async (way, kind, from, to) => {
  const form = await open(way, { place: 3 })
  await form.tap('Tất cả')
  await form.reason('Khách hẹn ngày khác')
  await form.tap('Xác nhận hẹn giao')
  await form.tap('Gửi đề nghị')
  await isAt('distribution_status')
  const [DateFrom, DateTo] = [at(from), at(to)]
  const ReasonID = expect.any(Number)
  // Reason and hours are sent twice, once for the action and once for the order inside the
  // request.
  expect(form.posted()).toMatchObject([
    {
      ActionType: 'actionRequest',
      CATLocationID: expect.any(Number),
      ListID: [expect.any(Number)],
      ReasonID,
      DateFrom,
      DateTo,
      ActionRequest: {
        TypeOfRequestID: kind,
        ETAFrom: DateFrom,
        ETATo: DateTo,
        ListOrder: [{ ID: expect.any(Number), ReasonID, ETAFrom: DateFrom, ETATo: DateTo }],
      },
    },
  ])
})

test('with the last stop the trip ends there or in a yard, also where there is but one', async () => {
  const form = await open(throughStock, { as: 'laststop', code: 'HONG-CUOI' })
  await form.tap('Tất cả')
  await form.reason('Khách hẹn ngày khác')
  await form.tap('Xác nhận hẹn giao')
  await screen.findByText('Xác nhận HẸN GIAO KHÁC NGÀY, TRẢ VỀ KHO tại điểm cuối')
  await form.tap('Về bãi')
  // No yard has been chosen yet, so agreeing at once is refused. After that the driver turns back
  // and ends the trip at the stop instead.
  await form.tap('Đồng ý')
  await screen.findByText('Vui lòng chọn ít nhất một bãi xe')
  await form.tap('Hủy')
  await form.tap('Xác nhận hẹn giao')
  await form.tap('Hoàn thành chuyến')
  await isAt('distribution_accept')
  expect(form.posted()).toMatchObject([{ ActionType: 'deliveryAfter_ReturnOrder2', DateFrom: at('05T10:00') }])
})

test('a look at papers on another screen loses nothing that was filled in', async () => {
  const form = await open(sameDay, {
    // These settings make the papers go by order and type, which is what takes the driver from the
    // form to another screen.
    change(trip) {
      Object.assign(trip, { IsMobilePODByOrder: true, IsMobilePODByOrderWithTypeOfPOD: true })
      trip.ListLocation[1].HasDeliveryPODConfig = true
    },
  })
  await form.tick(/-1/)
  await form.note('Gọi trước')
  await form.tap('Chứng từ')
  await form.tick(/-1$/)
  await isAt('pod_image_with_type')
  // The form is not open on return. The same two taps bring it back with its note and its chosen
  // order.
  goBack()
  await form.tap('HẸN GIAO')
  await form.tap(sameDay)
  expect(await screen.findByDisplayValue('Gọi trước')).toBeTruthy()
  expect(orders().find(order => order.getAttribute('aria-selected') === 'true')?.textContent).toMatch(/-1/)
  // Cancelling, unlike leaving for another screen, throws the entries away, so the form comes up
  // empty next time.
  await form.tap('Hủy bỏ')
  await form.tap(sameDay)
  expect(screen.queryByDisplayValue('Gọi trước')).toBeNull()
})

test('one tenant’s orders expire, and show no money', async () => {
  const form = await open('Hẹn giao sau (cùng chuyến)', {
    as: 'duedates',
    code: 'HONG-PO',
    // Index 1 is the stop at place 2, the one that is opened. With its request on 4 May, the 5th
    // picked below is refused as too late.
    change: ({ ListLocation: [, stop] }) => (stop.ETARequest = '2026-05-04T08:00:00'),
  })
  await form.tap('Tất cả')
  expect(screen.queryByText(/Tiền cần thu/)).toBeNull()
  await form.reason('Khách hẹn ngày khác')
  await form.tap(/^Chọn ngày giao lại/)
  await form.tap('5')
  await form.tap('Đồng ý')
  await form.refused('Ngày hẹn giao lớn hơn ngày PO hết hạn, vui lòng chọn lại ngày hẹn giao.')
})

test.each([
  ['planned', 222, 'Vui lòng thao tác đến điểm trước..', 'Xác nhận đến điểm?'],
  ['reached', 223, undefined, 'Xác nhận rời điểm?'],
])(
  'orders of a stop that is %s and may not be put off any more are delivered now, or not at all',
  async (_, DITOLocationStatusID, first, question) => {
    const change = (trip: DITOMaster) => {
      // With every line barred, the message about the limit takes the place of the form.
      trip.ListGroupProduct.forEach(line => (line.IsNotAllowToRedeliveryToStock = true))
      trip.ListLocation[1].DITOLocationStatusID = DITOLocationStatusID
    }
    const form = await open(throughStock, { change })
    await screen.findByText(/^Đơn hàng đã quá số lần hẹn giao/)
    await form.tap('Hủy giao')
    // Turning back from the cancellation closes everything, so the driver has to start again at
    // HẸN GIAO.
    await form.tap('Hủy bỏ')
    expect(screen.queryByRole('dialog')).toBeNull()
    await form.tap('HẸN GIAO')
    await form.tap(throughStock)
    await form.tap('Xác nhận giao')
    // A stop that is only planned has to be reached before anything can be handed over, so that
    // driver is sent to the arrival first and the other straight to the departure.
    if (first) {
      await screen.findByText(first)
      await form.tap('OK')
    }
    await screen.findByText(question)
  },
)

const lines = (...given: Partial<DITOGroupProduct>[]) => given as DITOGroupProduct[]
/**
 * Still nine hours ahead of the clock set below, yet already too late: the limit goes by the day,
 * not by the hour.
 */
const today = { DateRescheduleMax: '2026-05-04T18:00:00' }
const stop = { DITOLocationStatusID: 223 }

// Undefined means that the goods may go back. The earliest date among the lines decides, wherever
// it stands in the list: here 4 May, in the third line, outweighs 1 June in the second. Lines with
// status 219 and cancelled ones do not count. A stop without goods is refused, unless it is a hub
// or has status 224.
test.each<[string, Partial<DITOLocation>, DITOGroupProduct[], RegExp | undefined]>([
  ['no order may go back', stop, lines({ IsNotAllowToRedeliveryToStock: true }), /quá số lần/],
  ['there are no goods', stop, [], /quá số lần/],
  ['the stop is a hub', { ...stop, IsLocationHub: true }, [], undefined],
  ['the goods are being unloaded', { DITOLocationStatusID: 224 }, [], undefined],
  [
    'the first order is due today',
    stop,
    lines({}, { DateRescheduleMax: '2026-06-01T00:00:00' }, today),
    /quá ngày 04\/05\/2026\n/,
  ],
  [
    'what is due has been delivered or cancelled',
    stop,
    lines({}, { ...today, DITOGroupProductStatusID: 219 }, { ...today, IsCancelDelivery: true }),
    undefined,
  ],
  ['the first order is due tomorrow', stop, lines({ DateRescheduleMax: '2026-05-05T00:00:00' }), undefined],
])('whether goods may go back to the stock: %s', (_, stop, lines, reason) => {
  vi.setSystemTime(new Date('2026-05-04T09:00'))
  const why = limitReached({ stop, lines } as AtStop)
  if (reason) expect(why).toMatch(reason)
  else expect(why).toBeUndefined()
})

test('late in the evening there is less than an hour left', () => {
  // A full hour from 23:20 would end at 00:20 the next day, so the end is held at 23:59.
  expect(onSameTrip.start(new Date('2026-05-04T23:20'))).toMatchObject({ from: '23:20', to: '23:59' })
})
