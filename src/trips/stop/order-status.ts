import { lineStatus, type DITOGroupProduct } from '@/records/distribution'

/** How an order of a stop stands, by the goods lines that it has there. */
export const orderStatus = { waiting: 1, backToStock: 2, delivered: 3, cancelled: 4, putOff: 5 } as const

export function orderStatusOf(lines: DITOGroupProduct[]) {
  const undelivered = lines.find(line => line.IsCancelDelivery || (line.TypeOfDITOGroupProductReturnID ?? 0) > 0)
  if (undelivered?.IsCancelDelivery) return undelivered.CancelTypeID === 1 ? orderStatus.putOff : orderStatus.cancelled
  if (undelivered) return orderStatus.backToStock
  return lines.every(line => line.DITOGroupProductStatusID === lineStatus.delivered) ? orderStatus.delivered : orderStatus.waiting
}
