import { expect, test } from 'vitest'
import type { QuantityColumn, QuantityForm } from './enter-quantities'
import { follow, takeOver } from './others-changes'

interface Line {
  ID?: number
  OrderCode?: string
  ProductID?: number
  ProductCode?: string
  count: number
}
const formOf = (lines: Line[], typed = lines): QuantityForm<Line> => {
  const copies = typed.map(line => ({ ...line }))
  return {
    view: {
      columns: [
        { caption: 'Đơn hàng', text: ({ OrderCode }) => OrderCode },
        { caption: 'SL giao', edit: 'count' },
      ],
    },
    lines: copies,
    loaded: new Map(copies.map((copy, i) => [copy, lines[i]])),
    corrected() {},
  }
}
const counts = ({ lines }: QuantityForm<Line>) => lines.map(({ count }) => count)

test('an entry for merged lines stays though the office takes the first of them off the trip', () => {
  const merged = { ID: 1, ProductID: 7, count: 20 }
  const form = formOf([merged], [{ ...merged, count: 18 }])
  const fresh = formOf([{ ID: 2, ProductID: 7, count: 10 }])
  expect(takeOver(form, fresh, ['ProductID']).changes).toEqual([' · SL giao 10'])
  expect(counts(fresh)).toEqual([18])
})

test('an entry for merged lines stays with its goods though their first line is that of another order', () => {
  const [rice, salt] = ['Gạo', 'Muối'].map((ProductCode, i): Line => ({ ID: i, ProductID: i, ProductCode, count: 10 }))
  const form = formOf([rice, salt], [{ ...rice, count: 8 }, salt])
  const fresh = formOf([
    { ...rice, ID: salt.ID },
    { ...salt, ID: rice.ID },
  ])
  takeOver(form, fresh, ['ProductID'])
  expect(counts(fresh)).toEqual([8, 10])
})

test('who takes back an entry whose answer was lost is not overruled by it', () => {
  const before = [{ ID: 1, OrderCode: 'SO1', count: 10 }]
  const form = formOf(before)
  form.sent = new Map([[form.lines[0], { ...before[0], count: 7 }]])
  const fresh = formOf([{ ...before[0], count: 7 }])
  expect(takeOver(form, fresh).changes).toEqual([])
  expect(counts(fresh)).toEqual([10])
})

test('an entry stays with its goods though others are added to the order, whose lines the server does not number', () => {
  const [rice, salt] = ['Gạo', 'Muối'].map((ProductCode): Line => ({ ID: 5, ProductCode, count: 10 }))
  const form = formOf([rice], [{ ...rice, count: 7 }])
  const fresh = formOf([salt, rice])
  expect(takeOver(form, fresh).changes).toHaveLength(1)
  expect(counts(fresh)).toEqual([10, 7])
})

interface Delivery {
  carried: number
  delivered: number
  returned: number
  Note?: string
}
const columns = {
  carried: { edited: line => Object.assign(line, { delivered: line.carried, returned: 0 }) },
  delivered: { edited: line => Object.assign(line, { returned: line.carried - line.delivered }) },
  returned: {},
} satisfies Record<string, Partial<QuantityColumn<Delivery>>>

test.each<[string, { first: Partial<Delivery>; then?: Partial<Delivery>; Note?: string; shown: number[] }]>([
  [
    'that nothing comes back, though a field has changed that he does not see',
    { first: { delivered: 8, returned: 0 }, Note: 'Gọi trước', shown: [10, 8, 0] },
  ],
  [
    'after a lost answer, where others follow from the figure that stood there before',
    { first: { delivered: 8 }, then: { carried: 10 }, shown: [10, 10, 0] },
  ],
])('what the user has entered stays: %s', (_, { first, then = {}, Note, shown }) => {
  const view = { columns: Object.entries(columns).map(([edit, how]) => ({ caption: edit, edit, ...how })) }
  const formOf = (line: Delivery) =>
    ({ view, lines: [line], loaded: new Map([[line, { ...line }]]) }) as unknown as QuantityForm<Delivery>
  const form = formOf({ carried: 10, delivered: 10, returned: 0 })
  const [line] = form.lines
  function enter(entries: Partial<Delivery>) {
    for (const column of form.view.columns.filter(({ edit }) => edit! in entries)) {
      Object.assign(line, { [column.edit!]: entries[column.edit!] })
      follow(form.view.columns, line, column, () => column.edited?.(line, line))
    }
  }
  enter(first)
  form.sent = new Map([[line, { ...line }]])
  const fresh = formOf({ ...line, Note })
  enter(then)
  takeOver(form, fresh)
  expect(fresh.lines.map(({ carried, delivered, returned }) => [carried, delivered, returned])).toEqual([shown])
})
