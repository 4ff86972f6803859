import type { ServerDate } from './reply'

/** What the main field of a registration holds. */
export const searchKind = { plate: 11, trip: 22, registration: 33 } as const
export type SearchKind = (typeof searchKind)[keyof typeof searchKind]

/** A vehicle that is registered for a turn at a dock. What was never filled in is absent. */
export interface ItemRegister {
  /** The vehicle's plate, or the number of its container. */
  RegNo: string
  /** The main field as it was typed; `searchKind` says what it holds. */
  RegNoInput: string
  /** A driver from outside. */
  IsOthers: boolean
  TypeOfDockID: number
  CATTypeOfDockID: number
  /** What the vehicle comes for. */
  CategoryBusinessID: number
  DriverName: string
  DriverTel: string
  DriverCard?: string
  /** Where the goods go. */
  LocationToName: string
  /** What the vehicle can carry. */
  Note1: string
  /** The driver's licence. */
  Note2: string
  /** For one tenant: the container's number. */
  Note4: string
  ContainerNo?: string
  /** The trip code by which the other fields are looked up. */
  MasterCodeInput?: string
  MasterCode?: string
  RegisterCode?: string
  QRCodeDockRegister?: string
  OPSLocationID?: number | string
  /** False only asks for what is registered under the code. */
  AllowUpdateDockRegister?: boolean
  Lat?: number
  Lng?: number
  CUSLocationID?: number
  CUSGateID?: number
  VendorID?: number
  VehicleID?: number
  VendorShortName?: string
  TypeOfGroupLoadingID?: number
  ListGroupProductID?: number[]
  CustomerID?: number
  CUSPartnerSupplierID?: number
  GroupOfVehicleID?: number
}

/** The answer to an offer of trips that can be combined. */
export interface CombineAnswer extends ItemRegister {
  ActionType: 'combine' | 'unCombine'
  CombineOPSLocationID?: number
  CombineTypeOfDockID?: number
  CombineCATTypeOfDockID?: number
}

/** A trip that can be combined with the one registered. */
export interface CombineTrip {
  MasterID: number
  MasterCode?: string
  /** The stop at which the trip picks up. */
  OPSLocationID: number
  ETD?: ServerDate
  ListLocationFrom?: { LocationName?: string }[] | null
  ListLocationTo?: { LocationName?: string }[] | null
  ListGroupProduct?: { GroupProductCode?: string }[] | null
  ProductTypeName?: string
  TimeSlotCode?: string
}

/** One registration, as its ticket tells of it. */
export interface DockTicket {
  StockName?: string
  StockAddress?: string
  /** Above 0 when it is for a trip. */
  DITOMasterID?: number | null
  OPSLocationID?: number
  /** The vehicle's place in the queue, and in the queue of those that go first. */
  SortCode?: string
  PriorityCode?: string
  RegisterDate?: ServerDate
  DITOMasterCode?: string
  MasterCode?: string
  DriverName?: string
  DriverAssistantName?: string
  DriverCard?: string
  RegNo?: string
  TonTranfer?: number | null
  ProductTypeName?: string
  TypeOfProductLoading?: string
  VendorCode?: string
  VendorShortName?: string
  VendorFullName?: string
  DockSchedulingFlowName?: string
  ShipmentTypeName?: string
  LocationToName?: string
  GroupProductName?: string
  QuantityString?: string
  TypeOfDockName?: string
  /** 2: its ticket is printed once. */
  TypeOfDockCustomID?: number
  Note1?: string
  Note2?: string
  IsOthers?: boolean
  TypeOfRegister?: string
  /** Who was called to the gate last. */
  SortCodeGateCalling?: string
  PriorityCodeGateCalling?: string
  RegisterCode?: string
  ListProduct?: { ProductName?: string; UserDefine8?: string | null }[] | null
}

/** What a registration answers: the ticket, or trips to combine first. */
export interface RegisterReply extends DockTicket {
  /** Empty: the registration is accepted. */
  Error?: string
  /** "Registered": the vehicle has a turn already, and this is its ticket. */
  ErrorCode?: string
  ListTrip?: CombineTrip[] | null
  /** The driver has to combine the trips; he can't decline. */
  IsForceCombineOtherTrips?: boolean
  IsForceCombineSameTrip?: boolean
  ListDockRegisterChild?: DockTicket[] | null
  IsShowPopupNote?: boolean
  TextPopupNote?: string
}

/** What a code, or a trip, fills into the form. */
export interface RegisteredData {
  Error?: string
  TypeOfDockID?: number
  CategoryBusinessID?: number
  VendorID?: number
  RegNo?: string
  DriverName?: string
  DriverTel?: string
  LocationToName?: string
  Note1?: string
  ContainerNo?: string
  Note2?: string
}

/** The warehouse whose docks these are. */
export interface Warehouse {
  LocationCode?: string
  LocationName?: string
  LocationLat?: number
  LocationLng?: number
}
