/*
 * Answers the office's requests to change, list and check the goods on delivery trips. A change
 * request names an ActionType, which picks one entry of a table of rules; the rule edits the
 * trip's record in place and returns nothing on success or a refusal. Goods move between the
 * trip's own lists and the tenant's lists of waiting orders and waiting returns, so a line taken
 * from one side has to be put on the other in the same rule. Where a rule calls followLoad, it
 * does so after the lists have changed.
 */
import { paidIn } from '../../../src/records/cod.ts'
import { stopKind, stopStatus } from '../../../src/records/distribution.ts'
import { lineStatus, type DITOGroupProduct } from '../../../src/records/goods-lines.ts'
import type { ManagerDITOGroupProduct } from '../../../src/records/managed-trips.ts'
import { sum } from '../../../src/services/values.ts'
import { takeAction } from '../../actions/index.ts'
import { linesAt, refuse, type Outcome } from '../../actions/rules.ts'
import { products } from '../../data/company.ts'
import { findTrip, type Trip } from '../../data/distribution.ts'
import {
  deliverAt,
  fetchBack,
  findLine,
  followLoad,
  hasNumber,
  loadOn,
  nextLineID,
  officeLine,
  waitingReturns,
} from '../../data/office-lines.ts'
import { officeTrip } from '../../data/office-trips.ts'
import { stands } from '../../data/places.ts'
import { driveToYard } from '../../data/trip-course.ts'
import { quantified } from '../../data/trip-load.ts'
import { waitingOrders } from '../../data/waiting-orders.ts'
import type { Operations, Request, Tenant } from '../../tenant.ts'

const gone = refuse('Đơn hàng không còn trong chuyến.')

/**
 * One shape for the fields of all actions. A rule may read only those that come with its own
 * ActionType, because the cast to Required further down checks nothing at run time.
 */
interface LineAction {
  ActionType: string
  MasterID?: string
  ListID?: number[]
  LocationID?: number
  IsChangeProduct?: boolean
  ObjGroupProduct?: ManagerDITOGroupProduct & { ProductionReturn?: number }
  ObjOrderGroupSplit?: { GOPID: number; Value: number; ListOpsGroupID: number[] }
  ListOrderCancel?: { OrderID: number }[]
}
type Asked = Request<{ data: LineAction }>
/** An action on the goods of `trip`. */
type Rule = (request: Asked, action: Required<LineAction>, trip: Trip) => Outcome

/** Takes lines off a trip. They may go with another one, each together with what was left of it. */
function unload({ tenant }: Asked, trip: Trip, isMeant: (line: DITOGroupProduct) => boolean): Outcome {
  // Picked before the list is replaced below; afterwards the trip no longer holds these lines and
  // they could not be handed to the waiting orders.
  const taken = trip.record.ListGroupProduct.filter(isMeant)
  if (!taken.length) return gone
  trip.record.ListGroupProduct = trip.record.ListGroupProduct.filter(line => !isMeant(line))
  followLoad(trip)
  const waiting = tenant.data(waitingOrders)
  for (const line of taken) {
    // A line that was loaded in part has a remainder waiting under the same ID. The two become one
    // again: 30 off the trip and 20 still waiting give a single line of 50. Without a remainder a
    // copy starts to wait, detached from its stop.
    const left = waiting.find(({ ID }) => ID === line.ID)
    if (left) Object.assign(left, quantified(line, line.QuantityPlan! + left.QuantityPlan!))
    else waiting.push({ ...line, OPSLocationID: null })
  }
}

/** Takes goods from those that wait for a trip. Undefined: some of them are gone, and nothing is taken. */
function takeWaiting(tenant: Tenant, from: (tenant: Tenant) => DITOGroupProduct[], ids: number[]) {
  // A line whose QuantityPlan is 0 counts as gone, like one that is missing. Since the number of
  // lines found is compared with the number of ids, an id sent twice also makes the whole request
  // fail, while an empty list of ids takes nothing and succeeds.
  const waiting = tenant.data(from)
  const taken = waiting.filter(({ ID, QuantityPlan }) => ids.includes(ID) && QuantityPlan)
  if (taken.length < ids.length) return undefined
  // Removes the lines from the tenant's own array. The position is looked up afresh for each line,
  // because every removal shifts those behind it.
  return taken.map(line => waiting.splice(waiting.indexOf(line), 1)[0])
}

/**
 * Quantities of a line that is cut or merged to `part`. The transferred and BBGN quantities follow
 * the new size only if something was transferred before: with a part of 4, a QuantityTranfer of 10
 * becomes 4, but 0 stays 0. Returned goods start again at 0.
 */
const quantityOf = (line: DITOGroupProduct, part: number) => ({
  ...quantified(line, part),
  QuantityTranfer: line.QuantityTranfer && part,
  QuantityBBGN: line.QuantityTranfer && part,
  QuantityReturn: 0,
})

/**
 * Makes the two rules that set or clear the mark. They look at the first id alone and match it
 * with the line's ID, not with OPSGroupProductID as the rules for splitting and removing do.
 */
const urgent =
  (IsUrgent: boolean): Rule =>
  ({ tenant }, { ListID }) => {
    const found = findLine(tenant, 'ID', ListID[0])
    if (!found) return gone
    Object.assign(found.line, { IsUrgent })
  }

const rules: Record<string, Rule> = {
  // All lines are taken from the waiting orders before the first is loaded, so a refusal leaves
  // the trip as it was. The load is followed once, after the last line.
  addGroup({ tenant }, { ListID }, trip) {
    const taken = takeWaiting(tenant, waitingOrders, ListID)
    if (!taken) return refuse('Đơn hàng đã được thêm vào chuyến khác.')
    for (const line of taken) loadOn(trip, line)
    followLoad(trip)
  },
  // Like addGroup, but over the waiting returns, which fetchBack puts on the trip as a group.
  addGroupReturnMeridox({ tenant }, { ListID }, trip) {
    const taken = takeWaiting(tenant, waitingReturns, ListID)
    if (!taken) return refuse('Đơn hàng đã được thêm vào chuyến khác.')
    fetchBack(trip, taken)
  },
  saveGroup({ tenant }, { ObjGroupProduct: sent, IsChangeProduct }) {
    const found = findLine(tenant, 'OPSProductID', sent.OPSProductID!)
    if (!found) return gone
    // The sender passes a whole product record, but just these fields are copied from it. A
    // quantity that is absent from the request is written as undefined, so callers have to send
    // all of them, changed or not.
    const { Quantity, QuantityTranfer, QuantityBBGN, QuantityReturn, ReasonDeliveryID, ProductID } = sent
    Object.assign(found.line, { Quantity, QuantityTranfer, QuantityBBGN, QuantityReturn, ReasonDeliveryID })
    // Product ids count from 301, so 301 is products[0] and 303 is products[2]. Without a
    // ProductID the index is -301, which finds nothing, and the line keeps its product.
    const product = IsChangeProduct && products[(ProductID ?? 0) - 301]
    if (product)
      Object.assign(found.line, {
        ProductCode: product.code,
        ProductName: product.name,
        GroupOfProductCode: product.group,
        GroupOfProductName: product.groupName,
        Unit: product.unit,
      })
  },
  saveGroupReturn({ tenant }, { ObjGroupProduct: sent }) {
    const found = findLine(tenant, 'OPSProductID', sent.OPSProductID!)
    if (!found) return gone
    // The amount arrives as ProductionReturn but is kept in QuantityReturn, the same field that
    // saveGroup writes.
    found.line.QuantityReturn = sent.ProductionReturn
  },
  splitGroup({ tenant }, { ObjOrderGroupSplit: { GOPID, Value } }) {
    const found = findLine(tenant, 'OPSGroupProductID', GOPID)
    if (!found) return gone
    const { list, line } = found
    // Both parts must keep something. Of a line of 10, a Value of 4 leaves 6 and 4, while 0 and 10
    // are refused.
    if (Value <= 0 || Value >= line.QuantityPlan!) return refuse('Sản lượng tách không hợp lệ.')
    // Read before the line is changed and written onto it, so that the copy made below carries the
    // same OrderGroupProductID as the part that stays.
    const { OrderGroupProductID } = officeLine(line)
    Object.assign(line, { OrderGroupProductID }, quantityOf(line, line.QuantityPlan! - Value))
    // The new part stands directly behind the old one and differs from it in ID and quantities.
    // The old line has already been cut to 6 here, but quantityOf only asks whether its
    // QuantityTranfer is filled, so the copy still gets its full 4.
    list.splice(list.indexOf(line) + 1, 0, { ...line, ID: nextLineID(tenant), ...quantityOf(line, Value) })
  },
  cancelSplitGroup({ tenant }, { ObjOrderGroupSplit: { ListOpsGroupID } }) {
    const found = findLine(tenant, 'OPSGroupProductID', ListOpsGroupID[0])
    // Merging stays within the list that holds the first id; lines elsewhere are not counted. If
    // that first line is not found the result is empty, and the check for two lines below refuses
    // this case too.
    const merged = found?.list.filter(hasNumber('OPSGroupProductID', ListOpsGroupID)) ?? []
    if (merged.length < 2) return refuse('Vui lòng chọn ít nhất 2 dòng để gộp.')
    // The first line survives with the sum, so 6 and 4 become 10 again, and the others are cut out
    // of the list. Whether the transferred quantity is filled depends on the first line alone.
    Object.assign(merged[0], quantityOf(merged[0], sum(merged, 'QuantityPlan')))
    for (const line of merged.slice(1)) found!.list.splice(found!.list.indexOf(line), 1)
    followLoad(found!.trip)
  },
  removeGroup: (request, { ListID }, trip) => unload(request, trip, hasNumber('OPSGroupProductID', ListID)),
  removeGroupReturn(_, { ListID }, trip) {
    const { record } = trip
    const isMeant = hasNumber('OPSGroupProductID', ListID)
    // A trip without a list of returns answers the same as one that lacks these lines.
    if (!record.ListGroupProductReturn?.some(isMeant)) return gone
    record.ListGroupProductReturn = record.ListGroupProductReturn.filter(line => !isMeant(line))
    followLoad(trip)
  },
  // Takes off all lines of one order, the first in ListOrderCancel; further entries are not read.
  orderCancelPickup: (request, { ListOrderCancel }, trip) =>
    unload(request, trip, hasNumber('OrderID', [ListOrderCancel[0].OrderID])),
  isUrgent: urgent(true),
  isNotUrgent: urgent(false),
  /** Goods for a stop that is dropped go on from the yard with another vehicle. */
  dropHub(request, { ListID, LocationID }, trip) {
    const { record } = trip
    // For this action ListID holds the ids of locations, not of goods, and LocationID is the yard.
    const dropped = record.ListLocation.filter(({ LocationID }) => ListID.includes(LocationID))
    // The goods are collected while the stops are still as the request found them, because the
    // action below works on this same trip.
    const lines = dropped.flatMap(stop => linesAt(trip, stop))
    const action = { ActionType: 'dropHub', DITOMasterID: record.ID, ListID, StandID: LocationID }
    const outcome = takeAction(request, action)
    // A refusal by the shared action ends the rule before any goods leave the trip.
    if (outcome?.Error) return outcome
    // Compares the line objects themselves, not their ids. The goods are not put back among the
    // waiting orders here.
    record.ListGroupProduct = record.ListGroupProduct.filter(line => !lines.includes(line))
    followLoad(trip)
  },
  dropHubGroupReturn(_, { ListID, LocationID }, { record }) {
    const isMeant = hasNumber('OPSGroupProductID', ListID)
    if (!record.ListGroupProductReturn?.some(isMeant)) return gone
    record.ListGroupProductReturn = record.ListGroupProductReturn.filter(line => !isMeant(line))
    // The returns leave the record first; then the truck is sent to the yard given by LocationID.
    driveToYard(record, LocationID)
  },
}

/**
 * Built once when the module loads and shared by both requests for drop-off data.
 */
const yards = stands.map(({ id, name }) => ({ LocationID: id, Name: name }))

/** On the truck, and the truck has not come there yet. */
const isAhead = (trip: Trip) => (stop: Trip['record']['ListLocation'][number]) =>
  stop.LocationType === stopKind.delivery &&
  stop.DITOLocationStatusID === stopStatus.planned &&
  linesAt(trip, stop).some(line => line.DITOGroupProductStatusID === lineStatus.picked)

interface Free {
  data: { ActionType: 'orderNormal' | 'orderReturn'; OrderCode: string }
  request: { page: number; pageSize: number }
}

/** The office changes what delivery trips carry. */
export const orderLines: Operations = {
  // Lines with nothing left to plan are hidden, and an empty OrderCode matches all others.
  // Filtering comes before paging, and pages count from 1: page 2 with a size of 20 gives matches
  // 21 to 40.
  Manager_Distribution_GroupOfProduct_NotInList({ body: { data, request }, tenant }: Request<Free>) {
    const { page, pageSize } = request
    return tenant
      .data(data.ActionType === 'orderReturn' ? waitingReturns : waitingOrders)
      .filter(line => line.QuantityPlan && line.OrderCode!.toLowerCase().includes(data.OrderCode.toLowerCase()))
      .slice((page - 1) * pageSize, page * pageSize)
  },
  Manager_Distribution_GroupProductAction(request: Asked) {
    const { data } = request.body
    const rule = rules[data.ActionType]
    const trip = findTrip(request, data.MasterID)
    if (!rule) return refuse(`Máy chủ chưa có thao tác ${data.ActionType}.`)
    // A request may come without a MasterID. Then `trip` is undefined, which suits the rules that
    // find their line through the tenant, such as saveGroup or splitGroup; a rule that reads its
    // `trip` argument needs the id.
    if (data.MasterID && !trip) return refuse('Chuyến không còn tồn tại.')
    // A rule that succeeds returns undefined, which is answered as an empty object.
    return rule(request, data as Required<LineAction>, trip!) ?? {}
  },
  Manager_Distribution_GroupOfProduct_DropHubData({ body, ...request }: Request<{ data: { MasterID: string } }>) {
    const trip = findTrip(request, body.data.MasterID)
    const ahead = trip ? trip.record.ListLocation.filter(isAhead(trip)) : []
    return {
      ListStandHub: yards,
      ListLocationToHasYetToCome: ahead.map(({ LocationID, LocationName }) => ({ LocationID, Name: LocationName })),
    }
  },
  Manager_Distribution_GroupOfProductReturn_DropHubData: () => yards,
  /** Whether no order that is paid in cash would be left. */
  Manager_Distribution_GroupOfProduct_CheckLastOrderCOD({
    body: { masterId, locationToIds },
    ...request
  }: Request<{ masterId: string; locationToIds: number[] }>) {
    const inCash = (findTrip(request, masterId)?.record.ListGroupProduct ?? []).filter(
      line => line.TypeOfContractPaymentID === paidIn.cash,
    )
    // The length is tested because `every` is true for an empty list, and a trip without cash
    // orders must answer false. With cash lines for locations 7 and 9, the ids [7, 9] give true
    // and [7] gives false.
    return inCash.length > 0 && inCash.every(({ CATLocationToID }) => locationToIds.includes(CATLocationToID))
  },
  Manager_OPSGroupProduct_UpdateLocation({
    body: { request: sent },
    tenant,
  }: Request<{ request: { OPSGroupID: number; CatLocationFromID: number; CatLocationToID: number } }>) {
    const found = findLine(tenant, 'OPSGroupProductID', sent.OPSGroupID)
    if (!found) return gone
    const { trip, line } = found
    line.CATLocationFromID = sent.CatLocationFromID
    deliverAt(trip, line, sent.CatLocationToID)
    followLoad(trip)
    return {}
  },
  /** The map's own reading of a trip. */
  Distribution_Manager_Item(request: Request<{ id: string }>) {
    const trip = findTrip(request, request.body.id)
    // The map has its own status numbers: 4 for running, 5 for completed, and 1 for every other
    // state. An unknown trip answers undefined.
    return trip && { ...officeTrip(trip), StatusID: { running: 4, completed: 5 }[trip.state as string] ?? 1 }
  },
}
