/*
 * Shows the office what drivers have asked for at their stops and records its decisions. The
 * requests hang on the trips, so `asked` walks through all trips of the site each time and keeps
 * each request together with its trip. The list and the detail view build their rows with `rowOf`;
 * the action finds the request again by ID, checks its present status and passes the decision to
 * `answerRequest`.
 */
import { requestStatus, type MonitorActionRequest, type RequestedOrder } from '../../../src/records/action-request.ts'
import { isBetween, siteTrips, type Trip } from '../../data/distribution.ts'
import { warehouses } from '../../data/places.ts'
import { answerRequest, requestsOf, type StopRequest } from '../../data/requests.ts'
import type { Operations, Request, Tenant } from '../../tenant.ts'
import { everyReason } from '../general/catalogues.ts'
import { isChosen, isFound, pageOf, type Searched } from '../../data/searched.ts'

/**
 * The trip goes along because the row needs its driver, code and stops, and `answerRequest` takes
 * it too.
 */
interface Asked {
  trip: Trip
  request: StopRequest
}
const asked = (tenant: Tenant): Asked[] =>
  siteTrips(tenant).flatMap(trip => requestsOf(trip).map(request => ({ trip, request })))

/**
 * The return place is the one set on the request itself, else that of its first order, else null.
 * A stop that is no longer on the trip leaves the location name undefined.
 */
const rowOf = ({ trip: { record }, request }: Asked): MonitorActionRequest => ({
  RequestID: request.ID,
  RequestCode: request.Code,
  TypeOfRequestID: request.TypeOfRequestID,
  StatusID: request.StatusID,
  DriverName1: record.DriverName1 ?? '',
  DITOMasterCode: record.Code,
  LocationName: record.ListLocation.find(({ ID }) => ID === request.OPSLocationID)?.LocationName,
  CreatedDate: request.CreatedDate,
  LocationReturnID: request.LocationReturnID ?? request.ListOrder?.[0].LocationReturnID ?? null,
})

/** What was said of each order; the office reads its code too. */
const ordersOf = ({ ListOrder, ListOrderID, ListOrderCode, ReasonID, ReasonNote }: StopRequest): RequestedOrder[] =>
  ListOrderID.map((ID, i) => ({
    ReasonID,
    ReasonNote,
    ...ListOrder?.find(order => order.ID === ID),
    ID,
    OrderCode: ListOrderCode[i],
  }))

interface ListFilter {
  DateFrom: string
  DateTo: string
  ListStatusID: number[]
  ListLocationReturnID: number[]
  ListTypeOfRequestID: number[]
}
interface Decided {
  action: { Action: string; ListData: MonitorActionRequest[] }
}

/**
 * Each action has the status it leads to and those it may start from. Approved and refused stand
 * in no `from` list, so such a decision is final here. A waiting request may be approved at once,
 * without being taken into processing.
 */
const decisions: Record<string, { to: number; from: number[] }> = {
  receiveProcessing: { to: requestStatus.processing, from: [requestStatus.waiting] },
  receiveApproved: { to: requestStatus.approved, from: [requestStatus.waiting, requestStatus.processing] },
  decline: { to: requestStatus.refused, from: [requestStatus.waiting, requestStatus.processing] },
}

/** What the drivers of one tenant ask for at their stops, and the answers of its office. */
export const driverRequests: Operations = {
  // The filters work on finished rows because `LocationReturnID` is only settled there. Sorting
  // puts the newest first and has to come before `pageOf`, or each page would be cut from unsorted
  // rows. The dates are compared as text, which follows time as long as they share a sortable form
  // such as ISO.
  MONMonitor_ActionRequest_List: ({
    body: { filter, request },
    tenant,
  }: Request<{ filter: ListFilter; request: Searched }>) =>
    pageOf(
      asked(tenant)
        .map(rowOf)
        .filter(
          row =>
            isBetween(row.CreatedDate, filter.DateFrom, filter.DateTo) &&
            isChosen(filter.ListStatusID, row.StatusID) &&
            isChosen(filter.ListTypeOfRequestID, row.TypeOfRequestID) &&
            isChosen(filter.ListLocationReturnID, row.LocationReturnID) &&
            isFound(row, request),
        )
        .sort((one, other) => String(other.CreatedDate).localeCompare(String(one.CreatedDate))),
      request,
    ),
  MONMonitor_ActionRequest_LocationReturn_Get: () => warehouses.map(({ id, name }) => ({ ID: id, LocationName: name })),
  MONMonitor_ActionRequest_Detail({ body, tenant }: Request<{ actionRequestID: number | string }>) {
    // The ID may arrive as text, and a strict comparison with the number would then find nothing.
    const found = asked(tenant).find(({ request }) => request.ID === Number(body.actionRequestID))
    return (
      found && {
        ...rowOf(found),
        ListOrder: ordersOf(found.request),
        ListReason: everyReason,
        ListLocationReturn: warehouses.map(({ id, name }) => ({ ID: id, Location: name })),
      }
    )
  },
  MONMonitor_ActionRequest_Action({ body: { action }, tenant }: Request<Decided>) {
    // Decides on the first request of the list only.
    const [{ RequestID, LocationReturnID }] = action.ListData
    const found = asked(tenant).find(({ request }) => request.ID === RequestID)
    const decision = decisions[action.Action]
    if (!found) return { Error: 'Đề nghị không còn tồn tại.' }
    // Looks at the status as it is now, not as the office's screen showed it. If two people decide
    // on one request, the second is told that it has been handled. An action missing from the
    // table gets the same answer.
    if (!decision?.from.includes(found.request.StatusID))
      return { Error: `Đề nghị <b>${found.request.Code}</b> đã được xử lý.` }
    // Without a return place in the decision, the one already stored is kept.
    if (LocationReturnID) {
      found.request.LocationReturnID = LocationReturnID
      // The place is written on the orders as well, since the detail view copies each order's own
      // fields and would otherwise still show the old one.
      for (const order of found.request.ListOrder ?? []) order.LocationReturnID = LocationReturnID
    }
    // Comes after the return place has been stored, so the request is already complete when it is
    // answered.
    answerRequest(found.trip, found.request, decision.to)
    return {}
  },
}
