import { reactive } from 'vue'
import { lineStatus, type DITOGroupProduct } from '@/records/goods-lines'
import { priceOf } from '../../../trip/orders/stop-orders'

export const isUndelivered = ({ DITOGroupProductStatusID }: DITOGroupProduct) =>
  DITOGroupProductStatusID < lineStatus.delivered

/** The lines that the driver hands over: all of them, until he unticks some. */
export function startHandover() {
  const unticked = reactive(new Set<number>())
  const isTicked = ({ ID }: DITOGroupProduct) => !unticked.has(ID)
  const quantity = (line: DITOGroupProduct) => (isTicked(line) ? (line.QuantityBBGN ?? 0) : 0)
  return {
    isTicked,
    quantity,
    price: (line: DITOGroupProduct) => priceOf(line, quantity(line)),
    total: (lines: DITOGroupProduct[]) => lines.reduce((sum, line) => sum + priceOf(line, quantity(line)), 0),

    /** Goods that are sold together with a line are ticked with it. */
    tick(line: DITOGroupProduct, order: DITOGroupProduct[]) {
      const change = isTicked(line) ? 'add' : 'delete'
      for (const { ID, SaleParentID } of order) if (ID === line.ID || SaleParentID === line.ID) unticked[change](ID)
    },
    /** For the server each line is delivered in full, or not at all. */
    delivered: (lines: DITOGroupProduct[]) =>
      lines.map(line => ({ ID: line.ID, QuantityBBGN: isTicked(line) ? (line.QuantityTranfer ?? 0) : 0 })),
  }
}

export type Handover = ReturnType<typeof startHandover>
