import {
  requestKind,
  requestStatus,
  type ActionRequest,
  type RequestedOrder,
} from '../../src/records/action-request.ts'
import type { DITOGroupProduct } from '../../src/records/goods-lines.ts'
import { distinct } from '../../src/services/values.ts'
import { correct, type Correction } from './corrections.ts'
import type { Trip } from './distribution.ts'
import { warehouses } from './places.ts'
import { addReturns, returnWithinOrder, type ReturnedLine } from './returns.ts'
import { endDelivery, type Instead } from './undelivered.ts'

/** A driver's request about goods at one stop of his trip. */
export interface StopRequest extends ActionRequest {
  OPSLocationID: number
  ListOrderID: number[]
  ListOrderCode: string[]
  /** What was said of each order. */
  ListOrder?: RequestedOrder[]
}

const requestsByTrip = new WeakMap<Trip, StopRequest[]>()

/** Trips that begin with requests, by their code. */
const samples: Record<string, (trip: Trip) => void> = {
  /** The request that the trip's goods lines mention. */
  'GIAO-1'(trip) {
    const { TypeOfActionRequestID, OPSLocationID, OrderID, LocationFromID, ID, QuantityTranfer } =
      trip.record.ListGroupProduct.find(line => line.StatusActionRequestID)!
    const goods = [{ ID, QuantityBBGN: QuantityTranfer! - 10 }]
    addRequest(trip, {
      TypeOfRequestID: TypeOfActionRequestID!,
      OPSLocationID: OPSLocationID!,
      orders: [OrderID],
      goods,
      ListOrder: [{ ID: OrderID, ListGroupProduct: goods }],
      ReasonID: 301,
      ReasonNote: 'Ướt 10 thùng phía cửa xe.',
      LocationReturnID: LocationFromID,
    })
  },
  /** One of each kind about the last delivery. */
  'TRAHANG-1'(trip) {
    const stop = trip.record.ListLocation.at(-1)!
    const lines = trip.record.ListGroupProduct.filter(({ CATLocationToID }) => CATLocationToID === stop.LocationID)
    const goods = lines.map(line => ({
      ...line,
      LocationToName: line.LocationFromName,
      PackingName: line.Unit,
      Quantity: 5,
      QuantityReturn: 5,
      QuantityBBGN: line.QuantityBBGN! - 5,
    }))
    const statuses = Object.values(requestStatus)
    const unlisted: number[] = [
      requestKind.redeliverSameDay,
      requestKind.missingDocuments,
      requestKind.editCompletedTrip,
    ]
    const kinds = Object.values(requestKind).filter(kind => !unlisted.includes(kind))
    kinds.forEach((TypeOfRequestID, i) => {
      const request = addRequest(trip, { TypeOfRequestID, OPSLocationID: stop.ID, orders: [lines[0].OrderID], goods })
      request.StatusID = statuses[i % statuses.length]
    })
  },
}

/** The requests of a trip, oldest first. */
export function requestsOf(trip: Trip): StopRequest[] {
  if (!requestsByTrip.has(trip)) {
    requestsByTrip.set(trip, [])
    samples[trip.record.Code]?.(trip)
  }
  return requestsByTrip.get(trip)!
}

interface Asked extends Pick<
  StopRequest,
  | 'TypeOfRequestID'
  | 'OPSLocationID'
  | 'ReasonID'
  | 'ReasonNote'
  | 'LocationReturnID'
  | 'ETAFrom'
  | 'ETATo'
  | 'ListOrder'
> {
  orders: number[]
  goods?: object[]
}

export function addRequest(trip: Trip, { orders, goods = [], ...asked }: Asked): StopRequest {
  const requests = requestsOf(trip)
  const ID = trip.record.ID * 100 + requests.length + 1
  const lines = trip.record.ListGroupProduct.filter(({ OrderID }) => orders.includes(OrderID))
  const request = {
    ...asked,
    ID,
    Code: `DN${ID}`,
    StatusID: requestStatus.waiting,
    CreatedDate: new Date().toISOString(),
    ListOrderID: orders,
    ListOrderCode: distinct(lines.map(({ OrderCode }) => OrderCode!)),
    ListGroupProduct: goods,
  }
  requests.push(request)
  return request
}

/** One tenant numbers the status of a request differently on goods lines, and notes there what was allowed. */
const hasOwnScale = ({ site }: Trip) => site === 'meridox'
const ownScale: Record<number, number | undefined> = { [requestStatus.waiting]: 1, [requestStatus.processing]: 2 }

/** The fields that tell on goods lines which request covers their order. A request that was refused or withdrawn covers none. */
function marksOf(trip: Trip, { TypeOfRequestID }: StopRequest, StatusID: number): Partial<DITOGroupProduct> {
  if (TypeOfRequestID === requestKind.editCompletedTrip)
    return {
      StatusActionRequestEditExceedLimitByOrder: StatusID,
      StatusActionRequestEditExceedLimitLocationTo: StatusID,
    }
  const standing = hasOwnScale(trip) ? (ownScale[StatusID] ?? 0) : StatusID < requestStatus.refused ? StatusID : 0
  const outcome = hasOwnScale(trip) && StatusID === requestStatus.approved ? { StatusActionID: TypeOfRequestID } : {}
  return { TypeOfActionRequestID: standing ? TypeOfRequestID : 0, StatusActionRequestID: standing, ...outcome }
}

export function setStatus(trip: Trip, request: StopRequest, StatusID: number) {
  request.StatusID = StatusID
  const marks = marksOf(trip, request, StatusID)
  for (const line of trip.record.ListGroupProduct)
    if (request.ListOrderID.includes(line.OrderID)) Object.assign(line, marks)
  const stop = trip.record.ListLocation.find(({ ID }) => ID === request.OPSLocationID)
  if (stop && request.TypeOfRequestID === requestKind.confirmShortDelivery)
    stop.HasActiveActionRequestConfirmOTP = StatusID < requestStatus.approved
}

const insteadOfDelivery: Record<number, Instead | undefined> = {
  [requestKind.cancelDelivery]: 'nothing',
  [requestKind.redeliverSameTrip]: 'sameTrip',
  [requestKind.redeliverOtherDay]: 'fromStock',
  [requestKind.redeliverOtherTrip]: 'otherTrip',
}

/** Stores the delivered quantity of a line, and the cash that is due for it. */
export const countDelivered = (line: DITOGroupProduct, QuantityBBGN = 0) =>
  Object.assign(line, {
    QuantityBBGN,
    CODBBGN: ((line.CODUnitPrice ?? 0) * QuantityBBGN * (100 + (line.Tax ?? 0))) / 100,
  })

/** Does what was allowed, order by order. For one tenant all orders stay at their stop, also those that are not delivered. */
function allowByOrder({ record }: Trip, { TypeOfRequestID, ListOrder = [] }: StopRequest) {
  for (const { ID, CODBBGN, LocationReturnID, ListGroupProduct = [] } of ListOrder) {
    const counted = ListGroupProduct as Pick<DITOGroupProduct, 'ID' | 'QuantityBBGN'>[]
    const LocationReturnName = warehouses.find(({ id }) => id === LocationReturnID)?.name
    for (const line of record.ListGroupProduct.filter(({ OrderID }) => OrderID === ID)) {
      const goods = counted.find(goods => goods.ID === line.ID)
      if (goods) countDelivered(line, goods.QuantityBBGN)
      Object.assign(
        line,
        LocationReturnName && { LocationReturnID, LocationReturnName },
        CODBBGN && { IsCODEdited: true, CODEdited: Number(CODBBGN) },
      )
      if (TypeOfRequestID === requestKind.cancelDelivery) line.IsCancelDelivery = true
    }
  }
}

/** The dispatcher has decided: what he allows is done at once. */
export function answerRequest(trip: Trip, request: StopRequest, StatusID: number) {
  const isAllowed = StatusID === requestStatus.approved && request.StatusID !== StatusID
  setStatus(trip, request, StatusID)
  if (!isAllowed) return
  if (request.TypeOfRequestID === requestKind.editCompletedTrip)
    return correct(trip, request.ListGroupProduct as Correction[], 1)
  if (hasOwnScale(trip)) return allowByOrder(trip, request)
  // The order may stand at a later stop by now.
  const line = trip.record.ListGroupProduct.find(({ OrderID }) => request.ListOrderID.includes(OrderID))
  const stop = trip.record.ListLocation.find(({ ID }) => ID === (line?.OPSLocationID || request.OPSLocationID))
  const instead = insteadOfDelivery[request.TypeOfRequestID]
  if (stop && instead) endDelivery(trip, stop, instead, { orders: request.ListOrderID })
  if (request.TypeOfRequestID === requestKind.returnSameOrder)
    returnWithinOrder(trip, request.ListGroupProduct as ReturnedLine[])
  if (request.TypeOfRequestID === requestKind.returnOtherOrder)
    addReturns(trip, stop?.LocationID, request.ListGroupProduct!)
}
