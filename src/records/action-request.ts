import type { ServerDate } from './reply'

/** What a driver asks the dispatcher for, by `TypeOfRequestID`. */
export const requestKind = {
  cancelDelivery: 11,
  partialDelivery: 22,
  redeliverSameDay: 32,
  redeliverOtherDay: 33,
  redeliverOtherTrip: 34,
  redeliverSameTrip: 35,
  missingDocuments: 44,
  adjustCOD: 55,
  partialDeliveryAndCOD: 66,
  editCompletedTrip: 78,
  returnDifference: 88,
  returnSameOrder: 89,
  returnOtherOrder: 90,
  confirmShortDelivery: 92,
} as const

/** How a request stands, by `StatusID`; the server alone changes it. Below `refused` it is open. */
export const requestStatus = { waiting: 10, processing: 15, approved: 20, refused: 25, withdrawn: 30 } as const

/** An order of a request. */
export interface RequestedOrder {
  ID: number
  OrderCode?: string
  ReasonID?: number | string
  ReasonNote?: string
  /** When it is to be delivered instead. */
  ETAFrom?: Date | string
  ETATo?: Date | string
  /** The stock that the goods go back to. */
  LocationReturnID?: number
  /** Cash that was collected, in whole dong as text. */
  CODBBGN?: string
  ListGroupProduct?: object[]
}

/** A request as the server keeps it. */
export interface ActionRequest {
  ID: number
  Code: string
  TypeOfRequestID: number
  StatusID: number
  ListOrderID?: number[] | null
  ListOrderCode?: string[] | null
  /** Set for a request on a container trip. */
  ContainerNo?: string
  /** The goods that are to go back. */
  ListGroupProduct?: RequestedGoods[] | null
  /** The fields from here on are filled in where the request is about a single order. */
  ReasonID?: number
  ReasonNote?: string
  LocationReturnID?: number | null
  ETAFrom?: string | null
  ETATo?: string | null
  CreatedDate?: string | null
}

export interface RequestedGoods {
  LocationToName?: string
  ProductCode?: string
  ProductName?: string
  PackingName?: string
  /** How much goes back: the first field on a delivery trip, the second on a container trip. */
  QuantityBBGN?: number
  QuantityReturn?: number
}

/** A request as the manager sees it who decides about it. The lists come only when the request is opened. */
export interface MonitorActionRequest {
  RequestID: number
  RequestCode: string
  TypeOfRequestID: number
  StatusID: number
  DriverName1?: string
  DITOMasterCode?: string
  /** The place from which the driver asked. */
  LocationName?: string
  CreatedDate?: ServerDate
  /** Where the goods go back to. */
  LocationReturnID?: number | null
  ListOrder?: RequestedOrder[] | null
  ListReason?: { ID: number; ReasonName: string }[] | null
  ListLocationReturn?: ReturnLocation[] | null
}

/**
 * A stock that goods can go back to. Its name stands in `Location` or in `LocationName`, depending on the operation.
 */
export interface ReturnLocation {
  ID: number
  Location?: string
  LocationName?: string
}
