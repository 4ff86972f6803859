/*
 * Turns the trips of a tenant into the rows of the dashboard charts. A request's dates and filters
 * first go through the same list functions that serve the managers' list, and `found` leads the
 * resulting rows back to their trips, each with the status shown there. The chart type then picks
 * a function from a table, which groups those trips by step, cost or customer and returns legends
 * with values. Container and delivery trips have tables of their own but share the cost charts.
 */
import { costStatus } from '../../../src/records/costs.ts'
import { groupBy, sum } from '../../../src/services/values.ts'
import { customersOf, vendorOf } from '../../data/site-trips.ts'
import { siteContainerTrips } from '../../data/container.ts'
import { siteTrips } from '../../data/distribution.ts'
import { containerInList, containerStatus, deliveryInList, pageOfTrips, type Either } from '../../data/managed-lists.ts'
import { ordersIn, orderSteps } from '../../data/orders.ts'
import type { Operations, Request, Tenant } from '../../tenant.ts'

/**
 * The open record type lets the named fields be split off while whatever else was sent is handed
 * on as `lists` for filtering.
 */
interface ContainerBody extends Record<string, unknown> {
  dtfrom: string
  dtto: string
  chartType: number
}
interface DeliveryBody extends Record<string, unknown> {
  DateFrom: string
  DateTo: string
  ChartType: number
  TypeOfDate: number
  ListStatusOfAssetTimeSheetID?: number[]
}

interface Counted<Trip extends Either> {
  trip: Trip
  /** The status that the managers' list shows. */
  status?: number
}

/** The trips that the managers' list shows for the same choices. */
function found<Trip extends Either>(
  trips: Trip[],
  inList: (trip: Trip) => ReturnType<typeof deliveryInList>,
  asked: { from: string; to: string; date?: number; lists: Record<string, unknown> },
): Counted<Trip>[] {
  // The rows of the list carry IDs, not trips, so this map is needed to get back to the records
  // that the charts add up.
  const byID = new Map(trips.map(trip => [trip.record.ID, trip]))
  // One page as long as the whole list of trips holds all the rows that pass the filter. A smaller
  // size would make the charts count only part of them.
  const rows = pageOfTrips(trips.map(inList), { ...asked, page: 1, size: trips.length, text: '', kind: 0 })
  return rows.map(({ ID, TypeID }) => ({ trip: byID.get(ID)!, status: TypeID }))
}
/**
 * States without an entry in `containerStatus` are dropped before the list is built, just as the
 * managers' container list does it.
 */
const containerTrips = (tenant: Tenant, { dtfrom, dtto, ...lists }: ContainerBody) =>
  found(
    siteContainerTrips(tenant).filter(({ state }) => containerStatus[state]),
    trip => containerInList(tenant, trip),
    { from: dtfrom, to: dtto, lists },
  )
/** All sample trips carry goods: none is for the workshop. */
const deliveryTrips = (
  tenant: Tenant,
  { DateFrom, DateTo, TypeOfDate, ListStatusOfAssetTimeSheetID: kinds = [], ...lists }: DeliveryBody,
) =>
  kinds.length && !kinds.includes(0)
    ? []
    : found(siteTrips(tenant), trip => deliveryInList(tenant, trip), {
        from: DateFrom,
        to: DateTo,
        date: TypeOfDate,
        lists,
      })

/**
 * Rounds to two decimals, so a third of 100 is shown as 33.33.
 */
const row = (Legend: string, Value: number) => ({ Legend, Value: Math.round(Value * 100) / 100 })
/**
 * `Value1` is a second figure beside the first, which only the chart in litres fills.
 */
type Row = ReturnType<typeof row> & { Value1?: number }

/**
 * The order matters: `byStep` matches each name by position with an entry of `statuses`, so both
 * need the same length and sequence. Trips whose status is in none of the entries are counted
 * nowhere.
 */
const steps = ['Chờ vận chuyển', 'Đang vận chuyển', 'Đã hoàn tất']
/** A figure for each step of the trips. `statuses` has those of the managers' list for each step. */
const byStep = <Trip extends Either>(
  trips: Counted<Trip>[],
  statuses: number[][],
  figure: (trips: Trip[]) => number,
): Row[] =>
  steps.map((Legend, i) =>
    row(Legend, figure(trips.filter(({ status = 0 }) => statuses[i].includes(status)).map(({ trip }) => trip))),
  )

/**
 * A trip without a list of extra costs adds nothing.
 */
const costsOf = (trips: Counted<Either>[]) => trips.flatMap(({ trip }) => trip.record.ListTrouble ?? [])
const { waiting, approved, rejected } = costStatus
/**
 * Has a row for each of the three verdicts, in this order, even if no cost has that status. The
 * verdict belongs to the single cost, so one trip can add to several rows.
 */
const byVerdict = (trips: Counted<Either>[]): Row[] =>
  Object.entries({ 'Chờ duyệt': waiting, 'Đã duyệt': approved, 'Từ chối': rejected }).map(([name, status]) =>
    row(
      name,
      sum(
        costsOf(trips).filter(cost => cost.TroubleCostStatusID === status),
        'Cost',
      ),
    ),
  )
/** The extra costs of the trips that share a name: that of their carrier, their customer … */
const costsBy = (trips: Counted<Either>[], name: (trip: Either) => string | undefined): Row[] =>
  groupBy(trips, ({ trip }) => name(trip)).map(group => row(name(group[0].trip) ?? 'Khác', sum(costsOf(group), 'Cost')))

/**
 * Only the first customer counts, so the extra costs of a trip for several customers all go to
 * that one.
 */
const customerOf = (trip: Either) => customersOf(trip)[0]?.name
/**
 * The keys are the chart types that a request names. Both kinds of trips use these functions, so
 * they may read only what the two kinds have in common.
 */
const costCharts: Record<number, (trips: Counted<Either>[]) => Row[]> = {
  4: byVerdict,
  5: trips => costsBy(trips, trip => vendorOf(trip)?.name),
  8: trips => costsBy(trips, customerOf),
  // Takes the first five trips in the order of the list, not the five with the highest costs.
  9: trips => costsBy(trips.slice(0, 5), ({ record }) => record.Code),
}

type ContainerCharts = Record<number, (trips: ReturnType<typeof containerTrips>) => Row[]>
/** The statuses of the managers' list that belong to each step. */
const containerStatuses = [[1], [2], [3]]
const containerCharts: ContainerCharts = {
  ...costCharts,
  1: trips => byStep(trips, containerStatuses, ({ length }) => length),
  // Gives each step's share in per cent: one trip of four is 25. With no trips the divisor becomes
  // 1, so the chart shows 0 instead of the result of 0 / 0.
  2: trips => byStep(trips, containerStatuses, ({ length }) => (100 * length) / (trips.length || 1)),
  // Counts containers, not trips: summing the `length` of each trip's list gives 5 for two trips
  // with 2 and 3 containers.
  3: trips =>
    byStep(trips, containerStatuses, found =>
      sum(
        found.map(({ record }) => record.ListContainer),
        'length',
      ),
    ),
  6: trips => orderSteps(trips.map(({ trip }) => trip)).map(({ name, orders }) => row(name, orders.length)),
}

type DeliveryCharts = Record<number, (trips: ReturnType<typeof deliveryTrips>) => Row[]>
/** The same as `tileStatuses` of the managers' list, to which the dashboard's tiles lead. */
const deliveryStatuses = [[1], [2, 3, 4, 5], [6]]
/**
 * Makes two charts for one measure. `ofTrips` adds up the goods by the step of their trip,
 * `ofOrders` by the step that `orderSteps` gives the orders, so the same goods may be divided
 * differently.
 */
const goods = (field: 'Ton' | 'CBM' | 'QuantityPlan') => ({
  ofTrips: (trips: ReturnType<typeof deliveryTrips>) =>
    byStep(trips, deliveryStatuses, found =>
      sum(
        found.flatMap(({ record }) => record.ListGroupProduct),
        field,
      ),
    ),
  ofOrders: (trips: ReturnType<typeof deliveryTrips>) =>
    orderSteps(trips.map(({ trip }) => trip)).map(({ name, orders }) => row(name, sum(orders, field))),
})
/**
 * Has one row for each customer, taken from the first order of each group.
 */
const litres: DeliveryCharts[number] = trips =>
  groupBy(ordersIn(trips.map(({ trip }) => trip)), ({ customer }) => customer).map(orders => {
    // A cubic metre is 1000 litres. For 2 CBM the row shows 2000, and `Value1` is 98.5 per cent of
    // that, 1970.
    const counted = sum(orders, 'CBM') * 1000
    return { ...row(orders[0].customer, counted), Value1: Math.round(counted * 0.985) }
  })
const deliveryCharts: DeliveryCharts = {
  1: trips => byStep(trips, deliveryStatuses, ({ length }) => length),
  2: goods('Ton').ofTrips,
  3: goods('CBM').ofTrips,
  6: trips => orderSteps(trips.map(({ trip }) => trip)).map(({ name, orders }) => row(name, orders.length)),
  7: goods('Ton').ofOrders,
  8: goods('CBM').ofOrders,
  9: goods('QuantityPlan').ofTrips,
  10: goods('QuantityPlan').ofOrders,
  11: litres,
  12: litres,
}

/** What managers see of a day: a tile counts what their list shows. */
export const dashboards: Operations = {
  Manager_Container_DashBoard_Item: ({ body, tenant }: Request<ContainerBody>) => ({
    ListData: containerCharts[body.chartType](containerTrips(tenant, body)),
  }),
  // This request comes with the field names of the container dashboard, so they are translated to
  // those that `deliveryTrips` reads. Only the cost charts can be asked for here; the others go
  // through `Manager_Distribution_DashBoard_Item_Change`.
  Manager_Distribution_DashBoard_Item: ({ body, tenant }: Request<ContainerBody>) => ({
    ListData: costCharts[body.chartType](
      deliveryTrips(tenant, { DateFrom: body.dtfrom, DateTo: body.dtto, ChartType: body.chartType, TypeOfDate: 1 }),
    ),
  }),
  Manager_Distribution_DashBoard_Item_Change: ({ body, tenant }: Request<DeliveryBody>) => ({
    ListData: deliveryCharts[body.ChartType](deliveryTrips(tenant, body)),
  }),
}
