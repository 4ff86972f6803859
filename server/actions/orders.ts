/*
 * Works on single orders of a stop: packaging status, payment method, cancelled delivery and the
 * trip's survey. `ofOrder` builds on `atStop` and narrows the stop's lines to the order in the
 * action, so its rules can write to all `lines` they get. The cancellation takes a list of orders
 * instead and leaves the work to `endDelivery`.
 */
import type { TripSurvey } from '../../src/records/distribution.ts'
import { paymentTypes } from '../data/listed-rows.ts'
import { endDelivery } from '../data/undelivered.ts'
import { atStop, isOpen, refuse, stopStatus, type AtStop, type Outcome, type Rules } from './rules.ts'

type OfOrder = AtStop<{
  OrderID?: number
  InputInt1?: number
  ReasonID?: number | string
  StockReturnID?: number
  ListTripSurvey?: TripSurvey[]
}>

/** A rule for one order of a stop: `lines` are those of the order alone. */
const ofOrder = (rule: (asked: OfOrder) => Outcome) =>
  atStop((asked: OfOrder) => {
    // An action without `OrderID` matches no line that has one, and so is normally refused below.
    const lines = asked.lines.filter(({ OrderID }) => OrderID === asked.action.OrderID)
    return lines.length ? rule({ ...asked, lines }) : refuse('Đơn hàng không thuộc điểm này.')
  })

/** Stops whose orders are closed one by one: what `money.ts` and `failures.ts` don't do for them. */
export const orders: Rules = {
  confirmCollectShell: ofOrder(({ lines }) => {
    for (const line of lines) line.StatusPackageReturnID = line.StatusPackageReturnID === 2 ? 3 : 5
  }),
  changePaymentMethod: ofOrder(({ lines, action: { InputInt1 = 0 } }) => {
    // The app counts payment types from 1: 1 reads index 0. A missing value becomes 0, reads index
    // -1 and finds nothing, which leads to the refusal.
    const TypeOfPaymentName = paymentTypes[InputInt1 - 1]
    if (!TypeOfPaymentName) return refuse('Hình thức thanh toán không hợp lệ.')
    for (const line of lines) Object.assign(line, { TypeOfPaymentID: InputInt1, TypeOfPaymentName })
  }),
  locationCancelDelivery: atStop(({ trip, stop, action: { ListID, ReasonID, StockReturnID = -1 } }: OfOrder) => {
    if (!isOpen(stop) && stop.DITOLocationStatusID !== stopStatus.planned)
      return refuse('Điểm đã được thao tác, vui lòng tải lại chuyến.', 'Late')
    if (!(Number(ReasonID) > 0)) return refuse('Vui lòng nhập <b>lý do</b>.')
    // The default of -1 makes a missing stock fail the same test as 0.
    if (!(StockReturnID > 0)) return refuse('Vui lòng chọn kho trả về.')
    // The result of `endDelivery` goes back to the app as the reply's `NewLocationID`.
    return { NewLocationID: endDelivery(trip, stop, 'nothing', { orders: ListID }) }
  }),
  surveyLocation: atStop(({ trip, action: { ListTripSurvey } }: OfOrder) => {
    if (ListTripSurvey) trip.record.ListTripSurvey = ListTripSurvey
  }),
}
