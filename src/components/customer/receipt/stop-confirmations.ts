import type { Operation } from '@/app/endpoints'
import { stopKind, stopStatus as containerStopStatus } from '@/records/container'
import type { CustomerCOTOLocation, CustomerDITOLocation } from '@/records/customer-trips'
import { stopStatus } from '@/records/distribution'
import type { SysSetting } from '@/records/settings'
import { isStand } from '../trips/stops/delivery-stops'

/** How a customer confirms his goods at a stop. */
export interface StopConfirmation {
  caption: string
  right: string
  /** The quantity of each line that he confirms: received or handed over. */
  field: 'VolumeBBGN' | 'VolumeTranfer'
  lines: Operation
  update: Operation
  /** The setting with which he can't change the quantities. */
  isFixed: keyof SysSetting
  isRequired?: boolean
  isDone?: boolean
  done: string
}

const received = (
  stop: Pick<CustomerDITOLocation, 'IsConfirmStockProductRequired' | 'IsCustomerConfirmed'>,
): StopConfirmation => ({
  caption: 'Nhận hàng',
  right: 'ActBBGNQuantityConfirm_Distribution',
  field: 'VolumeBBGN',
  lines: 'Customer_Distribution_DeliveryProductList',
  update: 'Customer_Distribution_DeliveryProduct_Update',
  isFixed: 'IsMobileTruckConfirmStockProductSkipCustomerUpdateQuantity',
  isRequired: stop.IsConfirmStockProductRequired,
  isDone: stop.IsCustomerConfirmed,
  done: 'Xác nhận nhận hàng thành công điểm ',
})

const handedOver = (stop: CustomerDITOLocation): StopConfirmation => ({
  caption: 'Giao hàng',
  right: 'ActTranferQuantityConfirm_Distribution',
  field: 'VolumeTranfer',
  lines: 'Customer_Distribution_StockProductList',
  update: 'Customer_Distribution_StockProduct_Update',
  isFixed: 'IsMobileTruckConfirmStockProductTransferSkipCustomerUpdateQuantity',
  isRequired: stop.IsConfirmStockProductTransferRequired,
  isDone: stop.IsCustomerStockConfirmed,
  done: 'Xác nhận giao hàng thành công điểm ',
})

/**
 * Only possible while the truck is at the stop. At a delivery the customer confirms what he receives, at a pick-up what
 * he hands over.
 */
export function atDeliveryStop(stop: CustomerDITOLocation): StopConfirmation | undefined {
  if (stop.DITOLocationStatusID !== stopStatus.arrived) return undefined
  return stop.IsStock || isStand(stop) ? handedOver(stop) : received(stop)
}

export function atContainerStop(stop: CustomerCOTOLocation): StopConfirmation | undefined {
  const kind = Number(stop.isCheck)
  if (stop.COTOLocationStatusID !== containerStopStatus.arrived) return undefined
  if (kind !== stopKind.delivery && kind !== stopKind.other) return undefined
  return {
    ...received(stop),
    right: 'ActBBGNQuantityConfirm_Container',
    lines: 'Customer_Container_DeliveryProductList',
    update: 'Customer_Container_DeliveryProduct_Update',
    isFixed: 'IsMobileContainerConfirmStockProductSkipCustomerUpdateQuantity',
  }
}
