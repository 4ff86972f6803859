import { stopKind, type COTOGroupProduct } from '@/records/container'
import { dialogService } from '@/services/dialogs/dialog.service'
import { groupBy, sum } from '@/services/values'
import type { ContainerSession } from '../stop/container-kind'
import type { StopContainer } from '../stop/containers'
import OrdersPopup from './orders.popup.vue'

interface ContainerOrder {
  code: string
  customer: string
  quantity: number
  lines: COTOGroupProduct[]
}

export interface OrderList {
  /** The trip, its vehicle, and the container. */
  head: string[]
  orders: ContainerOrder[]
  /** Each order with its quantity alone. */
  isShort: boolean
  /** Each order with its goods, and where they lie in the stock. */
  isDetailed: boolean
  showsZones: boolean
}

function orderOf(lines: COTOGroupProduct[]): ContainerOrder {
  const [{ OrderCode, CustomerName }] = lines
  return { code: OrderCode ?? '', customer: CustomerName ?? '', quantity: sum(lines, 'QuantityPlan'), lines }
}

/** Shows the goods of a container, order by order. */
export function openOrderDetail({ trip, stop }: ContainerSession, { ContainerNo, lines }: StopContainer) {
  const {
    IsMobileContShowListOrder,
    IsMobileContShowOrderDetailGroupByOrder: groups,
    IsMobileContShowLocationPickUpAtLocationFrom: locates,
  } = trip
  const showsZones = !!locates && stop?.isCheck === stopKind.pickUp
  const popupdata: OrderList = {
    head: [trip.Code, `${trip.VehicleRegNo ?? ''} - ${trip.RomoocRegNo ?? ''}`, `Container: ${ContainerNo ?? ''}`],
    orders: groupBy(lines, ({ OrderID }) => OrderID).map(orderOf),
    isShort: !!IsMobileContShowListOrder && !groups,
    isDetailed: showsZones || !!groups,
    showsZones,
  }
  dialogService.popup({ title: 'Danh sách đơn hàng', body: OrdersPopup, popupdata, buttons: [{ text: 'Đóng' }] })
}
