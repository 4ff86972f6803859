/*
 * Files a driver's requests and lets him withdraw them. Both filing rules check the input, add a
 * request through `addRequest` and then set it to waiting with `setStatus`; `cancelActionRequest`
 * finds a request again by its ID. The comparisons with `requestStatus.approved` rely on the
 * numeric order of the statuses: below it a request is still open, from it on it is settled.
 */
import { requestKind, requestStatus, type RequestedOrder } from '../../src/records/action-request.ts'
import type { DITOGroupProduct } from '../../src/records/goods-lines.ts'
import { distinct } from '../../src/services/values.ts'
import { addRequest, requestsOf, setStatus } from '../data/requests.ts'
import { atStop, refuse, type Asked, type AtStop, type Rules } from './rules.ts'

interface Request {
  TypeOfRequestID: number
  ReasonID?: number | string
  ReasonNote?: string
  ETAFrom?: string
  ETATo?: string
  ListOrder?: RequestedOrder[]
  ListGroupProduct?: Partial<DITOGroupProduct>[]
}
type WithRequest = AtStop<{ ActionRequest?: Request }>

const noReason = () => refuse('Vui lòng chọn lý do đề nghị.')
const { cancelDelivery, partialDelivery, partialDeliveryAndCOD, returnDifference, returnSameOrder, returnOtherOrder } =
  requestKind
/**
 * Requests of these kinds must name goods; `actionRequest` refuses them with an empty list.
 */
const returns: number[] = [partialDelivery, partialDeliveryAndCOD, returnDifference, returnSameOrder, returnOtherOrder]
/** One tenant's drivers say which stock the goods go back to. */
const needsStock = (site: string, kind: number) =>
  site === 'meridox' && ([cancelDelivery, partialDelivery, partialDeliveryAndCOD] as number[]).includes(kind)

/** Requests of a driver to the dispatcher. /dev/requests answers in the dispatcher's place. */
export const requests: Rules = {
  actionRequest: atStop(({ trip, stop, action: { ActionRequest } }: WithRequest) => {
    const { TypeOfRequestID = 0, ListOrder = [] } = ActionRequest ?? {}
    const orders = ListOrder.map(({ ID }) => ID)
    // Orders are checked against the whole trip, not just the stop at which the driver asks.
    const known = new Set(trip.record.ListGroupProduct.map(({ OrderID }) => OrderID))
    if (!(Object.values(requestKind) as number[]).includes(TypeOfRequestID)) return refuse('Loại đề nghị không hợp lệ.')
    if (!orders.length || !orders.every(id => known.has(id))) return refuse('Đơn hàng không thuộc chuyến này.')
    // Each order carries its own reason, and one without a positive number refuses the whole
    // request.
    if (!ListOrder.every(({ ReasonID }) => Number(ReasonID) > 0)) return noReason()
    if (
      needsStock(trip.site, TypeOfRequestID) &&
      !ListOrder.every(({ LocationReturnID }) => Number(LocationReturnID) > 0)
    )
      return refuse('Vui lòng chọn <b>kho trả về</b>.')
    // On `meridox` an open request blocks every further one for the same order, whatever its kind.
    // Elsewhere only the same kind blocks: an open cancellation of order 7 doesn't stop a partial
    // delivery of order 7.
    const isAlike = (kind: number) => kind === TypeOfRequestID || trip.site === 'meridox'
    // One shared order is enough for a clash: an open request for orders 7 and 8 blocks a new one
    // for 8 and 9.
    const open = requestsOf(trip).find(
      other =>
        isAlike(other.TypeOfRequestID) &&
        other.StatusID < requestStatus.approved &&
        other.ListOrderID.some(id => orders.includes(id)),
    )
    if (open) return refuse(`Đơn hàng đã có đề nghị <b>${open.Code}</b> đang chờ duyệt.`)
    const goods = ListOrder.flatMap(({ ListGroupProduct }) => ListGroupProduct ?? [])
    if (returns.includes(TypeOfRequestID) && !goods.length) return refuse('Đề nghị không có hàng trả về.')
    // The first order's reason, note and return stock stand for the whole request; the other
    // orders keep theirs in `ListOrder`. The check on `orders.length` above guarantees that there
    // is a first one.
    const { ReasonID, ReasonNote, LocationReturnID } = ListOrder[0]
    // The assertion holds because a non-empty `ListOrder` can only have come from an
    // `ActionRequest`.
    const { ETAFrom, ETATo } = ActionRequest!
    const request = addRequest(trip, {
      TypeOfRequestID,
      OPSLocationID: stop.ID,
      orders,
      goods,
      ListOrder,
      ReasonID: Number(ReasonID),
      ReasonNote,
      LocationReturnID,
      ETAFrom,
      ETATo,
    })
    setStatus(trip, request, requestStatus.waiting)
  }),

  actionRequestOTPConfirmDelivery: atStop(({ trip, stop, action: { ActionRequest } }: WithRequest) => {
    const { ReasonID, ReasonNote, ListGroupProduct: goods = [] } = ActionRequest ?? {}
    if (!(Number(ReasonID) > 0)) return noReason()
    // Several goods lines may belong to one order, which the request should name once.
    const orders = distinct(goods.map(({ OrderID }) => OrderID!))
    const request = addRequest(trip, {
      TypeOfRequestID: requestKind.confirmShortDelivery,
      OPSLocationID: stop.ID,
      orders,
      goods,
      ReasonID: Number(ReasonID),
      ReasonNote,
    })
    setStatus(trip, request, requestStatus.waiting)
  }),

  cancelActionRequest: ({ trip, action }: Asked<{ ID?: number }>) => {
    const request = requestsOf(trip).find(({ ID }) => ID === action.ID)
    if (!request) return refuse('Đề nghị không còn tồn tại.')
    // A settled request stays as it is, so its outcome can't be overwritten by a withdrawal.
    if (request.StatusID >= requestStatus.approved)
      return refuse(`Đề nghị <b>${request.Code}</b> đã được xử lý, không thể hủy.`)
    setStatus(trip, request, requestStatus.withdrawn)
  },
}
