/*
 * Answers a container driver's requests about the goods of a trip: their tons, a recount of them,
 * and what goes back. Each handler first turns the trip id into a trip through tripOf, then hands
 * that trip to the data module, which does the counting.
 */
import { groupTonsOf, recount, returnsOf, type GroupTons } from '../../data/container-goods.ts'
import { findContainerTrip } from '../../data/container.ts'
import { Refusal, type Operations, type Request } from '../../tenant.ts'

/**
 * Throws instead of returning an error object, so the handlers need no check of their own and
 * recount never starts without a trip.
 */
function tripOf(request: Pick<Request, 'tenant' | 'account'>, id: number) {
  const trip = findContainerTrip(request, id)
  if (!trip) throw new Refusal(400, { ErrorMessage: 'Chuyến không còn tồn tại.' })
  return trip
}

interface Action {
  action: { COTOMasterID: number; Quantity: number; ListGroupProduct: GroupTons[] }
}
/**
 * Both change operations share this, so a change of location is recounted exactly like a change of
 * goods.
 */
const change = (request: Request<Action>) => {
  const { COTOMasterID, Quantity, ListGroupProduct } = request.body.action
  return recount(tripOf(request, COTOMasterID), Quantity, ListGroupProduct)
}

/** The tons of a container trip, and what its driver takes back. */
export const containerGoods: Operations = {
  Container_MasterGroupList: (request: Request<{ masterID: number }>) =>
    groupTonsOf(tripOf(request, request.body.masterID)),
  Container_MasterGroupStockList: (request: Request<Action>) =>
    groupTonsOf(tripOf(request, request.body.action.COTOMasterID)),
  Container_MasterGroupChange: change,
  Container_MasterGroupChangeLocation: change,
  Container_GroupReturn_List: (request: Request<{ masterID: number }>) =>
    returnsOf(tripOf(request, request.body.masterID)),
}
