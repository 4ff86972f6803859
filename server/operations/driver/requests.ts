/*
 * Reads the requests made at the stops of a driver's trip: either the one still open for an order,
 * or those of a stop. In the list a recorded return quantity takes the place of QuantityBBGN, even
 * if it is 0.
 */
import { requestStatus } from '../../../src/records/action-request.ts'
import { findTrip } from '../../data/distribution.ts'
import { requestsOf, type StopRequest } from '../../data/requests.ts'
import type { Operations, Request } from '../../tenant.ts'

/** The list tells how much is to come back. */
const listed = ({ ListGroupProduct, ...request }: StopRequest) => ({
  ...request,
  ListGroupProduct: ListGroupProduct?.map(goods => ({
    ...goods,
    QuantityBBGN: goods.QuantityReturn ?? goods.QuantityBBGN,
  })),
})

export const requests: Operations = {
  // Searches from the end, so the last matching request wins if an order has several below the
  // approved status.
  Distribution_ActionRequest_Item: ({ body, tenant, account }: Request<{ DITOMasterID: number; OrderID: number }>) => {
    const trip = findTrip({ tenant, account }, body.DITOMasterID)
    return (
      trip &&
      requestsOf(trip).findLast(
        ({ ListOrderID, StatusID }) => ListOrderID.includes(body.OrderID) && StatusID < requestStatus.approved,
      )
    )
  },
  Distribution_ActionRequest_List: ({
    body,
    tenant,
    account,
  }: Request<{ DITOMasterID: number; OPSLocationID: number }>) => {
    const trip = findTrip({ tenant, account }, body.DITOMasterID)
    // The stop id may come as text and is converted; an unknown trip gives an empty list.
    return trip
      ? requestsOf(trip)
          .filter(({ OPSLocationID }) => OPSLocationID === Number(body.OPSLocationID))
          .map(listed)
      : []
  },
}
