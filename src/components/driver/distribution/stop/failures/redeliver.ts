/*
 * Lets the driver put off a stop: a pick-up by one confirmed action, a delivery by a choice among
 * several ways. The delivery path first makes sure of the pick-up, then offers the ways whose rule
 * holds, and checks the COD orders before the chosen one opens. Two of the ways are plain
 * descriptions of an appointment, which recordRedeliverInfo turns into the function to open; the
 * third hands over to deliveryFailAction.
 */
import { chooseAction } from '@/flows/ask'
import { requestKind } from '@/records/action-request'
import { redelivery, stopStatus } from '@/records/distribution'
import { lineStatus } from '@/records/goods-lines'
import { dates, toDate } from '@/services/dates'
import { dialogService } from '@/services/dialogs/dialog.service'
import { act } from '@/trips/actions'
import type { Rule } from '../../../trip/stop/controls'
import { allows, isLastComplete, mayRedeliver, needsRequest, statusOf } from '../../../trip/stop/stop-facts'
import { ifAsSeen } from '../../../trip/stop/stop-now'
import type { AtStop } from '../../../trip/stop/stop-session'
import { recordRedeliverInfo, type Appointment } from './appointment'
import { deliveryFailAction } from './other-trip'
import { checkConfirmedCODOrders, closeBy, isPickedUp } from './close-stop'
import { askTripEnd } from './trip-end'

/** Puts the pick-up off. */
export async function locationRepickup(session: AtStop) {
  // Statuses compare by rank: planned and whatever is lower count as not yet at the stop.
  if (statusOf(session) <= stopStatus.planned)
    return dialogService.tell('Cần tới điểm mới thực hiện được thao tác này!!!')
  if (session.stop.IsReturn) return
  const { trip, stop } = session
  // Prepared before the dialog opens, so ifAsSeen gets the session as it is when the driver is
  // asked.
  const body = ifAsSeen(session, statusOf, {})
  if (await dialogService.confirm({ title: 'Thông báo', message: 'Bạn có chắc muốn nhận hàng sau?' }))
    await closeBy(session, how => act(trip, 'locationrepickup', body, { stop, ...how, once: {} }))
}

/** A way to deliver later. */
interface LaterWay {
  text: string | ((session: AtStop) => string)
  offered: Rule
  open: (session: AtStop) => unknown
}

/** Asks for one of several ways to deliver later. Each kind of stop screen offers its own. */
const redeliverBy = (ways: LaterWay[]) => async (session: AtStop) => {
  if (!(await isPickedUp(session))) return
  const offered = ways
    .filter(way => way.offered(session))
    .map(({ text, open }) => ({ text: typeof text === 'string' ? text : text(session), open }))
  // The COD check belongs to the choice, not to the list: the driver sees the ways first, and a
  // failed check keeps the chosen one from opening.
  const run = async ({ open }: (typeof offered)[number]) =>
    (await checkConfirmedCODOrders(session, 'Hẹn giao')) && open(session)
  await chooseAction(offered, { title: 'Lựa chọn', cancel: 'Đóng', run })
}

/** The same vehicle delivers later, on the same trip. */
export const onSameTrip: Appointment = {
  action: 'deliveryAfter_Redelivery2',
  request: requestKind.redeliverSameTrip,
  asksDispatcher: session => needsRequest(session, 'Redelivery'),
  start(now) {
    const later = dates.addHour(now, 1)
    // The window ends an hour after now but stays within the day: 14:20 gives 14:20 to 15:20,
    // while at 23:30 the later time falls on the next date, so the end becomes 23:59.
    return { day: now, from: dates.toHM(now), to: later.getDate() === now.getDate() ? dates.toHM(later) : '23:59' }
  },
  picksDay: ({ tenant }) => tenant.IsQuillbert || tenant.IsPransk,
  times: ({ trip }) => trip.MobileMaximumRedelivery,
  lastDay: ({ trip, stop, tenant }) => (tenant.IsQuillbert && !trip.IsSkipPOExpired ? stop.ETARequest : undefined),
}

/** The goods go back to the stock, and out again on another day. */
const throughStock: Appointment = {
  action: 'deliveryAfter_ReturnOrder2',
  request: requestKind.redeliverOtherDay,
  asksDispatcher: session => needsRequest(session, 'ReturnDelivery'),
  hint: 'Chú ý: Bạn cần mang trả hàng về kho trước 23h59 ngày hôm nay',
  start: now => ({ day: dates.addDay(now, 1), from: '10:00', to: '11:00' }),
  picksDay: () => true,
  refusesRed: true,
  // A missing count or 0 gives 1, and 3 gives 3, so the result is at least 1 when mayRedeliver
  // holds.
  daysAhead: session => (mayRedeliver(session) ? Math.max(1, session.trip.NumDayRedeliveryToStock ?? 1) : undefined),
  barred: session => (mayRedeliver(session) ? limitReached(session) : undefined),
  askEnd(session) {
    if (!isLastComplete(session) || needsRequest(session, 'ReturnDelivery')) return undefined
    return askTripEnd(session, { text: 'Xác nhận HẸN GIAO KHÁC NGÀY, TRẢ VỀ KHO tại điểm cuối', yard: {} })
  },
}

/**
 * Why the goods can't go back to the stock once more. The office limits how often, and sets the last day of delivery.
 */
export function limitReached(session: AtStop): string | undefined {
  const { stop, lines } = session
  const isUntouched = statusOf(session) === stopStatus.planned || statusOf(session) === stopStatus.arrived
  if (!isUntouched || stop.RedeliveryStatusID === redelivery.toStock || stop.IsLocationHub || stop.IsLocationDCReturn)
    return undefined
  const instead = '\nBạn cần xác nhận giao hàng hoặc hủy giao trong trường hợp khách không nhận hàng'
  if (lines.every(line => line.IsNotAllowToRedeliveryToStock))
    return `Đơn hàng đã quá số lần hẹn giao và không được phép tiếp tục hẹn giao.${instead}`
  // Cancelled and delivered lines no longer count, so their dates can't bar the rest.
  const open = lines.filter(line => !line.IsCancelDelivery && line.DITOGroupProductStatusID !== lineStatus.delivered)
  // The strictest order decides: lines without a date drop out through the empty array, and of 5
  // May and 3 May the first after sorting is 3 May. With no dates, last is undefined and nothing
  // is barred.
  const [last] = open.flatMap(line => toDate(line.DateRescheduleMax) ?? []).sort((a, b) => a.getTime() - b.getTime())
  return last && new Date() >= dates.getDate(last)
    ? `Đơn hàng không được hẹn giao quá ngày ${dates.toDMY(last)}${instead}`
    : undefined
}

export const locationRedeliver = redeliverBy([
  {
    text: ({ tenant }) => (tenant.IsQuillbert ? 'Hẹn giao sau (cùng chuyến)' : 'Hẹn giao trong ngày (cùng chuyến)'),
    offered: session => allows(session, 'Redelivery'),
    open: recordRedeliverInfo(onSameTrip),
  },
  {
    text: 'Hẹn giao khác ngày, trả về kho',
    // A missing list hides nothing, since the negated undefined is true.
    offered: session => allows(session, 'ReturnDelivery') && !session.stop.ListActionReturnToHideID?.includes(3),
    open: recordRedeliverInfo(throughStock),
  },
  { text: 'Hẹn giao sau (khác chuyến)', offered: session => allows(session, 'DeliveryFail'), open: deliveryFailAction },
])
