/*
 * Lists a customer's orders page by page, and the trips of one order. The two list operations name
 * their fields differently, so each maps its body onto `Wanted` and leaves the filtering, sorting
 * and paging to `pageOf`. The trips of an order skip that path and come from `tripsOfOrder`.
 */
import { customerOrders as ordersIn, orderRow, tripsOfOrder, withTripsToRate } from '../../data/customer-orders.ts'
import { holds, isChosen } from '../../data/searched.ts'
import type { daysOf } from '../../data/site-trips.ts'
import type { Operations, Request } from '../../tenant.ts'

interface Wanted {
  from: string
  to: string
  page: number
  size: number
  text?: string
  note?: string
  DateTypeID: number
  ListStatusID: number[]
  ListCUSLocationID: number[]
  ListCUSPartnerID: number[]
}

/** By the number of the date that the period is about. */
const days: Record<number, keyof ReturnType<typeof daysOf>> = {
  2: 'ETD',
  3: 'ETA',
  4: 'ATD',
  5: 'ATA',
  6: 'ETD',
  7: 'ETA',
}

function pageOf({ tenant, account }: Pick<Request, 'tenant' | 'account'>, wanted: Wanted) {
  const { from, to, page, size, text, note, DateTypeID, ListStatusID, ListCUSLocationID, ListCUSPartnerID } = wanted
  // The orders come in groups, and the position of a group plus one goes into its rows, so the
  // index has to be used before `flatMap` loses it. A `DateTypeID` without an entry in `days`,
  // such as 1, means the request date. An empty `ListStatusID` lets no order through.
  const found = ordersIn(tenant, { from, to, day: days[DateTypeID] ?? 'DateRequest' })
    .flatMap((orders, step) => orders.map(order => orderRow(order, step + 1)))
    .filter(({ TypeStatusID }) => ListStatusID.includes(TypeStatusID))
    .filter(({ Code, Note }) => holds(Code, text) && holds(Note, note))
    .filter(order => isChosen(ListCUSLocationID, order.from) && isChosen(ListCUSPartnerID, order.to))
    .sort((one, other) => String(other.RequestDate).localeCompare(String(one.RequestDate)))
  // Pages count from 1: page 2 of size 20 takes rows 20 to 39 of the sorted list, and a page past
  // the end is empty.
  return withTripsToRate({ tenant, account }, found.slice((page - 1) * size, page * size))
}

type Page = Omit<Wanted, 'from' | 'to'> & { dtfrom: string; dtto: string; pageIndex: number; pageSize: number }
type Search = Omit<Wanted, 'from' | 'to'> & {
  DateFrom: string
  DateTo: string
  PageIndex: number
  PageSize: number
  OrderCode: string
  OrderNote: string
}

/** A customer's orders, and the trips of each. */
export const customerOrders: Operations = {
  Customer_List_Order: ({ body, ...request }: Request<Page>) =>
    pageOf(request, { ...body, from: body.dtfrom, to: body.dtto, page: body.pageIndex, size: body.pageSize }),
  Customer_List_Order_Change: ({ body, ...request }: Request<Search>) =>
    pageOf(request, {
      ...body,
      from: body.DateFrom,
      to: body.DateTo,
      page: body.PageIndex,
      size: body.PageSize,
      text: body.OrderCode,
      note: body.OrderNote,
    }),
  Customer_List_Order_Master: ({ body, tenant }: Request<{ orderID: string }>) =>
    tripsOfOrder(tenant, Number(body.orderID)),
}
