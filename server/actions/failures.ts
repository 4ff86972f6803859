import { cancelLines, endDelivery, type Instead } from '../data/undelivered.ts'
import { atStop, refuse, stopKind, stopStatus, type AtStop, type Rules } from './rules.ts'

type Failed = AtStop<{
  ReasonID?: number
  StandID?: number
  StockReturnID?: number
  DateFrom?: string
  DateTo?: string
}>

const late = 'Điểm đã được thao tác, vui lòng tải lại chuyến.'
const isUntouched = ({ DITOLocationStatusID: status }: AtStop['stop']) =>
  status === stopStatus.planned || status === stopStatus.arrived

/**
 * Ends a delivery without handing the goods over; the driver has to give a reason. `byOrder` ends it only for the orders
 * that the action names, for which he has agreed on another time.
 */
const notDelivered = (instead: Instead, { byOrder = false } = {}) =>
  atStop(({ trip, stop, action }: Failed) => {
    const { ReasonID, StandID, ListID, StockReturnID, DateFrom, DateTo } = action
    if (stop.LocationType !== stopKind.delivery || !isUntouched(stop)) return refuse(late)
    if (!ReasonID) return refuse('Vui lòng nhập <b>lý do</b>.')
    if (byOrder && !ListID?.length) return refuse('Vui lòng chọn đơn hàng.')
    if (byOrder && !(DateFrom! < DateTo!)) return refuse('Thời gian hẹn giao không hợp lệ.')
    if (instead === 'nothing' && trip.record.IsMobileCancelDeliveryChooseStockReturn && !StockReturnID)
      return refuse('Vui lòng chọn kho trả về.')
    return {
      NewLocationID: endDelivery(trip, stop, instead, { orders: byOrder ? ListID : undefined, StandID, DateFrom }),
    }
  })

/** The ways out of a stop where goods are not handed over. */
export const failures: Rules = {
  locationrepickup: atStop(({ stop }) => {
    if (stop.DITOLocationStatusID !== stopStatus.arrived) return refuse(late)
    Object.assign(stop, { DITOLocationStatusID: stopStatus.planned, DateCome: null, SortOrderReal: 0 })
  }),
  /** Cancels a pick-up: of the goods for the places that the action names, or of all. */
  locationcancelgetbylocationto: atStop(({ trip, stop, lines, action: { ListID = [], ReasonID } }: Failed) => {
    if (!isUntouched(stop)) return refuse(late)
    if (!ReasonID) return refuse('Vui lòng nhập <b>lý do</b>.')
    cancelLines(
      trip,
      lines.filter(line => !ListID.length || ListID.includes(line.CATLocationToID)),
    )
  }),

  locationcancel: notDelivered('nothing'),
  deliveryAfter_Redelivery2: notDelivered('sameTrip', { byOrder: true }),
  deliveryAfter_ReturnOrder2: notDelivered('fromStock', { byOrder: true }),
  deliveryAfter_Failed: notDelivered('otherTrip'),
  deliveryFailed: atStop(({ trip, lines, action: { ListID = [] } }) => {
    if (!ListID.length) return refuse('Vui lòng chọn đơn hàng.', 'NoOrder')
    cancelLines(
      trip,
      lines.filter(({ OrderID }) => ListID.includes(OrderID)),
    )
  }),
}
