import { shallowReactive } from 'vue'
import { scanList, type Coded, type ReadCode } from '@/flows/scan-list'
import type { OrderLine } from '@/records/warehouse'
import { groupBy } from '@/services/values'
import OrderLines from './OrderLines.vue'
import { putChosen, type Gathering } from './put-chosen'

/** An order that was found by its code, with the goods of it that may go on the trip. */
export interface FoundOrder extends Coded {
  lines: OrderLine[]
}

interface GatherOrders extends Gathering {
  title: string
  /** The goods of an order. Undefined: there are none to be had, and the user has been told. */
  search: (code: string) => Promise<OrderLine[] | undefined>
  /** What has been put on the trip so far. */
  gathered: () => OrderLine[]
  /** The message for an order that has nothing left to add. */
  nothingNew: (code: string) => string
}

/**
 * Lets the user scan or type orders for a trip that is being put together, and choose which of their goods go along.
 */
export function gatherOrders({ title, search, gathered, nothingNew, ...gathering }: GatherOrders) {
  const read: ReadCode<FoundOrder> = async (code, orders) => {
    if (!code) return 'Chưa nhập mã đơn hàng!'
    if (orders.some(({ Code }) => Code === code)) return `Đơn hàng ${code}đã tồn tại!`
    const found = await search(code)
    if (!found) return undefined
    // A server may know an order by more than one code.
    const known = new Set([...gathered(), ...orders.flatMap(({ lines }) => lines)].map(({ ID }) => ID))
    const lines = found
      .filter(({ ID }) => !known.has(ID))
      .map(line => shallowReactive({ ...line, IsCheckGroupProduct: true }))
    if (!lines.length) return nothingNew(code)
    return groupBy(lines, ({ OrderCode }) => OrderCode).map(lines => {
      const { OrderCode: Code } = lines[0]
      const listed = orders.find(order => order.Code === Code)
      if (listed) listed.lines = [...listed.lines, ...lines]
      return listed ?? shallowReactive({ Code, lines })
    })
  }

  return scanList<FoundOrder>({
    title,
    column: 'ĐƠN HÀNG',
    rows: [],
    scans: [{ caption: 'QUÉT MÃ ĐƠN HÀNG', read }],
    typed: { placeholder: 'Nhập mã đơn hàng', read },
    below: OrderLines,
    close: 'Hủy Bỏ',
    agree: 'Đồng ý',
    confirm: orders =>
      putChosen(
        orders.flatMap(({ lines }) => lines),
        gathering,
      ),
  })
}
