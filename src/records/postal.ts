/** What a postal trip carries: a list of sealed bags (BD10), or a bag on a form of its own, which `PackageType` names. */
export interface PostalBag {
  /** Absent until the server has it. */
  ID?: number
  Code: string
  PackageType?: string | null
  /** 1 on board, 2 handed over, 3 on its way to another vehicle. */
  StatusID?: number
  SortOrder?: number
  /** The post offices that closed it and are to receive it: their codes, their places, and the stops where it was scanned. */
  LocationFromCode?: string
  LocationToCode?: string
  LocationFromID?: number
  LocationToID?: number
  ReferOPSLocationFromID?: number | null
  ReferOPSLocationToID?: number | null
  /** Bags, letters and parcels in them, and kilograms, real and converted. */
  QuantityPackage?: number | null
  Quantity?: number | null
  KG?: number | null
  KGExchange?: number | null
  /** One QR code of several: its place among them, and their number. */
  PackageSortOrder?: number
  PackageTotal?: number
  /** On a form of its own. `StaffCode` is the postman's. */
  StaffCode?: string
  MailTripType?: string
  MailTripNumber?: string
  ServiceCode?: string
  Year?: string

  // Where other means of transport carry it on
  IsReturn?: boolean
  /** How many of its bags have been scanned. */
  QuantityPackageScan?: number
}

/** A single bag (BD8) of a list that other means of transport carry on. */
export interface SingleBag {
  ID?: number
  Code: string
  /** The list's `ID`. */
  PackageID?: number
}

/** A post office whose bags are handled at another one, on the way out or back. */
export interface PostalHub {
  LocationParentID: number
  IsReturn?: boolean
  LocationHubCode: string
}
