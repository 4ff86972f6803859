/*
 * Serves the managers' lists of container and delivery trips and the actions started from them:
 * rating a trip, leaving a note and deciding on extra costs. Both kinds of trips go through one
 * table of actions, looked up by name in `act`, which also answers for missing trips and unknown
 * names. Delivery trips first try `deliveryCourse`, so changes to their course are handled there.
 * An action that returns nothing has succeeded and is answered with an empty object.
 */
import { costStatus, type TroubleItem } from '../../../src/records/costs.ts'
import type { TripListRow } from '../../../src/records/trip-list.ts'
import { findContainerTrip, siteContainerTrips } from '../../data/container.ts'
import { findTrip, siteTrips } from '../../data/distribution.ts'
import {
  containerInList,
  containerStatus,
  deliveriesIn,
  deliveryInList,
  pageOfTrips,
  ratingOf,
  ratings,
  type DeliveryFilter,
  type Either,
} from '../../data/managed-lists.ts'
import { costStates } from '../../data/trips/costs.ts'
import type { Operations, Request } from '../../tenant.ts'
import { everyReason } from '../general/catalogues.ts'
import { deliveryCourse, type SentCourse } from './delivery-control.ts'

interface ContainerFilter extends Record<string, unknown> {
  dtfrom: string
  dtto: string
  pageIndex: number
  pageSize: number
  filter: string
  FilterType: number
}

/**
 * One shape for both kinds: container trips come with `COTOMasterID` and `ContainerItem`, delivery
 * trips with `DITOMasterID` and `DistributionItem`. The shared actions take whichever item is
 * there.
 */
interface ManagerAction {
  ActionType: string
  COTOMasterID?: number | string
  DITOMasterID?: number | string
  ContainerItem?: TripListRow
  DistributionItem?: TripListRow & Omit<SentCourse, 'ListLocation'>
  ListTrouble?: TroubleItem[]
  ReasonID?: number
}
type Asked = Request<{ action: ManagerAction }>

function rate(trip: Either, { body: { action }, tenant }: Asked) {
  const { NumStar, RateNote } = action.ContainerItem ?? action.DistributionItem ?? {}
  // Zero stars count as no choice, the same as a missing item.
  if (!NumStar) return { Error: 'Vui lòng chọn số sao.' }
  // A trip is rated once; a later rating is refused, not written over the first.
  if (ratingOf(tenant, trip).NumStar) return { Error: 'Chuyến đã được đánh giá.' }
  tenant.data(ratings).set(trip.record.ID, { NumStar, RateNote })
}

/** An action on the extra costs of a trip. It is refused for those whose status is one of `refuses`. */
const decideOn =
  (change: (cost: TroubleItem, sent: TroubleItem, action: ManagerAction) => object, refuses: number[] = []) =>
  ({ record }: Either, { body: { action } }: Asked) => {
    // Pairs each cost that was sent with the stored one of the same ID. The stored one is what
    // gets tested and changed; the sent one only supplies new values.
    const pairs = (action.ListTrouble ?? []).map(sent => ({
      sent,
      cost: record.ListTrouble?.find(({ ID }) => ID === sent.ID),
    }))
    if (!pairs.length) return { Error: 'Chưa chọn chi phí.' }
    if (pairs.some(({ cost }) => !cost)) return { Error: 'Chi phí không còn tồn tại.' }
    // The three tests cover all pairs before the first change. If one of four chosen costs has a
    // status that is refused, the other three stay as they are too.
    if (pairs.some(({ cost }) => refuses.includes(cost!.TroubleCostStatusID!)))
      return { Error: 'Trạng thái của chi phí đã thay đổi.' }
    // Merges only the fields that `change` returns, so the rest of the stored cost remains.
    for (const { cost, sent } of pairs) Object.assign(cost!, change(cost!, sent, action))
  }

/** Stores the office's note, which the driver reads too. */
const note = ({ record }: Either, { body: { action } }: Asked) =>
  void (record.Note = (action.ContainerItem ?? action.DistributionItem)?.Note ?? '')

const { waiting, rejected, approved } = costStatus
/**
 * Approving takes the stored `Cost`, not the amount sent: a cost of 300 gets an `ApprovedCost` of
 * 300. An approved cost can be neither edited nor rejected until `unapproved` sets it back to
 * waiting. A rejected one can be neither edited nor set back, but it can still be approved.
 */
const actions: Record<string, (trip: Either, request: Asked) => object | void> = {
  rateMaster: rate,
  rateMasterTrip: rate,
  notesenddriver: note,
  approved: decideOn(({ Cost }) => ({ ApprovedCost: Cost, ...costStates[approved] })),
  rejecttrouble: decideOn(
    (_, __, { ReasonID }) => ({
      ApprovedCost: 0,
      Note1: everyReason.find(({ ID }) => ID === ReasonID)?.Name,
      ...costStates[rejected],
    }),
    [approved],
  ),
  unapproved: decideOn(() => ({ ApprovedCost: 0, Note1: '', ...costStates[waiting] }), [rejected]),
  edit: decideOn((_, { Cost, Description }) => ({ Cost, Description }), [approved, rejected]),
}

function act(trip: Either | undefined, request: Asked) {
  const { ActionType } = request.body.action
  // The trip is tested first, so a missing trip gives this answer even if the action is unknown
  // too.
  if (!trip) return { Error: 'Chuyến không còn tồn tại.' }
  if (!actions[ActionType]) return { Error: `Máy chủ chưa có thao tác ${ActionType}.` }
  return actions[ActionType](trip, request) ?? {}
}

/** The trips of the site for those who manage them. */
export const managedTrips: Operations = {
  // Trips whose state has no entry in `containerStatus` never reach the list. The whole body is
  // passed as `lists`, so further filter fields need no mapping here.
  Manager_List_Cont_PageLoadingFull: ({ body, tenant }: Request<ContainerFilter>) =>
    pageOfTrips(
      siteContainerTrips(tenant)
        .filter(({ state }) => containerStatus[state])
        .map(trip => containerInList(tenant, trip)),
      {
        from: body.dtfrom,
        to: body.dtto,
        page: body.pageIndex,
        size: body.pageSize,
        text: body.filter,
        kind: body.FilterType,
        lists: body,
      },
    ),
  Manager_List_Distribution_PageLoadingFull_Change: ({
    body: { filter },
    tenant,
  }: Request<{ filter: DeliveryFilter }>) =>
    pageOfTrips(
      siteTrips(tenant).map(trip => deliveryInList(tenant, trip)),
      deliveriesIn(filter),
    ),
  Manager_Container_Action: (request: Asked) =>
    act(findContainerTrip(request, request.body.action.COTOMasterID), request),
  Manager_Distribution_Action(request: Asked) {
    const { ActionType, DITOMasterID, DistributionItem } = request.body.action
    const trip = findTrip(request, DITOMasterID)
    const step = deliveryCourse[ActionType]
    // A name found in `deliveryCourse` wins over the shared table. A missing trip goes to `act` as
    // well, which holds the answer for that case. Without a `DistributionItem` the step gets an
    // empty object, so it can read its fields without a test.
    return trip && step ? (step(request, trip, DistributionItem ?? {}) ?? {}) : act(trip, request)
  },
}
