/*
 * Shows the office the drivers' cash in one list and lets it confirm advances. Two sources are
 * brought to the same row shape: advances paid at pick-up stops, whose row ID is the stop's, and
 * cash collected from customers, whose row ID is the trip's. The rows are worked out anew for each
 * request, so the list and the single view follow the current records. Only declared advances can
 * be confirmed.
 */
import { codStatus, paidIn, type MonitorCOD } from '../../../src/records/cod.ts'
import type { DITOLocation } from '../../../src/records/distribution.ts'
import { advanceStatus } from '../../../src/records/money.ts'
import { groupBy, sum } from '../../../src/services/values.ts'
import { advanceOf, approveAdvance } from '../../actions/meridox.ts'
import { fullName } from '../../data/accounts.ts'
import { handoverOf } from '../../data/cod.ts'
import { siteTrips, tripDrivers, within, type Trip } from '../../data/distribution.ts'
import { isChosen, isFound, pageOf, type Searched } from '../../data/searched.ts'
import type { Operations, Request, Tenant } from '../../tenant.ts'
import { advancePhotos } from '../general/photos.ts'

interface Advance {
  trip: Trip
  stop: DITOLocation
}
/**
 * A stop whose advance status is missing or zero has no advance and gives no row.
 */
const advances = (tenant: Tenant): Advance[] =>
  siteTrips(tenant).flatMap(trip =>
    trip.record.ListLocation.filter(({ CODAdvanceStatusID }) => CODAdvanceStatusID).map(stop => ({ trip, stop })),
  )

const statuses: Record<number, number> = {
  [advanceStatus.due]: codStatus.notAdvanced,
  [advanceStatus.declared]: codStatus.declared,
  [advanceStatus.approved]: codStatus.advanced,
}

/**
 * Until the office has set its own amount, the driver's stands in for it. With 5,000,000 planned,
 * 3,000,000 from the driver and nothing from the office, CODByOperator is 3,000,000 and
 * CODOperatorAdvance 2,000,000.
 */
function rowOf({ trip: { record }, stop }: Advance): MonitorCOD {
  const { CODDriver, CODOperator = CODDriver, AdvanceTypeID = 0, CreatedDate } = advanceOf(stop)
  const CODPlan = sum(
    record.ListGroupProduct.filter(({ CATLocationFromID }) => CATLocationFromID === stop.LocationID),
    'CODTransfer',
  )
  return {
    ID: stop.ID,
    StatusID: statuses[stop.CODAdvanceStatusID!],
    DITOMasterCode: record.Code,
    DriverName: record.DriverName1 ?? '',
    CODPlan,
    CODDriver,
    CODByOperator: CODOperator,
    CODOperatorAdvance: CODPlan - (CODOperator ?? 0),
    AdvanceTypeID,
    CreatedDate,
  }
}

/** What drivers have collected from customers, trip by trip. A trip stands where the last of its orders does. */
const collections = (tenant: Tenant) =>
  tripDrivers(tenant).flatMap(driver =>
    groupBy(
      handoverOf(tenant, driver).collected.filter(
        ({ order }) => order.TypeOfContractPaymentID === paidIn.cash && order.StatusID >= codStatus.collected,
      ),
      ({ trip }) => trip,
    ).map((rows): { trip: Trip; row: MonitorCOD } => {
      const [{ trip }] = rows
      const orders = rows.map(({ order }) => order)
      const handedIn = orders.filter(({ StatusID }) => StatusID >= codStatus.handedOver)
      // The plan covers all of the trip's collected cash orders, CODDriver only those handed in.
      // Orders of 300,000 and 200,000, with just the first handed in in full, give 500,000 and
      // 300,000.
      return {
        trip,
        row: {
          ID: trip.record.ID,
          StatusID: Math.min(...orders.map(({ StatusID }) => StatusID)),
          DITOMasterCode: trip.record.Code,
          DriverName: trip.record.DriverName1 ?? '',
          CODPlan: sum(orders, 'CODPlan'),
          CODDriver: sum(handedIn, 'CODActual'),
        },
      }
    }),
  )

/** All cash that the office looks after: what was advanced at pick-ups, and what was collected. */
const listed = (tenant: Tenant) => [
  ...advances(tenant).map(advance => ({ trip: advance.trip, row: rowOf(advance) })),
  ...collections(tenant),
]

/** Each driver may owe so much. */
const quota = 50_000_000

/** The cash of the drivers. What those of one tenant advance at pick-ups, its office counts. */
export const cashAdvances: Operations = {
  MONMonitorCOD_List: ({
    body: { filter, request },
    tenant,
  }: Request<{ filter: { DateFrom: string; DateTo: string; ListStatusID: number[] }; request: Searched }>) =>
    pageOf(
      listed(tenant)
        .filter(({ trip }) => within(trip, filter.DateFrom, filter.DateTo))
        .map(({ row }) => row)
        .filter(row => isChosen(filter.ListStatusID, row.StatusID) && isFound(row, request)),
      request,
    ),
  // The ID may come as text, so it is turned into a number before comparing.
  MONMonitorCOD_Get(request: Request<{ id: number | string }>) {
    const row = listed(request.tenant).find(({ row }) => row.ID === Number(request.body.id))?.row
    if (!row) return undefined
    // Rows of collected cash have no CODOperatorAdvance and use none of the quota. An advance row
    // with 2,000,000 leaves 48,000,000; the driver's other rows are not added in.
    const CODUsed = row.CODOperatorAdvance ?? 0
    return {
      ListMonitorCOD: [{ ...row, ListFile: advancePhotos(request, row.ID) }],
      ListMonitorCODQuota: [{ CODQuota: quota, CODUsed, CODRemain: quota - CODUsed }],
    }
  },
  MONMonitorCOD_Action({ body: { data }, tenant, account }: Request<{ action: 'confirm'; data: MonitorCOD }>) {
    const found = advances(tenant).find(({ stop }) => stop.ID === data.ID)
    // An ID with no advance gives `undefined` here and is refused by the same comparison as one in
    // another state.
    if (found?.stop.CODAdvanceStatusID !== advanceStatus.declared)
      return { Error: 'Tạm ứng <b>không còn chờ xác nhận</b>.' }
    // The office's amount is what gets approved, along with the name of the user who confirms; a
    // missing amount counts as 0.
    approveAdvance(found.trip, found.stop, data.CODByOperator ?? 0, fullName(account))
    return {}
  },
}
