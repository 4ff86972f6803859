import type { ServerDate } from './reply'

/** Whether a vehicle's tracker reports, and whether it may run. */
export interface GpsCheckRow {
  RegNo: string
  /** 1 and 2: the vehicle may run; 3 and 4: it may not. Only with 1 can its position be seen. */
  StatusID: number
  GPSCode?: string
}

/** Where a tracker was last. */
export interface NewestPosition {
  Lat?: number
  Lng?: number
  GPSDate?: ServerDate
}

export interface TripCheckRow {
  RegNo: string
  /** 0: no such vehicle; 1: it has a trip; 2: it has none yet. */
  StatusID: number
  MasterID?: number
  MasterCode?: string
}

/** A trip as it is shown to those who check whether a vehicle may enter. */
export interface CheckedTrip {
  MasterCode: string
  VehicleCode?: string
  StatusCode?: string
  /** The code under which the trip is registered for the transport. */
  RegisterCode?: string | null
  ETD?: ServerDate
  ListLocation?: { ID: number; LocationName: string; IsStock?: boolean; DateComeEstimate?: ServerDate }[] | null
  ListOPSGroupProduct?: { OrderCode: string; ProductName?: string; QuantityPlan?: number; Unit?: string }[] | null
}
