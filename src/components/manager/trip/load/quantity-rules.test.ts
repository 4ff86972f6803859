/*
 * Checks the rules that keep carried, delivered and returned quantities in step, one table for the
 * carried figure and one for the other two. Each case calls a limit function, which corrects the
 * line in place and returns a message or undefined, so both the message and the three resulting
 * figures are compared.
 */
import { expect, test } from 'vitest'
import type { Line } from './change-load'
import { limitCarried, limitDelivered, limitReturned } from './quantity-rules'

const under = { IsTransferUnderPlan: true }
const overPlan = '[SL chở] phải khác 0'
const tooMuch = 'Sản lượng nhập vượt quá sản lượng chưa tạo chuyến còn lại của hàng hóa trong đơn hàng'

/** Carried, delivered and returned. */
type Figures = [carried: number, delivered: number, returned: number]
const fields = ['QuantityTranfer', 'QuantityBBGN', 'QuantityReturn'] as const
/**
 * The figures are spread last and so win over the same fields in more. Order and plan are both 10
 * unless a case sets them otherwise.
 */
const lineOf = (figures: Figures, more: Partial<Line> = {}) =>
  ({
    Quantity: 10,
    QuantityPlan: 10,
    ...more,
    ...Object.fromEntries(fields.map((name, i) => [name, figures[i]])),
  }) as Line
const figuresOf = (line: Line) => fields.map(name => line[name])

// Here stored is what the server has and now what the form shows before the carried figure is
// typed. With the setting for less than planned, a typed 0 has two outcomes: at [10, 5, 0] only
// the carried field returns to 10, while at [8, 0, 0] nothing is left to keep and the stored [8,
// 6, 2] returns.
test.each<{
  stored?: Figures
  now?: Figures
  carried: number
  line?: Partial<Line>
  flags?: object
  gives: Figures
  says?: string
}>([
  // Below the order's quantity
  { carried: 6, gives: [6, 6, 0] },
  { carried: 6, line: { QuantityPlan: 4 }, gives: [6, 6, 0] },
  { carried: 0, flags: under, now: [10, 5, 0], gives: [10, 5, 0], says: overPlan },
  { carried: 0, flags: under, stored: [8, 6, 2], now: [8, 0, 0], gives: [8, 6, 2], says: overPlan },
  { carried: 6, flags: under, gives: [6, 6, 0] },
  { carried: 6, flags: under, stored: [6, 5, 1], gives: [6, 5, 1] },
  // Above the plan
  { carried: 13, line: { OrderPlanningQuantity: 3 }, gives: [13, 13, 0] },
  { carried: 14, line: { OrderPlanningQuantity: 3 }, gives: [10, 10, 0], says: tooMuch },
  { carried: 10.3, line: { OrderPlanningQuantity: 0.3 }, gives: [10.3, 10.3, 0] },
  { carried: 11, line: { OrderPlanningQuantity: null }, gives: [11, 11, 0] },
  {
    carried: 11,
    flags: { IsConstrainQuantityTranferPlan: true },
    gives: [10, 10, 0],
    says: 'Lỗi [SL chở] > [SL kế hoạch]',
  },
  // As it came
  { carried: 10, stored: [10, 8, 2], gives: [10, 8, 2] },
  { carried: 10, now: [12, 12, 0], line: { QuantityPlan: 15 }, gives: [10, 10, 0] },
])(
  'carried $carried gives $gives',
  ({ stored = [10, 10, 0], now = stored, carried, line: more, flags = {}, gives, says }) => {
    // Only the carried figure is new; the other two come from now, as they would in the form.
    const line = lineOf([carried, now[1], now[2]], more)
    expect(limitCarried(line, lineOf(stored, more), flags)).toBe(says)
    expect(figuresOf(line)).toEqual(gives)
  },
)

// The decimals matter: 10 - 9.9 is not exactly 0.1 in floating point, so the expected 0.1 holds
// only with rounding.
test.each<{
  field: 'delivered' | 'returned'
  typed: number
  entered?: Figures
  line?: Partial<Line>
  gives: Figures
  says?: string
}>([
  { field: 'delivered', typed: 8, gives: [10, 8, 2] },
  { field: 'delivered', typed: 9.9, gives: [10, 9.9, 0.1] },
  {
    field: 'delivered',
    typed: 12,
    entered: [10, 8, 2],
    gives: [10, 8, 2],
    says: '[SL giao] không được lớn hơn [SL chở]',
  },
  { field: 'delivered', typed: 12, line: { IsOverTransfer: true }, gives: [10, 12, 0] },
  { field: 'returned', typed: 4, gives: [10, 6, 4] },
  {
    field: 'returned',
    typed: 11,
    entered: [10, 7, 3],
    line: { IsOverTransfer: true },
    gives: [10, 7, 3],
    says: '[SL trả về] không được lớn hơn [SL chở]',
  },
])('$field $typed gives $gives', ({ field, typed, entered = [10, 10, 0], line: more, gives, says }) => {
  const before = lineOf(entered, more)
  const [name, limit] =
    field === 'delivered' ? (['QuantityBBGN', limitDelivered] as const) : (['QuantityReturn', limitReturned] as const)
  // A copy takes the typed value, so before still has the figure that a refusal must bring back.
  const line = { ...before, [name]: typed }
  expect(limit(line, before)).toBe(says)
  expect(figuresOf(line)).toEqual(gives)
})
