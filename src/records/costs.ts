import type { PODFile } from './files'

/** What a driver pays on the road, and gets back once the office has approved it. */

/** Approval state, `TroubleCostStatusID`. */
export const costStatus = { waiting: 237, rejected: 238, approved: 239 } as const

export interface TroubleItem {
  ID: number
  GroupOfTroubleID: number
  GroupOfTroubleName: string
  Cost?: number | null
  ApprovedCost?: number | null
  /** The driver's note, and the approver's. */
  Description?: string | null
  Note1?: string | null
  TroubleCostStatusID?: number
  TroubleCostStatusName?: string
  TroubleCostStatusColor?: string
  /** Above 0: the office has defined this cost, and the driver can't change it. */
  GroupOfTroubleDefindCostID?: number | null
  /** The leg of the trip that the cost belongs to; 0 is none. */
  RouteID?: number | null
  RouteName?: string
  /** The stop that the cost belongs to. */
  OPSLocationID?: number | null
  LocationName?: string
  MasterCode?: string
  ListFile?: CostFile[] | null
}

/** A photo of a cost. Of a photo that was stored earlier only the address is known. */
export type CostFile = Partial<PODFile> & { AttachmentFile?: string }

/** A kind of cost. */
export interface GroupOfTrouble {
  ID: number
  Name: string
  /** 38 on delivery trips, 39 on container trips. */
  TypeOfGroupTroubleID?: number
  /** The amount is one of fixed levels. */
  IsConfigPrice?: boolean
  ListConfigPrice?: PriceLevel[] | null
}

export interface PriceLevel {
  Name: string
  Price: number
}

/** A leg of the trip, as the office plans it. */
export interface OperatingLeg {
  ID: number
  Name: string
}

/** What a toll station took. */
export interface StationFee {
  ID: number
  LocationID: number
  LocationName?: string
  LocationAddress?: string
  Price?: number | null
  /** Tickets. */
  Quantity?: number | null
  Note?: string | null
  IsApproved?: boolean | null
  /** Recorded by the server itself. */
  IsAuto?: boolean
}

/** A vehicle that may take over goods of a running trip. */
export interface CoLoadTarget {
  RegNo: string
  DriverName?: string
  VehicleID: number
  CUSDriverID?: number
  /** The code of the vehicle's driver. Whoever hands goods over to him has to type it. */
  ConfirmCode?: string | null
}

/** A goods line that may change vehicles. */
export interface CoLoadLine {
  LocationToName?: string
  LocationToAddress?: string
  GroupOfProductName?: string
  Quantity?: number
  IsChoose?: boolean
}
