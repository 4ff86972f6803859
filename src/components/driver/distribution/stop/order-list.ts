import { lineStatus, type DITOGroupProduct } from '@/records/goods-lines'
import { grouped } from '@/services/numbers'
import { groupBy, sum, when } from '@/services/values'
import { registersOnly } from '@/trips/rules'
import { isDelivery, isPickUp } from '../../trip/stop/stop-facts'
import type { AtStop, StopSession } from '../../trip/stop/stop-session'
import { isBeforeStart } from './conditions'
import { asShown, column, configuredColumns, productText, showsGoodsByOrder, type Column } from './goods-table'

/** The `TypeOfPackageID` of lines whose quantity is already counted in packages. */
const inPackages = 44

/** An order with its goods lines. All fields but the sums come from its first line. */
interface OrderEntry {
  OrderID: number
  OrderCode: string
  CustomerShortName: string
  Quantity: number
  /** One tenant's number of packages. It is not a sum: the last line with a number has that of the whole order. */
  UserDefine2: number
  OrderStatus: string
  ListOPSGroup: DITOGroupProduct[]
}

export function orderList(lines: DITOGroupProduct[]): OrderEntry[] {
  return groupBy(lines, ({ OrderID }) => OrderID).map(list => ({
    OrderID: list[0].OrderID,
    OrderCode: list[0].OrderCode ?? '',
    CustomerShortName: list[0].CustomerShortName ?? '',
    Quantity: sum(list, 'QuantityPlan'),
    UserDefine2: parseInt(list.filter(line => line.UserDefine2).at(-1)?.UserDefine2 ?? '') || 0,
    OrderStatus: orderStatus(list[0]),
    ListOPSGroup: list,
  }))
}

function orderStatus({ IsRedelivery, IsCancelDelivery, DITOGroupProductStatusID: status }: DITOGroupProduct): string {
  if (IsRedelivery) return 'Hẹn giao'
  if (IsCancelDelivery) return 'Hủy giao'
  return status === lineStatus.delivered
    ? 'Đã giao'
    : status === lineStatus.waiting || status === lineStatus.picked
      ? 'Chưa giao'
      : ''
}

/** The orders of the stop or, before the start, those of the whole trip. */
export const ordersOf = (session: StopSession) =>
  orderList(isBeforeStart(session) ? session.trip.ListGroupProduct : session.lines)

/** A numbered list of orders. */
interface OrderTable {
  head: string[]
  rows: string[][]
  /** Only the first of many rows are shown until the driver asks for all. */
  folded?: number
}

type OrderColumn = [caption: string, text: (order: OrderEntry) => string]

function table(orders: OrderEntry[], [[first, code], ...columns]: OrderColumn[], folded?: number): OrderTable {
  const rows = orders.map((order, i) => [`${i + 1}. ${code(order)}`, ...columns.map(([, text]) => text(order))])
  return { head: [first, ...columns.map(([caption]) => caption)], rows, folded }
}

const code: OrderColumn = ['Mã đơn hàng', order => order.OrderCode]
const customer: OrderColumn = ['Khách hàng', order => order.CustomerShortName]
const amount = ({ tenant }: StopSession): OrderColumn =>
  tenant.IsZHQ ? ['Số kiện', order => grouped(order.UserDefine2)] : ['Sản lượng', order => grouped(order.Quantity)]

const listsOrders = ({ settings }: StopSession) =>
  !!settings.IsMobileTruckShowListOrder && !settings.IsMobileTruckShowOrderGroup

/** The list of orders below the goods of a trip before its start. */
export const tripOrders = (session: StopSession, orders: OrderEntry[]): OrderTable[] =>
  when(
    listsOrders(session) && !session.trip.IsMasterRepair && !registersOnly(session) && orders.length,
    table(orders, [code, amount(session)]),
  )

/** The orders as tables. Some tenants have other columns, such as invoices or the status of each order. */
export function orderTables(session: StopSession, orders: OrderEntry[]): OrderTable[] {
  const { tenant } = session
  if (!listsOrders(session) || !orders.length) return []
  const quantity = amount(session)
  const usual = table(orders, [code, customer, quantity])
  if (!tenant.IsEKT && !tenant.IsGwendora) return [usual]
  if (isBeforeStart(session)) return []
  const at = session as AtStop
  if (tenant.IsGwendora) {
    const invoice: OrderColumn = ['Số hóa đơn', ({ ListOPSGroup: [line] }) => line.SOCode ?? '']
    const distributor: OrderColumn = ['Mã nhà phân phối', ({ ListOPSGroup: [line] }) => line.PartnerCode ?? '']
    const cash: OrderColumn = ['Số tiền COD', ({ ListOPSGroup: [line] }) => grouped(line.RoutePrice)]
    return when(
      isPickUp(at) || isDelivery(at),
      table(orders, isPickUp(at) ? [invoice, distributor, cash] : [invoice, cash], 3),
    )
  }
  if (isDelivery(at)) return [table(orders, [code, customer, quantity, ['Trạng thái đơn', order => order.OrderStatus]])]
  return when(isPickUp(at), usual)
}

/** The card of an order, which unfolds to show its goods lines. */
export interface OrderCard {
  order: OrderEntry
  contact?: { caption: string; name: string; phone: string; isLogged: boolean }
}

/** The person whom the driver can call about an order. */
function contactOf(session: AtStop, { ListOPSGroup: [line] }: OrderEntry): OrderCard['contact'] {
  const { settings } = session
  if (isDelivery(session) && settings.IsMobileShowLocationToInfomation) {
    return {
      caption: 'Người nhận',
      name: line.LocationToContact || 'Chưa có',
      phone: line.LocationToPhone ?? '',
      isLogged: false,
    }
  }
  if (!settings.IsMobileTruckShowOrderGroupContact || !(isPickUp(session) || isDelivery(session))) return undefined
  const { ContactName = '', ContactTelNo = '' } = line.Contact ?? { ContactName: 'Chưa có' }
  return { caption: 'Người liên hệ', name: ContactName, phone: ContactTelNo, isLogged: true }
}

const groupsOrders = ({ settings }: StopSession) =>
  !!settings.IsMobileTruckShowListOrder && !!settings.IsMobileTruckShowOrderGroup

export function orderCards(session: StopSession, orders: OrderEntry[]): OrderCard[] {
  const plain = orders.map(order => ({ order }))
  if (isBeforeStart(session))
    return groupsOrders(session) && !session.trip.IsMasterRepair && !registersOnly(session) ? plain : []
  const at = session as AtStop
  if (showsGoodsByOrder(at)) return plain
  return groupsOrders(session) ? orders.map(order => ({ order, contact: contactOf(at, order) })) : []
}

/** The lines of an unfolded order, with the columns that are shown for each. */
export function orderLines(
  session: StopSession,
  { ListOPSGroup }: OrderEntry,
): { line: DITOGroupProduct; label?: string; cells: Column[] }[] {
  const at = session as AtStop
  if (!isBeforeStart(session) && showsGoodsByOrder(at)) {
    const cells = configuredColumns(at)
    return ListOPSGroup.map(line => ({ line: asShown(line, session), cells }))
  }
  const label = productText(session, session.trip.IsMobileTruckShowProduct, 'GroupOfProductCode')
  return ListOPSGroup.map(line => ({ line, label: label(line), cells: orderCells(session, line) }))
}

function orderCells(session: StopSession, line: DITOGroupProduct): Column[] {
  const { trip, settings } = session
  const at = isBeforeStart(session) ? undefined : (session as AtStop)
  const changes = at && trip.IsMobileTruckAllowChangeQuantity
  const delivers = !!at && isDelivery(at)
  const zone = when(trip.IsMobileTruckShowLocationFromZone && (!at || isPickUp(at)), column('Vị trí', 'InventoryZone'))
  const planned = column('Kế hoạch', 'QuantityPlan')
  const taken = column('T.Nhận', 'QuantityTranfer')
  const unit = column('Đơn vị', 'Unit')

  const counts = settings.IsMobileTruckShowOrderGroupQuantity && line.TypeOfPackageID !== inPackages
  const done = delivers ? 'OpsQuantityBBGN' : 'OpsQuantityTranfer'
  const pieces: Column = {
    caption: 'Số lượng',
    text: row => [row.OpsQuantity, ...when(changes, row[done])].map(value => grouped(value)).join(' / '),
  }
  return [
    ...(!changes ? [planned] : delivers ? [taken, column('T.Giao', 'QuantityBBGN')] : [planned, taken]),
    unit,
    ...zone,
    ...when(counts && (line[changes ? done : 'OpsQuantity'] ?? 0) > 0, pieces),
  ]
}
