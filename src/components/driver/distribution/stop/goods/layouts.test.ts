/*
 * Checks which layout the pick-up and delivery forms take for a mix of trip, settings, tenant and
 * stop status, and how returned goods follow from delivered ones. A table case builds a session
 * with `at`, asks for the view and flattens it with `drawn` into one string. So a single
 * comparison covers captions, their order, which columns can be filled and the tools of a line.
 * The cases share one line of goods, whose figures reappear in the expected strings.
 */
import { expect, test } from 'vitest'
import type { DITOMaster } from '@/records/distribution'
import type { SysSetting } from '@/records/settings'
import type { TenantSettings } from '@/services/session/setting.service'
import type { AtStop } from '../../../trip/stop/stop-session'
import type { Line, View } from '../../../trip/goods/columns'
import { deliveredLayout, deliveredView } from './delivered-view'
import { receivedView, type Scope } from './received-view'

/**
 * The figures agree with each other: 10 on board less 4 delivered leaves 6 to return. Fields that
 * are left out, such as Unit, are drawn as a bare caption.
 */
const line = {
  ID: 1,
  OrderID: 5,
  OrderCode: 'SO5',
  LocationToName: 'Đại lý',
  ProductCode: 'S1',
  QuantityPlan: 10,
  QuantityTranfer: 10,
  QuantityBBGN: 4,
  QuantityReturn: 6,
} as Line
/**
 * Listed against the order of STT on purpose of the check: the expected strings start with the
 * product and end with the note, so a view that ignores STT fails.
 */
const own = [
  { STT: 3, Code: 'Note1', Describe: 'GHI CHÚ' },
  { STT: 2, Code: 'Quantity' },
  { STT: 1, Code: 'Product' },
]

interface Given {
  trip?: Partial<DITOMaster>
  settings?: SysSetting
  tenant?: TenantSettings
  status?: number
}

/**
 * The cast lets the session hold just these members; a view that reads another one finds
 * undefined. Without a status the stop gets 223, and the delivery cases also try 224 and 225.
 */
const at = ({ trip = {}, settings = {}, tenant = {}, status = 223 }: Given) =>
  ({
    variant: 'distribution_running_detail',
    trip: { ID: 1, ...trip },
    settings,
    tenant,
    stop: { ID: 2, DITOLocationStatusID: status },
    lines: [line],
  }) as unknown as AtStop

/** Fields stand in brackets, buttons of a line after a plus. */
const drawn = ({ heading, groups, columns, tools }: View) =>
  [
    ...(heading ? [`${heading} |`] : []),
    ...(groups ? [groups.open ? '▲' : '▼'] : []),
    ...columns.map(({ caption, edit, text }) => (edit ? `[${caption}]` : `${caption} ${text!(line)}`.trim())),
    ...(tools?.(line, [line]).map(({ text }) => `+ ${text}`) ?? []),
  ].join(', ')

/**
 * Sets the columns and the by-order flag for both directions, so the same trip serves the pick-up
 * table and the delivery table.
 */
const orders = {
  DitoGopInforFromSetting: own,
  DitoGopInforToSetting: own,
  IsMobileTruckRunningShowDetailByOrder_InLocationFrom: true,
  IsMobileTruckRunningShowDetailByOrder_InLocationTo: true,
}
const byPlace = { IsMobileTruckStockGetByDelivery: true }
const byOrder = { IsMobileTruckAllowChangeQuantityByOrder: true, IsMobileTruckAllowChangeQuantityReceivedByOrder: true }
/**
 * 4 on board of 10 planned, which makes the line short.
 */
const short = { ...line, QuantityTranfer: 4 }

// The cases also pin down which flag wins. With `orders` and no place the view has an arrow and a
// bare K.H, because it reads QuantityProduct, which the line lacks. With place 7 the same trip
// loses the arrow and shows K.H 10, read from QuantityPlan.
test.each<[string, Given, Scope, string]>([
  ['by order', { trip: orders }, {}, '▼, NHÓM HÀNG, K.H, [T.Nhận], GHI CHÚ'],
  ['of one order', { trip: orders }, { orderID: 5 }, '▲, NHÓM HÀNG, K.H, [T.Nhận], GHI CHÚ'],
  [
    'of one place, which has no orders',
    { trip: { ...orders, IsMobileOwner: true } },
    { placeID: 7 },
    'HÀNG HÓA S1, K.H 10, [T.Nhận], GHI CHÚ',
  ],
  [
    'in the columns of the tenant',
    { trip: { DitoGopInforFromSetting: own } },
    {},
    'NHÓM HÀNG, K.H 10, [T.Nhận], GHI CHÚ',
  ],
  [
    'of fuel',
    { trip: { ...byPlace, IsMobileTruckAllowOCRConfirmReceivedLocationTo: true }, tenant: { IsNolpa: true } },
    { placeID: 7 },
    'Điểm giao: Đại lý |, Mã đơn hàng: SO5, Hàng hóa: S1, Đơn vị:, Kế hoạch : 10, [Thực nhận:], [VCF nhận:], [Số lít 15 nhận:], [Số chứng từ:], [Hệ số RON:], [Đơn giá bán lẻ:], + Chụp ảnh, + Xem ảnh',
  ],
  ['for a place', { trip: byPlace }, { placeID: 7 }, 'Đại lý |, Hàng hóa S1, Số DN, Đ.V, K.H 10, [T.Nhận]'],
  ['in boxes', { tenant: { IsTruckCustomInput: true } }, {}, 'NHÓM HÀNG, HÀNG HÓA S1, [SẢN LƯỢNG], ĐƠN VỊ, SỐ SO'],
  [
    'with products',
    { trip: { IsMobileOwner: true, ...byOrder } },
    { orderID: 5 },
    'Đơn hàng: SO5 |, Hàng hóa S1, Đ.V, K.H 10, [T.Nhận]',
  ],
  [
    'of an order that stands for itself',
    { settings: { IsMobileTruckShowOrderGroup: true } },
    { orderID: 5 },
    'Hàng hóa S1, Đ.V, K.H 10, [T.Nhận]',
  ],
  ['with groups', {}, {}, 'Nhóm hàng, Hàng hóa S1, [Sản lượng]'],
])('what is taken on board %s', (_, given, scope, expected) => {
  // The lines are passed in directly, so the scope decides only the layout here. Place 7 need not
  // match anything on the line.
  expect(drawn(receivedView(at(given), scope, [line]))).toBe(expected)
})

test('a line that falls short at the pick-up asks why', () => {
  // These two flags together choose the layout with the reason tool. With 10 of 10 on board there
  // is no tool; with 4 there is one, marked as missing until the line has a reason ID.
  const { tools } = receivedView(at({ trip: { IsMobileOwner: true, IsMobileTruckRecordReasonGet: true } }), {}, [line])
  expect(tools!(line, [])).toEqual([])
  expect(tools!(short, [])).toMatchObject([{ text: 'Lý do lấy hàng không đủ', missing: true }])
  expect(tools!({ ...short, ReasonGetID: 3 }, [])[0].missing).toBeFalsy()
})

/**
 * With these flags the stop's status decides: at 224 both quantities can be filled, at 225 they
 * are drawn as plain 4 and 6. The layout by order keeps its delivered field even at 225.
 */
const settled = { IsMobileTruckNotChangeQuantityGroupProductBBGN: true, IsMobileTruckChangeQuantityReturn: true }

// The boolean is the `merged` argument of `deliveredLayout`. With the same trip, true removes the
// arrow, as merged lines are not grouped by order.
test.each<[string, Given, boolean, string]>([
  ['by order', { trip: orders }, false, '▼, NHÓM HÀNG, [G.Hàng], T.Về 6, GHI CHÚ'],
  ['merged, which has no orders', { trip: orders }, true, 'NHÓM HÀNG, [G.Hàng], T.Về 6, GHI CHÚ'],
  [
    'with reasons',
    { trip: { IsMobileOwner: true, IsMobileTruckRecordReasonDelivery: true } },
    false,
    'Hàng hóa S1, Đ.V, [G.Hàng], T.Về 6, + Lý do giao hàng không đủ',
  ],
  [
    'of fuel',
    { trip: { IsMobileOwner: true }, tenant: { IsNolpa: true } },
    false,
    'Mã đơn hàng: SO5, Hàng hóa: S1, Đơn vị:, [Thực giao:], [VCF giao:], [Số lít 15 giao:]',
  ],
  [
    'with products',
    { trip: { IsMobileOwner: true, ...byOrder } },
    false,
    'Đơn hàng: SO5 |, Hàng hóa S1, Đ.V, [G.Hàng], T.Về 6',
  ],
  [
    'in boxes',
    { tenant: { IsTruckCustomInput: true } },
    false,
    'HÀNG HÓA S1, [GIAO HÀNG], TRẢ VỀ 6, CHÊNH LỆCH -6, ĐƠN VỊ, SỐ SO',
  ],
  ['with returns', {}, false, 'Hàng hóa S1, Số DN, Đ.Vị, [G.Hàng], T.Về 6'],
  [
    'with returns to fill in',
    { trip: { IsMobileTruckChangeQuantityReturn: true } },
    false,
    'Hàng hóa S1, Số DN, Đ.Vị, [G.Hàng], [T.Về]',
  ],
  [
    'with returns, while goods are unloaded',
    { trip: settled, status: 224 },
    false,
    'Hàng hóa S1, Số DN, Đ.Vị, [G.Hàng], [T.Về]',
  ],
  [
    'with returns, once all is unloaded',
    { trip: settled, status: 225 },
    false,
    'Hàng hóa S1, Số DN, Đ.Vị, G.Hàng 4, T.Về 6',
  ],
  [
    'by order, once all is unloaded',
    { trip: { ...orders, ...settled }, status: 225 },
    false,
    '▼, NHÓM HÀNG, [G.Hàng], T.Về 6, GHI CHÚ',
  ],
])('what is delivered %s', (_, given, merged, expected) => {
  const session = at(given)
  expect(drawn(deliveredView(session, deliveredLayout(session, merged), [line]))).toBe(expected)
})

test('what comes back follows from what is delivered, and is never more than that', () => {
  const session = at({ trip: { IsMobileTruckChangeQuantityReturn: true } })
  // In this layout the delivered and the returned column are the last two. Another column behind
  // them would break this pick.
  const [delivered, returned] = deliveredView(session, 'returns', [line]).columns.slice(-2)
  // 7 of the 10 on board are delivered, so 3 must come back.
  const edited = { ...line, QuantityBBGN: 7 }
  delivered.edited!(edited, line)
  expect(edited.QuantityReturn).toBe(3)
  // With 7 delivered, at most 3 can come back. 2 is kept, but 4 becomes 0 and not 3: a value out
  // of range is cleared, not cut down to the limit.
  for (const [typed, kept] of [
    [2, 2],
    [4, 0],
    [-1, 0],
  ]) {
    edited.QuantityReturn = typed
    returned.limit!(edited, line, edited)
    expect(edited.QuantityReturn).toBe(kept)
  }
  // More delivered than the 10 on board would give -2, and the result stays at 0.
  edited.QuantityBBGN = 12
  delivered.edited!(edited, line)
  expect(edited.QuantityReturn).toBe(0)
})
