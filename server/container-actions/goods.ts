/*
 * Writes what the driver counts, weighs or gives back into the goods lines of a container trip.
 * Lines and stops are tied together by place: a line belongs to the stop whose `LocationID` equals
 * its `LocationFromID` or `LocationToID`. For goods that go back, `returnedLines` finds the trip's
 * own lines, and its callers either change the quantities at once or file a request in the
 * tenant's list, which `requests.ts` can withdraw.
 */
import type { COTOGroupProduct } from '../../src/records/container.ts'
import { requestKind, requestStatus } from '../../src/records/action-request.ts'
import { groupTonsOf, returnsOf, type GroupTons } from '../data/container-goods.ts'
import { warehouses } from '../data/places.ts'
import type { ReturnLine } from '../../src/records/return-line.ts'
import { goodsRows } from '../data/listed-rows.ts'
import { containerRequests } from './requests.ts'
import { atStop, refuse, type Asked, type AtStop, type Outcome, type Rules } from './rules.ts'

type Counted = Asked<{ ListGroupProduct?: COTOGroupProduct[] }>

/**
 * Stores the quantities that were counted where lines are loaded, or where they are delivered (`place`). `mark` is the
 * stop's field that makes the app ask for them: it is taken away.
 */
const count =
  (
    fields: (keyof COTOGroupProduct)[],
    place: 'LocationFromID' | 'LocationToID',
    mark: 'IsGroupProductLoad' | 'IsGroupProductUnLoad',
  ) =>
  ({ trip: { record }, action: { ListGroupProduct: given = [] } }: Counted): Outcome => {
    for (const line of given) {
      const known = record.ListGroupProduct.find(({ ID }) => ID === line.ID)
      if (!known) return refuse('Hàng không thuộc chuyến này.')
      // Only the named fields are taken over, so a request can't change other parts of the line. A
      // field that it leaves out becomes undefined.
      for (const field of fields) Object.assign(known, { [field]: line[field] })
      // The place comes from the stored line, not from the request. All stops at that place lose
      // the mark, and `&&=` leaves a stop without the mark untouched.
      for (const stop of record.ListLocation) if (stop.LocationID === known[place]) stop[mark] &&= false
    }
  }

type Weighed = AtStop<{ ListGroupProduct?: GroupTons[]; Quantity?: number }>

const weigh = atStop(({ trip, stop, action: { ListGroupProduct = [], Quantity } }: Weighed) => {
  if (!ListGroupProduct.length) return refuse('Không có nhóm hàng nào.')
  Object.assign(groupTonsOf(trip), { Quantity, ListGroupProduct })
  // Only lines delivered at this stop get a weight, matched by group code. A line whose code is
  // not in the list loses the weight it had.
  for (const line of trip.record.ListGroupProduct)
    if (line.LocationToID === stop.LocationID)
      line.TonBBGN = ListGroupProduct.find(row => row.GroupProductCode === line.GroupProductCode)?.TonTransfer
})

interface Returned {
  ActionRequest: {
    ReasonID: number
    ListContainer: {
      OPSContainerID: number
      ListOrder: { OrderID: number; ListGroupProduct: { ID: number; QuantityReturn: number }[] }[]
    }[]
  }
}

/** The goods lines that go back, with quantity and reason. */
function returnedLines({ trip: { record }, action: { ActionRequest } }: AtStop<Returned>) {
  // Flattens containers, orders and lines into pairs of stored line and quantity. ID and order
  // must both match, and an entry without a match is dropped silently. The lines are the record's
  // own objects, so what callers write to them stays.
  return ActionRequest.ListContainer.flatMap(({ ListOrder }) => ListOrder).flatMap(({ OrderID, ListGroupProduct }) =>
    ListGroupProduct.flatMap(({ ID, QuantityReturn }) =>
      record.ListGroupProduct.filter(line => line.ID === ID && line.OrderID === OrderID).map(line => ({
        line,
        QuantityReturn,
      })),
    ),
  )
}

/** What is counted, weighed and given back at the stops of a container trip. */
export const goods: Rules = {
  editgroupproducttransfer: count(['QuantityTranfer', 'ReceivedInvoiceNumber'], 'LocationFromID', 'IsGroupProductLoad'),
  editgroupproduct: count(['QuantityBBGN', 'DeliveredInvoiceNumber'], 'LocationToID', 'IsGroupProductUnLoad'),
  updatemastergroup: weigh,
  updatemastergroupmultiple: weigh,

  // Only proposes lines, with quantity 0. Nothing is stored until `addgroupreturn` gets them back.
  gengroupreturn: () => ({
    ListReturn: goodsRows.slice(0, 2).map(({ ProductID, ProductName, GroupOfProductID }): ReturnLine => ({
      LocationToID: warehouses[0].id,
      LocationToName: warehouses[0].name,
      GroupOfProductID,
      ProductID,
      ProductName,
      Quantity: 0,
      IsReturnLocation: false,
    })),
  }),
  addgroupreturn({ trip, action: { ListGroupReturn = [] } }: Asked<{ ListGroupReturn?: ReturnLine[] }>) {
    const stored = returnsOf(trip)
    // The length is read before each push, so the numbers run on: trip 52 with two stored lines
    // gives 52003, then 52004. An ID in the request is overridden.
    for (const line of ListGroupReturn) stored.push({ ...line, ID: trip.record.ID * 1000 + stored.length + 1 })
  },

  updateQuantityReturnSameOrder: atStop((asked: AtStop<Returned>) => {
    for (const { line, QuantityReturn } of returnedLines(asked)) {
      // Adds the earlier return back before it subtracts the new one, so a correction doesn't
      // count twice. From 10 delivered, a return of 3 leaves 7; changed to 5, it gives 7 + 3 - 5 =
      // 5.
      Object.assign(line, {
        QuantityReturn,
        QuantityBBGN: (line.QuantityBBGN ?? 0) + (line.QuantityReturn ?? 0) - QuantityReturn,
      })
    }
  }),
  actionRequest: atStop((asked: AtStop<Returned>) => {
    const returned = returnedLines(asked)
    const requests = asked.tenant.data(containerRequests)
    // One line with a request blocks the whole return, before any line is marked.
    if (returned.some(({ line }) => line.StatusActionRequestID)) return refuse('Hàng hóa đã có đề nghị đang chờ duyệt.')
    // Needs a list that isn't empty, as the maximum of nothing is -Infinity. With 9104 as the
    // highest, the new request is 9105 with the code DN9105.
    const ID = Math.max(...requests.map(({ ID }) => ID)) + 1
    for (const { line } of returned) line.StatusActionRequestID = requestStatus.waiting
    requests.unshift({
      ID,
      Code: `DN${ID}`,
      TypeOfRequestID: requestKind.returnSameOrder,
      StatusID: requestStatus.waiting,
      ListOrderID: returned.map(({ line }) => line.OrderID),
      ListOrderCode: returned.map(({ line }) => line.OrderCode ?? ''),
      ListGroupProduct: returned.map(({ line, QuantityReturn }) => ({
        ProductCode: line.ProductCode,
        ProductName: line.ProductName,
        PackingName: line.Unit,
        QuantityReturn,
      })),
    })
  }),
}
