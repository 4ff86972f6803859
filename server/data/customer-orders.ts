/*
 * Shows orders and ratings from the customer's side, on top of the trips that the drivers work
 * with. Truck and container trips are put into one list, and orderSteps groups their orders by how
 * far they are; the index of a group then serves as the order's status. An order is tied to its
 * goods by its code, and its ID, origin and destination are read from the first of those goods.
 * Ratings lie in the tenant's data under the trip's ID and are looked up when a trip is shown or
 * its rating is asked for.
 */
import type { CustomerOrder, OrderTrip } from '../../src/records/customer-orders.ts'
import { ratingStatus, type CustomerRating, type TripToRate } from '../../src/records/customer-ratings.ts'
import type { DITOGroupProduct } from '../../src/records/goods-lines.ts'
import type { Request, Tenant } from '../tenant.ts'
import { ownCustomer } from './company.ts'
import { siteContainerTrips, type ContainerTrip } from './container.ts'
import { siteTrips, type Trip } from './distribution.ts'
import { orderSteps, type Order } from './orders.ts'
import { chosenTrips, customersOf, daysOf } from './site-trips.ts'

type Either = Trip | ContainerTrip
/**
 * Leaves out `customers`, because customerOrders sets that itself. It filters the orders by
 * customer once more afterwards, since a chosen trip can carry other customers' orders as well.
 */
type Window = Omit<Parameters<typeof chosenTrips>[1], 'customers'>

/** The sample customer's orders of a period, by how far they are. */
export const customerOrders = (tenant: Tenant, window: Window): Order<Either>[][] =>
  orderSteps(
    chosenTrips<Either>([...siteTrips(tenant), ...siteContainerTrips(tenant)], {
      ...window,
      customers: [ownCustomer.id],
    }),
  ).map(({ orders }) => orders.filter(({ customerID }) => customerID === ownCustomer.id))

/** What a customer has said of his trips, by their numbers. */
const ratings = () => new Map<number, CustomerRating>()
/**
 * One array is shared by all answers for unrated trips, so it must not be changed in place.
 */
const criteria = ['Đúng giờ', 'Thái độ tài xế', 'Hàng nguyên vẹn'].map((Name, i) => ({ ID: i + 1, Name, Rating: 0 }))

/**
 * Truck and container trips share this map, so their IDs must not overlap.
 */
export const customerRatings = (tenant: Tenant) => tenant.data(ratings)

/**
 * A stored rating wins whatever the trip's state is. It is returned as a copy marked as rated, so
 * the stored one keeps its own status. Without one, a completed trip gets 1 and any other is
 * closed.
 */
export function ratingOf(tenant: Tenant, { state, record }: Either): CustomerRating {
  const given = customerRatings(tenant).get(record.ID)
  if (given) return { ...given, RatingStatusID: ratingStatus.rated }
  return { RatingStatusID: state === 'completed' ? 1 : ratingStatus.closed, ListReason: criteria }
}

/** The own trips of the last days that are over and unrated. The latest comes first. */
const tripsToRate = (tenant: Tenant): TripToRate[] =>
  siteTrips(tenant)
    .filter(trip => trip.state === 'completed' && customersOf(trip).includes(ownCustomer))
    .filter(({ record }) => !customerRatings(tenant).has(record.ID))
    .sort((one, other) => String(other.record.ETD).localeCompare(String(one.record.ETD)))
    .slice(0, 2)
    .map(({ record }) => ({
      DITOMasterID: record.ID,
      DITOMasterCode: record.Code,
      MinScore: 2,
      NumStar: 0,
      ListOrder: ownLines(record.ListGroupProduct).map(({ OrderID, OrderCode = '' }) => ({ OrderID, OrderCode })),
    }))

/** Some customers have to rate their trips before anything else: the first row of a list carries the trips to rate. */
export const withTripsToRate = <Row extends object>(
  { tenant, account }: Pick<Request, 'tenant' | 'account'>,
  rows: Row[],
) =>
  rows.map((row, i) =>
    !i && account.settings?.CustomerRating ? { ...row, ListTripNeedToRating: tripsToRate(tenant) } : row,
  )

const ownLines = (lines: DITOGroupProduct[]) => lines.filter(({ CustomerID }) => CustomerID === ownCustomer.id)

/** The goods of an order, whether it goes by truck or by container. */
const linesOf = ({ trip: { record }, code }: Order<Either>) =>
  record.ListGroupProduct.filter(({ OrderCode }) => OrderCode === code)

/**
 * Tells the two kinds apart by the presence of the list, not by its content, so an empty list
 * still means a container trip.
 */
const isContainer = (trip: Either): trip is ContainerTrip => 'ListContainer' in trip.record

const places = ({ record }: Either) =>
  record.ListLocation.map(({ LocationID, LocationName }) => ({ LocationID, LocationName }))

/** Where the first goods of an order come from, and where they go. */
function wayOf(order: Order<Either>) {
  const [line] = linesOf(order)
  // An order without goods gives an empty object here, so that both IDs become undefined instead
  // of the access failing. The cast lets one line of code read both kinds of trips: container
  // lines carry only LocationFromID and LocationToID, and the CAT fields go first where they
  // exist.
  const { LocationFromID, LocationToID, CATLocationFromID, CATLocationToID } = (line ?? {}) as DITOGroupProduct
  const nameOf = (id?: number) => places(order.trip).find(({ LocationID }) => LocationID === id)?.LocationName
  return {
    from: CATLocationFromID ?? LocationFromID,
    to: CATLocationToID ?? LocationToID,
    LocationFromName: nameOf(CATLocationFromID ?? LocationFromID) ?? '',
    LocationToName: nameOf(CATLocationToID ?? LocationToID) ?? '',
  }
}

export function orderRow(order: Order<Either>, TypeStatusID: number): CustomerOrder & { from?: number; to?: number } {
  const { LocationFromName, LocationToName, from, to } = wayOf(order)
  const { DateRequest, ATD } = daysOf(order.trip)
  return {
    ID: orderID(order),
    Code: order.code,
    Note: `Giao giờ hành chính, gọi trước (${order.code})`,
    TypeStatusID,
    RequestDate: DateRequest,
    ATD,
    CustomerShortName: order.customer,
    ServiceOfOrderName: isContainer(order.trip) ? 'Vận chuyển container' : 'Giao hàng nội địa',
    LocationFromName,
    LocationToName,
    ListLocation: [
      { TypeOfLocationID: 1, LocationName: LocationFromName },
      { TypeOfLocationID: 2, LocationName: LocationToName },
    ],
    from,
    to,
  }
}

const orderID = (order: Order<Either>) => linesOf(order)[0]?.OrderID ?? 0

/** The trips that carry an order; one that nobody drives yet shows its goods. */
export function tripsOfOrder(tenant: Tenant, id: number): OrderTrip[] {
  const steps = orderSteps<Either>([...siteTrips(tenant), ...siteContainerTrips(tenant)])
  // `step` is the position of the group in what orderSteps returns, so the order of those groups
  // is part of the result: it becomes TypeOfCheckStatus.
  return steps.flatMap(({ orders }, step) =>
    orders
      .filter(order => orderID(order) === id)
      .flatMap((order): OrderTrip[] => {
        const { trip } = order
        const { LocationFromName, LocationToName } = wayOf(order)
        const { RatingStatusID, Rating } = ratingOf(tenant, trip)
        // Group 0 holds what nobody drives yet and is falsy, so it falls through to the goods
        // below. From group 1 on, an order gives one row with its trip, vehicle and driver,
        // however many goods it has.
        if (step)
          return [
            {
              TypeOfCheckStatus: step,
              OrderID: id,
              TOMasterID: trip.record.ID,
              TOMasterCode: trip.record.Code,
              OPSContainerID: isContainer(trip)
                ? trip.record.ListContainer.find(({ OrderCode }) => OrderCode === order.code)?.ID
                : null,
              ETD: trip.record.ETD,
              ATD: daysOf(trip).ATD,
              VehicleCode: trip.record.VehicleCode,
              RomoocRegNo: isContainer(trip) ? trip.record.RomoocRegNo : null,
              DriverName: trip.record.DriverName1,
              VendorShortName: trip.record.VendorShortName,
              RatingStatusID,
              Rating: Number(Rating ?? 0),
            },
          ]
        // One row for each line of goods: an order with three lines shows three rows here, and a
        // single one when it is on its way. There is no trip to rate yet, so the rating found
        // above is not used.
        return linesOf(order).map(line => ({
          TypeOfCheckStatus: 0,
          OrderID: id,
          RatingStatusID: ratingStatus.closed,
          ProductCode: line.ProductCode,
          ProductName: line.ProductName,
          ORDGroupETA: daysOf(trip).ETA,
          Quantity: line.QuantityPlan,
          TypeOfPacking: line.Unit,
          ORDGroupNote1: 'Hàng dễ vỡ',
          LocationFromName,
          LocationToName,
        }))
      }),
  )
}
