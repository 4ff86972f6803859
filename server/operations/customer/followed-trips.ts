/*
 * Shows a customer the trips that carry his goods, as a searchable list and one by one. For the
 * list, the site's trips are narrowed to those of `ownCustomer`, turned into rows by `inList`,
 * then filtered, sorted and paged by `pageOfTrips`, and at last passed to `withTripsToRate`. The
 * operations for a single trip find it first and leave its shape to `customerTrip` or
 * `customerContainerTrip`.
 */
import { distinct } from '../../../src/services/values.ts'
import { ownCustomer } from '../../data/company.ts'
import { findContainerTrip } from '../../data/container.ts'
import { ratingOf, withTripsToRate } from '../../data/customer-orders.ts'
import { customerContainerTrip, customerTrip } from '../../data/customer-trips.ts'
import { findTrip, siteTrips, type Trip } from '../../data/distribution.ts'
import {
  deliveriesIn,
  deliveryInList,
  pageOfTrips,
  type DeliveryFilter,
  type ListedTrip,
} from '../../data/managed-lists.ts'
import { customersOf } from '../../data/site-trips.ts'
import type { Operations, Request, Tenant } from '../../tenant.ts'

interface Filter extends DeliveryFilter {
  DataFieldSort?: string | null
}

/** A row of a customer's list, with the texts by which he can search it. */
function inList(tenant: Tenant, trip: Trip): ListedTrip {
  // Starts from the common row of `deliveryInList` and overrides or adds what a customer sees.
  // Only the lines of `ownCustomer` go into `OrderCode` and the texts 6 to 9, so on a shared trip
  // these do not show the orders of others.
  const { row, texts, ...found } = deliveryInList(tenant, trip)
  const lines = trip.record.ListGroupProduct.filter(({ CustomerID }) => CustomerID === ownCustomer.id)
  // Several lines may belong to one order: lines of A, A and B give "A,B".
  const orders = distinct(lines.map(({ OrderCode }) => OrderCode))
  return {
    ...found,
    row: Object.assign(row, {
      OrderCustomerShortName: ownCustomer.name,
      CustomerShortName: ownCustomer.name,
      OrderCode: orders.join(','),
      IsCanRating: trip.state === 'completed',
      NumStar: Number(ratingOf(tenant, trip).Rating ?? 0),
    }),
    texts: {
      ...texts,
      6: lines.map(({ DNCode, OrderID }) => DNCode ?? `PO${OrderID}`),
      7: lines.map(({ SOCode }) => SOCode),
      8: lines.map(({ OrderID }) => `HD${OrderID}`),
      9: lines.map(({ ProductCode }) => ProductCode),
    },
  }
}

/** "MasterETADesc": by the planned arrival, the latest first. */
function orderBy(sort: string) {
  // "MasterETADesc" gives `date` "ETA" and `falling` "Desc", so kind 2 and factor -1. "MasterDesc"
  // has no date and sorts by code, falling. A name that does not fit leaves both undefined, which
  // means by code, rising.
  const [, date, falling] = /^Master(ETD|ETA|ATD|ATA)?(Desc)?$/.exec(sort) ?? []
  const kind = { ETD: 1, ETA: 2, ATD: 4, ATA: 5 }[date]
  // A trip without the date gets an empty text as its key, so it comes first when rising and last
  // when falling.
  const keyOf = ({ row, dates }: ListedTrip) => (kind ? String(dates[kind] ?? '') : row.Code)
  return (one: ListedTrip, other: ListedTrip) => keyOf(one).localeCompare(keyOf(other)) * (falling ? -1 : 1)
}

type Asked = Request<{ masterID: string; orderID?: string }>

/** The trips that carry a customer's goods. */
export const followedTrips: Operations = {
  // `includes` compares by identity, so `customersOf` has to return the very object `ownCustomer`
  // and not a copy of it. Without `DataFieldSort` no order is passed on.
  Customer_List_Distribution: ({ body: { filter }, tenant, account }: Request<{ filter: Filter }>) =>
    withTripsToRate(
      { tenant, account },
      pageOfTrips(
        siteTrips(tenant)
          .filter(trip => customersOf(trip).includes(ownCustomer))
          .map(trip => inList(tenant, trip)),
        { ...deliveriesIn(filter), order: filter.DataFieldSort ? orderBy(filter.DataFieldSort) : undefined },
      ),
    ),
  Customer_Item_Distribution(request: Asked) {
    const trip = findTrip(request, request.body.masterID)
    // When no trip is found, the empty result of `findTrip` is the answer, not an object with
    // `Error`.
    return trip && customerTrip(request.tenant, trip)
  },
  Customer_Master_Item_Truck(request: Asked) {
    const trip = findTrip(request, request.body.masterID)
    return trip && customerTrip(request.tenant, trip, Number(request.body.orderID))
  },
  Customer_Master_Item_Container(request: Asked) {
    const trip = findContainerTrip(request, request.body.masterID)
    return trip && customerContainerTrip(trip)
  },
  Customer_Master_Truck_ShowLocationQRCode: ({
    body: { masterID, opsLocationID },
  }: Request<{ masterID: string; opsLocationID: number }>) => `TO${masterID}-${opsLocationID}`,
}
