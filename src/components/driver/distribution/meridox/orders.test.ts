/*
 * Checks the sums, papers, request texts, search and phone numbers of a stop's orders on plain
 * records, without opening the app. Lines with the same OrderID form one order, so most cases
 * hinge on whether something holds for a line, an order or the whole stop.
 */
import { expect, test } from 'vitest'
import { stopKind, type DITOLocation } from '@/records/distribution'
import type { DITOGroupProduct } from '@/records/goods-lines'
import { newWork } from '../../trip/orders/order-work'
import { cashBy, ordersOf } from '../../trip/orders/stop-orders'
import type { AtStop } from '../../trip/stop/stop-session'
import { allowsRequest, found, hasAllPapers, phonesOf, requestWord, totals } from './orders'

const line = (OrderID: number, more: Partial<DITOGroupProduct> = {}) =>
  ({ ID: OrderID, OrderID, OrderCode: `DO${OrderID}`, CODTransfer: 30, CODBBGN: 20, ...more }) as DITOGroupProduct
const at = (LocationType: number, lines: DITOGroupProduct[]) =>
  ({ lines, tenant: { IsMeridox: true }, work: newWork(), stop: { LocationType } as DITOLocation }) as AtStop

// The columns after the fields are isCounted, then the cash for what was taken and for what was
// delivered. With the tax, 10,000 * 3 * 1.08 gives 32,400, and 1.5 pieces give 16,200.
test.each<[string, Partial<DITOGroupProduct>, boolean, number, number]>([
  ['as the server has it', {}, false, 30, 20],
  ['as planned, where nothing can be changed', { IsDisabledEdit: true, RoutePrice: 70 }, false, 70, 70],
  [
    'as nothing, where the delivery was cancelled by a request',
    { IsDisabledEdit: true, RoutePrice: 70, StatusActionID: 11 },
    false,
    0,
    0,
  ],
  [
    'by quantities, with the tax',
    { CODUnitPrice: 10_000, QuantityTranfer: 3, QuantityBBGN: 1.5, Tax: 8 },
    true,
    32_400,
    16_200,
  ],
  ['by quantities, without a price', { QuantityTranfer: 3 }, true, 0, 0],
])('the cash of an order counts %s', (_, more, isCounted, taken, delivered) => {
  expect(cashBy('CODTransfer', [line(1, more)], isCounted)).toBeCloseTo(taken)
  expect(cashBy('CODBBGN', [line(1, more)], isCounted)).toBeCloseTo(delivered)
})

// Each line comes to 9053 * 1.5 = 13,579.5. Together that is 27,159; rounding each line up first
// would give 27,160.
test('typed quantities are rounded for the whole order, not line by line', () => {
  const half = { CODUnitPrice: 9053, QuantityBBGN: 1.5 }
  expect(cashBy('CODBBGN', [line(1, half), line(1, half)], true)).toBe(27_159)
})

// Order 1 has two lines, which makes 2 * 30 at a pick-up and 2 * 20 at a delivery. Order 2 counts
// as an order, but not as one with cash.
test('a stop adds up what is taken on board there, or delivered', () => {
  const lines = [line(1), line(1), line(2, { CODTransfer: 0, CODBBGN: 0 })]
  expect(totals(at(stopKind.pickUp, lines))).toEqual({ orders: 2, withCash: 1, cash: 60 })
  expect(totals(at(stopKind.delivery, lines))).toEqual({ orders: 2, withCash: 1, cash: 40 })
  expect(totals(at(stopKind.delivery, []))).toEqual({ orders: 0, withCash: 0, cash: 0 })
})

test('an order has its papers with one of its lines, a stop with all of its orders', () => {
  expect(hasAllPapers(at(stopKind.delivery, [line(1, { HasUpload: true }), line(1)]))).toBe(true)
  expect(hasAllPapers(at(stopKind.delivery, [line(1, { HasUpload: true }), line(2)]))).toBe(false)
  expect(hasAllPapers(at(stopKind.delivery, []))).toBe(true)
})

// The order of the checks matters: an open request hides the outcome, and an outcome hides the
// plain cancellation. An unknown outcome such as 99 gives an empty text.
test.each<[Partial<DITOGroupProduct>, string]>([
  [{ StatusActionRequestID: 2, StatusActionID: 22 }, 'Đang được xử lý'],
  [{ StatusActionID: 88 }, 'Trả về chênh lệch'],
  [{ StatusActionID: 99 }, ''],
  [{ IsCancelDelivery: true }, 'HỦY GIAO'],
  [{ IsCancelDelivery: true, StatusActionID: 11 }, 'Huỷ giao'],
  [{}, ''],
])('%o is called "%s"', (more, word) => {
  expect(requestWord(ordersOf([line(1, more)])[0])).toBe(word)
})

// A search by order code keeps all lines of the order, while one by product cuts them down and
// drops orders left with none.
test('orders are found by their codes, lines by their products, and capitals count', () => {
  const orders = ordersOf([
    line(1, { ProductCode: 'Gao' }),
    line(1, { ProductCode: 'Muoi' }),
    line(2, { ProductCode: 'Muoi' }),
  ])
  const show = (kind: 11 | 22, text: string) =>
    found(orders, { kind, text }).map(({ OrderID, lines }) => [OrderID, lines.length])
  expect([show(11, ''), show(11, 'DO1'), show(11, 'do1'), show(22, 'Gao')]).toEqual([
    [
      [1, 2],
      [2, 1],
    ],
    [[1, 2]],
    [],
    [[1, 1]],
  ])
})

test('numbers are listed once, and an empty list of requests allows none', () => {
  expect(
    phonesOf(
      ordersOf([line(1, { CellPhone1: '1', CellPhone2: '' }), line(1, { CellPhone1: '2', CellPhone2: '1' })])[0],
    ),
  ).toEqual(['1', '2'])
  expect(
    [undefined, [], ['CancelDelivery']].map(ActionConfigs => allowsRequest({ ActionConfigs }, 'CancelDelivery')),
  ).toEqual([true, false, true])
})
