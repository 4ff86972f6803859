import type { OrderLine } from '@/records/warehouse'
import { findGoods } from '@/trips/building/find-goods'
import { gatherOrders } from '@/trips/building/gather-orders'
import type { Gathering } from '@/trips/building/put-chosen'

interface Gathers extends Pick<Gathering, 'add'> {
  title: string
  search: (code: string) => Promise<OrderLine[] | undefined>
  gathered: () => OrderLine[]
}

/** How a carrier finds the goods for a trip: each of the two screens has its own. */
export interface Way {
  /** The title above the goods for a new trip. */
  title: string
  /** The request for the goods of an order. */
  asks: (OrderCode: string) => object
  gather: (how: Gathers) => Promise<unknown>
}

const wrongAt = ({ LocationToName }: OrderLine, said: string) =>
  `Lỗi: Hàng hóa tại điểm nhận ${LocationToName ?? ''} ${said}`

export const byCode = (TypeID: number): Way => ({
  title: 'Thêm mới',
  asks: OrderCode => ({ ActionType: 'listopsgroup', OrderCode, TypeID }),
  gather: how => findGoods({ ...how, impossible: line => wrongAt(line, 'không thõa mãn!!!') }),
})

export const byScan: Way = {
  title: 'Thêm đơn hàng',
  asks: OrderCode => ({ ActionType: 'listOPSGroup', OrderCode }),
  gather: how =>
    gatherOrders({
      ...how,
      nothingNew: code => `Đơn hàng ${code}đã thêm hết các chi tiết vào chuyến trước đó!`,
      impossible: line => wrongAt(line, 'không thỏa mãn!'),
    }),
}
