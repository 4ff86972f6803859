/** What customers say of their trips. */

/** `RatingStatusID`. With any other value the trip waits for its rating. */
export const ratingStatus = { closed: 0, rated: 2 } as const

/** What is rated by itself: punctuality, care. It goes back with whatever the server put in. */
export interface Criterion {
  Name: string
  /** 0: not yet. */
  Rating: number
}

/** What has been said of a trip. It goes back whole. */
export interface CustomerRating {
  RatingStatusID?: number | null
  Rating?: number | string | null
  RatingNote?: string | null
  ReasonRatingID?: number | null
  ListReason?: Criterion[] | null
}

/** What a trip gets when it is rated. */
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
  /** Stars have to be more than these. */
  MinScore?: number | null
  ListOrder?: { OrderID: number; OrderCode: string }[] | null
}
