import type { ServerDate, ServerReply } from './reply'

/** A working day of a truck that is rented out with its driver. */

export const shiftStatus = { running: 98, completed: 99, approved: 100 } as const

export interface ItemRental {
  /** The number of its delivery trip too; not above 0, there is no shift. */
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
  /** Its route. */
  Note?: string | null
  /** Of the sales staff, with the confirmation of the start and with that of the end. */
  Note3?: string | null
  Note4?: string | null
  /** The driver's. */
  Note5?: string | null
  /** He is there. */
  ETD?: ServerDate
  /** The sales staff have confirmed the start. */
  ApprovedDate?: ServerDate
  /** He has left, is back at the depot, has finished work. */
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
  /** He came late. */
  IsLate?: boolean
  /** The start can be confirmed while there is none; with 1 it has been, and its note shows. */
  PHTGroupOfLocationID?: number | null
  StatusTroubleName?: string
  /** The odometer has to be photographed. */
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
