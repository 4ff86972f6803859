import { expect, test } from 'vitest'
import type { QuantityForm } from './enter-quantities'
import { takeOver } from './others-changes'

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
