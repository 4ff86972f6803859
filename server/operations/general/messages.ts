/*
 * Gives the order and dock details that belong to push messages. The answers are samples: just the
 * order's code follows the request, and the dock times follow the clock.
 */
import type { DockTime, OrderPayment } from '../../../src/records/push-message.ts'
import type { Operations } from '../../tenant.ts'

/**
 * Counted from the moment of the call, so repeated requests give later times.
 */
const inMinutes = (minutes: number) => new Date(Date.now() + minutes * 60_000).toISOString()

/** What push messages ask for. */
export const messages: Operations = {
  // Order 42 becomes "DH-00042"; a number of more than five digits is kept whole.
  Distribution_GetOrderInfoByTrip: ({ body }): OrderPayment => ({
    OrderCode: `DH-${String(body.filter.OrderID).padStart(5, '0')}`,
    RoutePrice: 1_250_000,
    IsPOD: true,
    TypeOfPaymentID: 2,
    TypeOfPaymentName: 'Chuyển khoản',
    TypeOfPaymentNote: 'Khách chuyển khoản trước khi nhận hàng.',
    IsNotAllowChangePaymentMethod: true,
    ListProduct: [
      { ProductName: 'Sữa tươi Đồng Xanh 180 ml', QuantityBBGN: 1200, Unit: 'Thùng', QuantityReturn: 0 },
      { ProductName: 'Nước mắm Hòn 500 ml', QuantityBBGN: 36.5, Unit: 'Thùng', QuantityReturn: 2 },
    ],
  }),
  Distribution_GetDockInfo: (): DockTime => ({ DockName: '04', ETD: inMinutes(45), ETA: inMinutes(105) }),
}
