import type { COTOContainer, COTOLocation, COTOMaster } from './container'
import type { DITOLocation, DITOMaster } from './distribution'
import type { DITOGroupProduct } from './goods-lines'
import type { ServerDate } from './reply'

/** A trip as managers see it, with fields that its driver doesn't get. */
interface ManagedTrip {
  /** 1: cancelled. */
  StatusCanceledID?: number | null
  /** On a container trip, below 0: the firm drives it itself. */
  VendorID?: number | null
  DriverTel1?: string
  ETD?: ServerDate
  ETA?: ServerDate
  ATD?: ServerDate
  ATA?: ServerDate
}

export interface ManagerCOTOMaster extends COTOMaster, ManagedTrip {
  /** The main driver and the second one: the firm's own (the second is `DriverID2`), and a vendor's. */
  DriverID1?: number | null
  CUSDriverID1?: number | null
  CUSDriverID2?: number | null
  /** Drives the new vehicle if nobody was chosen when the trip changed it. Without this one `CUSDriverID` does. */
  FLMDriverID?: number | null
  VehicleGPSCode?: string
  ListLocation: ManagerCOTOLocation[]
  ListContainer: ManagerCOTOContainer[]
}

export interface ManagerCOTOContainer extends COTOContainer {
  /** The kind of container. */
  PackingID?: number
}

interface ManagerCOTOLocation extends COTOLocation {
  /** The position in which the stop was reached. */
  SortOrderReal?: number | null
  TypeOfLocationName?: string
}

export interface ManagerDITOMaster extends DITOMaster, ManagedTrip {
  CATDriverID?: number | null
  /** The co-driver, and the loader. */
  CATDriverID2?: number | null
  CATDriverID3?: number | null
  /** When the trip gets another vehicle, its orders may get that vehicle's type. */
  IsFTLAllowUpdateORDTypeOfVehicle?: boolean
  ListLocation: ManagerDITOLocation[]
  ListGroupProduct: ManagerDITOGroupProduct[]
  ListGroupProductReturn: ManagerDITOGroupProduct[]
}

export interface ManagerDITOLocation extends DITOLocation {
  /** What the driver has to know before he loads or delivers here. */
  Note3?: string | null
}

/** An order line of a managed trip. Goods that come back are lines too. */
export interface ManagerDITOGroupProduct extends DITOGroupProduct {
  /**
   * Numbers of the line: its own, that of its product (quantities are saved with it), and that of the order line that
   * it was split from.
   */
  OPSGroupProductID?: number
  OPSProductID?: number
  OrderGroupProductID?: number | null
  ProductPackingID?: number
  /** 1 weight, 2 volume, 3 count. */
  PackingType?: number
  /** How much of the order's product is not on any trip yet. */
  OrderPlanningQuantity?: number | null
  ListOrderPlanningProductID?: number[] | null
  /** Another product may take its place. */
  IsAllowChangeProduct?: boolean
  IsUrgent?: boolean
  /** The customer's partners at both ends, and their points. */
  CusPartFromID?: number | null
  CusPartToID?: number | null
  CusLocationFromID?: number | null
  CusLocationToID?: number | null
  /** When the goods were taken on board, and when they were handed over. */
  DateFromCome?: ServerDate
  DateToLeave?: ServerDate
  /** The goods go by way of a hub. */
  IsHub?: boolean | null
  UserDefine5?: string | null
}
