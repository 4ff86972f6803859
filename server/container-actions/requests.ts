/*
 * Provides the tenant's list of return requests and lets a driver withdraw from it. The list
 * starts with one request for each status, numbered from 9101, so `trailers` needs at least as
 * many entries as there are statuses. New requests from `goods.ts` join the same list.
 */
import { requestKind, requestStatus, type ActionRequest } from '../../src/records/action-request.ts'
import { products, trailers } from '../data/company.ts'
import { warehouses } from '../data/places.ts'
import { refuse, type Asked, type Rules } from './rules.ts'

/** Requests about goods that go back. */
export const containerRequests = (): ActionRequest[] =>
  Object.values(requestStatus).map((StatusID, i) => ({
    ID: 9101 + i,
    Code: `DN${9101 + i}`,
    TypeOfRequestID: i % 2 ? requestKind.returnOtherOrder : requestKind.returnSameOrder,
    StatusID,
    ListOrderID: [91000 + i],
    ListOrderCode: [`SO${91000 + i}`],
    ContainerNo: `TCLU${4_700_210 + trailers[i].id}`,
    ListGroupProduct: products.slice(0, 1 + (i % 3)).map(({ code, name, unit }) => ({
      LocationToName: warehouses[0].name,
      ProductCode: code,
      ProductName: name,
      PackingName: unit,
      QuantityReturn: 12 + i,
    })),
  }))

export const requests: Rules = {
  cancelActionRequest: ({ tenant, action }: Asked<{ ListID?: number[] }>) => {
    const chosen = tenant.data(containerRequests).filter(({ ID }) => action.ListID?.includes(ID))
    // Relies on the order of the status numbers: `approved` and all above it are closed. One
    // closed request stops the whole cancellation, as does a choice that matches nothing.
    if (!chosen.length || chosen.some(({ StatusID }) => StatusID >= requestStatus.approved))
      return refuse('Đề nghị đã được xử lý, không thể hủy.')
    for (const request of chosen) request.StatusID = requestStatus.withdrawn
  },
}
