import type { ServerDate } from './reply'

/**
 * Where a vehicle's turn at the docks of a warehouse stands. One series of numbers serves guard, driver and manager.
 */
export const VEHICLE_STATUS = {
  /** Registered, and still before the gate. */
  REGISTRY: 1023,
  /** Through the gate. Where the yard has a weighbridge, it waits for that. */
  WAITING_WEIGHT: 1022,
  OPEN: 1024,
  /** Called to a dock. */
  WAITING: 1025,
  GATE_IN: 1026,
  LOADING: 1027,
  /** Left the dock, and not yet the yard. */
  LOADING_COMPLETE: 1028,
  GATE_OUT: 1029,
  CANCELLED: 1030,
} as const

/** A turn as the guard at the gate sees it. */
export interface GateVehicle {
  ID: number
  /** The trip that the turn belongs to; above 0 when there is one. */
  DITOMasterID?: number | null
  VehicleRegNo?: string
  StatusID: number
  /** The vehicle's place in the queue. */
  SortCode?: string
  DockName?: string
  DriverName?: string
  DriverTel?: string
  DriverCard?: string
  TypeOfProductLoading?: string
  ContainerNo?: string
  LocationToName?: string
  CategoryBusinessName?: string
  CategoryBusinessCode?: string
  RegisterDate?: ServerDate
  RegWeight?: string
  /** Kilograms that have been issued. */
  TonLoad?: number | null
  InvoiceNo?: string
  DifferenceWeightPercent?: number | null
  /** How the approval of the weight difference stands, from 1 to 5. */
  StatusApproveDifferenceWeightID?: number | null
  StatusApproveDifferenceWeightName?: string
}

/** A field of the popup in which a weight difference is decided: whether it shows, and has to be filled in. */
export interface DecisionField {
  Field?: string
  IsRequired?: boolean | null
  IsHidden?: boolean | null
}

/** A product that may have caused a weight difference. */
export interface DifferenceProduct {
  TypeOfProductCode?: string
  TypeOfProductName?: string
  CUSProductID?: number | null
}

type Picture = string | { FilePath?: string; AttachmentFile?: string } | null

/** A decision that has been made about a weight difference. Servers name the same things in several ways. */
export interface ApprovalEntry {
  Level?: number | string | null
  ApproveLevel?: number | string | null
  CensorLevel?: number | string | null
  LevelID?: number | string | null
  ApproveLevelID?: number | string | null
  IsApproved?: boolean | null
  Approved?: boolean | null
  ActionType?: string | null
  StatusName?: string | null
  ReasonName?: string | null
  ReasonNote?: string | null
  FilePaths?: Picture[] | null
  Files?: Picture[] | null
  ListFilePath?: Picture[] | null
  ListFile?: Picture[] | null
  FilesList?: Picture[] | null
  FilePath?: string | null
  AttachmentFile?: string | null
}

/** A turn as its driver sees it. */
export interface DockRegisterTurn {
  ID: number
  StatusID: number
  StatusName?: string
  SortOrder?: number
  PriorityCode?: string
  RegisterDate?: ServerDate
  /** The vehicle's plate, or the number of its container. */
  RegNo?: string
  CustomerShortName?: string
  DriverName?: string
  MasterCode?: string
  StockName?: string
  DockName?: string
  DockSchedulingFlowID?: number
  DockSchedulingFlowName?: string
  TimeSlotCode?: string
  ShipmentTypeName?: string
  LocationExportName?: string
  LocationImportName?: string
  DITOMasterID: number
  OPSLocationID: number
  CATLocationID: number
}

/** A turn as the docks' manager sees it. */
export interface ScheduledTurn {
  ID: number
  DockRegisterStatusID: number
  DockID?: number | null
  /** The dock to which the vehicle is to be moved. */
  DockChangeID?: number
  DockLocationID?: number
  CusLocationID?: number
  DITOMasterID?: number | null
  RegNo?: string
  RegisterDate?: ServerDate
  SortCode?: string
  TypeOfDockName?: string
  /** The load, in this order: of an own vehicle, of one from outside, of the trip. */
  RegWeight?: number | string | null
  Note1?: number | string | null
  RegWeightKgTrip?: number | string | null
  LocationToProvince?: string
  LocationToName?: string
}

/** A dock with the plates of its vehicles, commas between them. */
export interface Dock {
  ID: number
  DockName: string
  CusLocationID: number
  DockLocationID: number
  TypeOfDockName?: string
  RegNoWaiting?: string
  RegNoGateIn?: string
  RegNoLoading?: string
  RegNoLoadingComplete?: string
}
