import type { ServerDate, ServerReply } from './reply'

/** A working day of a truck that is rented out with its driver. */

export const shiftStatus = { running: 98, completed: 99, approved: 100 } as const

export interface ItemRental {
  /** The number of the shift and of its delivery trip. Not above 0: there is no shift. */
  ID: number
  Code?: string
  StatusID?: number
  StatusName?: string
  CustomerID?: number
  CustomerName?: string
  VehicleID?: number
  VehicleCode?: string
  DriverName?: string
  /** Who uses the truck at the customer's; nobody when it is not above 0. */
  CUSDriverID?: number | null
  CUSDriverName?: string | null
  /** The route. */
  Note?: string | null
  /** Notes of the sales staff: when they confirm the start, and when they confirm the end. */
  Note3?: string | null
  Note4?: string | null
  /** The driver's note. */
  Note5?: string | null
  /** When the driver came to the customer's. */
  ETD?: ServerDate
  /** The sales staff have confirmed the start. */
  ApprovedDate?: ServerDate
  /** When the driver set off, was back at the depot, and finished work. */
  ETDRequest?: ServerDate
  ETARequest?: ServerDate
  ETA?: ServerDate
  KMStart?: number | null
  KMEnd?: number | null
  /** Overtime in minutes, before the day and after it. */
  DOStart?: number | null
  DOEnd?: number | null
  ExIsOverNight?: boolean
  /** The dinner break. */
  DateStart?: ServerDate
  DateEnd?: ServerDate
  /** The driver came late. */
  IsLate?: boolean
  /** Empty: the sales staff can confirm the start. 1: they have, and their note shows. */
  PHTGroupOfLocationID?: number | null
  StatusTroubleName?: string
  /** The odometer has to be photographed, at the start and at the end. */
  IsMobileTruckRentalTripConstraintPODStart?: boolean
  IsMobileTruckRentalTripConstraintPODComplete?: boolean
  ListLocation?: RentalPoint[] | null
}

/** A point of the shift's timeline. */
export interface RentalPoint {
  ID: number
  TypeOfTOLocationName?: string
  DateCome?: ServerDate
  KM?: number | null
  Note?: string | null
}

export interface ItemDinner {
  ID?: number
  DITOMasterID?: number
  DateStart?: ServerDate
  DateEnd?: ServerDate
}

export interface RentalReply extends ServerReply {
  ID?: number
  /** What the odometer showed last. */
  DataNumber?: number
}
