import { handOver, type StockLine } from '@/records/warehouse'
import { distinct, groupBy, sum } from '@/services/values'

/** That an order was found on the truck: when, and where the phone was. */
export interface Mark {
  ScanAt: Date
  ScanLat: number | null
  ScanLng: number | null
}
/** By the order. */
type Marks = ReadonlyMap<number, Mark>

const statusOf = ({ ConfirmStatusID }: StockLine) => ConfirmStatusID ?? 0

export const isHandedOver = (line: StockLine) => statusOf(line) >= handOver.byWarehouse
export const isCancelled = (line: StockLine) => statusOf(line) === handOver.cancelled
export const isChecked = (line: StockLine, marks: Marks) => isHandedOver(line) || marks.has(line.OrderID)

export const ordersIn = (lines: StockLine[]) => distinct(lines.map(({ OrderID }) => OrderID)).length

/** The orders of a trip, those first that are still to be found. */
export function ordersOf(lines: StockLine[], marks: Marks): StockLine[][] {
  const orders = groupBy(lines, ({ OrderID }) => OrderID)
  const isFound = (order: StockLine[]) => order.some(line => isChecked(line, marks))
  return [...orders.filter(order => !isFound(order)), ...orders.filter(isFound)]
}

/** The same goods of all orders together. A line that is not to be delivered stays by itself. */
export const productsOf = (lines: StockLine[]): StockLine[][] =>
  groupBy(lines, line => (line.IsCancelDelivery ? line : `${line.ProductCode}_${line.Unit}`))

const isConfirmed = (lines: StockLine[]) => lines.every(line => statusOf(line) >= handOver.byDriver)
/** Where the driver confirms first: whether he has confirmed all, and whether all of that has left already. */
export function byDriver(lines: StockLine[]) {
  const isAll = isConfirmed(lines)
  const waits = lines.some(line => statusOf(line) === handOver.byDriver)
  return { isComplete: isAll && waits, isOver: isAll && !waits }
}

/** Products as the server wants them beside the lines. */
export const groupedProducts = (lines: StockLine[]) =>
  productsOf(lines).map(items => {
    const { ProductCode, ProductName, Unit, ConfirmStatusID, IsCancelDelivery } = items[0]
    const QuantityPlan = sum(items, 'QuantityPlan')
    return {
      ...{ ProductCode, ProductName, Unit, QuantityPlan, ConfirmStatusID, IsCancelDelivery, items },
      isScan: isConfirmed(items),
    }
  })
