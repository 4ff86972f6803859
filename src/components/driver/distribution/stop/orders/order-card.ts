import { requestKind, type ActionRequest } from '@/records/action-request'
import { apiService } from '@/services/api/api.service'
import { read } from '@/services/api/read'
import { dates, toDate } from '@/services/dates'
import { dialogService } from '@/services/dialogs/dialog.service'
import { needsNote, reasonsOf, type ReasonList } from '@/trips/reasons'
import type { AtStop } from '../../../trip/stop/stop-session'
import {
  reasonOf,
  type CardEnding,
  type LaterTime,
  type LaterWay,
  type OrderCard,
} from '../../../trip/orders/order-work'
import { hasRequest, type StopOrder } from '../../../trip/orders/stop-orders'
import { closeOrder } from './close-order'
import { mayBegin } from './entries'
import { firstTime, isPutOffTooOften, lastMoment, timeOf, timeRefusal } from './later-time'
import NotAgainPopup from './not-again.popup.vue'
import { askForOrder, cancelDriverSendRequest, requestFor } from './order-requests'

/** An order that is not delivered now: the driver says why, and when it will be. */

interface CardRule {
  reasons: ReasonList
  /** The kind of the request, and whether the card needs the dispatcher's consent. */
  request: number
  asksDispatcher(session: AtStop, card: OrderCard): boolean
  noReason: string
  noNote: string
}

export const cardRules: Record<CardEnding, CardRule> = {
  putOff: {
    reasons: 'App_GroupReDeliveryReason_List',
    request: requestKind.redeliverOtherDay,
    asksDispatcher: ({ trip }, { later }) => !!trip.IsMobileTruckRedeliverConstraintApproved && later?.way === 'true',
    noReason: 'Vui lòng chọn lý do hẹn giao trước.',
    noNote: 'Vui lòng nhập ghi chú hẹn giao.',
  },
  cancel: {
    reasons: 'App_GroupDeliveryReason_List',
    request: requestKind.cancelDelivery,
    asksDispatcher: ({ trip }) => !!trip.IsMobileCancelDeliveryConstraintApproved,
    noReason: 'Vui lòng chọn lý do hủy giao trước.',
    noNote: 'Vui lòng nhập ghi chú hủy giao.',
  },
}

/** The card in which a request was made. Undefined: it was made elsewhere. */
const askedIn = ({ TypeOfRequestID }: ActionRequest) =>
  (['putOff', 'cancel'] as const).find(name => cardRules[name].request === TypeOfRequestID)

/** Opens the card of an order. For an order with an open request it opens the request's own card. */
export async function openCard(session: AtStop, order: StopOrder, here: CardEnding, known?: ActionRequest) {
  const request = known ?? (hasRequest(order) ? await requestFor(session, order) : undefined)
  if (hasRequest(order) && !request) return
  const ending = (request && askedIn(request)) ?? here
  session.work.view = ending
  const reasons = await reasonsOf(cardRules[ending].reasons)
  if (!reasons) return
  const { ReasonID = '', ReasonNote } = request ?? {}
  session.work.cards[ending][order.OrderID] = {
    reasons,
    request,
    ReasonID,
    ReasonNote: ReasonNote ?? '',
    later: ending === 'putOff' ? firstTime(request) : undefined,
  }
}

/** A tap on an order opens its request to the dispatcher. */
export async function onCheckRequestingOrder(session: AtStop, order: StopOrder) {
  const request = hasRequest(order) ? await requestFor(session, order) : undefined
  const ending = request && askedIn(request)
  if (ending && (await mayBegin(session))) await openCard(session, order, ending, request)
}

/** Takes the driver's choice, and works out its time by the server's clock. */
export async function onChooseWayToRedelivery(order: StopOrder, later: LaterTime, way: LaterWay) {
  if (way === 'true' && order.IsNotAllowToRedeliveryToStock) {
    dialogService.popup({
      title: 'Thông báo',
      body: NotAgainPopup,
      popupdata: order,
      buttons: [{ text: 'OK', main: true }],
    })
    return
  }
  later.way = way
  const now = toDate(await read<string>(apiService.url.DOD.App_GetCurrentTime, {}, { quiet: true }))
  // The driver may have chosen again in the meantime.
  if (later.way !== way || later.timed === way) return
  if (now) Object.assign(later, timeOf(way, now), { timed: way })
  else later.way = later.timed
}

/** Why the card can't go out as it is. */
function refusalOf(ending: CardEnding, card: OrderCard): string | undefined {
  const { noReason, noNote } = cardRules[ending]
  const { later, ReasonID, ReasonNote } = card
  if (later && !later.way) return 'Vui lòng chọn phương thức hẹn giao lại.'
  if (!(Number(ReasonID) > 0)) return noReason
  if (needsNote(reasonOf(card)) && !ReasonNote.trim()) return noNote
  return later && timeRefusal(later)
}

/** The card's main button: sends it to the dispatcher, takes an open request back, or closes the order. */
export async function sendCard(session: AtStop, order: StopOrder, ending: CardEnding, card: OrderCard) {
  const { later, request } = card
  // If the dispatcher has been asked, the time was checked then.
  const isChecked = later && request
  const refusal = isChecked ? undefined : refusalOf(ending, card)
  if (refusal) return dialogService.deny(refusal)
  const last = later && !isChecked && lastMoment(order, later)
  if (last) {
    const body = `Đơn hàng không được hẹn giao quá ngày ${dates.toDMYHM(last)}\nVui lòng chọn lại thời gian hẹn giao.`
    return void dialogService.popup({
      title: 'Thông báo',
      body,
      buttons: [{ text: 'Thay đổi thời gian hẹn', main: true }],
    })
  }
  if (later && isPutOffTooOften(order, session.settings.MobileMaximumRedelivery))
    return dialogService.deny('Đơn đã quá số lần hẹn giao, vui lòng thao tác Hủy giao hàng.')
  const { asksDispatcher, request: kind } = cardRules[ending]
  if (!asksDispatcher(session, card)) return closeOrder({ session, order, ending, card })
  return request
    ? cancelDriverSendRequest(session, order, ending, request)
    : askForOrder(session, order, ending, kind, card)
}
