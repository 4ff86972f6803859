import { requestKind, requestStatus, type ActionRequest } from '../../src/records/action-request.ts'
import { distinct } from '../../src/services/values.ts'
import { correct, type Correction } from './corrections.ts'
import type { Trip } from './distribution.ts'
import { addReturns, returnWithinOrder, type ReturnedLine } from './returns.ts'
import { endDelivery, type Instead } from './undelivered.ts'

/** A driver's request about goods at one stop of his trip. */
export interface StopRequest extends ActionRequest {
  OPSLocationID: number
  ListOrderID: number[]
  ListOrderCode: string[]
  ReasonID?: number
  ReasonNote?: string
}

const kept = new WeakMap<Trip, StopRequest[]>()

/** Trips that begin with requests, by their code: one of each kind about the last delivery. */
const samples: Record<string, (trip: Trip) => void> = {
  'TRAHANG-1'(trip) {
    const stop = trip.record.ListLocation.at(-1)!
    const lines = trip.record.ListGroupProduct.filter(({ CATLocationToID }) => CATLocationToID === stop.LocationID)
    const goods = lines.map(line => ({
      ...line, LocationToName: line.LocationFromName, PackingName: line.Unit, Quantity: 5, QuantityReturn: 5, QuantityBBGN: line.QuantityBBGN! - 5,
    }))
    const statuses = Object.values(requestStatus)
    const unlisted: number[] = [requestKind.redeliverSameDay, requestKind.missingDocuments, requestKind.editCompletedTrip]
    const kinds = Object.values(requestKind).filter(kind => !unlisted.includes(kind))
    kinds.forEach((TypeOfRequestID, i) => {
      const request = addRequest(trip, { TypeOfRequestID, OPSLocationID: stop.ID, orders: [lines[0].OrderID], goods })
      request.StatusID = statuses[i % statuses.length]
    })
  },
}

/** The requests of a trip, oldest first. */
export function requestsOf(trip: Trip): StopRequest[] {
  if (!kept.has(trip)) {
    kept.set(trip, [])
    samples[trip.record.Code]?.(trip)
  }
  return kept.get(trip)!
}

interface Asked extends Pick<StopRequest, 'TypeOfRequestID' | 'OPSLocationID' | 'ReasonID' | 'ReasonNote' | 'ETAFrom'> {
  orders: number[]
  goods?: object[]
}

export function addRequest(trip: Trip, { orders, goods = [], ...asked }: Asked): StopRequest {
  const requests = requestsOf(trip)
  const ID = trip.record.ID * 100 + requests.length + 1
  const lines = trip.record.ListGroupProduct.filter(({ OrderID }) => orders.includes(OrderID))
  const request = {
    ...asked, ID, Code: `DN${ID}`, StatusID: requestStatus.waiting, ListOrderID: orders, ListOrderCode: distinct(lines.map(({ OrderCode }) => OrderCode!)), ListGroupProduct: goods,
  }
  requests.push(request)
  return request
}

/** The goods lines tell which request covers their order; one that came to nothing covers none. */
export function setStatus(trip: Trip, request: StopRequest, StatusID: number) {
  request.StatusID = StatusID
  const isOpen = StatusID < requestStatus.refused
  const marks = request.TypeOfRequestID === requestKind.editCompletedTrip
    ? { StatusActionRequestEditExceedLimitByOrder: StatusID, StatusActionRequestEditExceedLimitLocationTo: StatusID }
    : { TypeOfActionRequestID: isOpen ? request.TypeOfRequestID : 0, StatusActionRequestID: isOpen ? StatusID : 0 }
  for (const line of trip.record.ListGroupProduct) if (request.ListOrderID.includes(line.OrderID)) Object.assign(line, marks)
  const stop = trip.record.ListLocation.find(({ ID }) => ID === request.OPSLocationID)
  if (stop && request.TypeOfRequestID === requestKind.confirmShortDelivery) stop.HasActiveActionRequestConfirmOTP = StatusID < requestStatus.approved
}

const instead: Record<number, Instead | undefined> = {
  [requestKind.cancelDelivery]: 'nothing',
  [requestKind.redeliverSameTrip]: 'sameTrip', [requestKind.redeliverOtherDay]: 'fromStock', [requestKind.redeliverOtherTrip]: 'otherTrip',
}

/** The dispatcher has decided: what he allows is done at once. */
export function answerRequest(trip: Trip, request: StopRequest, StatusID: number) {
  const isAllowed = StatusID === requestStatus.approved && request.StatusID !== StatusID
  setStatus(trip, request, StatusID)
  if (!isAllowed) return
  if (request.TypeOfRequestID === requestKind.editCompletedTrip) return correct(trip, request.ListGroupProduct as Correction[], 1)
  // The order may stand at a later stop by now.
  const line = trip.record.ListGroupProduct.find(({ OrderID }) => request.ListOrderID.includes(OrderID))
  const stop = trip.record.ListLocation.find(({ ID }) => ID === (line?.OPSLocationID || request.OPSLocationID))
  const of = instead[request.TypeOfRequestID]
  if (stop && of) endDelivery(trip, stop, of, { orders: request.ListOrderID })
  if (request.TypeOfRequestID === requestKind.returnSameOrder) returnWithinOrder(trip, request.ListGroupProduct as ReturnedLine[])
  if (request.TypeOfRequestID === requestKind.returnOtherOrder) addReturns(trip, stop?.LocationID, request.ListGroupProduct!)
}
