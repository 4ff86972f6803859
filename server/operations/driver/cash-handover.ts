/*
 * Handles the cash a driver collects on delivery: recording each order, bundling orders into
 * packages and closing these. Orders and packages both come from handoverOf for the account. A
 * package holds no list of its orders; membership is the order's CODConfirmationID, and contents
 * and totals are worked out from it at each request. An order has to be collected in cash before
 * it can join a package, and completing the package marks its orders as handed over and locks it.
 */
import { codStatus, packageStatus, paidIn, type CODOrder, type CODPackage } from '../../../src/records/cod.ts'
import { sum } from '../../../src/services/values.ts'
import { fullName } from '../../data/accounts.ts'
import { dayOf, handoverOf, type Package } from '../../data/cod.ts'
import { isBetween } from '../../data/distribution.ts'
import { holds, isChosen, pageOf } from '../../data/searched.ts'
import type { Operations, Request } from '../../tenant.ts'

interface Asked<Filter> {
  filter: Filter & { DateFrom: string; DateTo: string; Search: string }
  request: { page: number; pageSize: number }
}
type OrdersAsked = Asked<{
  TypeOfDate: 1 | 2 | 3 | 4
  TypeOfData: 0 | 1
  ListStatusID: number[]
  ListTypeOfContractPaymentID: number[]
  ListLocationToID: number[]
  TypeSearch: number
}>

/**
 * Which field the search text is compared with, by the TypeSearch of the screen.
 */
const searched: Record<number, keyof CODOrder> = { 1: 'OrderCode', 2: 'SOCode', 3: 'LocationToName' }

type OfPackage = Request<{ id: number; lstID: number[] }>

/**
 * Common start of the package handlers. The contents are empty when the package is not found, so
 * callers have to check found before they trust them.
 */
function openPackage({ body, tenant, account }: OfPackage) {
  const { collected, packages } = handoverOf(tenant, account)
  const found = packages.find(({ ID }) => ID === body.id)
  const orders = collected.map(({ order }) => order)
  return { found, packages, orders, contents: orders.filter(order => !!found && order.CODConfirmationID === found.ID) }
}

/**
 * The totals are added to a copy and not kept on the package, so they cannot fall behind when
 * orders join or leave.
 */
const summed = (item: Package, contents: CODOrder[]): CODPackage => ({
  ...item,
  TotalCOD: sum(contents, 'CODActual'),
  TotalOrder: contents.length,
})

const closed = ({ StatusID }: Package) => StatusID === packageStatus.completed
const gone = { Error: 'Gói đơn hàng không còn tồn tại.' }
const done = { Error: 'Gói đơn hàng <b>đã hoàn tất</b>, không thể thay đổi.' }

/** Cash on delivery that a driver hands in: what he says of each order, and the packages that he makes of them. */
export const cashHandover: Operations = {
  Distribution_DriverCOD_ListOrder({ body: { filter, request }, tenant, account }: Request<OrdersAsked>) {
    const field = searched[filter.TypeSearch]
    // Filters on the collected rows rather than the bare orders, because the date and the delivery
    // place also need the trip. A TypeOfData of 1 hides orders that are already in a package.
    const found = handoverOf(tenant, account).collected.filter(
      row =>
        isBetween(dayOf(row, filter.TypeOfDate), filter.DateFrom, filter.DateTo) &&
        !(filter.TypeOfData && row.order.CODConfirmationID) &&
        isChosen(filter.ListStatusID, row.order.StatusID) &&
        isChosen(filter.ListTypeOfContractPaymentID, row.order.TypeOfContractPaymentID) &&
        isChosen(
          filter.ListLocationToID,
          row.trip.record.ListGroupProduct.find(({ OrderID }) => OrderID === row.order.OrderID)?.CATLocationToID,
        ) &&
        holds(row.order[field] as string, filter.Search),
    )
    return pageOf(
      found.map(({ order }) => order),
      request,
    )
  },
  Distribution_DriverCOD_Save({ body: { item }, tenant, account }: Request<{ item: CODOrder }>) {
    const order = handoverOf(tenant, account).collected.find(({ order }) => order.ID === item.ID)?.order
    if (!order) return { Error: 'Đơn hàng không còn tồn tại.' }
    if (order.StatusID === codStatus.completed) return { Error: 'Đơn hàng <b>đã hoàn tất</b>, không thể thay đổi.' }
    const { StatusID, TypeOfContractPaymentID, ConfirmNote } = item
    // Has to run before the assignment below, as it compares the old status with the new. The
    // planned amount is taken over only on the change to collected; saving again leaves the amount
    // alone.
    if (StatusID === codStatus.collected && order.StatusID !== StatusID) order.CODActual = order.CODPlan
    // Once an order is in a package, only its note can change here. Otherwise its status or way of
    // payment could stop fitting the rule by which it was let in.
    Object.assign(order, { ConfirmNote, ...(!order.CODConfirmationID && { StatusID, TypeOfContractPaymentID }) })
    return {}
  },
  // Order 7 gets one sample photo, hoa-don-7.jpg; order 9 is divisible by 3 and gets none.
  Distribution_Driver_GetOrderPOD: ({ body: { orderId }, origin }: Request<{ orderId: number }>) =>
    orderId % 3 ? [{ FilePath: `${origin}/dev/files/sample/hoa-don-${orderId}.jpg` }] : [],

  Distribution_DriverCOD_Package_ListPackage: ({
    body: { filter, request },
    tenant,
    account,
  }: Request<Asked<object>>) => {
    const { collected, packages } = handoverOf(tenant, account)
    const found = packages.filter(
      ({ CreatedDate, Code }) => isBetween(CreatedDate, filter.DateFrom, filter.DateTo) && holds(Code, filter.Search),
    )
    // Starts from all collected orders, so the totals of a package do not depend on the dates
    // asked for.
    const ordersOf = ({ ID }: Package) =>
      collected.map(({ order }) => order).filter(order => order.CODConfirmationID === ID)
    return pageOf(
      found.map(item => summed(item, ordersOf(item))),
      request,
    )
  },
  Distribution_DriverCOD_Package_Item(request: OfPackage) {
    const { found, contents } = openPackage(request)
    // Gives undefined, not an error, when the package is not found.
    return found && { ...summed(found, contents), ListDetail: contents }
  },
  /** The id -1 stands for a new package. */
  Distribution_DriverCOD_Package_Save(request: OfPackage) {
    const { id, lstID } = request.body
    const { found, packages, orders } = openPackage(request)
    if (id !== -1 && !found) return gone
    if (found && closed(found)) return done
    // IDs that are not among the driver's collected orders drop out here without an error.
    const added = orders.filter(({ ID }) => lstID.includes(ID))
    const isFree = ({ StatusID, TypeOfContractPaymentID, CODConfirmationID }: CODOrder) =>
      StatusID === codStatus.collected && TypeOfContractPaymentID === paidIn.cash && !CODConfirmationID
    // The length is tested as well because every is true for an empty list. One order that is not
    // free refuses the whole request, before anything has been written.
    if (!added.length || !added.every(isFree))
      return { Error: 'Có đơn hàng <b>đã thuộc gói khác</b> hoặc chưa thu tiền mặt.' }
    // An existing package keeps its ID; a new one gets the highest plus one, so 13 after 12,
    // whatever the order of the list.
    const ID = found?.ID ?? Math.max(...packages.map(({ ID }) => ID)) + 1
    if (!found)
      packages.unshift({
        ID,
        Code: `GOI-${ID}`,
        StatusID: packageStatus.created,
        CreatedBy: fullName(request.account),
        CreatedDate: new Date().toISOString(),
      })
    // This alone puts the orders into the package.
    for (const order of added) order.CODConfirmationID = ID
    return ID
  },
  // Takes orders out of a package. The package itself stays, even when none are left in it.
  Distribution_DriverCOD_Package_Delete(request: OfPackage) {
    const { found, contents } = openPackage(request)
    if (!found) return gone
    if (closed(found)) return done
    const removed = contents.filter(({ ID }) => request.body.lstID.includes(ID))
    if (!removed.length) return { Error: 'Đơn hàng không thuộc gói này.' }
    // With null the order counts as free again and can join another package.
    for (const order of removed) order.CODConfirmationID = null
    return {}
  },
  Distribution_DriverCOD_Package_Completed(request: OfPackage) {
    const { found, contents } = openPackage(request)
    if (!found) return gone
    if (closed(found)) return done
    if (!contents.length) return { Error: 'Gói chưa có đơn hàng nào.' }
    found.StatusID = packageStatus.completed
    // Uses the contents found before the package was closed; the orders keep their
    // CODConfirmationID, so they still belong to it.
    for (const order of contents) order.StatusID = codStatus.handedOver
    return {}
  },
}
