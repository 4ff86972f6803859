/** Where a bag is, `StatusID`: on this vehicle, handed over at a stop, or gone over to another vehicle. */
export const bagStatus = { onBoard: 1, handedOver: 2, transferred: 3 } as const

/**
 * What a postal trip carries: a list of sealed bags (BD10), or a bag on a form of its own, which `PackageType` names.
 */
export interface PostalBag {
  /** Absent until the server has it. */
  ID?: number
  Code: string
  PackageType?: string | null
  /** See `bagStatus`. */
  StatusID?: number
  SortOrder?: number
  /**
   * The post offices that closed the bag and are to receive it: their codes, their places, and the stops where it was
   * scanned.
   */
  LocationFromCode?: string
  LocationToCode?: string
  LocationFromID?: number
  LocationToID?: number
  ReferOPSLocationFromID?: number | null
  ReferOPSLocationToID?: number | null
  /** The number of bags, the number of letters and parcels in them, and the weight in kilograms, real and converted. */
  QuantityPackage?: number | null
  Quantity?: number | null
  KG?: number | null
  KGExchange?: number | null
  /** For a list that needs several QR codes: which one this is, and how many there are. */
  PackageSortOrder?: number
  PackageTotal?: number
  /** Fields of a bag on a form of its own. `StaffCode` is the postman's. */
  StaffCode?: string
  MailTripType?: string
  MailTripNumber?: string
  ServiceCode?: string
  Year?: string

  // Fields of a list that other means of transport carry on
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
