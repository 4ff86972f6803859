import type { ServerDate, ServerReply } from './reply'
import type { CheckedTrip } from './vehicle-checks'
import type { OrderLine } from './warehouse'

/** What a carrier builds trips with. */
export interface VendorData extends ServerReply {
  ListVehicle?: VendorVehicle[] | null
  ListDriver?: VendorDriver[] | null
  /** Where the carrier's trips begin. */
  LocationFromName?: string | null
}
export interface VendorVehicle {
  ID: number
  RegNo?: string
}
export interface VendorDriver {
  Value: number
  Text?: string
}

/** A trip of a carrier, as its lists have it. */
export type VendorTrip = Omit<CheckedTrip, 'ListOPSGroupProduct'>

/** A trip that takes more goods. */
export interface OpenTrip extends VendorTrip {
  DITOMasterID: number
  CATDriverID?: number | null
  ETA?: ServerDate
}

/** A trip as it is sent: `MasterID` is -1 for a new one. */
export interface BuiltTrip {
  MasterID: number
  VehicleID: number
  ETD?: Date | ServerDate
  ETA?: Date | ServerDate
  RegisterCode: string
  CATDriverID?: number
  ListDetails: OrderLine[]
}
