import type { CustomerTripRow } from '@/records/customer-trips'
import type { OrderTrip } from '@/records/customer-orders'
import { ratingStatus, type CustomerRating, type TripToRate } from '@/records/customer-ratings'
import type { Reason } from '@/flows/ask'
import type { SysSetting } from '@/records/settings'
import { apiService } from '@/services/api/api.service'
import { read, unrefused, type ReadOptions } from '@/services/api/read'
import { refuse } from '@/services/api/refuse'
import { write } from '@/services/api/write'
import { dialogService } from '@/services/dialogs/dialog.service'
import { asker } from '@/services/dialogs/layers'
import { goState } from '@/services/navigation'
import { changedIn } from '@/trips/made'
import { reasonsOf } from '@/trips/reasons'
import { askRating, type AskRating, type GivenRating } from './ask-rating'

const { DOD } = apiService.url

/** The fields by which the server finds a rated trip. */
interface RatedTrip {
  IsRatingTrip?: true
  TOMasterID?: number
  OrderID?: number
  OPSContainerID?: number
}

/** Loads something optional. After a failure, which `tell` may report, the answer is `none`. */
async function orNone<Answer>(
  ask: (how: ReadOptions) => Promise<Answer | null | undefined>,
  none: Answer,
  tell: (error: unknown) => unknown,
): Promise<Answer | undefined> {
  const { hasLeft } = asker()
  let hasFailed = false
  const answer = await ask({
    loads: true,
    async failed(error) {
      await tell(error)
      hasFailed = true
    },
  })
  if (hasFailed) return hasLeft() ? undefined : none
  return answer === null ? none : answer
}

/** The earlier rating, or an empty one if it can't be loaded. Undefined: the user has left the screen. */
const previousRating = (filter: RatedTrip, tell: (error: unknown) => unknown) =>
  orNone(how => read<CustomerRating>(DOD.Customer_Order_Master_Rating, { filter }, how), {}, tell)

const givenIn = ({ RatingStatusID, Rating, RatingNote }: CustomerRating) => ({
  isRated: RatingStatusID === ratingStatus.rated,
  stars: Number(Rating ?? 0),
  note: (RatingNote ?? '').trim(),
})

/** Keeps a rating from being posted twice. `before` is the record from which it is made. */
const rateOnce = (filter: RatedTrip, sent: GivenRating, before: CustomerRating) => ({
  subject: `rating of trip ${filter.TOMasterID} ${filter.OPSContainerID ?? ''}`,
  sent,
  find: changedIn({
    load: async () =>
      unrefused(await apiService.call<CustomerRating>({ url: DOD.Customer_Order_Master_Rating, data: { filter } })),
    part: givenIn,
    before: givenIn(before),
    isMade: ({ isRated, stars, note }) => isRated && stars === Number(sent.stars) && note === sent.note.trim(),
  }),
})

interface Saving {
  filter: RatedTrip
  /** The ID of the trip under which the rating is stored. */
  id?: number | null
  action: 'rateMasterTruck' | 'rateMasterCont'
  /** The trip's row in the list. */
  trip: object
  record: CustomerRating
  byCriteria?: boolean
  isRated?: boolean
  isForced?: boolean
}

const saveWith =
  ({ filter, id, action, trip, record, byCriteria, isRated, isForced }: Saving): AskRating['save'] =>
  (given, close) => {
    const { stars, note, reasonID, criteria } = given
    // A first rating must not go out twice. A changed note can: it only replaces the text.
    const once = isRated ? undefined : rateOnce(filter, given, record)
    /** A colleague may have rated the trip meanwhile. Then nobody could ever close a popup that demands it. */
    async function refusal(error: string) {
      await refuse(error)
      const now = isForced && (await previousRating(filter, () => {}))
      if (now && (now.RatingStatusID === ratingStatus.rated || now.RatingStatusID === ratingStatus.closed)) close()
    }
    if (byCriteria) {
      const rating = { Rating: stars, RatingNote: note, ListReason: criteria, ActionType: 'rating' }
      // The record has the trip's ID itself, unless it could not be loaded.
      const about = { ...filter, TOMasterID: id, ...record, IsRatingTrip: filter.IsRatingTrip }
      return write(DOD.Customer_TOMaster_Action_Rating, { action: { ...about, ...rating } }, { once, refusal })
    }
    const rated = { ...trip, NumStar: stars, RateNote: note, ReasonRatingID: reasonID }
    return write(
      DOD.Customer_TOMaster_Action,
      { action: { ActionType: action, TOMasterID: id, DistributionItem: rated } },
      { once, refusal },
    )
  }

/** Rates a trip of the list of trips: one of its rows, or a trip whose rating the server demands. */
export async function rateListedTrip(
  trip: CustomerTripRow | TripToRate,
  settings: SysSetting,
  isForced = false,
): Promise<boolean> {
  const { DITOMasterID, DITOMasterCode } = trip as TripToRate
  const TOMasterID = DITOMasterID ?? trip.ID!
  const TOMasterCode = DITOMasterCode ?? trip.Code ?? ''
  const byCriteria = settings.IsMobileCustomerRateByMultipleReason
  const remarks = byCriteria ? undefined : await reasonsOf('App_ReasonRatingTrip_List')
  if (!byCriteria && !remarks) return false
  const filter: RatedTrip = { IsRatingTrip: true, TOMasterID: trip.ID ?? TOMasterID }
  const record = await previousRating(filter, () => {})
  const isRated = record?.RatingStatusID === ratingStatus.rated
  // A trip that is rated already must not be asked for by force: the user could never close the popup.
  if (!record || record.RatingStatusID === ratingStatus.closed || (isForced && isRated)) return false
  return askRating({
    code: TOMasterCode,
    record,
    isRated,
    isForced,
    remarks,
    low: trip.MinScore,
    refused: trip.MinScore,
    contents: settings.CustomerRating || undefined,
    link: {
      text: 'Nhấp vào link để xem thông tin chi tiết của chuyến: ',
      code: TOMasterCode,
      open: () => goState('customer_distribution_detail', { masterID: TOMasterID }),
    },
    save: saveWith({
      filter,
      id: TOMasterID,
      action: 'rateMasterTruck',
      trip: { ...trip, TOMasterID, TOMasterCode, CustomerRatingData: record },
      record,
      byCriteria,
      isRated,
      isForced,
    }),
  })
}

const aboutOrder = 'Nhấp vào link để xem thông tin chi tiết chuyến của đơn hàng '

/** Rates a trip whose rating the server demands in the list of orders. */
export async function rateOrderedTrip(trip: TripToRate): Promise<boolean> {
  if ((trip.NumStar ?? 0) > 0) return false
  const remarks = await reasonsOf('App_ReasonRatingTrip_List')
  if (!remarks) return false
  const { DITOMasterID: masterID = 0, DITOMasterCode, ListOrder, MinScore } = trip
  const code = DITOMasterCode ?? ''
  const order = ListOrder?.[0]
  return askRating({
    code,
    record: {},
    isForced: true,
    remarks,
    low: MinScore,
    link: {
      text: aboutOrder,
      order: order?.OrderCode,
      code,
      open: () => goState('customer_truck_master_detail', { orderID: order?.OrderID, masterID: masterID! }),
    },
    save: saveWith({
      filter: { IsRatingTrip: true, TOMasterID: masterID! },
      id: masterID,
      action: 'rateMasterTruck',
      trip,
      record: {},
      isForced: true,
    }),
  })
}

/** Rates a trip on the page of an order, whose row has the state of the rating. */
export async function rateTripOfOrder(
  row: OrderTrip,
  { settings, orderCode, open }: { settings: SysSetting; orderCode: string; open(): unknown },
): Promise<boolean> {
  const { RatingStatusID, TOMasterID, OrderID, OPSContainerID, TOMasterCode } = row
  if (RatingStatusID === ratingStatus.closed) return false
  const byCriteria = settings.IsMobileCustomerRateByMultipleReason
  const tellFailure = (error: unknown) => dialogService.alertErr(error, true)
  const remarks = byCriteria
    ? undefined
    : await orNone<Reason[]>(how => reasonsOf('App_ReasonRatingTrip_List', how), [], tellFailure)
  if (!byCriteria && !remarks) return false
  const filter: RatedTrip = { OrderID, ...(TOMasterID && { TOMasterID }), ...(OPSContainerID && { OPSContainerID }) }
  const record = await previousRating(filter, tellFailure)
  if (!record) return false
  const isRated = RatingStatusID === ratingStatus.rated
  const code = TOMasterCode ?? ''
  return askRating({
    code,
    record,
    isRated,
    isClosed: isRated,
    remarks,
    refused: byCriteria ? undefined : settings.CustomerRating || undefined,
    contents: settings.CustomerRating,
    link: { text: aboutOrder, order: orderCode, code, open },
    save: saveWith({
      filter,
      id: TOMasterID,
      action: code.startsWith('D') ? 'rateMasterTruck' : 'rateMasterCont',
      trip: { ...row, OrderCode: orderCode, CustomerRatingData: record },
      record,
      byCriteria,
    }),
  })
}
