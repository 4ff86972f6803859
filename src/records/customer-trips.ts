import type { COTOLocation, COTOMaster } from './container'
import type { TripToRate } from './customer-ratings'
import type { DITOLocation, DITOMaster } from './distribution'
import type { DITOGroupProduct } from './goods-lines'
import type { ServerDate } from './reply'
import type { TripListRow } from './trip-list'

/** Trips as those have them whose goods they carry. */

export interface CustomerTripRow extends TripListRow {
  /** Of its orders. */
  OrderCustomerShortName?: string | null
  /** Its orders' codes, with commas between them. */
  OrderCode?: string | null
  VehicleNote3?: string | null
  /** What is still to be signed. */
  EPODMessage?: string | null
  /** The customer may say how he found it; the stars have to be more than `MinScore`. */
  IsCanRating?: boolean
  MinScore?: number | null
  ListTripNeedToRating?: TripToRate[] | null
}

interface CustomerTrip {
  /** The switchboard. */
  ContactTel?: string | null
  DriverTel?: string | null
  VehicleGPSCode?: string | null
  ETD?: ServerDate
  ATD?: ServerDate
  ATA?: ServerDate
  /** How far it is, as its vehicle on the map tells. */
  StatusID?: number
  TypeOfVehicleID?: number
}

export interface CustomerDITOMaster extends DITOMaster, CustomerTrip {
  CustomerID?: number
  VehicleGPSCode?: string
  StatusOfDITOMasterName?: string
  // Planned, carried, received.
  TonTotal?: number
  CBMTotal?: number
  QuantityTotal?: number
  TonTransferTotal?: number
  CBMTransferTotal?: number
  QuantityTransferTotal?: number
  TonBBGNTotal?: number
  CBMBBGNTotal?: number
  QuantityBBGNTotal?: number
  TotalBox?: number
  ListLocation: CustomerDITOLocation[]
  ListGroupProduct: CustomerGoodsLine[]
  ListGroupProductReturn: CustomerGoodsLine[]
}

interface CustomerStop {
  /** What is done there. */
  TypeOfLocationName?: string
  /** The customer has confirmed what he received. */
  IsCustomerConfirmed?: boolean
}

export interface CustomerDITOLocation extends DITOLocation, CustomerStop {
  /** The customer has confirmed what he handed over, and whether he has to. */
  IsCustomerStockConfirmed?: boolean
  IsConfirmStockProductTransferRequired?: boolean
  /** The driver reads a code here, off the customer's phone. */
  IsShowQRCode?: boolean
  IsCancelDelivery?: boolean
}

export interface CustomerGoodsLine extends DITOGroupProduct {
  ProductPackingName?: string
  /** On the invoice. */
  UserDefine1?: string
  /** The place that it goes to, as `LocationID` of its stop. */
  OPSLocationToID?: number
  /** Who hands the goods over, as `PartnerID` receives them. */
  PartnerFromID?: number
  /** The line by another of its numbers: what comes back of it is changed by that. */
  OPSProductID?: number
  /** Its electronic document: 1 has been made, more is signed. */
  DITOPODStatusID?: number | null
}

export interface CustomerCOTOMaster extends COTOMaster, CustomerTrip {
  StatusOfCOTOMasterName?: string
  ContainerNo?: string | null
  PackingName?: string
  ListLocation: CustomerCOTOLocation[]
}

export interface CustomerCOTOLocation extends COTOLocation, CustomerStop {
  /** The kind in more detail than `isCheck`: 1 to 16, as the map draws it. */
  TypeID?: number
}
