/*
 * Changes quantities after a trip is completed, either at once or through a request that waits for
 * an answer. The direct way hands the driver's list to `correct` with the account's limit on
 * edits; the other files the goods with a reason and sets the request to waiting. Both refuse
 * before they write anything.
 */
import { requestKind, requestStatus } from '../../src/records/action-request.ts'
import { distinct } from '../../src/services/values.ts'
import { correct, type Correction } from '../data/corrections.ts'
import type { Trip } from '../data/distribution.ts'
import { addRequest, setStatus } from '../data/requests.ts'
import { refuse, type Asked, type Rules } from './rules.ts'

/**
 * One line that is both flagged and named in the corrections is enough to refuse the whole list.
 */
const isUsedUp = ({ record }: Trip, corrections: Correction[]) =>
  record.ListGroupProduct.some(line => line.IsEditExceedLimitByOrder && corrections.some(({ ID }) => ID === line.ID))

/** Corrections of a completed trip. */
export const later: Rules = {
  editQuantityTripCompleted: ({ trip, account, action: { ListGroup = [] } }: Asked<{ ListGroup?: Correction[] }>) => {
    if (!ListGroup.length) return refuse('Không có hàng hóa để chỉnh sửa.')
    if (isUsedUp(trip, ListGroup)) return refuse('Đơn hàng đã hết số lần chỉnh sửa.')
    correct(trip, ListGroup, account.settings?.MobileTruckConfigEditTripInfoMaxEditTimes)
  },
  actionRequestExceededTripEdited: ({
    trip,
    action,
  }: Asked<{ ActionRequest?: { ReasonID?: string; ListGroupProduct?: Correction[] } }>) => {
    const { ReasonID, ListGroupProduct: goods = [] } = action.ActionRequest ?? {}
    // A missing or non-numeric reason becomes `NaN`, which fails this comparison just as 0 does.
    if (!(Number(ReasonID) > 0)) return refuse('Vui lòng chọn lý do đề nghị.')
    // The first goods line picks the stop. It is matched by `LocationID`, whereas the request
    // stores the stop's own `ID`.
    const stop = trip.record.ListLocation.find(({ LocationID }) => LocationID === goods[0]?.LocationToID)
    if (!stop) return refuse('Hàng không thuộc chuyến này.')
    const orders = distinct(goods.map(({ OrderID }) => OrderID!))
    const request = addRequest(trip, {
      TypeOfRequestID: requestKind.editCompletedTrip,
      OPSLocationID: stop.ID,
      orders,
      goods,
      ReasonID: Number(ReasonID),
    })
    setStatus(trip, request, requestStatus.waiting)
  },
}
