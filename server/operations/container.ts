/*
 * Answers the container operations with one sample trip and the requests about its stops. The list
 * and the cancelling both ask `tenant.data` with the same `requests` function, and cancelling
 * writes the new status straight into the objects that come back.
 */
import { requestKind, requestStatus, type ActionRequest } from '../../src/records/action-request.ts'
import { listKind } from '../../src/records/distribution.ts'
import { products, trailers } from '../data/company.ts'
import { warehouses } from '../data/places.ts'
import type { Operations, Request } from '../tenant.ts'

const trip = { ID: 9100, Code: 'CO2612-001' }

/**
 * Makes one request for each status. At i = 2 that is ID 9103, kind `returnSameOrder`, with up to
 * three products at 14 each. `trailers` needs at least as many entries as there are statuses.
 */
const requests = (): ActionRequest[] =>
  Object.values(requestStatus).map((StatusID, i) => ({
    ID: 9101 + i, Code: `DN${9101 + i}`, TypeOfRequestID: i % 2 ? requestKind.returnOtherOrder : requestKind.returnSameOrder, StatusID,
    ListOrderID: [91000 + i], ListOrderCode: [`SO${91000 + i}`], ContainerNo: `TCLU${4_700_210 + trailers[i].id}`,
    ListGroupProduct: products.slice(0, 1 + (i % 3)).map(({ code, name, unit }) => ({
      LocationToName: warehouses[0].name, ProductCode: code, ProductName: name, PackingName: unit, QuantityReturn: 12 + i,
    })),
  }))

/** A container trip on the road, as far as the requests about its stops go. */
export const container: Operations = {
  Container_MasterList: ({ body }: Request<{ TypeID: number }>) => (body.TypeID === listKind.running ? [trip] : []),
  Container_ActionRequest_List: ({ tenant }) => tenant.data(requests),
  Container_Action: ({ body: { action }, tenant }: Request<{ action: { ActionType: string; ListID?: number[] } }>) => {
    if (action.ActionType !== 'cancelActionRequest') return { Error: `Máy chủ chưa có thao tác ${action.ActionType}.` }
    const chosen = tenant.data(requests).filter(({ ID }) => action.ListID?.includes(ID))
    // All or none: a single request at `approved` or beyond refuses the whole batch before any is
    // changed. A missing or unmatched `ListID` chooses nothing and gets the same error.
    if (!chosen.length || chosen.some(({ StatusID }) => StatusID >= requestStatus.approved)) return { Error: 'Đề nghị đã được xử lý, không thể hủy.' }
    for (const request of chosen) request.StatusID = requestStatus.withdrawn
    return {}
  },
}
