import { handOver, type StockLine } from '@/records/warehouse'
import { distinct, groupBy, sum } from '@/services/values'

/** When an order was found on the truck, and where the phone was. */
export interface Mark {
  ScanAt: Date
  ScanLat: number | null
  ScanLng: number | null
}
/** Marks by the ID of their order. */
type Marks = ReadonlyMap<number, Mark>

const statusOf = ({ ConfirmStatusID }: StockLine) => ConfirmStatusID ?? 0

export const isHandedOver = (line: StockLine) => statusOf(line) >= handOver.byWarehouse
export const isCancelled = (line: StockLine) => statusOf(line) === handOver.cancelled
export const isChecked = (line: StockLine, marks: Marks) => isHandedOver(line) || marks.has(line.OrderID)

export const ordersIn = (lines: StockLine[]) => distinct(lines.map(({ OrderID }) => OrderID)).length

/** The lines of a trip by order. Orders that are still to be checked come first. */
export function ordersOf(lines: StockLine[], marks: Marks): StockLine[][] {
  const orders = groupBy(lines, ({ OrderID }) => OrderID)
  const isFound = (order: StockLine[]) => order.some(line => isChecked(line, marks))
  return [...orders.filter(order => !isFound(order)), ...orders.filter(isFound)]
}

/** The lines of a trip by product. A line whose delivery is cancelled stays by itself. */
export const productsOf = (lines: StockLine[]): StockLine[][] =>
  groupBy(lines, line => (line.IsCancelDelivery ? line : `${line.ProductCode}_${line.Unit}`))

const isConfirmed = (lines: StockLine[]) => lines.every(line => statusOf(line) >= handOver.byDriver)
/**
 * If the driver confirms first: `isComplete` once he has confirmed all lines, `isOver` once they are also handed over.
 */
export function byDriver(lines: StockLine[]) {
  const isAll = isConfirmed(lines)
  const waits = lines.some(line => statusOf(line) === handOver.byDriver)
  return { isComplete: isAll && waits, isOver: isAll && !waits }
}

/** The products in the form that the server expects beside the lines. */
export const groupedProducts = (lines: StockLine[]) =>
  productsOf(lines).map(items => {
    const { ProductCode, ProductName, Unit, ConfirmStatusID, IsCancelDelivery } = items[0]
    const QuantityPlan = sum(items, 'QuantityPlan')
    return {
      ...{ ProductCode, ProductName, Unit, QuantityPlan, ConfirmStatusID, IsCancelDelivery, items },
      isScan: isConfirmed(items),
    }
  })
