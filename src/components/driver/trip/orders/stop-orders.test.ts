/*
 * Checks how the goods lines of a stop become orders: which status and word each order gets, and
 * how much cash it brings. A case names only the fields that matter to it, and the helper `orders`
 * fills in the rest before it calls `ordersOf`. The functions run directly on these plain rows,
 * without a screen.
 */
import { expect, test } from 'vitest'
import type { DITOGroupProduct } from '@/records/goods-lines'
import type { TenantSettings } from '@/services/session/setting.service'
import { deliveredAmount, orderWord, ordersOf } from './stop-orders'

type Line = Partial<DITOGroupProduct>
/**
 * The index becomes the ID, and the line's own fields are spread last, so a case can put a line
 * into another order. Left out, the second argument falls back to the planned price.
 */
const orders = (lines: Line[], ...how: [typeof deliveredAmount?]) =>
  ordersOf(
    lines.map((line, i) => ({ ID: i, OrderID: 1, ...line }) as DITOGroupProduct),
    ...how,
  )

const delivered = { DITOGroupProductStatusID: 219 }
const cancelled = { IsCancelDelivery: true }
/**
 * Type 1 alone means put off. Any other type, or none as in `cancelled`, cancels for good.
 */
const putOff = { IsCancelDelivery: true, CancelTypeID: 1 }
const back = { TypeOfDITOGroupProductReturnID: 2 }
const own = { Is7pk: true }

// Cancelled for good beats put off, then come going back, delivered and waiting. Among lines that
// are put off the first decides the word: with 3 before 1 the order stays on the vehicle, though
// the second line is still waiting for approval.
test.each<[string, Line[], TenantSettings, number, string]>([
  ['waits', [delivered, {}], own, 1, 'Đợi giao'],
  ['goes back, also when it was handed over', [delivered, { ...delivered, ...back }], own, 2, 'Đợi giao về kho'],
  ['may go back', [{ ...back, StatusKeepInVehicleConfirmID: 1 }], own, 2, 'Chờ phê duyệt trả kho'],
  ['is delivered', [delivered, delivered], own, 3, 'Đã giao'],
  ['is cancelled, though most of it was delivered', [delivered, { ...delivered, ...cancelled }], own, 4, 'Đã hủy'],
  ['is cancelled in part and put off in part', [putOff, back, { ...cancelled, CancelTypeID: 2 }], own, 4, 'Đã hủy'],
  [
    'is put off, and its first line stays on the vehicle',
    [
      { ...putOff, StatusKeepInVehicleConfirmID: 3 },
      { ...putOff, StatusKeepInVehicleConfirmID: 1 },
    ],
    own,
    5,
    'Đã hẹn giao, giữ lại xe',
  ],
  ['is put off and goes back', [putOff], own, 5, 'Đã hẹn giao, trả về kho'],
  ['has a request', [{ StatusActionRequestID: 10 }], own, 1, 'Đang chờ duyệt'],
  [
    'was cancelled by a request while another is open',
    [{ StatusActionRequestID: 10, StatusActionID: 11 }],
    own,
    1,
    'Huỷ giao',
  ],
  ['was delivered in part by a request', [{ StatusActionID: 22 }], { IsMeridox: true }, 1, 'Giao 1 phần'],
  [
    'has a request, where both flags are set',
    [{ StatusActionID: 55, StatusActionRequestID: 10 }],
    { Is7pk: true, IsMeridox: true },
    1,
    'Đang chờ duyệt',
  ],
  ['has an outcome that nobody has words for', [{ StatusActionID: 88 }], { IsMeridox: true }, 1, 'Đợi giao'],
])('an order that %s', (_, lines, tenant, status, text) => {
  const [order] = orders(lines)
  expect([order.status, orderWord(order, tenant).text]).toEqual([status, text])
})

test('orders stand as their first lines do, and speak for all of their lines', () => {
  // Order 7 takes the lines with index 0 and 2, and a flag set on either of them counts for the
  // order.
  const [first, second] = orders([
    { OrderID: 7, RoutePrice: 5000, HasUpload: false },
    { OrderID: 3, IsPackageReturn: true, QuantityBBGN: 12, QuantityReturn: 1 },
    { OrderID: 7, HasUpload: true, LocationFromIsHub: true },
  ])
  expect(first).toMatchObject({
    OrderID: 7,
    RoutePrice: 5000,
    amount: 5000,
    HasUpload: true,
    LocationFromIsHub: true,
    TypeOfPaymentID: 0,
    lines: [{ ID: 0 }, { ID: 2 }],
  })
  // The 1 gives way to the 12 delivered, as the same number of empties comes back.
  expect(second).toMatchObject({ OrderID: 3, RoutePrice: 0, HasUpload: false, lines: [{ QuantityReturn: 12 }] })
  expect(orders([])).toEqual([])
})

test.each<[string, Line, number]>([
  ['by what was delivered', { CODBBGN: 300.5, RoutePrice: 900 }, 601],
  ['as planned, where nobody may change it', { CODBBGN: 300, RoutePrice: 900, IsDisabledEdit: true }, 900],
  ['nothing, once it was cancelled', { RoutePrice: 900, IsDisabledEdit: true, StatusActionID: 11 }, 0],
  ['what somebody has put right', { RoutePrice: 900, IsDisabledEdit: true, IsCODEdited: true, CODEdited: 450 }, 450],
])('an order brings %s', (_, line, amount) => {
  // The line is passed twice: the server's figures add up, 300.5 + 300.5 = 601, while the planned
  // 900 and the corrected 450 are read from the first line and not doubled.
  expect(orders([line, line], deliveredAmount)[0].amount).toBe(amount)
})
