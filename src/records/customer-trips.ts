import type { COTOLocation, COTOMaster } from './container'
import type { TripToRate } from './customer-ratings'
import type { DITOLocation, DITOMaster } from './distribution'
import type { DITOGroupProduct } from './goods-lines'
import type { ServerDate } from './reply'
import type { TripListRow } from './trip-list'

/** Trips as the customers see them whose goods they carry. */

export interface CustomerTripRow extends TripListRow {
  /** The customer of the trip's orders. */
  OrderCustomerShortName?: string | null
  /** Its orders' codes, with commas between them. */
  OrderCode?: string | null
  VehicleNote3?: string | null
  /** What is still to be signed. */
  EPODMessage?: string | null
  /** The customer may rate the trip, with more stars than `MinScore`. */
  IsCanRating?: boolean
  MinScore?: number | null
  ListTripNeedToRating?: TripToRate[] | null
}

interface CustomerTrip {
  /** The number of the switchboard. */
  ContactTel?: string | null
  DriverTel?: string | null
  VehicleGPSCode?: string | null
  ETD?: ServerDate
  ATD?: ServerDate
  ATA?: ServerDate
  /** How far the trip is. It decides the colour of the vehicle on the map. */
  StatusID?: number
  TypeOfVehicleID?: number
}

export interface CustomerDITOMaster extends DITOMaster, CustomerTrip {
  CustomerID?: number
  VehicleGPSCode?: string
  StatusOfDITOMasterName?: string
  // Totals: planned, carried (`Transfer`), received (`BBGN`).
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
  /** What is done at the stop. */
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
  /** The product's name on the invoice. */
  UserDefine1?: string
  /** The place that it goes to, as `LocationID` of its stop. */
  OPSLocationToID?: number
  /** The partner who hands the goods over; `PartnerID` receives them. */
  PartnerFromID?: number
  /** A second number of the line. Changes to its returned quantity are posted with it. */
  OPSProductID?: number
  /** The line's electronic document: 1 it has been made, above 1 it is signed. */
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
