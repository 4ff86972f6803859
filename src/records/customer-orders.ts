import type { CustomerRated, TripToRate } from './customer-ratings'
import type { ServerDate } from './reply'
import type { TripListStop } from './trip-list'

/** How far an order is, `TypeStatusID`; its trips count in the same way. */
export const orderStatus = { created: 1, scheduled: 2, moving: 3, delivered: 4 } as const

/** An order in the list of its customer. */
export interface CustomerOrder {
  ID: number
  Code: string
  Note?: string | null
  TypeStatusID: number
  RequestDate?: ServerDate
  ATD?: ServerDate
  CustomerShortName?: string | null
  ServiceOfOrderName?: string | null
  LocationFromName?: string | null
  LocationToName?: string | null
  ListLocation?: TripListStop[] | null
  ListTripNeedToRating?: TripToRate[] | null
}

/** How far a trip of an order is, `TypeOfCheckStatus`. With the first two values there is no trip yet. */
export const orderTripStatus = { unsent: -1, unplanned: 0, scheduled: 1, moving: 2, delivered: 3 } as const

/** A trip that carries an order. While the order has no trip, the row is a line of its goods. */
export interface OrderTrip extends CustomerRated {
  TypeOfCheckStatus: number
  OrderID: number
  TOMasterID?: number | null
  TOMasterCode?: string | null
  /** Only a container trip has one. */
  OPSContainerID?: number | null
  ETD?: ServerDate
  ATD?: ServerDate
  VehicleCode?: string | null
  RomoocRegNo?: string | null
  DriverName?: string | null
  VendorShortName?: string | null
  /** Stars given, and whether it can be rated: see `ratingStatus`. */
  Rating?: number | null
  RatingStatusID?: number | null
  // Fields of the goods line
  ProductCode?: string | null
  ProductName?: string | null
  ORDGroupETA?: ServerDate
  Quantity?: number | null
  TypeOfPacking?: string | null
  ORDGroupNote1?: string | null
  LocationFromName?: string | null
  LocationToName?: string | null
}
