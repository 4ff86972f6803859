/*
 * Checks the rules for a delivery's orders without a page: which requests fit, whether quantities
 * can be saved, which stock takes goods back and when another order has to wait. A hand-made
 * session holds three goods lines in two orders, and the driver's entries are laid over the first
 * order. The second order stays as planned and serves as the neighbour that may be blocked.
 * Expected results follow from small figures, 10 pieces at 100.4, so that rounding of the cash
 * shows.
 */
import { expect, test } from 'vitest'
import { stopKind, type DITOLocation } from '@/records/distribution'
import type { DITOGroupProduct } from '@/records/goods-lines'
import { newWork, ordersAt } from '../../../trip/orders/order-work'
import type { OrderEdit } from '../../../trip/orders/stop-orders'
import type { AtStop } from '../../../trip/stop/stop-session'
import { isFarOff } from './far-off'
import {
  asksStock,
  canBeSaved,
  hasEdits,
  orderInHand,
  ordersFor,
  requested,
  returnStock,
  type OrderRequest,
} from './order-edits'
import { totals } from '../orders'

type Line = Partial<DITOGroupProduct>
/**
 * What a case changes. The line goes into both lines of the first order, the edit is the driver's
 * entry for that order, and the rest goes into the stop.
 */
interface Given {
  line?: Line
  edit?: Partial<OrderEdit>
  stop?: Partial<DITOLocation>
}

/**
 * The entry for goods that don't come back stands first on purpose: a planned stock missing from
 * the list falls back to the first entry, and so to no return.
 */
const stocks = [
  { ID: -1, Name: 'Không có hàng trả về' },
  { ID: 501, Name: 'Kho 1' },
  { ID: 502, Name: 'Kho 2' },
]
/**
 * Delivered as loaded, with no request and no outcome. 10 pieces at 100.4 make the 1004 in cash,
 * and 502 is the stock the goods came from.
 */
const sent = {
  DateFromLeave: '2026-01-01',
  LocationFromID: 502,
  CODUnitPrice: 100.4,
  QuantityTranfer: 10,
  QuantityBBGN: 10,
  CODTransfer: 1004,
  CODBBGN: 1004,
}
const line = (ID: number, OrderID: number, more: Line = {}) =>
  ({ ID, OrderID, OrderCode: `DO${OrderID}`, ...sent, ...more }) as DITOGroupProduct

/** Two lines of the order 1, of which the second is a gift, and one of the order 2. */
const at = ({ line: more, edit, stop }: Given = {}) =>
  ({
    lines: [line(11, 1, more), line(12, 1, { CODUnitPrice: 0, CODTransfer: 0, CODBBGN: 0, ...more }), line(21, 2)],
    returnStocks: stocks,
    tenant: { IsMeridox: true },
    stop: { LocationType: stopKind.delivery, ...stop },
    work: Object.assign(newWork(), { edits: edit ? { 1: { lines: {}, ...edit } } : {} }),
  }) as unknown as AtStop

/**
 * The order matters, as the offered requests are listed in this sequence. 22 and 88 appear
 * together below because both ask for returned goods and cash as due.
 */
const kinds = [11, 22, 55, 66, 88] as const
/** The requests that are offered for order 1. */
const asks = (session: AtStop) => kinds.filter(kind => ordersFor(session, kind).some(({ OrderID }) => OrderID === 1))
const first = (session: AtStop) => ordersAt(session)[0]

/**
 * A typed shortage, 8 of 10 on the line that costs something. The constant below has the same 8 as
 * a figure the server already holds, which by itself is no entry of the driver.
 */
const short = { lines: { 11: 8 } }
const saved = { QuantityBBGN: 8 }

// A case gives the changes, the requests offered for the first order, whether it can be saved and
// whether its stock is shown. Typing the planned 10 again still counts as an entry, so it can be
// saved and no longer cancelled. Cash of 904 is no difference for 9 pieces, because 903.6 is
// rounded before it is compared.
test.each<[string, Given, number[], 'to save' | '', 'stock' | '']>([
  ['is as planned', {}, [11], '', ''],
  ['is short', { edit: short }, [22, 88], '', 'stock'],
  ['is short, and nothing comes back', { edit: { ...short, warehouse: -1 } }, [], 'to save', 'stock'],
  [
    'is short, and its stock takes nothing back',
    { edit: short, line: { LocationFromID: 999 } },
    [],
    'to save',
    'stock',
  ],
  [
    'is short, where all goods go to one stock',
    { edit: { ...short, warehouse: -1 }, stop: { IsStockToReturn: true } },
    [22, 88],
    'to save',
    '',
  ],
  ['brings goods back anyway', { edit: short, line: { IsReturn: true } }, [22, 88], '', ''],
  ['has more than planned', { edit: { lines: { 11: 12 } } }, [], 'to save', ''],
  ['has the old figure again', { edit: { lines: { 11: 10 } } }, [], 'to save', ''],
  ['was saved short', { line: saved }, [11], '', ''],
  ['was saved short, and nothing comes back', { line: { ...saved, LocationReturnID: -1 } }, [11], '', 'stock'],
  [
    'was saved short, and goes to a stock after all',
    { line: { ...saved, LocationReturnID: -1 }, edit: { warehouse: 501 } },
    [22, 88],
    '',
    'stock',
  ],
  ['has a stock for nothing', { edit: { warehouse: 501 } }, [11], '', ''],
  ['has other cash', { edit: { cod: 900 } }, [55], '', ''],
  ['has the cash of its quantities', { edit: { lines: { 11: 9 }, cod: 904 } }, [22, 88], '', 'stock'],
  ['is short and has other cash', { edit: { ...short, cod: 900 } }, [66], '', 'stock'],
  ['has other cash, and nothing comes back', { edit: { ...short, cod: 900, warehouse: -1 } }, [], 'to save', 'stock'],
  [
    'has other cash, which nobody may ask about',
    { edit: { cod: 900 }, line: { ActionConfigs: ['CancelDelivery', 'PartiallyAndCODEdited'] } },
    [],
    '',
    '',
  ],
  [
    'is short and has other cash, which nobody may ask about',
    { edit: { ...short, cod: 900 }, line: { ActionConfigs: ['CODEdited', 'PartiallyCancel'] } },
    [],
    '',
    'stock',
  ],
  ['is short, whatever may be asked', { edit: short, line: { ActionConfigs: [] } }, [22, 88], '', 'stock'],
  ['had its cash put right', { edit: { cod: 900 }, line: { IsCODEdited: true, CODEdited: 500 } }, [11], '', ''],
  ['may not be cancelled', { line: { ActionConfigs: ['Redelivery'] } }, [], '', ''],
  ['has still to be picked up', { line: { DateFromLeave: null } }, [], '', ''],
  [
    'has a request',
    { edit: { ...short, cod: 900 }, line: { StatusActionRequestID: 1, TypeOfActionRequestID: 22 } },
    [],
    '',
    'stock',
  ],
  [
    'has a request about its cash',
    { edit: short, line: { StatusActionRequestID: 1, TypeOfActionRequestID: 55 } },
    [],
    '',
    '',
  ],
  ['has an outcome', { edit: short, line: { StatusActionID: 11 } }, [], '', 'stock'],
  ['may not be changed', { edit: { ...short, cod: 900 }, line: { IsDisabledEdit: true } }, [11], '', ''],
])('an order that %s', (_, given, requests, save, stock) => {
  const session = at(given)
  expect([asks(session), canBeSaved(session, first(session)), asksStock(session, first(session))]).toEqual([
    requests,
    !!save,
    !!stock,
  ])
})

test.each<[OrderRequest, Partial<OrderEdit>, object]>([
  [11, {}, { OrderCode: 'DO1', ID: 1, LocationReturnID: 502 }],
  [
    22,
    { ...short, warehouse: 501 },
    { OrderCode: 'DO1', ID: 1, LocationReturnID: 501, ListGroupProduct: [{ ID: 11, QuantityBBGN: 8 }] },
  ],
  [55, { cod: 900 }, { OrderCode: 'DO1', ID: 1, CODBBGN: '900' }],
  [
    66,
    { ...short, cod: 900 },
    { OrderCode: 'DO1', ID: 1, CODBBGN: '900', LocationReturnID: 502, ListGroupProduct: [{ ID: 11, QuantityBBGN: 8 }] },
  ],
])('a request of kind %i says what it is about, in its order', (kind, edit, entry) => {
  const session = at({ edit })
  const [order] = ordersFor(session, kind)
  // Compared as text, because an ordinary comparison of objects would ignore the order of the
  // fields. The gift line is absent from the goods, as its quantity is unchanged.
  expect(JSON.stringify(requested(session, order, kind))).toBe(JSON.stringify(entry))
})

test('goods go back to the stock that was chosen or planned, or to the first that takes them', () => {
  // Session and order come from two separate builds with the same data, so replacing the list of
  // stocks touches the session alone.
  const stock = (given: Given, returnStocks = stocks) =>
    returnStock(Object.assign(at(given), { returnStocks }), first(at(given)))
  // In turn: the planned stock, the one already decided, 0 read as none decided, the driver's
  // choice before the decided one, and stock 7, which isn't in the list. For 7 the first entry is
  // taken, -1 or 501, but with an empty list there is nothing to check against and 7 stays.
  expect([
    stock({}),
    stock({ line: { LocationReturnID: 501 } }),
    stock({ line: { LocationReturnID: 0 } }),
    stock({ line: { LocationReturnID: 501 }, edit: { warehouse: 502 } }),
    stock({ line: { LocationFromID: 7 } }),
    stock({ line: { LocationFromID: 7 } }, []),
    stock({ line: { LocationFromID: 7 } }, stocks.slice(1)),
  ]).toEqual([502, 501, 502, 502, -1, 7, 501])
})

test('cash follows what is typed, and what was collected stands beside it', () => {
  const session = at({ edit: { ...short, cod: 900 }, line: { IsPackageReturn: true } })
  expect(first(session)).toMatchObject({
    amount: 900,
    lines: [{ QuantityBBGN: 8, QuantityReturn: 8, CODBBGN: 1004 }, { QuantityBBGN: 10 }],
  })
  // The total counts what is due, not the 900 collected: 8 times 100.4 is 803.2, plus 1004 for the
  // second order. The gift adds nothing.
  expect(totals(session)).toMatchObject({ orders: 2, cash: 803.2 + 1004 })
  expect(first(at({ edit: short })).amount).toBe(803.2)
})

test('one order is in hand at a time, until nothing about it is open', () => {
  // Returns who blocks the second order, who blocks the first, and whether anything is open at the
  // stop. The order in hand never blocks itself, so the middle value stays undefined.
  const other = (edit?: Partial<OrderEdit>, line?: Line) => {
    const session = at({ edit, line })
    return [
      orderInHand(session, ordersAt(session)[1])?.OrderCode,
      orderInHand(session, first(session)),
      hasEdits(session),
    ]
  }
  expect(other()).toEqual([undefined, undefined, false])
  expect(other(short)).toEqual(['DO1', undefined, true])
  expect(other({ cod: 900 })).toEqual(['DO1', undefined, true])
  expect(other({ cod: 1004 })).toEqual([undefined, undefined, false])
  // A stock chosen for a saved shortage is open at the stop, but holds up no other order. With a
  // pending request, as in the next case, the typed entry doesn't count at all.
  expect(other({ warehouse: 501 }, saved)).toEqual([undefined, undefined, true])
  expect(other(short, { StatusActionRequestID: 1 })).toEqual([undefined, undefined, false])
})

// Three times the expected quantity is the limit. In floating point 3 times 0.1 is slightly above
// 0.3, so without the tolerance 0.3 would pass as normal; 0.299 is 0.001 short and stays below.
test.each([
  [2, 6, true],
  [2, 5, false],
  [0, 1, true],
  [0, 0, false],
  [0.1, 0.3, true],
  [0.1, 0.299, false],
])('%d expected and %d typed are far from the plan: %s', (taken, typed, isFar) => {
  // The cases name the expected quantity first, while the function takes the typed one first.
  expect(isFarOff(typed, taken)).toBe(isFar)
})
