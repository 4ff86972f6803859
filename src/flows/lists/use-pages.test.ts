/*
 * Checks that a list read page by page ends up with the rows that its server has, whatever happens
 * in between: rows removed by the user or by others, servers with page sizes of their own, answers
 * that come late or out of order, and a user who leaves the list and comes back. Most tests cut
 * pages out of an array that plays the server, change that array between two requests, and then
 * compare the ids on show, and often the requests too, with what is expected.
 */
import { screen } from '@testing-library/dom'
import { createApp, effectScope, type EffectScope } from 'vue'
import { expect, test, vi } from 'vitest'
import { visitKey, type Visit } from '@/services/navigation'
import { mount } from '../../../tests/open-app'
import { findRows } from './find-rows'
import { usePages, type PagesOptions } from './use-pages'

interface Row {
  ID: number
}

/**
 * The scope stands in for the component in which the list would otherwise be set up.
 */
const pages = <Filter>(options: PagesOptions<Row, Filter>) => effectScope().run(() => usePages(options))!
/** A visit that the user leaves and comes back to. */
function visitOf(options: PagesOptions<Row, undefined>) {
  // `kept` is made once for each visit, so all lists opened through the returned function share
  // it. `runWithContext` makes the provided visit available outside a component.
  const app = createApp({}).provide(visitKey, { kept: {} } as Visit)
  return (scope: EffectScope = effectScope(), shown = options) =>
    app.runWithContext(() => scope.run(() => usePages(shown)))!
}
const key = ({ ID }: Row) => ID
const ids = (rows: Row[]) => rows.map(({ ID }) => ID)
/**
 * Both ends count: `range(2, 4)` gives the IDs 2, 3 and 4.
 */
const range = (from: number, to: number) => Array.from({ length: to - from + 1 }, (_, i) => ({ ID: from + i }))

test('a list pages on with what it began with, until a page is empty; rows that left the server are not skipped', async () => {
  const server = range(1, 33)
  let search = 'a'
  const load = vi.fn(async (page: number, size: number, _filter: { search: string }) =>
    server.slice((page - 1) * size, page * size),
  )
  const list = pages({ load, filter: () => ({ search }), key: row => row.ID })

  await list.restart()
  // The search changes without a restart, so the pages that follow must still ask for "a".
  search = 'b'
  await list.loadMore()
  expect(ids(list.rows)).toEqual(ids(range(1, 20)))

  // Both rows, 4 and 12, are picked before the first one is taken out. After that the server's
  // second page runs from 13 to 22, so page 2 must be asked for again: with page 3 next, rows 21
  // and 22 would be missing.
  for (const gone of [server[3], server[11]]) {
    server.splice(server.indexOf(gone), 1)
    list.remove(gone)
  }
  while (!list.ended) await list.loadMore()
  expect(ids(list.rows)).toEqual(ids(server))
  // At the end, all of it is read once more.
  expect(load.mock.calls.map(([page, size, filter]) => `${page}×${size}${filter.search}`)).toEqual([
    '1×10a',
    '2×10a',
    '2×10a',
    '3×10a',
    '4×10a',
    '5×10a',
    '1×40a',
  ])

  await list.restart()
  expect(load).toHaveBeenLastCalledWith(1, 10, { search: 'b' })
})

// Each case loads the first page, takes the `gone` rows from the server and pages on to the end.
// In the first one, rows 1 to 10 are loaded before 2 to 4 go. The second page then starts at 14,
// so 11 to 13 are in no page that was asked for. The request 1×30 brings them, and 2 to 4 leave
// the list.
test.each<[string, { rows: number; gone?: Row[]; shown: Row[]; asked: string[] }]>([
  [
    'others remove rows that the user has seen',
    {
      rows: 25,
      gone: range(2, 4),
      shown: [{ ID: 1 }, ...range(5, 25)],
      asked: ['1×10', '2×10', '3×10', '4×10', '1×30', '3×10', '4×10'],
    },
  ],
  [
    'so many that the next page is empty',
    { rows: 13, gone: range(1, 5), shown: range(6, 13), asked: ['1×10', '2×10', '1×10', '2×10'] },
  ],
  ['others remove all rows', { rows: 25, gone: range(1, 25), shown: range(1, 10), asked: ['1×10', '2×10', '1×10'] }],
  ['nobody removes any', { rows: 20, shown: range(1, 20), asked: ['1×10', '2×10', '3×10', '1×20'] }],
  ['the list is shorter than a page', { rows: 7, gone: range(1, 2), shown: range(1, 7), asked: ['1×10', '2×10'] }],
  ['there are no rows', { rows: 0, shown: [], asked: ['1×10'] }],
])('no row is missing at the end of a list: %s', async (_, { rows, gone = [], shown, asked }) => {
  let server = range(1, rows)
  const load = vi.fn(async (page: number, size: number) => server.slice((page - 1) * size, page * size))
  const list = pages({ load, key: row => row.ID })
  await list.restart()
  // The list is not told of this, unlike with `remove`: it can learn it just from the answers.
  server = server.filter(({ ID }) => !gone.some(row => row.ID === ID))
  while (!list.ended) await list.loadMore()
  expect(ids(list.rows)).toEqual(ids(shown))
  expect(load.mock.calls.map(([page, size]) => `${page}×${size}`)).toEqual(asked)

  // However often the list is read again, it is asked for as many rows as it has pages.
  for (let i = 0; i < 3; i++) {
    load.mockClear()
    await list.renew()
    // The rows on show are rounded up to full pages of 10, with one page at least: 22 rows ask for
    // 30, none for 10.
    expect(load).toHaveBeenCalledExactlyOnceWith(1, Math.max(1, Math.ceil(shown.length / 10)) * 10, undefined)
    while (!list.ended) await list.loadMore()
  }
})

/** How companies' servers answer a page. */
const upTo =
  (most: number) =>
  (rows: Row[], page: number, size: number): Row[] =>
    rows.slice((page - 1) * Math.min(size, most), page * Math.min(size, most))
/**
 * A short page does not mean the end here. The last server cuts its page first and filters it
 * afterwards: of the rows 1 to 10 it sends just row 5, of 11 to 20 seven. The one before it
 * ignores the size, so its second page is 21 to 40 even if 10 rows were asked for.
 */
const servers = {
  'sends all that it is asked for': upTo(Infinity),
  'sends no more than 5 rows': upTo(5),
  'sends no more than 15 rows': upTo(15),
  'always sends 20 rows': (rows: Row[], page: number) => upTo(20)(rows, page, 20),
  'leaves out of a page what the user may not see': (rows: Row[], page: number, size: number) =>
    upTo(10)(rows, page, size).filter(({ ID }) => ID === 5 || (ID > 10 && ID % 4)),
}

const visits = Object.entries(servers).flatMap(([name, answer]) => [2, 3].map(seen => [name, seen, answer] as const))

test.each(visits)('no row is kept back by a server that %s, after %d pages', async (_, count, answer) => {
  let server = range(1, 47)
  const load = async (page: number, size: number) => {
    const rows = answer(server, page, size)
    // An empty page comes as null, so the list must take that for the end as well.
    return rows.length ? rows : null
  }
  // What the user should see in the end, asked of the server directly. Ten pages are enough even
  // at 5 rows each, as 50 is more than 47. It reads `server` at each call, so later it leaves out
  // row 3.
  const all = () => ids(Array.from({ length: 10 }, (_, i) => answer(server, i + 1, 10)).flat())
  const open = visitOf({ load, key })
  const visit = effectScope()
  const list = open(visit)
  for (let i = 0; i < count; i++) await list.loadMore()
  const seen = ids(list.rows)
  expect(seen).toEqual(all().slice(0, seen.length))
  await list.renew()
  expect(ids(list.rows)).toEqual(seen)
  // The user leaves the list; `open` then brings him back to the same visit in a new scope.
  visit.stop()

  // Back from a record, one of whose neighbours has gone.
  server = server.filter(({ ID }) => ID !== 3)
  const back = open()
  await back.loadMore()
  expect(ids(back.rows)).toEqual(all().slice(0, back.rows.length))
  // Only rows of the last page may still be to come.
  expect(back.rows.length).toBeGreaterThan(seen.length - 10)
  while (!back.ended) await back.loadMore()
  expect(ids(back.rows)).toEqual(all())

  // Row 3 is gone and so is never found. The search therefore runs on until a page brings nothing
  // new, and the result just leaves that row out.
  expect(ids(await findRows(load, [3, ...all()]))).toEqual(all())
})

test('a list from which others have taken a row is asked for once when the user is back', async () => {
  let server = range(1, 14)
  const load = vi.fn(async (page: number, size: number) => server.slice((page - 1) * size, page * size))
  const open = visitOf({ load, key })
  const visit = effectScope()
  const list = open(visit)
  while (!list.ended) await list.loadMore()
  visit.stop()
  server = range(2, 14)
  load.mockClear()
  const back = open()
  await back.loadMore()
  // The 14 rows seen before take two pages, so a single request for 20 covers them.
  expect(load.mock.calls).toEqual([[1, 20, undefined]])
  while (!back.ended) await back.loadMore()
  expect(ids(back.rows)).toEqual(ids(server))
  expect(load.mock.calls.slice(1).map(([page]) => page)).toEqual([2, 3])
})

// The limits from 12 to 17 do not touch a page of 10, but they cut short a request for all 20 rows
// at once: with 12, the last 8 are missing from that answer. With 7, each page is short as well.
test.each([7, 12, 13, 15, 17])('no row is missing if the server stops after %d rows', async most => {
  const open = visitOf({ load: async (page, size) => upTo(most)(range(1, 20), page, size), key })
  const visit = effectScope()
  const list = open(visit)
  while (!list.ended) await list.loadMore()
  await list.renew()
  expect(ids(list.rows)).toEqual(ids(range(1, 20)))
  visit.stop()
  // He looks at two records, one after the other, without scrolling the list between them.
  const between = effectScope()
  const shown = open(between)
  await shown.loadMore()
  await shown.renew()
  between.stop()
  const back = open()
  while (!back.ended) await back.loadMore()
  expect(ids(back.rows)).toEqual(ids(range(1, 20)))
})

test('a tab whose list comes whole is asked for once, and leaves the pages of the other tab alone', async () => {
  const open = visitOf({ load: async (page, size) => upTo(10)(range(1, 30), page, size), key })
  // Both tabs belong to one visit and so share its `kept`, where the second must not spoil what
  // the first needs.
  const [vehicles, docks] = [effectScope(), effectScope()]
  const list = open(vehicles)
  while (!list.ended) await list.loadMore()
  vehicles.stop()
  const load = vi.fn(async () => range(1, 8))
  await open(docks, { load, paged: false }).loadMore()
  expect(load).toHaveBeenCalledOnce()
  docks.stop()
  const back = open()
  while (!back.ended) await back.loadMore()
  expect(ids(back.rows)).toEqual(ids(range(1, 30)))
})

test('a row that the user removes during the second look does not come back', async () => {
  let server = range(1, 20)
  const list = pages({
    key: row => row.ID,
    async load(page, size) {
      const answer = server.slice((page - 1) * size, page * size)
      // While all is read again, others have added a row, and the user removes one.
      if (size > 10 && server.length === 20) {
        // The answer was cut before this and still holds row 1, which must not return with it. The
        // server now has 21 rows, so the condition above is not met a second time.
        server = [...range(2, 20), { ID: 21 }, { ID: 22 }]
        list.remove({ ID: 1 })
      }
      return answer
    },
  })
  await list.restart()
  while (!list.ended) await list.loadMore()
  expect(ids(list.rows)).toEqual(ids(server))
})

test('a row that has left the server may stay in sight, and the next page skips none for it', async () => {
  const server = range(1, 15)
  const list = pages({ load: async (page, size) => server.slice((page - 1) * size, page * size), key: row => row.ID })
  await list.restart()
  // Without row 4 the server's first page reaches to row 11, and its second begins at 12. Row 11
  // would be lost if the list simply went on with page 2.
  const [gone] = server.splice(3, 1)
  list.change(gone, {}, true)
  while (!list.ended) await list.loadMore()
  expect(ids(list.rows)).toEqual(ids(range(1, 15)))
})

test('a restart overtakes the request under way, whatever becomes of it', async () => {
  mount()
  const answers: { resolve: (rows: Row[]) => void; reject: (error: unknown) => void }[] = []
  const list = pages({
    // Each request stays open until the test settles it, so answers can come in another order than
    // the requests.
    load: () => new Promise<Row[]>((resolve, reject) => answers.push({ resolve, reject })),
    paged: false,
  })
  const [first, second, third] = [list.restart(), list.restart(), list.restart()]
  answers[2].resolve(range(7, 8))
  await third
  answers[0].resolve(range(1, 2))
  // The failure of an overtaken request must not reach the user, while that of the latest one,
  // below, must.
  answers[1].reject({ ErrorMessage: 'too late' })
  await Promise.all([first, second])
  expect(ids(list.rows)).toEqual([7, 8])
  expect(list).toMatchObject({ loading: false, ended: true, failed: false })
  expect(screen.queryByRole('dialog')).toBeNull()
  expect(screen.queryByRole('status')).toBeNull()

  const failing = list.restart()
  answers[3].reject({ ErrorMessage: 'Hết giờ' })
  await failing
  await screen.findByText('Lỗi: "Hết giờ"')
})

test('whoever has left a list before its first page came finds it when he is back', async () => {
  const load = vi.fn(async () => range(1, 3))
  const open = visitOf({ load })
  const visit = effectScope()
  open(visit)
  visit.stop()
  // No page was kept, so the list has to begin with the first one, like a new list.
  await open().loadMore()
  expect(load).toHaveBeenCalledWith(1, 10, undefined)
})

test('what is read again is no older than the change that calls for it', async () => {
  let server = range(1, 12)
  const answers: (() => void)[] = []
  const options: PagesOptions<Row, undefined> = {
    key: row => row.ID,
    load(page, size) {
      // The rows are taken when the request is made, not when it is answered. An answer can
      // therefore be older than a change made in between.
      const rows = server.slice((page - 1) * size, page * size)
      return new Promise(resolve => answers.push(() => resolve(rows)))
    },
  }
  const answer = async () => {
    // Exactly one request may be open: two at the same time would fail here.
    await vi.waitFor(() => expect(answers).toHaveLength(1))
    answers.pop()!()
  }
  const list = pages(options)
  void list.restart()
  await answer()
  await vi.waitFor(() => expect(list.loading).toBe(false))
  void list.loadMore()
  // The second page was asked for before this change, so its answer is out of date. The renewal
  // has to make a request of its own after it, hence two answers.
  server = range(2, 13)
  const renewal = list.renew()
  await answer()
  await answer()
  await renewal
  expect(ids(list.rows)).toEqual(ids(server))

  // Nor does a row come back that the user removes while they are read again.
  const again = list.renew()
  await vi.waitFor(() => expect(answers).toHaveLength(1))
  // The open request still has row 5 in its answer. The second answer below belongs to another
  // request, made after the removal.
  list.remove({ ID: 5 })
  server = server.filter(({ ID }) => ID !== 5)
  await answer()
  await answer()
  await again
  expect(ids(list.rows)).toEqual(ids(server))

  // Of a screen that the user has left nothing is read again.
  const scope = effectScope()
  const left = scope.run(() => usePages(options))!
  void left.restart()
  const late = left.renew()
  scope.stop()
  await late
  // The one open request is that of `restart`. The renewal has settled without making any, though
  // that request was never answered.
  expect(answers).toHaveLength(1)
})
