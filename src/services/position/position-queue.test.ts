/*
 * Checks how waiting positions leave the phone: in batches, one flush at a time, and again after a
 * failure. `openQueue` puts a real SQL database behind `positionStore`, and `gpsService` answers
 * in place of the network and notes what it gets. The tests compare the batches sent with the rows
 * that remain. Whether something waits, and until when sending pauses, is kept in the queue's
 * module and passes from one test to the next.
 */
import initSqlJs, { type SqlValue } from 'sql.js'
import { expect, test, vi } from 'vitest'
import { Common } from '@/app/log'
import { storeIn } from '@/device/position-database'
import * as store from '@/device/position-store'
import { flushBackgroundPositions, keepPosition, sendWaiting } from './position-queue'

/** The queue's own statements, on a real database in memory. */
async function openQueue(count: number) {
  const { Database } = await initSqlJs()
  const database = new Database()
  const queue = await storeIn({
    run: async (statement, values) => void database.run(statement, values as SqlValue[]),
    async query<Row>(statement: string) {
      // For a statement without rows sql.js gives an empty list, so the default stands in for the
      // missing result.
      const [{ columns, values } = { columns: [], values: [] }] = database.exec(statement)
      return values.map(row => Object.fromEntries(columns.map((name, i) => [name, row[i]])) as Row)
    },
  })
  vi.spyOn(store, 'positionStore').mockResolvedValue(queue)
  const start = Date.parse('2026-03-02T08:15:30.123Z')
  // Each position lies 0.00001 degrees north of the one before, so its latitude tells which it is:
  // number 501 has 10.70501. The ids start at 1, one ahead of `i`.
  const add = (i: number) =>
    queue.add({
      VehicleCode: 'M51C688',
      Lat: 10.7 + i / 1e5,
      Lng: 106.5,
      GpsDate: start + i * 10_000,
      Note: '[MA] Background mode',
    })
  for (let i = 0; i < count; i++) await add(i)
  return { queue, add }
}

/** Takes batches of positions; `refuse` says which of them fail, and with what. 0: without an answer. */
function gpsService(refuse: (batch: number) => boolean | number = () => false) {
  const batches: { Lat: number; GPSDate: string }[][] = []
  const headers: unknown[] = []
  vi.stubGlobal('fetch', async (_: string, init: RequestInit) => {
    // `push` returns the new length, which serves as the batch's number, counted from 1.
    const batch = batches.push(JSON.parse(init.body as string))
    headers.push(init.headers)
    // Holds the answer back for a moment, so that a test can act while a flush is still under way.
    await new Promise(resolve => setTimeout(resolve, 5))
    const refused = refuse(batch)
    if (refused === 0) throw new TypeError('offline')
    // `true` becomes 503, a number is used as the status, and `false` becomes 204.
    return new Response(null, { status: refused === true ? 503 : refused || 204 })
  })
  return { batches, headers }
}

test('of 1234 positions only the refused batch goes on waiting', async () => {
  const { queue } = await openQueue(1234)
  const first = gpsService(batch => batch === 2)
  await flushBackgroundPositions()
  expect(first.batches.map(({ length }) => length)).toEqual([500, 500, 234])
  expect(first.batches[0][0]).toEqual({
    VehicleCode: 'M51C688',
    Lat: 10.7,
    Lng: 106.5,
    GPSDate: '2026-03-02T15:15:30.123Z',
    Note: '[MA] Background mode',
  })
  // The second batch holds ids 501 to 1000. Deleting the accepted batches by their first and last
  // id must leave this range untouched.
  expect((await queue.all()).map(({ id }) => id)).toEqual(Array.from({ length: 500 }, (_, i) => 501 + i))

  const second = gpsService()
  // Goes out at once despite the 503 just before: a direct flush lifts the pause, which only
  // `sendWaiting` heeds.
  await flushBackgroundPositions()
  expect(second.batches).toEqual([first.batches[1]])
  expect(second.headers[0]).toEqual({ 'Accept-Language': 'vi-VN', 'Content-Type': 'application/json; charset=utf-8' })
  expect(await queue.all()).toEqual([])
})

test('two flushes never run side by side, and what is queued meanwhile stays', async () => {
  const { queue, add } = await openQueue(501)
  const { batches } = gpsService()
  const flushes = [flushBackgroundPositions(), flushBackgroundPositions()]
  // Once both batches are out, the flush has read its rows, so the position added next belongs to
  // neither. Its id 502 lies outside the ranges deleted, 1 to 500 and 501 to 501.
  while (batches.length < 2) await new Promise(resolve => setTimeout(resolve, 1))
  await add(501)
  await Promise.all([...flushes, flushBackgroundPositions()])
  expect(batches.map(({ length }) => length)).toEqual([500, 1])
  expect(await queue.all()).toMatchObject([{ id: 502, Lat: 10.70501 }])
  await flushBackgroundPositions()
  expect(batches[2]).toHaveLength(1)
})

test('a lost batch goes out again with the next answer, after a 5xx once a minute, a refused one no more', async () => {
  await openQueue(1)
  // The four tries get, in turn, no answer, 503, 503 and 400.
  const { batches } = gpsService(batch => [0, 503, 503, 400][batch - 1])
  const now = vi.spyOn(performance, 'now').mockReturnValue(0)
  const triesAt = async (second: number) => {
    now.mockReturnValue(second * 1000)
    await sendWaiting()
    return batches.length
  }
  await flushBackgroundPositions()
  // The lost batch sets no pause, so second 15 tries again. Its 503 then blocks sending until
  // second 75.
  expect([await triesAt(15), await triesAt(30), await triesAt(74)]).toEqual([2, 2, 2])
  // The 503 at 75 moves the next try to 135. The 400 there ends the waiting, so nothing is sent at
  // 300.
  expect([await triesAt(75), await triesAt(90), await triesAt(135), await triesAt(300)]).toEqual([3, 3, 4, 4])
})

test('a position from a dead spot goes out once the line is back, and a full phone says so', async () => {
  const { queue, add } = await openQueue(0)
  const { batches } = gpsService()
  await sendWaiting()
  // Goes straight into the store, which does not tell the queue that something waits. Only
  // `keepPosition` does, and the flush then takes both rows in one batch.
  await add(1)
  await keepPosition({ VehicleCode: 'M51C688', Lat: 10.8, Lng: 106.5, GpsDate: 0, Note: '[MA] Foreground mode' })
  await sendWaiting()
  await sendWaiting()
  expect(batches.map(({ length }) => length)).toEqual([2])

  vi.spyOn(queue, 'add').mockRejectedValue(new Error('database or disk is full'))
  // Must resolve although the store fails: the loss shows only in the log.
  await keepPosition({ VehicleCode: 'M51C688', Lat: 10.8, Lng: 106.5, GpsDate: 0, Note: '' })
  expect(Common.LogHistory.at(-1)).toContain('disk is full')
})
