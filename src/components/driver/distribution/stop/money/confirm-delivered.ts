/*
 * Lets the driver tick orders and confirm their delivery and money in one post. confirmDelivered
 * opens the list, and its button leads through the photo check and the check for ticks to a second
 * popup, which does the posting. Acceptance changes session.lines, from which the list's orders
 * are computed on each read. The session thus carries the result back to the first popup.
 */
import { reactive } from 'vue'
import type { TripSurvey } from '@/records/distribution'
import { lineStatus } from '@/records/goods-lines'
import { dialogService } from '@/services/dialogs/dialog.service'
import { distinctByField } from '@/services/values'
import { endsAt } from '../../../trip/orders/stop-orders'
import { taskOf } from '../../../trip/stop/controls'
import { owesPhotos } from '../../../trip/stop/stop-facts'
import type { AtStop, Delivery } from '../../../trip/stop/stop-session'
import { endedOnce } from '../failures/ended-once'
import { isSending, actOnOrders } from '../order-actions'
import DeliveredOrdersPopup from './delivered-orders.popup.vue'
import DeliveredQuestionPopup from './delivered-question.popup.vue'
import { checkStatusOfOrderCODDelivery, isOutstanding, isPlain } from './payments'

/**
 * One entry stands for all lines of an order. A missing price has become 0, so that sorting by
 * amount works.
 */
export interface DeliveredOrder {
  OrderID: number
  OrderCode?: string
  RoutePrice: number
}

export interface DeliveredForm {
  code: string
  readonly orders: DeliveredOrder[]
  /** Orders that the driver has ticked. */
  chosen: Set<number>
  survey: TripSurvey[]
  showPapers: () => unknown
}

/** One tenant's drivers confirm delivery and money in one go, for the orders that they tick. */
export async function confirmDelivered(session: AtStop) {
  const { trip, stop } = session
  // Falsy where the stop doesn't want the survey or the trip has none. The form then gets an empty
  // list, and the post gets undefined instead of answers.
  const asked = stop.IsMobileTruckSurveyWhenConfirmCOD && trip.ListTripSurvey
  const form: DeliveredForm = {
    // A getter, so that each read follows the present session.lines. A fixed array would go on
    // offering orders that have just been delivered.
    get orders() {
      return outstandingOrders(session)
    },
    code: trip.Code,
    chosen: reactive(new Set<number>()),
    survey: reactive((asked || []).map(question => ({ ...question }))),
    showPapers: () => taskOf<Delivery>()('onNavigateShowImage')(session),
  }

  async function confirm() {
    // Read once, so that the ticked orders and the total shown in the question come from the same
    // list.
    const { orders } = form
    if (owesPhotos(session)) {
      void taskOf<Delivery>()('onNavigateMakeImage')(session)
      return false
    }
    // The ticks are never cleared, so they are matched with the orders still listed. With orders
    // 1, 2, 3 and ticks on 1 and 2, the first round posts 1 and 2. If only 3 is left then, the old
    // ticks match nothing and the driver is asked to choose.
    const chosen = orders.filter(({ OrderID }) => form.chosen.has(OrderID))
    if (!chosen.length) return dialogService.deny('Vui lòng chọn ít nhất 1 đơn hàng.')
    const isDone = await askWhetherDelivered(session, chosen, orders.length, asked ? form.survey : undefined)
    if (!isDone || !isPlain(session)) return isDone
    // The list stays, with the orders that are left.
    void checkStatusOfOrderCODDelivery(session)
    return false
  }
  const buttons = [
    { text: 'Đóng' },
    { text: 'Xác nhận đã giao hàng', main: true, disabled: () => isSending(form.orders), onTap: confirm },
  ]
  const isDone = await dialogService.popup({
    title: 'Xác nhận COD',
    body: DeliveredOrdersPopup,
    popupdata: form,
    buttons,
  }).closed
  if (isDone) await checkStatusOfOrderCODDelivery(session)
}

/** The orders that are still to be delivered, the largest amount first. */
const outstandingOrders = ({ lines }: AtStop): DeliveredOrder[] =>
  distinctByField(lines.filter(isOutstanding), 'OrderID')
    .map(({ OrderID, OrderCode, RoutePrice }) => ({ OrderID, OrderCode, RoutePrice: RoutePrice ?? 0 }))
    .sort((a, b) => b.RoutePrice - a.RoutePrice)

async function askWhetherDelivered(
  session: AtStop,
  chosen: DeliveredOrder[],
  total: number,
  ListTripSurvey?: TripSurvey[],
): Promise<boolean> {
  const ListID = chosen.map(({ OrderID }) => OrderID)
  // A shallow copy is enough, because markDelivered puts a new array with new line objects into
  // the session. Changing the lines in place would also change what is kept here as seen.
  const seen = { ...session }
  function markDelivered() {
    const delivered = { DITOGroupProductStatusID: lineStatus.delivered }
    session.lines = session.lines.map(line => (ListID.includes(line.OrderID) ? { ...line, ...delivered } : line))
  }
  function save() {
    const { body, once } = endedOnce(seen, {
      linesOf: ({ lines }) => lines.filter(({ OrderID }) => ListID.includes(OrderID)),
      chosen: 'OrderID',
      ending: 'deliver',
      subject: endsAt(session.stop, ListID),
      fields: { ListID, ListTripSurvey },
    })
    // The lines are marked only if the server took exactly what was sent; otherwise they stay as
    // they are.
    const accepted = (_: object, isAsSent: boolean) => isAsSent && markDelivered()
    return actOnOrders(session, 'confirmCOD7pk', chosen, body, { accepted, once })
  }
  const buttons = [{ text: 'Hủy' }, { text: 'Xác nhận', main: true, onTap: async () => !!(await save()) }]
  return !!(await dialogService.popup({
    title: 'Xác nhận giao hàng',
    body: DeliveredQuestionPopup,
    popupdata: { chosen, total },
    buttons,
  }).closed)
}
