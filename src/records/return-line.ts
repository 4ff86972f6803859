/** Goods that a driver takes back: the server generates the lines, lists and stores them, and he fills them in. */
export interface ReturnLine {
  ID?: number
  /** The place that they are taken from. */
  CATLocationFromID?: number
  /** The return that the line belongs to, once there is one. */
  ReturnID?: number | null
  /** The stock that they go to. */
  LocationToID?: number
  LocationToName?: string
  GroupOfProductID?: number
  GroupOfProductName?: string
  ProductID?: number
  ProductName?: string
  ProductCode?: string
  Quantity?: number | null
  PackingID?: number
  PackingName?: string
  ListPacking?: Packing[] | null
  /** The goods go to this stand, if the flag says so. */
  ReturnLocationID?: number | null
  ReturnLocationName?: string | null
  IsReturnLocation?: boolean
  /** The line's number among those that were filled in together, from 1 on. */
  TmpID?: number
  /** Collected on the phone, and not yet saved. */
  IsNew?: boolean
  QuantityBBGN?: number | null
}

export interface Packing {
  PackingID: number
  PackingName: string
}
