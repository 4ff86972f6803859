/*
 * Checks `takeOver` on plain objects, without a popup. Each test builds a form with the user's
 * entries and a second one with the lines as loaded again, then reads the result from the second,
 * which `takeOver` changes in place. The first four tests are about finding the same line again;
 * the table at the end is about figures that follow from others, which `follow` has to record
 * before `takeOver` runs.
 */
import { expect, test } from 'vitest'
import type { QuantityColumn, QuantityForm } from './enter-quantities'
import { follow, takeOver } from './others-changes'

interface Line {
  ID?: number
  OrderCode?: string
  ProductID?: number
  ProductCode?: string
  Quantity: number
}
/**
 * `lines` are the figures as loaded, `typed` the same lines as the user left them, paired by
 * index. The form gets copies, so `takeOver` never writes into a test's own constants.
 */
const formOf = (lines: Line[], typed = lines): QuantityForm<Line> => {
  const copies = typed.map(line => ({ ...line }))
  return {
    view: {
      columns: [
        { caption: 'Đơn hàng', text: ({ OrderCode }) => OrderCode },
        { caption: 'SL giao', edit: 'Quantity' },
      ],
    },
    lines: copies,
    loaded: new Map(copies.map((copy, i) => [copy, lines[i]])),
    corrected() {},
  }
}
const counts = ({ lines }: QuantityForm<Line>) => lines.map(({ Quantity }) => Quantity)

test('an entry for merged lines stays though the office takes the first of them off the trip', () => {
  const merged = { ID: 1, ProductID: 7, Quantity: 20 }
  const form = formOf([merged], [{ ...merged, Quantity: 18 }])
  const fresh = formOf([{ ID: 2, ProductID: 7, Quantity: 10 }])
  // The IDs differ, so only `ProductID` pairs the lines. 18 differs from the loaded 20 and
  // therefore counts as an entry, while 10 is neither of them and is reported. The text starts
  // with the separator because the line has no order code to name it.
  expect(takeOver(form, fresh, ['ProductID']).changes).toEqual([' · SL giao 10'])
  expect(counts(fresh)).toEqual([18])
})

test('an entry for merged lines stays with its goods though their first line is that of another order', () => {
  const [rice, salt] = ['Gạo', 'Muối'].map((ProductCode, i): Line => ({
    ID: i,
    ProductID: i,
    ProductCode,
    Quantity: 10,
  }))
  // The two IDs are swapped in the fresh lines. Were `ID` tried before `ProductID`, salt would get
  // the 8 meant for rice.
  const form = formOf([rice, salt], [{ ...rice, Quantity: 8 }, salt])
  const fresh = formOf([
    { ...rice, ID: salt.ID },
    { ...salt, ID: rice.ID },
  ])
  takeOver(form, fresh, ['ProductID'])
  expect(counts(fresh)).toEqual([8, 10])
})

test('who takes back an entry whose answer was lost is not overruled by it', () => {
  const before = [{ ID: 1, OrderCode: 'SO1', Quantity: 10 }]
  const form = formOf(before)
  // He sent 7, then put 10 back. As 10 is also the loaded figure, only the comparison with `sent`
  // shows that it is an entry. The server's 7 is his own, so no change is reported.
  form.sent = new Map([[form.lines[0], { ...before[0], Quantity: 7 }]])
  const fresh = formOf([{ ...before[0], Quantity: 7 }])
  expect(takeOver(form, fresh).changes).toEqual([])
  expect(counts(fresh)).toEqual([10])
})

test('an entry stays with its goods though others are added to the order, whose lines the server does not number', () => {
  const [rice, salt] = ['Gạo', 'Muối'].map((ProductCode): Line => ({ ID: 5, ProductCode, Quantity: 10 }))
  const form = formOf([rice], [{ ...rice, Quantity: 7 }])
  const fresh = formOf([salt, rice])
  // The one change is the added salt. Both lines have ID 5, so the product code must pair them
  // first; by ID alone salt, which comes first, would take the 7.
  expect(takeOver(form, fresh).changes).toHaveLength(1)
  expect(counts(fresh)).toEqual([10, 7])
})

interface Delivery {
  QuantityTranfer: number
  QuantityBBGN: number
  QuantityReturn: number
  QuantityConfig?: object
  Note?: string
}
/**
 * Delivering 8 of 10 carried sets the return to 2; a new carried figure sets delivered to the same
 * and the return to 0.
 */
const columns = {
  QuantityTranfer: { edited: line => Object.assign(line, { QuantityBBGN: line.QuantityTranfer, QuantityReturn: 0 }) },
  QuantityBBGN: { edited: line => Object.assign(line, { QuantityReturn: line.QuantityTranfer - line.QuantityBBGN }) },
  QuantityReturn: {},
} satisfies Record<string, Partial<QuantityColumn<Delivery>>>

interface Entries {
  loaded?: Partial<Delivery>
  first: Partial<Delivery>
  /** Entered after the answer to the first try was lost. */
  then?: Partial<Delivery>
  /** What others have changed meanwhile. */
  others?: Partial<Delivery>
  shown: [carried: number, delivered: number, returned: number]
}

// In the first case the rule makes the return 2, but he types 0, which must count as his own
// entry. In the last, others lower the carried figure to 9, so his 8 delivered now leaves 1 to
// return, not 2.
test.each<[string, Entries]>([
  [
    'that nothing comes back, though a field has changed that he does not see',
    { first: { QuantityBBGN: 8, QuantityReturn: 0 }, others: { Note: 'Gọi trước' }, shown: [10, 8, 0] },
  ],
  [
    'after a lost answer, where others follow from the figure that stood there before',
    { first: { QuantityBBGN: 8 }, then: { QuantityTranfer: 10 }, shown: [10, 10, 0] },
  ],
  [
    'with what follows from a figure that he has typed anew as it was',
    { loaded: { QuantityBBGN: 8 }, first: { QuantityBBGN: 8 }, others: { Note: 'Gọi trước' }, shown: [10, 8, 2] },
  ],
  [
    'also where the server sends a record among the figures, which is a new one each time',
    {
      loaded: { QuantityBBGN: 8, QuantityConfig: {} },
      first: { QuantityBBGN: 8 },
      others: { QuantityConfig: {} },
      shown: [10, 8, 2],
    },
  ],
  [
    'and what follows from it is worked out from the newest figures',
    { first: { QuantityBBGN: 8 }, others: { QuantityTranfer: 9, QuantityReturn: 0 }, shown: [9, 8, 1] },
  ],
])('what the user has entered stays: %s', (_, { loaded, first, then, others, shown }) => {
  const view = { columns: Object.entries(columns).map(([edit, how]) => ({ caption: edit, edit, ...how })) }
  const formOf = (line: Delivery) =>
    ({ view, lines: [line], loaded: new Map([[line, { ...line }]]) }) as unknown as QuantityForm<Delivery>
  const start = { QuantityTranfer: 10, QuantityBBGN: 10, QuantityReturn: 0, ...loaded }
  const form = formOf({ ...start })
  const [line] = form.lines
  function enter(entries: Partial<Delivery>) {
    // Entries are applied in the order of the columns, so a return given along with a delivered
    // figure overwrites what the rule has just worked out.
    for (const column of form.view.columns.filter(({ edit }) => edit! in entries)) {
      Object.assign(line, { [column.edit!]: entries[column.edit!] })
      follow(form.view.columns, line, column, () => column.edited?.(line, line))
    }
  }
  enter(first)
  if (then) form.sent = new Map([[line, { ...line }]])
  // Built before `then` is entered: after a lost answer the server holds the figures of the first
  // try, not the later ones.
  const fresh = formOf({ ...(then ? line : start), ...others })
  if (then) enter(then)
  takeOver(form, fresh)
  const [{ QuantityTranfer, QuantityBBGN, QuantityReturn }] = fresh.lines
  expect([QuantityTranfer, QuantityBBGN, QuantityReturn]).toEqual(shown)
})
