/** What customers say of their trips. */

/** `RatingStatusID`. With any other value the trip waits for its rating. */
export const ratingStatus = { closed: 0, rated: 2 } as const

/**
 * One thing that gets stars of its own, such as punctuality. It is sent back with all fields that the server has put
 * in.
 */
export interface Criterion {
  Name: string
  /** 0: not rated yet. */
  Rating: number
}

/** A customer's rating of a trip. It is sent back with all its fields. */
export interface CustomerRating {
  RatingStatusID?: number | null
  Rating?: number | string | null
  RatingNote?: string | null
  ReasonRatingID?: number | null
  ListReason?: Criterion[] | null
}

/** The fields that a trip gets when it is rated. */
export interface CustomerRated {
  NumStar?: number | null
  RateNote?: string | null
  ReasonRatingID?: number
  CustomerRatingData?: CustomerRating
}

/** A trip that has to be rated. The first row of a list carries all of them. */
export interface TripToRate extends CustomerRated {
  ID?: number | null
  Code?: string | null
  DITOMasterID?: number | null
  DITOMasterCode?: string | null
  /** The customer has to give more stars than this. */
  MinScore?: number | null
  ListOrder?: { OrderID: number; OrderCode: string }[] | null
}
