/*
 * Shows and stores what a customer thinks of a trip, be it a container trip or another. Both
 * storing operations bring their body into the shape of a `CustomerRating` and end in `rate`,
 * which finds the trip, checks its present rating and only then writes to `customerRatings`.
 */
import type { CustomerRated, CustomerRating } from '../../../src/records/customer-ratings.ts'
import { findContainerTrip } from '../../data/container.ts'
import { customerRatings, ratingOf } from '../../data/customer-orders.ts'
import { findTrip } from '../../data/distribution.ts'
import type { Operations, Request } from '../../tenant.ts'

const find = (request: Pick<Request, 'tenant' | 'account'>, id?: number) =>
  findTrip(request, id) ?? findContainerTrip(request, id)

/** A trip gets its stars once. The note beside them may be changed. */
function rate({ tenant, account }: Pick<Request, 'tenant' | 'account'>, id: number, rating: CustomerRating) {
  const trip = find({ tenant, account }, id)
  if (!trip) return { Error: 'Chuyến không còn tồn tại.' }
  const { RatingStatusID, Rating } = ratingOf(tenant, trip)
  if (RatingStatusID === 0) return { Error: 'Chuyến chưa hoàn tất.' }
  // Compared as numbers, so "4" equals 4. With 4 stars stored, sending 4 again with a new note
  // passes, and 5 is refused.
  if (Rating && Number(Rating) !== Number(rating.Rating)) return { Error: 'Chuyến đã được đánh giá.' }
  // Replaces the whole entry, so a note or reason that is left out does not survive from the
  // earlier one.
  customerRatings(tenant).set(id, rating)
  return {}
}

/** Customers rate their trips. */
export const customerRating: Operations = {
  Customer_Order_Master_Rating({ body: { filter }, ...request }: Request<{ filter: { TOMasterID?: number } }>) {
    const trip = find(request, filter.TOMasterID)
    // An unknown trip gets status 0, which `rate` reads as not completed, instead of an error.
    return trip ? { TOMasterID: filter.TOMasterID, ...ratingOf(request.tenant, trip) } : { RatingStatusID: 0 }
  },
  Customer_TOMaster_Action: ({
    body: { action },
    ...request
  }: Request<{ action: { TOMasterID: number; DistributionItem: CustomerRated } }>) => {
    const { NumStar, RateNote, ReasonRatingID } = action.DistributionItem
    return rate(request, action.TOMasterID, { Rating: NumStar, RatingNote: RateNote, ReasonRatingID })
  },
  Customer_TOMaster_Action_Rating: ({
    body: { action },
    ...request
  }: Request<{ action: CustomerRating & { TOMasterID: number } }>) => rate(request, action.TOMasterID, action),
}
